#pragma once

#include "battle/camera/CameraController.h"
#include "battle/screen/BattleViewParam.h"
#include "battle/stage/GameModes.h"
#include "engine/object/Routine.h"
#include "ui/ViewBase.h"

namespace engine {
class UILabel;
}

namespace game {

class UIBattleHero;
class UISkillButton;

/// The screen of every battle: sets it up, begins it once the camera is there, and sees it to its end.
class BattleView : public ViewBaseEx<BattleViewParam> {
    COMPONENT(BattleView, ViewBaseEx<BattleViewParam>)
public:
    game::ViewType ViewType() const override { return game::ViewType::BattleView; }
    static BattleView* Instance();
    BattleResult Result() const { return _result; }
    void CheckWhenBack(Func<void(bool)> callback) override;

    /// Decided: celebrates or mourns, tells the server, and opens the report.
    void SetResult(BattleResult result);
    int32_t KillCount(int32_t raceType) const { return _kills.ValueOf(raceType); }
    const Dict<int32_t, int32_t>& Kills() const { return _kills; }

    // ---- the buttons ----
    void ToggleGameState();  // pause
    void ToggleAutoBattle();
    void BeginDefaultAttack();
    void StopDefaultAttack();
    void Exit();

protected:
    void ResetPrivateVariables() override;
    void OnStartup() override;
    void OnCleanup() override;
    void OnUpdate() override;

private:
    void StartBattle();
    void BeginPlay();
    void ShowHeroes();
    void ShowSkills();
    Routine Finish();

    Ref<UILabel> labelWave, labelTime;
    List<Ref<UIBattleHero>> heroes;
    List<Ref<UISkillButton>> skills;
    Ref<GameObject> rootControls, rootPaused, markAuto;

    static inline Ref<BattleView> instance;
    BattleResult _result = BattleResult::None;
    Dict<int32_t, int32_t> _kills;
    bool _plays = false;
    int _shownSecond = -1, _shownWave = -1;
    float _waited = 0;
};

}  // namespace game
