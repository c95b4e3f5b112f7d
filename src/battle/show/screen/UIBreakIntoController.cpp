/*
 * Brings heroes from outside the squad into a running battle, within the stage's limits on how
 * many are there at once, how many calls there are and how soon the next may follow. Preload ranks
 * the candidates into a list shared within the world; a click offers that list to the player while
 * time stands still, and the frame update picks from it by itself. Both ways end in BreakIn, which
 * creates the hero and enters him in contexts. His death or the end of his time clears the actor
 * in his entry, which frees his place.
 */
#include "battle/show/screen/UIBreakIntoController.h"

#include <algorithm>

#include "account/hero/ActorDescTool.h"
#include "account/hero/ActorPower.h"
#include "account/progress/UnlockDescTool.h"
#include "account/team/GameOptionManager.h"
#include "account/team/Session.h"
#include "battle/rules/actor/ActorFinder.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/BattleTime.h"
#include "battle/rules/actor/ModelLoader.h"
#include "battle/rules/ground/FreePlace.h"
#include "battle/rules/skill/AreaOfEffect.h"
#include "battle/rules/stage/BattleViewParam.h"
#include "battle/rules/stage/GameCharacterMaker.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/camera/CameraController.h"
#include "battle/show/effect/BattleEffectPool.h"
#include "battle/show/screen/PlayerController.h"
#include "battle/show/speech/SpeechBalloon.h"
#include "core/TimeController.h"
#include "data/HeroRecords.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "engine/base/Sort.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "text/Localizer.h"
#include "ui/UIAlert.h"

