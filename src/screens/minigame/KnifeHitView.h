#pragma once

#include "engine/model/Animator.h"
#include "screens/minigame/KnifeHitPlate.h"
#include "screens/minigame/MiniGameView.h"

namespace engine {
class UICollider;
class UIWidget;
}  // namespace engine

namespace game {

/// The Turning Plate: knives around a captain who holds still. A knife that meets another one ends the game.
class KnifeHitView : public MiniGameView {
    COMPONENT(KnifeHitView, MiniGameView)
public:
    GameObject* NextTouch() const override;

protected:
    Course CourseOf() const override { return {}; }
    std::unique_ptr<MiniGameMode> NewMode() const override { return std::make_unique<MiniGameMode_KnifeHit>(); }
    bool Prepare() override;
    Routine Enter() override;
    Routine Open() override;
    void Begin() override { StartRound(); }
    void Play(float seconds) override;
    void Halt() override;
    int32_t Score() const override { return _score.TotalScore(); }
    void AddTimeScore(float left) override { _score.CalculateTimeScore(left); }
    void TellServer() override;
    void ShowResult(bool isWon) override;
    void OnCleanup() override;

private:
    void SetupRound();
    void StartRound();
    void StopRound();
    void LetRoll(bool on);
    Routine StartNextRound();
    void SpawnKnife();
    void CallKnifeShoot();
    void OnHit(GameObject& knife, KnifeHitObjectType type, bool isLastKnife);
    void RefreshKnifeHp();
    void Act(const char* state);

    Ref<KnifeHitPlate> plate;
    Ref<GameObject> knifeSpawnPosObj;
    List<Ref<UICollider>> shootAreas;
    List<Ref<UIWidget>> knifeHpList;  // one for each knife of a round
    Ref<UILabel> labelCurBonus, labelCurRound;
    Ref<UISlide> slideClear, slideEntryJulia, slideEntrySeaBoss;

    struct Flying {
        Ref<GameObject> knife;
        bool isLast;
    };
    KnifeHitScoreManager _score;
    const KnifeHitData* _cachedData = nullptr;
    const KnifeHitSetData* _curSetData = nullptr;
    size_t _curRound = 0;
    int32_t _curKnifeCnt = 0;  // not thrown yet
    bool _roundPlaying = false, _rolls = false;
    float _roundBegan = 0;      // by the time that was played
    size_t _nextRotChange = 0;  // of the round's speeds
    Ref<GameObject> _curKnife;  // waits to be thrown
    double _knifeReady = 0;     // when it has arrived
    std::vector<Flying> _flying;
    Ref<Animator> _thrower;
};

}  // namespace game
