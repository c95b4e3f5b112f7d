/*
 * Announces a friendship or rage skill used on the player's side by sliding in a portrait, a name
 * and the kind of skill. OnStart has Follow listen to the skills of each hero, whether present
 * already or added later. Tell sorts out what is worth showing, lets Set fill the parts, slides
 * them in and books the slide out again.
 */
#include "account/hero/ActorDescTool.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/skill/Skill.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/speech/CutsceneEventManager.h"
#include "data/TeamRecords.h"
#include "data/tables/TextureTables.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UISlide.h"

namespace game {

/// Somebody on the player's side does what friendship or anger has taught him: his face and his name, for a moment.
class UISpecialSkillNotification : public Component {
    COMPONENT(UISpecialSkillNotification, Component)
public:
    void Set(const Skill& skill) {
        const ActorSchema& hero = *skill.Body().Parameter().Schema();
        if (texPortrait) texPortrait->SetPicture(PortraitTable::Instance().GetTexture(hero.race, hero.costume));
        Write(labelName, ActorDescTool::GetActorName(hero.race));
        // A skill that has both tags is told as friendship. One with neither, which Set may be
        // given from outside, leaves the label empty.
        const char* kind = skill.HasTag(SkillTagType::Friendship) ? "code.uispecialskillnotification.1"
                           : skill.HasTag(SkillTagType::Rage)     ? "code.uispecialskillnotification.2"
                                                                  : nullptr;
        Write(labelKind, kind ? Localizer::LT(kind) : String(Empty));
    }

protected:
    void OnStart() override {
        // The subscription brings those who join later, the loop below those who are already
        // there; either alone would miss some heroes.
        ActorManager::Instance().ActorAdded.Add(this, [this](IActor& actor) { Follow(actor); });
        for (const auto& actor : ActorManager::Instance().Actors())
            if (actor) Follow(*actor);
    }

private:
    void Follow(IActor& actor) {
        // The team isn't asked here but in Tell, at each use, so heroes of both sides are
        // followed.
        if (actor.ActorType == ActorType::Hero) actor.Events().SkillUse.Add(this, [this](IActor& who, Skill& skill) { Tell(who, skill); });
    }
    void Tell(const IActor& who, const Skill& skill) {
        constexpr float Lasts = 1.5f;
        const IActor* leader = Stage::PlayerActor();
        const bool isSpecial = skill.HasTag(SkillTagType::Friendship) || skill.HasTag(SkillTagType::Rage);
        // The side is judged by the player's actor; while there is none, nothing is shown. A
        // playing cutscene isn't disturbed either.
        if (!slide || !isSpecial || !leader || leader->TeamFlag != who.TeamFlag || CutsceneEventManager::IsPlaying()) return;
        Set(skill);
        slide->BeginSlide(true);
        // The hiding booked by an earlier skill has to go first. If a second skill came one second
        // after the first, the old timer would take it away after half a second instead of 1.5.
        GetWorld().GetTweens().CancelAllOf(this);
        // The battle stands while somebody speaks: it doesn't stay over his head until then.
        GetWorld().GetTweens().After(this, Lasts, [this] { slide->BeginSlide(false); }, TweenClock::Unscaled);
    }

    Ref<UISlide> slide;
    Ref<UITexture> texPortrait;
    Ref<UILabel> labelName, labelKind;
};
MEMBERS(UISpecialSkillNotification, slide, texPortrait, labelName, labelKind)

}  // namespace game
