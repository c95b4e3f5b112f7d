/*
 * Runs one battle from its loaded scene to the server's answer. OnStartup installs the hooks and
 * sets up the stage, StartBattle puts the team on it, and OnUpdate waits for the start camera
 * before BeginPlay lets things move. A verdict reaches SetResult through the decided hook; Finish
 * plays the ending and SendResult leaves for the report, the previous view or the tutorial's exit.
 * _plays, _result and _tells mark how far the battle has come, and buttons, speed and leaving
 * depend on them. OnCleanup has to undo the hooks, listeners and time scales, since those live
 * outside the view.
 */
#include "battle/screen/BattleView.h"

#include "account/economy/GameRequestUtil.h"
#include "account/progress/AchievementEvents.h"
#include "account/progress/SeasonPassUtil.h"
#include "account/team/GameOptionManager.h"
#include "account/team/Session.h"
#include "battle/MathHelper.h"
#include "battle/actor/ActorGroup.h"
#include "battle/actor/ActorManager.h"
#include "battle/actor/BattleTime.h"
#include "battle/actor/GameCharacterMaker.h"
#include "battle/camera/CameraArea.h"
#include "battle/camera/ColorCorrectionEffect.h"
#include "battle/camera/TovikMotionBlur.h"
#include "battle/intro/IntroTutorial.h"
#include "battle/report/ReportView.h"
#include "battle/screen/BattleStartCheck.h"
#include "battle/screen/BattleViewController.h"
#include "battle/screen/BattleWidgets.h"
#include "battle/screen/PlayerController.h"
#include "battle/screen/UIPlayerController.h"
#include "battle/skill/Skill.h"
#include "battle/sound/BackgroundSoundManager.h"
#include "battle/stage/BattleStatManager.h"
#include "battle/stage/GameObjective.h"
#include "battle/stage/Stage.h"
#include "core/TimeController.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/MessageRecords.h"
#include "data/MissionRecords.h"
#include "data/RewardRecords.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "data/tables/SoundTables.h"
#include "engine/base/Log.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/text/Format.h"
#include "engine/ui/UICollider.h"
#include "engine/ui/UIGrid.h"
#include "engine/ui/UILabel.h"
#include "platform/FirebaseHelper.h"
#include "server/GameClient.h"
#include "server/requests/ManorRequests.h"
#include "text/Localizer.h"
#include "ui/Screen.h"
#include "ui/UIAlert.h"
#include "ui/UIBlockerManager.h"
#include "ui/UILoader.h"
#include "ui/UIMessagePopup.h"
#include "ui/UISlide.h"
#include "ui/ViewLoader.h"
#include "ui/ViewSceneSelector.h"

