#include <algorithm>
#include <cmath>

#include "account/modes/ArenaRule.h"
#include "arena/server/Actor.h"
#include "arena/server/Game.h"
#include "arena/server/Messages.h"

namespace game::Arena::Virtual {
namespace {

constexpr int64_t PatienceWithAbsent = 15'000;  // ms

/// Two heroes and some rounds. Whoever stands at the end of one has won it; when its time is up, the air itself becomes too thin for both.
class DuelRounds : public Game {
public:
    using Game::Game;

    GameResultState ResultOf(int32_t teamFlag) const override {
        return WinTeamFlag() == int32_t(TeamFlagType::Yellow) ? GameResultState::Draw : Game::ResultOf(teamFlag);
    }

protected:
    /// Nobody plays for a rival who is away: his hero waits for him.
    bool CanBeLedByOthers(const Arena_GameEntryInfo& absent) const override { return absent.isBot; }

    /// They have so long to choose, and again from the beginning whenever somebody comes.
    void OnPrepare(float seconds) override {
        // Behind its challenger the room closes, for his rival can ask nobody else. Only if he went to that rival, who was just coming,
        // he is back at once.
        constexpr float PatienceWithChallenger = 1;
        const bool isLeft = !room->creatorId.empty() && !ArenaExtensions::FindEntry(room.get(), room->creatorId);
        leftFor = isLeft ? leftFor + seconds : 0;
        if (leftFor > PatienceWithChallenger) return Destroy();
        const auto present =
            std::count_if(room->entries.begin(), room->entries.end(), [](const auto& entry) { return entry->isConnecting; });
        if (present > std::exchange(people, present)) chooses = 0;
        if (Rule().prepareDuration <= 0 || (chooses += seconds) < float(Rule().prepareDuration) / 1000) return;
        const bool isComplete =
            int32_t(room->entries.size()) >= Rule().reqEntryNum &&
            std::all_of(room->entries.begin(), room->entries.end(), [](const auto& entry) { return entry->actorInfo != nullptr; });
        if (isComplete) BeginLoading();
        else if (chooses > float(Rule().prepareDuration) / 1000 + PatienceWithChoice) Destroy();
    }

    void OnStart() override { AnnounceRound(); }
    void OnComeBack(IVirtualNetwork& who) override {
        if (isFighting) who.Send(ArenaPacketId::NET_ARENA_ROUND_START, Start().SerializeAsString());
        else who.Send(ArenaPacketId::NET_ARENA_ROUND_READY, Ready().SerializeAsString());
    }
    void OnActorDie(Actor&, Actor*) override {}  // both may fall in the same step

    bool IsDecided() const override {
        return int32_t(room->rounds.size()) >= Rule().round ||
               std::max(RoundsOf(TeamFlagType::Red), RoundsOf(TeamFlagType::Blue)) > Rule().round / 2;
    }

    void OnPlay(float) override {
        if (!IsDecided()) GiveUpAbsent();
        if (!isFighting || IsOver()) return;
        const bool red = Stands(TeamFlagType::Red), blue = Stands(TeamFlagType::Blue);
        if (!red || !blue) EndRound(red ? TeamFlagType::Red : blue ? TeamFlagType::Blue : TeamFlagType::None);
    }

    /// Who has given up has lost.
    void OnRetire() override {
        const auto isLeft = [this](TeamFlagType side) {
            return std::any_of(room->entries.begin(), room->entries.end(),
                               [side](const auto& entry) { return entry->teamFlag == int32_t(side) && !entry->isRetired; });
        };
        const bool red = isLeft(TeamFlagType::Red), blue = isLeft(TeamFlagType::Blue);
        if (red != blue || !red) SetWinTeam(red ? TeamFlagType::Red : blue ? TeamFlagType::Blue : TeamFlagType::Yellow);
    }

private:
    template <class Act>
    void EachHero(Act act) {
        for (const auto& actor : std::vector(world.Actors()))
            if (actor->IsHero()) act(*actor);
    }
    bool Stands(TeamFlagType side) const {
        return std::any_of(world.Actors().begin(), world.Actors().end(),
                           [side](const auto& actor) { return actor->IsHero() && actor->TeamFlag() == int32_t(side) && !actor->IsDead(); });
    }

    // ---- a round ----

    int64_t RoundsOf(TeamFlagType side) const { return std::ranges::count(room->rounds, int32_t(side)); }

    Protocol::RoundReadyNotifyMsg Ready() const {
        Protocol::RoundReadyNotifyMsg message;
        message.set_starttime(roundStart);
        return message;
    }
    Protocol::RoundStartNotifyMsg Start() const {
        Protocol::RoundStartNotifyMsg message;
        message.set_round(int32_t(room->rounds.size()) + 1);
        message.set_endtime(roundEnd);
        return message;
    }

