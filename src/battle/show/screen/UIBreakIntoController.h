#pragma once

#include "battle/rules/actor/IActor.h"
#include "engine/base/Hook.h"
#include "engine/base/PerWorld.h"
#include "ui/UIPopupBase.h"

namespace engine {
class UILabel;
class UISprite;
}  // namespace engine

namespace game {

struct StageBreakIntoData;
struct StageData;

/// Calls heroes who don't fight into a running battle, where its stage allows that: by a touch, or by themselves when an enemy comes near.
class UIBreakIntoController : public Component {
    COMPONENT(UIBreakIntoController, Component)
public:
    /// Whom the player may choose from. `choose` says yes when he comes.
    struct Choice {
        List<Ptr<ActorSchema>> actors;
        Func<bool(const Ptr<ActorSchema>&)> choose, isAssigned, cantUse;
        String blockReason, description;
        UIPopupCallback closed;
    };
    /// Opens the choice of a hero. False: it can't be opened.
    static inline Hook<bool(const Choice&)> chooseHero{"UIBreakIntoController::chooseHero", "choosing heroes"};

    /// Who may help where the stage doesn't let everybody in.
    static inline Hook<List<Ptr<ActorSchema>>(const StageData&, int32_t squadIdx)> whoMayCome{"UIBreakIntoController::whoMayCome",
                                                                                              "rules of squads"};

    /// The figures of those who would come first.
    static void Preload(const StageBreakIntoData* rules);
    void OnClick();

protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    struct Context {
        String actorId;
        Ref<IActor> actor;  // while he is there
        bool dead = false;
        float remainTime = 0;
    };
    bool MaxActorNumOk() const;
    bool MaxCountOk() const;
    bool CanBreakInto() const { return cooltime <= 0 && MaxActorNumOk() && MaxCountOk(); }
    bool CantUseActor(const ActorSchema& hero) const;
    bool BreakIn(const Ptr<ActorSchema>& hero);
    void SendAway(Context& context);
    void ShowCooltime();
    void CallByItself();

    Ref<GameObject> rootCooltime, rootCantUse, rootLocked;
    Ref<UISprite> sprCooltime;
    Ref<UILabel> labelCooltime;
    const StageBreakIntoData* data = nullptr;
    float cooltime = 0, autoBreakIntoDelay = 0;
    int32_t cnt = 0;
    int shownSeconds = -1;
    std::vector<Context> contexts;
    static inline PerWorld<std::vector<Ptr<ActorSchema>>> strongest;  // of those who don't fight; worked out once a battle
};

}  // namespace game
