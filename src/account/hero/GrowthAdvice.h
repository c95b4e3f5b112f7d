#pragma once

#include "data/RewardRecords.h"

namespace game {

struct ActorSchema;
struct ItemSchema;
struct TeamSchema;

/// What would make a company's heroes stronger by most, out of all that it can do at once; what to gather for, where that is little.
struct GrowthAdvice {
    enum class Way {
        None,
        // what lies in the bag
        Thing,
        Gear,
        Runes,
        LampGlass,
        Pet,
        // what is paid
        Forge,
        Star,
        StarAndCards,
        Refining,
        Polish,
        Skill,
        Character,
        OwnWeapon,
        // what one gathers for
        SaveForAStar,
        SaveForRefining,
        Awakening
    };

    Way way = Way::None;
    Ptr<ActorSchema> hero;
    int32_t gain = 0;        // battle power
    Ptr<ItemSchema> thing;   // in the bag, to be put on; worn, for the forge; or as Rivetta would make it
    String lacks = Empty;    // how far it is to what one gathers for
    Ptr<ActorSchema> after;  // who he will be
    int32_t outfit = 0;      // an EquipPresetIdx: in which the gear goes on
    int32_t skill = 0;       // its id
    int32_t side = -1;       // of his character, an ActorAttrType

    /// `outfit`: what counts where they fight.
    static GrowthAdvice For(const List<Ptr<ActorSchema>>& heroes, const TeamSchema& team, int64_t now, int32_t outfit = 0);

    /// "" when there is none.
    String Words() const;
    /// The tab of a hero's page where it is done.
    const char* Tab() const;
    /// Not something to gather for.
    bool HelpsNow() const { return way != Way::None && way < Way::SaveForAStar; }
    bool CostsNothing() const { return way != Way::None && way < Way::Forge; }
};

/// What so many times of refining bring in battle power at least: now and then one counts for more.
int32_t GainOfRefining(const ActorSchema& hero, int32_t times);

/// What another star brings in battle power. Refining begins again with it, so it may be little until the hero's cards are used.
struct StarGain {
    int32_t atOnce = 0;
    int32_t withCards = 0;  // with those that the company has, and can pay for beside the star

    /// For a hero who may have another star now.
    static StarGain Of(const ActorSchema& hero, const TeamSchema& team, int64_t now);
};

}  // namespace game
