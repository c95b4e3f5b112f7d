#pragma once

#include <optional>

#include "account/social/IChatNotificationAcceptable.h"
#include "battle/rules/stage/BattleResult.h"
#include "battle/rules/stage/BattleViewParam.h"
#include "battle/show/camera/CameraController.h"
#include "battle/show/panel/UIBattleSubUi.h"
#include "engine/base/PerWorld.h"
#include "engine/object/Holders.h"
#include "engine/object/Routine.h"
#include "engine/ui/UICollider.h"
#include "ui/ViewBase.h"

namespace game {

class ActionPreload;
class ActorGroup;
class IActor;
class Stage;
class UIBattleHeroList;
class UIBattleHeroListElem;
class UIBattleMenu;
class UISlide;

/// A part of the battle's screen, and when it is there.
struct BattleUiByControlState {
    enum class When : int32_t { Playing, Paused, Always };

    Ref<UISlide> slide;
    When slideInState = When::Playing;
    bool isInManualMode = true, isInSemiAutoMode = true, isInFullAutoMode = true;
    bool isAnyMemberAlive = true, isAllMemberDead = true;  // of the player's heroes
    bool isForOrders = false;                              // only where his heroes take some: not in a league, nor in a break
    static const RecordType Type;
};
const EnumType* EnumNames(const BattleUiByControlState::When*);

/// The screen of every battle: sets it up, begins it once the camera is there, and sees it to its end (BattleFinish.cpp).
class BattleView : public ViewBaseEx<BattleViewParam>, public IChatNotificationAcceptable {
    COMPONENT(BattleView, ViewBaseEx<BattleViewParam>)
public:
    static BattleView* Instance();
    BattleResult Result() const { return _result; }
    bool IsPlayed() const { return _plays; }
    void CheckWhenBack(Func<void(bool)> callback) override;
    void CheckWhenPush(Func<void(bool)> callback) override;
    bool CanShowChatNotifictaion() const override;

    /// Decided: celebrates or mourns, and goes on with the next round or to the battle's end.
    void SetResult(BattleResult result);

    // ---- the interface ----
    /// Gone for as long as somebody wants it away.
    void HideUI(const Living& who);
    void ShowUI(const Living& who);
    /// A panel that only some battles have: shown until it is hidden, or the battle ends. Null: it can't be made.
    UIBattleSubUi* ShowSubUI(const BattleSubUi& panel);
    template <class T>
    T* ShowSubUI(const String& templateName = Empty) {
        return static_cast<T*>(ShowSubUI(BattleSubUi{.name = T::StaticType().name, .templateName = templateName}));
    }
    void HideSubUI(const String& name);
    /// Null unless it is shown.
    template <class T>
    T* FindSubUI() const {
        for (const auto& shown : _subUIList)
            if (shown && &shown->GetType() == &T::StaticType()) return static_cast<T*>(shown.Get());
        return nullptr;
    }

    // ---- what a lesson points at ----
    GameObject* AttackButton() const { return attackArea ? &attackArea->Object() : nullptr; }
    GameObject* SkillButtons() const { return rootSkills.Get(); }
    GameObject* TeamSkillButtons() const { return rootTeamSkills.Get(); }
    const std::vector<Ref<UIBattleHeroListElem>>& HeroList() const;

    /// The heroes at the edge: in the mode's own list, where its panel has one.
    const UIBattleHeroList* Heroes() const;
    void ShowsHeroesIn(UIBattleHeroList& list);

    // ---- the buttons ----
    void ToggleGameState();  // pause
    void ToggleFullAuto() { SetAutoBattle(AutoBattleModeType::FullAuto); }
    void ToggleSemiAuto() { SetAutoBattle(AutoBattleModeType::SemiAuto); }
    void ToggleCloseView();
    void ShowRecord();
    void Exit();

    /// What the servers have answered waits until the victory has been seen.
    void WhenSeen(Func<void()> hear);

    /// Whether the battle plays itself is another question than before.
    void InvalidateAutoBattleMode();

protected:
    void ResetPrivateVariables() override;
    void OnStartup() override;
    void OnCleanup() override;
    void OnUpdate() override;

private:
    // ---- the beginning ----
    Routine LeaveWhenLoaded();
    void Listen(Stage& stage);
    void Preload();
    void GetFightersReady();
    void PlayAlone(const String& cutsceneName);
    void PlayIntroCutscene();
    void StartBattle();
    void CreateTeam();
    void PlayReadyAnimation();
    Routine ReadyGo(Func<void()> done);
    bool CanBeginPlay() const;
    void BeginPlay();
    void LogMissing();

    // ---- while it goes on ----
    static ActorGroup* Team();
    void RefreshUiByControlState();
    bool IsIn(const BattleUiByControlState& panel) const;
    void ShowPanels();
    void ShowStatistics(RealtimeBattleStatModeType mode);
    void HidePanels();
    bool IsInMoment() const;
    bool WasInMoment() const;
    bool CanRest() const;  // one may ask for a pause
    bool MayPause() const;
    void PauseInBackground();
    void SetAutoBattle(AutoBattleModeType mode);
    void InvalidateMenu();

    // ---- the end ----
    void Settle();
    Routine Win();
    Routine WinWithEffects();
    Routine WinPlainly();
    Routine Lose();
    Routine Ceremony();
    Routine SlowMotion();
    Routine WaitUntilAllIsTaken(float look);
    Routine WaitUntilActorsAreStay();
    void GoOnAfterwards();
    void TellBeforeItIsSeen();
    void Tell();
    void TellEnd();
    void DoNextRound();
    Routine NextRound();

    Ref<GameObject> rootUi, rootPanels, rootSkills, rootTeamSkills, rootJoystick;
    Ref<GameObject> lockOnMessageRoot;  // while the hero means one enemy and no other
    List<Ptr<BattleUiByControlState>> battleUiByControlStateList;
    Ref<UIBattleHeroList> heroList, restingHeroList;  // while it goes on; in a pause
    Ref<UIBattleHeroList> modeHeroList;
    Ref<UIBattleMenu> battleMenu;
    Ref<UICollider> attackArea;  // pressed as long as the hero is to strike
    List<Ref<UIBattleSubUi>> _subUIList = Empty;
    std::optional<Vec3> _stickPlace;  // as laid out

    static inline PerWorld<Ref<BattleView>> instance;
    BattleResult _result = BattleResult::None;
    bool _plays = false, _tells = false;  // begun; over and seen, and on its way to the report
    bool _isTold = false;                 // the servers have been sent its end
    Func<void()> _answer;                 // of theirs, which he hears afterwards
    bool _isReadyAnimationPlaying = false, _isStartCameraStateDone = false;
    AutoBattleModeType _autoBattleMode = AutoBattleModeType::Manual;  // as it was when everything was last set up for it
    bool _canRest = true, _canZoom = true;                            // as the menu has it
    bool _pausesSoon = false;                                         // asked for in the middle of a great moment or an entrance
    bool _isAway = false;                                             // the game is in the background, since before the fight began
    float _sinceMoment = 1;                                           // seconds: its dark takes a while to lift
    Holders _uiHeldOff;
    Ptr<ActionPreload> _actions;  // of all who may fight
    Func<void()> _introEnded;     // the battle's music waits for it
    float _waited = 0, _shownAlpha = 1;
    std::vector<std::string> _missing;  // logged already
};

}  // namespace game
