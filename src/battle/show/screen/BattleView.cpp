#include "battle/show/screen/BattleView.h"

#include "account/team/GameOptionManager.h"
#include "account/team/Session.h"
#include "battle/rules/MathHelper.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/BattleTime.h"
#include "battle/rules/actor/GameCharacterMaker.h"
#include "battle/rules/stage/BattleViewParam.h"
#include "battle/rules/stage/GameObjective.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/camera/CameraArea.h"
#include "battle/show/camera/ColorCorrectionEffect.h"
#include "battle/show/camera/TovikMotionBlur.h"
#include "battle/show/effect/BattleEffectPool.h"
#include "battle/show/effect/EffectLoader.h"
#include "battle/show/effect/Navigator.h"
#include "battle/show/report/BattleEnd.h"
#include "battle/show/screen/BattleStartCheck.h"
#include "battle/show/screen/BattleViewController.h"
#include "battle/show/screen/BattleWidgets.h"
#include "battle/show/screen/PlayerController.h"
#include "battle/show/screen/UIPlayerController.h"
#include "battle/show/speech/CutsceneEventManager.h"
#include "battle/show/speech/Speech.h"
#include "battle/show/view/ActorSounds.h"
#include "core/MemoryUtility.h"
#include "core/MersenneTwister.h"
#include "core/TimeController.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "data/tables/BattleTables.h"
#include "data/tables/SoundTables.h"
#include "engine/app/Application.h"
#include "engine/base/Log.h"
#include "engine/input/InputEvent.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/text/Format.h"
#include "engine/ui/UICollider.h"
#include "engine/ui/UIGrid.h"
#include "engine/ui/UILabel.h"
#include "sound/BackgroundSoundManager.h"
#include "text/Localizer.h"
#include "ui/Screen.h"
#include "ui/UIAlert.h"
#include "ui/UIBlockerManager.h"
#include "ui/UILoader.h"
#include "ui/UILock.h"
#include "ui/UIMessagePopup.h"
#include "ui/UIScreenFade.h"
#include "ui/UISlide.h"
#include "ui/ViewLoader.h"
#include "ui/ViewSceneSelector.h"

