#pragma once

#include "battle/rules/fort/GameMode_GuildWarOffense.h"
#include "battle/show/panel/UIBattleSubUi.h"
#include "screens/guildwar/GuildWarPopups.h"

namespace engine {
class UIProgressBar;
class UITexture;
}  // namespace engine

namespace game {

class UIBattleHeroList;

/// Who goes on into the next room. Without a hero: a place that is free.
struct UIGuildWarHeroSource {
    Ref<IActor> hero;
    bool leads = false, isSpent = false;
};
class UIGuildWarHeroElem : public UIInfo<UIGuildWarHeroSource> {
    COMPONENT(UIGuildWarHeroElem, UIInfo<UIGuildWarHeroSource>)
protected:
    void OnRefresh() override;
    void OnUpdate() override;

private:
    Ref<UITexture> texPortrait;
    Ref<UILabel> labelHp;
    Ref<UIProgressBar> barHp;
    Ref<GameObject> stateLeader, stateSpent, stateFallen;
    Ptr<UISwitcherByBool> switcherIsTaken;
    int32_t _shownHp = -1;
};
class UIGuildWarHeroList : public UIList<UIGuildWarHeroElem, UIGuildWarHeroSource> {
    COMPONENT(UIGuildWarHeroList, UIList<UIGuildWarHeroElem, UIGuildWarHeroSource>)
};

/// A room: behind, ahead, or this one.
struct UIGuildWarAreaSource {
    int32_t id = 0;
    String state;    // "Cleared", "Now", "Ahead"
    float time = 0;  // in which it was taken
};
class UIGuildWarAreaElem : public UIInfo<UIGuildWarAreaSource> {
    COMPONENT(UIGuildWarAreaElem, UIInfo<UIGuildWarAreaSource>)
protected:
    void OnRefresh() override;

private:
    Ref<UILabel> labelName, labelNumber, labelTime;
    Ptr<UISwitcherByString> switcherByState;
};
class UIGuildWarAreaList : public UIList<UIGuildWarAreaElem, UIGuildWarAreaSource> {
    COMPONENT(UIGuildWarAreaList, UIList<UIGuildWarAreaElem, UIGuildWarAreaSource>)
};

/// Hired hands who can still be called.
class UIGuildWarMercenarySummonPopup : public UIPopupBase {
    COMPONENT(UIGuildWarMercenarySummonPopup, UIPopupBase)
public:
    /// True: he has come.
    using SummonDelegate = Func<bool(const String& unitId)>;
    static void Show(const List<Ptr<GuildWarFortressUnitSchema>>& mercenaries, SummonDelegate summon, UIPopupCallback callback);
    void OnSelectedMercenaryListElem(UIGuildWarMercenaryListElem& elem);

private:
    Ref<UIGuildWarMercenaryList> mercList;
    SummonDelegate _summonDelegate;
};

/// The attack on a fort: before each room who goes in, how hurt he is, and one button. While they fight only the faces, and who can be
/// called for help.
class UIBattleGuildWarOffense : public UIBattleSubUi {
    COMPONENT(UIBattleGuildWarOffense, UIBattleSubUi)
public:
    void Init(const BattleSubUi&) override;
    bool IsCourse() const override { return true; }

    void StartBattle();
    void GiveUp();
    void SpawnMercenary();
    void ToggleAutoChange();
    void OnSelectedHeroListElem(UIGuildWarHeroElem& elem);

protected:
    void OnUpdate() override;
    void OnDestroy() override { HideBars(false); }

private:
    static GameMode_GuildWarOffense* Mode();
    void Refresh();
    void HideBars(bool hides);
    void OnChangeState(GameMode_GuildWarOffense::State state);
    void ChangeHero(const String& curActorId);
    bool CanDoAutoChange() const;
    void UpdateCountdown();
    void LookAtRoom();
    /// `then`: as soon as the camera has come there.
    void MoveCamera(Func<void()> then);

    Ref<UILabel> labelCountdown, labelOnward, labelMercenaryCooltime;
    Ref<GameObject> rootFight;
    Ref<UIBattleHeroList> heroList;
    Ref<UIGuildWarHeroList> restingHeroList;
    Ref<UIGuildWarAreaList> areaList;
    Ptr<UISwitcherByBool> switcherByIsInIntermission, switcherByHasHands, switcherByCanSummon, switcherByAutoChange, switcherIsFullAuto,
        switcherCanGoIn;
    float autoStartTimeAtFirst = 10, autoStartTime = 5;

    bool _listens = false, _cameraMoves = false, _hidesBars = false, _goesByItself = true;
    AutoBattleModeType _lastAutoBattleModeType = AutoBattleModeType::Manual;
    float _remainedAutoStartTime = -1;  // below 0: it isn't counted now
    int32_t _shownCount = -1, _shownCooltime = -1;
};

}  // namespace game
