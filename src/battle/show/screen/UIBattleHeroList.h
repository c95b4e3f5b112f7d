#pragma once

#include <algorithm>

#include "battle/rules/actor/IActor.h"

namespace engine {
class UILabel;
class UIProgressBar;
class UITexture;
class UIWidget;
}  // namespace engine

namespace game {

class ActorGroup;
class UIBattleHeroListElem;

/// What differs between battles in what a touch on a hero's face does, and what his entry shows beyond his health. This one is for battles
/// on this device.
class UIBattleHeroListElemTrait {
public:
    virtual ~UIBattleHeroListElemTrait() = default;
    virtual void Set(UIBattleHeroListElem&) {}
    virtual void Update(UIBattleHeroListElem&) {}
    /// A touch makes him the one who is led.
    virtual void OnSelected(UIBattleHeroListElem& elem);
    /// He has fallen, and the same touch brings him back, or somebody else in his place.
    static bool CanSendIn(const IActor& hero);
    /// While the battle plays itself nobody is led: how one leads again, or why one can't.
    static void TellHowToLead();
};

/// One of the player's heroes at the edge of a battle: his face, level, health and power, and how he fights by himself.
class UIBattleHeroListElem : public Component {
    COMPONENT(UIBattleHeroListElem, Component)
public:
    void Set(IActor& actor);
    void Select() { trait->OnSelected(*this); }
    IActor* Actor() const { return actor.Get(); }
    const GameObject* FaceObject() const;
    /// Of a hero among others: whether his company leads the room, has lost its line, and how many seconds he still lies there.
    void ShowCompany(bool isMaster, bool isAway, float untilRevival);
    Vec3 Face() const { return FaceObject()->Position(); }  // where it is

    /// Live battles have a trait of their own.
    static inline std::unique_ptr<UIBattleHeroListElemTrait> (*MakeTrait)(const IActor& actor) = nullptr;

protected:
    void OnUpdate() override;

private:
    void Find();

    Ref<UITexture> texPortrait;
    Ref<UIProgressBar> barHp, barRp;
    Ref<UILabel> labelLevel, labelAIAggression, labelAITarget;
    Ref<GameObject> controlState, aliveState, deadState, changeState, masterState, disconnectState;
    Ref<UIWidget> dangerMark;  // over his face, the less he has left
    Ref<UILabel> labelReviveDuration;
    String shownDuration = Empty;
    Ref<IActor> actor;
    String actorId;
    int32_t netId = 0;
    std::unique_ptr<UIBattleHeroListElemTrait> trait = std::make_unique<UIBattleHeroListElemTrait>();
};

/// The player's heroes, one below the other. The one who is led is larger; the others glide out of his way.
class UIBattleHeroList : public Component {
    COMPONENT(UIBattleHeroList, Component)
public:
    void Set(const ActorGroup* group);
    void Set(const std::vector<IActor*>& heroes);
    const std::vector<Ref<UIBattleHeroListElem>>& Elems() const { return elems; }
    /// By how much its rows reach beyond the room of four: what stands below it goes so much further down.
    float Overhang() const {
        constexpr float Room = 271;
        return std::max(0.0f, height - Room);
    }

protected:
    void OnUpdate() override;

private:
    void Lay(bool atOnce);

    static constexpr size_t MaxItem = 16;
    String elem = "ui/prefab/UIBattleHeroListElem";
    float refHeight = 66, spacing = 2.6f, spacingSelectedTop = 0;  // units
    float selectedScale = 1, unselectedScale = 0.96f, smoothSpeed = 0.1f;

    struct Motion {
        Vec3 way, growth;
    };
    std::vector<Ref<UIBattleHeroListElem>> elems;
    std::vector<Motion> motions;
    float height = 0;  // of all rows, in units
};

}  // namespace game
