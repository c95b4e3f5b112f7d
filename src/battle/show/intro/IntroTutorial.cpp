/*
 * Holds the frame around the intro lessons: entering and leaving the battle view, the sequence of
 * steps, the team of heroes and what the player may see and touch. OnUpdate waits for the battle
 * view to start and then calls Begin once, which builds the team and starts the first step.
 * StartNextTutorial takes the next type from `sequences`, stops the running coroutine and starts
 * another; the step comes back through EndStep until the sequence is used up. IntroTutorialTrigger
 * can push the course on from places in the level.
 */
#include "battle/show/intro/IntroTutorial.h"

#include "account/hero/SkillSchemaUtil.h"
#include "account/team/GameOptionManager.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/mind/Brain.h"
#include "battle/rules/skill/Skill.h"
#include "battle/rules/stage/GameCharacterMaker.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/camera/CameraArea.h"
#include "battle/show/camera/CameraController.h"
#include "battle/show/effect/EffectSystem.h"
#include "battle/show/screen/BattleView.h"
#include "battle/show/screen/BattleViewController.h"
#include "battle/show/screen/PlayerController.h"
#include "battle/show/speech/CutsceneEventManager.h"
#include "core/MersenneTwister.h"
#include "core/TimeController.h"
#include "data/BalanceManager.h"
#include "data/Global.h"
#include "data/HeroRecords.h"
#include "data/MissionRecords.h"
#include "data/RowOf.h"
#include "data/StageRecords.h"
#include "engine/app/Application.h"
#include "engine/base/Log.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"
#include "engine/render/Renderer.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UITween.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIMessagePopup.h"
#include "ui/UISlide.h"
#include "ui/ViewLoader.h"

