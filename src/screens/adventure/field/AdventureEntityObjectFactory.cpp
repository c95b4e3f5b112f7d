/*
 * Builds, replaces and removes the objects that stand for story entities on the field. Creation
 * turns an entity's desired appearance and location into a root object, either a character's own
 * or a bare one, and then hangs the sensor and blocker on it. Invalidation compares the object
 * with what the entity wants now, and either keeps it, moves it or puts a successor in its place.
 * Removal takes the sensor and blocker at once, but the body may stay until a behavior or a short
 * scene is over. Successors are found through the entity's number, so the removal code asks who is
 * registered under it before it hides or animates anything.
 */
#include "screens/adventure/field/AdventureEntityObjectFactory.h"

#include "account/team/Session.h"
#include "battle/rules/ground/Ground.h"
#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/ground/PathFinder.h"
#include "battle/rules/skill/ActionSystem.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/camera/CameraController.h"
#include "data/HeroRecords.h"
#include "data/RowOf.h"
#include "data/TeamRecords.h"
#include "engine/base/Log.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "screens/adventure/field/AdventureCharacter.h"
#include "screens/adventure/field/AdventureEntityActionHandler.h"
#include "screens/adventure/field/AdventureEntitySensor.h"
#include "screens/adventure/field/AdventureEntitySound.h"
#include "screens/adventure/field/AdventureLayoutBuilder.h"
#include "screens/adventure/field/ControllableSceneObjectManager.h"
#include "ui/OptionalParts.h"