    /// Until it begins nobody can be hurt.
    void AnnounceRound() {
        roundStart = host.Now() + Rule().roundStartDelay;
        world.Broadcast(ArenaPacketId::NET_ARENA_ROUND_READY, Ready());
        EachHero([](Actor& hero) { hero.EnableCantBeTarget(true); });
        world.After(float(Rule().roundStartDelay) / 1000, [this] { StartRound(); });
    }
    void StartRound() {
        if (IsOver()) return;
        isFighting = true;
        EachHero([](Actor& hero) {
            hero.EnableCantBeTarget(false);
            hero.BeginAnew();
        });
        roundEnd = Rule().roundDuration > 0 ? host.Now() + Rule().roundDuration : 0;
        world.Broadcast(ArenaPacketId::NET_ARENA_ROUND_START, Start());
        if (Rule().roundDuration > 0) timer = world.After(float(Rule().roundDuration) / 1000, [this] { BeginSuddenDeath(); });
    }
    void BeginSuddenDeath() {
        if (IsOver()) return;
        world.Broadcast(ArenaPacketId::NET_ARENA_START_SUDDEN_DEATH_NOTIFY, Protocol::StartSuddenDeathNotifyMsg());
        Choke(1);
    }
    /// Who has more of his health left; nobody where both have as much.
    TeamFlagType Ahead() const {
        float share[2] = {};
        for (const auto& actor : world.Actors())
            if (actor->IsHero()) share[actor->TeamFlag() == int32_t(TeamFlagType::Blue)] = actor->Hp() / std::max(actor->MaxHp(), 1.0f);
        constexpr float Equal = 1e-4f;  // as far as can be reckoned
        if (std::abs(share[0] - share[1]) < Equal) return TeamFlagType::None;
        return share[0] > share[1] ? TeamFlagType::Red : TeamFlagType::Blue;
    }
    /// Each second takes more than the last one. Where one of them fells both, the round is his who stood better before it.
    void Choke(int32_t second) {
        constexpr float More = 0.05f;
        timer = world.After(1, [this, second] {
            if (IsOver() || !isFighting) return;
            const TeamFlagType ahead = Ahead();
            EachHero([second](Actor& hero) { hero.Suffer(hero.MaxHp() * More * float(second)); });
            if (!Stands(TeamFlagType::Red) && !Stands(TeamFlagType::Blue)) return EndRound(ahead);
            Choke(second + 1);
        });
    }

    void EndRound(TeamFlagType winner) {
        isFighting = false;
        world.Cancel(timer);
        room->rounds.push_back(int32_t(winner));
        Protocol::RoundEndNotifyMsg message;
        message.set_round(int32_t(room->rounds.size()));
        message.set_teamflag(int32_t(winner));
        world.Broadcast(ArenaPacketId::NET_ARENA_ROUND_END, message);
        if (IsDecided()) {
            const int64_t red = RoundsOf(TeamFlagType::Red), blue = RoundsOf(TeamFlagType::Blue);
            const TeamFlagType best = red > blue ? TeamFlagType::Red : blue > red ? TeamFlagType::Blue : TeamFlagType::Yellow;
            world.After(float(Rule().roundStartDelay) / 1000, [this, best] {  // once its mark has been seen
                EachHero([](Actor& hero) { hero.StandUp(); });                // and they part on their feet
                SetWinTeam(best);
            });
            return;
        }
        EachHero([](Actor& hero) { hero.StandUp(); });
        AnnounceRound();
    }

    // ---- who is away ----

    void GiveUpAbsent() {
        for (const auto& entry : room->entries) {
            int64_t& since = awaySince[entry->teamFlag == int32_t(TeamFlagType::Blue)];
            if (entry->isBot || entry->isConnecting) since = 0;
            else if (since == 0) since = host.Now();
            else if (host.Now() - since >= PatienceWithAbsent && !entry->isRetired) {
                entry->isRetired = true;
                OnRetire();
                return;
            }
        }
    }

    int64_t people = 0;
    float chooses = 0;  // s
    float leftFor = 0;  // s without the challenger
    bool isFighting = false;
    int64_t roundStart = 0, roundEnd = 0;
    int32_t timer = 0;  // of the world: the round's end, then the next breath
    int64_t awaySince[2] = {};
};
const GameOf<DuelRounds> duels(GameCategoryType::Duel);

}  // namespace
}  // namespace game::Arena::Virtual
