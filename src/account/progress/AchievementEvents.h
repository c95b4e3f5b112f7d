#pragma once

#include "account/economy/GameResourceDataUtil.h"
#include "account/progress/AchievementProgressUpdater.h"
#include "data/ForgeRecords.h"

namespace game {

struct KillDesc;
struct MissionData;
struct StageData;
struct WorldPointData;

/// What an event of the game counts for. The client and the server make the same list, and so come to the same progress.
///
/// What costs and rewards count for comes with applying them.
class AchievementEvents {
public:
    using Updaters = List<AchievementUpdater>;

    /// The heroes with whom a team begins.
    static Updaters OfNewTeam(const List<Ptr<ActorSchema>>& heroes);
    /// A hero has skipped steps: each star and awakening level on the way counts.
    static Updaters OfHeroRaised(const ActorSchema& hero, int32_t oldGrade, int32_t oldAwkLevel);
    /// The player has come to the main screens.
    static Updaters OfArrival(bool isNewDay, int32_t friendCount);
    static Updaters OfMissionWon(const MissionData& mission, int32_t degree, const List<Ptr<KillDesc>>& kills,
                                 const List<int32_t>& heroRaces);
    /// `rank`: what this battle has reached. `isPerfectNow`: its last star has come.
    static Updaters OfAdventureWon(const WorldPointData& point, const StageData& stage, int32_t rank, const List<Ptr<KillDesc>>& kills,
                                   const List<int32_t>& heroRaces, bool isPerfectNow);
    /// A squad that went by itself is back: so many battles won, of which nobody has seen whom they beat.
    static Updaters OfExpedition(const MissionData& mission, int32_t degree, int32_t repeatCnt, const List<int32_t>& heroRaces);
    static Updaters OfSpecialQuestPackCompleted(int32_t questPackType);
    static Updaters OfCraft(ItemCraftType craftType, int32_t itemType, int32_t count);
    static Updaters OfPurchase(int32_t shopType, int32_t buyCount, const GameResources& prices, const GameResources& rewards);
};

}  // namespace game
