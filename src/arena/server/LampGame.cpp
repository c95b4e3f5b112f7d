#include <algorithm>
#include <unordered_map>

#include "account/modes/ArenaRule.h"
#include "arena/server/Actor.h"
#include "arena/server/ActorInfo.h"
#include "arena/server/Game.h"
#include "arena/server/LevelPoints.h"
#include "arena/server/Messages.h"
#include "data/BalanceManager.h"
#include "data/LayoutRecords.h"
#include "data/Rows.h"

namespace game::Arena::Virtual {
namespace {

TeamFlagType Other(TeamFlagType side) { return side == TeamFlagType::Red ? TeamFlagType::Blue : TeamFlagType::Red; }

/// Two sides and one lamp. Whoever stands beside it without an enemy lights it; from then on it brings points, and the more the longer it
/// burns for the same side.
class LampGame : public Game {
public:
    using Game::Game;

    GameResultState ResultOf(int32_t teamFlag) const override {
        return WinTeamFlag() == int32_t(TeamFlagType::Yellow) ? GameResultState::Draw : Game::ResultOf(teamFlag);
    }

protected:
    /// Whoever couldn't decide plays with a borrowed hero.
    void OnTimeToChooseUp() override {
        DrawFromOwnLuck([this] {
            for (const auto& entry : room->entries) {
                if (entry->isBot || entry->actorInfo) continue;
                entry->actorInfo = Borrow(*entry);
                if (entry->actorInfo) SendHeroes(*entry);
            }
        });
        BeginLoading();
    }

    void OnPlay(float seconds) override {
        if (State() < GameState::Play || Rule().capturePoints.empty()) return;
        const CapturePointData& lamp = *Rule().capturePoints.front();
        const CapturePoint* ring = world.FindCapturePoint(lamp.name.View());
        if (!ring) return;
        Watch(*ring, lamp);
        if (owner == TeamFlagType::None) return;
        for (burns += seconds; paid + 1 <= burns; ++paid) Pay(lamp);
    }

    void OnComeBack(IVirtualNetwork& who) override {
        Protocol::ChangeCaptureStateNotifyMsg state;
        state.set_teamflag(int32_t(owner));
        who.Send(ArenaPacketId::NET_ARENA_CHANGE_CAPTURE_STATE_NOTIFY, state.SerializeAsString());
        if (claimant != TeamFlagType::None) who.Send(ArenaPacketId::NET_ARENA_START_CAPTURE_NOTIFY, Claim().SerializeAsString());
    }

    void OnActorDie(Actor& actor, Actor* killer) override {
        if (actor.IsHero()) {
            const auto side = TeamFlagType(actor.TeamFlag());
            if (side == TeamFlagType::Red || side == TeamFlagType::Blue) world.IncScore(int32_t(Other(side)), Rule().killScore);
            if (killer && killer->IsHero() && killer->TeamFlag() != actor.TeamFlag()) Praise(*killer);
        }
        Game::OnActorDie(actor, killer);
    }

    /// People who have given up have lost, whoever is ahead. While one of them is left, minds lead the others.
    void OnRetire() override {
        const auto isLeft = [this](TeamFlagType side) {
            return AnyPerson([side](const Actor& hero) { return !hero.IsRetired() && hero.TeamFlag() == int32_t(side); });
        };
        const bool red = isLeft(TeamFlagType::Red), blue = isLeft(TeamFlagType::Blue);
        if (red || blue) return;
        const bool wereRed = AnyPerson([](const Actor& hero) { return hero.TeamFlag() == int32_t(TeamFlagType::Red); });
        SetWinTeam(wereRed ? TeamFlagType::Blue : TeamFlagType::Red);
    }

private:
    // ---- the lamp ----

