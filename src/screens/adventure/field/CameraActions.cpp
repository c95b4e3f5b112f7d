/*
 * Carries out an entity's actions that turn heads, steer the camera or move the party. An action
 * takes its settings from the context's current action and answers through its reply, at once or
 * when a tween has ended. Custom camera moves share one tween and one callback, so a new move
 * first ends the one that runs. While a custom pose or a teleport flight has the camera, its
 * controller is switched off; giving the camera back switches it on and resets its strategy.
 */
#include <cmath>

#include "account/modes/StageDescTool.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/ground/PathFinder.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/camera/AdventureCameraStrategy.h"
#include "battle/show/camera/CameraController.h"
#include "data/tables/SoundTables.h"
#include "engine/object/World.h"
#include "engine/scene/SceneCamera.h"
#include "screens/adventure/field/AdventureAutoPathFinder.h"
#include "screens/adventure/field/AdventureEntityActionHandler.h"
#include "screens/adventure/field/AdventureEntityObject.h"
#include "screens/adventure/field/AdventureLayoutBuilder.h"
#include "screens/adventure/quests/UISubQuestDetailPopup.h"
#include "text/Words.h"
#include "ui/UIBlockerManager.h"
#include "ui/UIMessagePopup.h"

// Where the camera looks and the party goes when people of the field say so.

