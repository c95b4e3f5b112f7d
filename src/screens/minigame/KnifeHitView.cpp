/*
 * Runs a knife-throwing game in rounds. SetupRound draws a set of knives, plums and speeds,
 * StartRound lets the plate turn, a press moves the waiting knife into the flying list, and Play
 * moves flying knives until the plate reports what they met. OnHit then scores, ends the game on a
 * struck knife, or after a round's last knife leads on to the next round. The set in _curSetData
 * must be chosen before StartRound or Play, and a knife is in one place at a time: waiting,
 * flying, or handed over.
 */
#include "screens/minigame/KnifeHitView.h"

#include "core/MersenneTwister.h"
#include "data/BalanceManager.h"
#include "data/CommonRecords.h"
#include "data/tables/SoundTables.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UICollider.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "screens/minigame/UIMiniGameAddedScore.h"
#include "server/requests/MinigameRequests.h"
#include "text/Localizer.h"
#include "ui/Screen.h"
#include "ui/UILoader.h"
#include "ui/UISlide.h"
#include "ui/UISpawnPool.h"

namespace game {

MEMBERS(KnifeHitView, plate, knifeSpawnPosObj, shootAreas, knifeHpList, labelCurBonus, labelCurRound, slideClear, slideEntryJulia,
        slideEntrySeaBoss)

namespace {

const Screen<KnifeHitView> screen(
    {.needsParam = true, .music = SoundCategory::MiniGame_MobDivision, .scene = "MiniGame_KnifeHit", .bar = Bar::None, .isQuiet = true});

constexpr float Arrives = 0.12f, From = 260;  // seconds, and units further right, in which the next knife is at hand
constexpr float PointAhead = 75;              // from a knife's middle to its point
constexpr float Mass = 0.1f;

void WriteNumber(const Ref<UILabel>& label, int64_t number) {
    if (label) label->SetText(Format("{0}", number));
}

}  // namespace

// Returns false when the balance data has no rounds or when the plate or the spawn place is
// missing; the later methods use these without asking again.
bool KnifeHitView::Prepare() {
    const MiniGameBalanceData* games = BalanceManager::GetMiniGameBalanceData();
    _cachedData = games ? games->knifeHit.get() : nullptr;
    if (!_cachedData || _cachedData->roundDatas.empty() || !plate || !knifeSpawnPosObj) return false;
    _score = KnifeHitScoreManager(_cachedData);
    _curRound = 0;
    _roundPlaying = false;
    for (const Ref<UICollider>& area : shootAreas)
        if (area) {
            area->Pressed.RemoveAllOf(this);  // the screen is kept from play to play
            area->Pressed.Add(this, [this](bool down) {
                if (down) CallKnifeShoot();
            });
        }
    GameObject* thrower = GetWorld().FindObject("Bevella");
    _thrower = thrower ? thrower->Get<Animator>() : nullptr;
    // Has to come before SetupRound, which puts the first pieces on the plate; afterwards it would
    // clear them away.
    plate->Reset();
    WriteNumber(labelCurBonus, 0);
    SetupRound();
    return true;
}

/// He holds still, and she promises to miss. Who plays again has heard it.
Routine KnifeHitView::Enter() {
    static PerWorld<bool> isKnown;
    // The mark is set before the first line is shown, so an entry that is broken off counts as
    // heard too.
    if (std::exchange(*isKnown, true)) co_return;
    constexpr float ToRead = 1.6f, Together = 1.4f;
    for (const Ref<UISlide>& line : {slideEntryJulia, slideEntrySeaBoss}) {
        if (!line) continue;
        UISoundTable::PlaySound(UISoundType::Line);
        line->BeginSlide(true);
        co_await UnscaledSeconds(ToRead);
    }
    // With both lines present the first stays for 1.6 + 1.6 + 1.4 = 4.6 seconds, and the second
    // joins it after 1.6.
    co_await UnscaledSeconds(Together);
    for (const Ref<UISlide>& line : {slideEntryJulia, slideEntrySeaBoss})
        if (line) line->BeginSlide(false);
}

// ---- rounds ----

void KnifeHitView::SetupRound() {
    while (_curRound < _cachedData->roundDatas.size() && _cachedData->roundDatas[_curRound]->setDatas.empty()) ++_curRound;
    // Rounds without sets have been skipped by now, and having none left counts as a win. This is
    // why StartNextRound asks IsOver again before it starts the round.
    if (_curRound >= _cachedData->roundDatas.size()) return Finish(true);
    const auto& sets = _cachedData->roundDatas[_curRound]->setDatas;
    // Drawn anew each time a round is set up, so the same round can differ from play to play.
    _curSetData = sets[size_t(MersenneTwister::Range(0, int32_t(sets.size()) - 1))].get();
    _curKnifeCnt = _curSetData->knifeCnt;
    WriteNumber(labelCurRound, int64_t(_curRound) + 1);
    RefreshKnifeHp();
    constexpr float Right = 90;  // rows count from above, clockwise
    // The plate counts from the right and the other way round: a row's 0 becomes 90, the top, its
    // 90 becomes 0, where knives arrive, and its 180 becomes -90, the bottom. Put takes angles as
    // seen now, so this holds however far the plate has turned.
    for (const float angle : _curSetData->bonusItemAngles) plate->Put(KnifeHitObjectType::Item, Right - angle);
    for (const float angle : _curSetData->obstacleItemAngles) plate->Put(KnifeHitObjectType::Knife, Right - angle);
    SpawnKnife();
}

/// The knives of the first round come into sight one by one.
Routine KnifeHitView::Open() {
    constexpr float Between = 0.1f;
    for (const Ref<UIWidget>& icon : knifeHpList)
        if (icon) icon->SetAlpha(0);
    for (int32_t i = 0; i < _curKnifeCnt && size_t(i) < knifeHpList.size(); ++i) {
        UISoundTable::PlaySound(UISoundType::MiniGame_KnifeHit_Round);
        knifeHpList[size_t(i)]->SetAlpha(1);
        co_await UnscaledSeconds(Between);
    }
}

void KnifeHitView::StartRound() {
    _roundPlaying = true;
    // The speed changes of the set are timed from here, by play time.
    _roundBegan = _mode->PlayTime();
    _nextRotChange = 0;
    plate->StartRotation(_curSetData->rotSpeed);
}
void KnifeHitView::StopRound() {
    _roundPlaying = false;
    plate->StopRotation();
    LetRoll(false);
}
/// The plate is heard as long as it turns.
void KnifeHitView::LetRoll(bool on) {
    // Play calls this every frame; only a change starts or stops the sound.
    if (std::exchange(_rolls, on) == on) return;
    if (on) UISoundTable::PlaySound(UISoundType::MiniGame_KnifeHit_Roll, true);
    else UISoundTable::StopSound(UISoundType::MiniGame_KnifeHit_Roll);
}

Routine KnifeHitView::StartNextRound() {
    constexpr float Lasts = 0.5f;
    // With the round stopped, presses throw nothing during the pause, and the plate slows down
    // while it shakes.
    StopRound();
    plate->Shake();
    UISoundTable::PlaySound(UISoundType::MiniGame_KnifeHit_Pull);
    if (slideClear) slideClear->BeginSlide(true);
    co_await Seconds(Lasts);
    if (slideClear) slideClear->BeginSlide(false);
    if (IsOver()) co_return;  // the time has run out meanwhile
    // The old pieces must be gone before SetupRound puts the new ones on the plate.
    plate->Sweep(false);
    ++_curRound;
    SetupRound();
    if (!IsOver()) StartRound();
}

void KnifeHitView::Play(float seconds) {
    LetRoll(_roundPlaying && seconds > 0);  // all stands still while the player is asked whether he leaves
    // In their order, one a frame.
    const auto& changes = _curSetData->rotChangeDataList;
    // In a change, x is the seconds since the round began and y the new speed: with x = 5 and y =
    // -120 the plate eases over to 120 degrees a second the other way, five seconds in.
    if (_roundPlaying && _nextRotChange < changes.size() && _mode->PlayTime() - _roundBegan >= changes[_nextRotChange]->x)
        plate->ChangeRotation(changes[_nextRotChange++]->y);
    // Step by step, so that the first thing on the way is the one that is met, however fast a knife flies.
    constexpr float Step = 8;
    // Force over mass is the speed in world units: a force of 2 gives 2 / 0.1 = 20 a second,
    // converted here to interface units for this frame.
    const float way = _cachedData->knifeForce / Mass * UnitsPerWorld * seconds;
    for (size_t i = 0; i < _flying.size() && !IsOver();) {
        // A copy, because the entry is erased before OnHit still needs its values.
        const Flying flying = _flying[i];
        const float start = flying.knife->LocalPosition().x;
        KnifeHitObjectType met{};
        bool hasMet = false;
        float x = start;
        while (!hasMet && x > start - way) {
            // From 100 with 20 units to go, the tests are at 92, 84 and 80; the maximum cuts the
            // last step short. Meet wants the distance of the point from the plate's middle, so x
            // = 0 of the knives' parent has to lie there.
            x = std::max(start - way, x - Step);
            hasMet = plate->Meet(x - PointAhead, met);
        }
        flying.knife->SetLocalPosition({x, 0, 0});
        if (!hasMet) {
            ++i;
            continue;
        }
        // The index stays, as the next knife moves up into this place. Taking the knife out first
        // also keeps Halt from dropping one that OnHit has already dealt with.
        _flying.erase(_flying.begin() + int64_t(i));
        OnHit(*flying.knife, met, flying.isLast);
    }
}

// ---- knives ----

void KnifeHitView::SpawnKnife() {
    GameObject* knife = UISpawnPool::Spawn(UILoader::LoadPrefab("UI/Prefab/MiniGame/KnifeHit/KnifeHitKnife"), knifeSpawnPosObj->Parent());
    if (!knife) return;
    const Vec3 place = knifeSpawnPosObj->LocalPosition();
    knife->SetLocalAngles({});
    knife->SetLocalScale(1);
    knife->SetLocalPosition(place + Vec3{From, 0, 0});
    if (UIWidget* widget = knife->GetInChildren<UIWidget>()) widget->SetAlpha(1);
    GetWorld().GetTweens().Move(*knife, place, {.seconds = Arrives, .ease = Ease::OutCubic});
    _curKnife = knife;
    // Until the slide from the right is over, CallKnifeShoot refuses the knife, so throws are at
    // least 0.12 seconds apart.
    _knifeReady = GetWorld().Clock().time + double(Arrives);
}

void KnifeHitView::CallKnifeShoot() {
    if (!_mode || !_mode->IsRunning() || !_roundPlaying || _curKnifeCnt < 1 || !_curKnife) return;
    if (GetWorld().Clock().time < _knifeReady) return;
    // From here on only Play may move the knife; a slide still running would pull it back.
    GetWorld().GetTweens().CancelAllOf(_curKnife.Get());
    // Asked before the count goes down, so 1 means this very knife. The mark travels with it
    // because the count tells what was thrown, not what has landed.
    _flying.push_back({_curKnife, _curKnifeCnt == 1});
    _curKnife = nullptr;
    --_curKnifeCnt;
    RefreshKnifeHp();
    UISoundTable::PlaySound(UISoundType::MiniGame_KnifeHit_Throw);
    Act("attack1");
    if (_curKnifeCnt > 0) SpawnKnife();
}

void KnifeHitView::OnHit(GameObject& knife, KnifeHitObjectType type, bool isLastKnife) {
    if (type == KnifeHitObjectType::Knife) {
        MersenneTwister& random = MersenneTwister::Instance();
        // With random fractions from 0 to 1, the knife bounces back to the right at 180 to 360
        // units a second and up or down at 110 to 290.
        const float back = 180 + 180 * random.NextFloat(), up = 110 + 180 * random.NextFloat();
        KnifeHitFallen::Let(knife, {back, random.NextFloat() >= 0.5f ? up : -up, 0}, -400 + 200 * random.NextFloat(), 1.5f);
        Splash("OnHitKnife", &knife);
        UISoundTable::PlaySound(UISoundType::MiniGame_KnifeHit_Fail);
        return Finish(false);
    }
    UISpawnPool::Despawn(&knife);
    // The thrown knife is replaced by a piece on the plate at angle 0, where knives arrive. After
    // a plum it sticks at once too, without flying the rest of the way.
    plate->Put(KnifeHitObjectType::Knife, 0);
    const int32_t added = _score.Success(type);
    RefreshScore();
    WriteNumber(labelCurBonus, _score.BonusCnt());
    UIMiniGameAddedScore::Create(*knifeSpawnPosObj, added);
    Splash(type == KnifeHitObjectType::Item ? "OnHitBonus" : "OnHitPlate", &plate->Object());
    UISoundTable::PlaySound(UISoundType::MiniGame_KnifeHit_Stuck);
    if (type == KnifeHitObjectType::Item) UISoundTable::PlaySound(UISoundType::MiniGame_KnifeHit_Bonus);
    if (!isLastKnife) return;
    if (_curRound + 1 < _cachedData->roundDatas.size()) return void(GetWorld().Start(*this, StartNextRound()));
    // The knife just put in flies off with the others, as it is already one of the plate's pieces.
    plate->Sweep(true);
    UISoundTable::PlaySound(UISoundType::MiniGame_KnifeHit_Clear);
    Finish(true);
}

void KnifeHitView::RefreshKnifeHp() {
    constexpr float Thrown = 0.2f;
    for (size_t i = 0; i < knifeHpList.size(); ++i) {
        if (!knifeHpList[i]) continue;
        // In a round of five with three left, icons 0 to 2 are bright, 3 and 4 are dim, and the
        // rest are hidden.
        knifeHpList[i]->Object().SetActive(int32_t(i) < _curSetData->knifeCnt);
        knifeHpList[i]->SetAlpha(int32_t(i) < _curKnifeCnt ? 1 : Thrown);
    }
}

/// When a gap comes by. The longer somebody has waited, the smaller a one he takes.
GameObject* KnifeHitView::NextTouch() const {
    constexpr float Spare = 4, Widest = 0.26f, Least = 0.1f, Patience = 3;
    const float waited = float(GetWorld().Clock().time - _knifeReady);
    if (!_roundPlaying || !_curKnife || !_flying.empty() || waited < 0 || shootAreas.empty()) return nullptr;
    // At first a gap of 0.26 seconds is asked for, after 1.5 seconds of waiting 0.13, and from
    // about 1.85 seconds on the least, 0.1. The loop below tests five moments spread over that
    // time.
    const float gap = std::max(Least, Widest * (1 - waited / Patience));
    for (const float share : {0.0f, 0.25f, 0.5f, 0.75f, 1.0f})
        if (!plate->IsFree(gap * share, Spare)) return nullptr;
    return &shootAreas[0]->Object();
}

// ---- the end ----

/// What is still in the air counts for nothing any more.
void KnifeHitView::Halt() {
    constexpr float Down = -900, Spin = -90, Fades = 0.8f;
    StopRound();
    // The list is emptied first: Play would otherwise go on setting the position of knives that
    // KnifeHitFallen now moves.
    for (const Flying& flying : std::exchange(_flying, {}))
        if (flying.knife) KnifeHitFallen::Let(*flying.knife, {0, Down, 0}, Spin, Fades);
}

void KnifeHitView::TellServer() { SendEnd<GameRequest::EndMiniGameKnifeHit>({}); }

void KnifeHitView::ShowResult(bool isWon) {
    if (labelResultName)
        labelResultName->SetText(Localizer::LT(isWon ? "code.knifehitviewresultwidget.1" : "code.knifehitviewresultwidget.2"));
    if (labelResultSpeech)
        labelResultSpeech->SetText(Localizer::LT(isWon ? "code.knifehitviewresultwidget.3" : "code.knifehitviewresultwidget.4"));
    Act(isWon ? "victory1" : "stay1");
}

void KnifeHitView::Act(const char* state) {
    if (_thrower) _thrower->CrossFade(state);
}

// Gives back the pieces on the plate, the knives in flight and the one waiting, and silences the
// roll. Knives already falling are in none of these and despawn themselves when they have faded.
void KnifeHitView::OnCleanup() {
    MiniGameView::OnCleanup();
    if (plate) plate->Reset();
    LetRoll(false);
    for (const Flying& flying : _flying) UISpawnPool::Despawn(flying.knife.Get());
    _flying.clear();
    UISpawnPool::Despawn(_curKnife.Get());
}

}  // namespace game
