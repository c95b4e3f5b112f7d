#pragma once

#include "battle/rules/stage/BattleResult.h"
#include "battle/rules/stage/BattleViewParam.h"
#include "battle/show/camera/CameraController.h"
#include "battle/show/screen/UIBattleSubUi.h"
#include "engine/object/Routine.h"
#include "engine/ui/UICollider.h"
#include "ui/ViewBase.h"

namespace engine {
class UIGrid;
class UILabel;
}  // namespace engine

namespace game {

class ActorGroup;
class IActor;
class Stage;
class UIBattleHero;
class UISlide;

/// The screen of every battle: sets it up, begins it once the camera is there, and sees it to its end.
class BattleView : public ViewBaseEx<BattleViewParam> {
    COMPONENT(BattleView, ViewBaseEx<BattleViewParam>)
public:
    game::ViewType ViewType() const override { return game::ViewType::BattleView; }
    static BattleView* Instance();
    BattleResult Result() const { return _result; }
    bool IsPlayed() const { return _plays; }
    void CheckWhenBack(Func<void(bool)> callback) override;

    /// Decided: celebrates or mourns, and goes on with the next round or to the battle's end.
    void SetResult(BattleResult result);
    /// A panel that only some battles have: shown until it is hidden, or the whole interface is. Null: it can't be made.
    UIBattleSubUi* ShowSubUI(const BattleSubUi& panel);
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
    const List<Ref<UISlide>>& Slides() const { return slides; }
    const List<Ref<UIBattleHero>>& HeroList() const { return heroes; }

    // ---- the buttons ----
    void ToggleGameState();  // pause
    void ToggleAutoBattle();
    void ToggleSpeed();
    void Exit();

protected:
    void ResetPrivateVariables() override;
    void OnStartup() override;
    void OnCleanup() override;
    void OnUpdate() override;

private:
    void HideAllSubUIs();
    Routine LeaveWhenLoaded();
    static ActorGroup* Team();
    void StartBattle();
    void Listen(Stage& stage);
    void Preload();
    void CreateTeam();
    void PlayReadyAnimation();
    void BeginPlay();
    bool MayPause() const;
    void PauseInBackground();
    void LogMissing();
    void InvalidateAutoBattleMode();
    void InvalidateSpeed();
    void ShowHeroes();
    void ShowWave();
    Routine Finish();
    void TellEnd();
    void DoNextRound();
    Routine NextRound();

    Ref<UILabel> labelWave, labelTime;
    Ref<GameObject> rootCourse;  // both
    List<Ref<UIBattleHero>> heroes;
    Ref<GameObject> rootControls, rootPaused, markAuto, markFast, rootJoystick, rootSkills, rootTeamSkills;
    List<Ref<UISlide>> slides;  // of all that surrounds the field
    List<Ref<UIBattleSubUi>> _subUIList = Empty;
    Ref<UIGrid> gridWaves;  // a lamp for each wave
    List<Ref<GameObject>> waveLamps, waveLights;
    Ref<UICollider> attackArea;  // pressed as long as the hero is to strike

    static inline Ref<BattleView> instance;
    static inline bool hurries = false;  // the next battles too
    BattleResult _result = BattleResult::None;
    bool _plays = false, _tells = false;  // begun; over, and on its way to the server
    bool _isReadyAnimationPlaying = false;
    int _shownSecond = -1, _shownWave = -1;
    float _waited = 0;
    std::vector<std::string> _missing;  // logged already
};

}  // namespace game
