#pragma once

#include "account/economy/Deal.h"

namespace game {

class MersenneTwister;
struct InnInteractionData;
struct InnRelationCondData;
struct InnRelationData;

/// Heroes who stay at the inn: one befriends them, until they come along. For each step there is a question, whether anything but the price
/// stands in its way, and the step itself, as in ActorGrowth.
class InnDeals {
public:
    using Obstacle = const char*;

    static Obstacle ToCreate(const TeamSchema& team, int32_t race);
    static Deal Create(TeamSchema& team, int32_t race);
    static Obstacle ToDestroy(const TeamSchema& team, int32_t race);
    /// Also when the hero joins the company, by whatever way.
    static void Destroy(TeamSchema& team, int32_t race);

    static Obstacle ToInteract(const TeamSchema& team, int32_t race, int32_t interType, int64_t now);
    /// `closeness` afterwards, and what came of it, are told by the answer.
    static Deal Interact(TeamSchema& team, int32_t race, int32_t interType, int32_t closeness, int64_t now);
    static Obstacle ToScout(const TeamSchema& team, int32_t race);
    static Deal Scout(const TeamSchema& team, int32_t race);

    /// How much closer one comes by it this time.
    static int32_t DrawCloseness(const InnInteractionData& way, MersenneTwister& random);

    static bool IsSatisfied(const InnRelationCondData& condition, const TeamSchema& team);
    /// Whether the hero would come to the inn.
    static bool WouldCome(const InnRelationData& guest, const TeamSchema& team);
    static const InnInteractionData* FindInteraction(int32_t race, int32_t interType);
    /// The closer the hero is, the less it takes to win him over.
    static GameResources CalcScoutCosts(const InnRelationData& guest, int32_t closeness);
    /// From which closeness on he costs less than now. 0: he comes for nothing already.
    static int32_t GetNextCheaperCloseness(const InnRelationData& guest, int32_t closeness);
    /// In percent of what it takes.
    static int32_t GetClosenessRate(int32_t race, int32_t closeness);
};

}  // namespace game
