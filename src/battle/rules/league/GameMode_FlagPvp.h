#pragma once

#include <vector>

#include "battle/rules/league/FlagPvpBattle.h"
#include "battle/rules/stage/GameModes.h"
#include "engine/object/Event.h"

namespace game {

class StartPoint;

/// The cells on which a squad stands before a league battle.
struct FlagPvpGrid {
    static constexpr int32_t NumX = 4, NumY = 5;
    static constexpr float SpaceX = 2, SpaceY = 2.5f;  // between columns, towards the enemy, and between rows
    /// From the side's first cell. The other side's rows run the other way, so that both see the same.
    static Vec3 OffsetOf(TeamFlagType side, int32_t gridX, int32_t gridY);
};

/// Company against company, while both players only watch. What happens follows from the teams, the squads and the seed: everything goes in
/// fixed steps, and nothing is drawn while the sides are set up.
class GameMode_FlagPvpBase : public GameMode_BattleContentsAuto, public Living {
public:
    float Progress() const override;
    float TimeAttackDuration() const override;
    bool UseDefaultPlayerTeamPosition() const override { return false; }
    void SetObjectives() override;
    void ShowSubUI() override;

    /// Whoever fights here, in the order of coming. Null: he has gone.
    const std::vector<Ref<IActor>>& Fighters() const { return _fighters; }
    virtual int Round() const { return 0; }  // from 0

    // ---- for whoever shows it ----
    Event<IActor&> ReserveCame;
    Event<IActor&, IActor&> Defeated;  // by whom, and who
    /// From this second of the battle on everybody has these, too.
    Event<float, const List<int32_t>&> EverybodyBuffed;

protected:
    explicit GameMode_FlagPvpBase(FlagPvpType type);
    void OnStart() override;
    void OnUpdate(float seconds) override;

private:
    struct Side {
        TeamFlagType flag = TeamFlagType::None;
        Ptr<TeamSchema> team;
        Ptr<SquadSchema> squad;
        std::shared_ptr<ActorGroup> group;
        size_t nextReserve = 0;
        float reserveDelay = 0;  // until the next one may come
        int owedReserves = 0;    // fell meanwhile
    };
    struct Fallen {
        Ref<IActor> actor;
        float seconds = 0;
    };
    static const FlagPvpBattle* Battle();
    void SetUp(Side& side, TeamFlagType flag, const FlagPvpBattle::Side& who);
    IActor* Create(Side& side, const SquadSlotSchema& slot, bool isReserve);
    void OnDied(IActor& actor, IActor* killer);
    void BringReserve(Side& side);
    void UpdateBuffs();
    void UpdateFallen(float seconds);
    void UpdateReserves(float seconds);

    const FlagPvpData* _data = nullptr;
    Side _red, _blue;
    std::vector<Ref<IActor>> _fighters;
    std::vector<Fallen> _fallen;
    List<int32_t> _extraBuffOps = Empty;  // everybody's; more with time
    float _buffedUntil = 0;
    bool _usesReserves = false;
};

class GameMode_FlagPvpNormal : public GameMode_FlagPvpBase {
public:
    GameMode_FlagPvpNormal() : GameMode_FlagPvpBase(FlagPvpType::Normal) {}
};

/// Several squads, one after the other. Who can't be caught up with any more has won.
class GameMode_FlagPvpGrand : public GameMode_FlagPvpBase {
public:
    GameMode_FlagPvpGrand() : GameMode_FlagPvpBase(FlagPvpType::Grand) {}
    int Round() const override { return int(_wins.size()); }
    bool HasNextRound() const override;
    void ShowRoundResult(Func<void()> done) override;
    bool IsWin() const { return CountWins() > CountLosses(); }
    int CountWins() const;
    int CountLosses() const { return Round() - CountWins(); }
    /// All its rounds together.
    float WholeTime() const { return _wholeTime; }

    /// How many rounds are told of, who has won those that are over, and what to call then.
    Event<int, const std::vector<bool>&, Func<void()>> RoundEnded;

protected:
    void OnEnd() override;
    void OnPrepareNextRound() override;

private:
    static int RoundCount();

    std::vector<bool> _wins;  // of the rounds that are over
    float _wholeTime = 0;
};

}  // namespace game
