#pragma once

#include <memory>
#include <string>
#include <vector>

#include "arena/server/Game.h"
#include "arena/server/GameHost.h"
#include "core/Singleton.h"

namespace game {
struct RaidCardSchema;
struct TeamSchema;
}  // namespace game

namespace game::Arena::Virtual {

/// The arena server inside this client. Solo games are played against it by the same messages as against a distant one, reached by the
/// address "vr".
///
/// It has one game at a time, whose only player is whoever is signed in, and for whom no other server opens a yard, one where he is alone.
/// What is asked in one frame is answered in the next.
class Server : public Component, public Singleton<Server>, private GameHost {
    COMPONENT(Server, Component)
public:
    static constexpr const char* ObjectName = "~ArenaVirtualServer";
    static constexpr const char* GameId = "solo";

    /// Of a game's type. Great beasts are asked for at the game server first, so the callback may come late: with null when that failed.
    void CreateGame(int32_t type, bool isPrivate, bool isHelper, const String& sourceId, Func<void(Game*)> callback);
    /// Of a raid card; the callback comes within the call.
    void CreateGame(const RaidCardSchema& card, bool isPrivate, Func<void(Game*)> callback);
    /// The same without asking anybody, for whoever knows all of it.
    Game& _CreateGame(int32_t type, bool isPrivate, bool isHelper, int32_t huntScore, int32_t randBoss, int32_t randSeed,
                      const String& sourceId);
    void DestroyGame();
    Game* CurrentGame() const { return _game.get(); }

    /// The player's hero for the next game, dressed as in that preset. False: he has no such hero.
    bool SetActorInfo(const String& actorId, int32_t equipPresetIdx);
    void SetActorInfo(const Ptr<ActorSchema>& hero);
    /// Whose heroes may be hired, and who has been. False: not from that list.
    void SetUserBotList(const List<Ptr<TeamSchema>>& teams) { _userBots = teams; }
    bool SetUserBotInfo(const String& teamId, const String& actorId);

    /// 0: every game has its own luck. Otherwise all that the server draws is the same again.
    int32_t luckSeed = 0;

    // ---- for its clients ----

    using Answered = Func<void(ResultCode result, const std::string& reply)>;
    void Ask(IVirtualNetwork& from, ArenaPacketId request, std::string data, Answered answered);
    void Forget(IVirtualNetwork& from);

protected:
    void OnUpdate() override;

private:
    struct Request {
        uint64_t frame;
        IVirtualNetwork* from;
        ArenaPacketId id;
        std::string data;
        Answered answered;
    };

    void Answer(const Request& request);
    void CreateGame(const Request& request);
    ResultCode EnterYard(IVirtualNetwork& from, std::string& reply);

    int64_t Now() const override;
    Ptr<ActorInfo> HeroOf(const String& teamId) override;
    Ptr<ActorInfo> BotOf(const String& teamId) override;
    int32_t HuntScoreOf(const Arena_GameInfo& room) override;

    List<Ptr<TeamSchema>> _userBots;
    Ptr<ActorInfo> _actorInfo, _userBotInfo;
    int32_t _huntScore = 0;
    std::unique_ptr<Game> _game;
    std::unique_ptr<World> _yard;
    std::vector<Request> requests;
};

}  // namespace game::Arena::Virtual