    /// Who counts there.
    std::vector<const Actor*> Standing(const CapturePoint& ring) const {
        constexpr float Reach = 12;  // the ring, and much room for whoever has walked a bow
        const Vec2 lamp{ring.Data().x, ring.Data().z};
        std::vector<const Actor*> heroes;
        for (const int32_t id : ring.Actors())
            if (const Actor* actor = world.FindActor(id); actor && actor->IsHero() && !actor->IsDead() && actor->CanBeAt(lamp, Reach))
                heroes.push_back(actor);
        return heroes;
    }
    /// Who could light it: the side that stands there in strength, while no enemy does.
    TeamFlagType Claimant(const CapturePoint& ring, int32_t required) const {
        int32_t count[2] = {};
        for (const Actor* hero : Standing(ring)) ++count[hero->TeamFlag() == int32_t(TeamFlagType::Blue)];
        if ((count[0] > 0) == (count[1] > 0) || std::max(count[0], count[1]) < std::max(1, required)) return TeamFlagType::None;
        return count[0] > 0 ? TeamFlagType::Red : TeamFlagType::Blue;
    }
    void Watch(const CapturePoint& ring, const CapturePointData& lamp) {
        const TeamFlagType now = Claimant(ring, lamp.reqCount);
        const TeamFlagType claims = now == owner ? TeamFlagType::None : now;
        if (claims == claimant) return;
        world.Cancel(lighting);
        if (claimant != TeamFlagType::None || owner != TeamFlagType::None) GiveTo(TeamFlagType::None, ring);
        claimant = claims;
        if (claimant == TeamFlagType::None) return;
        claimEnds = host.Now() + lamp.duration;
        world.Broadcast(ArenaPacketId::NET_ARENA_START_CAPTURE_NOTIFY, Claim());
        lighting = world.After(float(lamp.duration) / 1000, [this, &ring] {
            if (!IsOver()) GiveTo(std::exchange(claimant, TeamFlagType::None), ring);
        });
    }
    Protocol::StartCaptureNotifyMsg Claim() const {
        Protocol::StartCaptureNotifyMsg message;
        message.set_teamflag(int32_t(claimant));
        message.set_completetime(claimEnds);
        message.set_duration(Rule().capturePoints.front()->duration);
        return message;
    }
    /// None: it goes out, or whoever was lighting it has stopped. Only this takes the progress off the screens.
    void GiveTo(TeamFlagType side, const CapturePoint& ring) {
        owner = side;
        burns = 0;
        paid = 0;
        Protocol::ChangeCaptureStateNotifyMsg message;
        message.set_teamflag(int32_t(side));
        for (const Actor* hero : side != TeamFlagType::None ? Standing(ring) : std::vector<const Actor*>())
            if (hero->TeamFlag() == int32_t(side)) message.add_actors(hero->Id());
        world.Broadcast(ArenaPacketId::NET_ARENA_CHANGE_CAPTURE_STATE_NOTIFY, message);
    }
    /// For the second that has just gone by.
    void Pay(const CapturePointData& lamp) {
        int32_t points = 0;
        for (const auto& step : lamp.scores)
            if (step && step->x <= paid) points = step->y;
        if (points > 0) world.IncScore(int32_t(owner), points);
    }

    // ---- heroes ----

    /// Blow upon blow he becomes stronger.
    void Praise(Actor& killer) {
        killer.Recovery(killer.MaxHp() * Rule().killHpRecoveryRate);
        Streak& streak = streaks[killer.Id()];
        streak.kills = host.Now() - streak.last <= Rule().multiKillTimeout ? streak.kills + 1 : 1;
        streak.last = host.Now();
        const KillBuffData* bonus = streak.kills > 1 ? RowNear(Rule().multiKillBonus, streak.kills - 2) : nullptr;
        if (bonus) killer.AddBuff(bonus->uniqueBuffId, bonus->type, bonus->val, bonus->keepTime, false);
    }
    /// One of those whom his side still lacks.
    Ptr<ActorSchema> Borrow(const Arena_GameEntryInfo& entry) {
        List<List<Ptr<ActorSchema>>> heroes;
        for (const auto& other : ArenaExtensions::GetEntries(room.get(), entry.teamFlag))
            if (other->actorInfo) heroes.push_back({other->actorInfo});
        const auto lent = ArenaRows().GetListOfBotsToFill(room->type, heroes);
        if (lent.empty()) return nullptr;
        lent.front()->_id = ActorInfo::LentId(world.CreateObjectId());
        lent.front()->teamId = entry.id;
        return lent.front();
    }

    TeamFlagType owner = TeamFlagType::None, claimant = TeamFlagType::None;
    int32_t lighting = 0;  // of the world
    int64_t claimEnds = 0;
    float burns = 0;   // seconds for this owner
    int32_t paid = 0;  // of them
    struct Streak {
        int32_t kills = 0;
        int64_t last = 0;
    };
    std::unordered_map<int32_t, Streak> streaks;  // by hero
};
const GameOf<LampGame> lamps(GameCategoryType::Dominion);

}  // namespace
}  // namespace game::Arena::Virtual
