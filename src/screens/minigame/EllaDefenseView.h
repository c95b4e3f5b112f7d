#pragma once

#include "screens/minigame/EllaDefenseScene.h"
#include "screens/minigame/MiniGameView.h"

namespace engine {
class UICollider;
class UIWidget;
}  // namespace engine

namespace game {

/// Hold the Stall: a pin runs along a bar, and a press stops it. In the light Skitta strikes, holds or strikes back; beside it she is
/// struck.
class EllaDefenseView : public MiniGameView {
    COMPONENT(EllaDefenseView, MiniGameView)
public:
    GameObject* NextTouch() const override;

    /// How wide the light is for each action; the bar is 1.
    struct Bar {
        EllaDefenseActionType type{};
        float width = 0;
        static const RecordType Type;
    };

protected:
    Course CourseOf() const override;
    std::unique_ptr<MiniGameMode> NewMode() const override { return std::make_unique<MiniGameMode_EllaDefense>(); }
    bool Prepare() override;
    void ShowGuide() override;
    Routine Open() override;
    void Play(float seconds) override;
    int32_t Score() const override { return _scene ? _scene->Score().TotalScore() : 0; }
    void TellServer() override;
    void ShowResult(bool isWon) override;

private:
    void ChangePlayingState(EllaDefenseActionType type);
    void PutPendulum(float x);
    void Touch();
    void RefreshHp();
    Routine NextTurn(EllaDefenseActionType type);

    List<Ptr<Bar>> configs;
    Ref<UIWidget> bar, rangeObj;  // the pin runs along the bar's width
    Ref<GameObject> pendulumObj, rootAddedScore, rootAttackSuccessEffect;
    Ptr<UISwitcherByString> switcherByAction;  // "Attack", "Defense", "CounterAttack"
    List<Ref<UIWidget>> mobHp, ellaHp;
    List<Ref<UICollider>> touchAreas;
    Ref<UILabel> labelMobName, labelEllaName;

    Ref<EllaDefenseScene> _scene;
    const EllaDefenseData* _data = nullptr;
    EllaDefenseActionType _curActionType{};
    bool _directionRight = true, _isInputKey = true;
    float _curPendulumPosRate = 0;       // 0 the start of the bar, 1 its end
    float _rangeMin = 0, _rangeMax = 0;  // the same
    int32_t _repeatCount = 0;
};

}  // namespace game
