// How a battle ends on the screen: slow motion, what still lies there, the winners in the light, and then the report.

#include <algorithm>
#include <cmath>

#include "account/economy/AccountChanges.h"
#include "account/team/Session.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/BattleTime.h"
#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/league/FlagPvpBattle.h"
#include "battle/rules/skill/Skill.h"
#include "battle/rules/stage/GameObjective.h"
#include "battle/rules/stage/Stage.h"
#include "battle/rules/stage/StageDropManager.h"
#include "battle/show/camera/ColorCorrectionEffect.h"
#include "battle/show/camera/FocusCamera.h"
#include "battle/show/camera/TovikMotionBlur.h"
#include "battle/show/camera/VictoryCameraStrategy.h"
#include "battle/show/effect/Navigator.h"
#include "battle/show/hud/HudRoot.h"
#include "battle/show/report/BattleEnd.h"
#include "battle/show/screen/BattleView.h"
#include "battle/show/screen/BattleViewController.h"
#include "battle/show/screen/ModeLook.h"
#include "battle/show/screen/PlayerController.h"
#include "battle/show/speech/CutsceneEventManager.h"
#include "battle/show/speech/SpeechBalloon.h"
#include "core/TimeController.h"
#include "core/VantorHelper.h"
#include "data/tables/LookTables.h"
#include "data/tables/SoundTables.h"
#include "engine/object/World.h"
#include "engine/scene/SceneCamera.h"
#include "sound/BackgroundSoundManager.h"
#include "ui/UIBlockerManager.h"
#include "ui/UILoader.h"
#include "ui/UIScreenFade.h"
#include "ui/ViewRoot.h"

