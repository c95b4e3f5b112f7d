#pragma once

#include <initializer_list>
#include <limits>
#include <memory>
#include <vector>

#include "battle/rules/actor/IActor.h"
#include "battle/rules/stage/GameMode.h"

namespace game {

struct TreeVariables;

/// What a mind leaves alone. Bits.
enum AITargetFlag : int32_t { DontUseAutoTarget = 1, DontUseLockOnTarget = 2, DontUseAllTarget = 3 };

/// Whom one actor means to fight, and by how many he is meant himself.
class Brain {
public:
    explicit Brain(IActor& body);
    virtual ~Brain() = default;
    /// Takes the place of another: who fights this actor, and what he says, stay.
    void Inherit(Brain& before);
    /// Tells a new mind what is particular to its kind.
    virtual void WriteHabits(TreeVariables&) const {}

    /// Who it is now: the one whom the player pointed out, else the one chosen by itself.
    virtual IActor* GetTarget(bool includeLockOnTarget) const;
    IActor* GetLockOnTarget() const { return TargetFlag & DontUseLockOnTarget ? nullptr : Recognized(_lockOnTarget.Get()); }
    IActor* GetAutoTarget() const { return TargetFlag & DontUseAutoTarget ? nullptr : Recognized(_autoTarget.Get()); }
    int32_t TargetFlag = 0;  // AITargetFlag
    /// False: he can't be meant. Null: no longer anybody.
    bool SetLockOnTarget(IActor* target);
    /// It begins anew: who hurt it is forgotten as well.
    void ResetTarget(bool includeLockOnTarget);
    IActor* GetNearestTarget(Vec3 from) const;
    void UpdateByTime(float seconds);

    /// Hurt so much that he had better step back, and somebody is there to step back to. Not again for a while afterwards.
    bool CanFallback() const;
    void SetFallbackDelay();
    int GetFriendCount() const;
    int GetEnemyCount() const;
    /// Nobody may mean him for so long, and he means nobody.
    void SetForbidTargeting(float seconds) { _forbidTargetingTime = seconds; }
    bool ForbidTargeting() const { return _forbidTargetingTime > 0; }

    const std::vector<Ref<IActor>>& Targeters() const { return _targeters; }
    void AddTargeter(IActor& actor);
    void RemoveTargeter(IActor& actor);
    int TargeterCountWithoutSlave() const;
    /// How many he can have before others look for somebody else.
    int MaxTargeterCount = std::numeric_limits<int>::max();
    /// Those of them who fight hand to hand.
    int MeleeTargeterCount() const;

    /// How much he hurt this one of late: 1000 is a whole life. Forgotten 2 seconds after his last blow.
    int GetAggroPoint(const IActor& actor) const;
    void AddAggroPoint(IActor& actor, int points);
    void ClearAllAggros() { _aggros.clear(); }
    /// Who hurt it most of late; of two alike the nearer, then the first.
    IActor* GetAggroTarget() const;

    void SetSpeech(const AISpeech& speech);
    void UpdateSpeech(float seconds);

    /// Below 0: `a` goes first; 0: the next sorter decides.
    using Sorter = int (*)(const IActor& body, const IActor& a, const IActor& b);
    static int SorterDist(const IActor& body, const IActor& a, const IActor& b);
    static int SorterNearDist(const IActor& body, const IActor& a, const IActor& b);
    static int SorterTargeter(const IActor& body, const IActor& a, const IActor& b);
    static int SorterTanker(const IActor& body, const IActor& a, const IActor& b);
    static int SorterDealer(const IActor& body, const IActor& a, const IActor& b);
    static int SorterHealer(const IActor& body, const IActor& a, const IActor& b);
    static int SorterInterestedStacks(const IActor& body, const IActor& a, const IActor& b);
    static int SorterNonSpecialTarget(const IActor& body, const IActor& a, const IActor& b);
    static int SorterEscortTarget(const IActor& body, const IActor& a, const IActor& b);
    static int SorterDefenseTarget(const IActor& body, const IActor& a, const IActor& b);

