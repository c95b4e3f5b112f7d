#pragma once

#include <string>
#include <vector>

#include "account/modes/ResultCode.h"
#include "arena/server/GameHost.h"
#include "core/MersenneTwister.h"
#include "engine/base/Func.h"
#include "engine/base/Math.h"

namespace google::protobuf {
class MessageLite;
template <class T>
class RepeatedPtrField;
}  // namespace google::protobuf
namespace Arena::Protocol {
class GlobalBuffListInfo;
}

namespace game {
enum class GlobalBuffTargetType : int32_t;
struct ArenaRule;
}  // namespace game

namespace game::Arena::Virtual {

class CapturePoint;
class SpawnPoint;
class StageTrigger;
class StartPoint;
class StrongPoint;

/// The scores of a world's sides, none above the highest that the rule knows.
class ScoreBoard {
public:
    explicit ScoreBoard(int32_t maxScore) : _maxScore(maxScore) {}
    /// 0 for a side that can't score.
    float GetScore(int32_t flag) const { return HasScore(flag) ? _scores[flag] : 0; }
    void IncScore(int32_t flag, int32_t score);
    void ResetScore() { _scores[1] = _scores[2] = _scores[3] = 0; }

private:
    static bool HasScore(int32_t flag) { return flag >= 1 && flag <= 3; }  // Red, Blue and Green
    float _scores[4] = {};
    int32_t _maxScore;
};

/// Everybody who stands in one place, and what all who look on are told about it: the battle of a game, or, without a rule, a yard in
/// which people only walk about.
///
/// Clients play the battle; the world keeps what they must agree on: health, deaths, who appears, what has been triggered. It has no clock
/// and no luck but its host's and its own seed, so the same requests at the same times bring about the same notices.
class World {
public:
    World(GameHost& host, int32_t seed);
    ~World();
    World(const World&) = delete;

    /// Builds the places of a battle: call it once. Some of them may send somebody at once.
    void LoadRule(const Ptr<const ArenaRule>& rule, int32_t huntScore);
    /// The battle begins: whoever waits for that comes now.
    void Start();
    /// The battle is over: monsters and bots go, and nobody comes any more.
    void Deactivate();
    void Update(float seconds);
    bool IsActive() const { return _activated; }
    const ArenaRule& Rule() const { return *_rule; }  // an empty one without a battle
    bool HasBattle() const { return hasBattle; }      // else people can't do each other any harm
    int32_t HuntScore() const { return _huntScore; }

    // ---- who looks on ----

    /// Hears every notice from now on. It must leave before it ends.
    void Join(IVirtualNetwork& network);
    void Leave(IVirtualNetwork& network);
    const std::vector<IVirtualNetwork*>& Networks() const { return _networks; }
    void Broadcast(ArenaPacketId notice, const google::protobuf::MessageLite& message);
    /// What somebody asks about those who stand here: their deeds, what they show, areas, spawn points, triggers.
    /// `commands` says whether he may speak for an actor: Ok, or what he hears instead. NoGame: it is a request of another kind.
    ResultCode Take(IVirtualNetwork& from, ArenaPacketId request, const std::string& data, const Func<ResultCode(const Actor&)>& commands);
    /// He has just taken over the world as it is: nothing that has happened is asked for again by him.
    void HasSeenAll(const String& teamId);
    /// Somebody has walked into an area, or out of it. Start points heal by themselves.
    Func<void(Actor& actor, const String& name, bool isInside)> onArea;

    // ---- time and luck ----

    int64_t Now() const { return host.Now(); }
    /// Seconds that have gone by here. They pass faster than the clock where a battle is worked out without anybody who looks on.
    double Elapsed() const { return time; }
    /// Once so much of the world's own time has gone by, never within the call. What still waits when the world ends never comes.
    int32_t After(float seconds, Func<void()> then);
    void Cancel(int32_t wait);
    MersenneTwister& Luck() { return luck; }
    /// Like those of accounts, but the same again for the same seed.
    String CreateObjectId();

    // ---- actors, in the order in which they came ----

    const std::vector<Ptr<Actor>>& Actors() const { return _actors; }
    Actor& AddActor(const Ptr<Actor>& actor, bool notify, const String& startState = Empty);
    /// He stays valid until the next step.
    void RemoveActor(Actor& actor, bool notify);
    /// He stands on none of the places that count, until somebody tells otherwise.
    void LeaveGround(Actor& actor);
    Actor* FindActor(int32_t id) const;  // null for an unknown one
    int32_t GenerateActorId() { return ++_actorIdSeed; }
    std::vector<Actor*> GetAliveSlaveActors(int32_t masterId) const;
    /// Sends for slaves at every point that has some. True when somebody has come.
    bool SpawnSlave(Actor& master);
    /// What his death means to others; everybody hears of it.
    void ProcessDead(Actor& actor, Actor* killer, const std::vector<Actor*>& assistors);
    Func<void(Actor& actor, Actor* killer)> actorDied;  // before anybody hears of it

