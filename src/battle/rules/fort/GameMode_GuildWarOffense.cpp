/*
 * Takes the player's heroes through a fortress room by room until the battle is decided. Init
 * sorts the rooms by id and OnStart enters the first. EnterArea brings everybody in and sets
 * PreBattle, StartBattle begins the fight, and OnUpdate counts the time until OnClearArea either
 * waits in PostBattle for the next room or decides for victory. Heroes are exchanged only in the
 * intermission, through ChangeHero; _heroUseCounts, _notUsableHeros and _heroHps carry over from
 * room to room who may still fight and in what health.
 */
#include "battle/rules/fort/GameMode_GuildWarOffense.h"

#include <algorithm>
#include <limits>

#include "account/hero/ActorSchemaUtil.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/SummonMaster.h"
#include "battle/rules/ground/FreePlace.h"
#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/ground/PathFinder.h"
#include "battle/rules/stage/BattleStatManager.h"
#include "battle/rules/stage/GameCharacterMaker.h"
#include "battle/rules/stage/GameObjective.h"
#include "battle/rules/stage/Stage.h"
#include "data/BalanceManager.h"
#include "data/ItemTypeUtil.h"
#include "data/TeamRecords.h"
#include "engine/text/Format.h"
#include "text/Localizer.h"

namespace game {
namespace {

const ModeOf<GameMode_GuildWarOffense> mode(GameModeType::GuildWarOffense);

constexpr const char* Comes = "Effect/Common/Effect_Common_Playerteleport_01";
constexpr float Beside = 1.5f;  // a hero: there hired hands stand
// Tint that ChangeState gives to heroes who may not fight on.
constexpr Color Spent{0x78 / 255.0f, 0x6f / 255.0f, 0x88 / 255.0f, 1};

// The id is handed out by reference, so it must not be used once the actor is gone.
const String& IdOf(const IActor& actor) { return actor.Parameter().ActorId(); }
// A copy on purpose: ChangeHero removes and adds members while callers such as
// ChangeAllGroupActors are still walking through the list. Without a group it is empty.
std::vector<Ref<IActor>> Group() {
    const ActorGroup* group = Stage::PlayerGroup();
    return group ? group->Actors() : std::vector<Ref<IActor>>();
}
// Finds the dead as well; callers who need somebody standing have to ask IsDead themselves, as
// Leader does.
IActor* FindInGroup(std::string_view id) {
    for (const auto& hero : Group())
        if (hero && IdOf(*hero) == id) return hero.Get();
    return nullptr;
}
/// All heroes of the player's who are in the house, in whatever state.
std::vector<IActor*> Heroes() {
    std::vector<IActor*> heroes;
    for (const auto& actor : ActorManager::Instance().Actors())
        if (actor && actor->TeamFlag == TeamFlagType::Red && actor->ActorType == ActorType::Hero) heroes.push_back(actor.Get());
    return heroes;
}

}  // namespace

// ---- who attacks whom ----

const GuildWarBattle* GuildWarBattle::Current() {
    // Null without a stage or a battle. Init then builds no rooms.
    const Stage* stage = Stage::Instance();
    return stage && stage->Battle() ? stage->Battle()->As<GuildWarBattle>() : nullptr;
}

// Needs a battle whose fortress is set. Returns null if the rows don't know the fortress's season,
// as there would be no level to load. The battle is moved into the param last, after everything
// has been read from it.
Ptr<BattleViewParam> GuildWarBattle::ParamOf(Ptr<GuildWarBattle> battle) {
    const GuildWarSeasonData* season = GuildWarRows().FindSeason(battle->fortress->season);
    if (!season) return nullptr;
    const auto param = std::make_shared<BattleViewParam>();
    param->battleType = BattleType::PvP;
    param->contentsType = BattleContentsType::GuildWar;
    param->modeType = GameModeType::GuildWarOffense;
    param->squadIdx = SquadSchema::GuildWarBattleSquadIdx;
    param->teamBuffOps = GuildWarRows().extraBuffOps;
    param->levelSceneNames = {season->levelName};
    param->feature = std::move(battle);
    return param;
}

GameMode_GuildWarOffense::GameMode_GuildWarOffense() {
    traits.hasStageData = false;
    traits.battleKind = BattleType::PvP;
    const GuildWarBalanceData* rows = BalanceManager::GetGuildWarBalanceData();
    // Without the balance rows the weights stay at their defaults.
    if (!rows) return;
    traits.damageWeight = rows->damageWeight;
    traits.shieldWeight = rows->shieldWeight;
}

float GameMode_GuildWarOffense::TimeAttackDuration() const { return GuildWarRows().offenseTimeoutPerArea; }
// Share of the room's time that is used up: 60 of 240 seconds give 0.25. A duration of zero or
// less gives 0, so such a room never runs out of time.
float GameMode_GuildWarOffense::Progress() const {
    const float whole = TimeAttackDuration();
    return whole > 0 ? _playTime / whole : 0;
}
bool GameMode_GuildWarOffense::CanControlPlayer() const { return !IsInIntermission() && AutoBattleMode() != AutoBattleModeType::FullAuto; }
// The chosen leader may have fallen or left the group; then the base class picks somebody.
IActor* GameMode_GuildWarOffense::Leader() const {
    IActor* leader = FindInGroup(_leaderId);
    return leader && !leader->IsDead() ? leader : GameMode_BattleContentsManual::DefaultControlActor();
}
AutoBattleModeType GameMode_GuildWarOffense::GetAutoBattleModeOfActor(const IActor& actor) const {
    return actor.TeamFlag == TeamFlagType::Red ? AutoBattleMode() : AutoBattleModeType::FullAuto;
}
AutoBattleModeType GameMode_GuildWarOffense::GetAutoBattleModeOfActorGroup(const ActorGroup& group) const {
    return group.IsControllable() ? AutoBattleMode() : AutoBattleModeType::FullAuto;
}

void GameMode_GuildWarOffense::SetObjectives() {
    // Only defeat is an objective here. Victory is decided by OnClearArea, since it depends on the
    // rooms that are left.
    GameObjectiveManager::Instance().Add(GameObjectiveConditionType::AllPlayerDead, GameObjectiveType::Defeat);
}
// ChangeState calls this on each change, which is how the time bar comes with the fight and goes
// after it.
void GameMode_GuildWarOffense::ShowSubUI() {
    GameMode_BattleContentsManual::ShowSubUI();
    ShowPanel({.name = "UIBattleGuildWarOffense"});
    if (_state == State::Battle) ShowPanel({.name = "UIBattleTimeAttackProgress"});
    else HidePanel("UIBattleTimeAttackProgress");
}

// ---- the rooms ----

void GameMode_GuildWarOffense::Init() {
    GameMode_BattleContentsManual::Init();
    _battle = GuildWarBattle::Current();
    const StageLayout* layout = Stage::Instance()->Layout();
    // Leaves _areas empty, so OnStart enters nothing and OnUpdate gives the battle up.
    if (!_battle || !layout) return;
    std::vector<GuildFortressAreaEntryPoint*> points;
    layout->Object().GetAllInChildren(points);
    for (StageGrid* grid : StageGridManager::Grids()) {
        std::vector<Ref<GuildFortressAreaEntryPoint>> own;
        for (GuildFortressAreaEntryPoint* point : points)
            if (point->areaId == grid->areaId) own.emplace_back(point);
        // A grid without a point of entry doesn't become a room, as nobody could be placed in it.
        if (!own.empty()) _areas.push_back(std::make_unique<GuildFortressArea>(*grid, std::move(own), *_battle->fortress));
    }
    // The order of the list is the order of the rooms: OnStart takes the front, and OnUpdate goes
    // on with std::next.
    std::ranges::sort(_areas, {}, [](const auto& area) { return area->Id(); });
    for (const auto& unit : _battle->units) {
        const GuildFortressUnitData* data = unit ? GuildWarRows().FindUnit(unit->type) : nullptr;
        // Only units that exist and have known data get in, so SummonMercenary can read them
        // without asking again.
        if (data && data->category == int32_t(GuildFortressUnitCategoryType::Mercenary)) _mercenaries.push_back(unit);
    }
}

void GameMode_GuildWarOffense::OnStart() {
    const ActorGroup* group = Stage::PlayerGroup();
    if (group && !group->Actors().empty()) {
        const IActor* leader = group->InitialControlActor ? group->InitialControlActor.Get() : group->Actors().front().Get();
        if (leader) _leaderId = IdOf(*leader);
    }
    if (!_areas.empty()) EnterArea(*_areas.front());
}

/// Points of entry are the heroes': a hired hand stands beside the first of them who can still stand.
static Vec3 PlaceBesideHeroes(const IActor& hand) {
    constexpr float Turn = 45, Round = 180;
    for (const auto& hero : Group())
        if (hero && !hero->IsDead())
            return FreePlace::GetNotOverlappedPos(hand, hero->Position(), hero->Position(), MathHelper::Rotate(hero->Forward(), 90), Beside,
                                                  Turn, Round);
    // With no hero standing he stays where he is.
    return hand.Position();
}

// The order matters. _curArea comes first because Warp reads it, heroes are placed before the
// hired hands who stand beside them, and the fallen are noted before ChangeState, which tints
// whoever is no longer usable.
void GameMode_GuildWarOffense::EnterArea(GuildFortressArea& area) {
    constexpr float Breath = 1, Apart = 0.25f;
    _curArea = &area;
    area.BringDefenders();
    _arrivals.clear();
    for (const auto& actor : Group()) {
        if (!actor) continue;
        GuildFortressAreaEntryPoint& point = area.GetEntryPoint(nullptr);
        point.AddActor(*actor);
        Warp(*actor, point.Object().Position());
    }
    for (const auto& actor : ActorManager::Instance().Actors())  // hired hands come along
        if (actor && actor->TeamFlag == TeamFlagType::Red && actor->ActorType == ActorType::Npc && !actor->IsDead())
            Warp(*actor, PlaceBesideHeroes(*actor));
    // Warp has only queued them with time 0. Now they get their turns: the first appears after
    // 1.25 seconds, the second after 1.5, the third after 1.75.
    for (size_t i = 0; i < _arrivals.size(); ++i) _arrivals[i].time = Breath + Apart * float(i + 1);

    // Lower than any buff's time, so that UpdateTimeBuffs also catches a buff set for second 0.
    _timeBuffTimer = std::numeric_limits<float>::lowest();
    // Starts again from the team's own buffs; what the last room added over time is dropped here.
    _extraBuffOps = Stage::Instance()->Battle()->teamBuffOps;
    BuffEverybody();

    const bool isFirst = &area == _areas.front().get();
    for (const auto& hero : Group()) {
        if (!hero) continue;
        if (hero->IsDead()) {  // some bleed to death once the room is theirs
            _heroUseCounts[IdOf(*hero)] = Fallen;
            continue;
        }
        const float lost = hero->MaxHp() * GuildWarRows().decreaseHpRateAfterBattle;
        // The first room is entered in full health; each later one costs a share of the maximum,
        // but never the life. With 1000 at most and a rate of 0.25, a hero with 600 goes on with
        // 350, and one with 200 goes on with 1.
        hero->SetCurHp(isFirst ? hero->MaxHp() : std::max(1.0f, std::trunc(hero->CurHp() - lost)));
    }
    ChangeState(State::PreBattle);
}

/// Gone from where he was; for a moment nobody sees him.
void GameMode_GuildWarOffense::Warp(IActor& actor, Vec3 place) {
    // Has to come before PlayEffect, or it would stop the new effect too. In the first room nobody
    // leaves a place, so there is no effect.
    actor.EffectSystem().StopAllEffectForcefully();
    if (_curArea != _areas.front().get()) actor.EffectSystem().PlayEffect(Comes, true);
    actor.ConditionSystem().RemoveAll();  // nobody bleeds to death while he waits
    GuildFortressArea::LetRest(actor);
    actor.RenderingSystem().SetEnabled(false);
    // The dead are not moved, but they are queued all the same, so that UpdateArrivals can
    // exchange them.
    if (!actor.IsDead()) {
        actor.SetPosition(place);
        actor.LookAt(_curArea->Center(), true);
    }
    _arrivals.push_back({&actor, 0});
}

void GameMode_GuildWarOffense::UpdateArrivals(float seconds) {
    std::vector<Ref<IActor>> here;
    // Those whose time is up are taken out first and handled afterwards, so that exchanging a hero
    // never happens in the middle of erase_if.
    std::erase_if(_arrivals, [&](Arrival& arrival) {
        arrival.time -= seconds;
        if (arrival.time > 0) return false;
        here.push_back(arrival.actor);
        return true;
    });
    for (const auto& actor : here) {
        // If the hero has been exchanged, he is already being destroyed and must not be shown;
        // CreateHero has played the effect for his successor.
        if (!actor || CheckAndDoAutoChange(*actor) || actor->IsDead()) continue;
        actor->RenderingSystem().SetEnabled(true);
        actor->EffectSystem().PlayEffect(Comes, true);
    }
}

void GameMode_GuildWarOffense::ChangeState(State state) {
    // Entering the same state twice would announce it twice.
    if (_state == state) return;
    _state = state;
    if (state == State::PreBattle) {
        for (const IActor* hero : Heroes()) {
            if (IsUsableHero(IdOf(*hero))) continue;
            hero->EffectSystem().Clear();
            hero->RenderingSystem().SetTintColor(Spent);
        }
        // Nobody is led during the intermission; PrepareBattle hands control back.
        if (ActorGroup* group = Stage::PlayerGroup()) group->ChangeControlActor(nullptr);
    }
    StateChanged(state);
    ShowSubUI();
}

// ---- a room's battle ----

const char* GameMode_GuildWarOffense::WhyNotYet() const {
    const ActorGroup* group = Stage::PlayerGroup();
    if (!group || group->LiveActorCount() == 0) return "code.gamemode_guildwaroffense.5";
    const auto rests = [this](const IActor* hero) { return !IsUsableHero(IdOf(*hero)); };
    return std::ranges::any_of(Heroes(), rests) ? "code.gamemode_guildwaroffense.1" : nullptr;
}

// Checks and picks who is led, but doesn't begin the fight: that is left to StartBattle. In
// FullAuto nobody is put under control.
bool GameMode_GuildWarOffense::PrepareBattle() {
    if (!IsInIntermission() || IsEnded()) return false;
    if (const char* why = WhyNotYet()) {
        Said(Localizer::LT(why));
        return false;
    }
    ActorGroup* group = Stage::PlayerGroup();
    if (IActor* leader = FindInGroup(_leaderId)) group->InitialControlActor = leader;
    if (AutoBattleMode() != AutoBattleModeType::FullAuto) group->ChangeControlActor(Leader());
    return true;
}

void GameMode_GuildWarOffense::StartBattle() {
    if (!IsInIntermission() || IsEnded()) return;
    _playTime = 0;
    // Must run before ChangeState, as an automatic exchange needs the intermission, and before the
    // counting below, so that it is the successor whose use is counted.
    UpdateArrivals(std::numeric_limits<float>::max());  // whoever is still on his way
    // Whoever has fought before and is not in the group now is out for good. Until this moment he
    // could still be brought back.
    for (const auto& [id, count] : _heroUseCounts)
        if (!FindInGroup(id.View()) && !_notUsableHeros.Contains(id)) _notUsableHeros.push_back(id);
    for (const IActor* hero : Heroes()) ++_heroUseCounts[IdOf(*hero)];
    ChangeState(State::Battle);
    ActorGroup& group = *Stage::PlayerGroup();
    group.ChangeControlActor(group.ControlActor());  // from now on he can be led
    _curArea->Activate();
    // A room without defenders is cleared at once, with a time of 0.
    if (_curArea->IsEmpty()) OnClearArea();
}

void GameMode_GuildWarOffense::OnUpdate(float seconds) {
    GameMode_BattleContentsManual::OnUpdate(seconds);
    if (IsEnded() || seconds <= 0) return;
    if (!_curArea) {  // there is nothing to go through
        if (!IsPlayed()) return;
        Said(Localizer::LT("code.uipopupopener.1"));
        return Stage::Instance()->GiveUp();
    }
    // Goes on even while IsPlayed is false, so heroes can still appear then.
    if (!_arrivals.empty()) UpdateArrivals(seconds);
    if (!IsPlayed()) return;
    if (_state == State::PostBattle && (_untilWarp -= seconds) <= 0) {
        const auto cur = std::ranges::find(_areas, _curArea, [](const auto& area) { return area.get(); });
        // There is a next room: OnClearArea sets PostBattle only after finding one with a higher
        // id, and the list is sorted.
        return EnterArea(**std::next(cur));
    }
    if (_state != State::Battle) return;
    _playTime += seconds;
    _mercenarySummonCoolTime = std::max(0.0f, _mercenarySummonCoolTime - seconds);
    UpdateTimeBuffs();
    // Emptiness is asked first, so a room cleared in the very frame in which the time runs out is
    // won.
    if (_curArea->IsEmpty()) OnClearArea();
    else if (Progress() >= 1) Stage::Instance()->Decide(BattleResult::GameOver);
}

/// Who fights for long strikes harder, on both sides.
void GameMode_GuildWarOffense::UpdateTimeBuffs() {
    // Each buff comes once, in the step that passes its time. One set for second 10 comes when the
    // timer goes from 9.9 to 10.1; in the next step 10 is no longer above the old value.
    const float before = std::exchange(_timeBuffTimer, _playTime);
    bool isBuffed = false;
    for (const auto& buff : GuildWarRows().timeBuffDatas) {
        if (buff->areaId != _curArea->Id() || buff->time <= before || buff->time > _playTime) continue;
        // Buffs add up within a room, and BuffEverybody hands over the whole list each time.
        _extraBuffOps.insert(_extraBuffOps.end(), buff->extraBuffOps.begin(), buff->extraBuffOps.end());
        EverybodyBuffed(buff->time, buff->extraBuffOps);
        isBuffed = true;
    }
    if (isBuffed) BuffEverybody();
}
void GameMode_GuildWarOffense::BuffEverybody() {
    for (const auto& actor : ActorManager::Instance().Actors())
        if (actor && !actor->IsDead()) actor->ChangeParameter().SetExtraBuffOps(_extraBuffOps);
}

void GameMode_GuildWarOffense::OnClearArea() {
    _clearTimes.push_back(_playTime);
    for (const IActor* hero : Heroes())
        if (hero->IsDead()) _heroUseCounts[IdOf(*hero)] = Fallen;
    // A copy, because destroying actors may change the manager's list during the loop.
    const List<Ref<IActor>> everybody = ActorManager::Instance().Actors();
    for (const auto& actor : everybody)
        if (actor && SummonSlave::MasterOf(*actor)) actor->DestroyActor(actor->RenderingSystem().Dissolve("die"));
    const auto isNext = [this](const auto& area) { return area->Id() > _curArea->Id(); };
    // Looks at all later rooms, not just the next. An empty one in between is still entered, and
    // StartBattle clears it.
    if (std::ranges::any_of(_areas, [&](const auto& area) { return isNext(area) && area->EnemyNum() > 0; })) {
        _untilWarp = GuildWarRows().offenseIntermissionDuration;
        return ChangeState(State::PostBattle);
    }
    // Later rooms without enemies were never entered and count with 0 seconds: three clear times
    // in a fortress of five rooms get two zeros.
    _clearTimes.resize(_areas.size());
    Stage::Instance()->Decide(BattleResult::GameClear);
}

// True if the question was passed on to whoever listens to ExitWanted. With no listener, or
// outside the intermission, it is false and nothing is asked.
bool GameMode_GuildWarOffense::AskBeforeExit() {
    if (!IsInIntermission() || IsEnded() || ExitWanted.IsEmpty()) return false;
    ExitWanted();
    return true;
}
/// What has been taken counts.
void GameMode_GuildWarOffense::GiveUp() {
    if (!IsInIntermission() || IsEnded()) return;
    // Only the state changes: unlike in StartBattle, no hero's use is counted and the room isn't
    // activated.
    ChangeState(State::Battle);
    Stage::Instance()->Decide(BattleResult::GameClear);
}

int32_t GameMode_GuildWarOffense::EnemyNumInCurArea() const { return _curArea && _state != State::PostBattle ? _curArea->EnemyNum() : 0; }
int32_t GameMode_GuildWarOffense::KillNumInCurArea() const {
    return _curArea && _state != State::PostBattle ? _curArea->KillEnemyNum() : 0;
}

// ---- who goes on ----

bool GameMode_GuildWarOffense::SetLeader(std::string_view actorId) {
    // Only notes the choice. PrepareBattle makes him the one who is led.
    if (!FindInGroup(actorId)) return false;
    _leaderId = actorId;
    HeroesChanged();
    return true;
}
int32_t GameMode_GuildWarOffense::GetHeroUseCount(std::string_view actorId) const { return _heroUseCounts.ValueOf(actorId); }
// No entry means that he hasn't fought yet. Otherwise the count must be above 0 and below the
// limit: with a limit of 3, he may go on after one or two fights, but not after the third.
bool GameMode_GuildWarOffense::IsUsableHero(std::string_view actorId) const {
    const int32_t* count = _heroUseCounts.Find(actorId);
    return !_notUsableHeros.Contains(actorId) && (!count || (*count > 0 && *count < GuildWarRows().maxHeroUseCount));
}
bool GameMode_GuildWarOffense::ShouldChange(const IActor& actor) const { return IsInIntermission() && !IsUsableHero(IdOf(actor)); }
bool GameMode_GuildWarOffense::IsInGroup(std::string_view actorId) const { return FindInGroup(actorId) != nullptr; }

IActor* GameMode_GuildWarOffense::CreateHero(const Ptr<ActorSchema>& hero, const IActor* inPlaceOf) {
    GuildFortressAreaEntryPoint& point = _curArea->GetEntryPoint(inPlaceOf);
    GameCharacterCreateParam param;
    param.schema = hero;
    param.teamFlag = TeamFlagType::Red;
    param.equipPresetIdx = int32_t(EquipPresetIdx::Pvp);
    param.pos = point.Object().Position();
    param.lookPos = _curArea->Center();
    // The fallen must stay, since OnClearArea and EnterArea find them by IsDead.
    param.dontDestroyAfterDie = true;
    param.extraBuffOps = Stage::Instance()->Battle()->teamBuffOps;
    param.curHp = _heroHps.ValueOf(hero->_id);
    IActor* actor = GameCharacterMaker::Create(param);
    if (!actor) return nullptr;
    point.AddActor(*actor);
    GuildFortressArea::LetRest(*actor);
    actor->EffectSystem().PlayEffect(Comes, true);
    return actor;
}

// Without next, the current hero is only sent away; without a current one, next joins as an
// addition. Refuses outside the intermission and if next is already in the group.
bool GameMode_GuildWarOffense::ChangeHero(const String& curActorId, const Ptr<ActorSchema>& next) {
    ActorGroup* group = Stage::PlayerGroup();
    if (!group || !IsInIntermission() || (next && FindInGroup(next->_id))) return false;
    IActor* cur = FindInGroup(curActorId);
    const int32_t count = GetHeroUseCount(curActorId);
    // Kept only for one who has fought, so that he can't come back healed when he is taken in
    // again before the next fight.
    if (cur && count > 0) _heroHps[curActorId] = cur->CurHp();
    // Made before the old one is removed, so that the group stays as it was if this fails.
    IActor* hero = next ? CreateHero(next, cur) : nullptr;
    if (next && !hero) return false;
    const auto& members = group->Actors();
    // Taken before Remove shifts the others. If the second of four goes, place is 1: the new one
    // is added at the end and then moved there. Without a current hero it is the end of the list.
    const auto place = size_t(std::ranges::find(members, cur, [](const auto& member) { return member.Get(); }) - members.begin());
    if (cur) group->Remove(*cur);
    if (hero) {
        group->Add(*hero, false);
        group->MoveTo(*hero, place);
    }
    if (_leaderId == curActorId || !FindInGroup(_leaderId) || (cur && !hero))  // whoever sends one away has the first lead
        _leaderId = hero ? next->_id : members.empty() ? String(Empty) : IdOf(*members.front());
    if (cur) {
        // Has to come before DestroyActor, as curActorId may be a reference into that very actor.
        if (count == 0) BattleStatManager::Instance().RemoveBattleStat(curActorId);  // he never fought; the fallen have
        cur->DestroyActor(0);
    }
    group->ChangeControlActor(nullptr);
    HeroesChanged();
    return true;
}

bool GameMode_GuildWarOffense::CheckAndDoAutoChange(IActor& actor) {
    constexpr float Hurt = 0.4f;
    const TeamSaveData* settings = Session::Instance().TeamSaveData();
    // Missing settings count as consent. A usable hero is exchanged only at 0.4 of his health or
    // less: at 0.35 he goes, at 0.41 he stays.
    if (!IsInIntermission() || AutoBattleMode() != AutoBattleModeType::FullAuto || (settings && !settings->GuildWarOffenseAutoChange()) ||
        !FindInGroup(IdOf(actor)) || (IsUsableHero(IdOf(actor)) && actor.CurHpRatio() > Hurt))
        return false;
    const auto power = [this](const Ptr<ActorSchema>& hero) {  // of many, and asked for again in each room
        constexpr int32_t AllGear = 15;
        // A stored 0 means not yet calculated.
        int32_t& known = _heroPowers[hero->_id];
        if (known == 0) known = ActorSchemaUtil::CalcBattlePower(*hero, int32_t(EquipPresetIdx::Pvp), AllGear);
        return known;
    };
    Ptr<ActorSchema> best;
    // Only heroes who have never fought come in, the strongest first; between equals the earlier
    // in the team's list wins.
    for (const auto& hero : Team().actors)
        if (hero && IsUsableHero(hero->_id) && GetHeroUseCount(hero->_id) < 1 && !FindInGroup(hero->_id) &&
            (!best || power(hero) > power(best)))
            best = hero;
    return best && ChangeHero(IdOf(actor), best);
}
void GameMode_GuildWarOffense::ChangeAllGroupActors() {
    for (const auto& hero : Group())
        if (hero) CheckAndDoAutoChange(*hero);
}

// ---- hired hands ----

static IActor* WeakestHero() {
    IActor* weakest = nullptr;
    for (IActor* hero : Heroes())
        if (!hero->IsDead() && (!weakest || hero->CurHpRatio() < weakest->CurHpRatio())) weakest = hero;
    return weakest;
}
/// Before a room nobody comes nearer: the wait goes on with the fight.
const char* GameMode_GuildWarOffense::WhyNobodyComes() const {
    if (_mercenarySummonCoolTime > 0) return IsInIntermission() ? "ui.war.nexthand" : "code.gamemode_guildwaroffense.3";
    return WeakestHero() ? nullptr : "code.gamemode_guildwaroffense.4";
}

bool GameMode_GuildWarOffense::SummonMercenary(std::string_view unitId) {
    const auto found = std::ranges::find(_mercenaries, unitId, [](const auto& unit) { return unit->id.View(); });
    if (const char* refusal = found == _mercenaries.end() ? "code.gamemode_guildwaroffense.2" : WhyNobodyComes()) {
        Said(Localizer::LT(refusal));
        return false;
    }
    // Not null here, as WhyNobodyComes has refused when no hero stands.
    const IActor* weakest = WeakestHero();
    GameCharacterCreateParam param;
    param.type = ActorType::Npc;
    param.schema = GuildFortressUnitContext::Create((*found)->type)->actorSchema;
    param.teamFlag = TeamFlagType::Red;
    param.pos = PathFinder::GetRandomPosition(weakest->Position(), Beside);
    param.lookPos = _curArea->Center();
    IActor* hand = GameCharacterMaker::Create(param);
    if (!hand) return false;
    if (_state != State::Battle) GuildFortressArea::LetRest(*hand);
    hand->EffectSystem().PlayEffect(Comes, false);
    _mercenarySummonCoolTime = GuildWarRows().mercenarySummonCooltime;
    // Each hired hand comes once. He is struck off, and the wait begins, only after he has really
    // been made.
    _mercenaries.erase(found);
    return true;
}

}  // namespace game