namespace game {

MEMBERS(BattleView, labelWave, labelTime, rootCourse, heroes, rootControls, rootPaused, markAuto, markFast, attackArea, rootJoystick,
        gridWaves, waveLamps, waveLights, rootSkills, rootTeamSkills, slides)
METHODS(BattleView, ToggleGameState, ToggleAutoBattle, ToggleSpeed, Exit)

namespace {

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

constexpr float SlowMotion = 0.25f, SlowMotionTime = 0.8f;

/// The picture trails while the camera turns to the winners.
void BlurForVictory(CameraController& camera) {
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
    const float aside = 0.8f * std::min(anchor->Radius(), 0.8f);
    const std::vector<Slot> few = {{{1.2f * aside, 0, -0.8f}, 20}, {{-0.9f * aside, 0, -0.8f}, -20}};
    const std::vector<Slot> many = {{{0.48f, 0, -0.5f}, 0}, {{-0.36f, 0, -0.5f}, 0}, {{0.96f, 0, -1}, 0}, {{-0.72f, 0, -1}, 0}};
    const std::vector<Slot>& slots = others.size() > few.size() ? many : few;

    const StageLayout* layout = Stage::Instance()->Layout();
    anchor->SetPosition((layout ? layout->GetCeremonyPosition() : std::nullopt).value_or(anchor->Position()));
    anchor->LookAt(anchor->Position() + Rotate(eye.Rotation(), {0, 0, 1}), true);
    const Quat turned = anchor->Object().Rotation();
    for (size_t i = 0; i < std::min(others.size(), slots.size()); ++i) {
        IActor& hero = *others[i];
        hero.SetPosition(anchor->Position() + Rotate(turned, slots[i].offset) * (anchor->Radius() + hero.Radius()));
        hero.LookAt(hero.Position() + MathHelper::Rotate(Rotate(turned, {0, 0, 1}), slots[i].turn), true);
    }
}

}  // namespace

BattleView* BattleView::Instance() { return instance.Get(); }

void BattleView::ResetPrivateVariables() {
    _result = BattleResult::None;
    _plays = _tells = _isReadyAnimationPlaying = false;
    _shownSecond = _shownWave = -1;
    _waited = 0;
    _missing.clear();
}

// ---- the beginning ----

void BattleView::OnStartup() {
    instance = this;
    const BattleViewParam& param = *Param();
    Stage* stage = Stage::Instance();
    const bool hasRules = GameModeUtility::HasRules(param.modeType);
    if (!stage || !param.stageData || !hasRules) {
        LogError("no battle: " + (!stage            ? "the scene has no Stage"
                                  : param.stageData ? "nobody has built the rules " + std::to_string(int32_t(param.modeType))
                                                    : std::string("the parameter has no stage")));
        if (!hasRules) UIAlert::Show(Localizer::LT("code.uipopupopener.1"));
        GetWorld().Start(*this, LeaveWhenLoaded());
        return;
    }
    ColorCorrectionEffect::Init();
    constexpr int32_t HighestSeed = 99999998;
    BattleRandom::InitSeed(param.battleSeed ? param.battleSeed : MersenneTwister::Range(1, HighestSeed));
    BattleViewController::Reset();
    BattleViewController::IncFlag(BattleViewController::All);  // until the camera is there
    Listen(*stage);
    BackgroundSoundManager::currentBattle = [](BattleSoundFacts& facts, bool&) {
        const BattleView* view = Instance();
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
    showStick();
    GameOptionManager::Instance().PlayerControllerChanged.Add(this, [showStick](PlayerControllerType) { showStick(); });
    Application::Instance()->SystemEvent.Add(this, [this](const InputEvent& event) {
        if (event.kind == InputEvent::Kind::Background) PauseInBackground();
    });

    stage->Init(Param()->shared_from_this());
    if (!MemoryUtility::IsLowMemory()) Preload();
    // Who let the last battle play itself wants that of this one too.
    const AutoBattleModeType wanted = GameOptionManager::Instance().AutoBattleMode();
    if (stage->Mode().CanUseAutoBattleMode(wanted)) stage->Mode().SetAutoBattleMode(wanted);
    StartBattle();
}

/// The rules tell here what is to be seen of them.
void BattleView::Listen(Stage& stage) {
    stage.Decided.Add(this, [this](BattleResult result) { SetResult(result); });
    stage.SubUiShown.Add(this, [this](const BattleSubUi& panel) { ShowSubUI(panel); });
    stage.SubUiHidden.Add(this, [this](const String& name) { HideSubUI(name); });
    stage.StoodStill.Add(this, [](bool stands) {
        constexpr auto Main = ColorCorrectionCameraType::Main;
        const ShaderConfigTable& look = ShaderConfigTable::Instance();
        if (!stands) return ColorCorrectionEffect::Stop(Main, 0.1f);
        ColorCorrectionEffect::Play(ColorCorrectionEffect::GetCamera(Main), look.pauseStateLut, {},
                                    {.blendAmount = look.pauseStateLutBlendAmount, .fadeInDuration = 0.2f, .priority = 1});
    });
    PlayerController& player = PlayerController::Instance();
    player.Follow(stage);
    player.ControlGroupChanged.Add(this, [this](ActorGroup*) {
        ShowHeroes();
        UIPlayerController::Invalidate(true);
    });
    player.ControlActorChanged.Add(this, [](IActor* actor) {
        UIPlayerController::Invalidate(false);
        Stage::CurrentMode().OnControlActorChanged(actor);
    });
}

void BattleView::Preload() {
    BattleEffectUtil::PreloadTable();
    EffectLoader::PreloadBattleCommonEffect();
    ActorSounds::Preload();
    if (Stage::CurrentMode().UseNavigator()) Navigator::Preload();
}

/// While a view loads, nobody can go anywhere.
Routine BattleView::LeaveWhenLoaded() {
    co_await Until([] { return !ViewLoader::Instance().IsLoading(); });
    ViewLoader::Instance().BackToPrev();
}

void BattleView::StartBattle() {
    Stage& stage = *Stage::Instance();
    const GameMode& mode = stage.Mode();
    if (rootCourse) rootCourse->SetActive(stage.LampCount() > 1);
    if (mode.ShouldCreatePlayerTeam()) CreateTeam();
    stage.OnStartBattle();
    GameObjectiveManager::Instance().AddRankObjective(Param()->stageData->rankObjectives);
    if (mode.ShouldPlayReadyAnimation()) PlayReadyAnimation();
    InvalidateAutoBattleMode();
    const auto& buttons = mode.MenuButtonTypes();
    const bool canBeAuto = std::ranges::find(buttons, BattleMenuButtonType::FullAuto) != buttons.end();
    if (GameObject* button = markAuto ? markAuto->Parent() : nullptr) button->SetActive(mode.ShouldShowMenuButtons() && canBeAuto);
    if (GameObject* button = markFast ? markFast->Parent() : nullptr) button->SetActive(mode.ShouldShowMenuButtons());
    stage.Mode().ShowSubUI();
}

void BattleView::PlayReadyAnimation() {
    _isReadyAnimationPlaying = true;
    BattleViewController::IncFlag(BattleViewController::All);
    Stage::CurrentMode().PlayReadyAnimation([self = Ref<BattleView>(this)] {
        if (self && std::exchange(self->_isReadyAnimationPlaying, false)) BattleViewController::DecFlag(BattleViewController::All);
    });
}

void BattleView::CreateTeam() {
    const Stage& stage = *Stage::Instance();
    const StartPoint* start = stage.Layout() ? stage.Layout()->GetFirstStartPoint() : nullptr;
    const Vec3 place = start ? start->Object().Position() : Vec3{};
    const Vec3 ahead = stage.NextWavePosition(place).value_or(place + Vec3{0, 0, 1});
    Stage::Instance()->SetControlGroup(GameCharacterMaker::CreatePlayerTeam(Session::Instance().Team(), Param()->squadIdx, place, ahead));
}

void BattleView::BeginPlay() {
    _plays = true;
    BattleViewController::DecFlag(BattleViewController::All);
    Stage::Instance()->OnPlayBattle();
    const GameMode& mode = Stage::CurrentMode();
    if (mode.UseNavigator()) Navigator::Create(1);
    InvalidateSpeed();
    if (mode.ShouldCreatePlayerTeam()) LogMissing();  // otherwise a script does, in its own time
}

/// A battle that doesn't begin, or in which nobody strikes, says why.
void BattleView::LogMissing() {
    for (const std::string& what : BattleStartCheck::FindMissing(Team())) {
        if (std::find(_missing.begin(), _missing.end(), what) != _missing.end()) continue;
        _missing.push_back(what);
        LogError("the battle lacks " + what);
    }
}

void BattleView::OnUpdate() {
    ViewBaseEx::OnUpdate();
    if (!IsStarted() || !Stage::Instance()) return;
    constexpr float Patience = 10;
    if (!_plays && _result == BattleResult::None && !_isReadyAnimationPlaying) {
        const CameraController* camera = CameraController::Instance();
        if (camera && camera->StartCameraState() == StartCameraStateType::Done) {
            BeginPlay();
        } else if (const float before = std::exchange(_waited, _waited + GetWorld().Clock().unscaledDelta);
                   before < Patience && _waited >= Patience) {
            LogMissing();
        }
    }
    const Stage& stage = *Stage::Instance();
    if (labelWave && _shownWave != stage.LitLamps()) {
        _shownWave = stage.LitLamps();
        ShowWave();
    }
    const GameMode& mode = stage.Mode();
    const int second = int(mode.IsTimeAttack() ? std::ceil(mode.RemainTime()) : mode.PlayTime());
    if (labelTime && _shownSecond != second) {
        _shownSecond = second;
        labelTime->SetText(Format("{0}:{1:D2}", second / 60, second % 60));
    }
}

/// The road is lit lamp by lamp.
void BattleView::ShowWave() {
    const int count = Stage::Instance()->LampCount();
    labelWave->SetText(Format(Localizer::LT("ui.battle.wave").View(), _shownWave, count));
    for (int i = 0; i < int(waveLamps.size()); ++i) waveLamps[size_t(i)]->SetActive(i < count);
    for (int i = 0; i < int(waveLights.size()); ++i) waveLights[size_t(i)]->SetActive(i < _shownWave);
    if (gridWaves) gridWaves->Reposition();
}

ActorGroup* BattleView::Team() { return Stage::PlayerGroup(); }

void BattleView::ShowHeroes() {
    const ActorGroup* team = Team();
    for (size_t i = 0; i < heroes.size(); ++i) {
        IActor* hero = team && i < team->Actors().size() ? team->Actors()[i].Get() : nullptr;
        heroes[i]->Object().SetActive(hero != nullptr);
        if (hero) heroes[i]->Set(*hero);
    }
}

// ---- the buttons ----

void BattleView::ToggleGameState() {
    PlayerController& player = PlayerController::Instance();
    const bool pauses = player.ControlState() != ControlState::Paused;
    if (!Stage::Instance() || (pauses && !MayPause())) return;
    player.SetControlState(pauses ? ControlState::Paused : ControlState::Playing);
    const bool showsMenu = pauses && Stage::CurrentMode().ShouldShowMenuButtons();
    if (rootPaused) rootPaused->SetActive(showsMenu);
    if (rootControls) rootControls->SetActive(!showsMenu);
}
/// Not while something else has the player's attention.
bool BattleView::MayPause() const {
    const CameraController* camera = CameraController::Instance();
    return _result == BattleResult::None && camera && camera->StartCameraState() == StartCameraStateType::Done &&
           !camera->IsPlayingCameraAnimation() && !UIBlockerManager::IsBlocked() && !UILock::HasAnyExclusiveLock() &&
           !CutsceneEventManager::IsPlaying() && UIPopupBase::Popups().empty() &&
           !(SpeechManager::HasInstance() && SpeechManager::Instance().IsShowing()) && Stage::CurrentMode().Pausable();
}
void BattleView::PauseInBackground() {
    if (PlayerController::Instance().ControlState() == ControlState::Playing && Stage::CurrentMode().PausableWhenAppPaused())
        ToggleGameState();
}
void BattleView::ToggleAutoBattle() {
    GameMode& mode = Stage::CurrentMode();
    const AutoBattleModeType next =
        mode.AutoBattleMode() == AutoBattleModeType::FullAuto ? AutoBattleModeType::Manual : AutoBattleModeType::FullAuto;
    if (!mode.CanUseAutoBattleMode(next)) return UIAlert::Show(mode.GetReasonWhyCantUseAutoBattleMode(next));
    mode.SetAutoBattleMode(next);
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
            if (playsItself) hero->AISystem().SetLockOnTarget(nullptr);
            hero->AISystem().Restart();
        }
        if (playsItself || !team->ControlActor()) team->ChangeControlActor(playsItself ? nullptr : mode.DefaultControlActor());
    }
    if (markAuto) markAuto->SetActive(playsItself);
    if (attackArea) attackArea->Object().SetActive(!playsItself);
    for (const auto& buttons : {rootSkills, rootTeamSkills})
        if (buttons) buttons->SetActive(!playsItself);
    CameraArea::ActivateCameraAreaLayout(CameraLayoutId(int32_t(mode.AutoBattleMode())), mode.CanPlayStartCameraAnim());
}

