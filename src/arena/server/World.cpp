/*
 * Runs one battle: it owns the actors, places, potions and waits, and tells the networks looking
 * on what changes. LoadRule builds the places from the rule and wires them together, Start sets
 * them going, Update moves time, and Deactivate ends the battle. Whatever was put off with After
 * comes due in Update, in order of time. Actors stand in one list sorted by id, and those taken
 * out by RemoveActor are kept until the next Update, so callers may still hold them.
 */
#include "arena/server/World.h"

#include <algorithm>
#include <cmath>

#include "account/modes/ArenaRule.h"
#include "arena/server/Actor.h"
#include "arena/server/LevelPoints.h"
#include "arena/server/Messages.h"
#include "arena/server/SpawnPoint.h"
#include "arena/server/WorldRequests.h"
#include "data/BalanceManager.h"
#include "data/SkillRecords.h"

namespace game::Arena::Virtual {
namespace {

constexpr float StartRecoveryInterval = 0.5f;
constexpr int64_t CorpseTime = 10000;  // ms
constexpr size_t MaxAsked = 1000;      // of different things that clients may ask for
constexpr size_t MaxGlobalBuffs = 200;

}  // namespace

void ScoreBoard::IncScore(int32_t flag, int32_t score) {
    if (HasScore(flag)) _scores[flag] = std::min(_scores[flag] + float(score), float(_maxScore));
}

// _rule starts as an empty rule and not as null, so it can be read before LoadRule. objectIdBase
// is drawn from luck, so luck must be declared ahead of it in the class: members are initialised
// in the order of their declaration.
World::World(GameHost& host, int32_t seed)
    : host(host),
      luck(seed),
      _rule(std::make_shared<ArenaRule>()),
      messages(std::make_unique<Messages>()),
      objectIdBase(luck.genrand_int32()),
      _scoreBoard(0) {}
World::~World() = default;

// Null leaves the world without a battle and with the rule it had. The lists are added to and not
// cleared, so this is for one call per world.
void World::LoadRule(const Ptr<const ArenaRule>& rule, int32_t huntScore) {
    if (!rule) return;
    hasBattle = true;
    _rule = rule;
    _huntScore = huntScore;
    _scoreBoard = ScoreBoard(rule->winScore);
    for (const auto& point : rule->spawnPoints) _spawnPoints.push_back(std::make_unique<SpawnPoint>(*this, point));
    for (const auto& trigger : rule->triggers)
        if (trigger) _triggers.push_back(std::make_unique<StageTrigger>(*this, trigger));
    for (const auto& point : rule->startPoints)
        if (point) _startPoints.push_back(std::make_unique<StartPoint>(point));
    for (const auto& point : rule->capturePoints) _capturePoints.push_back(std::make_unique<CapturePoint>(point));
    for (const auto& point : rule->strongPoints) _strongPoints.push_back(std::make_unique<StrongPoint>(*this, point));
    // The spawn points must stand by now, since strongholds look them up by guid. Strongholds go
    // first, because a spawn point's Init may send a wave at once, and by then the type, the
    // immortality and the hook of its guardians must be set.
    for (const auto& point : _strongPoints) point->Init();
    for (const auto& point : _spawnPoints) point->Init();
}

void World::Start() {
    for (const auto& point : _spawnPoints) point->Start();
    for (const auto& point : _strongPoints) point->Start();
}

void World::Deactivate() {
    _activated = false;
    // The leavers are gathered before any is despawned, so that the loop does not walk _actors
    // while Despawn may change it.
    std::vector<Actor*> leaving;
    for (const auto& actor : _actors)
        if (actor->IsNpc() || actor->IsAi()) leaving.push_back(actor.get());
    for (Actor* actor : leaving) actor->Despawn();
    for (const auto& point : _spawnPoints) point->Deactivate(false);
}

void World::Update(float seconds) {
    // Lets go of those whom RemoveActor took out since the last step; bare pointers to them must
    // not be kept longer than that.
    gone.clear();
    std::erase_if(_actors, [this](const auto& actor) {  // heroes come back, and a boss's death is asked about
        return actor->IsDead() && !actor->IsHero() && actor->Type() != NetActorType::Boss && Now() - actor->_lastDeadTime > CorpseTime;
    });
    time += seconds;
    // Waits run even after Deactivate, as the check comes below; whoever must not act then has to
    // ask IsActive, as SpawnPoint::After does.
    RunWaits();
    if (!_activated) return;
    for (const auto& point : _spawnPoints) point->Recovery(seconds);
    RecoverAtStartPoints(seconds);
}

// ---- who looks on ----

void World::Join(IVirtualNetwork& network) {
    if (std::find(_networks.begin(), _networks.end(), &network) == _networks.end()) _networks.push_back(&network);
}
void World::Leave(IVirtualNetwork& network) { std::erase(_networks, &network); }

void World::Broadcast(ArenaPacketId notice, const google::protobuf::MessageLite& message) {
    if (_networks.empty()) return;
    message.SerializeToString(&encoded);
    for (IVirtualNetwork* network : _networks) network->Send(notice, encoded);
}

// ---- time and luck ----

int32_t World::After(float seconds, Func<void()> then) {
    // A negative delay counts as 0, and even then the call waits for RunWaits and is not made
    // here. The id returned is for Cancel.
    waits.push_back({++lastWait, time + std::max(0.0f, seconds), std::move(then)});
    return lastWait;
}
void World::Cancel(int32_t wait) {
    std::erase_if(waits, [wait](const Wait& one) { return one.id == wait; });
}
void World::RunWaits() {
    const int32_t newest = lastWait;  // what begins to wait from now on comes in the next step at the earliest
    for (;;) {
        // Picks the earliest one due, and of equals the one added first: 1.5 runs before 2.0 even
        // if it was added later. The search begins anew each round because a call may add or
        // cancel waits.
        const Wait* next = nullptr;
        for (const Wait& wait : waits)
            if (wait.id <= newest && wait.due <= time && (!next || wait.due < next->due)) next = &wait;
        if (!next) return;
        // Copied out first, since Cancel removes the entry that next points to. As it has left the
        // list before it runs, it cannot run twice.
        const Func<void()> then = next->then;
        Cancel(next->id);
        then();
    }
}

String World::CreateObjectId() {
    // Three numbers of eight hex digits make 24 characters, and the 25th place is for the closing
    // zero. The counter keeps ids apart that are made within the same second.
    char text[25];
    std::snprintf(text, sizeof text, "%08X%08X%08X", uint32_t(Now() / 1000), objectIdBase, ++lastObjectId);
    return text;
}

// ---- actors ----

Actor& World::AddActor(const Ptr<Actor>& actor, bool notify, const String& startState) {
    // The new id must be larger than those before it and go to the end, because FindActor searches
    // by halves; out of order, it would miss actors that are there.
    actor->_id = GenerateActorId();
    _actors.push_back(actor);
    if (notify) {
        Protocol::ActorAppearNotifyMsg message;
        actor->FillInfo(*message.mutable_info());
        message.set_state(startState);
        Broadcast(ArenaPacketId::NET_ACTOR_APPEAR_NOTIFY, message);
    }
    return *actor;
}

void World::RemoveActor(Actor& actor, bool notify) {
    const auto found = std::find_if(_actors.begin(), _actors.end(), [&actor](const auto& one) { return one.get() == &actor; });
    if (found == _actors.end()) return;
    // Held in gone, so the reference stays good for the rest of this call and for callers further
    // up. The steps below take the actor out of its spawn point's list, the global buffs and the
    // capture points.
    gone.push_back(*found);
    _actors.erase(found);
    if (actor.Traits().spawnPoint) actor.Traits().spawnPoint->OnActorGone(actor);
    EndGlobalBuffs(actor);
    LeaveGround(actor);
    if (!notify) return;
    Protocol::ActorDisappearNotifyMsg message;
    message.set_id(actor.Id());
    Broadcast(ArenaPacketId::NET_ACTOR_DISAPPEAR_NOTIFY, message);
}

void World::LeaveGround(Actor& actor) {
    actor.startArea = 0;
    for (const auto& point : _capturePoints) point->Leave(actor);
}

Actor* World::FindActor(int32_t id) const {  // ids only grow, and so does the list
    const auto found =
        std::lower_bound(_actors.begin(), _actors.end(), id, [](const auto& actor, int32_t wanted) { return actor->Id() < wanted; });
    return found != _actors.end() && (*found)->Id() == id ? found->get() : nullptr;
}

std::vector<Actor*> World::GetAliveSlaveActors(int32_t masterId) const {
    std::vector<Actor*> slaves;
    for (const auto& actor : _actors)
        if (masterId != 0 && actor->Traits().masterId == masterId && !actor->IsDead()) slaves.push_back(actor.get());
    return slaves;
}

bool World::SpawnSlave(Actor& master) {
    bool hasCome = false;
    for (const auto& point : _spawnPoints) hasCome |= point->SpawnSlave(master);
    return hasCome;
}

void World::ProcessDead(Actor& actor, Actor* killer, const std::vector<Actor*>& assistors) {
    if (actorDied) actorDied(actor, killer);
    if (actor.IsHero()) {
        const ArenaBalanceData& arena = ArenaRows();
        // A hero felled by a monster gives nobody a kill, yet the heroes who helped still get
        // their assists.
        if (killer && killer->IsHero()) {
            ++killer->tally.kill;
            killer->IncExp(arena.CalcKillExp(_rule->gameType, killer->Level(), actor.Level()));
        }
        for (Actor* assistor : assistors)
            if (assistor->IsHero()) {
                ++assistor->tally.assist;
                assistor->IncExp(arena.CalcAssistExp(_rule->gameType, assistor->Level(), actor.Level()));
            }
    }
    Protocol::DieNotifyMsg message;
    message.set_id(actor.Id());
    message.set_time(Now());
    message.set_killer(killer ? killer->Id() : 0);
    message.set_totaldeath(actor.TotalDeath());
    for (const Actor* assistor : assistors) message.add_assistors(assistor->Id());
    Broadcast(ArenaPacketId::NET_ACTOR_DIE_NOTIFY, message);
    actor.EndSlavery();
}

// ---- what sides have ----

void World::IncScore(int32_t teamFlag, int32_t score) {
    _scoreBoard.IncScore(teamFlag, score);
    Protocol::ChangeScoreNotifyMsg message;
    for (const int32_t flag : {1, 2}) {
        auto& one = *message.add_scores();
        one.set_teamflag(flag);
        one.set_score(GetScore(flag));
    }
    Broadcast(ArenaPacketId::NET_ARENA_CHANGE_SCORE, message);
}

const std::vector<World::GlobalBuff>& World::GetGlobalBuffs(int32_t teamFlag) const {
    static const std::vector<GlobalBuff> none;
    return teamFlag >= 0 && teamFlag < int32_t(std::size(_globalBuffs)) ? _globalBuffs[teamFlag] : none;
}
void World::AddGlobalBuff(GlobalBuffTargetType target, const Actor& giver, int32_t value) {
    const GlobalBuff given{giver.Id(), value};
    for (int32_t flag = 0; flag < int32_t(std::size(_globalBuffs)); ++flag) {
        std::vector<GlobalBuff>& all = _globalBuffs[flag];
        const bool isOwn = flag == giver.TeamFlag();
        // With MyTeam the giver's own list passes and the others are skipped; with a target that
        // is neither MyTeam nor All it is the other way round. From a giver of side 1, MyTeam
        // reaches list 1 alone.
        if (target != GlobalBuffTargetType::All && isOwn != (target == GlobalBuffTargetType::MyTeam)) continue;
        // A full list drops the newcomer silently, and a buff equal to one already there is not
        // added again.
        if (all.size() < MaxGlobalBuffs && std::find(all.begin(), all.end(), given) == all.end()) all.push_back(given);
    }
}
void World::EndGlobalBuffs(const Actor& giver) {
    for (auto& all : _globalBuffs) std::erase_if(all, [&giver](const GlobalBuff& buff) { return buff.giver == giver.Id(); });
}
void World::FillGlobalBuffs(google::protobuf::RepeatedPtrField<Protocol::GlobalBuffListInfo>& lists) const {
    for (int32_t flag = 0; flag < int32_t(std::size(_globalBuffs)); ++flag) {
        auto& list = *lists.Add();
        list.set_teamflag(flag);
        for (const GlobalBuff& buff : _globalBuffs[flag]) {
            auto& one = *list.add_buffs();
            one.set_invoker(buff.giver);
            one.set_value(buff.value);
        }
    }
}

// ---- places ----

template <class Place, class Is>
static Place* FindPlace(const std::vector<std::unique_ptr<Place>>& places, Is is) {
    for (const auto& place : places)
        if (is(*place)) return place.get();
    return nullptr;
}
SpawnPoint* World::FindSpawnPoint(int32_t guid) const {
    return FindPlace(_spawnPoints, [guid](const SpawnPoint& point) { return point.Id() == guid; });
}
StageTrigger* World::FindTrigger(int32_t guid) const {
    return FindPlace(_triggers, [guid](const StageTrigger& trigger) { return trigger.Id() == guid; });
}
CapturePoint* World::FindCapturePoint(std::string_view name) const {
    return FindPlace(_capturePoints, [name](const CapturePoint& point) { return point.Name() == name; });
}
StrongPoint* World::FindStrongPoint(int32_t teamFlag, int32_t line) const {
    return FindPlace(_strongPoints, [=](const StrongPoint& point) { return point.TeamFlag() == teamFlag && point.Line() == line; });
}
void World::InvokeTrigger(int32_t guid) {
    StageTrigger* trigger = FindTrigger(guid);
    // The counter goes up only when the trigger has fired, so a refused call leaves no gap in the
    // numbers.
    if (trigger && trigger->Invoke(_triggerInvokeSeq + 1)) ++_triggerInvokeSeq;
}

const StartPoint* World::GetStartPoint(int32_t teamFlag, int32_t idx) const {
    const StartPoint* first = nullptr;
    for (const auto& point : _startPoints) {
        if (point->TeamFlag() != teamFlag) continue;
        if (point->Index() == idx) return point.get();
        if (!first) first = point.get();
    }
    // Without a match for the index the side's first point serves, and without any of that side
    // the first of the list. Null comes back only when there are no start points at all.
    return first || _startPoints.empty() ? first : _startPoints.front().get();
}
Vec2 World::GetStartPosition(int32_t teamFlag, int32_t idx) {
    const StartPoint* point = GetStartPoint(teamFlag, idx);
    return point ? point->GetRandomPosition(*this) : Vec2();
}
float World::GetStartAngle(int32_t teamFlag, int32_t idx) const {
    const StartPoint* point = GetStartPoint(teamFlag, idx);
    return point ? point->Angle() : 0;
}
Vec2 World::GetRevivePosition(const Actor& actor) {
    const bool isOver = !IsActive();  // then friends part where they have fought
    if (isOver || _rule->revivePosType == int32_t(Arena_RevivePositionType::Current)) return actor.Pos();
    return GetStartPosition(actor.TeamFlag(), actor.Traits().startPositionIdx);
}

/// Heroes at home get well again.
void World::RecoverAtStartPoints(float seconds) {
    sinceStartRecovery += seconds;
    if (sinceStartRecovery < StartRecoveryInterval) return;
    for (const auto& actor : _actors) {
        if (actor->startArea == 0 || actor->startArea != actor->TeamFlag() || actor->IsDead() || actor->Hp() >= actor->MaxHp()) continue;
        const StartPoint* home = GetStartPoint(actor->TeamFlag(), actor->Traits().startPositionIdx);
        // The rate is a share per second: 0.1 of 1000 over 0.6 seconds gives 60. The time gathered
        // is used and not the fixed interval, so long steps lose nothing.
        if (home && home->HpRecoveryRate() > 0) actor->Recovery(actor->MaxHp() * home->HpRecoveryRate() * sinceStartRecovery);
    }
    sinceStartRecovery = 0;
}

// ---- potions ----

void World::DropPotion(Vec2 pos, float share) {
    potions.push_back({++lastPotion, pos, share});
    Protocol::DropPotionNotifyMsg message;
    message.set_id(lastPotion);
    message.set_x(pos.x);
    message.set_z(pos.y);
    Broadcast(ArenaPacketId::NET_ARENA_DROP_POTION_NOTIFY, message);
}
void World::UsePotion(Actor& actor, int32_t id) {
    const auto potion = std::find_if(potions.begin(), potions.end(), [id](const Potion& one) { return one.id == id; });
    if (potion == potions.end() || actor.IsDead()) return;
    // Copied, since erase ends the iterator. The potion goes before the healing, so a second
    // request for the same id finds nothing; a dead actor leaves it lying.
    const float share = potion->share;
    potions.erase(potion);
    Protocol::UsePotionNotifyMsg message;
    message.set_id(id);
    message.set_actorid(actor.Id());
    Broadcast(ArenaPacketId::NET_ARENA_USE_POTION_NOTIFY, message);
    actor.Recovery(actor.MaxHp() * share);
}

// ---- requests ----

bool World::IsFirstToAsk(const String& teamId, ArenaPacketId request, int32_t id, bool state) {
    auto known = std::find_if(asked.begin(), asked.end(),
                              [&](const Asked& one) { return one.request == request && one.id == id && one.state == state; });
    // With a full list a new question is refused, while known ones go on being counted.
    if (known == asked.end() && asked.size() >= MaxAsked) return false;
    if (known == asked.end()) known = asked.insert(asked.end(), {request, id, state, 0, {}});
    auto own = std::find_if(known->byTeam.begin(), known->byTeam.end(), [&teamId](const auto& one) { return one.first == teamId; });
    if (own == known->byTeam.end()) own = known->byTeam.insert(own, {teamId, 0});
    // times is the highest count a team has reached, and only the call that raises it is new. Team
    // A asks: 1 is over 0, true. Team B asks the same: 1 is not over 1, false. A asks again: 2 is
    // over 1, true.
    if (++own->second <= known->times) return false;
    known->times = own->second;
    return true;
}
void World::HasSeenAll(const String& teamId) {
    for (Asked& one : asked) {
        std::erase_if(one.byTeam, [&teamId](const auto& count) { return count.first == teamId; });
        // Puts the team level with times, so its next question counts as new: with times at 3 it
        // asks for the fourth time. Starting from 0, its next three would be taken for old ones.
        one.byTeam.push_back({teamId, one.times});
    }
}

}  // namespace game::Arena::Virtual
