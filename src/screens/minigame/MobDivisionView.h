#pragma once

#include "screens/minigame/MiniGameView.h"
#include "screens/minigame/MobDivisionScene.h"

namespace engine {
class UICollider;
}

namespace game {

/// Sorting Night: the first creature in the queue, three gates, and the button of its kind.
class MobDivisionView : public MiniGameView {
    COMPONENT(MobDivisionView, MiniGameView)
public:
    GameObject* NextTouch() const override;

protected:
    Course CourseOf() const override { return {.endsByTime = true}; }
    std::unique_ptr<MiniGameMode> NewMode() const override { return std::make_unique<MiniGameMode_MobDivision>(*this); }
    bool Prepare() override;
    void Play(float) override {}
    void Halt() override;
    int32_t Score() const override { return _score.TotalScore(); }
    void TellServer() override;
    void ShowResult(bool isWon) override;

private:
    void Touch(MobDivisionKindType type);
    void RecordGameInfo(MobDivisionKindType type, bool isSuccess);
    void RefreshCombo();

    List<Ref<UICollider>> buttonColliders;  // by MobDivisionKindType
    List<Ref<GameObject>> rootAddedScores;  // over the gates, the same
    Ref<GameObject> objCombo, rootFailEffect;
    Ref<UILabel> labelCombo;

    Ref<MobDivisionScene> _scene;
    MobDivisionScoreManager _score;
    // What the server reckons by.
    List<int32_t> _inputKinds = Empty;
    List<int64_t> _inputTimes = Empty;
    List<bool> _inputResults = Empty;
    List<int32_t> _comboCounts = Empty;
    bool _isFirstFailed = true;  // no wrong press yet
};

}  // namespace game
