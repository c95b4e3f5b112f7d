#pragma once

#include "data/RewardRecords.h"

namespace game {

struct ItemSchema;
struct TeamSchema;
enum class ItemKindType : int32_t;

/// What one wears, but for runes, glass and pets.
bool IsPlainGear(int32_t itemType);

/// Where a thing of this kind would go in a hero's outfit: the first place that is free, else the first of its kind.
int32_t PlaceFor(const ActorSchema& hero, ItemKindType kind, int32_t presetIdx);
/// A copy of the hero who wears it there, instead of what he wears now. Null: that place stays empty.
Ptr<ActorSchema> TryOn(const ActorSchema& hero, const ItemSchema* thing, int32_t place, int32_t presetIdx);

/// Which hero of a company would be stronger with a thing that nobody wears yet.
struct GearUse {
    bool canBeWorn = false;
    Ptr<ActorSchema> hero;  // who gains most, null: nobody. Who goes out on the road comes first
    int32_t gain = 0;       // battle power

    static GearUse Of(const ItemSchema& thing, const TeamSchema& team);
    /// The same in words, for the signed-in company; and whether one sees the thing on a figure. Empty for what isn't gear.
    static String Words(const ItemSchema& thing);
    /// And what the bag has already for the same place.
    static String WordsForBuyer(const ItemSchema& thing);
    /// A new company draws and buys runes before anybody can wear them: it reads when that is. Empty: now, or it is no such thing.
    static String WhenLater(int32_t itemType);
};

/// What lies about that would make a hero stronger at once, whatever else his outfit is for.
struct BetterThing {
    Ptr<ItemSchema> thing;  // null: nothing
    int32_t gain = 0;       // battle power

    /// The best of `spare` for one of his outfits: 0 is the road's.
    static BetterThing For(const ActorSchema& hero, const List<Ptr<ItemSchema>>& spare, int32_t presetIdx = 0,
                           int32_t presetApplyFlag = 15);
};

/// A copy of the hero in the best things of one kind (OutfitChoice), as "Wear the best" puts them on. Null: he wears them already.
Ptr<ActorSchema> InBest(const String& kind, const ActorSchema& hero, const List<Ptr<ItemSchema>>& spare, int32_t presetIdx);

/// What a hero's cards are good for just now; skills take some as long as they have levels left.
enum class CardUse {
    Refining,
    RefiningAfterNextStar,
    NothingUntilNextStar,
    SkillsAndAwakening,
    SkillsAlone,
    AwakeningAlone,
    None,
    HeroIsMissing
};
CardUse UseOfCards(int32_t cardType, const TeamSchema& team);

}  // namespace game
