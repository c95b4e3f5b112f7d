#pragma once

#include "account/economy/GameRequestUtil.h"
#include "sandbox/Sandbox.h"

namespace game {

struct MailSchema;

/// A team with its heroes, things, achievements and world inside, as the rules want it: they travel and are kept beside it.
/// One at a time.
class WholeTeam {
public:
    explicit WholeTeam(Caller& caller);
    ~WholeTeam() { Swap(); }
    WholeTeam(const WholeTeam&) = delete;

    TeamSchema* operator->() const { return state.team.get(); }
    TeamSchema& operator*() const { return *state.team; }

private:
    void Swap();
    TeamState& state;
};

/// Applies what was paid and won to the caller's team, counts it for achievements, and refuses what can't be paid. The client does the same
/// with the same list and the answer's `applyParam`, which this returns: so both come to one account. `actorIds` and `itemIds` share the
/// experience.
Ptr<GameResourceApplyParam> Pay(Caller& caller, AnalyticsActionType cause, const GameResources& resources,
                                const List<String>& actorIds = {}, const List<String>& itemIds = {});

/// Puts what bought packages give by and by into the team's letters, as far as it is due. Returns all letters that wait.
List<Ptr<MailSchema>> DeliverPurchases(Caller& caller);

/// What each gacha among the rewards gives; things for that hero when one is named.
List<GameResources> DrawGotchas(const GameResources& rewards, int32_t chosenRace = 0);

}  // namespace game