void BattleView::ToggleSpeed() {
    if (!Stage::CurrentMode().ShouldShowMenuButtons()) return;
    hurries = !hurries;
    InvalidateSpeed();
}
void BattleView::InvalidateSpeed() {
    const bool fast = hurries && _plays && _result == BattleResult::None && Stage::CurrentMode().ShouldShowMenuButtons();
    // The weakest layer: whatever slows or stops the battle goes before it.
    TimeController::Instance().SetTimeScaleFor(*this, TimeLayerType::Dev, fast ? 2.0f : 1.0f);
    if (markFast) markFast->SetActive(fast);
}

void BattleView::Exit() {
    if (_result != BattleResult::None) return;
    UIMessagePopup::Show(Empty, Localizer::LT("ui.battle.leave"), Localizer::LT("ui.battle.turnback"), Localizer::LT("ui.battle.goon"),
                         [](UIPopupResult result) {
                             BattleView* view = Instance();
                             if (result != UIPopupResult::Yes || !view || view->_result != BattleResult::None) return;
                             if (PlayerController::Instance().ControlState() == ControlState::Paused) view->ToggleGameState();
                             if (Stage* stage = Stage::Instance()) stage->GiveUp();
                         });
}
void BattleView::CheckWhenBack(Func<void(bool)> callback) {
    const bool isOver = _tells || !Stage::Instance() || !Param() || !Param()->stageData;
    if (!isOver && !Stage::CurrentMode().AskBeforeExit()) Exit();
    callback(isOver);
}

