#pragma once

#include <span>

#include "data/RewardRecords.h"

namespace game {

/// What a hero should wear, out of all that he could. One function for each kind of things; none changes anything.
///
/// `spare` is what lies in the bag or is worn by him in another outfit only. What he wears now is always a candidate, too.
struct OutfitChoice {
    using Items = List<Ptr<ItemSchema>>;

    /// Whole sets weigh more than single pieces, from rarity 4 on; then what was made for him.
    static Items BestGear(const ActorSchema& hero, const Items& spare, int32_t presetIdx);
    /// Within what he can carry: the strongest first, even if places then stay empty because nothing light enough is left.
    static Items BestRunes(const ActorSchema& hero, const Items& spare, int32_t presetIdx);
    static Items BestElStones(const ActorSchema& hero, const Items& spare, int32_t presetIdx);
    static Items BestPet(const ActorSchema& hero, const Items& spare, int32_t presetIdx);

    /// The places of one kind of things, in the order in which they are filled.
    static std::span<const EquipSlotType> Slots(const String& kind);  // "Equip", "Rune", "ElStone" or "Pet"
    static Items Best(const String& kind, const ActorSchema& hero, const Items& spare, int32_t presetIdx);

    struct Piece {
        Ptr<ItemSchema> item;
        int32_t slot;
    };
    /// What comes off first, and what goes on: from what he wears to the best. Nothing goes on: he wears it already.
    struct Change {
        List<Piece> off, on;
    };
    static Change ToBest(const String& kind, const ActorSchema& hero, const Items& spare, int32_t presetIdx);

    /// An option for blows is lost on who casts, and the other way round.
    static bool SuitsDamage(const ItemSchema& item, const ActorSchema& hero);
};

}  // namespace game
