#pragma once

#include "account/adventure/AdventureQuests.h"
#include "account/progress/AchievementEvents.h"
#include "sandbox/Sandbox.h"

namespace game {

/// Counts for the caller's achievements what the client counts for them, so that it finds the same progress when it signs in again.
void Count(Caller& caller, const List<AchievementUpdater>& updaters);
void Count(Caller& caller, const List<AchievementUpdater>& updaters, int64_t time);

/// What was reached in a list that begins anew now, or in an event that is over, and wasn't taken, comes by letter. Whoever is about to
/// count asks for it first: afterwards the list is blank.
void DeliverForgottenRewards(Caller& caller, int64_t time);

/// What stands above its target, since newer rules lowered that, could never be claimed. So with the house's deeds.
void LowerToTargets(TeamSchema& team);

/// How far a player has come, by the copy of the story that the client has synced, not by its word.
class SyncedQuests : public AdventureQuests {
public:
    SyncedQuests(Ptr<const AdventureCoreData> story, const Ptr<TeamSchema>& team) : story(std::move(story)), team(team) {}
    bool IsQuestCompleted(std::string_view questName) const override;
    bool IsQuestGroupCompleted(int groupId) const override;
    static bool IsCompleted(const AdventureCoreData& story, const TeamSchema& team, int32_t groupId, int32_t questId);  // -1: the last one

private:
    Ptr<const AdventureCoreData> story;
    std::weak_ptr<const TeamSchema> team;  // it has this
};

/// The events that begin for a team now. It has them already. `DeliverForgottenRewards` comes first: last year's make room for this year's.
struct BegunEvents {
    List<Ptr<SpecialDailyRewardSchema>> attendance = Empty;
    List<Ptr<SpecialGrowRewardSchema>> growth = Empty;
    List<Ptr<DailyAchievementEventSchema>> achievements = Empty;
    List<Ptr<SeasonPassSchema>> passes = Empty;
    List<Ptr<JumpingEventSchema>> jumps = Empty;

    /// `away`: for how long the player hadn't signed in. Nothing begins before a company has won its fifth battle: it learns to walk first.
    BegunEvents(Caller& caller, int64_t away, int64_t now);
};

}  // namespace game
