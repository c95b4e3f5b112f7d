#pragma once

#include "battle/rules/actor/IActor.h"
#include "battle/show/panel/UIBattleSubUi.h"

namespace engine {
class UILabel;
class UIProgressBar;
class UITexture;
}  // namespace engine

namespace game {

struct BattleStat;
class GameMode_FlagPvpBase;
class UIFlagPvpEntryInfo;

/// One of those who fight: his face, whether he stands, and a number of what he has done, for whoever wants to see it.
class UIBattleFlagPvpHeroListElem : public Component {
    COMPONENT(UIBattleFlagPvpHeroListElem, Component)
public:
    void Set(IActor& actor);
    void SetMode(const String& mode);
    IActor* Actor() const { return actor.Get(); }

protected:
    void OnUpdate() override;

private:
    Ref<UITexture> texPortrait;
    Ref<UILabel> labelValue;
    Ref<UIProgressBar> barHp;
    Ref<GameObject> deadState, leaderState, reserveState, redState, blueState;
    Ref<IActor> actor;
    Ptr<BattleStat> stat;  // of him; it is his for the whole battle
    String mode;
    int32_t shown = -1;
};

/// The panel over a battle on the Great Stage: how much each side has left, the time, and who fights. Made ready again for each round.
class UIBattleFlagPvp : public UIBattleSubUi {
    COMPONENT(UIBattleFlagPvp, UIBattleSubUi)
public:
    void Init(const BattleSubUi&) override;
    /// Whether every fall is told at the side. Faces at the top tell enough.
    static inline PerWorld<bool> showKillNotification;

    // ---- the buttons ----
    void SpeedUp() { ChangeSpeed(1); }
    void SpeedDown() { ChangeSpeed(-1); }
    /// Only faces; what each has dealt, with numbers over their heads; what each has taken; how much he has healed.
    void ToggleMode();

protected:
    void OnUpdate() override;

private:
    struct Side {
        std::vector<Ref<UIBattleFlagPvpHeroListElem>> faces;
        int reserves = 0;  // who haven't come yet; they count as unhurt
        int percent = -1;
    };
    void ShowSides();
    void AddFace(IActor& actor);
    void ShowRate(Side& side, const Ref<UIProgressBar>& bar, const Ref<UILabel>& label);
    void ShowTime();
    void ShowMode();
    void ChangeSpeed(int step);
    void ShowSpeed();

    Ref<UIFlagPvpEntryInfo> playerEntryInfo, opponentEntryInfo;  // gone where they stand in no league
    Ref<UIProgressBar> barPlayerRate, barOpponentRate;
    Ref<UILabel> labelPlayerRate, labelOpponentRate, labelPlayerName, labelOpponentName, labelRemainedTime, labelRound, labelSpeed,
        labelMode;
    Ptr<UISwitcherByBool> switcherCanSpeedUp, switcherCanSpeedDown;
    Ref<GameObject> rootPlayerHeroes, rootOpponentHeroes;
    String elem = "ui/prefab/UIBattleFlagPvpHeroListElem";
    float step = 70;  // from face to face: what each has done stands below, in six digits

    Side _player, _opponent;
    String _mode;
    int _lastSecond = -1;
};

}  // namespace game