// ---- panels of some battles ----

UIBattleSubUi* BattleView::ShowSubUI(const BattleSubUi& panel) {
    for (const auto& shown : _subUIList)
        if (shown && panel.name == shown->GetType().name) {
            shown->Init(panel);
            return shown.Get();
        }
    GameObject* object =
        UILoader::Instantiate("Ui/Prefab/BattleView/Sub/" + (panel.templateName.empty() ? panel.name : panel.templateName));
    if (!object) return nullptr;
    object->SetParent(rootControls ? rootControls.Get() : &Object(), true);
    for (const auto& component : object->Components())
        if (panel.name == component->GetType().name) {
            auto* made = dynamic_cast<UIBattleSubUi*>(component.get());
            if (!made) break;
            _subUIList.push_back(made);
            made->Init(panel);
            return made;
        }
    LogError("the template of " + std::string(panel.name.View()) + " has no such panel");
    object->Destroy();
    return nullptr;
}
void BattleView::HideSubUI(const String& name) {
    std::erase_if(_subUIList, [&name](const Ref<UIBattleSubUi>& shown) {
        if (!shown) return true;
        if (name != shown->GetType().name) return false;
        shown->Object().Destroy();
        return true;
    });
}
void BattleView::HideAllSubUIs() {
    for (const auto& shown : std::exchange(_subUIList, {}))
        if (shown) shown->Object().Destroy();
}

