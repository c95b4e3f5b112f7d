#pragma once

#include <vector>

#include "battle/rules/survival/SurvivalPvpBattle.h"
#include "core/MersenneTwister.h"
#include "engine/base/Dict.h"
#include "engine/object/Event.h"

namespace game {

class IActor;
enum class SurvivalPvpWorldBossType : int32_t;

enum class SurvivalPvpActorStateType : int32_t { NotAssigned, Alive, Dead };

/// A run as it stands: the door, the company, who waits, and what has been won. Whoever shows the run listens here; the rules never wait
/// for a screen, except where somebody has to be asked.
class SurvivalPvpContext {
public:
    // ---- the door ----
    int32_t CurCycle() const { return _curCycle; }
    /// Everything that a door leaves to chance is drawn from its generator.
    MersenneTwister& CurCycleRandom() { return _curCycleRandom; }
    void SetCycle(int32_t cycle, int32_t cycleSeed);
    float BattleTime() const { return _battleTime; }
    void ResetBattleTime() { _battleTime = 0; }
    void UpdateBattleTime(float seconds) { _battleTime += seconds; }
    bool IsForceEnded() const { return _forceEnded; }
    void SetForceEndTrue() { _forceEnded = true; }

    // ---- who comes out of it ----
    /// Deals opponents and what lives in the dark into waves.
    void SetupOpponentSquads(const List<Ptr<TeamSchema>>& teams);
    Ptr<TeamSchema> FindOppTeamWithActorId(const String& actorId) const;
    bool IsOppLeader(const String& actorId) const { return _oppLeaderIds.Contains(actorId); }
    struct Monster {
        Ptr<ActorSchema> actor;
        Ptr<SurvivalPvpMonsterData> data;
    };
    const Monster* FindMonsterWithActorId(const String& actorId) const { return _monsters.Find(actorId); }
    bool IsBossMonster(const String& actorId) const;
    /// Of those who live there. Whatever else comes up is as strong as they are.
    int32_t StrongestLevel() const;
    int32_t MaxWaveInCurrentCycle() const { return int32_t(_oppWaveSquads.size()); }
    Ptr<SquadSchema> GetOppWaveSquad(int32_t wave) const { return _oppWaveSquads.ValueAt(wave - 1); }  // from 1

    // ---- the company: who falls stays out ----
    void SetActorStateType(const String& actorId, SurvivalPvpActorStateType type, bool inSquad) {
        _myActorStateTypes[actorId] = {type, inSquad};
    }
    SurvivalPvpActorStateType GetActorStateType(const String& actorId) const { return _myActorStateTypes.ValueOf(actorId).type; }
    /// Somebody of the company hasn't been in the ring yet.
    bool IsChangeableActorExist() const;
    /// The strongest of them. Who is how strong is found out before the first door opens.
    Ptr<ActorSchema> StrongestReserve() const;
    void RankCompany();
    /// What those who keep the run don't know yet. They do once the answer is there: then it is confirmed.
    List<Ptr<SurvivalPvpActorStateSchema>> BuildChangedActorStates();
    void ConfirmActorStates() { _savedMyActorStateTypes = _sentMyActorStateTypes; }
    std::vector<Ref<IActor>> DeadActorsToChange, ChangedActors;  // who may be replaced; who is on his way in

    // ---- what has been won ----
    int32_t Score() const { return _score; }
    void SetupScore(int32_t score);
    void IncScore(int32_t amount, bool isTimeScore);
    int32_t TimeScore() const { return _timeScore; }
    void SetupTimeScore(int32_t value) { _timeScore = value; }
    /// For the door that has just been shut. It counts at once, and is seen when somebody credits it.
    void AddTimeScore(int32_t amount) { _timeScore += amount, _uncredited += amount; }
    void CreditTimeScore();
    /// What his fall is worth; nothing but an opponent's is worth anything.
    static int32_t PointsFor(const IActor& opponent);
    static void SetPointsFor(IActor& opponent, int32_t points);
    int32_t CalcOppHeroScore(const String& actorId) const;
    int32_t CalcMonsterScore(const String& actorId) const;
    static int32_t CalcTimeScore(int32_t cycle, float playTime);
    int32_t BonusGold = 0;
    List<int32_t> BonusChestIdxs = Empty;  // pairs: the bonus and its seed
    int32_t BonusChestCount() const { return int32_t(BonusChestIdxs.size() / 2); }

    // ---- the strength that chests have given ----
    const List<int32_t>& BuffValList() const { return _buffValList; }
    /// The stronger of two of a kind stays.
    void AddNewBuff(int32_t extraBuff);
    void SetBuffToActor(IActor& hero) const;

    // ---- who comes up beside them ----
    struct SpawnCtx {
        int32_t race = 0;
        float spawnTime = 0;  // of the door's fight
        int32_t cycle = 0;
        SurvivalPvpWorldBossType type = {};
        /// So long before it people hear of it.
        float AlarmTimeBeforeSpawn() const;
    };
    std::vector<SpawnCtx> SpawnAlarms;
    void TellArrivals();

    // ---- for whoever shows it ----
    Event<int32_t, int32_t, bool> ScoreChanged;  // before, now, and whether it is a bonus
    Event<int32_t> CycleChanged;
    Event<> BuffsChanged;
    Event<IActor&, IActor*, int32_t> Fell;  // one of ours, or somebody who matters; by whom, and the strength that was in him (-1: none)
    Event<IActor&, const String&> Boasted;  // their leader, of his company
    Event<const SpawnCtx&> Arrives;         // soon
    Event<> HideWanted;                     // the Last Curtain falls over everything
    Event<IActor&> ChangeWanted;            // the player wants to send somebody in for him
    Event<IActor&> Changed;                 // somebody has come in
    Event<float> TimeOutBegan;              // nobody stands any more: the play time
    /// A door is shut. Whoever listens calls it when the next one may open; without anybody it opens at once.
    Event<Func<void()>> WaitWanted;
    Event<> ExitWanted;

private:
    struct State {
        SurvivalPvpActorStateType type = SurvivalPvpActorStateType::NotAssigned;
        bool inSquad = false;
        bool operator==(const State&) const = default;
    };
    int32_t _curCycle = 0;
    MersenneTwister _curCycleRandom{1};
    float _battleTime = 0;
    bool _forceEnded = false;
    List<Ptr<TeamSchema>> _oppTeams = Empty;
    Dict<String, bool> _oppLeaderIds = Empty;
    Dict<String, Monster> _monsters = Empty;
    List<Ptr<SquadSchema>> _oppWaveSquads = Empty;
    Dict<String, State> _myActorStateTypes = Empty, _savedMyActorStateTypes = Empty, _sentMyActorStateTypes = Empty;
    List<Ptr<ActorSchema>> _companyByPower = Empty;
    int32_t _score = 0, _timeScore = 0, _uncredited = 0;
    List<int32_t> _buffValList = Empty;
};

/// How opponents are dealt: those of one race follow each other, and no wave is like the last one.
struct SurvivalPvpWaves {
    static List<Ptr<SquadSchema>> SetOpponentSquads(int32_t squadCnt, const List<Ptr<ActorSchema>>& actors, MersenneTwister& random);
    static List<Ptr<SquadSchema>> GetOrderedSquads(const List<Ptr<ActorSchema>>& actors, const List<Ptr<SquadSchema>>& squads);
};

}  // namespace game
