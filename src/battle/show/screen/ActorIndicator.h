#pragma once

#include <memory>

#include "core/Singleton.h"
#include "engine/object/Component.h"

namespace game {

class IActor;
class PoolingEffect;

/// Circles on the ground: under one fighter while the player leads him, and under the enemy whom he then means.
class ActorIndicator {
public:
    enum class ActorCircleType : int32_t { None, ControlActor, NonControlActor };

    explicit ActorIndicator(IActor& body) : _body(&body) {}
    ~ActorIndicator() { SetActive(false); }
    ActorIndicator(const ActorIndicator&) = delete;

    IActor* Actor() const { return _body.Get(); }
    ActorCircleType GetCircleType() const;
    void SetActive(bool active);
    void Update();

private:
    void ShowTarget(IActor* target);

    Ref<IActor> _body, _target;
    Ref<PoolingEffect> _actorCircle, _targetCircle;
    bool _active = true;
};

/// The circles of all whom the player may lead.
class ActorIndicatorManager : public Component, public Singleton<ActorIndicatorManager> {
    COMPONENT(ActorIndicatorManager, Component)
public:
    static constexpr const char* ObjectName = "~ActorIndicatorManager";
    static constexpr bool DiesWithItsScene = true;

    /// For as long as he exists; hidden fighters have none.
    void Register(IActor& actor);
    ActorIndicator* GetIndicator(const IActor& actor) const;

protected:
    void OnLateUpdate() override;

private:
    std::vector<std::unique_ptr<ActorIndicator>> _indicators;
};

}  // namespace game
