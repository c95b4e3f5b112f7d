#include "screens/minigame/MobDivisionView.h"

#include "data/BalanceManager.h"
#include "data/tables/SoundTables.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UICollider.h"
#include "engine/ui/UILabel.h"
#include "screens/minigame/UIMiniGameAddedScore.h"
#include "server/requests/MinigameRequests.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/Screen.h"

namespace game {

MEMBERS(MobDivisionView, buttonColliders, rootAddedScores, objCombo, rootFailEffect, labelCombo)

namespace {

const Screen<MobDivisionView> screen(
    {.needsParam = true, .music = SoundCategory::MiniGame_MobDivision, .scene = "MiniGame_MobDivision", .bar = Bar::None, .isQuiet = true});

}  // namespace

bool MobDivisionView::Prepare() {
    const MiniGameBalanceData* games = BalanceManager::GetMiniGameBalanceData();
    const MobDivisionData* data = games ? games->mobDivision.get() : nullptr;
    _scene = MobDivisionScene::Instance();
    if (!data || data->targetDatas.empty() || !_scene) return false;
    _scene->Init(*data);
    _score = MobDivisionScoreManager(data);
    _inputKinds = Empty;
    _inputTimes = Empty;
    _inputResults = Empty;
    _comboCounts = Empty;
    _isFirstFailed = true;
    for (size_t i = 0; i < buttonColliders.size(); ++i)
        if (const Ref<UICollider>& button = buttonColliders[i]) {
            button->Pressed.RemoveAllOf(this);  // the screen is kept from play to play
            button->Pressed.Add(this, [this, i](bool down) {
                if (down) Touch(MobDivisionKindType(i));
            });
        }
    RefreshCombo();
    return true;
}

GameObject* MobDivisionView::NextTouch() const {
    MobDivisionKindType kind{};
    const bool isWaiting = _scene && _scene->IsWaiting(kind);
    const Ref<UICollider> button = isWaiting ? buttonColliders.ValueAt(int64_t(kind)) : nullptr;
    return button ? &button->Object() : nullptr;
}

void MobDivisionView::Touch(MobDivisionKindType type) {
    if (!_mode || !_mode->IsRunning() || IsOver()) return;
    const MobDivisionScene::Answer answer = _scene->ExecuteKeyEvent(type);
    if (answer == MobDivisionScene::Answer::Ignored) return;
    if (answer == MobDivisionScene::Answer::Wrong) {
        RecordGameInfo(type, false);
        _score.Fail();
        RefreshCombo();
        Splash("OnFailed", rootFailEffect);
        return UISoundTable::PlaySound(UISoundType::MiniGame_MobDivision_Fail);
    }
    const int32_t added = _score.Success();
    RecordGameInfo(type, true);
    if (const Ref<GameObject> gate = rootAddedScores.ValueAt(int64_t(type))) UIMiniGameAddedScore::Create(*gate, added);
    RefreshScore();
    RefreshCombo();
    constexpr UISoundType sounds[] = {UISoundType::MiniGame_MobDivision_Success, UISoundType::MiniGame_MobDivision_Combo_1,
                                      UISoundType::MiniGame_MobDivision_Combo_2, UISoundType::MiniGame_MobDivision_Combo_3};
    UISoundTable::PlaySound(sounds[std::clamp(_score.ComboCount(), 1, 4) - 1]);
}

/// The lengths of combos: the first one as it grows until somebody was wrong, then each when it ends.
void MobDivisionView::RecordGameInfo(MobDivisionKindType type, bool isSuccess) {
    _inputKinds.push_back(int32_t(type));
    _inputTimes.push_back(int64_t(_mode->PlayTime() * 1000));
    _inputResults.push_back(isSuccess);
    const int32_t combo = _score.ComboCount();
    if (!isSuccess) {
        if (!std::exchange(_isFirstFailed, false)) _comboCounts.push_back(combo);
    } else if (_comboCounts.empty()) {
        _comboCounts.push_back(combo);
    } else if (_comboCounts.size() == 1 && _isFirstFailed) {
        _comboCounts[0] = combo;
    }
}

void MobDivisionView::RefreshCombo() {
    const int32_t combo = _score.ComboCount();
    if (!objCombo || !labelCombo) return;
    objCombo->SetActive(combo >= 2);
    if (combo < 2) return;
    labelCombo->SetText(Format("{0}", combo));
    labelCombo->Object().SetLocalScale(1.3f);
    GetWorld().GetTweens().CancelAllOf(&labelCombo->Object());
    GetWorld().GetTweens().Scale(labelCombo->Object(), {1, 1, 1}, {.seconds = 0.2f, .ease = Ease::OutCubic, .clock = TweenClock::Unscaled});
}

void MobDivisionView::Halt() {
    if (_score.ComboCount() >= 1) _comboCounts.push_back(_score.ComboCount());
    _scene->Stop();
}

void MobDivisionView::TellServer() {
    const auto log = std::make_shared<GameRequest::EndMiniGameMobDivision::ActionData>();
    log->btnType = _inputKinds;
    log->actTime = _inputTimes;
    log->right = _inputResults;
    log->combo = _comboCounts;
    SendEnd<GameRequest::EndMiniGameMobDivision>({.actionData = log});
}

void MobDivisionView::ShowResult(bool) {
    Write(labelResultSpeech, Localizer::LT("ui.stalls.sorted"));
    Write(labelMaxComboByResult, Format("{0}", _score.MaxComboCount()));
}

}  // namespace game
