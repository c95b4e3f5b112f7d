#pragma once

#include "arena/server/Game.h"
#include "sandbox/live/Places.h"

namespace Arena::Protocol {
class CreateCustomGameMsg;
}

namespace game {

/// The rooms that players open, and the battles that come of them.
class LiveRooms final : public LivePart, private Arena::Virtual::GameHost {
public:
    // ms for which a room waits for anybody to come back: all lines may be down at once, and whoever has fought wants to see the end.
    static constexpr int64_t Patience = 60'000, PatienceWithBattles = 3 * 60'000;

    struct Room final : LivePlace {
        LiveRooms* owner = nullptr;
        std::unique_ptr<Arena::Virtual::Game> game;
        int64_t lonelySince = 0, overSince = 0;  // 0: it isn't
        int64_t patience = Patience;             // before its battle
        Arena::GameState told{};                 // the desk: that nobody comes in any more, and since when they fight

        Arena::ResultCode Take(LiveSeat& from, ArenaPacketId request, const std::string& data, std::string& reply) override {
            const Arena::ResultCode result = game->Take(from, request, data, reply);
            if (game->State() <= Arena::GameState::Prepare) owner->TellWhoIsHired(*this);  // before he hears of it, and pays
            if (request == ArenaPacketId::NET_ARENA_CHANGE_GAME_REQUIRED_BATTLEPOWER_REQUEST) owner->TellDesk(*this);  // and the invited
            return result;
        }
        void Answered() override { game->Answered(); }
        void Leave(LiveSeat& from) override;
    };

    explicit LiveRooms(LiveServer& server) : server(server) {}

    /// Whoever had opened another one closes it. Its host's figure waits in that channel of the yard.
    Arena::ResultCode Open(const String& teamId, const ::Arena::Protocol::CreateCustomGameMsg& wanted, int32_t channel,
                           Arena_GameToken& token);
    /// For teams that were brought together: nobody's own, and its sides are drawn. False: there is no such game.
    bool OpenMatched(int32_t gameType, const List<String>& teams);
    /// Whoever has a place there is in it already.
    Room& Add(Ptr<Arena_GameInfo> room);
    /// One of those that a raid may bring; 0 without a row.
    static int32_t AnyBoss(int32_t gameType);
    Room* Find(const String& gameId);
    /// Where the team has a place that it may come back to.
    Room* FindOf(const String& teamId);
    /// Where the team fought until the end, and may hear how it went.
    Room* FindOver(const String& teamId);
    const std::vector<std::unique_ptr<Room>>& All() const { return rooms; }
    /// By which the team comes in, or back.
    Ptr<const Arena_GameToken> TokenFor(const Room& room, const String& teamId) const;
    void TellWhoIsHired(const Room& room) const;
    /// Who has a place there, and who hasn't any more.
    void TellDesk(const Room& room) const;
    void Step(int64_t now) override;

private:
    bool IsFull() const;
    int64_t Now() const override { return server.Now(); }
    void Introduce(Arena_GameEntryInfo& entry) override;
    Ptr<Arena::Virtual::ActorInfo> HeroOf(const String& teamId) override;
    Ptr<Arena::Virtual::ActorInfo> BotOf(const String& teamId) override;
    int32_t HuntScoreOf(const Arena_GameInfo& room) override;
    bool UseReviveTicket(const Arena::Virtual::Game& game, const Arena::Virtual::Actor& fallen) override;
    bool UseLateReviveTicket(const Arena::Virtual::Game& game, const Arena::Virtual::Actor& fallen) override;
    String NameOfBot(const Arena::Virtual::Game& game) override;
    void OnLeave(const Arena::Virtual::Game& game, const String& teamId) override;
    void OnBossKilled(const Arena::Virtual::Game& game) override { KeepResults(game, true); }
    void OnEnd(const Arena::Virtual::Game& game) override;
    void ForgetStarts(const Arena::Virtual::Game& game) const;
    void KeepResults(const Arena::Virtual::Game& game, bool isPending) const;
    void SetPenalty(const Arena::Virtual::Game& game, const String& teamId, int64_t until) const;

    LiveServer& server;
    std::vector<std::unique_ptr<Room>> rooms;
    int64_t lastStep = 0;
};

}  // namespace game
