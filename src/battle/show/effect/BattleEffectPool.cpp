/*
 * Spawns effects described by table entries and limits how many of one entry play together.
 * BattleEffectUtil places a single effect on an actor or at a point. BattleEffectPool::Spawn makes
 * room in the entry's list, lets BattleEffectUtil create the effect and adds it at the back; the
 * effect's OnStop then leads to Forget, which takes it out again. Effects spawned through
 * BattleEffectUtil directly are not counted.
 */
#include "battle/show/effect/BattleEffectPool.h"

#include "battle/rules/actor/GameOptionExtension.h"
#include "battle/rules/actor/ModelData.h"
#include "battle/rules/ground/PathFinder.h"
#include "battle/show/camera/CameraController.h"
#include "battle/show/effect/EffectLoader.h"
#include "battle/show/effect/PoolingEffect.h"
#include "core/VantorHelper.h"
#include "engine/app/Application.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/scene/SceneCamera.h"

namespace game {

MEMBERS(BattleEffectPool)

// ---- one effect ----

PoolingEffect* BattleEffectUtil::Spawn(const BattleEffectSpawner& spawner, IActor& actor) {
    // Chooses what to attach to and how high, then turns and scales, and places the effect last.
    // There are three ways to place it: as a child of the attach object, following it from
    // outside, or left standing where it was at the start.
    PoolingEffect* effect = EffectLoader::SpawnPoolingEffectByPath(spawner.prefabPath);
    if (!effect) return nullptr;
    GameObject& object = effect->Object();
    GameObject* attach = &actor.Object();
    float height = 0;
    switch (spawner.attachPosition) {
        case EffectAttachPosition::None:
            // With nothing to attach to, the offset below is measured from the origin of the
            // world.
            attach = nullptr;
            break;
        case EffectAttachPosition::HeadTop:
            height = actor.Height();
            break;
        case EffectAttachPosition::BodyCenter:
            height = actor.Height() / 2;
            break;
        case EffectAttachPosition::Ground:
            break;
        case EffectAttachPosition::Spine:
            // The height stays 0, because the bone already has its own.
            attach = actor.ModelData().Spine();
            break;
    }
    if (spawner.alignToActorDir) object.SetRotation(actor.Object().Rotation());
    // The upper bound is raised to the lower one if need be, as std::clamp requires them in order.
    // With bounds 1 and 2 a radius of 3 gives 2; with 1 and 0 the scale is 1 for any radius.
    if (spawner.autoScale)
        object.SetLocalScale(object.LocalScale() *
                             std::clamp(actor.Radius(), spawner.minAutoScale, std::max(spawner.minAutoScale, spawner.maxAutoScale)));

    const Vec3 point = Vec3{0, height, 0} + spawner.offset;
    if (!spawner.worldSpace) {
        if (attach) object.SetParent(attach);
        object.SetLocalPosition(point);
    } else if (spawner.follow) {
        // The offset runs along the world's axes here and doesn't turn with the actor, unlike that
        // of a child. The position is also set at once, so the effect starts in the right place.
        effect->Follow(attach, point);
        object.SetPosition(attach ? attach->Position() + point : point);
    } else {
        object.SetPosition(attach ? attach->Position() + point : point);
    }
    effect->SetLoop(spawner.loop);
    return effect;
}

PoolingEffect* BattleEffectUtil::Spawn(const BattleEffectSpawner& spawner, Vec3 position) {
    // Of the entry only the path, the offset and the loop count here; there is no actor to take a
    // rotation or a size from.
    PoolingEffect* effect = EffectLoader::SpawnPoolingEffectByPath(spawner.prefabPath);
    if (!effect) return nullptr;
    effect->Object().SetPosition(position + spawner.offset);
    effect->SetLoop(spawner.loop);
    return effect;
}

void BattleEffectUtil::Preload(const BattleEffectSpawner& spawner) { EffectLoader::Preload(spawner.prefabPath, spawner.preloadCount); }
void BattleEffectUtil::PreloadTable() {
    for (const BattleEffectSpawner* spawner : BattleEffectTable::Instance().GetSpawnersToPreload()) Preload(*spawner);
}

void BattleEffectUtil::ShowSpawnEffect(IActor* actor, SpawnEffectType type) {
    if (!actor) return;
    const BattleEffectTable& table = BattleEffectTable::Instance();
    const BattleEffectSpawner& spawner = type == SpawnEffectType::BreakIntoIn    ? table.spawnBreakIntoIn
                                         : type == SpawnEffectType::BreakIntoOut ? table.spawnBreakIntoOut
                                                                                 : table.spawnDefault;
    if (PoolingEffect* effect = Spawn(spawner, *actor))
        effect->Object().SetLocalScale(effect->Object().LocalScale() * actor->Object().LocalScale().x);
}

void BattleEffectUtil::ShowTouchEffect(Vec3 position) {
    constexpr float AboveGround = 0.1f;
    // Uses the ground's height instead of the given one, and lifts the effect a little so that it
    // doesn't lie in the same plane as the ground.
    Spawn(BattleEffectTable::Instance().groundTarget, {position.x, PathFinder::GetBottomHeight(position) + AboveGround, position.z});
}

void BattleEffectUtil::TranslateToCamera(GameObject& object, float dist) {
    const CameraController* camera = CameraController::Instance();
    if (!camera) return;
    const Vec3 forward = Rotate(camera->Eye().Object().Rotation(), {0, 0, -1});
    // Steps back against the line of sight, towards the viewer, by dist.
    object.SetPosition(object.Position() - forward * dist);
}

// ---- how many ----

BattleEffectPool::Pool& BattleEffectPool::PoolOf(const BattleEffectSpawner& spawner) {
    // Entries are told apart by address, so a spawner has to stay where it is for as long as its
    // pool exists; a copy would get a limit of its own. The returned reference holds only until
    // _pools grows.
    for (Pool& pool : _pools)
        if (pool.spawner == &spawner) return pool;
    return _pools.emplace_back(&spawner);
}
void BattleEffectPool::Forget(PoolingEffect& effect) {
    // Also drops references that have gone null, in all the pools.
    for (Pool& pool : _pools) std::erase_if(pool.spawned, [&](const auto& playing) { return !playing || playing.Get() == &effect; });
}

void BattleEffectPool::Spawn(IActor& actor, const BattleEffectSpawner& spawner, bool translateToCamera, size_t limitCount) {
    if (GameOptionExtension::ShouldSimplifyEffect(actor)) return;
    // Made on first use, one for each world, and handed to Keep.
    if (!_instance) {
        World& world = Application::Instance()->GetWorld();
        GameObject& object = world.Create("~BattleEffectPool");
        world.Keep(object);
        _instance = &object.Add<BattleEffectPool>();
    }
    auto& playing = _instance->PoolOf(spawner).spawned;
    std::erase_if(playing, [](const auto& effect) { return !effect; });  // gone with its fighter, or with its scene
    // At a limit of 3 with 3 playing, the oldest is stopped and its OnStop handler removes it,
    // which leaves 2 and room for the new one. limitCount must be at least 1, since front needs an
    // entry.
    if (playing.size() >= limitCount) playing.front()->Stop(true);
    PoolingEffect* effect = BattleEffectUtil::Spawn(spawner, actor);
    if (!effect) return;
    effect->OnStop.Add(_instance.Get(), [](PoolingEffect& stopped) { _instance->Forget(stopped); });
    // Looked up again instead of using `playing`, which would dangle if _pools had grown in the
    // meantime.
    _instance->PoolOf(spawner).spawned.push_back(effect);
    // An actor on the focus layer takes its effect along, so both are drawn on the same layer.
    if (actor.Object().Layer() == LayerFocus) VantorHelper::SetLayer(effect->Object(), LayerFocus);
    if (translateToCamera) BattleEffectUtil::TranslateToCamera(effect->Object(), actor.Radius());
}

}  // namespace game
