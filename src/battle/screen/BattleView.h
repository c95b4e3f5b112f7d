#pragma once

#include "battle/camera/CameraController.h"
#include "battle/screen/BattleViewParam.h"
#include "battle/stage/GameModes.h"
#include "engine/object/Routine.h"
#include "ui/ViewBase.h"

namespace engine {
class UICollider;
class UIGrid;
class UILabel;
}  // namespace engine

namespace game {

class ActorGroup;
class IActor;
class UIBattleHero;
class UISkillButton;
struct KillDesc;

/// The screen of every battle: sets it up, begins it once the camera is there, and sees it to its end.
class BattleView : public ViewBaseEx<BattleViewParam> {
    COMPONENT(BattleView, ViewBaseEx<BattleViewParam>)
public:
    game::ViewType ViewType() const override { return game::ViewType::BattleView; }
    static BattleView* Instance();
    BattleResult Result() const { return _result; }
    bool IsPlayed() const { return _plays; }
    void CheckWhenBack(Func<void(bool)> callback) override;

    /// Decided: celebrates or mourns, tells the server, and opens the report.
    void SetResult(BattleResult result);
    // ---- the buttons ----
    void ToggleGameState();  // pause
    void ToggleAutoBattle();
    void Exit();

protected:
    void ResetPrivateVariables() override;
    void OnStartup() override;
    void OnCleanup() override;
    void OnUpdate() override;

private:
    Routine LeaveWhenLoaded();
    void StartBattle();
    void BeginPlay();
    void ShowHeroes();
    void ShowSkills();
    void ShowWave();
    Routine Finish();
    void SendResult();
    void CountKill(const IActor& actor);

    Ref<UILabel> labelWave, labelTime;
    List<Ref<UIBattleHero>> heroes;
    List<Ref<UISkillButton>> skills;
    Ref<GameObject> rootControls, rootPaused, markAuto, rootJoystick;
    Ref<UIGrid> gridWaves;  // a lamp for each wave
    List<Ref<GameObject>> waveLamps, waveLights;
    Ref<UICollider> attackArea;  // pressed as long as the hero is to strike

    static inline Ref<BattleView> instance;
    BattleResult _result = BattleResult::None;
    List<Ptr<KillDesc>> _kills;
    std::shared_ptr<ActorGroup> _team;
    bool _plays = false, _tells = false;  // begun; over, and on its way to the server
    int _shownSecond = -1, _shownWave = -1;
    float _waited = 0;
};

}  // namespace game
