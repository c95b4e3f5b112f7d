/*
 * Runs the battle screen from loading to cleanup: it sets up the rules, holds the interface back
 * until the camera has finished its opening, and then passes the player's buttons on to the mode,
 * the player controller and the camera. OnStartup leads, through an intro scene if one is unseen,
 * to StartBattle; the fight itself starts later from OnUpdate, which asks each frame whether
 * BeginPlay may run. Listen ties the view to the stage, the player, the camera and the options,
 * and OnCleanup unties these. The flags of BattleViewController are raised and lowered in pairs,
 * so a path that raises one must also reach its lowering.
 */
#include "battle/show/screen/BattleView.h"

#include <cmath>

#include "account/adventure/StageFoes.h"
#include "account/team/GameOptionManager.h"
#include "account/team/PerCompany.h"
#include "account/team/Session.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/BattleTime.h"
#include "battle/rules/actor/ModelLoader.h"
#include "battle/rules/stage/BattleStatUtil.h"
#include "battle/rules/stage/GameCharacterMaker.h"
#include "battle/rules/stage/GameObjective.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/camera/CameraArea.h"
#include "battle/show/camera/ClearView.h"
#include "battle/show/camera/ColorCorrectionEffect.h"
#include "battle/show/camera/FocusCamera.h"
#include "battle/show/effect/ActionPreload.h"
#include "battle/show/effect/BattleEffectPool.h"
#include "battle/show/effect/EffectLoader.h"
#include "battle/show/effect/Navigator.h"
#include "battle/show/effect/UIEffectSequence.h"
#include "battle/show/hud/HudRoot.h"
#include "battle/show/report/BattleEnd.h"
#include "battle/show/report/UIBattleRecordPopup.h"
#include "battle/show/screen/BattleStartCheck.h"
#include "battle/show/screen/BattleViewController.h"
#include "battle/show/screen/KeyFingers.h"
#include "battle/show/screen/ModeLook.h"
#include "battle/show/screen/PlayerController.h"
#include "battle/show/screen/UIBattleHeroList.h"
#include "battle/show/screen/UIBattleMenu.h"
#include "battle/show/screen/UIBreakIntoController.h"
#include "battle/show/screen/UIPlayerController.h"
#include "battle/show/speech/CutsceneEventManager.h"
#include "battle/show/speech/Speech.h"
#include "battle/show/speech/ToldBefore.h"
#include "battle/show/view/ActorSounds.h"
#include "core/MemoryUtility.h"
#include "core/MersenneTwister.h"
#include "core/TimeController.h"
#include "data/AdventureRecords.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "data/tables/BattleTables.h"
#include "data/tables/SoundTables.h"
#include "engine/app/Application.h"
#include "engine/base/Log.h"
#include "engine/input/InputEvent.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"
#include "engine/scene/SceneCamera.h"
#include "engine/ui/UICollider.h"
#include "engine/ui/UIWidget.h"
#include "sound/BackgroundSoundManager.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/Screen.h"
#include "ui/UIAlert.h"
#include "ui/UIBlockerManager.h"
#include "ui/UILock.h"
#include "ui/UIMessagePopup.h"
#include "ui/UISlide.h"
#include "ui/ViewLoader.h"
#include "ui/ViewSceneSelector.h"

