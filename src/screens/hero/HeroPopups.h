#pragma once

#include "data/RewardRecords.h"
#include "engine/base/Hook.h"

namespace game {

/// The popups that heroes' flows open, each under its name. Whoever builds one sets it here. Until then a question is asked in plain words,
/// and a result counts as closed.
struct HeroPopups {
    // ---- questions; true: yes ----
    using Answer = Func<void(bool)>;
    /// The words, the ticket's item type, the hero's race.
    static inline Func<void(const String&, int32_t, int32_t, const Answer&)> ActorGrowConfirmPopup;

    // ---- results ----
    using Closed = Func<void()>;
    /// The hero as it was and as it is, how many places for cards there are, and what each card brought (EnchantSuccessType).
    static inline Func<void(const Ptr<ActorSchema>&, const Ptr<ActorSchema>&, int32_t, const List<int32_t>&, const Closed&)>
        ActorEnchantResultPopup;
    static inline Func<void(int32_t race, int32_t newLevel)> ActorRuneCostLevelUpResultPopup;
    static inline Func<void(int32_t race, int32_t prevLevel, int32_t curLevel)> GourmetLevelUpPopup;
    /// Battle power before and after.
    static inline Func<void(int32_t, int32_t)> BattlePowerChangeNotice;

    // ---- where else it leads ----
    /// The battle that wakes a hero further: set by whoever lets a squad be chosen for it.
    static inline Hook<void(const Ptr<ActorSchema>&)> AwakeningBattle{"HeroPopups::AwakeningBattle", "choosing a squad"};

    // ---- others may hear of it: set by the chat ----
    /// What happened, like "onActorGrade6", and about whom: "raceType=12;actorGrade=6".
    static inline Hook<void(const String&, const String&)> Announce{"HeroPopups::Announce", "chat"};
};

}  // namespace game
