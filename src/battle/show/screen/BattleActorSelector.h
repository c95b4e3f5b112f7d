#pragma once

#include <array>

#include "battle/rules/actor/IActor.h"

namespace game {

class UIBattleSelectedActorInfo;

enum class ActorSelectorType : int32_t { InPause, Targeting, Count };

/// Whom the player has pointed out. Whoever marks somebody asks here.
class IActorSelector {
public:
    virtual ~IActorSelector() = default;
    virtual void Select(ActorSelectorType, IActor*) {}
    virtual void Unselect(ActorSelectorType) {}
    virtual IActor* GetActor(ActorSelectorType) const { return nullptr; }
    /// Whom he touched in the pause, before whom his hero means.
    virtual IActor* GetActorByPriority() const { return nullptr; }
};

/// Has the present scene's selector; without one nobody is ever selected.
struct ActorServiceLocator {
    static IActorSelector& ActorSelector();
    static void Provide(IActorSelector* selector);  // null: none
};

/// A battle's selector. Somebody who is touched in the pause stands in the light, his card beside him.
class BattleActorSelector : public Component, public IActorSelector {
    COMPONENT(BattleActorSelector, Component)
public:
    void Select(ActorSelectorType type, IActor* actor) override;
    void Unselect(ActorSelectorType type) override;
    IActor* GetActor(ActorSelectorType type) const override { return _actors[size_t(type)].Get(); }
    IActor* GetActorByPriority() const override;

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    void UnselectAll();
    void SetInLight(IActor* actor);

    Ref<UIBattleSelectedActorInfo> actorInfo;
    Ref<GameObject> rootUnselected;  // in the place of the card until somebody is chosen
    std::array<Ref<IActor>, size_t(ActorSelectorType::Count)> _actors;
    Ref<IActor> _inLight;
};

}  // namespace game