// ---- the end ----

void BattleView::SetResult(BattleResult result) {
    if (_result != BattleResult::None) return;
    _result = result;
    if (const Stage* stage = Stage::Instance(); stage && stage->Layout()) stage->Layout()->DeactivateAllSpawnPoints();
    BattleViewController::IncFlag(BattleViewController::AllButHud);
    InvalidateSpeed();
    Navigator::DestroyInstance();
    GetWorld().Start(*this, Finish());
}

Routine BattleView::Finish() {
    constexpr float Celebration = 2.4f, Silence = 2.2f;
    if (rootControls) rootControls->SetActive(false);
    TimeController::Instance().SetTimeScale(TimeLayerType::Die, SlowMotion, 0.05f, 0.3f, SlowMotionTime);
    const bool won = _result == BattleResult::GameClear;
    co_await UnscaledSeconds(SlowMotionTime);  // a pause's colours have gone by then, too
    if (!won && Stage::CurrentMode().UseGrayOnDefeat()) ColorCorrectionEffect::StartBlackAndWhite();
    // The last ones get the time to fall and to leave.
    constexpr float Farewell = 3;
    const double latest = GetWorld().Clock().unscaledTime + Farewell;
    co_await Until([this, won, latest] {
        return !won || GetWorld().Clock().unscaledTime > latest ||
               !ActorManager::Instance().FindActorByFilter([](const IActor& actor) { return actor.TeamFlag == TeamFlagType::Blue; });
    });
    UISoundTable::PlaySound(won ? UISoundType::Victory : UISoundType::Defeat);
    const ActorGroup* team = Team();
    if (won && team) {
        if (const CameraController* camera = CameraController::Instance()) JumpToCeremonyPoint(*team, camera->Eye().Object());
        for (const auto& hero : team->Actors())
            if (hero && !hero->IsDead() && Stage::CurrentMode().ShowActorVictoryAnimation())
                hero->AnimationSystem().ChangeState(AnimationStateType::Victory1);
        if (CameraController* camera = CameraController::Instance(); camera && Stage::CurrentMode().PlayVictoryCamera()) {
            camera->ChangeType(CameraType::Victory);
            BlurForVictory(*camera);
        }
    }
    co_await UnscaledSeconds(won ? Celebration : Silence);
    if (Stage::CurrentMode().HasNextRound()) DoNextRound();
    else TellEnd();
}

