#pragma once

#include "battle/rules/stage/GameModes.h"
#include "battle/show/camera/CameraController.h"
#include "battle/show/screen/BattleViewParam.h"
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
class UIBattleHero;
class UISlide;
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
    /// A panel that only some battles have, by its class: shown until it is hidden, or the whole interface is.
    template <class T>
    T* ShowSubUI() {
        return static_cast<T*>(ShowSubUI(T::StaticType()));
    }
    template <class T>
    void HideSubUI() {
        HideSubUI(&T::StaticType());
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
    Component* ShowSubUI(const ComponentType& type);
    void HideSubUI(const ComponentType* type);  // null: all
    Routine LeaveWhenLoaded();
    static ActorGroup* Team();
    bool IsLesson() const;
    void StartBattle();
    void CreateTeam();
    void BeginPlay();
    void LogMissing();
    void InvalidateAutoBattleMode();
    void InvalidateSpeed();
    void ShowHeroes();
    void ShowWave();
    Routine Finish();
    void SendResult();
    void CountKill(const IActor& actor);

    Ref<UILabel> labelWave, labelTime;
    Ref<GameObject> rootCourse;  // both
    List<Ref<UIBattleHero>> heroes;
    Ref<GameObject> rootControls, rootPaused, markAuto, markFast, rootJoystick, rootSkills, rootTeamSkills;
    List<Ref<UISlide>> slides;  // of all that surrounds the field
    List<Ref<Component>> _subUIList = Empty;
    Ref<UIGrid> gridWaves;  // a lamp for each wave
    List<Ref<GameObject>> waveLamps, waveLights;
    Ref<UICollider> attackArea;  // pressed as long as the hero is to strike

    static inline Ref<BattleView> instance;
    static inline bool hurries = false;  // the next battles too
    BattleResult _result = BattleResult::None;
    List<Ptr<KillDesc>> _kills;
    bool _plays = false, _tells = false;  // begun; over, and on its way to the server
    int _shownSecond = -1, _shownWave = -1;
    float _waited = 0;
    std::vector<std::string> _missing;  // logged already
};

}  // namespace game
