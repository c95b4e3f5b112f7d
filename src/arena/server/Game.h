#pragma once

#include <memory>
#include <string>
#include <vector>

#include "arena/net/ArenaExtensions.h"
#include "arena/server/GameHost.h"
#include "arena/server/World.h"
#include "engine/base/Dict.h"

namespace Arena::Protocol {
class GameEndNotifyMsg;
class GameRecord;
}  // namespace Arena::Protocol

namespace game::Arena::Virtual {

class BonusScore;

/// A room, then its battle, by the rules of raids and great bosses. Other kinds derive from it and register beside their class:
///
///     const GameOf<LampGame> lamps(GameCategoryType::Dominion);
///
/// People choose heroes and get ready, load, and enter; then the world begins. Requests come in by Take, everything else happens in Step.
/// Whoever comes back finds the game as it is.
class Game {
public:
    Game(GameHost& host, Ptr<Arena_GameInfo> room, int32_t seed);
    virtual ~Game();
    Game(const Game&) = delete;
    /// Of the kind that its room's type names.
    static std::unique_ptr<Game> Make(GameHost& host, Ptr<Arena_GameInfo> room, int32_t seed);

    /// What somebody asks, and what he is answered. The first must be a login (200 or 201), for which his key has been checked. Then
    /// `from` hears notices, and must say by Leave when he goes.
    ResultCode Take(IVirtualNetwork& from, ArenaPacketId request, const std::string& data, std::string& reply);
    /// To be called once the answer is on its way: out goes what must not be heard before it. Step and Take see to what is left.
    void Answered();
    /// The line is gone. In a battle his place waits for him.
    void Leave(IVirtualNetwork& from);
    void Step(float seconds);
    /// Nobody comes back into a battle against others: all have lost.
    void Abandon();
    /// The room closes; everybody is told.
    void Destroy();
    /// Somebody whom a mind leads takes a place on that side, or fields one more hero.
    ResultCode TakeIn(int32_t teamFlag, const ActorInfo& companion);
    /// The last one to get ready begins the battle.
    void SetReady(const String& teamId, bool isReady);

    World& GetWorld() { return world; }
    const World& GetWorld() const { return world; }
    Arena_GameInfo& Info() { return *room; }
    const Arena_GameInfo& Info() const { return *room; }
    const ArenaRule& Rule() const { return world.Rule(); }
    GameState State() const { return GameState(room->state); }
    bool IsOver() const { return _winTeamFlag != 0; }
    /// TeamFlagType; Yellow: nobody. Who has killed the boss has as good as won; 0 as long as it is open.
    int32_t WinTeamFlag() const;
    /// Who has a place here, connected or not. Whoever was shown out has none, nor who had left before it began.
    bool HasPlace(std::string_view teamId) const { return PlaceOf(teamId) != nullptr; }
    /// Whoever comes again before the battle may have chosen otherwise meanwhile: to help, or to play for his own reward.
    void ComeAgain(std::string_view teamId, bool asHelper);
    /// Nobody is connected.
    bool IsDeserted() const { return world.Networks().empty(); }
    /// How it has ended for a side.
    virtual GameResultState ResultOf(int32_t teamFlag) const {
        return teamFlag == WinTeamFlag() ? GameResultState::Victory : GameResultState::Defeat;
    }
    /// How it has ended for one of them: whoever leaves his side alone has lost, however they did.
    GameResultState ResultFor(const Arena_GameEntryInfo& entry) const {
        return WasAbsent(entry.id) ? GameResultState::Defeat : ResultOf(entry.teamFlag);
    }
    /// Had given up before it was decided, or been gone from a game against others for so long that it is the same.
    bool WasAbsent(const String& teamId) const { return absent.Contains(teamId); }
    /// By himself: he knows how it has ended for him.
    bool HasGivenUp(const String& teamId) const { return quitters.Contains(teamId); }
    /// What a clear is worth: for the time that was left and the bonuses earned. 0 for those who haven't won.
    int32_t CalcGameScore(std::string_view teamId) const;
    void FillRecord(::Arena::Protocol::GameRecord& record) const;

protected:
    /// Before anybody hears of it. Whoever overrides it usually calls this one, too: it revives heroes, and ends what ends by a death.
    virtual void OnActorDie(Actor& actor, Actor* killer);
    virtual void OnArea(Actor& /*actor*/, const String& /*name*/, bool /*isInside*/) {}
    virtual void OnTimeUp() { End(); }
    /// The battle has begun, and how it goes on in every step of it.
    virtual void OnStart() {}
    /// Every step until all are ready.
    virtual void OnPrepare(float /*seconds*/) {}
    /// Seconds after the time to choose, in which a last choice may still be on its way.
    static constexpr float PatienceWithChoice = 6;
    /// People who were brought together have had their time to choose. By default whoever has no hero loses his place.
    virtual void OnTimeToChooseUp();
    virtual void OnPlay(float /*seconds*/) {}
    /// Somebody has come into a battle that goes on: he is told again what only notices tell.
    virtual void OnComeBack(IVirtualNetwork& /*who*/) {}
    /// Requests that only this kind of game knows.
    virtual ResultCode OnRequest(IVirtualNetwork& /*from*/, ArenaPacketId /*request*/, const std::string& /*data*/,
                                 std::string& /*reply*/) {
        return ResultCode::Error;
    }
    /// Ends the game; only the first winner counts.
    void SetWinTeam(TeamFlagType winner);
    /// Decides by the rule's condition who has won.
    void End();
    /// By the rule's condition, if it ended now.
    TeamFlagType Winner() const;
    /// A side has nobody left who could come back: by default it has lost.
    virtual void OnRetire();
    /// Whether another machine leads the heroes of somebody who isn't there.
    virtual bool CanBeLedByOthers(const Arena_GameEntryInfo& /*absent*/) const { return true; }
    bool IsPreparing() const { return State() <= GameState::Prepare; }
    /// Who has won is certain, though its end is still to come: whoever gives up now hadn't heard of it yet.
    virtual bool IsDecided() const { return room->bossKillTime > 0; }
    /// Tells everybody whom an entry has chosen.
    void SendHeroes(const Arena_GameEntryInfo& entry);
    void BeginLoading();
    /// The game draws from the common generator, which meanwhile is its own.
    void DrawFromOwnLuck(const Func<void()>& draw);
    /// Puts the heroes of an entry at their side's start.
    void CreatePlayer(const Arena_GameEntryInfo& entry, const Ptr<ActorSchema>& hero, bool notify = false);
    /// Some hero of people, not of bots, of whom that is true.
    bool AnyPerson(const Func<bool(const Actor&)>& is) const;
    /// Runs once the present request has been answered.
    void Afterwards(Func<void()> then) { afterwards.push_back(std::move(then)); }