namespace game {
namespace {

AdventureCameraStrategy* Follower() {
    CameraController* camera = CameraController::Instance();
    return camera ? camera->GetCameraStrategy<AdventureCameraStrategy>(CameraType::Adventure) : nullptr;
}

/// "x, y, z"
Vec3 Three(const String& text) {
    // Blanks around the commas don't matter: "1, 2.5,-3" gives (1, 2.5, -3). Where the text breaks
    // off, the remaining parts keep what Vec3 starts with.
    Vec3 v;
    std::sscanf(std::string(text).c_str(), "%f , %f , %f", &v.x, &v.y, &v.z);
    return v;
}

/// The player waits meanwhile, however it ends.
std::shared_ptr<void> HoldInput() {
    UIBlockerManager::Block();
    // The pointer itself is null; what counts is its deleter, which runs when the last copy goes.
    // A callback that captures it keeps input blocked for as long as the callback exists, even if
    // it is dropped without being called.
    return std::shared_ptr<void>(nullptr, [](void*) { UIBlockerManager::Unblock(); });
}

}  // namespace

void AdventureEntityActionHandler::LookAt(const Context& context, const Reply& reply) {
    const EntityActionData& action = *context.curAction;
    if (action.type == EntityActionType::ControlGroupLookAtEntity) {
        const AdventureEntityObject* target = AdventureEntityObject::FindEntityObjectById(action.refEntityId);
        if (const ActorGroup* party = target ? Stage::PlayerGroup() : nullptr)
            for (const auto& hero : party->Actors())
                if (hero) hero->LookAt(target->Object().Position(), false);
    } else if (AdventureEntityObject* object = AdventureEntityObject::FindEntityObjectById(context.owner->EntityId())) {
        object->ProcessLookAt(action.type == EntityActionType::LookAtEntity ? action.refEntityId : 0, true, true);
    }
    reply->Ok();
}

// ---- the camera ----

void AdventureEntityActionHandler::AcquireCamera(const Context& context, const Reply& reply) {
    const EntityActionData& action = *context.curAction;
    _acquiredCameraTargetEntityId = action.refEntityId;
    _turned = context.behavior;
    AdventureEntityObject* object = AdventureEntityObject::FindEntityObjectById(action.refEntityId);
    if (CameraController* camera = CameraController::Instance(); camera && object) camera->ForcedCameraTarget = &object->Object();
    // An amount of practically 0 stands for no pace given: scale and time are then 1 and 0, as
    // ReleaseCamera sets them.
    const bool hasPace = action.amount >= 1e-7f;
    AdventureCameraStrategy::SetCustomFollowTargetSpeedScale(hasPace ? action.amount : 1, hasPace ? action.time : 0);
    reply->Ok();
}
void AdventureEntityActionHandler::ReleaseCamera(const Context&, const Reply& reply) {
    _acquiredCameraTargetEntityId = 0;
    if (CameraController* camera = CameraController::Instance()) camera->ForcedCameraTarget = nullptr;
    AdventureCameraStrategy::SetCustomFollowTargetSpeedScale(1, 0);
    reply->Ok();
}

void AdventureEntityActionHandler::ShakeCamera(const Context& context, const Reply& reply) {
    const EntityActionData& action = *context.curAction;
    if (CameraController* camera = CameraController::Instance())
        camera->Shake(action.amount, std::strtof(std::string(action.animState).c_str(), nullptr), action.time);
    if (action.type == EntityActionType::ShakeCameraNoWait) return reply->Ok();
    GetWorld().GetTweens().After(this, action.time, [reply, held = HoldInput()] { reply->Ok(); });
}

/// A move that still runs is over now: the newer one has the camera.
void AdventureEntityActionHandler::EndCameraMove() {
    // The callback is taken out of its field before it runs. So it is called once at the most, and
    // may start another move without having the new callback wiped.
    GetWorld().GetTweens().Cancel(_cameraMove);
    if (const auto told = std::exchange(_cameraMoved, nullptr)) told();
}

void AdventureEntityActionHandler::MoveCustomCamera(const CameraPose& to, const EntityActionData& how, Func<void()> done) {
    CameraController* camera = CameraController::Instance();
    if (!camera) return done();
    // Has to come before the assignment below, which would otherwise leave whoever waits for the
    // older move without an answer. It also precedes the reading of the pose, as the older
    // callback may give the camera back and reset it.
    EndCameraMove();
    _cameraMoved = std::move(done);
    GameObject& object = camera->Eye().Object();
    const CameraPose from{object.LocalPosition(), object.LocalRotation(), camera->Eye().fieldOfView};
    TweenOptions options;
    options.seconds = how.time;
    options.done = [this] {
        if (const auto told = std::exchange(_cameraMoved, nullptr)) told();
    };
    // refEntityId is no entity here: it picks the easing.
    _cameraMove = GetWorld().GetTweens().Run(camera, 0, 1, options, [from, to, camera, ease = how.refEntityId](float time) {
        const float share = CameraConfig::Ease(time, ease);
        GameObject& eye = camera->Eye().Object();
        eye.SetLocalPosition(Lerp(from.position, to.position, share));
        eye.SetLocalRotation(Slerp(from.rotation, to.rotation, share));
        // From 60 to 40 at a share of 0.25: 60 + (40 - 60) * 0.25 = 55.
        camera->Eye().fieldOfView = from.fieldOfView + (to.fieldOfView - from.fieldOfView) * share;
    });
}

void AdventureEntityActionHandler::SetupCustomCamera(const Context& context, const Reply& reply) {
    CameraController* camera = CameraController::Instance();
    if (!camera) return reply->Ok();
    const EntityActionData& action = *context.curAction;
    EndCameraMove();  // which may have been on its way back
    // Of several poses in a row the first saves the way back; a later one would store a custom
    // pose as the camera's own. If a release was just cut short, the flag is down and the pose is
    // saved anew.
    if (!_customCamActive) {
        const GameObject& eye = camera->Eye().Object();
        _ownCamera = {eye.LocalPosition(), eye.LocalRotation(), camera->Eye().fieldOfView};
    }
    // Set after EndCameraMove, whose callback may clear both fields through GiveCameraBack.
    _customCamActive = true;
    _turned = context.behavior;
    camera->SetEnabled(false);
    // The cutscene fields carry numbers here: the scene name is the position, the cutscene name
    // the angles. The amount is the field of view.
    const Vec3 angles = Three(action.cutsceneName);
    const CameraPose to{Three(action.cutsceneSceneName), Euler(angles), action.amount};
    // Any flag but 0 holds the player's input and the answer until the move ends; with 0 the
    // answer goes out at once, while the camera still flies.
    const bool waits = action.entityFlag != 0;
    MoveCustomCamera(to, action, [reply, held = waits ? HoldInput() : nullptr] { reply->Ok(); });
    if (!waits) reply->Ok();
}
void AdventureEntityActionHandler::ReleaseCustomCamera(const Context& context, const Reply& reply) {
    if (!_customCamActive) return reply->Ok();
    const EntityActionData& action = *context.curAction;
    CameraPose to = _ownCamera;
    // The party may have moved meanwhile, so the place is asked of the follower; angles and field
    // of view are those that SetupCustomCamera saved.
    if (const AdventureCameraStrategy* follower = Follower()) to.position = follower->GetFinalCameraPosition();
    const bool waits = action.entityFlag != 0;
    MoveCustomCamera(to, action, [this, reply, held = waits ? HoldInput() : nullptr] {
        // Also reached when a newer move cuts this one short. The state is cleared before the
        // answer, so that whatever the answer sets off finds the camera given back.
        GiveCameraBack();
        reply->Ok();
    });
    if (!waits) reply->Ok();
}

void AdventureEntityActionHandler::GiveCameraBack() {
    CameraController* camera = CameraController::Instance();
    _turned = nullptr;
    _customCamActive = false;
    _acquiredCameraTargetEntityId = 0;
    if (!camera) return;
    camera->ForcedCameraTarget = nullptr;
    if (camera->Enabled()) return;
    camera->SetEnabled(true);
    camera->CurrentStrategy()->Reset();
}

// ---- teleports ----

void AdventureEntityActionHandler::ShowTeleportPopup(int32_t targetAreaId, UIPopupCallback callback) {
    const auto words = [](int number) { return Localizer::LT(Format("code.adventureentityactionhandler.{0}", number)); };
    UIMessagePopup::Show(words(1), Format(words(2), StageDescTool::BuildWorldAreaName(targetAreaId)), words(3), words(4),
                         std::move(callback));
}

void AdventureEntityActionHandler::Teleport(const Context& context, const Reply& reply) {
    const Ptr<Entity> entity = context.owner->Manager().GetEntityById(context.curAction->refEntityId);
    const auto location = entity ? entity->DesiredLocationData() : nullptr;
    // An entity that isn't found or has no location counts as done: nobody moves, and the answer
    // is Ok.
    if (!location) return reply->Ok();
    if (location->areaId == context.owner->MainSystem().PlayContext().CurrentAreaId()) {
        MoveParty(*location, [reply] {
            AdventureLayoutBuilder::Invalidate();
            reply->Ok();
        });
        UISoundTable::PlaySound(UISoundType::TeleportInSameArea);
        return;
    }
    // hasCutscene is worked out now, because context is a reference that may be gone when the
    // player answers.
    const auto answer = [this, reply, location, hasCutscene = !context.indicesShowCutscene.empty()](UIPopupResult result) {
        if (result != UIPopupResult::Yes) return reply->Stop();
        _viewStackUpdaters.clear();
        // With a cutscene the move is first prepared in the updaters and then answered; without
        // one the answer goes out before the move begins.
        if (hasCutscene) AdventureAutoPathFinder::MoveToArea(*location, nullptr, &_viewStackUpdaters);
        reply->Ok();
        if (!hasCutscene) AdventureAutoPathFinder::MoveToArea(*location);
    };
    const Quest* quest = AdventureAutoPathFinder::GetEntityRelatedQuestInfo(*entity).quest;
    if (quest) QuestBookViewUtil::ShowMoveToWorldQuestDestPopup(*quest, entity, answer);
    else ShowTeleportPopup(location->areaId, answer);
}

/// Far away the camera flies there first.
void AdventureEntityActionHandler::MoveParty(const EntityLocationData& location, Func<void()> done) {
    constexpr float Near = 10;
    PlayContext& context = AdventureMainSystem::Instance().PlayContext();
    const auto place = AdventureAutoPathFinder::AdjustTeleportPositionAndRotation({location.x, location.z, location.rot});
    const Vec3 from{context.CurrentPositionX(), 0, context.CurrentPositionZ()}, to{place.x, 0, place.z};
    const auto arrive = [place, to, done = std::move(done)] {
        PlayContext& party = AdventureMainSystem::Instance().PlayContext();
        party.SetCurrentPosition(place.x, place.z);
        party.SetCurrentRotation(place.rot);
        if (const ActorGroup* group = Stage::PlayerGroup())
            for (const auto& hero : group->Actors()) {
                if (!hero) continue;
                // Commands and actions from the old place end first, or they could go on at the
                // new one.
                hero->ControlSystem().DeleteAllCommand();
                hero->ActionSystem().Stop();
                hero->SetPosition(to);
                // The facing is given as a point one unit ahead: with rot 0 that is to + (0, 0,
                // 1).
                hero->LookAt(to + MathHelper::RotateVector({0, 0, 1}, place.rot), true);
            }
        done();
    };
    if (MathHelper::Distance2D(from, to) <= Near) arrive();
    else WalkCamera(from, to, arrive);
}

/// In an arc over what lies between.
void AdventureEntityActionHandler::WalkCamera(Vec3 from, Vec3 to, Func<void()> done) {
    // A way of 50 units takes 2 + 50 * 0.03 = 3.5 seconds.
    constexpr float Least = 2, ByDistance = 0.03f, Rise = 2;  // seconds, seconds for each unit, units
    CameraController* camera = CameraController::Instance();
    if (!camera) return done();
    // The eye travels the party's own way, so it ends with the same offset to the party that it
    // began with.
    const Vec3 start = camera->Eye().Object().Position(), way = to - from;
    _inTeleportCameraWalk = true;
    camera->SetEnabled(false);
    UIBlockerManager::HoldFor(*camera);
    TweenOptions options;
    options.seconds = Least + MathHelper::Distance2D(from, to) * ByDistance;
    options.done = [this, camera, done = std::move(done)] {
        _inTeleportCameraWalk = false;
        UIBlockerManager::ReleaseFor(*camera);
        camera->SetEnabled(true);
        // Moves the heroes, so the reset that follows finds them at the new place.
        done();
        camera->CurrentStrategy()->Reset();
    };
    // The sine is 0 at both ends and 1 halfway, which lifts the eye by 2 units in the middle of
    // the flight.
    GetWorld().GetTweens().Run(camera, 0, 1, options, [camera, start, way](float share) {
        camera->Eye().Object().SetPosition(start + way * share + Vec3{0, Rise * std::sin(share * Pi), 0});
    });
}

}  // namespace game