namespace game {

MEMBERS(BattleView, labelWave, labelTime, rootCourse, heroes, rootControls, rootPaused, markAuto, markFast, attackArea, rootJoystick,
        gridWaves, waveLamps, waveLights, rootSkills, rootTeamSkills, slides)
METHODS(BattleView, ToggleGameState, ToggleAutoBattle, ToggleSpeed, Exit)

namespace {

// Without a battle parameter the scenes that are already loaded serve as the level, so the state
// may come without one.
List<String> Level(const ScreenState& state) {
    const auto* battle = state.Param<BattleViewParam>();
    return battle ? battle->levelSceneNames : ViewSceneSelector::LoadedSceneNames();
}

const Screen<BattleView> screen({
    .scene = Level,
    .loadsSceneAnew = true,
    .cover = Cover::Battle,
    .bar = Bar::None,
    .glows = false,
    .beneath = {ViewType::CampView, ViewType::AdventureView},
});

// Finish uses SlowMotionTime both for the slow motion and for the wait that follows it, so the two
// must keep sharing it.
constexpr float SlowMotion = 0.25f, SlowMotionTime = 0.8f;

/// The picture trails while the camera turns to the winners.
void BlurForVictory(CameraController& camera) {
    // blurAmount follows half a sine wave: 0 at share 0, 0.7 at share 0.5 and 0 again at share 1,
    // so the blur has faded before it is switched off. The unscaled clock keeps the two seconds
    // real whatever the time layers do.
    constexpr float Seconds = 2, Most = 0.7f;
    TovikMotionBlur& blur = camera.Object().GetOrAdd<TovikMotionBlur>();
    blur.SetEnabled(true);
    TweenOptions options;
    options.seconds = Seconds;
    options.clock = TweenClock::Unscaled;
    options.done = [&blur] { blur.SetEnabled(false); };
    blur.GetWorld().GetTweens().Run(&blur, 0, 1, options, [&blur](float share) { blur.blurAmount = Most * std::sin(Pi * share); });
}

/// The winners gather where the stage celebrates: one ahead, the others close behind, all with their faces to the camera.
void JumpToCeremonyPoint(const ActorGroup& team, const GameObject& eye) {
    struct Slot {
        Vec3 offset;  // in radii of both
        float turn;
    };
    IActor* anchor = team.Anchor();
    std::vector<IActor*> others;
    for (const auto& hero : team.Actors())
        if (hero && !hero->IsDead() && hero != anchor) others.push_back(hero.Get());
    if (!anchor) return;
    // The spacing grows with the anchor's radius up to 0.8. For a radius of 0.5, aside is 0.4 and
    // the two places lie at 0.48 and -0.36 sideways; from a radius of 0.8 on, aside stays at 0.64.
    const float aside = 0.8f * std::min(anchor->Radius(), 0.8f);
    const std::vector<Slot> few = {{{1.2f * aside, 0, -0.8f}, 20}, {{-0.9f * aside, 0, -0.8f}, -20}};
    const std::vector<Slot> many = {{{0.48f, 0, -0.5f}, 0}, {{-0.36f, 0, -0.5f}, 0}, {{0.96f, 0, -1}, 0}, {{-0.72f, 0, -1}, 0}};
    // Up to two companions take the near, turned places; a third one moves the whole group to the
    // four straight ones. With more than four, the rest stay where they are.
    const std::vector<Slot>& slots = others.size() > few.size() ? many : few;

    const StageLayout* layout = Stage::Instance()->Layout();
    // Without a layout, or without a ceremony point in it, the anchor stays put and the others
    // gather around him there.
    anchor->SetPosition((layout ? layout->GetCeremonyPosition() : std::nullopt).value_or(anchor->Position()));
    anchor->LookAt(anchor->Position() + Rotate(eye.Rotation(), {0, 0, 1}), true);
    // Read after the anchor has turned, because the places and directions of the others are
    // reckoned from his facing.
    const Quat turned = anchor->Object().Rotation();
    for (size_t i = 0; i < std::min(others.size(), slots.size()); ++i) {
        IActor& hero = *others[i];
        // Offsets are scaled by both radii together: with 0.5 and 0.7, an offset of -0.5 becomes
        // 0.6 behind the anchor, so big heroes get more room.
        hero.SetPosition(anchor->Position() + Rotate(turned, slots[i].offset) * (anchor->Radius() + hero.Radius()));
        hero.LookAt(hero.Position() + MathHelper::Rotate(Rotate(turned, {0, 0, 1}), slots[i].turn), true);
    }
}

}  // namespace

BattleView* BattleView::Instance() { return instance.Get(); }

// The -1 in _shownSecond and _shownWave differs from second 0 and wave 0, so that even these are
// written by the first OnUpdate.
void BattleView::ResetPrivateVariables() {
    _result = BattleResult::None;
    _kills = Empty;
    _plays = _tells = false;
    _shownSecond = _shownWave = -1;
    _waited = 0;
    _missing.clear();
}

// ---- the beginning ----

void BattleView::OnStartup() {
    instance = this;
    const BattleViewParam& param = *Param();
    Stage* stage = Stage::Instance();
    // A battle without a stage or its data cannot be set up. The early return leaves the hooks
    // below uninstalled, and the view goes back by itself.
    if (!stage || !param.stageData) {
        LogError(std::string("no battle: ") + (stage ? "the parameter has no stage" : "the scene has no Stage"));
        GetWorld().Start(*this, LeaveWhenLoaded());
        return;
    }
    ColorCorrectionEffect::Init();
    BattleRandom::InitSeed(param.battleSeed);
    BattleViewController::Reset();
    // BeginPlay takes this flag back; the two calls have to stay paired.
    BattleViewController::IncFlag(BattleViewController::All);  // until the camera is there
    ActorManager::Instance().ActorDied.Add(this, [this](IActor& actor) { CountKill(actor); });
    // The hook captures nothing and looks the view up when called, so a verdict that comes after
    // the cleanup finds no view and has no effect.
    GameObjectiveManager::decided = [](BattleResult result) {
        if (BattleView* view = Instance()) view->SetResult(result);
    };
    BackgroundSoundManager::currentBattle = [](BattleSoundFacts& facts, bool&) {
        const BattleView* view = Instance();
        // False goes back with the facts untouched.
        if (!view || !view->Param()) return false;
        facts.contentsType = int32_t(view->Param()->contentsType);
        facts.missionType = MissionType(view->Param()->missionType);
        facts.modeType = int32_t(view->Param()->modeType);
        return true;
    };
    if (attackArea)
        attackArea->Pressed.Add(this, [](bool down) {
            down ? PlayerController::Instance().PressDefaultAttack() : PlayerController::Instance().ReleaseDefaultAttack();
        });
    if (rootPaused) rootPaused->SetActive(false);
    const auto showStick = [this] {
        if (rootJoystick) rootJoystick->SetActive(GameOptionManager::Instance().IsJoystickMode());
    };
    // Once now for the present setting; the listener below repeats it when the option changes
    // during the battle.
    showStick();
    GameOptionManager::Instance().PlayerControllerChanged.Add(this, [showStick](PlayerControllerType) { showStick(); });

    // Init takes the mode type, so what belongs to the mode is set after it, and before
    // StartBattle, which already asks the mode.
    stage->Init(param.modeType, param.customLayoutId, param.stageData);
    stage->Mode().NoObjectives = param.noObjectives;
    StartBattle();
}

/// While a view loads, nobody can go anywhere.
Routine BattleView::LeaveWhenLoaded() {
    co_await Until([] { return !ViewLoader::Instance().IsLoading(); });
    ViewLoader::Instance().BackToPrev();
}

void BattleView::StartBattle() {
    Stage& stage = *Stage::Instance();
    if (rootCourse) rootCourse->SetActive(stage.Mode().HasWave());
    PlayerController& player = PlayerController::Instance();
    // The listeners come before CreateTeam, since PlayerController::Set raises ControlActorChanged
    // at once and the first leader would go unnoticed otherwise.
    player.ControlGroupChanged.Add(this, [this](ActorGroup*) {
        ShowHeroes();
        UIPlayerController::Invalidate(true);
    });
    player.ControlActorChanged.Add(this, [](IActor*) { UIPlayerController::Invalidate(false); });
    // Who let the last battle play itself wants that of this one too.
    const AutoBattleModeType wanted = GameOptionManager::Instance().AutoBattleMode();
    // A wish the mode does not allow is passed over here without a message, and the mode keeps
    // what it has.
    if (stage.Mode().CanUseAutoBattleMode(wanted)) stage.Mode().SetAutoBattleMode(wanted);
    if (stage.Mode().ShouldCreatePlayerTeam()) CreateTeam();
    stage.OnStartBattle();
    GameObjectiveManager::Instance().AddRankObjective(Param()->stageData->rankObjectives);
    // Comes after the team is made and the stage has started, because it goes through the team's
    // heroes and may choose the leader.
    InvalidateAutoBattleMode();
    // A lesson goes at its own pace.
    for (const auto& mark : {markAuto, markFast})
        if (GameObject* button = mark ? mark->Parent() : nullptr) button->SetActive(!IsLesson());
}

void BattleView::CreateTeam() {
    const Stage& stage = *Stage::Instance();
    // Without a start point the team begins at the origin. Without a next wave, ahead is a point
    // one unit along z: place (0, 0, 0) gives (0, 0, 1).
    const StartPoint* start = stage.Layout() ? stage.Layout()->GetFirstStartPoint() : nullptr;
    const Vec3 place = start ? start->Object().Position() : Vec3{};
    const Vec3 ahead = stage.NextWavePosition(place).value_or(place + Vec3{0, 0, 1});
    PlayerController::Instance().Set(GameCharacterMaker::CreatePlayerTeam(Session::Instance().Team(), Param()->squadIdx, place, ahead));
}

void BattleView::BeginPlay() {
    // Set before InvalidateSpeed, which grants double speed only once _plays is true.
    _plays = true;
    BattleViewController::DecFlag(BattleViewController::All);
    Stage::Instance()->OnPlayBattle();
    InvalidateSpeed();
    if (!IsLesson()) LogMissing();
}

/// A battle that doesn't begin, or in which nobody strikes, says why.
void BattleView::LogMissing() {
    // This can run when patience ends and again when play begins; _missing keeps a lack from being
    // logged twice in one battle.
    for (const std::string& what : BattleStartCheck::FindMissing(Team())) {
        if (std::find(_missing.begin(), _missing.end(), what) != _missing.end()) continue;
        _missing.push_back(what);
        LogError("the battle lacks " + what);
    }
}

void BattleView::OnUpdate() {
    ViewBaseEx::OnUpdate();
    if (!IsStarted() || !Stage::Instance()) return;
    // The log is written in the one frame that crosses ten seconds: 9.99 before and 10.01 after
    // pass the test, while the next frame starts at 10.01 and fails it. Unscaled time lets the
    // count go on while the battle stands still.
    constexpr float Patience = 10;
    if (!_plays && _result == BattleResult::None) {
        const CameraController* camera = CameraController::Instance();
        // The start camera decides when play begins; without a camera the battle goes on waiting.
        if (camera && camera->StartCameraState() == StartCameraStateType::Done) {
            BeginPlay();
        } else if (const float before = std::exchange(_waited, _waited + GetWorld().Clock().unscaledDelta);
                   before < Patience && _waited >= Patience) {
            LogMissing();
        }
    }
    const Stage& stage = *Stage::Instance();
    if (labelWave && _shownWave != stage.CurWave()) {
        _shownWave = stage.CurWave();
        ShowWave();
    }
    const GameMode& mode = stage.Mode();
    // Remaining time is rounded up, so 0.2 seconds left still show as 0:01; played time is cut
    // down, so 59.9 shows as 0:59. The label is rewritten only when the whole second changes.
    const int second = int(mode.IsTimeAttack() ? std::ceil(mode.RemainTime()) : mode.PlayTime());
    if (labelTime && _shownSecond != second) {
        _shownSecond = second;
        // 75 seconds become 1:15, and 65 become 1:05.
        labelTime->SetText(Format("{0}:{1:D2}", second / 60, second % 60));
    }
}

/// The road is lit lamp by lamp.
void BattleView::ShowWave() {
    // OnUpdate calls this only with a labelWave, which is used here unchecked. In wave 2 of 5,
    // five lamps and two lights are on, as far as the lists reach.
    const int count = Stage::Instance()->MaxWave();
    labelWave->SetText(Format(Localizer::LT("ui.battle.wave").View(), _shownWave, count));
    for (int i = 0; i < int(waveLamps.size()); ++i) waveLamps[size_t(i)]->SetActive(i < count);
    for (int i = 0; i < int(waveLights.size()); ++i) waveLights[size_t(i)]->SetActive(i < _shownWave);
    // The number of lamps on show may have changed, so the grid has to lay them out anew.
    if (gridWaves) gridWaves->Reposition();
}

ActorGroup* BattleView::Team() { return PlayerController::HasInstance() ? PlayerController::Instance().ControlGroup().get() : nullptr; }

void BattleView::ShowHeroes() {
    const ActorGroup* team = Team();
    // Widgets and actors share the index. A widget beyond the team's size, or for an empty place
    // in it, is hidden, as are all of them without a team.
    for (size_t i = 0; i < heroes.size(); ++i) {
        IActor* hero = team && i < team->Actors().size() ? team->Actors()[i].Get() : nullptr;
        heroes[i]->Object().SetActive(hero != nullptr);
        if (hero) heroes[i]->Set(*hero);
    }
}

// ---- the buttons ----

void BattleView::ToggleGameState() {
    PlayerController& player = PlayerController::Instance();
    // A decided battle is left alone, since its ending must run on, and so is a mode that cannot
    // pause.
    if (_result != BattleResult::None || !Stage::Instance() || !Stage::Instance()->Mode().Pausable()) return;
    const bool pauses = player.ControlState() != ControlState::Paused;
    player.SetControlState(pauses ? ControlState::Paused : ControlState::Playing);
    // A lesson stops the time as well, but without the pause panel.
    if (rootPaused) rootPaused->SetActive(pauses && !IsLesson());
}
void BattleView::ToggleAutoBattle() {
    GameMode& mode = Stage::CurrentMode();
    // Whatever is not FullAuto goes to FullAuto; from there it goes back to Manual.
    const AutoBattleModeType next =
        mode.AutoBattleMode() == AutoBattleModeType::FullAuto ? AutoBattleModeType::Manual : AutoBattleModeType::FullAuto;
    if (!mode.CanUseAutoBattleMode(next)) return UIAlert::Show(mode.GetReasonWhyCantUseAutoBattleMode(next));
    mode.SetAutoBattleMode(next);
    // Kept among the options too, where StartBattle of the next battle looks for it.
    GameOptionManager::Instance().SetAutoBattleMode(next);
    InvalidateAutoBattleMode();
}

/// In a battle that plays itself nobody is led, and there is nothing to press.
void BattleView::InvalidateAutoBattleMode() {
    const GameMode& mode = Stage::CurrentMode();
    const bool playsItself = mode.AutoBattleMode() == AutoBattleModeType::FullAuto;
    if (ActorGroup* team = Team()) {
        for (const auto& hero : team->Actors()) {
            if (!hero) continue;
            // Drops the target that PlayerController::OnUpdate locked on for the player's blows,
            // so that it doesn't bind the hero any longer.
            if (playsItself) hero->AISystem().SetLockOnTarget(nullptr);
            hero->AISystem().Restart();
        }
        // Full auto clears the leader, which also stops PlayerController::OnUpdate. Otherwise the
        // default takes the lead only if nobody has it, so a hero chosen by the player keeps it.
        if (playsItself || !team->ControlActor()) team->ChangeControlActor(playsItself ? nullptr : mode.DefaultControlActor());
    }
    if (markAuto) markAuto->SetActive(playsItself);
    if (attackArea) attackArea->Object().SetActive(!playsItself);
    for (const auto& buttons : {rootSkills, rootTeamSkills})
        if (buttons) buttons->SetActive(!playsItself);
    // The mode's number is used directly as the layout's id, so the numbering of the two must
    // match.
    CameraArea::ActivateCameraAreaLayout(CameraLayoutId(int32_t(mode.AutoBattleMode())), mode.CanPlayStartCameraAnim());
}

void BattleView::ToggleSpeed() {
    if (IsLesson()) return;  // its words take their time
    // This is just the wish; InvalidateSpeed decides whether it takes effect now.
    hurries = !hurries;
    InvalidateSpeed();
}
void BattleView::InvalidateSpeed() {
    // Double speed holds only from BeginPlay to the verdict, and outside lessons. BeginPlay,
    // SetResult and ToggleSpeed call this right after they change one of these facts, so a wish
    // made before the start takes effect when play begins.
    const bool fast = hurries && _plays && _result == BattleResult::None && !IsLesson();
    // The weakest layer: whatever slows or stops the battle goes before it.
    TimeController::Instance().SetTimeScaleFor(*this, TimeLayerType::Dev, fast ? 2.0f : 1.0f);
    if (markFast) markFast->SetActive(fast);
}

void BattleView::Exit() {
    if (_result != BattleResult::None) return;
    UIMessagePopup::Show(Empty, Localizer::LT("ui.battle.leave"), Empty, UIMessagePopup::OwnNo, [](UIPopupResult result) {
        // The popup may be answered after the battle was decided or the view has gone, so both are
        // checked again.
        BattleView* view = Instance();
        if (result != UIPopupResult::Yes || !view || view->_result != BattleResult::None) return;
        // The pause is lifted before the verdict, because ToggleGameState refuses once _result is
        // set, and the System layer would then hold the ending at zero.
        if (PlayerController::Instance().ControlState() == ControlState::Paused) view->ToggleGameState();
        GameObjectiveManager::Instance().Decide(BattleResult::GameOver);
    });
}
bool BattleView::IsLesson() const { return Param() && Param()->modeType == GameModeType::IntroTutorial; }

void BattleView::CheckWhenBack(Func<void(bool)> callback) {
    // Leaving is free once SendResult has set _tells, or when there was no battle to set up.
    // Otherwise the player is asked and the callback gets false at once, without waiting for the
    // popup's answer.
    const bool isOver = _tells || !Stage::Instance() || !Param() || !Param()->stageData;
    if (!isOver) {
        if (IsLesson()) IntroTutorial::Instance().ShowSkipPopup();
        else Exit();
    }
    callback(isOver);
}

// ---- panels of some battles ----

Component* BattleView::ShowSubUI(const ComponentType& type) {
    // A panel of exactly this type is shown once; asking again returns the one that is there.
    for (const auto& shown : _subUIList)
        if (shown && &shown->GetType() == &type) return shown.Get();
    // The prefab is found by the component's type name, so class and prefab must be renamed
    // together.
    GameObject* object = UILoader::Instantiate(String("Ui/Prefab/") + type.name);
    if (!object) return nullptr;
    object->SetParent(rootControls ? rootControls.Get() : &Object(), true);
    for (const auto& component : object->Components())
        if (&component->GetType() == &type) {
            _subUIList.push_back(component.get());
            return component.get();
        }
    return nullptr;
}
void BattleView::HideSubUI(const ComponentType* type) {
    // Entries whose panel is already gone are cleared out whatever the type. A null type takes
    // down the rest as well.
    std::erase_if(_subUIList, [type](const Ref<Component>& shown) {
        if (!shown) return true;
        if (type && &shown->GetType() != type) return false;
        shown->Object().Destroy();
        return true;
    });
}

// ---- the end ----

void BattleView::CountKill(const IActor& actor) {
    // Red deaths do not count. The others are gathered by race: three fallen of one race make one
    // entry with count 3, which SendResult passes to the server and to the achievements.
    if (actor.TeamFlag == TeamFlagType::Red) return;
    const int32_t race = actor.Parameter().Schema()->race;
    for (const auto& kill : _kills)
        if (kill->raceType == race) {
            ++kill->count;
            return;
        }
    const auto kill = std::make_shared<KillDesc>();
    kill->raceType = race;
    kill->count = 1;
    _kills.push_back(kill);
}

void BattleView::SetResult(BattleResult result) {
    // The first verdict stands. This keeps Finish, and with it the request to the server, from
    // running twice.
    if (_result != BattleResult::None) return;
    _result = result;
    // Nobody new should appear while Finish waits for the Blue actors to be gone.
    if (const Stage* stage = Stage::Instance(); stage && stage->Layout()) stage->Layout()->DeactivateAllSpawnPoints();
    BattleViewController::IncFlag(BattleViewController::AllButHud);
    InvalidateSpeed();
    GetWorld().Start(*this, Finish());
}

Routine BattleView::Finish() {
    constexpr float Celebration = 2.4f, Silence = 2.2f;
    if (rootControls) rootControls->SetActive(false);
    TimeController::Instance().SetTimeScale(TimeLayerType::Die, SlowMotion, 0.05f, 0.3f, SlowMotionTime);
    const bool won = _result == BattleResult::GameClear;
    // Counted in real time; on the slowed clock this wait would stretch from 0.8 towards 3.2
    // seconds.
    co_await UnscaledSeconds(SlowMotionTime);  // a pause's colours have gone by then, too
    if (!won && Stage::CurrentMode().UseGrayOnDefeat()) ColorCorrectionEffect::StartBlackAndWhite();
    // The last ones get the time to fall and to leave.
    constexpr float Farewell = 3;
    const double latest = GetWorld().Clock().unscaledTime + Farewell;
    // A defeat goes straight on. A victory waits until no Blue actor is found, but three seconds
    // at most, so that one who stays cannot hold up the end.
    co_await Until([this, won, latest] {
        return !won || GetWorld().Clock().unscaledTime > latest ||
               !ActorManager::Instance().FindActorByFilter([](const IActor& actor) { return actor.TeamFlag == TeamFlagType::Blue; });
    });
    UISoundTable::PlaySound(won ? UISoundType::Victory : UISoundType::Defeat);
    const ActorGroup* team = Team();
    if (won && team) {
        // The places are taken before the camera changes its type, since the group is turned by
        // the eye's present rotation.
        if (const CameraController* camera = CameraController::Instance()) JumpToCeremonyPoint(*team, camera->Eye().Object());
        for (const auto& hero : team->Actors())
            if (hero && !hero->IsDead()) hero->AnimationSystem().ChangeState(AnimationStateType::Victory1);
        if (CameraController* camera = CameraController::Instance(); camera && Stage::CurrentMode().PlayVictoryCamera()) {
            camera->ChangeType(CameraType::Victory);
            BlurForVictory(*camera);
        }
    }
    // Together the waits make about 0.8 + 2.2 = 3 seconds for a defeat, and from 0.8 + 2.4 = 3.2
    // up to about 6.2 for a victory.
    co_await UnscaledSeconds(won ? Celebration : Silence);
    SendResult();
}

void BattleView::SendResult() {
    const auto report = std::make_shared<ReportViewParam>();
    report->isWin = _result == BattleResult::GameClear;
    report->playTime = Stage::CurrentMode().PlayTime();
    // A copy of its own, which the report can keep after this view has gone.
    report->battle = std::make_shared<BattleViewParam>(*Param());

    GameRequest::EndMissionBattle::RequestData data;
    data.squadIdx = Param()->squadIdx;
    data.battleSeed = Param()->battleSeed;
    data.enemyKillDescs = _kills;
    data.logData = std::make_shared<GameRequest::EndMissionBattle::LogData>();
    if (const ActorGroup* team = Team())
        for (const auto& hero : team->Actors()) {
            // The request parts the living from the fallen, while the report lists both: with one
            // of three dead, actorIds gets two, deadActorIds one and the report three.
            if (!hero) continue;
            const ActorSchema& schema = *hero->Parameter().Schema();
            (hero->IsDead() ? data.deadActorIds : data.actorIds).push_back(schema._id);
            data.actorRaces.push_back(schema.race);
            data.logData->actorTypes.push_back(schema.race);
            report->actorIds.push_back(schema._id);
        }
    const TeamSchema& company = Session::Instance().Team();
    data.logData->teamPower = company.CalcSquadBattlePower(Param()->squadIdx);
    data.logData->battleStats = BattleStatManager::Instance().CollectBattleStats(company._id);
    // A lost battle has rank 0, whatever the objectives would give.
    report->rank = data.stageRank = report->isWin ? GameObjectiveManager::Instance().Rank() : 0;
    if (Param()->battleViewOutput) Param()->battleViewOutput->outWasCleared = report->isWin;

    // The report is shared, so what the server's answer writes into it below is there when its
    // view opens.
    const auto leave = [report] {
        const auto unasked = std::make_shared<ViewLoaderParam>();
        unasked->ignoreCheckCurrentViewToBackOrPush = true;
        ViewLoader::Instance().ChangeCurrent(ViewType::ReportView, report, unasked);
    };
    // Set before the ways out, as CheckWhenBack would otherwise stop to ask the player.
    _tells = true;
    if (Param()->contentsType == BattleContentsType::Tutorial) return IntroTutorial::ExitIntroTutorial();
    // Other contents go to the report without this request; a mission played offline goes back
    // without a report.
    if (Param()->contentsType != BattleContentsType::Mission) return leave();
    if (!Session::Instance().IsOnlineMode) return ViewLoader::Instance().BackToPrev();  // nobody would answer
    const Ref<BattleView> self(this);
    // Copied here, just as counted is reckoned below, before std::move(data) takes the lists away.
    const List<String> survivors = data.actorIds;  // only they learn
    List<AchievementUpdater> counted = Empty;
    const MissionData* mission = BalanceManager::GetStageBalanceData()->FindMissionData(MissionType(Param()->missionType));
    // Without a known mission the degree is 0 and no achievements are counted; a defeat counts
    // none either.
    const int32_t degree = mission ? mission->GetDegreeByStageId(Param()->stageData->stageId) : 0;
    if (report->isWin && mission) counted = AchievementEvents::OfMissionWon(*mission, degree, _kills, data.actorRaces);
    GameRequest::EndMissionBattle::Request(
        std::move(data), [self, report, leave, survivors, counted, mission, degree](GameResponseType type, const auto& answer) {
            // The answer may come when the view has gone; then nothing more is done with it.
            if (!self) return true;
            if (type != GameResponseType::OK) {  // nothing was stored; the player still gets out
                ViewLoader::Instance().BackToPrev();
                return false;
            }
            TeamSchema& team = Session::Instance().Team();
            // The team takes over the server's state first, because the calls further down are
            // handed the team.
            if (answer->mission) team.GetMission(answer->mission->type)->CopyFrom(*answer->mission);
            if (answer->missionSet) *team.GetMissionSet(answer->missionSet->setType) = *answer->missionSet;
            report->rewards = answer->rewards;
            report->applied = GameRequest::GameRequestUtil::ApplyGameResources(AnalyticsActionType::EndMissionBattle, answer->rewards, team,
                                                                               GameClient::Instance().LastTimestamp(), survivors, {},
                                                                               answer->applyParam.get());
            AchievementProgressUpdater::UpdateCmds(
                team, counted, AchievementProgressUpdaterParamMaker::MakeDefaultParam(GameClient::Instance().LastTimestamp()));
            if (report->isWin && mission) SeasonPassUtil::OnMissionWon(team.seasonPasses, *mission, GameClient::Instance().LastTimestamp());
            FirebaseHelper::UpdateMissionClearDegree(team);
            FirebaseHelper::PlayMission(self->Param()->missionType, degree);
            // Comes last, when rewards and applied are in the report.
            leave();
            return true;
        });
}

void BattleView::OnCleanup() {
    if (PlayerController::HasInstance()) {
        PlayerController::Instance().SetControlState(ControlState::Playing);
        PlayerController::Instance().SetIsActive(false);
        // Dropping the group raises ControlActorChanged once more while this view still listens,
        // so UIPlayerController hears of it too.
        PlayerController::Instance().Set(nullptr);
        PlayerController::Instance().ControlActorChanged.RemoveAllOf(this);
        PlayerController::Instance().ControlGroupChanged.RemoveAllOf(this);
    }
    if (attackArea) attackArea->Pressed.RemoveAllOf(this);
    GameOptionManager::Instance().PlayerControllerChanged.RemoveAllOf(this);
    ActorManager::Instance().ActorDied.RemoveAllOf(this);
    // Whatever stopped or slowed the battle ends with it.
    for (const TimeLayerType layer : {TimeLayerType::Die, TimeLayerType::Action, TimeLayerType::System})
        TimeController::Instance().SetTimeScale(layer, 1);
    TimeController::Instance().SetTimeScaleFor(*this, TimeLayerType::Dev, 1);
    BattleRandom::Clear();
    // These two hooks are static and would otherwise stay in place after the view.
    BackgroundSoundManager::currentBattle = nullptr;
    GameObjectiveManager::decided = nullptr;
    HideSubUI(nullptr);
    // From here on Instance() is null, which late callers such as the popup of Exit test for.
    instance = nullptr;
}

}  // namespace game
