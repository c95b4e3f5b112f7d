/*
 * Puts words over the heads of fighters and keeps the foe whom the latest call pointed out.
 * Handlers added to an actor's events answer a spoken key, a hero's death and a skill that acts by
 * itself; each builds the words and hands a balloon to SpeechBalloonManager, unless there is no
 * BattleView. CallOut and Proclaim speak the same way when other code asks. CallOut also stores
 * its target, which CalledFoe gives to a hero only after checking it afresh.
 */
#include <algorithm>

#include "account/hero/ActorDescTool.h"
#include "account/hero/SkillDescTool.h"
#include "account/team/GameOptionManager.h"
#include "battle/rules/actor/ActorExtensions.h"
#include "battle/rules/actor/BattleTime.h"
#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/skill/Skill.h"
#include "battle/rules/stage/GameCharacterMaker.h"
#include "battle/show/hud/UITargetIcon.h"
#include "battle/show/screen/BattleView.h"
#include "battle/show/speech/CallOut.h"
#include "battle/show/speech/SpeechBalloon.h"
#include "battle/show/speech/SpeechConfig.h"
#include "core/TimeController.h"
#include "engine/base/PerWorld.h"
#include "engine/object/World.h"
#include "text/Localizer.h"

// What fighters say of their own accord, over their heads.

namespace game {
namespace {

void Say(IActor& speaker, const String& words, float seconds, bool isCall = false) {
    if (!BattleView::Instance()) return;  // nobody reads it
    SpeechBalloonParam balloon;
    balloon.bgType = SpeechBalloonBgType::Battle;
    balloon.speaker = &speaker;
    balloon.msg = words;
    balloon.labelSize = 24;  // one reads it while one fights
    balloon.stayDuration = seconds;
    balloon.isCall = isCall;
    SpeechBalloonManager::Instance().Show(balloon);
}

// Each CallOut overwrites it and nothing here clears it, so whoever reads it has to check whether
// the foe still counts, as CalledFoe does.
PerWorld<Ref<IActor>> calledFoe;

/// What is said now matters: for a moment the fight is slow.
void HoldBreath() {
    constexpr float Slow = 0.35f, Fade = 0.1f, Lasts = 0.5f;
    if (BattleView::Instance() && !BattleManualUpdator::IsActivating())
        TimeController::Instance().SetTimeScale(TimeLayerType::System, Slow, Fade, Fade, Lasts);
}

const FighterPart speech([](IActor& actor) {
    actor.Events().Said.Add([](IActor& speaker, const String& key) {
        // The key goes through KeyForLeading first, then OwnKey for the speaker's race, and only
        // the result is localized. WordsOf leaves out the first step.
        const String words =
            Localizer::LT(ActorDescTool::OwnKey(GameOptionManager::Instance().KeyForLeading(key), speaker.Parameter().RaceType()));
        Say(speaker, words, SpeechConfig::GetBalloonDurationInBattle(words));
    });
    if (actor.ActorType == ActorType::Hero)
        actor.Events().Died.Add([made = actor.GetWorld().Clock().frame](IActor& hero, IActor*) {
            constexpr float LastWords = 2.5f;
            if (hero.GetWorld().Clock().frame == made) return;  // he lay there already, and has said them
            Say(hero, ActorDescTool::GetSpeechBalloonDieMsg(hero.Parameter().RaceType()), LastWords);
        });
    // A skill that acts by itself is named by what its owner calls out.
    actor.Events().AutoSkillUsed.Add([](IActor& speaker, Skill& skill) {
        if (!BattleView::Instance()) return;
        const bool isFriendship = skill.HasTag(SkillTagType::Friendship), isRage = skill.HasTag(SkillTagType::Rage);
        SpeechBalloonParam words;
        words.bgType = SpeechBalloonBgType::Special;
        words.speaker = &speaker;
        words.msg = SkillDescTool::BuildSkillDialogue(speaker.Parameter().RaceType(), skill.Data());
        const bool isGreatFoe = speaker.ActorType == ActorType::Npc;  // who is nearly beaten
        words.labelSize = isGreatFoe ? 26 : 20;
        words.stayDuration = isGreatFoe ? 3 : 2;
        words.isCall = isGreatFoe;
        // Friendship is tested before Rage, here and for the text, so a skill with both tags gets
        // matching friendship colours.
        words.bgColor = isFriendship ? ColorType::SpeechBalloon_Bg_Friendship
                        : isRage     ? ColorType::SpeechBalloon_Bg_Rage
                                     : ColorType::SpeechBalloon_Bg_Normal;
        words.labelColor = isFriendship ? ColorType::SpeechBalloon_Text_Friendship
                           : isRage     ? ColorType::SpeechBalloon_Text_Rage
                                        : ColorType::SpeechBalloon_Text_Normal;
        // A skill without a line leaves here, so it neither shows an empty balloon nor slows the
        // fight.
        if (words.msg.empty()) return;
        SpeechBalloonManager::Instance().Show(words);
        if (isGreatFoe) HoldBreath();
    });
});

String WordsOf(const IActor& speaker, const String& key) {
    return Localizer::LT(ActorDescTool::OwnKey(key, speaker.Parameter().RaceType()));
}

}  // namespace

IActor* CalledFoe(const IActor& hero) {
    constexpr float Near = 9;
    IActor* foe = calledFoe.Get();
    // The null test must stay first, since the others dereference foe. A distance of exactly 9 is
    // already too far. A foe who fails now isn't forgotten: he counts again once the hero comes
    // near enough.
    const bool isMeant = foe && hero.IsEnemyOf(*foe) && ActorExtensions::CanBeRecognizedForTargetBy(*foe, hero, false) &&
                         MathHelper::ActorDistanceWithRadius(hero.Position(), *foe) < Near;
    return isMeant ? foe : nullptr;
}

void CallOut(IActor& speaker, const String& key, IActor& about) {
    // Stored before anything is shown, so CalledFoe knows the target even when Say returns early
    // for want of a view.
    calledFoe = Ref<IActor>(&about);
    constexpr float Least = 2.5f;  // seconds to read the words and to find whom they mean, however few they are
    const String words = WordsOf(speaker, key);
    // Words rated at 1.8 seconds stay for 2.5, words rated at 4 stay for 4.
    Say(speaker, words, std::max(Least, SpeechConfig::GetBalloonDurationInBattle(words)), true);
    UITargetIcon::Show(UICalledTargetIcon::Path, about);
    HoldBreath();
}

// Unlike CallOut it names no target: calledFoe keeps its value, no icon appears, time isn't slowed
// and short words get no minimum.
void Proclaim(IActor& villain, const String& key) {
    const String words = WordsOf(villain, key);
    Say(villain, words, SpeechConfig::GetBalloonDurationInBattle(words), true);
}

}  // namespace game