    GameHost& host;
    const Ptr<Arena_GameInfo> room;
    World world;

private:
    friend struct RoomRequests;  // one function for each request

    /// Also of whoever has left the room while it is being prepared.
    Arena_GameEntryInfo* PlaceOf(std::string_view teamId) const;
    Arena_GameEntryInfo* EntryOf(std::string_view teamId) const { return ArenaExtensions::FindEntry(room.get(), teamId); }
    void RemoveEntry(const String& teamId);
    void AskWhoeverIsLeft();
    void FillBots();
    void AddBot(int32_t teamFlag, const ActorInfo& bot);
    void ApplyPassiveHpBuffs();
    void BeginIfLoaded();
    void Begin();
    bool CanLead(const Arena_GameEntryInfo& entry, int64_t patience) const;
    void HandOverMastery();
    void HearSilence();
    void TellEntered(const String& teamId);
    void TellProgress(Arena_GameEntryInfo& entry, int32_t percent);
    void Fallen(Actor& hero);
    void TellEnd(IVirtualNetwork& who) const;
    int32_t ProcessBonusScore(const String& spawnPoint);

    Func<ResultCode(const Actor&)> commands;  // whether `speaker` may speak for somebody
    const String* speaker = nullptr;
    std::vector<std::unique_ptr<BonusScore>> _bonusScores;
    std::vector<Func<void()>> afterwards;
    List<Ptr<Arena_GameEntryInfo>> away;                       // left the room while it was being prepared; they find their heroes again
    Dict<String, int64_t> leftAt;                              // those who are away, by team
    List<String> quitters = Empty;                             // whoever has given up before it was decided
    List<String> absent = Empty;                               // they, and at the end of a game against others more
    std::unique_ptr<::Arena::Protocol::GameEndNotifyMsg> end;  // as everybody hears it, but for how he did himself
    int32_t _winTeamFlag = 0;
    int32_t _endTimer = 0;         // of the world, once the boss is dead
    int32_t loadingWait = 0;       // of the world, once somebody has loaded
    List<String> leaders = Empty;  // whoever has led others so far, and may again
};

/// Which class plays the games of a category. Without one, Game itself does.
class GameKind {
public:
    using Maker = std::unique_ptr<Game> (*)(GameHost& host, Ptr<Arena_GameInfo> room, int32_t seed);
    static Maker Find(GameCategoryType category);

protected:
    GameKind(GameCategoryType category, Maker make);

private:
    GameCategoryType category;
    Maker make;
    const GameKind* next;
    static const GameKind* first;
};
template <class T>
struct GameOf : GameKind {
    explicit GameOf(GameCategoryType category)
        : GameKind(category, [](GameHost& host, Ptr<Arena_GameInfo> room, int32_t seed) -> std::unique_ptr<Game> {
              return std::make_unique<T>(host, std::move(room), seed);
          }) {}
};

}  // namespace game::Arena::Virtual
