/*
 * Decides from the player's option and the actor's place in the team which focus-time effects are
 * shown. Mode Off refuses each of the camera, motion and fade effects, and Full mostly lifts the
 * limits of distance and control; all of them are kept to the player's own team. Simplified skill
 * effects follow a separate option.
 */
#include "battle/rules/actor/GameOptionExtension.h"

#include "account/team/GameOptionManager.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/IStage.h"
#include "battle/rules/ground/MathHelper.h"

namespace game {

using Mode = AIFocusTimeModeType;

static bool IsOurs(const IActor& actor) {
    const ActorGroup* group = IStage::PlayerGroup();
    return group && actor.TeamFlag == group->TeamFlag();
}
// Without a leader to measure from, everybody counts as near.
static bool IsNear(const IActor& actor) {
    const IActor* leader = IStage::PlayerActor();
    return !leader || MathHelper::Distance2D(leader->Position(), actor.Position()) < GameOptionExtension::AIFocusTime_CameraFocusDistance;
}

bool GameOptionExtension::ShouldDoCameraAnimation(Mode mode, const IActor& actor) {
    return mode != Mode::Off && IsOurs(actor) && (mode == Mode::Full || actor.IsControlled());
}
bool GameOptionExtension::ShouldDoCameraFocus(Mode mode, const IActor& actor) {
    // The actor under control gets no camera focus, even in mode Full.
    if (mode == Mode::Off || mode == Mode::None || !IsOurs(actor) || actor.IsControlled()) return false;
    return mode == Mode::Full || IsNear(actor);
}
bool GameOptionExtension::ShouldStopMotion(Mode mode, const IActor& actor) {
    if (mode == Mode::Off || !IsOurs(actor)) return false;
    const IActor* leader = IStage::PlayerActor();
    // Motion also stops in the remaining modes while the leader himself is in focus time, however
    // far away the actor is.
    return mode == Mode::Full || (leader && ActorManager::Instance().IsInFocusTime(*leader)) || (mode == Mode::Simple && IsNear(actor));
}
bool GameOptionExtension::ShouldSimplifyEffect(const IActor& actor) {
    return !actor.HasControlAuthority() && actor.ActorType == ActorType::Hero && GameOptionManager::Instance().SimplifyEffect() &&
           IStage::CurrentRules().Type != GameModeType::Duel;
}
bool GameOptionExtension::ShouldDoFadeFocus(Mode mode, const IActor& actor) {
    return mode != Mode::Off && IsOurs(actor) && (mode == Mode::Full || IsNear(actor));
}

}  // namespace game