namespace game {

RECORD_ENUM_NAMED(BattleUiByControlState::When, "BattleUiByControlState.When", Playing, Paused, Always)
RECORD(BattleUiByControlState, slide, slideInState, isInManualMode, isInSemiAutoMode, isInFullAutoMode, isAnyMemberAlive, isAllMemberDead,
       isForOrders)
MEMBERS(BattleView, rootUi, rootPanels, rootSkills, rootTeamSkills, rootJoystick, lockOnMessageRoot, battleUiByControlStateList, heroList,
        restingHeroList, battleMenu, attackArea)
METHODS(BattleView, ToggleGameState, ToggleFullAuto, ToggleSemiAuto, ToggleCloseView, ShowRecord, Exit)

namespace {

// Without a battle parameter the answer is whatever scenes are loaded already, so no other level
// is asked for.
List<String> Level(const ScreenState& state) {
    const auto* battle = state.Param<BattleViewParam>();
    return battle ? battle->levelSceneNames : ViewSceneSelector::LoadedSceneNames();
}

// The scene is given as a function and not as a name, because the level depends on the parameter
// of each visit.
const Screen<BattleView> screen({
    .scene = Level,
    .loadsSceneAnew = true,
    .cover = Cover::Battle,
    .bar = Bar::None,
    .glows = false,
    .beneath = {ViewType::CampView, ViewType::AdventureView},
    .isQuiet = true,
});

constexpr float Patience = 10;  // seconds after which a battle that doesn't begin says why, and can be left

/// The picture is quiet, and nothing hangs over heads.
void ShowStandstill(bool stands) {
    // Raised and lowered rather than set, so that the end of a standstill doesn't undo a hiding
    // that somebody else has asked for.
    stands ? BattleViewController::IncFlag(BattleViewController::DisableHudRoot)
           : BattleViewController::DecFlag(BattleViewController::DisableHudRoot);
    constexpr auto Main = ColorCorrectionCameraType::Main;
    const ShaderConfigTable& look = ShaderConfigTable::Instance();
    if (!stands) return ColorCorrectionEffect::Stop(Main, 0.1f);
    ColorCorrectionEffect::Play(ColorCorrectionEffect::GetCamera(Main), look.pauseStateLut, {},
                                {.blendAmount = look.pauseStateLutBlendAmount, .fadeInDuration = 0.2f, .priority = 1});
}

/// By which the music is chosen. False: there is no battle.
bool TellMusic(BattleSoundFacts& facts, bool&) {
    const BattleView* view = BattleView::Instance();
    const BattleViewParam* battle = view ? view->Param() : nullptr;
    if (!battle) return false;
    facts.contentsType = int32_t(battle->contentsType);
    facts.missionType = MissionType(battle->missionType);
    facts.modeType = int32_t(battle->modeType);
    // The lamp is known only in a running adventure and for a battle with a feature. Otherwise
    // areaId and customLayoutId stay as the caller gave them, and the answer is still true, since
    // there is a battle.
    const Ptr<AdventureSchema>& road = Session::Instance().Team().adventure;
    const WorldData* world = road && battle->feature ? road->GetWorldData() : nullptr;
    if (const WorldPointData* lamp = world ? world->GetWorldPointData(battle->feature->WorldPointUid()) : nullptr) {
        facts.areaId = lamp->areaId;
        facts.customLayoutId = lamp->customLayoutId;
    }
    return true;
}

}  // namespace

// Set at the start of OnStartup and emptied at the end of OnCleanup. Callbacks that may come
// outside that span have to check for null.
BattleView* BattleView::Instance() { return instance.Get(); }

// Lets the camera code ask how a place comes into sight without knowing the HUD. Outside a battle,
// or while there is no HUD, the answer is a zero vector.
static const Fills clearView([] {
    ClearView::wayIntoSight = [](Vec3 place) {
        const HudRoot* hud = BattleView::Instance() ? HudRoot::Instance() : nullptr;
        return hud ? hud->WayIntoSight(place) : Vec2{};
    };
});

// A list handed in through ShowsHeroesIn goes before the view's own. Null when there is neither,
// so callers have to ask.
const UIBattleHeroList* BattleView::Heroes() const { return modeHeroList ? modeHeroList.Get() : heroList.Get(); }
void BattleView::ShowsHeroesIn(UIBattleHeroList& list) { modeHeroList = &list; }
const std::vector<Ref<UIBattleHeroListElem>>& BattleView::HeroList() const {
    // The method returns a reference, so the empty answer has to outlive the call.
    static const std::vector<Ref<UIBattleHeroListElem>> none;
    return Heroes() ? Heroes()->Elems() : none;
}

// Puts back what one battle leaves behind, so that the checks on _plays, _tells and _result read
// as before a fight. The joystick's remembered place isn't among it, because the shift in
// OnStartup counts from there.
void BattleView::ResetPrivateVariables() {
    _result = BattleResult::None;
    _answer = nullptr;
    _plays = _tells = _isTold = _isReadyAnimationPlaying = _isStartCameraStateDone = _pausesSoon = _isAway = false;
    _uiHeldOff = {};
    _waited = 0;
    _missing.clear();
}

// ---- the beginning ----

void BattleView::OnStartup() {
    instance = this;
    const BattleViewParam& param = *Param();
    ColorCorrectionEffect::Init();
    // Leaves before the stage is asked for: a scene on its own gets no seed, no listeners and no
    // rules.
    if (const auto* scene = param.As<CutsceneOnly>()) return PlayAlone(scene->cutsceneName);
    Stage* stage = Stage::Instance();
    const bool hasRules = GameModeUtility::HasRules(param.modeType);
    // The order counts: the created mode is asked for HasStageData only after HasRules has said
    // yes. Missing stageData is an error only in a mode that needs it; the others start without.
    if (!stage || !hasRules || (!param.stageData && GameModeUtility::CreateGameMode(param.modeType)->HasStageData())) {
        LogError("no battle: " + (!stage      ? "the scene has no Stage"
                                  : !hasRules ? "nobody has built the rules " + std::to_string(int32_t(param.modeType))
                                              : std::string("the parameter has no stage")));
        if (!hasRules) UIAlert::Refuse("code.uipopupopener.1");
        GetWorld().Start(*this, LeaveWhenLoaded());
        return;
    }
    // A seed in the parameter makes the battle's random numbers repeatable. 0 stands for no seed,
    // and the drawn ones begin at 1 so that they can't be taken for it. The seed is set before the
    // stage's Init, so that whatever is drawn there already follows it.
    constexpr int32_t HighestSeed = 99999998;
    BattleRandom::InitSeed(param.battleSeed ? param.battleSeed : MersenneTwister::Range(1, HighestSeed));
    // Cleared first, so that a flag left from an earlier battle can't keep this one hidden. The
    // one raised next is lowered in BeginPlay.
    BattleViewController::Reset();
    BattleViewController::IncFlag(BattleViewController::All);  // until the camera is there
    // Comes before Init, so that nothing the stage announces from there on is missed.
    Listen(*stage);

    // The preloader has to exist before the first model is asked for: a model announced by
    // ModelPreloadedEvent adds its actions here, and GetFightersReady works them off a little each
    // frame. The listener holds a share of its own and not the view, so a late announcement still
    // finds something to add to.
    _actions = std::make_shared<ActionPreload>();
    ModelLoader::summonsOf = [](int32_t race, int32_t) { return StageFoes::SummonsOf(race); };
    ModelLoader::Instance().ModelPreloadedEvent.Add(this,
                                                    [actions = _actions](int32_t race, int32_t costume) { actions->Add(race, costume); });
    stage->Init(Param()->shared_from_this());
    if (!MemoryUtility::IsLowMemory()) Preload();
    UIBreakIntoController::Preload(param.stageData ? param.stageData->breakIntoData.get() : nullptr);
    GameMode& mode = stage->Mode();
    // Who let the last battle play itself wants that of this one too.
    mode.SetAutoBattleMode(GameOptionManager::Instance().AutoBattleMode());
    if (CameraController* camera = CameraController::Instance()) camera->SetCameraDistanceMode(ModeLook::Current().CameraDistance());
    if (rootJoystick) {
        // The stick's home is remembered once and the shift counted from it. With a home at x =
        // 100 and a stickAside of 30 it stands at 70 after each start; shifting the current place
        // instead would give 70, then 40.
        if (!_stickPlace) _stickPlace = rootJoystick->LocalPosition();
        rootJoystick->SetLocalPosition(*_stickPlace - Vec3{ModeLook::Current().stickAside, 0, 0});
    }
    for (const auto& panel : battleUiByControlStateList)
        if (panel->slide) panel->slide->BeginSlideForce(false);
    // Comes last: without an unseen intro it runs StartBattle before it returns, and that needs
    // the stage, the mode and the preloader from above.
    PlayIntroCutscene();
}

/// No battle: a scene that the player wants to see again.
void BattleView::PlayAlone(const String& cutsceneName) {
    for (const auto& panel : battleUiByControlStateList)
        if (panel->slide) panel->slide->BeginSlideForce(false);
    // Holds a Ref and not a bare pointer, because the view may be gone when the scene ends.
    const auto back = [self = Ref<BattleView>(this)] {
        if (self) self->GetWorld().Start(*self, self->LeaveWhenLoaded());
    };
    // Each path ends in back: the manager calls it after the scene, and where there is no manager
    // or nothing could be played it is called here. Without that the player would be left on a
    // screen with nothing on it.
    if (!CutsceneEventManager::HasInstance() || !CutsceneEventManager::Instance().PlayByName(cutsceneName, 0, -1, false, back)) back();
}

/// What the story tells before this lamp. The battle begins in any case.
void BattleView::PlayIntroCutscene() {
    CutsceneEvent* intro = CutsceneEventManager::FindUnseen(CutsceneEvent::CutsceneType::Intro, *Param());
    if (!intro) return StartBattle();
    // Raised a second time, on top of the one from OnStartup. The callback lowers this one only,
    // so the interface stays hidden after the scene until BeginPlay lowers the first.
    BattleViewController::IncFlag(BattleViewController::All);
    CutsceneEventManager::Instance().Play(*intro, 0, -1, false, [self = Ref<BattleView>(this), name = intro->cutsceneName] {
        // Noted before the view is looked at, so that a scene seen to its end counts as told even
        // if the view has gone meanwhile.
        ToldBefore::Add(name);
        if (!self) return;
        BattleViewController::DecFlag(BattleViewController::All);
        // The callback is taken out before it is called, so it runs once. It comes before
        // StartBattle, so whoever waited for the intro hears of its end before the battle is set
        // up.
        if (const Func<void()> heard = std::exchange(self->_introEnded, nullptr)) heard();
        self->StartBattle();
    });
}

/// Everybody tells here what is to be seen of it.
void BattleView::Listen(Stage& stage) {
    // Each listener is added under this as its owner, by which OnCleanup finds it again with
    // RemoveAllOf. A new one here needs its counterpart there.
    stage.Decided.Add(this, [this](BattleResult result) { SetResult(result); });
    stage.SubUiShown.Add(this, [this](const BattleSubUi& panel) { ShowSubUI(panel); });
    stage.SubUiHidden.Add(this, [this](const String& name) { HideSubUI(name); });
    stage.ReadyAnimationWanted.Add(this, [this](Func<void()> done) { GetWorld().Start(*this, ReadyGo(std::move(done))); });
    stage.StoodStill.Add(this, ShowStandstill);
    // The panels are refreshed for the dead of either side; the music hears only of the player's
    // own. With five entries in the team and three alive it is told 2 fallen and 3 alive.
    ActorManager::Instance().ActorDied.Add(this, [this](IActor& actor) {
        RefreshUiByControlState();
        if (actor.TeamFlag != HudRoot::OwnSide() || !Team()) return;
        const auto& heroes = Team()->Actors();
        const auto alive = std::ranges::count_if(heroes, [](const auto& hero) { return hero && !hero->IsDead(); });
        BackgroundSoundManager::Instance().OnActorDied(int32_t(Param()->modeType), int32_t(heroes.size()) - int32_t(alive), int32_t(alive));
    });

    PlayerController& player = PlayerController::Instance();
    player.Follow(stage);
    player.ControlStateChanged.Add(this, [this](ControlState) { RefreshUiByControlState(); });
    player.ControlGroupChanged.Add(this, [this](ActorGroup* group) {
        // A mode without the default list hands both of them null, so neither goes on showing the
        // heroes of an earlier group.
        for (const auto& list : {heroList, restingHeroList})
            if (list) list->Set(ModeLook::Current().shouldShowDefaultHeroList ? group : nullptr);
        UIPlayerController::Invalidate(true);
    });
    player.ControlActorChanged.Add(this, [this](IActor* actor) {
        if (CameraController* camera = CameraController::Instance()) camera->ForcedCameraTarget = nullptr;  // whom he leads, he sees
        UIPlayerController::Invalidate(false);
        RefreshUiByControlState();
        Stage::CurrentMode().OnControlActorChanged(actor);
    });
    if (attackArea)
        attackArea->Pressed.Add(this, [](bool down) {
            down ? PlayerController::Instance().PressDefaultAttack() : PlayerController::Instance().ReleaseDefaultAttack();
        });

    if (CameraController* camera = CameraController::Instance()) {
        // Start and stop have to ask for the same type of animation. If only one of them were
        // widened, the interface would be hidden and not come back, or come back without having
        // been hidden.
        camera->CameraAnimationStarted.Add(this, [this](IActor&, CameraAnimationType type) {
            if (type == CameraAnimationType::Boss) HideUI(*CameraController::Instance());
        });
        camera->CameraAnimationStopped.Add(this, [this](IActor*, CameraAnimationType type) {
            if (type == CameraAnimationType::Boss) ShowUI(*CameraController::Instance());
        });
    }
    Object().GetOrAdd<KeyFingers>();
    const auto showStick = [this] { Show(rootJoystick, GameOptionManager::Instance().IsJoystickMode()); };
    // Called once by hand, since the event below tells only of later changes.
    showStick();
    GameOptionManager::Instance().RealtimeBattleStatModeChanged.Add(this, [this](auto mode) { ShowStatistics(mode); });
    GameOptionManager::Instance().PlayerControllerChanged.Add(this, [showStick](PlayerControllerType) { showStick(); });
    Application::Instance()->SystemEvent.Add(this, [this](const InputEvent& event) {
        // _isAway remembers that the game was put away before the fight began, when MayPause still
        // says no. OnUpdate pauses as soon as it may, and coming back clears the wish, so whoever
        // returns in time isn't stopped.
        if (event.kind == InputEvent::Kind::Foreground) _isAway = false;
        if (event.kind != InputEvent::Kind::Background) return;
        _isAway = !_plays;
        PauseInBackground();
    });
    BackgroundSoundManager::currentBattle = TellMusic;
    // True means that the callback is kept and runs when the intro ends; false tells the caller
    // that there is nothing to wait for. One callback is kept, so a second call replaces the
    // first.
    BackgroundSoundManager::introCutscene = [](Func<void()> ended) {
        BattleView* view = Instance();
        if (!view || !CutsceneEventManager::IsPlaying()) return false;
        view->_introEnded = std::move(ended);
        return true;
    };
}

void BattleView::Preload() {
    BattleEffectUtil::PreloadTable();
    EffectLoader::PreloadBattleCommonEffect();
    ActorSounds::Preload();
    if (ModeLook::Current().useNavigator) Navigator::Preload();
    const TeamSchema& team = Session::Instance().Team();
    // A team without such a squad gives an empty list, and empty slots or heroes that can't be
    // found are passed over: what isn't fetched ahead here doesn't stop the battle from starting.
    const Ptr<SquadSchema> squad = team.GetSquad(Param()->squadIdx);
    for (const auto& slot : squad ? squad->slots : List<Ptr<SquadSlotSchema>>())
        if (const Ptr<ActorSchema> hero = slot ? team.FindActor(slot->actorId) : nullptr)
            ModelLoader::Instance().PreloadForBattle(hero->race, hero->costume, 1);
}

/// While a view loads, nobody can go anywhere. There is no battle to ask about.
Routine BattleView::LeaveWhenLoaded() {
    co_await Until([] { return !ViewLoader::Instance().IsLoading(); });
    ViewLoader::Instance().BackToPrev(Unasked());
}

namespace {

PerCompany<bool> isToldOfMode;  // the choice outlives the evening, and whoever comes home may have forgotten it

/// Half auto goes on where no button shows it.
bool IsHiddenMode(AutoBattleModeType mode) {
    const auto& buttons = ModeLook::Current().menuButtonTypes;
    return mode == AutoBattleModeType::SemiAuto && std::ranges::find(buttons, BattleMenuButtonType::SemiAuto) == buttons.end();
}

/// Whoever only watches, because all of his have fallen, has nobody to lead: his button shows what he has chosen.
void TellOfMode(AutoBattleModeType mode) {
    const ActorGroup* team = Stage::PlayerGroup();
    // The question for an empty team is needed because all_of is true of an empty range: without
    // it a team that has nobody yet would pass for one that has fallen.
    if (team && !team->Actors().empty() && std::ranges::all_of(team->Actors(), [](const auto& hero) { return !hero || hero->IsDead(); }))
        return;
    *isToldOfMode = true;
    if (IsHiddenMode(mode)) return UIAlert::Tell("ui.battle.semiauto.kept");
    // The mode's value is the index, so the words stand in the order of AutoBattleModeType. A mode
    // added there needs its word here.
    constexpr const char* Words[] = {"ui.battle.manual", "ui.battle.semiauto", "ui.battle.auto"};
    UIAlert::Tell(Words[size_t(mode)]);
}

}  // namespace

void BattleView::StartBattle() {
    Stage& stage = *Stage::Instance();
    const GameMode& mode = stage.Mode();
    // The team is made before the stage starts, so OnStartBattle finds it. In a mode that says no,
    // Team() may still be null here, which InvalidateAutoBattleMode allows for.
    if (mode.ShouldCreatePlayerTeam()) CreateTeam();
    if (CameraController* camera = CameraController::Instance(); camera && ModeLook::Current().watchesEverybody)
        camera->ChangeType(CameraType::FlagPvp);
    stage.OnStartBattle();
    if (const auto& row = Param()->stageData) GameObjectiveManager::Instance().AddRankObjective(row->rankObjectives);
    if (mode.ShouldPlayReadyAnimation()) PlayReadyAnimation();
    ShowPanels();
    InvalidateAutoBattleMode();
    // Told only where the player could also lead by himself, for otherwise there is nothing to
    // choose. Full auto kept from an earlier battle is told once and then passed over in silence;
    // half auto without a button is told at each start, because nothing else on the screen shows
    // it.
    const AutoBattleModeType how = mode.AutoBattleMode();
    if (how != AutoBattleModeType::Manual && mode.CanUseAutoBattleMode(AutoBattleModeType::Manual) && (!*isToldOfMode || IsHiddenMode(how)))
        TellOfMode(how);
    if (Param()->contentsType == BattleContentsType::FlagPvp)
        UISoundTable::Instance().PlaySoundByCategory(UISoundCategoryType::FlagPvpEntryVoice);
}

/// The cover lifts when all is there. Whoever is still announced later is made ready while the fight goes on.
void BattleView::GetFightersReady() {
    // Behind the cover nobody sees a slow frame, so 20 milliseconds may go into the work. Once the
    // field is seen 3 have to do, out of about 16.7 at 60 frames a second.
    constexpr float Covered = 0.02f, Seen = 0.003f;  // seconds of a frame
    auto& scenes = GetWorld().Service<SceneSystem>();
    if (_actions && _actions->GoOn(GetWorld(), Application::Instance()->Draw(), scenes.isCovered ? Covered : Seen)) scenes.TellUnfinished();
}

void BattleView::CreateTeam() {
    const Stage& stage = *Stage::Instance();
    // A layout without a start point puts the team at the origin. Where no next wave is known it
    // looks along z: from (2, 0, 5) towards (2, 0, 6).
    const StartPoint* start = stage.Layout() ? stage.Layout()->GetFirstStartPoint() : nullptr;
    const Vec3 place = start ? start->Object().Position() : Vec3{};
    const Vec3 ahead = stage.NextWavePosition(place).value_or(place + Vec3{0, 0, 1});
    Stage::Instance()->SetControlGroup(GameCharacterMaker::CreatePlayerTeam(Session::Instance().Team(), *Param(), place, ahead));
    // The heroes' actions are queued here and loaded over the next frames. On a device short of
    // memory they aren't queued, as OnStartup skips Preload there.
    if (const ActorGroup* team = MemoryUtility::IsLowMemory() ? nullptr : Team())
        for (const auto& hero : team->Actors())
            if (hero) _actions->Add(hero->Parameter().RaceType(), hero->Parameter().Schema()->costume);
}

void BattleView::PlayReadyAnimation() {
    // Set before the mode is asked, because it may call back at once. The exchange in the callback
    // lets the flag be lowered a single time, even if the mode calls twice; a second lowering
    // would take away somebody else's.
    _isReadyAnimationPlaying = true;
    BattleViewController::IncFlag(BattleViewController::All);
    Stage::CurrentMode().PlayReadyAnimation([self = Ref<BattleView>(this)] {
        if (self && std::exchange(self->_isReadyAnimationPlaying, false)) BattleViewController::DecFlag(BattleViewController::All);
    });
}

/// "Ready", and off they go. Whatever is missing on the way doesn't hold up the battle.
Routine BattleView::ReadyGo(Func<void()> done) {
    constexpr float Breath = 0.3f;
    if (const String scene = Stage::CurrentMode().ReadyStateCutsceneName(); !scene.empty() && CutsceneEventManager::PlayByName(scene))
        co_await Until([] { return !CutsceneEventManager::IsPlaying(); });
    co_await Seconds(Breath);
    UIEffectSequence::PlayReadyGo(Object(), std::move(done));
}

// Asked each frame until it says yes. Without a camera it can't, and then it is the waiting time
// in OnUpdate that brings the reason into the log.
bool BattleView::CanBeginPlay() const {
    const CameraController* camera = CameraController::Instance();
    return !_plays && _result == BattleResult::None && !CutsceneEventManager::IsPlaying() && !_isReadyAnimationPlaying && camera &&
           camera->StartCameraState() == StartCameraStateType::Done;
}

void BattleView::BeginPlay() {
    // Set first, so that whatever asks CanRest or MayPause during the calls below finds a running
    // fight. It also keeps OnUpdate from coming here again.
    _plays = true;
    BattleViewController::DecFlag(BattleViewController::All);
    Stage::Instance()->OnPlayBattle();
    const GameMode& mode = Stage::CurrentMode();
    if (ModeLook::Current().useNavigator) Navigator::Create(1);
    ShowPanels();
    RefreshUiByControlState();
    if (mode.ShouldCreatePlayerTeam()) LogMissing();  // otherwise a script does, in its own time
}

/// A battle that doesn't begin, or in which nobody strikes, says why.
void BattleView::LogMissing() {
    // Can run twice in one battle: after the long wait in OnUpdate, and again in BeginPlay if the
    // fight starts after all. _missing holds what has been logged, so the second run adds only
    // what is new.
    for (const std::string& what : BattleStartCheck::FindMissing(Team())) {
        if (std::find(_missing.begin(), _missing.end(), what) != _missing.end()) continue;
        _missing.push_back(what);
        LogError("the battle lacks " + what);
    }
}

// ---- while it goes on ----

void BattleView::OnUpdate() {
    ViewBaseEx::OnUpdate();
    // From here on the stage is taken as given, above all by the calls to CurrentMode.
    if (!IsStarted() || !Stage::Instance()) return;
    GetFightersReady();
    if (CanBeginPlay()) {
        BeginPlay();
    } else if (!_plays && !_isReadyAnimationPlaying && !CutsceneEventManager::IsPlaying() && _result == BattleResult::None) {
        // The exchange gives the old time and stores the new one, so the limit is crossed in a
        // single frame: 9.99 becomes 10.01 and the log is written, and the next frame starts from
        // 10.01 and is silent. Unscaled time is counted, so a slowed or stopped clock doesn't
        // lengthen the wait. Intro scenes and the ready animation don't count.
        const float before = std::exchange(_waited, _waited + GetWorld().Clock().unscaledDelta);
        if (before < Patience && _waited >= Patience) LogMissing();
    }
    if (_uiHeldOff.Tidy()) RefreshUiByControlState();
    // A series that was stopped gives the battle back to the player.
    if (_plays && Stage::CurrentMode().AutoBattleMode() != _autoBattleMode) InvalidateAutoBattleMode();
    // Before each room of a fort nobody fights, so nobody can rest. A great foe's ground is seen from afar.
    if (CanRest() != _canRest || ModeLook::Current().CanChangeCameraDistance() != _canZoom) InvalidateMenu();
    // Zero for as long as a moment lasts, then counting up in game time. WasInMoment reads it.
    _sinceMoment = IsInMoment() ? 0 : _sinceMoment + GetWorld().Clock().delta;
    if (_pausesSoon && MayPause()) ToggleGameState();
    // Who has put the game away before the fight began finds it resting.
    if (_isAway && MayPause()) PauseInBackground();
    const IActor* leader = Stage::PlayerActor();
    if (lockOnMessageRoot) lockOnMessageRoot->SetActive(leader && leader->AISystem().GetLockOnTarget());

    // In the dark around a great moment only those are seen whom it concerns.
    constexpr float Speed = 5;
    const HudRoot* hud = HudRoot::Instance();
    const bool paused = PlayerController::Instance().ControlState() == ControlState::Paused;
    // At a speed of 5 a full fade takes 0.2 seconds. The time is unscaled, so it goes on while the
    // battle is slowed or stopped, and a pause brings the interface back even in the dark.
    const float wanted = hud && hud->IsDark() && !paused ? 0.0f : 1.0f, step = Speed * GetWorld().Clock().unscaledDelta;
    if (_shownAlpha == wanted || !rootUi || !rootUi->widget) return;
    // Held at the wanted value so that it lands there exactly; the comparison above relies on that
    // to stop the work once the fade is over.
    _shownAlpha = wanted > _shownAlpha ? std::min(wanted, _shownAlpha + step) : std::max(wanted, _shownAlpha - step);
    rootUi->widget->SetAlpha(_shownAlpha);
    if (const UIPlayerController* buttons = UIPlayerController::Controller())
        for (const auto& button : buttons->NonControlHeroSkills())  // panels of their own
            if (button) button->SetAlpha(wanted);
}

ActorGroup* BattleView::Team() { return Stage::PlayerGroup(); }

// ---- the buttons ----

void BattleView::ToggleGameState() {
    PlayerController& player = PlayerController::Instance();
    const bool pauses = player.ControlState() != ControlState::Paused;
    if (!Stage::Instance()) return;
    // A mode that can't be paused is told to the player. What passes by itself, such as a scene or
    // a popup, is met in silence below.
    if (pauses && !CanRest()) return UIAlert::Refuse("code.battleview_eventhandler.1");
    // A press during a great moment is kept for later, and a second press takes it back:
    // _pausesSoon goes from false to true to false. When OnUpdate calls after the moment, this
    // line clears the wish and the pause goes through.
    _pausesSoon = pauses && !_pausesSoon && _plays && _result == BattleResult::None && WasInMoment();
    // Only pausing has to ask. Going on isn't held back here, or a popup over a resting battle
    // could keep it resting.
    if (pauses && !MayPause()) return;
    player.SetControlState(pauses ? ControlState::Paused : ControlState::Playing);
}
// Before the fight begins the answer is yes whatever the mode says. OnUpdate compares it with
// _canRest and redraws the menu when it changes.
bool BattleView::CanRest() const { return !_plays || Stage::CurrentMode().Pausable(); }
/// Somebody's great moment, or a foe's entrance: the interface is gone for as long as it lasts.
bool BattleView::IsInMoment() const {
    const CameraController* camera = CameraController::Instance();
    return (camera && camera->IsPlayingCameraAnimation()) || (HudRoot::Instance() && HudRoot::Instance()->IsDark());
}
bool BattleView::WasInMoment() const {
    // A moment counts for half a second of game time after its end: with _sinceMoment at 0.3 a
    // pause still waits, at 0.6 it may come.
    constexpr float Lifts = 0.5f;
    return IsInMoment() || _sinceMoment < Lifts;
}
/// Not while something else has the player's attention.
bool BattleView::MayPause() const {
    // For a pause kept in _pausesSoon or _isAway a no is only a delay, since OnUpdate asks again
    // each frame. A press outside a great moment that meets a no is dropped.
    return _plays && _result == BattleResult::None && !WasInMoment() && !UIBlockerManager::IsBlocked() && !UILock::HasAnyExclusiveLock() &&
           !CutsceneEventManager::IsPlaying() && UIPopupBase::Popups().empty() &&
           !(SpeechManager::HasInstance() && SpeechManager::Instance().IsShowing()) && Stage::CurrentMode().Pausable();
}
void BattleView::PauseInBackground() {
    // Both questions guard the toggle, which works in either direction: in a resting battle it
    // would let the fight go on, and with a pause already wanted it would take that wish back.
    if (PlayerController::Instance().ControlState() == ControlState::Playing && Stage::CurrentMode().PausableWhenAppPaused() &&
        !_pausesSoon)
        ToggleGameState();
}

/// The same one again: he leads by himself.
void BattleView::SetAutoBattle(AutoBattleModeType wanted) {
    GameMode& mode = Stage::CurrentMode();
    // With full auto on, asking for full auto gives manual, and asking for half auto gives half
    // auto. The permission is asked for the outcome, so switching off is refused too where manual
    // isn't allowed.
    const AutoBattleModeType next = mode.AutoBattleMode() == wanted ? AutoBattleModeType::Manual : wanted;
    if (!mode.CanUseAutoBattleMode(next)) {
        const String reason = mode.GetReasonWhyCantUseAutoBattleMode(next);
        return UIAlert::Show(reason.empty() ? Localizer::LT("code.battleview.4") : reason);
    }
    // The mode comes first, because InvalidateAutoBattleMode reads it back from there. The option
    // is what OnStartup hands to the next battle.
    mode.SetAutoBattleMode(next);
    GameOptionManager::Instance().SetAutoBattleMode(next);
    InvalidateAutoBattleMode();
    TellOfMode(next);
}

/// In a battle that plays itself nobody is led: only skills can still be asked for.
void BattleView::InvalidateAutoBattleMode() {
    const GameMode& mode = Stage::CurrentMode();
    // Kept as a copy, so that OnUpdate notices when something other than the button has changed
    // the mode.
    _autoBattleMode = mode.AutoBattleMode();
    const bool playsItself = _autoBattleMode == AutoBattleModeType::FullAuto;
    if (ActorGroup* team = Team()) {
        for (const auto& hero : team->Actors()) {
            if (!hero) continue;
            // A target the player has locked on to must not bind a hero who now chooses for
            // himself. The restart comes after it, so the new round of decisions begins without
            // that target.
            if (playsItself) hero->AISystem().SetLockOnTarget(nullptr);
            hero->AISystem().Restart();
        }
        // Outside full auto a leader is chosen only if there is none: changing from manual to half
        // auto keeps the hero whom the player leads.
        if (playsItself || !team->ControlActor()) team->ChangeControlActor(playsItself ? nullptr : mode.DefaultControlActor());
    }
    // A layout of the mode's own, 0 or above, wins. With -1 the number of the auto mode serves as
    // the layout's id, so the two enumerations have to stay in step.
    const int32_t own = ModeLook::Current().ownCameraLayout;
    CameraArea::ActivateCameraAreaLayout(CameraLayoutId(own >= 0 ? own : int32_t(_autoBattleMode)),
                                         ModeLook::Current().canPlayStartCameraAnim);
    InvalidateMenu();
    RefreshUiByControlState();
}

void BattleView::InvalidateMenu() {
    // These two are what OnUpdate compares with; they are stored here so that one change leads to
    // one redraw.
    _canRest = CanRest();
    _canZoom = ModeLook::Current().CanChangeCameraDistance();
    if (battleMenu) battleMenu->Invalidate(_canRest);
}

void BattleView::ToggleCloseView() {
    using enum CameraDistanceModeType;
    const ModeLook& look = ModeLook::Current();
    CameraController* camera = CameraController::Instance();
    if (!look.CanChangeCameraDistance()) return UIAlert::Refuse("ui.battle.ownview");
    const CameraDistanceModeType next = camera->Context().DistanceType() == Close ? Default : Close;
    camera->SetCameraDistanceMode(next);
    look.KeepCameraDistance(next);
    InvalidateMenu();
}

void BattleView::ShowRecord() {
    // What counts there is who has felled whom, of both sides.
    if (Stage::CurrentMode().Type == GameModeType::Dominion)
        return (void)UIPopupBase::Show<UIPopupBase>("Ui/Popup/Dominion/DominionBattleRecordPopup");
    const float clock = std::floor(Stage::CurrentMode().PlayTime());  // as it stands over the fight
    UIBattleRecordPopup::Show(BattleStatUtil::GetTold(Stage::CurrentMode().Type), clock, Param());
}

void BattleView::Exit() {
    // A mode that answers yes to AskBeforeExit has taken the question over, so a second one isn't
    // put.
    if (_result != BattleResult::None || Stage::CurrentMode().AskBeforeExit()) return;
    UIMessagePopup::Show(Empty, Localizer::LT(BattleEnd::LeaveQuestion(Param())), Localizer::LT("ui.battle.turnback"),
                         Localizer::LT("ui.battle.goon"), [](UIPopupResult result) {
        // The battle can end, or the view go, while the question stands open. So the view is
        // looked up afresh and the result asked again, or a battle already decided could still be
        // given up.
        BattleView* view = Instance();
        if (result != UIPopupResult::Yes || !view || view->_result != BattleResult::None) return;
        // Set going before giving up, so that the ending doesn't run in a resting battle.
        PlayerController::Instance().SetControlState(ControlState::Playing);
        if (Stage* stage = Stage::Instance()) stage->GiveUp();
    });
}
/// The battle rests first; from there one can leave.
void BattleView::CheckWhenBack(Func<void(bool)> callback) {
    const bool isOver = _tells || !Stage::Instance() || !Stage::Instance()->Battle();  // without one it has never begun
    // The way back is refused for a battle that isn't over, and the key does something else: in
    // the fight it pauses or goes on, and before it, after ten seconds of waiting, it asks whether
    // to leave. Earlier than that it does nothing.
    if (!isOver && !Stage::CurrentMode().AskBeforeExit()) {
        if (!_plays && _waited >= Patience) Exit();
        else if (_plays && _result == BattleResult::None && !CutsceneEventManager::IsPlaying()) ToggleGameState();
    }
    callback(isOver && !CutsceneEventManager::IsPlaying());  // a scene without a battle has its own way out
}

/// The chat shows things, and their pages lead to the forge and to where they are found: that would end the battle without a word.
void BattleView::CheckWhenPush(Func<void(bool)> callback) {
    const bool goesOn = Stage::Instance() && Stage::Instance()->Battle();
    if (goesOn) UIAlert::Refuse("ui.battle.elsewhere");
    callback(!goesOn);
}

/// Where a moment's distraction costs nothing; and whoever only watches has time to read.
bool BattleView::CanShowChatNotifictaion() const {
    using enum BattleContentsType;
    constexpr BattleContentsType Calm[] = {Adventure, FlagPvp, Mission, GuildWar};
    return Param() && std::ranges::find(Calm, Param()->contentsType) != std::end(Calm) && IsWantedInBattles();
}

void BattleView::OnCleanup() {
    // HasInstance is asked so that clearing up doesn't create a manager merely to take listeners
    // off it. The state goes back to Playing first, so that a battle left while resting doesn't
    // hand its pause on.
    if (PlayerController::HasInstance()) {
        PlayerController& player = PlayerController::Instance();
        player.SetControlState(ControlState::Playing);
        player.SetIsActive(false);
        player.ControlStateChanged.RemoveAllOf(this);
        player.ControlActorChanged.RemoveAllOf(this);
        player.ControlGroupChanged.RemoveAllOf(this);
    }
    if (attackArea) attackArea->Pressed.RemoveAllOf(this);
    GameOptionManager::Instance().PlayerControllerChanged.RemoveAllOf(this);
    GameOptionManager::Instance().RealtimeBattleStatModeChanged.RemoveAllOf(this);
    Application::Instance()->SystemEvent.RemoveAllOf(this);
    if (ActorManager::HasInstance()) ActorManager::Instance().ActorDied.RemoveAllOf(this);
    if (CameraController* camera = CameraController::Instance()) {
        camera->CameraAnimationStarted.RemoveAllOf(this);
        camera->CameraAnimationStopped.RemoveAllOf(this);
    }
    if (FocusCamera::HasInstance()) FocusCamera::Instance().TurnOff(*this);  // the winners' cloth: somebody may want the field again
    if (Stage* stage = Stage::Instance()) {
        // The view's listeners on the player are off by now, so emptying the group no longer
        // reaches the hero lists through them.
        stage->SetControlGroup(nullptr);
        stage->Decided.RemoveAllOf(this);
        stage->SubUiShown.RemoveAllOf(this);
        stage->SubUiHidden.RemoveAllOf(this);
        stage->ReadyAnimationWanted.RemoveAllOf(this);
        stage->StoodStill.RemoveAllOf(this);
    }
    // Whatever stopped or slowed the battle ends with it.
    for (const TimeLayerType layer : {TimeLayerType::Die, TimeLayerType::Action, TimeLayerType::System})
        TimeController::Instance().SetTimeScale(layer, 1);
    UIBlockerManager::ReleaseFor(*this);
    BattleRandom::Clear();
    // Static hooks outlast the view, so they are emptied here; otherwise the music would go on
    // asking for a battle that is over.
    BackgroundSoundManager::currentBattle = nullptr;
    BackgroundSoundManager::introCutscene = nullptr;
    Navigator::DestroyInstance();
    HidePanels();
    // Comes last, so that whatever looks the view up during the steps above still finds it.
    instance = nullptr;
}

}  // namespace game
