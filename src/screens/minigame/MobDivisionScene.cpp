#include "screens/minigame/MobDivisionScene.h"

#include <cmath>

#include "battle/rules/actor/ModelLoader.h"
#include "core/MersenneTwister.h"
#include "engine/app/Application.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"

namespace game {

MEMBERS(MobDivisionScene, spawnPosObj, movePoints, gates)

namespace {

float Heading(Vec3 way) { return std::atan2(way.x, way.z) * 180 / Pi; }
void Act(const Ref<Animator>& who, const char* state) {
    if (who) who->CrossFade(state);
}

}  // namespace

MobDivisionScene* MobDivisionScene::Instance() { return Application::Instance()->GetWorld().Find<MobDivisionScene>(); }

void MobDivisionScene::Init(const MobDivisionData& data) {
    _data = &data;
    for (std::vector<Mob>* all : {&_mobs, &_sorted}) {
        for (const Mob& mob : *all) ModelLoader::Despawn(mob.figure.Get());
        all->clear();
    }
    for (const auto& target : data.targetDatas)
        ModelLoader::Despawn(ModelLoader::SpawnByType(target->race, 0));  // none is loaded in a play
    for (size_t i = movePoints.size(); i-- > 0;) SpawnMob(*movePoints[i]);
    if (spawnPosObj) SpawnMob(*spawnPosObj);
}

/// Whoever has left comes back as a new one: figures are used again.
void MobDivisionScene::SpawnMob(const GameObject& place) {
    if (_data->targetDatas.empty()) return;
    const MobDivisionTargetData& target = *_data->targetDatas[size_t(MersenneTwister::Range(0, int32_t(_data->targetDatas.size()) - 1))];
    GameObject* figure = ModelLoader::SpawnByType(target.race, 0);
    if (!figure) return;
    figure->SetParent(&Object());
    figure->SetPosition(place.Position());
    figure->SetLocalRotation(place.LocalRotation());
    figure->SetLocalScale(place.LocalScale());
    _mobs.push_back({figure, figure->Get<Animator>(), target.type, place.Position(), place.LocalScale().x});
    Act(_mobs.back().animator, "stay1");
}

bool MobDivisionScene::Flinches(const Mob& mob) {
    const ModelState* state = mob.animator ? mob.animator->Player().Current() : nullptr;
    return state && state->name == "damage1" && mob.animator->Player().NormalizedTime() < 1;
}

bool MobDivisionScene::IsWaiting(MobDivisionKindType& kind) const {
    if (_mobs.empty() || _mobs[0].walks || Flinches(_mobs[0])) return false;
    kind = _mobs[0].kind;
    return true;
}

MobDivisionScene::Answer MobDivisionScene::ExecuteKeyEvent(MobDivisionKindType type) {
    if (_mobs.empty() || _mobs[0].walks) return Answer::Ignored;
    if (_mobs[0].kind != type) {
        if (_mobs[0].animator) _mobs[0].animator->Play("damage1");
        return Answer::Wrong;
    }
    if (Flinches(_mobs[0])) return Answer::Ignored;
    _sorted.push_back(_mobs[0]);
    _mobs.erase(_mobs.begin());
    if (const Ref<GameObject> gate = gates.ValueAt(int64_t(type))) Walk(_sorted.back(), *gate);
    MoveNextPoint();
    if (spawnPosObj) SpawnMob(*spawnPosObj);
    return Answer::Right;
}

void MobDivisionScene::MoveNextPoint() {
    for (size_t i = 0; i < _mobs.size() && i < movePoints.size(); ++i) Walk(_mobs[i], *movePoints[movePoints.size() - 1 - i]);
}

void MobDivisionScene::Walk(Mob& mob, const GameObject& place) {
    mob.goal = place.Position();
    mob.size = place.LocalScale().x;
    if (!mob.walks) Act(mob.animator, "run1");
    mob.walks = true;
    if (mob.figure) mob.figure->SetLocalAngles({0, Heading(mob.goal - mob.figure->Position()), 0});
}

bool MobDivisionScene::Step(Mob& mob, float seconds) const {
    constexpr float OwnSpeed = 3.5f;
    const Vec3 left = mob.goal - mob.figure->Position();
    const float way = (_data->moveSpeed > 0 ? _data->moveSpeed : OwnSpeed) * seconds, whole = Length(left);
    const float share = whole <= way ? 1 : way / whole, size = mob.figure->LocalScale().x;
    mob.figure->SetPosition(mob.figure->Position() + left * share);
    mob.figure->SetLocalScale(size + (mob.size - size) * share);
    return whole <= way;
}

void MobDivisionScene::OnUpdate() {
    const float seconds = GetWorld().Clock().delta;
    for (size_t i = 0; i < _mobs.size(); ++i) {
        if (!_mobs[i].walks || !Step(_mobs[i], seconds)) continue;
        _mobs[i].walks = false;
        if (i < movePoints.size()) _mobs[i].figure->SetLocalRotation(movePoints[movePoints.size() - 1 - i]->LocalRotation());
        Act(_mobs[i].animator, "stay1");
    }
    std::erase_if(_sorted, [&](Mob& mob) {
        if (!Step(mob, seconds)) return false;
        ModelLoader::Despawn(mob.figure.Get());
        return true;
    });
}

void MobDivisionScene::Stop() {
    for (Mob& mob : _mobs) {
        mob.walks = false;
        Act(mob.animator, "stay1");
    }
}

}  // namespace game
