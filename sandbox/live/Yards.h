#pragma once

#include "arena/server/World.h"
#include "sandbox/live/Places.h"
#include "sandbox/live/Strollers.h"

namespace Arena::Protocol {
class ActorInfo;
}

namespace game {

/// Where people only walk about: the channels of the common yard, and the squares of houses.
class LiveYards final : public LivePart, private Arena::Virtual::GameHost {
public:
    static constexpr const char* ServerName = "1";
    static constexpr int32_t ChannelCount = 999;
    static bool IsChannel(int32_t channel) { return channel >= 1 && channel <= ChannelCount; }

    struct Yard final : LivePlace {
        Yard(LiveYards& yards, int32_t channel, const String& guildId);
        LiveYards& yards;
        const int32_t channel;  // 0: a house's square
        const String guildId;
        Arena::Virtual::World world;
        Strollers strollers;

        Arena::ResultCode Take(LiveSeat& from, ArenaPacketId request, const std::string& data, std::string& reply) override;
        void Leave(LiveSeat& from) override;
    };

    explicit LiveYards(LiveServer& server) : server(server) {}
    /// With room for one more. `wanted` if it has, else the first that has.
    Yard& Channel(int32_t wanted);
    Yard& Square(const String& guildId);
    bool IsFull(int32_t channel) const;
    /// Who is in the common yard, in whichever channel.
    List<String> People() const;
    /// The team's figure appears. False: it has named nobody who stands there for it.
    bool Enter(const LiveCaller& caller, Yard& yard);
    void Step(int64_t now) override;

private:
    Yard* Find(int32_t channel, const String& guildId) const;
    Yard& Make(int32_t channel, const String& guildId);
    int64_t Now() const override { return server.Now(); }
    Ptr<Arena::Virtual::ActorInfo> HeroOf(const String& teamId) override;

    /// Whoever has only looked at another page comes back to where he stood.
    struct Stood {
        String yard = Empty;
        Vec2 spot;
        int64_t until = 0;
    };

    LiveServer& server;
    std::vector<std::unique_ptr<Yard>> yards;
    Dict<String, Stood> stood;  // by team
    int64_t lastStep = 0;
};

}  // namespace game