namespace game {

namespace {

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

/// Towards the camera, or as little aside as there is room for it: nobody cheers behind a fence.
Vec3 FreeView(Vec3 from, Vec3 wanted, float room) {
    constexpr float Turns[] = {0, 30, -30, 60, -60, 90, -90, 120, -120, 150, -150, 180};
    wanted = Normalized(wanted * Vec3{1, 0, 1});
    Vec3 best = wanted;
    float most = 0;
    for (const float turn : Turns) {
        const Vec3 way = MathHelper::Rotate(wanted, turn);
        NavHit hit;
        if (!PathFinder::Raycast(from, from + way * room, hit)) return way;
        const float free = Length((hit.position - from) * Vec3{1, 0, 1});
        if (free > most) best = way, most = free;
    }
    return best;
}

/// The winners gather where the stage celebrates: one ahead, the others close behind, all with their faces to the camera.
IActor* JumpToCeremonyPoint(const ActorGroup& team, const GameObject& eye, std::vector<IActor*>& others) {
    struct Slot {
        Vec3 offset;  // in radii of both
        float turn;
    };
    IActor* anchor = team.Anchor();
    for (const auto& hero : team.Actors())
        if (hero && !hero->IsDead() && hero != anchor) others.push_back(hero.Get());
    if (!anchor || GameModeUtility::IsArenaMode(Stage::CurrentMode().Type)) return anchor;  // where others play, nobody is moved
    const float aside = 0.8f * std::min(anchor->Radius(), 0.8f);
    const std::vector<Slot> few = {{{1.2f * aside, 0, -0.8f}, 20}, {{-0.9f * aside, 0, -0.8f}, -20}};
    const std::vector<Slot> many = {{{0.62f, 0, -0.85f}, 0}, {{-0.5f, 0, -0.85f}, 0}, {{1.15f, 0, -1.3f}, 0}, {{-0.9f, 0, -1.3f}, 0}};
    const std::vector<Slot>& slots = others.size() > few.size() ? many : few;
    // Whom the camera needs to see from further off is broad: his friends stand further aside.
    const auto distance = [config = ModeLook::Current().VictoryCameraConfigName()](int32_t race) {
        return ActorCameraConfigTable::GetCameraDist(config, race);
    };
    constexpr float Aside = 4;
    const float everybody = distance(0), further = everybody > 0 ? distance(anchor->Parameter().RaceType()) / everybody - 1 : 0;

    const StageLayout* layout = Stage::Instance()->Layout();
    anchor->SetPosition((layout ? layout->GetCeremonyPosition() : std::nullopt).value_or(anchor->Position()));
    const float room = distance(anchor->Parameter().RaceType()) + 1;
    anchor->LookAt(anchor->Position() + FreeView(anchor->Position(), Rotate(eye.Rotation(), {0, 0, 1}), room), true);
    const Quat turned = anchor->Object().Rotation();
    for (size_t i = 0; i < std::min(others.size(), slots.size()); ++i) {
        IActor& hero = *others[i];
        hero.SetPosition(anchor->Position() +
                         Rotate(turned, slots[i].offset * Vec3{1 + Aside * further, 1, 1}) * (anchor->Radius() + hero.Radius()));
        hero.LookAt(hero.Position() + MathHelper::Rotate(Rotate(turned, {0, 0, 1}), slots[i].turn), true);
    }
    return anchor;
}

/// Whoever only had to hold out, or to bring somebody home, leaves foes on the field: they don't stand among those who cheer.
void SendFoesOff() {
    if (GameModeUtility::IsArenaMode(Stage::CurrentMode().Type) || Stage::CurrentMode().HasNextRound()) return;
    for (const auto& actor : ActorManager::Instance().Actors())
        if (actor && !actor->IsDead() && ActorTypeUtil::IsCharacterType(actor->ActorType) && !actor->HasTag(ShownActor) &&
            actor->TeamFlag != HudRoot::OwnSide())
            actor->Hide();
}

void Cheer(const ActorGroup& team) {
    const BattleViewParam* battle = Stage::Instance()->Battle();
    if (battle && battle->contentsType == BattleContentsType::Awakening) return;
    for (const auto& hero : team.Actors())
        if (hero && !hero->IsDead()) hero->AnimationSystem().ChangeState(AnimationStateType::Victory1);
}

/// Who has won a game that is only watched, when it wasn't the first company; otherwise null.
const ActorGroup* OtherWinners() {
    const BattleViewParam* param = Stage::Instance()->Battle();
    const auto* battle = param ? param->As<FlagPvpBattle>() : nullptr;
    if (!battle || battle->purpose != FlagPvpBattle::Purpose::Tournament) return nullptr;
    for (const auto& actor : ActorManager::Instance().Actors())
        if (actor && !actor->IsDead() && actor->TeamFlag == TeamFlagType::Blue && actor->HasGroup()) return &actor->Group();
    return nullptr;
}

}  // namespace

void BattleView::SetResult(BattleResult result) {
    if (_result != BattleResult::None) return;
    PlayerController::Instance().SetControlState(ControlState::Playing);
    _result = result;
    BattleViewController::IncFlag(BattleViewController::AllButHud);
    Settle();
    Navigator::DestroyInstance();
    RefreshUiByControlState();
    GetWorld().Start(*this, result == BattleResult::GameClear ? Win() : Lose());
}

/// The last blow is seen, once. Then the story has the first word.
Routine BattleView::Win() {
    UIBlockerManager::HoldFor(*this);
    IActor* target = Stage::CurrentMode().Ward();
    if (CameraController* camera = CameraController::Instance(); camera && target) camera->ForcedCameraTarget = &target->Object();
    co_await SlowMotion();
    co_await WaitUntilAllIsTaken(0);  // so nothing comes between the story's last word and the winners
    TellBeforeItIsSeen();
    if (CutsceneEvent* outro = CutsceneEventManager::FindUnseen(CutsceneEvent::CutsceneType::Outro, *Param())) {
        constexpr float Quick = 2.5f;
        UIBlockerManager::ReleaseFor(*this);
        BackgroundSoundManager::Instance().ForceFadeOutAll(Quick);  // the fight is over: its tune doesn't come back after the story's
        const auto isOver = std::make_shared<bool>(false);
        CutsceneEventManager::Instance().Play(*outro, -1, -1, false, [isOver] { *isOver = true; });
        co_await Until([isOver] { return *isOver; });
    }
    if (const ActorGroup* team = Team(); team && team->LiveActorCount() == 0) {  // so runs end that go on until nobody is left
        constexpr float Silence = 3;
        co_await UnscaledSeconds(Silence);
        UIBlockerManager::ReleaseFor(*this);
        GoOnAfterwards();
        co_return;
    }
    if (ModeLook::Current().playVictoryCamera) co_await WinWithEffects();
    else co_await WinPlainly();
}

/// Nobody goes on fighting, and who was frozen isn't celebrated as ice.
void BattleView::Settle() {
    if (const Stage* stage = Stage::Instance(); stage && stage->Layout()) stage->Layout()->DeactivateAllSpawnPoints();
    for (const auto& actor : ActorManager::Instance().Actors()) {
        if (!actor || actor->HasTag(ShownActor)) continue;
        actor->AISystem().Restart();
        actor->AISystem().ResetTarget(true);
        actor->ActionSystem().StopAllTasks();
        actor->ConditionSystem().RemoveAll();
        Skill* playing = actor->SkillSystem().GetBindingSkill(actor->AnimationSystem().CurState());
        if (playing && playing->IsCancelable()) playing->Cancel();
    }
    if (SpeechBalloonManager::HasInstance()) SpeechBalloonManager::Instance().RemoveAllBalloons();
}

/// The last blow is seen for two seconds.
Routine BattleView::SlowMotion() {
    constexpr float Scale = 0.3f, Fade = 0.5f, Lasts = 2;
    if (!BattleManualUpdator::IsActivating()) TimeController::Instance().SetTimeScale(TimeLayerType::System, Scale, Fade, Fade, Lasts);
    co_await UnscaledSeconds(Lasts);
}

/// What still lies there comes to the winners by itself, or goes.
Routine BattleView::WaitUntilAllIsTaken(float look) {
    constexpr float Patience = 6;
    const Ref<StageDropManager> drops(Stage::Instance() ? Stage::Instance()->Object().Get<StageDropManager>() : nullptr);
    const auto lies = [drops] { return drops && drops->RemainedStageObjectCount() > 0; };
    if (!lies()) co_return;
    const double latest = GetWorld().Clock().time + Patience;
    co_await Until([this, lies, latest] { return !lies() || GetWorld().Clock().time > latest; });
    co_await UnscaledSeconds(look);
}

/// The last ones get the time to fall and to leave, the others to come to rest.
Routine BattleView::WaitUntilActorsAreStay() {
    constexpr float Patience = 3;
    const double latest = GetWorld().Clock().time + Patience;
    co_await Until([this, latest] {
        return GetWorld().Clock().time > latest || !ActorManager::Instance().FindActorByFilter([](const IActor& actor) {
            const bool isSettled = !ActorTypeUtil::IsCharacterType(actor.ActorType) || actor.HasTag(ModelViewerActor) ||
                                   (actor.IsDead() && actor.TeamFlag == HudRoot::OwnSide()) ||
                                   (!actor.IsDead() && actor.AnimationSystem().CurState() == AnimationStateType::Stay1);
            return !isSettled;
        });
    });
}

Routine BattleView::WinWithEffects() {
    constexpr float Look = 1, Flight = 1;
    UIBlockerManager::HoldFor(*this);
    CameraController* camera = CameraController::Instance();
    const Ref<IActor> target(Stage::CurrentMode().Ward());
    co_await WaitUntilAllIsTaken(Look);
    co_await WaitUntilActorsAreStay();
    if (target) co_await UnscaledSeconds(Look);

    HideUI(*this);
    if (ModeLook::Current().hideHudOnEndOfBattle) BattleViewController::IncFlag(BattleViewController::DisableHudRoot);
    UISoundTable::PlaySound(UISoundType::Victory);
    if (camera) {
        BlurForVictory(*camera);
        if (!target) {
            camera->ChangeType(CameraType::Victory);
            co_await UnscaledSeconds(Flight);
        }
    }
    co_await Ceremony();
    UIBlockerManager::ReleaseFor(*this);
    GoOnAfterwards();
}

/// A white burst; behind it they jump to where they are celebrated. The place that they have won lies in the evening behind them.
Routine BattleView::Ceremony() {
    constexpr float Burst = 0.5f, Faces = 1.6f;
    constexpr Color Evening{0.086f, 0.106f, 0.227f, 0.62f}, Behind{0.47f, 0.435f, 0.533f, 1};
    if (GameObject* burst = UILoader::Instantiate("Effect/UX/CommonEffect/Effect_UX_CommonBurstWhiteLight_01"))
        burst->SetParent(&Object(), true);
    co_await UnscaledSeconds(Burst);
    CameraController* camera = CameraController::Instance();
    const ActorGroup* team = Team();
    if (!camera || !team) co_return;
    SendFoesOff();
    std::vector<IActor*> others;
    IActor* anchor = JumpToCeremonyPoint(*team, camera->Eye().Object(), others);
    camera->ChangeType(CameraType::Victory);
    if (auto* strategy = camera->GetCameraStrategy<VictoryCameraStrategy>(CameraType::Victory)) {
        strategy->SetOverrideTarget(anchor);
        strategy->Reset();
        strategy->MoveToEnd();
    }
    if (auto* blur = camera->Object().Get<TovikMotionBlur>()) blur->Cut();  // else everybody stands there twice
    if (ViewRoot::Instance() && ViewRoot::Instance()->IsRecodingMode()) {   // who records wants the place, and no end
        Cheer(*team);
        UIBlockerManager::ReleaseFor(*this);
        co_await Until([] { return !ViewRoot::Instance() || !ViewRoot::Instance()->IsRecodingMode(); });
    }
    FocusCamera::Instance().TurnOn(*this, Evening, true);
    for (IActor* hero : others) hero->RenderingSystem().SetTintColor(Behind);
    for (const auto& hero : team->Actors()) {
        if (!hero || hero->IsDead()) continue;
        hero->SetLayer(LayerFocus);
        hero->EffectSystem().Clear();
    }
    Cheer(*team);
    co_await UnscaledSeconds(Faces);
}

Routine BattleView::WinPlainly() {
    constexpr float Celebration = 3;
    UIBlockerManager::HoldFor(*this);
    co_await WaitUntilActorsAreStay();
    if (ModeLook::Current().hideHudOnEndOfBattle) BattleViewController::IncFlag(BattleViewController::DisableHudRoot);
    UISoundTable::PlaySound(UISoundType::Victory);
    if (const ActorGroup* team = Team()) Cheer(*team);
    co_await UnscaledSeconds(Celebration);
    UIBlockerManager::ReleaseFor(*this);
    GoOnAfterwards();
}

Routine BattleView::Lose() {
    constexpr float Silence = 3;
    if (ModeLook::Current().hideHudOnEndOfBattle) BattleViewController::IncFlag(BattleViewController::DisableHudRoot);
    IActor* target = Stage::CurrentMode().Ward();
    if (CameraController* camera = CameraController::Instance(); camera && target) camera->ForcedCameraTarget = &target->Object();
    co_await SlowMotion();
    co_await WaitUntilActorsAreStay();
    if (ModeLook::Current().useGrayOnDefeat) ColorCorrectionEffect::StartBlackAndWhite();
    const ActorGroup* winners = OtherWinners();
    UISoundTable::PlaySound(winners ? UISoundType::Victory : UISoundType::Defeat);
    if (winners) Cheer(*winners);
    co_await UnscaledSeconds(Silence);
    GoOnAfterwards();
}

void BattleView::GoOnAfterwards() {
    if (Stage::CurrentMode().HasNextRound()) DoNextRound();
    else
        Stage::CurrentMode().ShowRoundResult([self = Ref<BattleView>(this)] {
            if (self) self->TellEnd();
        });
}

/// Whoever closes the game while the story has its last word, or the winners cheer, has won all the same. Live games have told it
/// themselves.
void BattleView::TellBeforeItIsSeen() {
    using enum BattleContentsType;
    constexpr BattleContentsType OwnFights[] = {Adventure, Mission, FlagPvp, Awakening, ManorDefense, SurvivalPvp, GuildWar};
    const bool isOwnFight = std::ranges::find(OwnFights, Param()->contentsType) != std::end(OwnFights);
    if (isOwnFight && Session::Instance().IsOnlineMode && !Stage::CurrentMode().HasNextRound()) Tell();
}

void BattleView::WhenSeen(Func<void()> hear) {
    if (_tells) hear();
    else _answer = std::move(hear);
}

void BattleView::TellEnd() {
    _tells = true;
    if (!_isTold) return Tell();
    if (!_answer) return;  // it is still on its way
    std::exchange(_answer, nullptr)();
    AccountChanges::Note(game::Team(), AccountPart::Records);
}

void BattleView::Tell() {
    _isTold = true;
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
    if (std::exchange(_result, BattleResult::None) != BattleResult::GameClear && ModeLook::Current().useGrayOnDefeat)
        ColorCorrectionEffect::StopBlackAndWhite();
    BattleViewController::DecFlag(BattleViewController::AllButHud);
    if (ModeLook::Current().hideHudOnEndOfBattle) BattleViewController::DecFlag(BattleViewController::DisableHudRoot);
    BattleViewController::IncFlag(BattleViewController::All);
    _plays = false;
    FocusCamera::Instance().TurnOff(*this);
    ShowUI(*this);
    if (CameraController* camera = CameraController::Instance()) {
        camera->ForcedCameraTarget = nullptr;
        camera->ChangeType(CameraType::Game);
    }
    Stage::CurrentMode().PrepareNextRound();
    StartBattle();
    if (cover) cover->FadeIn(nullptr);
}

}  // namespace game
