/*
 * Runs a small catching game: items travel past a running actor, and a press catches those inside
 * a window around him. Init puts everything at its start, StartGame brings the actor in and then
 * opens play, Advance moves the items and finds the ones that got by, and EndGame fades them and
 * sends the actor off. Advance moves items and Press counts only while _startGame is set and
 * _endGame is not. Init loads the total score, and SaveScore writes it back when a run ends or is
 * broken off, in the background and on quitting.
 */
#include "screens/startup/UIPatchViewInteraction.h"

#include <algorithm>

#include "core/GlobalSaveData.h"
#include "data/tables/SoundTables.h"
#include "engine/app/Application.h"
#include "engine/audio/AudioClip.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIPictureAnimation.h"
#include "engine/ui/UISystem.h"
#include "ui/OptionalParts.h"

namespace game {

RECORD_IN(UIPatchViewInteraction, ItemConfig, itemObj, speed)
MEMBERS(UIPatchViewInteraction, startPosX, endPosX, startPosY, endPosY, itemPosYCurve, successRangeRadius, successRangeOffset, missMovePosY,
        missAniDuration, itemConfigs, actorTrans, actorSprAni, countScaleCurve, countRootObj, touchEffectRoot, comboAudioClip, labelTapLeft,
        labelTapRight, labelCombo, labelMaxCombo, labelTotalScore, missLabels, actorReadyTargetPosX, actorStartTargetPosX,
        actorEndTargetPosX)

namespace {

constexpr float Jump_Duration = 0.5f;
constexpr const char *Ani_Jump_Prefix = "jump_", *Ani_Run_Prefix = "run_";

void Show(const Ref<UILabel>& label, float alpha) {
    if (label) label->SetAlpha(alpha);
}
// Without a curve the height follows the way in a straight line.
float HeightAt(const Ptr<Curve>& curve, float rate) { return curve ? curve->At(rate) : rate; }

}  // namespace

void UIPatchViewInteraction::OnStartup() {
    GetWorld().Service<UISystem>().AnyPressed.Add(this, [this](const UITouch& touch) { Press(touch); });
    Application::Instance()->SystemEvent.Add(this, [this](const InputEvent& event) {
        if (event.kind == InputEvent::Kind::Background) SaveScore();
    });
    Init();
}
void UIPatchViewInteraction::OnCleanup() {
    // Both handlers hold a bare pointer to this component, so they have to be removed before it
    // goes.
    GetWorld().Service<UISystem>().AnyPressed.RemoveAllOf(this);
    Application::Instance()->SystemEvent.RemoveAllOf(this);
}

void UIPatchViewInteraction::Init() {
    // The catching window lies around the actor's running place: with a target of 100, an offset
    // of 10 and a radius of 70 it reaches from 40 to 180.
    const float middle = actorStartTargetPosX + successRangeOffset;
    _successMinPosX = middle - successRangeRadius;
    _successMaxPosX = middle + successRangeRadius;
    _startGame = _endGame = false;
    _comboCount = _maxComboCount = 0;
    _totalScore = GlobalSaveData::Instance().CDNGameTotalScore();
    _curMissLabelIdx = -1;
    for (const auto& item : itemConfigs) {
        if (!item || !item->itemObj) continue;
        item->isActive = true;
        item->posRate = 0;
        item->isInRange = item->isOverActorPos = false;
        item->itemObj->Object().SetActive(true);
        item->itemObj->Object().SetLocalPosition({startPosX, startPosY, 0});
        item->itemObj->SetAlpha(1);
    }
    for (const Ref<UILabel>& label : missLabels) Show(label, 0);
    Show(labelTapLeft, 0);
    Show(labelTapRight, 0);
    if (touchEffectRoot) touchEffectRoot->SetAlpha(0);
    if (actorSprAni) actorSprAni->Pause();
    if (actorTrans) MoveActor(actorReadyTargetPosX, actorReadyTargetPosX, 0);
    ShowCounters();
}

void UIPatchViewInteraction::CheckAlreadyStarted() {
    if (!_startGame) return;
    // Saving comes first, because Init clears _startGame, without which nothing is saved, and
    // reads the total back from the save data.
    SaveScore();
    Init();
}

void UIPatchViewInteraction::SaveScore() const {
    // Before the start the total is just what was loaded, so there is nothing to write.
    if (_startGame && _totalScore > 0) GlobalSaveData::Instance().SetCDNGameTotalScore(_totalScore);
}

// ---- in and off ----

void UIPatchViewInteraction::StartGame(Func<void()> callback) { GetWorld().Start(*this, RunIn(std::move(callback))); }

Routine UIPatchViewInteraction::RunIn(Func<void()> callback) {
    if (actorSprAni) actorSprAni->Play(Ani_Run_Prefix);
    MoveActor(actorReadyTargetPosX, actorStartTargetPosX, 1);
    // As long as the actor's run in. Items stand still and presses do nothing until it is over.
    co_await Seconds(1);
    _startGame = true;
    // The hints light up one after the other: the left one comes in until 0.2 s and fades until
    // 0.8 s, the right one starts at 0.2 s and is gone at 1.0 s. Without a left label the right
    // one starts at once.
    float later = 0;
    for (const Ref<UILabel>& hint : {labelTapLeft, labelTapRight}) {
        if (!hint) continue;
        Tweens& tweens = GetWorld().GetTweens();
        const auto fade = [hint](float alpha) { Show(hint, alpha); };
        tweens.Run(hint.Get(), 0, 1, {.seconds = 0.2f, .delay = later}, fade);
        tweens.Run(hint.Get(), 1, 0, {.seconds = 0.6f, .delay = later + 0.2f}, fade);
        later += 0.2f;
    }
    if (callback) callback();
}

void UIPatchViewInteraction::EndGame(Func<void()> callback) {
    // _startGame stays set, so the save below still goes through, while Advance and Press stop at
    // _endGame.
    _endGame = true;
    SaveScore();
    Show(labelCombo, 0);
    jumping.Stop();
    if (actorSprAni) actorSprAni->Play(Ani_Run_Prefix);
    GetWorld().Start(*this, RunOff(std::move(callback)));
}

Routine UIPatchViewInteraction::RunOff(Func<void()> callback) {
    for (const auto& item : itemConfigs)
        if (item && item->itemObj) {
            const Ref<UIWidget> thing = item->itemObj;
            GetWorld().GetTweens().Run(thing.Get(), 1, 0, {.seconds = 1}, [thing](float alpha) { thing->SetAlpha(alpha); });
        }
    // The waits match the tweens, one second of fading and three of running, so the callback comes
    // after about four seconds.
    co_await Seconds(1);
    MoveActor(actorStartTargetPosX, actorEndTargetPosX, 3);
    co_await Seconds(3);
    if (callback) callback();
}

void UIPatchViewInteraction::MoveActor(float from, float to, float seconds) {
    if (!actorTrans) return;
    GameObject& actor = actorTrans->Object();
    const auto place = [&actor](float x) {
        const Vec3 at = actor.LocalPosition();
        actor.SetLocalPosition({x, at.y, at.z});
    };
    // Zero seconds puts the actor in place at once, without a tween; Init uses this.
    if (seconds > 0) GetWorld().GetTweens().Run(actorTrans.Get(), from, to, {.seconds = seconds}, place);
    else place(to);
}

// ---- the game ----

void UIPatchViewInteraction::Advance(float seconds) {
    // Stands before the check so that the glow of the last touch still fades after the end. From
    // full it takes about 0.67 s.
    if (touchEffectRoot) touchEffectRoot->SetAlpha(std::max(0.0f, touchEffectRoot->Alpha() - 1.5f * seconds));
    if (!_startGame || _endGame) return;
    for (const auto& item : itemConfigs) {
        if (!item || !item->itemObj) continue;
        item->posRate += item->speed * seconds;
        // Only the place is clamped; posRate itself may pass 1, which marks the end of the way
        // below. At a speed of 0.4 that takes 2.5 s.
        const float rate = std::clamp(item->posRate, 0.0f, 1.0f), x = Lerp(startPosX, endPosX, rate);
        item->itemObj->Object().SetLocalPosition({x, Lerp(startPosY, endPosY, HeightAt(itemPosYCurve, rate)), 0});
        item->isInRange = _successMinPosX <= x && x <= _successMaxPosX;
        // Items are taken to move towards smaller x, so one below the window has got by uncaught.
        // isOverActorPos lets it count once a lap. The label shows only if a combo breaks; further
        // items pass quietly.
        if (!item->isInRange && item->isActive && !item->isOverActorPos && x < _successMinPosX) {
            item->isOverActorPos = true;
            Miss(_comboCount > 0);
        }
        // A caught item travels on unseen and comes back here, at the start of its next lap.
        if (item->posRate <= 1) continue;
        item->posRate = 0;
        item->isActive = true;
        item->isOverActorPos = false;
        item->itemObj->Object().SetActive(true);
    }
}

void UIPatchViewInteraction::Press(const UITouch&) {
    if (!_startGame || _endGame) return;
    if (touchEffectRoot) touchEffectRoot->SetAlpha(1);
    bool hasCaught = false;
    // One press catches all items in the window, and each adds to combo and total.
    for (const auto& item : itemConfigs) {
        if (!item || !item->isActive || !item->isInRange || !item->itemObj) continue;
        item->isActive = false;
        item->itemObj->Object().SetActive(false);
        hasCaught = true;
        Succeed();
    }
    if (!hasCaught) Miss(true);
    // The former jump must stop first, or its end would cut the new one short: with presses at 0
    // and 0.3 s, it would switch to running at 0.5 s instead of 0.8 s.
    jumping.Stop();
    jumping = GetWorld().Start(*this, Jump());
}

Routine UIPatchViewInteraction::Jump() {
    if (!actorSprAni) co_return;
    actorSprAni->Play(Ani_Jump_Prefix, true);
    co_await Seconds(Jump_Duration);
    actorSprAni->Play(Ani_Run_Prefix);
}

void UIPatchViewInteraction::Succeed() {
    ++_comboCount;
    ++_totalScore;
    _maxComboCount = std::max(_maxComboCount, _comboCount);
    ShowCounters();
    for (const Ref<UILabel>& label : missLabels) {
        // A miss tween still running would set the alpha again after it is hidden here, so it is
        // cancelled first.
        if (label) GetWorld().GetTweens().CancelAllOf(label.Get());
        Show(label, 0);
    }
    if (const Ref<GameObject> pop = countRootObj) {
        GetWorld().GetTweens().CancelAllOf(pop.Get());
        // The last step sets exactly 1, so the counter ends at its normal size whatever the
        // curve's end value.
        const auto scale = [pop, curve = countScaleCurve](float rate) { pop->SetLocalScale(curve && rate < 1 ? curve->At(rate) : 1); };
        GetWorld().GetTweens().Run(pop.Get(), 0, 1, {.seconds = 0.5f}, scale);
    }
    if (comboAudioClip && SoundOutput::play) SoundOutput::play(comboAudioClip.Get(), false, false);
}

void UIPatchViewInteraction::Miss(bool showsLabel) {
    _comboCount = 0;
    ShowCounters();
    if (!showsLabel || missLabels.empty()) return;
    // Takes the labels in turn, so quick misses can show side by side: from -1, three labels give
    // 0, 1, 2 and 0 again.
    _curMissLabelIdx = (_curMissLabelIdx + 1) % int32_t(missLabels.size());
    const Ref<UILabel> label = missLabels[size_t(_curMissLabelIdx)];
    if (!label) return;
    // The label rises as it fades: with a rise of 34, halfway it stands at 17 with an alpha of
    // 0.5.
    GetWorld().GetTweens().Run(label.Get(), 0, 1, {.seconds = missAniDuration}, [label, rise = missMovePosY](float rate) {
        label->SetAlpha(1 - rate);
        label->Object().SetLocalPosition({0, rate * rise, 0});
    });
}

void UIPatchViewInteraction::ShowCounters() {
    Show(labelCombo, _comboCount < 1 ? 0.0f : 1.0f);
    Write(labelCombo, std::to_string(_comboCount));
    Write(labelMaxCombo, std::to_string(_maxComboCount));
    Write(labelTotalScore, std::to_string(_totalScore));
}

}  // namespace game