namespace game {

MEMBERS(UIBreakIntoController, rootCooltime, rootCantUse, rootLocked, sprCooltime, labelCooltime)
METHODS(UIBreakIntoController, OnClick)

namespace {

constexpr int32_t CallForHelpUnlockId = 40000;
constexpr float AutoBreakInto_EnemyRecognitionDistance = 6, AutoBreakInto_Delay = 5;
constexpr int32_t AutoBreakInto_RandomSampleNum = 3;
constexpr size_t AutoBreakInto_PreloadNum = 5;

// Empty slots are passed over. Without a stage, a battle or a squad the answer is no, so everybody
// then counts as not assigned.
bool IsAssignedActor(const ActorSchema& hero) {
    const BattleViewParam* battle = Stage::Instance() ? Stage::Instance()->Battle() : nullptr;
    const Ptr<SquadSchema> squad = battle ? Team().GetSquad(battle->squadIdx) : nullptr;
    return squad && std::ranges::any_of(squad->slots, [&](const auto& slot) { return slot && slot->actorId == hero._id; });
}

List<Ptr<ActorSchema>> WhoMayCome() {
    const BattleViewParam* battle = Stage::Instance() ? Stage::Instance()->Battle() : nullptr;
    const StageData* stage = battle ? battle->stageData.get() : nullptr;
    const bool isForSome = stage && stage->squadConstraint && stage->squadConstraint->useConstraint;
    // The hook is asked only when the stage restricts its squads and a hook is set; otherwise all
    // heroes of the team are candidates. isForSome can be true only with a battle and a stage,
    // which is why both can be dereferenced here.
    return isForSome && UIBreakIntoController::whoMayCome ? UIBreakIntoController::whoMayCome(*stage, battle->squadIdx) : Team().actors;
}

void Say(IActor& speaker, const String& words, float seconds) {
    SpeechBalloonParam param;
    param.bgType = SpeechBalloonBgType::Battle;
    param.speaker = &speaker;
    param.msg = words;
    param.stayDuration = seconds;
    SpeechBalloonManager::Instance().Show(param);
}

IActor* NearestEnemy(IActor& to, float range) {
    return ActorFinder::FindNearestActorInRange({.actor = to, .flag = ActorFinder::RecognizableOnly}, to.Position(), range);
}

}  // namespace

/// How strong everybody is takes a while to work out for a large company: once a battle.
void UIBreakIntoController::Preload(const StageBreakIntoData* rules) {
    // Cleared before the rules are looked at, so a battle without them doesn't keep the list of
    // the one before.
    strongest->clear();
    if (!rules) return;
    std::vector<std::pair<int32_t, Ptr<ActorSchema>>> powers;
    for (const auto& hero : WhoMayCome())
        if (!IsAssignedActor(*hero))
            powers.emplace_back(ActorPower::current ? ActorPower::current->CalcActorBattlePower(*hero, {}) : 0, hero);
    Sort(powers, [](const auto& a, const auto& b) { return a.first > b.first; });
    for (auto& [power, hero] : powers) strongest->push_back(std::move(hero));
    // CallByItself draws from the first three who are free, so five figures still cover its choice
    // when two of the strongest are used up.
    for (size_t i = 0; i < std::min(AutoBreakInto_PreloadNum, strongest->size()); ++i)
        ModelLoader::Instance().PreloadForBattle((*strongest)[i]->race, (*strongest)[i]->costume, 1);
}

void UIBreakIntoController::OnStart() {
    const StageData* stage = Stage::Instance() ? Stage::Instance()->GetStageData() : nullptr;
    data = stage ? stage->breakIntoData.get() : nullptr;
    if (!data) Object().SetActive(false);
    constexpr float AboveSeries = 72;  // whose sign lies here
    if (Stage::Instance() && Stage::Instance()->Battle() && Stage::Instance()->Battle()->doContinuousBattle)
        Object().SetLocalPosition(Object().LocalPosition() + Vec3{0, AboveSeries, 0});
    if (rootLocked) rootLocked->SetActive(!UnlockDescTool::IsUnlocked(CallForHelpUnlockId));
}

// ---- how many, and how often ----

bool UIBreakIntoController::MaxActorNumOk() const {
    // Reads data unchecked, as MaxCountOk does: callers must have tested it first. A negative
    // maxActorNum counts as 0. With a limit of 2, canAddActorByDead and one fallen hero in the
    // player's group, three may be there at once.
    size_t most = size_t(std::max(data->maxActorNum, 0));
    if (const ActorGroup* team = data->canAddActorByDead ? Stage::PlayerGroup() : nullptr)
        most += size_t(std::ranges::count_if(team->Actors(), [](const auto& hero) { return hero && hero->IsDead(); }));
    return size_t(std::ranges::count_if(contexts, [](const Context& context) { return bool(context.actor); })) < most;
}
// A maxCount below 1 means no limit. With 3, calls pass while cnt is 0, 1 or 2, and the fourth is
// refused.
bool UIBreakIntoController::MaxCountOk() const { return data->maxCount < 1 || cnt < data->maxCount; }
// Whoever was never called is free. One who is there or has fallen is not, and the dead mark isn't
// taken back in this battle; one who left alive may return only with canReuseActor.
bool UIBreakIntoController::CantUseActor(const ActorSchema& hero) const {
    const auto known = std::ranges::find(contexts, hero._id, &Context::actorId);
    return known != contexts.end() && (known->actor || known->dead || !data->canReuseActor);
}

// ---- by a touch ----

void UIBreakIntoController::OnClick() {
    const CameraController* camera = CameraController::Instance();
    if (!data || cooltime > 0 || !MaxActorNumOk() || Stage::Instance()->Result() != BattleResult::None ||
        (camera && camera->IsPlayingCameraAnimation()))
        return;
    if (!UnlockDescTool::IsUnlocked(CallForHelpUnlockId))  // a padlock alone doesn't say what it locks
        return UIAlert::Show(Format("{0}\n{1}", UnlockDescTool::BuildUnlockContentDesc(CallForHelpUnlockId),
                                    UnlockDescTool::BuildLockNotice(CallForHelpUnlockId)));
    if (!chooseHero) return UIAlert::Refuse("code.uipopupopener.1");
    Choice choice;
    choice.actors.assign(strongest->begin(), strongest->end());
    // The choice can outlast this controller, so its callbacks hold a Ref and test it: once the
    // controller is gone, nobody can be chosen and everybody counts as unusable.
    choice.choose = [self = Ref<UIBreakIntoController>(this)](const Ptr<ActorSchema>& hero) { return self && self->BreakIn(hero); };
    choice.isAssigned = [](const Ptr<ActorSchema>& hero) { return hero && IsAssignedActor(*hero); };
    choice.cantUse = [self = Ref<UIBreakIntoController>(this)](const Ptr<ActorSchema>& hero) {
        return !self || !hero || self->CantUseActor(*hero);
    };
    // Used-up calls don't keep the choice from opening; it opens with the reason why nobody can be
    // sent.
    if (!MaxCountOk()) choice.blockReason = Localizer::LT("code.uibreakintocontroller.1");
    choice.description = data->maxCount < 1
                             ? Localizer::LT("code.uibreakintocontroller.3")
                             : Format(Localizer::LT("code.uibreakintocontroller.2").View(), data->maxCount - cnt, data->maxCount);
    choice.closed = [self = Ref<UIBreakIntoController>(this)](UIPopupResult) {
        if (self) TimeController::Instance().SetTimeScaleFor(*self, TimeLayerType::BreakInto, 1);
    };
    // The battle rests once there is something to choose; it goes on with this controller's end, too.
    if (!chooseHero(choice)) return;
    // Time stops only after the choice has opened, because it is the closed callback that sets the
    // scale back to 1. Stopping it earlier would leave the battle standing when the choice can't
    // open.
    TimeController::Instance().SetTimeScaleFor(*this, TimeLayerType::BreakInto, 0);
}

bool UIBreakIntoController::BreakIn(const Ptr<ActorSchema>& hero) {
    const ActorGroup* team = Stage::PlayerGroup();
    IActor* leader = !team ? nullptr : team->ControlActor() ? team->ControlActor() : team->Anchor();
    // The choice also opens when maxCount is used up, so this test is what keeps the limits. A
    // refusal here, or a failed creation below, costs neither cooldown nor a call.
    if (!hero || !data || !leader || !CanBreakInto()) return false;
    const float angle = BattleRandom::Range(0.0f, 360.0f);
    const Vec3 place = leader->Position();
    GameCharacterCreateParam param;
    param.schema = hero;
    param.pos = param.lookPos = place;
    param.hpBarType = HpBarType::Small;
    param.teamFlag = TeamFlagType::Red;
    param.tag = BreakIntoActor;
    Character* actor = GameCharacterMaker::Create(param);
    if (!actor) return false;
    constexpr float Turn = 30, Round = 360;
    actor->SetPosition(
        FreePlace::GetNotOverlappedPos(*actor, place, place, {exact::Cos(angle), 0, exact::Sin(angle)}, data->spawnDist, Turn, Round));
    actor->LookAt(place, true);
    actor->AIUseUltimateSkill = true;
    actor->Group().AddGroupAI(ActorGroup::AIType::FollowControlActor);
    // He faces the leader first and keeps doing so if no recognizable enemy is found; the range of
    // 1e9 stands for the whole field.
    if (const IActor* enemy = NearestEnemy(*actor, 1e9f)) actor->LookAt(enemy->Position(), true);
    BattleEffectUtil::ShowSpawnEffect(actor, BattleEffectUtil::SpawnEffectType::BreakIntoIn);
    Say(*actor, ActorDescTool::GetSpeechBalloonBreakIntoMsg(hero->race), 2.5f);
    actor->Events().Died.Add(this, [this](IActor& fallen, IActor*) {
        // The entry is looked up anew at each death, since a later insert can move the entries in
        // memory. For a hero whom SendAway has let go none matches, so he isn't marked dead.
        for (Context& context : contexts)
            if (context.actor == &fallen) {
                context.dead = true;
                context.actor = nullptr;
                fallen.ChangeParameter().LeaveFriends();
                BattleEffectUtil::ShowSpawnEffect(&fallen, BattleEffectUtil::SpawnEffectType::BreakIntoOut);
            }
        // A delay that is already running isn't started again: a second death two seconds after
        // the first leaves three seconds to wait, not five.
        if (autoBreakIntoDelay <= 0) autoBreakIntoDelay = AutoBreakInto_Delay;
    });
    cooltime = data->cooltime;
    ++cnt;
    // One entry for each hero, found by his id: whoever comes back takes up his old one with a
    // fresh remainTime, so contexts doesn't grow with repeated calls.
    auto context = std::ranges::find(contexts, hero->_id, &Context::actorId);
    if (context == contexts.end()) context = contexts.insert(context, {hero->_id, {}, false, 0});
    context->actor = actor;
    context->remainTime = data->actorKeepTime;
    return true;
}

// ---- the frame ----

void UIBreakIntoController::OnUpdate() {
    if (!data) return;
    const float seconds = GetWorld().Clock().delta;
    cooltime = std::max(0.0f, cooltime - seconds);
    ShowCooltime();
    // With an actorKeepTime of 0 or less nobody is sent away, and a hero stays until he falls.
    // SendAway changes the entry but doesn't remove it, so the loop can go on.
    if (data->actorKeepTime > 0)
        for (Context& context : contexts)
            if (context.actor && (context.remainTime -= seconds) <= 0) SendAway(context);
    // This delay runs apart from the cooldown, and a call by itself needs both to be over. It
    // starts at 0, so the first call doesn't wait for it.
    if (autoBreakIntoDelay > 0) autoBreakIntoDelay -= seconds;
    else CallByItself();
}

void UIBreakIntoController::ShowCooltime() {
    if (rootCantUse) rootCantUse->SetActive(!MaxActorNumOk() || !MaxCountOk());
    if (rootCooltime) rootCooltime->SetActive(cooltime > 0);
    if (cooltime <= 0) return;
    // With 3 of 12 seconds left a quarter is filled. The lower bound of 0.01 keeps a stage without
    // a cooldown from dividing by zero.
    if (sprCooltime) sprCooltime->SetFillAmount(cooltime / std::max(data->cooltime, 0.01f));
    // Whole seconds from 1 upwards, tenths below: 12.7 becomes 120 and reads 12, 0.46 becomes 4
    // and reads 0.4. The text is written only when this number changes; shownSeconds holds the
    // same tenths.
    const int tenths = cooltime >= 1 ? int(cooltime) * 10 : int(cooltime * 10);
    if (labelCooltime && tenths != shownSeconds)
        labelCooltime->SetText(tenths >= 10 ? Format("{0}", tenths / 10) : Format("{0:F1}", float(tenths) / 10));
    shownSeconds = tenths;
}

/// His time is up: he bows and goes.
void UIBreakIntoController::SendAway(Context& context) {
    // The reference has to be taken before the entry is cleared. Once it is cleared, the hero no
    // longer counts towards the limit and OnUpdate doesn't send him away a second time.
    IActor& hero = *context.actor;
    context.actor = nullptr;
    Say(hero, ActorDescTool::GetSpeechBalloonBreakIntoEndMsg(hero.Parameter().RaceType()), 1);
    // His figure is still there while it dissolves, so he is first taken out of the fight: no
    // longer a target, his AI and effects off, his areas of effect gone.
    hero.CantBeTarget = true;
    hero.AISystem().SetEnabled(false);
    hero.EffectSystem().SetEnabled(false);
    AreaOfEffect::DestroyAllAround(hero);
    BattleEffectUtil::ShowSpawnEffect(&hero, BattleEffectUtil::SpawnEffectType::BreakIntoOut);
    hero.ChangeParameter().LeaveFriends();
    hero.DestroyActor(hero.RenderingSystem().Dissolve("die"));
    if (autoBreakIntoDelay <= 0) autoBreakIntoDelay = AutoBreakInto_Delay;
}

void UIBreakIntoController::CallByItself() {
    const GameMode& mode = Stage::CurrentMode();
    // Full auto calls heroes even when the player's own option is off; otherwise that option
    // decides.
    const bool mayCall = mode.AutoBattleMode() == AutoBattleModeType::FullAuto || GameOptionManager::Instance().AutoBreakInto();
    const ActorGroup* team = Stage::PlayerGroup();
    if (!mayCall || !mode.IsPlayed() || mode.IsEnded() || PlayerController::Instance().ControlState() == ControlState::Paused || !team ||
        !team->Anchor() || !CanBreakInto() || !UnlockDescTool::IsUnlocked(CallForHelpUnlockId) ||
        !NearestEnemy(*team->Anchor(), AutoBreakInto_EnemyRecognitionDistance))
        return;
    std::vector<Ptr<ActorSchema>> free;
    // The list runs from strong to weak, so these are the three strongest who are free, and one of
    // them is drawn at random. If the first two are used up, the draw is among the third, fourth
    // and fifth.
    for (const auto& hero : *strongest)
        if (int32_t(free.size()) < AutoBreakInto_RandomSampleNum && !CantUseActor(*hero)) free.push_back(hero);
    if (!free.empty()) BreakIn(free[size_t(BattleRandom::Range(0, int32_t(free.size())))]);
}

}  // namespace game
