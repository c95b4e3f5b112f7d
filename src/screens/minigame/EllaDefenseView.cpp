/*
 * Runs a timing game: a pin swings along a bar and has to be stopped inside a lit range.
 * ChangePlayingState starts a turn with a new range and the pin at 0, Play moves the pin each
 * frame, and Touch hands its place to the scene for judging. Touch then either finishes the play
 * or starts NextTurn, which waits and begins the following turn. `_isInputKey` ties these
 * together: while it is true the pin stands still and presses are ignored. Places on the bar are
 * shares from 0 to 1.
 */
#include "screens/minigame/EllaDefenseView.h"

#include <cmath>

#include "account/hero/ActorDescTool.h"
#include "core/MersenneTwister.h"
#include "data/BalanceManager.h"
#include "data/Keeper.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"
#include "engine/ui/UICollider.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIWidget.h"
#include "screens/minigame/UIMiniGameAddedScore.h"
#include "server/requests/MinigameRequests.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/Screen.h"

namespace game {

RECORD_IN(EllaDefenseView, Bar, type, width)
MEMBERS(EllaDefenseView, configs, bar, rangeObj, pendulumObj, rootAddedScore, rootAttackSuccessEffect, switcherByAction, mobHp, ellaHp,
        touchAreas, labelMobName, labelEllaName)

namespace {

const Screen<EllaDefenseView> screen(
    {.needsParam = true, .music = SoundCategory::MiniGame_MobDivision, .scene = "MiniGame_EllaDefense", .bar = Bar::None, .isQuiet = true});

void Light(const List<Ref<UIWidget>>& pips, float share) {
    constexpr float Gone = 0.15f;
    // Rounded up, so a pip stays lit while there are any hit points left: 5 pips at a share of
    // 0.41 give 2.05 and light 3. At zero or below none is lit.
    const float lit = std::ceil(float(pips.size()) * share);
    for (size_t i = 0; i < pips.size(); ++i)
        if (pips[i]) pips[i]->SetAlpha(float(i) < lit ? 1 : Gone);
}

}  // namespace

/// Her fall comes late, for time runs slowly then: it is seen before the bill.
MiniGameView::Course EllaDefenseView::CourseOf() const {
    // `_scene` is null until Prepare has found it, so it is checked before the hit points are
    // read.
    const bool hasFallen = _scene && _scene->EllaHpRate() <= 0;
    return {.asksBeforeStart = false, .timeOverLasts = hasFallen ? 2.2f : 1.0f};
}

bool EllaDefenseView::Prepare() {
    const MiniGameBalanceData* games = BalanceManager::GetMiniGameBalanceData();
    _data = games ? games->ellaDefense.get() : nullptr;
    _scene = EllaDefenseScene::Instance();
    // The other methods use the data, the scene and these parts without checking them again, so a
    // play must not start without them.
    if (!_data || _data->actionDatas.empty() || !_scene || !bar || !rangeObj || !pendulumObj) return false;
    _scene->Init(*_data);
    for (const Ref<UICollider>& area : touchAreas)
        if (area) {
            area->Pressed.RemoveAllOf(this);  // the screen is kept from play to play
            area->Pressed.Add(this, [this](bool down) {
                if (down) Touch();
            });
        }
    if (labelMobName) labelMobName->SetText(ActorDescTool::GetActorName(_data->mobRaceType));
    Write(labelEllaName, ActorDescTool::GetActorName(Keeper::Skitta));
    ChangePlayingState(EllaDefenseActionType::Attack);
    // ChangePlayingState has just released the pin. It is held again so that it stands still until
    // Open starts the first real turn.
    _isInputKey = true;
    RefreshHp();
    return true;
}

/// The pin stands where it should be stopped.
void EllaDefenseView::ShowGuide() {
    _scene->PlayEntryAnim();
    PutPendulum((_rangeMin + _rangeMax) / 2);
}

Routine EllaDefenseView::Open() {
    // Draws a new range, so the one seen in the guide isn't the one that is played, and releases
    // the pin.
    ChangePlayingState(EllaDefenseActionType::Attack);
    co_return;
}

void EllaDefenseView::ChangePlayingState(EllaDefenseActionType type) {
    _curActionType = type;
    Switch(switcherByAction, Format("{0}", type));
    // The width for an action that has no entry in `configs`. If several entries match, the last
    // one counts.
    float width = 0.2f;
    for (const Ptr<Bar>& config : configs)
        if (config && config->type == type) width = config->width;
    constexpr float FromStart = 0.25f, FromEnd = 0.04f;  // there is time to see it
    // With a width of 0.2 the range starts between 0.25 and 0.76, so it ends at 0.96 at the latest
    // and stays clear of both ends.
    _rangeMin = FromStart + (1 - FromStart - FromEnd - width) * MersenneTwister::Instance().NextFloat();
    _rangeMax = _rangeMin + width;
    const float whole = float(bar->Width());
    rangeObj->SetWidth(int(width * whole));
    // Positions count from the middle of the bar, so a share of 0.5 lies at 0. On a bar 400 wide,
    // a range from 0.5 to 0.7 has its middle at 0.6 and is put at 40.
    rangeObj->Object().SetLocalPosition({((_rangeMin + _rangeMax) / 2 - 0.5f) * whole, rangeObj->Object().LocalPosition().y, 0});
    _directionRight = true;
    _isInputKey = false;
    _repeatCount = 0;
    PutPendulum(0);
}

void EllaDefenseView::PutPendulum(float x) {
    _curPendulumPosRate = x;
    const Vec3 place = pendulumObj->LocalPosition();
    pendulumObj->SetLocalPosition({(x - 0.5f) * float(bar->Width()), place.y, place.z});
}

void EllaDefenseView::Play(float seconds) {
    if (_isInputKey || seconds <= 0) return;  // a pin that stands at the bar's start doesn't come back to it again and again
    // The speed is in bar lengths per second and is asked for each frame, since it depends on the
    // creature's remaining hit points.
    const float way = _scene->Score().SpeedOf(_curActionType, _scene->MobHpRate()) * seconds, before = _curPendulumPosRate;
    float x = before + (_directionRight ? way : -way);
    // On a slow machine the pin would jump over the light: it is seen in it for one frame all the same.
    constexpr float NearTheEnd = 0.9f;
    // For a range from 0.4 to 0.6, a step from 0.38 to 0.63 is stopped at 0.58, and one back from
    // 0.62 to 0.37 at 0.42. Both are near the far end, so the pin still moves forward.
    const float width = _rangeMax - _rangeMin;
    if (before < _rangeMin && x > _rangeMax) x = _rangeMin + width * NearTheEnd;
    if (before > _rangeMax && x < _rangeMin) x = _rangeMax - width * NearTheEnd;
    if (x >= 1) _directionRight = false;
    // Each return to the start counts as one round. With a `maxRepeatNum` of 2 the second return
    // ends the turn.
    if (x <= 0) {
        _directionRight = true;
        if (++_repeatCount >= _data->maxRepeatNum) {
            // Touch judges by the stored place, so the pin has to be put at 0 before the call.
            PutPendulum(0);
            return Touch();  // who waits too long has missed
        }
    }
    PutPendulum(std::clamp(x, 0.0f, 1.0f));
}

void EllaDefenseView::Touch() {
    if (!_mode || !_mode->IsRunning() || IsOver() || _isInputKey) return;
    // Set before anything else happens, so one turn takes one press. ChangePlayingState clears it
    // for the next.
    _isInputKey = true;
    const float rate = EllaDefenseScoreManager::RateOf(_curPendulumPosRate, _rangeMin, _rangeMax);
    const EllaDefenseScene::Blow blow = _scene->ExecuteKeyEvent(_curActionType, rate);
    // Only a hit has a grade. The -1 keeps a miss apart from 0 and 1, which are named below.
    const int32_t accuracy = blow.isHit ? _scene->Score().AccuracyOf(_curActionType, rate) : -1;
    if (rootAddedScore)
        UIMiniGameAddedScore::Create(*rootAddedScore, blow.added,
                                     !blow.isHit     ? "Miss"
                                     : accuracy == 0 ? "Perfect"
                                     : accuracy == 1 ? "Good"
                                                     : "");
    // A successful defense strikes nobody, so it gets no splash.
    if (blow.isHit && _curActionType != EllaDefenseActionType::Defense) Splash("OnAttackSuccess", rootAttackSuccessEffect);
    RefreshHp();
    RefreshScore();
    // `isLast` says that somebody fell and `isHit` says who: a last hit fells the creature and
    // wins, a last miss fells Ella and loses.
    if (blow.isLast) Finish(blow.isHit);
    else GetWorld().Start(*this, NextTurn(EllaDefenseScoreManager::Next(_curActionType, blow.isHit)));
}

/// What came of it is seen first.
Routine EllaDefenseView::NextTurn(EllaDefenseActionType type) {
    constexpr float Lasts = 2;
    co_await Seconds(Lasts);
    // The play may have ended during the wait, and then the bar is left as it is.
    if (!IsOver()) ChangePlayingState(type);
}

void EllaDefenseView::RefreshHp() {
    Light(mobHp, _scene->MobHpRate());
    Light(ellaHp, _scene->EllaHpRate());
}

GameObject* EllaDefenseView::NextTouch() const {
    const float middle = (_rangeMin + _rangeMax) / 2;
    // The hint appears only in the middle two thirds of the light. For a range from 0.4 to 0.6
    // that is about 0.433 to 0.567, which leaves some room for a late press.
    const bool isNear = std::abs(_curPendulumPosRate - middle) < (_rangeMax - _rangeMin) / 3;
    return !_isInputKey && isNear && !touchAreas.empty() ? &touchAreas[0]->Object() : nullptr;
}

void EllaDefenseView::TellServer() {
    const auto log = std::make_shared<GameRequest::EndMiniGameEllaDefense::ActionData>();
    // Types and rates go out as two lists in the order of the presses, misses included, so entries
    // with the same index belong together.
    log->actType = _scene->RecordActTypes();
    log->pinRate = _scene->RecordPinRates();
    SendEnd<GameRequest::EndMiniGameEllaDefense>({.actionData = log});
}

void EllaDefenseView::ShowResult(bool isWon) {
    Write(labelResultSpeech, Localizer::LT(isWon ? "ui.stalls.held" : "ui.stalls.lost"));
    _scene->PlayEndAnim(isWon);
}

}  // namespace game