void BattleView::TellEnd() {
    _tells = true;
    const BattleOutcome outcome = Stage::Instance()->Outcome();
    if (Param()->battleViewOutput) Param()->battleViewOutput->outWasCleared = outcome.IsWon();
    BattleEnd::Run(outcome);
}

void BattleView::DoNextRound() {
    Stage::CurrentMode().ShowRoundResult([self = Ref<BattleView>(this)] {
        if (self) self->GetWorld().Start(*self, self->NextRound());
    });
}
/// Behind a cover everything is made ready again, as in the beginning.
Routine BattleView::NextRound() {
    constexpr float Darkness = 0.5f;
    const Ref<UIScreenFade> cover(UIScreenFade::Create(UIScreenFade::Type::Empty, false));
    if (cover) cover->FadeOut(nullptr, -1);
    co_await UnscaledSeconds(Darkness);
    if (std::exchange(_result, BattleResult::None) != BattleResult::GameClear && Stage::CurrentMode().UseGrayOnDefeat())
        ColorCorrectionEffect::StopBlackAndWhite();
    BattleViewController::DecFlag(BattleViewController::AllButHud);
    BattleViewController::IncFlag(BattleViewController::All);
    _plays = false;
    if (rootControls) rootControls->SetActive(true);
    if (CameraController* camera = CameraController::Instance()) {
        camera->ForcedCameraTarget = nullptr;
        camera->ChangeType(CameraType::Game);
    }
    Stage::CurrentMode().PrepareNextRound();
    StartBattle();
    if (cover) cover->FadeIn(nullptr);
}

void BattleView::OnCleanup() {
    if (PlayerController::HasInstance()) {
        PlayerController::Instance().SetControlState(ControlState::Playing);
        PlayerController::Instance().SetIsActive(false);
        PlayerController::Instance().ControlActorChanged.RemoveAllOf(this);
        PlayerController::Instance().ControlGroupChanged.RemoveAllOf(this);
    }
    if (attackArea) attackArea->Pressed.RemoveAllOf(this);
    GameOptionManager::Instance().PlayerControllerChanged.RemoveAllOf(this);
    Application::Instance()->SystemEvent.RemoveAllOf(this);
    if (Stage* stage = Stage::Instance()) {
        stage->SetControlGroup(nullptr);
        stage->Decided.RemoveAllOf(this);
        stage->SubUiShown.RemoveAllOf(this);
        stage->SubUiHidden.RemoveAllOf(this);
        stage->StoodStill.RemoveAllOf(this);
    }
    // Whatever stopped or slowed the battle ends with it.
    for (const TimeLayerType layer : {TimeLayerType::Die, TimeLayerType::Action, TimeLayerType::System})
        TimeController::Instance().SetTimeScale(layer, 1);
    TimeController::Instance().SetTimeScaleFor(*this, TimeLayerType::Dev, 1);
    BattleRandom::Clear();
    BackgroundSoundManager::currentBattle = nullptr;
    Navigator::DestroyInstance();
    HideAllSubUIs();
    instance = nullptr;
}

}  // namespace game
