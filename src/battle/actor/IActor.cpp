#include "battle/actor/IActor.h"

#include "battle/actor/ModelData.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"

namespace game {

MEMBERS(IActor)

template <class Interface>
static Interface* Nothing() {
    // One object per interface, shared by all actors lacking that system, so it must hold no state
    // of an actor.
    static Interface none;
    return &none;
}

IActor::IActor()
    : _animation(Nothing<IAnimationSystem>()),
      _rendering(Nothing<IRenderingSystem>()),
      _sound(Nothing<ISoundSystem>()),
      _ai(Nothing<IAISystem>()),
      _effect(Nothing<IEffectSystem>()),
      _action(Nothing<IActionSystem>()),
      _skill(Nothing<ISkillSystem>()),
      _condition(Nothing<IConditionSystem>()),
      _control(Nothing<IControlSystem>()),
      _summon(Nothing<ISummonMaster>()) {
    static const Ptr<ActorParameterBase> nobody = [] {
        const auto parameter = std::make_shared<ActorParameterBase>();
        parameter->SetEmpty();
        return parameter;
    }();
    _parameter = nobody;
}

bool IActor::IsEnemyOf(const IActor& other) const {
    // Different flags suffice: None and Red are enemies, two actors of None are not.
    return &other != this && TeamFlag != TeamFlagType::Yellow && other.TeamFlag != TeamFlagType::Yellow && TeamFlag != other.TeamFlag;
}

game::ModelData& IActor::ModelData() const {
    // Looked up or added on first use, then remembered.
    if (!_modelData) _modelData = &Object().GetOrAdd<game::ModelData>();
    return *_modelData;
}
float IActor::Radius() const { return ModelData().radius; }
float IActor::Height() const { return ModelData().height; }

void IActor::OnUpdate() { UpdateByTime(GetWorld().Clock().delta); }

void IActor::UpdateByTime(float seconds) {
    _events.Update();
    // The event comes even while time stands still, with the seconds unchanged, so listeners must
    // heed the flag. Without a checker time passes.
    _events.TimeUpdate(seconds, !TimeUpdateChecker || TimeUpdateChecker());
}

Vec3 IActor::Position() const { return Object().Position(); }
void IActor::SetPosition(Vec3 position) { Object().SetPosition(position); }
float IActor::Angle() const { return Object().LocalAngles().y; }

void IActor::SetLayer(int layer) {
    Object().SetLayer(layer);
    _events.LayerChanged(*this, layer);
}
void IActor::Show() {
    SetEnabled(true);
    _events.Showed(*this);
}
void IActor::Hide() {
    SetEnabled(false);
    _events.Hided(*this);
}

}  // namespace game
