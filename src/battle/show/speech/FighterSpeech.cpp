#include "account/hero/SkillDescTool.h"
#include "battle/rules/actor/GameCharacterMaker.h"
#include "battle/rules/skill/Skill.h"
#include "battle/show/screen/BattleView.h"
#include "battle/show/speech/SpeechBalloon.h"
#include "battle/show/speech/SpeechConfig.h"
#include "text/Localizer.h"

// What fighters say of their own accord, over their heads.

namespace game {
namespace {

const FighterPart speech([](IActor& actor) {
    actor.Events().Said.Add([](IActor& speaker, const String& key) {
        if (!BattleView::Instance()) return;  // nobody reads it
        SpeechBalloonParam words;
        words.bgType = SpeechBalloonBgType::Battle;
        words.speaker = &speaker;
        words.msg = Localizer::LT(key.View());
        words.stayDuration = SpeechConfig::GetBalloonDurationInBattle(words.msg);
        SpeechBalloonManager::Instance().Show(words);
    });
    // A skill that acts by itself is named by what its owner calls out.
    actor.Events().AutoSkillUsed.Add([](IActor& speaker, Skill& skill) {
        if (!BattleView::Instance()) return;
        const bool isFriendship = skill.HasTag(SkillTagType::Friendship), isRage = skill.HasTag(SkillTagType::Rage);
        SpeechBalloonParam words;
        words.bgType = SpeechBalloonBgType::Special;
        words.speaker = &speaker;
        words.msg = SkillDescTool::BuildSkillDialogue(speaker.Parameter().RaceType(), skill.Data());
        words.stayDuration = 2;
        words.bgColor = isFriendship ? ColorType::SpeechBalloon_Bg_Friendship
                        : isRage     ? ColorType::SpeechBalloon_Bg_Rage
                                     : ColorType::SpeechBalloon_Bg_Normal;
        words.labelColor = isFriendship ? ColorType::SpeechBalloon_Text_Friendship
                           : isRage     ? ColorType::SpeechBalloon_Text_Rage
                                        : ColorType::SpeechBalloon_Text_Normal;
        if (!words.msg.empty()) SpeechBalloonManager::Instance().Show(words);
    });
});

}  // namespace
}  // namespace game
