#pragma once

#include "account/economy/AnalyticsActionType.h"
#include "data/AchievementRecords.h"
#include "engine/object/Event.h"

namespace game {

struct ActorSchema;
struct GuildSchema;
struct ItemSchema;
struct TeamSchema;

/// Something that counts for achievements of one type.
struct AchievementStep {
    AchievementType type;
    int32_t subject = 0;  // the race, item type, grade or level that it is about; 0 where it is about none
    int32_t value = 0;    // what was reached, or how much was added
};

/// What happens to an account while costs and rewards are applied, for those who count, show or tell it. The account is
/// complete when they hear. Without listeners nothing is missing from it.
struct AccountEvents {
    /// All together, after the last entry; the time last.
    static inline Event<GuildSchema&, const List<AchievementStep>&, int64_t> GuildAchievementsProgressed;

    static inline Event<TeamSchema&, int32_t, int32_t> TeamLevelChanged;  // from, to
    static inline Event<TeamSchema&, int32_t, int32_t> HeroCountChanged;  // from, to
    /// To be shown: a new hero, or one whom the account has already, with the cards that stand for him.
    static inline Event<TeamSchema&, const Ptr<ActorSchema>&, const Ptr<ItemSchema>&> HeroRewarded;
    static inline Event<TeamSchema&, const Ptr<ItemSchema>&> ItemObtained;
    /// Gold and crystals; negative when spent.
    static inline Event<TeamSchema&, AnalyticsActionType, GameResourceType, int32_t> PointChanged;
    /// How far the company has come since its first step.
    static inline Event<TeamSchema&, int32_t> Progressed;
};

}  // namespace game
