/*
 * Makes scenery an actor that can be hit, and keeps its obstacle on the nav mesh in line with
 * whether it blocks the way. OnCreate gives it parameters, figure, size and a damage listener, and
 * OnStart lays the obstacle, which opening, shattering or destroying takes away again. Effects,
 * sounds and flying pieces are left to listeners, who learn of them through events.
 */
#include "battle/rules/stage/Prop.h"

#include <algorithm>

#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/HitType.h"
#include "battle/rules/actor/ModelData.h"
#include "battle/rules/actor/ModelLoader.h"
#include "battle/rules/ground/Ground.h"
#include "battle/rules/stage/StagePart.h"
#include "engine/app/Application.h"
#include "engine/object/Members.h"
#include "engine/physics/Collider.h"
#include "engine/record/Record.h"

namespace game {

RECORD_ENUM_NAMED(Prop::EventType, "Prop.EventType", OnCreate, OnHit, OnDestroy)
RECORD_ENUM_NAMED(Prop::ActionType, "Prop.ActionType", None, PlayEffect, PlaySound)
RECORD_ENUM_NAMED(Prop::InteriorType, "Prop.InteriorType", Wood, Stone, None)
RECORD_IN(Prop, AnimationSound, name, clipPath)
RECORD_IN(Prop, Action, eventType, actionType, strParameter)
MEMBERS(Prop, modelName, isBreakable, interiorType, animationSounds, actions, useDefaultTintColor, defaultTintColor)

void Prop::OnCreate() {
    if (!Application::Instance()) return;  // somebody only measures the ground
    ActorType = game::ActorType::Prop;
    FixedMaxHp = std::max(FixedMaxHp, 1.0f);
    const auto parameter = std::make_shared<ActorParameter>();  // its own: blows leave stacks behind
    parameter->SetEmpty();
    SetParameter(parameter);
    if (GameObject* figure = modelName.empty() ? nullptr : ModelLoader::SpawnByModelName(modelName)) figure->SetParent(&Object(), true);
    if (const Collider* body = Object().Get<Collider>()) {
        const Vec3 reach = body->GetShape().Reach();
        // Reach is measured from the middle, hence the doubled height: a reach of 0.5, 1 and 0.3
        // gives a radius of 0.5 and a height of 2. Without a collider both keep their values.
        ModelData().radius = std::max(reach.x, reach.z);
        ModelData().height = 2 * reach.y;
    }
    StagePart<Prop>::AddAll(*this);
    Events().Damaged.Add(this, [this](IActor&, const DamageInfo& blow) {
        // Breaking goes first, so at the last blow listeners get OnDestroy before OnHit.
        if (CurHp() <= 0) Break(blow.attacker, blow.hitType);
        Happened(EventType::OnHit);
    });
    Happened(EventType::OnCreate);
    if (useDefaultTintColor) SetTintColor(defaultTintColor);
    ActorManager::Instance().Add(*this);
}
void Prop::OnStart() { StandInTheWay(true); }
void Prop::OnDestroy() {
    StandInTheWay(false);
    ActorManager::RemoveActor(*this);
}

Vec3 Prop::CenterPos() const { return Position() + Vec3{0, Height() / 2, 0}; }

void Prop::StandInTheWay(bool stands) {
    NavMesh* ground = Ground::Mesh();
    const Collider* body = Object().Get<Collider>();
    // Asking for the state it already has does nothing, so a door that was opened and then
    // shatters doesn't remove its obstacle twice. An id of 0 stands for no obstacle.
    if (!ground || !body || stands == (_obstacle != 0)) return;
    if (stands) {
        _obstacle = ground->AddObstacle(NavMesh::Obstacle::Of(body->GetShape()));
    } else {
        ground->RemoveObstacle(_obstacle);
        _obstacle = 0;
    }
}

void Prop::PlayAnimation(const String& clipName, float speed) {
    Animated(clipName, speed);
    if (clipName == "Open") StandInTheWay(false);
    if (clipName == "Close") StandInTheWay(true);
}

void Prop::Break(const IActor* attacker, int32_t hitType) {
    constexpr float ByLarge = 200, BySkill = 50, ByBlow = 25, Large = 1;
    // Size goes before skill: an attacker with a radius of 1 gives 200 even with a plain blow.
    // Without an attacker it is 50 for a skill and 25 otherwise.
    Shatter(attacker && attacker->Radius() >= Large ? ByLarge : hitType & HitTypeDefine::Skill ? BySkill : ByBlow);
}
void Prop::Shatter(float force) {
    // Set before anything else happens, so a listener that calls back in here changes nothing, and
    // IsDead already holds when Broken is raised.
    if (std::exchange(_breaked, true)) return;
    StandInTheWay(false);
    for (const auto& component : Object().Components())
        if (auto* collider = dynamic_cast<Collider*>(component.get())) collider->SetEnabled(false);
    Broken(force);
    Happened(EventType::OnDestroy);
}

}  // namespace game