    // ---- what sides have ----

    void IncScore(int32_t teamFlag, int32_t score);
    float GetScore(int32_t teamFlag) const { return _scoreBoard.GetScore(teamFlag); }
    /// A packed ability (ExtraBuffOpUtil) that somebody gives a whole side for as long as he stands.
    struct GlobalBuff {
        int32_t giver, value;
        bool operator==(const GlobalBuff&) const = default;
    };
    const std::vector<GlobalBuff>& GetGlobalBuffs(int32_t teamFlag) const;
    /// The same from the same giver counts once.
    void AddGlobalBuff(GlobalBuffTargetType target, const Actor& giver, int32_t value);
    void EndGlobalBuffs(const Actor& giver);
    /// All that each side has now.
    void FillGlobalBuffs(google::protobuf::RepeatedPtrField<::Arena::Protocol::GlobalBuffListInfo>& lists) const;

    // ---- places ----

    SpawnPoint* FindSpawnPoint(int32_t guid) const;
    StageTrigger* FindTrigger(int32_t guid) const;
    CapturePoint* FindCapturePoint(std::string_view name) const;
    StrongPoint* FindStrongPoint(int32_t teamFlag, int32_t line) const;
    const std::vector<std::unique_ptr<SpawnPoint>>& SpawnPoints() const { return _spawnPoints; }
    const std::vector<std::unique_ptr<StageTrigger>>& Triggers() const { return _triggers; }
    void InvokeTrigger(int32_t guid);
    /// The side's point of that number, else its first, else the first of all. Null without any.
    const StartPoint* GetStartPoint(int32_t teamFlag, int32_t idx) const;
    Vec2 GetStartPosition(int32_t teamFlag, int32_t idx);
    float GetStartAngle(int32_t teamFlag, int32_t idx) const;
    Vec2 GetRevivePosition(const Actor& actor);

    // ---- potions on the ground ----

    struct Potion {
        int32_t id;
        Vec2 pos;
        float share;  // of the drinker's health
    };
    const std::vector<Potion>& Potions() const { return potions; }
    void DropPotion(Vec2 pos, float share);

private:
    struct Wait {
        int32_t id;
        double due;
        Func<void()> then;
    };
    friend struct WorldRequests;
    struct Messages;
    /// Every client asks for the same: how often it has been done, and how often each has asked.
    struct Asked {
        ArenaPacketId request;
        int32_t id;
        bool state;
        int32_t times = 0;
        std::vector<std::pair<String, int32_t>> byTeam;
    };

    void RunWaits();
    bool IsFirstToAsk(const String& teamId, ArenaPacketId request, int32_t id, bool state = false);
    void UsePotion(Actor& actor, int32_t id);
    void RecoverAtStartPoints(float seconds);

    GameHost& host;
    MersenneTwister luck;
    Ptr<const ArenaRule> _rule;
    int32_t _huntScore = 0;
    bool _activated = true, hasBattle = false;

    std::vector<IVirtualNetwork*> _networks;
    std::string encoded;                 // the notice that goes out
    std::unique_ptr<Messages> messages;  // batches, kept for their room

    double time = 0;
    int32_t lastWait = 0;
    std::vector<Wait> waits;
    uint32_t lastObjectId = 0;
    uint32_t objectIdBase;

    int32_t _actorIdSeed = 0;  // areas of effect are numbered with the actors
    std::vector<Ptr<Actor>> _actors, gone;

    ScoreBoard _scoreBoard;
    std::vector<GlobalBuff> _globalBuffs[5];  // by side
    int32_t _triggerInvokeSeq = 0;
    std::vector<std::unique_ptr<SpawnPoint>> _spawnPoints;
    std::vector<std::unique_ptr<StageTrigger>> _triggers;
    std::vector<std::unique_ptr<StartPoint>> _startPoints;
    std::vector<std::unique_ptr<CapturePoint>> _capturePoints;
    std::vector<std::unique_ptr<StrongPoint>> _strongPoints;

    std::vector<Potion> potions;
    int32_t lastPotion = 0;
    float sinceStartRecovery = 0;
    std::vector<Asked> asked;
};

}  // namespace game::Arena::Virtual