namespace game {

RECORD_ENUM(IntroTutorialType, None, Move, Attack, Battle, Skill)
RECORD_ENUM_NAMED(IntroTutorialTrigger::ConditionType, "IntroTutorialTrigger.ConditionType", MoveTargetPoint, NextTutorial)
RECORD_IN(IntroTutorial, ContextCommon, slidesEdgeGradation, objMainGuide, objSubGuide, tweenMainGuideNext, labelMainGuideText,
          labelSubGuideText, slideMainGuide, slideSubGuide, mainGuideHoldingTime, mainGuideActiveDelay)
RECORD_IN(IntroTutorial, ContextMove, targetMovePosHalvard, useStartCameraTarget, startCameraTargets, wallCameraTarget, delayActorMove,
          moveTargetPoint, objGuide)
RECORD_IN(IntroTutorial, ContextAttack, spawnPoint, objGuide)
RECORD_IN(IntroTutorial, ContextBattle, cameraTarget, spawnPointsForBattle, spawnPointsForFinish)
RECORD_IN(IntroTutorial, ContextSkill, startPosForMidBoss, startPosForBoss, objLookPosForMidBoss, objLookPosForBoss, spawnPointsForMob,
          spawnPointsForMidBoss, spawnPointsForBoss, objBridge)
MEMBERS(IntroTutorialTrigger, conditionType, prevType, radius)
MEMBERS(IntroTutorial, objGuides, skipButton, sequences, startPositions, objLookTarget, common, move, attack, battle, skill)
METHODS(IntroTutorial, ShowSkipPopup, MoveToNextView, ForceMoveToNextView)

namespace {

// Indexed like `heroes`, so the order must match HeroIndex and the table below.
constexpr int32_t RaceOf[] = {4, 3, 5, 9};   // Halvard, Mirelle, Richard, Brannoc
// Gives the formation Halvard, Richard, Mirelle, Brannoc.
constexpr int SortOrderOf[] = {0, 2, 1, 3};  // in the formation

/// The tale teaches one way to lead heroes. Nothing: the player has his own again.
void Teach(std::optional<PlayerControllerType> way) {
    GameOptionManager& options = GameOptionManager::Instance();
    // Stored before the change is announced, because the type handed on is read back from the
    // options.
    options.taughtPlayerControllerType = way;
    options.PlayerControllerChanged(options.PlayerControllerType());
}

int GetActorSortOrder(const IActor& actor) {
    // Race 3 is found at index 1 and gets 2. An unknown race gets 10 and so stands behind the four
    // heroes.
    for (size_t i = 0; i < std::size(RaceOf); ++i)
        if (RaceOf[i] == actor.Parameter().RaceType()) return SortOrderOf[i];
    return 10;
}

}  // namespace

// ---- places ----

void IntroTutorialTrigger::OnUpdate() {
    // A trigger of kind MoveTargetPoint sleeps until somebody has subscribed; one of kind
    // NextTutorial needs no subscriber.
    const bool asks = conditionType == ConditionType::NextTutorial || !MoveTargetPointEvent.IsEmpty();
    if (_expired || !asks || !PlayerController::HasInstance()) return;
    const bool onlyLed = conditionType == ConditionType::NextTutorial;
    // Counts only directly after the step it was set up for, so walking past it earlier or later
    // does nothing.
    if (onlyLed && prevType != IntroTutorial::Instance().PrevType()) return;
    const ActorGroup* group = PlayerController::Instance().ControlGroup().get();
    const IActor* led = PlayerController::Instance().ControlActor();
    if (!group) return;
    for (const auto& hero : group->Actors()) {
        // To start the next lesson the leader himself must come; for a target point any hero of
        // the group will do.
        if (!hero || (onlyLed && hero.Get() != led)) continue;
        if (Length((hero->Position() - Object().Position()) * Vec3{1, 0, 1}) > radius) continue;
        // Set before the call, so that the trigger fires once even if the call leads back here.
        _expired = true;
        if (onlyLed) IntroTutorial::Instance().StartNextTutorial();
        else MoveTargetPointEvent();
        // The loop must not go on: the next step may destroy the team whose actors are being
        // walked through.
        return;
    }
}

// ---- in and out ----

IntroTutorial& IntroTutorial::Instance() {
    World& world = Application::Instance()->GetWorld();
    // One placed in the level wins, since it carries the settings; otherwise a bare one is
    // created.
    if (IntroTutorial* placed = world.Find<IntroTutorial>()) return *placed;
    return world.Create("~IntroTutorial").Add<IntroTutorial>();
}

void IntroTutorial::StartTutorial() {
    const StageBalanceData* stages = BalanceManager::GetStageBalanceData();
    const auto param = std::make_shared<BattleViewParam>();
    param->battleType = BattleType::Normal;
    param->contentsType = BattleContentsType::Tutorial;
    param->modeType = GameModeType::IntroTutorial;
    param->battleSeed = MersenneTwister().Next();
    // Without balance data or a fitting stage the parameter keeps its default stage data, and the
    // view is pushed all the same.
    if (const StageData* tale = stages ? stages->FindFirstStageDataByStageType(StageType::IntroTutorial) : nullptr)
        param->stageData = BattleViewParam::StageOf(tale->stageId);
    param->levelSceneNames = {String("Shan")};
    ViewLoader::Instance().ProcessQueue({ViewStackUpdaterCreator::Push(ViewType::BattleView, param)});
}

void IntroTutorial::OfferTale() {
    // Any other result than Yes leaves everything as it was.
    UIMessagePopup::Show(Empty, Localizer::LT("code.collectionview.1"), Empty, UIMessagePopup::OwnNo, [](UIPopupResult result) {
        if (result == UIPopupResult::Yes) StartTutorial();
    });
}

static void CountAsHeard() {
    if (TeamSaveData* seen = Session::Instance().TeamSaveData()) seen->SetHasHeardTale(true);
}
// Leaves the tale for good: it is marked as heard, the player gets his own way of leading back,
// and the view stack is unwound.
void IntroTutorial::ExitIntroTutorial() {
    CountAsHeard();
    Teach(std::nullopt);
    ViewLoader& loader = ViewLoader::Instance();
    ViewType back = ViewType::CollectionView;
    if (!loader.HasViewInStack(back)) {  // begun from somewhere else
        const ViewStack& stack = loader.ViewStack();
        // Starts at 1 because the entry below is read. With A, B, BattleView on the stack the way
        // back leads to B; if BattleView is nowhere above the first entry, CollectionView remains
        // the goal.
        for (size_t i = 1; i < stack.size(); ++i)
            if (stack[i]->viewType == ViewType::BattleView) back = stack[i - 1]->viewType;
    }
    loader.BackTo(back, Unasked());
}

void IntroTutorial::MoveToNextView() {
    Stop();
    // Has to happen here, since ExitIntroTutorial, which also does it, isn't called when the film
    // is shown.
    CountAsHeard();  // a film may follow
    PlayMovieAndExitIntroTutorial(false);
}
void IntroTutorial::ForceMoveToNextView() {
    Stop();
    ExitIntroTutorial();
}
void IntroTutorial::PlayMovieAndExitIntroTutorial(bool isSkip) {
    // The film is left out when skipping or when its view can't be shown. When it is pushed, the
    // player's own way of leading is not restored here.
    if (isSkip || !ViewLoader::Instance().CanShow(ViewType::IntroVideo1View)) ExitIntroTutorial();
    else ViewLoader::Instance().Push(ViewType::IntroVideo1View, nullptr, Unasked());
}

// ---- the course ----

void IntroTutorial::OnUpdate() {
    BattleView* view = BattleView::Instance();
    // Begin sets the flag tested here, so this happens once, and only in the intro mode.
    if (!_isBattleViewStarted && view && view->IsStarted() && Stage::CurrentMode().Type == GameModeType::IntroTutorial) Begin(*view);
    if (_isBattleViewStarted) Show(skipButton, !CutsceneEventManager::IsPlaying());  // scenes have a way out of their own
    if (framesFight) FrameFight();
}

/// Between the two, so that neither stands behind the faces at the picture's edge.
void IntroTutorial::FrameFight() {
    constexpr float Farthest = 3;  // from the leader: the player must see whom he leads
    const IActor* led = PlayerController::HasInstance() ? PlayerController::Instance().ControlActor() : nullptr;
    if (!led || !boss || !battle.cameraTarget) return;
    const Vec3 half = (boss->Position() - led->Position()) * 0.5f;
    // The target lies halfway, but at most 3 from the leader. If the two are 4 apart, half is 2
    // and the factor 1; if they are 10 apart, half is 5, the factor 0.6 and the distance 3. The
    // 0.01 prevents a division by zero when both stand on the same spot.
    battle.cameraTarget->SetPosition(led->Position() + half * std::min(1.0f, Farthest / std::max(Length(half), 0.01f)));
    LookAt(battle.cameraTarget.Get());
}

static bool HasWonANight(const TeamSchema& team) {
    // No adventure data counts as nothing won, so such a player gets the lessons.
    return team.adventure && std::ranges::any_of(team.adventure->points, [](const auto& lamp) { return lamp && lamp->GetRank(0) > 0; });
}

void IntroTutorial::Begin(BattleView& view) {
    constexpr auto Layout = CameraLayoutId(30);
    // Decides for the whole course whether hints, marks and locks are shown.
    teaches = !HasWonANight(Team());
    _isBattleViewStarted = true;
    if (objGuides) objGuides->SetParent(&view.Object(), true);
    Teach(PlayerControllerType::Drag);
    Application::Instance()->SystemEvent.Add(this, [this](const InputEvent& event) {
        if (event.kind == InputEvent::Kind::Background) SetActiveSkipPopup(false);  // who comes back goes on with the tale
    });
    // Activated before the start area is asked for below.
    CameraArea::ActivateCameraAreaLayout(Layout, false);
    const CameraArea* start = CameraArea::StartCameraArea();
    if (CameraController* camera = CameraController::Instance(); camera && start)
        camera->CurrentStrategy()->ChangeCameraArea(start->config);
    _curTutorialIdx = 0;
    // The steps look up their heroes in `heroes`, so the team must exist before the first one
    // starts.
    CreatePlayerTeam(false);
    StartNextTutorial();
}

void IntroTutorial::Stop() {
    // The member is emptied before the routine is stopped, so a second Stop meanwhile finds
    // nothing to stop.
    std::exchange(_running, {}).Stop();
    // Puts back what an interrupted step may have left behind: PlayBattle hides these marks for a
    // while, and the skill fights set framesFight.
    EffectSystem::SetShowBuffDebuffMark(true);
    framesFight = false;
}

void IntroTutorial::StartNextTutorial() {
    _curType = IntroTutorialType::None;
    // With four entries the fifth call finds index 4, leaves the type at None and ends the course.
    if (_curTutorialIdx >= sequences.size()) return MoveToNextView();
    _curType = sequences[_curTutorialIdx++];
    Reset();
    // The old routine must be gone before the next starts, or two steps would command the same
    // heroes.
    Stop();
    PlayTutorial(_curType);
}
void IntroTutorial::PlayTutorial(IntroTutorialType type) {
    switch (type) {
        case IntroTutorialType::Move:
            // The handle is kept so that Stop can cut the step short at any of its waits.
            _running = GetWorld().Start(*this, PlayMove());
            break;
        case IntroTutorialType::Attack:
            _running = GetWorld().Start(*this, PlayAttack());
            break;
        case IntroTutorialType::Battle:
            _running = GetWorld().Start(*this, PlayBattle());
            break;
        case IntroTutorialType::Skill:
            _running = GetWorld().Start(*this, PlaySkill());
            break;
        case IntroTutorialType::None:
            break;
    }
}
// Must be the last thing a step does, because StartNextTutorial stops the running routine, which
// is the caller itself. The type is stored first, since triggers compare their prevType with it.
void IntroTutorial::EndStep(IntroTutorialType type) {
    _prevType = type;
    StartNextTutorial();
}

// Returns true only when this call has opened the question. While _canOpenSkipPopup is off it does
// nothing, not even close an open popup.
bool IntroTutorial::SetActiveSkipPopup(bool active) {
    if (!_canOpenSkipPopup) return false;
    if (!active) {
        _isOpenedSkipPopup = false;
        // Taken out of the member before closing, so that nothing finds a popup there that is
        // about to go.
        if (const Ref<UIMessagePopup> popup = std::exchange(_skipPopup, nullptr)) popup->Close();
        return false;
    }
    if (_isOpenedSkipPopup) return false;
    _isOpenedSkipPopup = true;
    // The popup may outlive this object, so the callback holds a Ref and tests it.
    const Ref<IntroTutorial> self(this);
    _skipPopup = UIMessagePopup::Show(Empty, Localizer::LT("code.introtutorial.30"), Localizer::LT("ui.intro.leave"),
                                      Localizer::LT("ui.battle.goon"), [self](UIPopupResult result) {
        if (!self) return;
        self->_isOpenedSkipPopup = false;
        if (result == UIPopupResult::Yes) self->ForceMoveToNextView();
    });
    return true;
}

void IntroTutorial::OnDestroy() {
    Stop();
    // Only the override is cleared; unlike Teach, this announces no change.
    GameOptionManager::Instance().taughtPlayerControllerType.reset();  // the line was cut
}

// ---- heroes ----

void IntroTutorial::CreatePlayerTeam(bool useSkill) {
    // The old team goes first, because `heroes` is overwritten below and the stage takes one
    // control group.
    DestroyPlayerTeam();
    const std::shared_ptr<ActorGroup> group = ActorGroup::Create(true);
    group->RemoveGroupAI(ActorGroup::AIType::Attack_Concentrate);
    group->AddGroupAI(ActorGroup::AIType::Attack_Free);
    constexpr float Hurt = 0.15f;
    const Vec3 ahead = objLookTarget ? objLookTarget->Position() : Vec3{};
    for (size_t i = 0; i < HeroCount; ++i) {
        // A missing start position puts the hero at the origin instead of leaving him out.
        const GameObject* start = i < startPositions.size() ? startPositions[i].Get() : nullptr;
        heroes[i] = CreateActor(RaceOf[i], start ? start->Position() : Vec3{}, ahead, useSkill);
        // The slot stays null when creation failed; whoever reads it has to test.
        if (!heroes[i]) continue;
        heroes[i]->AIUseUltimateSkill = useSkill;
        // A floor of 15 percent: the heroes can be hurt in the lessons, but are lifted back to it.
        KeepStanding(*heroes[i], Hurt);
        group->Add(*heroes[i], i == Halvard);
    }
    group->InitialControlActor = heroes[Halvard];
    if (Stage* stage = Stage::Instance()) stage->SetControlGroup(group);
    group->Formation().SetCustomPrioritySorter(
        [](const IActor& a, const IActor& b) { return GetActorSortOrder(a) < GetActorSortOrder(b); });
}

void IntroTutorial::DestroyPlayerTeam() {
    Stage* stage = Stage::Instance();
    if (!stage || !stage->ControlGroup()) return;
    // A copy, because the group may be gone once the stage has let go of it.
    const std::vector<Ref<IActor>> members = stage->ControlGroup()->Actors();
    stage->SetControlGroup(nullptr);
    for (const auto& hero : members)
        if (hero) hero->DestroyActor(0);
}

IActor* IntroTutorial::CreateActor(int32_t actorRaceType, Vec3 pos, Vec3 lookPos, bool useSkill) {
    constexpr int32_t Grade = 5, Level = 50, UsualBlows = 5, Learnt = 20;
    const auto schema = std::make_shared<ActorSchema>();
    schema->_id = Global::CreateObjectId();
    schema->race = actorRaceType;
    schema->grade = Grade;
    schema->level = Level;
    if (const RaceData* race = RowOf::Race(actorRaceType))
        for (const auto& row : race->actorSkillList) {
            const SkillData* data = row ? RowOf::Skill(row->skillType) : nullptr;
            if (!data) continue;
            const bool isDefault = data->HasTag(int32_t(SkillTagType::DefaultSlot));
            // Skills that can't rise above level 1 are left out, apart from those in the default
            // slot.
            if (!isDefault && data->maxLevel <= 1) continue;
            // Default skills get level 5 in any case; the others get 20 with useSkill and 0
            // without.
            schema->skills.push_back(SkillSchemaUtil::CreateSkillSchema(data->skillId, isDefault ? UsualBlows : useSkill ? Learnt : 0));
        }
    GameCharacterCreateParam param;
    param.schema = schema;
    param.pos = pos;
    param.lookPos = lookPos;
    param.teamFlag = TeamFlagType::Red;
    param.dontDestroyAfterDie = true;
    Character* actor = GameCharacterMaker::Create(param);
    if (!actor) return nullptr;
    // The heroes choose no targets of their own until a step sets the flag to 0.
    actor->AISystem().SetTargetFlag(DontUseAllTarget);
    return actor;
}

/// The tale still needs him: he doesn't fall, and is never seen on his feet with nothing left.
void IntroTutorial::KeepStanding(IActor& who, float least) {
    who.AINoDead = true;
    who.Events().HpChanged.Add(this, [least](IActor& hurt) {
        // With 1000 health and a floor of 0.15, a blow that leaves 120 is corrected to 150; one
        // that leaves 200 changes nothing.
        if (hurt.CurHpRatio() < least) hurt.SetCurHp(hurt.MaxHp() * least);
    });
}

void IntroTutorial::EnableAI(std::initializer_list<HeroIndex> who, bool on) const {
    for (const HeroIndex index : who)
        if (IActor* hero = Hero(index)) hero->AISystem().SetEnabled(on);
}
void IntroTutorial::SetTargetFlag(std::initializer_list<HeroIndex> who, int32_t flags) const {
    for (const HeroIndex index : who)
        if (IActor* hero = Hero(index)) hero->AISystem().SetTargetFlag(flags);
}
void IntroTutorial::PlaceHeroes(const List<Ref<GameObject>>& places, const Ref<GameObject>& look) const {
    for (size_t i = 0; i < HeroCount; ++i) {
        if (!heroes[i]) continue;
        // Places go by hero index. Without a place the hero stays where he is, but is still turned
        // towards `look`.
        if (i < places.size() && places[i]) heroes[i]->SetPosition(places[i]->Position());
        if (look) heroes[i]->LookAt(look->Position(), true);
    }
}

// Without Halvard the answer is no, so the waits that ask for it come to an end.
bool IntroTutorial::HasEnemies() const { return Hero(Halvard) && ActorManager::Instance().HasEnemy(*Hero(Halvard)); }
// The last in the order of the actor list, not the last one alive: death isn't checked. Callers
// ask right after activating a spawn point, to get the one it brought.
IActor* IntroTutorial::LastEnemy() const {
    IActor* last = nullptr;
    for (const auto& actor : ActorManager::Instance().Actors())
        if (actor && Hero(Halvard) && actor->IsEnemyOf(*Hero(Halvard))) last = actor.Get();
    return last;
}
void IntroTutorial::DestroyAllNpc() {
    ActorManager::Instance().DestroyAll([](const IActor& actor) { return actor.ActorType == ActorType::Npc; });
}
/// He can use any of his skills at once: he is about to be asked for one, and nothing goes on before.
void IntroTutorial::ResetSkillCooldownTime(IActor* actor) {
    if (!actor) return;
    actor->SetCurMp(actor->MaxMp());
    actor->SetCurRp(actor->MaxRp());
    // One step of the greatest possible length lets any cooldown run out. Skills in the special
    // slot are left as they are.
    for (Skill* skill : actor->SkillSystem().ActiveSkills())
        if (!skill->HasTag(SkillTagType::SpecialSlot)) skill->Update(std::numeric_limits<float>::max());
}

// ---- what the player sees and may touch ----

void IntroTutorial::Reset() { common.Reset(); }

void IntroTutorial::ActiveAllUi(bool active) {
    // The flag is counted up and down, so each side may act once per change. Hiding twice and
    // showing once would otherwise leave the picture off; here the second hiding returns at once.
    if (hidesUi == !active) return;
    hidesUi = !active;
    if (active) BattleViewController::DecFlag(BattleViewController::DisableHudRoot);
    else BattleViewController::IncFlag(BattleViewController::DisableHudRoot);
    if (BattleView* view = BattleView::Instance()) active ? view->ShowUI(*this) : view->HideUI(*this);
}
void IntroTutorial::SetActivePlayerControl(bool active) {
    // The same guard as in ActiveAllUi, with a state of its own, so picture and control can be
    // held apart from each other.
    if (holdsControl == !active) return;
    holdsControl = !active;
    if (active) BattleViewController::DecFlag(BattleViewController::DisablePlayerController);
    else BattleViewController::IncFlag(BattleViewController::DisablePlayerController);
}

}  // namespace game
