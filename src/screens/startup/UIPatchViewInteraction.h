#pragma once

#include "core/Game.h"
#include "engine/object/Asset.h"
#include "engine/object/Component.h"
#include "engine/object/Ease.h"
#include "engine/object/Routine.h"

namespace engine {
class AudioClip;
class UILabel;
class UIPictureAnimation;
class UIWidget;
struct UITouch;
}  // namespace engine

namespace game {

/// Something to do while content comes in: a hero runs, things fly towards him, and a touch at the right moment catches them. What was
/// caught is counted for good.
class UIPatchViewInteraction : public Component {
    COMPONENT(UIPatchViewInteraction, Component)
public:
    struct ItemConfig {
        Ref<UIWidget> itemObj;
        float speed = 0.4f;  // ways a second

        // Set at run time.
        bool isActive = false;  // until it is caught
        float posRate = 0;      // how far it has come
        bool isInRange = false, isOverActorPos = false;
        static const RecordType Type;
    };

    void OnStartup();
    void OnCleanup();
    void Advance(float seconds);
    /// What was caught in a run that is broken off counts all the same.
    void CheckAlreadyStarted();
    void StartGame(Func<void()> callback);  // when the hero has run in
    void EndGame(Func<void()> callback);    // when he has run off
    bool IsGameStarted() const { return _startGame; }

protected:
    void OnQuit() override { SaveScore(); }  // a desk closes its window without a background before

private:
    void Init();
    Routine RunIn(Func<void()> callback);
    Routine RunOff(Func<void()> callback);
    Routine Jump();
    void Press(const UITouch& touch);
    void Succeed();
    void Miss(bool showsLabel);
    void ShowCounters();
    void MoveActor(float from, float to, float seconds);
    void SaveScore() const;

    float startPosX = 0, endPosX = 0, startPosY = 0, endPosY = 0;  // the way of the things
    Ptr<Curve> itemPosYCurve;
    float successRangeRadius = 70, successRangeOffset = 0;
    float missMovePosY = 34, missAniDuration = 0.3f;
    List<Ptr<ItemConfig>> itemConfigs;
    Ref<UIWidget> actorTrans;
    Ref<UIPictureAnimation> actorSprAni;
    Ptr<Curve> countScaleCurve;
    Ref<GameObject> countRootObj;
    Ref<UIWidget> touchEffectRoot;
    AssetRef<AudioClip> comboAudioClip;
    Ref<UILabel> labelTapLeft, labelTapRight, labelCombo, labelMaxCombo, labelTotalScore;
    List<Ref<UILabel>> missLabels;
    float actorReadyTargetPosX = 0, actorStartTargetPosX = 0, actorEndTargetPosX = 0;

    bool _startGame = false, _endGame = false;
    int32_t _comboCount = 0, _maxComboCount = 0, _totalScore = 0;
    float _successMinPosX = 0, _successMaxPosX = 0;
    int32_t _curMissLabelIdx = -1;
    RoutineHandle jumping;
};

}  // namespace game