    /// Whom one with these tactics goes for. Those that no battle knows count as FreeRoll.
    IActor* GetEnemyByAITargetTactics(AITargetTacticsType tactics) const;

protected:
    /// Time passed: is somebody else to be fought now?
    virtual void UpdateAutoTarget(float seconds) = 0;
    /// Whom GetTarget(true) gave when this step began.
    IActor* MeantTarget() const { return _meantTarget.Get(); }
    /// How far it notices enemies.
    virtual float Sight() const { return std::numeric_limits<float>::max(); }
    void SetAutoTarget(IActor* target);
    IActor* Recognized(IActor* actor) const;
    /// Of those whom it notices there, who comes first; of equal ones the nearest.
    IActor* First(std::initializer_list<Sorter> sorters, const GameMode::HeroWatch& within = {}) const;
    /// Calls with each whom it notices.
    template <class Visit>
    void ForEachEnemy(Visit visit) const;

    static constexpr float TargetSwitchDelay = 1, SeesNobodyDelay = 0.1f;
    IActor& _body;
    float _targetSwitchDelayTime = 0;
    String _firstAutoTargetId = Empty;  // whom a hunter of the league went for first

private:
    template <class Visit>
    void ForEachFriend(Visit visit) const;
    IActor* GetLeagueTarget(AITargetTacticsType tactics) const;  // LeagueTactics.cpp
    void UpdateTargeter(IActor* target);

    Ref<IActor> _autoTarget, _lockOnTarget;
    Ref<IActor> _meantTarget;  // who knows it
    std::vector<Ref<IActor>> _targeters;
    struct Aggro {
        Ref<IActor> actor;
        int point;
        float validTime;
    };
    std::vector<Aggro> _aggros;
    std::shared_ptr<void> _lives = std::make_shared<char>();  // handlers outlast a brain that was replaced
    float _fallbackDelayTime = 0, _forbidTargetingTime = 0;
    AISpeech _speech;
    int32_t _speechCurCount = 0;
    float _speechRepeatTime = 0;
};

/// Minds name their brain by a word. Each kind registers itself:
///
///     const BrainOf<HeroBrain> hero("hero");
struct BrainCreator {
    using Make = std::unique_ptr<Brain> (*)(IActor& body);
    BrainCreator(const char* name, Make make);
    /// Null for a name that nobody has registered; capitals don't matter.
    static std::unique_ptr<Brain> Create(IActor& actor, std::string_view brainName);
};
template <class T>
struct BrainOf : BrainCreator {
    explicit BrainOf(const char* name)
        : BrainCreator(name, [](IActor& body) -> std::unique_ptr<Brain> { return std::make_unique<T>(body); }) {}
};

/// Chooses the nearest, but spreads over them; one whom the player steers only takes who comes close. Some modes say where he looks, and
/// in the league he goes by his orders.
class HeroBrain : public Brain {
    using Brain::Brain;
    void UpdateAutoTarget(float seconds) override;
    IActor* Choose();
    IActor* ChooseAmongSeen() const;
    IActor* MeantByPlayer() const;
    bool StaysWithTarget() const;
    bool _seesNobody = false;
};

/// Goes for whom its tactics name. Left to itself, for the nearest that it sees, but who stands ahead seems nearer; of two as near, for
/// the one whom fewer fight.
class NpcBrain : public Brain {
public:
    using Brain::Brain;
    void WriteHabits(TreeVariables& variables) const override;

protected:
    void UpdateAutoTarget(float seconds) override;
    float Sight() const override;
    IActor* Choose() const;
    IActor* ChooseTanker(AITargetTacticsType tactics) const;
    float CalcDist(IActor& enemy) const;
    /// By how many metres somebody seems nearer: the anchor of his company, and whoever else stands ahead.
    virtual float AnchorBonusDist() const { return -6; }
    virtual float WarriorBonusDist() const { return -2; }
    /// Who stands for an enemy's whole company, and so draws most.
    virtual IActor* GetDefaultAnchor(IActor& enemy) const;
};

/// Goes after whoever has poisoned him.
class EmberfiendBrain : public NpcBrain {
public:
    using NpcBrain::NpcBrain;
    IActor* GetTarget(bool includeLockOnTarget) const override;
};

}  // namespace game