namespace game {
namespace {

/// Nobody walks through it, as long as it is there.
class AdventureBlocker : public Component {
    COMPONENT(AdventureBlocker, Component)
public:
    /// Where it stands now, and no longer where it stood before.
    void Block(const AdventureShapeData& shape) {
        // Takes the former obstacle out of the mesh first, so a second call leaves one obstacle
        // and not two.
        OnDestroy();
        constexpr float High = 50;
        const float turn = Object().Parent() ? MathHelper::WrapAngle(Object().Parent()->LocalAngles().y) : 0;
        const Vec3 at = Object().Position();
        // Everything but a box counts as round, with sizeX as its radius. A box is given by its
        // half sizes: 3 by 2 becomes 1.5 and 1. Its own rot is added to the parent's turn.
        const bool isRound = shape.type != AdventureShapeData_Type::Box;
        if (NavMesh* mesh = Ground::Mesh())
            id = mesh->AddObstacle(isRound ? NavMesh::Obstacle{at, {0, High, 0}, 0, shape.sizeX}
                                           : NavMesh::Obstacle{at, {shape.sizeX / 2, High, shape.sizeZ / 2}, turn + shape.rot, 0});
    }

protected:
    void OnDestroy() override {
        NavMesh* mesh = Ground::Mesh();
        if (mesh && id) mesh->RemoveObstacle(std::exchange(id, 0));
    }

private:
    // 0 means that no obstacle is registered.
    uint32_t id = 0;
};
MEMBERS(AdventureBlocker)

struct Place {
    Vec3 at, lookAt;
};
// The height comes from the ground below x and z, not from the data. The point looked at lies one
// unit ahead: with rot 0 it is the place plus (0, 0, 1).
Place PlaceOf(const EntityLocationData& location) {
    const Vec3 at{location.x, PathFinder::GetBottomHeight({location.x, 0, location.z}), location.z};
    return {at, at + MathHelper::RotateVector({0, 0, 1}, location.rot)};
}
void PutAt(GameObject& object, const EntityLocationData& location) {
    const Place place = PlaceOf(location);
    object.SetPosition(place.at);
    object.SetRotation(LookRotation(place.lookAt - place.at));
}

// The name matters: invalidation and removal find these parts again as "Sensor" and "Blocker".
GameObject& AddPart(AdventureEntityObject& object, const char* name, const AdventureShapeData& shape) {
    GameObject& part = object.GetWorld().Create(name, &object.Object());
    part.SetLocalPosition({shape.posX, 0, shape.posZ});
    part.SetLocalAngles({0, shape.type == AdventureShapeData_Type::Box ? shape.rot : 0, 0});
    // Undoes the object's scale, so the sizes in the data hold for big and small bodies alike:
    // under a scale of 2 the part gets 0.5. A scale of 0 or less is left alone, as it can't be
    // divided by.
    const float scale = object.Object().LocalScale().y;
    if (scale > 0) part.SetLocalScale(1 / scale);
    return part;
}

// Needs Init to have run, for it reads the appearance and the height. A sensor of type Auto gets a
// capsule with radius 2, but a blocker of type Auto has no size to fall back on, so it is logged
// and left out.
void AttachSensorAndBlocker(AdventureEntityObject& object) {
    using enum AdventureShapeData_Type;
    constexpr float Near = 2;
    const AdventureShapeData &sensor = object.AppearanceData().sensor, &blocker = object.AppearanceData().blocker;
    if (sensor.type != None) {
        GameObject& part = AddPart(object, "Sensor", sensor);
        Collider& area = part.Add<Collider>();
        const float height = 2 * object.Height();
        if (sensor.type == Box) area.Set({}, {sensor.sizeX, height, sensor.sizeZ}, 0);
        else area.SetCapsule({}, sensor.type == Auto ? Near : sensor.sizeX, height);
        AdventureEntitySensor& made = part.Add<AdventureEntitySensor>();
        made.Init(object);
        object.SetSensor(&made);
    }
    if (blocker.type == Auto) LogError(object.Entity().Data().name + ": what stands in the way needs a size");
    else if (blocker.type != None) AddPart(object, "Blocker", blocker).Add<AdventureBlocker>().Block(blocker);
}

// Gives null if the race has no row or no actor could be made. Costume 1000 stands for whatever
// the team's actor of that race wears: 5 if he wears 5, and 0 if the team has no such actor. Other
// numbers are taken as they are.
GameObject* MakeCharacter(const Entity& entity, const EntityAppearanceData& appearance, const EntityLocationData& location) {
    constexpr int32_t OwnCostume = 1000;
    const auto [race, costume] = RaceTypeUtil::SplitRaceAndCostumeType(appearance.raceVar);
    if (!RowOf::Race(race)) return nullptr;
    const Ptr<ActorSchema> owned = costume == OwnCostume ? Team().FindActorByRaceType(race) : nullptr;
    const Place place = PlaceOf(location);
    AdventureCharacterParam param;
    param.name = entity.Data().name;
    param.race = race;
    param.costume = costume != OwnCostume ? costume : owned ? owned->costume : 0;
    param.pos = place.at;
    param.lookPos = place.lookAt;
    if (location.type == EntityLocationData_Type::Patrol) {
        constexpr float Rests = 2;
        param.walkCenterPos = place.at;
        param.walkRange = location.patrolRange;
        // One who walks but has no idle time rests for 2: range 5 with idle 0 gives 2. With range
        // 0 the idle time stays as given, even 0.
        param.sleepTime = location.patrolIdleTime > 0 || location.patrolRange == 0 ? location.patrolIdleTime : Rests;
        param.isWalkAnimationMode = location.usePatrolWalkAnim;
        param.speedFactor = location.patrolSpeedFactor;
    }
    AdventureCharacter* actor = AdventureCharacter::Create(param);
    if (actor && appearance.hideAnimEffects) ActionSystem::Ignore(*actor, ActionSystem::IgnoreType::AllExceptChangeState);
    return actor ? &actor->Object() : nullptr;
}

// Null has two meanings: the appearance is of another type, or the scene has no object by that
// name. Who must tell them apart checks the type as well.
GameObject* SceneObjectOf(const EntityAppearanceData& appearance) {
    return appearance.type == EntityAppearanceData_Type::SceneObject
               ? ControllableSceneObjectManager::Instance().FindSceneObjectByKey(appearance.sceneObjectName)
               : nullptr;
}

/// What was looked for goes to whoever has found it.
void PickUp(GameObject& found) {
    constexpr float Hands = 1, Seconds = 0.5f, Small = 0.2f;
    const IActor* finder = Stage::PlayerActor();
    const Vec3 to = (finder ? finder->Position() : found.Position()) + Vec3{0, Hands, 0};
    Tweens& tweens = found.GetWorld().GetTweens();
    // The tween wants a local goal, so the distance in the world is added to the local position.
    // Both tweens take equally long, so the thing is gone when it arrives.
    tweens.Move(found, found.LocalPosition() + to - found.Position(), {.seconds = Seconds, .ease = Ease::InOutCubic});
    tweens.Scale(found, found.LocalScale() * Small, {.seconds = Seconds, .ease = Ease::InCubic, .done = [&found] { found.Destroy(); }});
}

// Actor, root and the question of a successor are settled before DestroyEntityObject is called,
// since the last step depends on them.
void DestroyDirectly(AdventureEntityObject& object) {
    // The thing of the scene that stood for it, unless a successor uses it, too.
    const AdventureEntityObject* present = AdventureEntityObject::FindEntityObjectById(object.EntityId());
    GameObject* shown = SceneObjectOf(object.AppearanceData());
    if (shown && (!present || present == &object || SceneObjectOf(present->AppearanceData()) != shown)) shown->SetActive(false);
    IActor* actor = object.GetActor();
    GameObject& root = object.Object();
    // Only a dynamic entity with a body counts as found, and only if no other object has taken its
    // place; one that is merely replaced must not fly to the player.
    const bool isFound = object.Entity().IsDynamic() && object.HasRealBody() && (!present || present == &object);
    object.DestroyEntityObject();
    // An actor comes first, so a dynamic character is never picked up like a thing.
    if (actor) actor->DestroyActor(0);
    else if (isFound) PickUp(root);
    else root.Destroy();
}

}  // namespace

// Gives null if appearance, location, scene object or character is lacking; these checks come
// before any part is attached or event fired. A location passed in wins over the one the entity
// desires.
AdventureEntityObject* AdventureEntityObjectFactory::CreateEntityObject(const Ptr<Entity>& entity, Ptr<const EntityLocationData> location,
                                                                        bool isNew) {
    const EntityAppearanceData* appearance = entity->DesiredAppearanceData();
    if (!location) location = entity->DesiredLocationData();
    if (!appearance || !location) return nullptr;
    GameObject* sceneObject = SceneObjectOf(*appearance);
    if (appearance->type == EntityAppearanceData_Type::SceneObject && !sceneObject) return nullptr;
    GameObject* root = nullptr;
    if (AdventureCoreExtension::IsCharacterBased(appearance->type)) {
        root = MakeCharacter(*entity, *appearance, *location);
        if (!root) return nullptr;
    } else {
        // A scene object isn't the root: a bare object at the location carries sensor and blocker,
        // and the scene's own thing is only shown.
        root = &AdventureLayoutBuilder::Instance().GetWorld().Create(entity->Data().name);
        PutAt(*root, *location);
    }
    AdventureEntityObject& object = root->Add<AdventureEntityObject>();
    object.Init(entity, *appearance);
    object.SetLocationData(location);
    object.SetAnimationData(entity->DesiredAnimationData());
    object.SetTimerData(entity->DesiredTimerData());
    AttachSensorAndBlocker(object);
    Show(sceneObject, true);
    object.FireSoundEvent(AdventureEventForSound::OnCreate);
    object.FireSoundEvent(isNew ? AdventureEventForSound::OnCreateFirst : AdventureEventForSound::OnCreateChange);
    // A successor of a repeating entity doesn't run its creation behavior again; a new object
    // does, and so does a successor of any other entity.
    if (isNew || !entity->IsRepeat()) entity->RunBehaviorWithEntityEvent(AdventureEventType::OnCreateEntityObject, nullptr, true);
    return &object;
}

// The caller must go on with the result and not with the object passed in: it may be a successor,
// or null if none could be made.
AdventureEntityObject* AdventureEntityObjectFactory::InvalidateEntityObject(AdventureEntityObject& object) {
    Entity& entity = object.Entity();
    const auto wanted = entity.DesiredLocationData();
    const bool hasMoved = wanted && object.LocationData() && !EntityLocationData::GeographicEquals(*wanted, *object.LocationData());
    AdventureEntityObject* present = &object;
    // Appearances are compared by address, so another record means a new object even if its
    // content is equal. A repeating entity is also rebuilt when it has moved.
    if (entity.DesiredAppearanceData() != &object.AppearanceData() || (entity.IsRepeat() && hasMoved)) {
        const bool hadBody = object.HasRealBody();
        // A dynamic entity's successor stands where the old object stood; for others null makes
        // the creation take the desired location.
        const Ptr<const EntityLocationData> where = entity.IsDynamic() ? object.LocationData() : nullptr;
        AdventureLayoutBuilder::DestroyEntityObject(object, false);
        present = CreateEntityObject(entity.shared_from_this(), where, false);
        if (!present) return nullptr;
        present->TakeOver(object);
        if (!hadBody && present->HasRealBody()) AdventureLayoutBuilder::RunSpawnSequence(*present, true);
    } else if (!entity.IsDynamic() && wanted && hasMoved) {
        // The object must be moved before Block, which reads its position from the world; the
        // obstacle in the mesh doesn't follow by itself. Storing the location keeps the next pass
        // from seeing the same move again.
        PutAt(object.Object(), *wanted);
        object.SetLocationData(wanted);
        if (const GameObject* part = object.Object().Find("Blocker")) part->Get<AdventureBlocker>()->Block(object.AppearanceData().blocker);
    }
    present->SetAnimationData(entity.DesiredAnimationData());
    present->SetTimerData(entity.DesiredTimerData());
    return present;
}

/// Who has just been brought something enjoys it before he goes. Gives the seconds; 0 for all others.
static float Enjoy(const AdventureEntityObject& object) {
    constexpr float Bowl = 6;
    const QuestObjectiveTargetContext* wanted = object.Entity().DynamicContext();
    // Only the receiver of a delivery who has an actor counts. Asking also starts his animation,
    // so this is to be called just once, when he is about to go.
    IActor* guest = wanted && wanted->objectiveData->type == QuestObjectiveData_Type::Delivery ? object.GetActor() : nullptr;
    if (guest) guest->AnimationSystem().ChangeState(AnimationStateType::Victory1);
    return guest ? Bowl : 0;
}

void AdventureEntityObjectFactory::DestroyEntityObject(AdventureEntityObject& object, bool withDestroyEvent,
                                                       Func<void(AdventureEntityObject&)> before) {
    // A further call while the object is already going does nothing, and its "before" isn't
    // called.
    if (object.InDestroyBehavior()) return;
    object.BeginDestroying();
    for (const char* part : {"Sensor", "Blocker"})
        if (GameObject* found = object.Object().Find(part)) found->Destroy();
    // This may run much later, so it holds a Ref and does nothing if the object has gone
    // meanwhile. "before" still gets the object whole.
    const auto end = [kept = Ref<AdventureEntityObject>(&object), before] {
        if (!kept) return;
        if (before) before(*kept);
        DestroyDirectly(*kept);
    };
    if (withDestroyEvent) {
        const auto last =
            object.Entity().RunBehaviorWithEntityEvent(AdventureEventType::OnDestroyEntityObject, [end](IEntityActionHandlerResult) {
            end();
            AdventureLayoutBuilder::Invalidate();  // it may be wanted again
        }, false);
        if (last) {
            last->Start();
            // If the behavior is still running after its start, its callback ends the object.
            // Otherwise the ways below apply.
            if (object.Entity().CurrentBehaviorData() == last->behavior) return;
        }
        // Reached only with the destroy event, so an object that is just being replaced doesn't
        // linger for these 6 seconds.
        if (const float stays = Enjoy(object); stays > 0) {
            object.GetWorld().GetTweens().After(&object, stays, end);
            return;
        }
    }
    end();
}

// The handler knows an entity's number, while the camera is given an object. After that object has
// been replaced this has to run again, or the camera isn't pointed at the successor. Number 0
// means no target; if the entity isn't on the field, the camera's target stays as it is.
void AdventureEntityObjectFactory::AcquireCameraTarget() {
    const AdventureEntityActionHandler* handler = AdventureEntityActionHandler::GetInstance();
    CameraController* camera = CameraController::Instance();
    if (!handler || !camera || !handler->AcquiredCameraTargetEntityId()) return;
    if (AdventureEntityObject* object = AdventureEntityObject::FindEntityObjectById(handler->AcquiredCameraTargetEntityId()))
        camera->ForcedCameraTarget = &object->Object();
}

}  // namespace game
