#pragma once

#include "account/hero/OutfitChoice.h"
#include "screens/parts/flow/RequestSequence.h"

namespace game {

// All that a player can do with a hero, from the button to the answer. The callback hears whether it was done.

using SequenceCallback = RequestSequence::ResultCallback;

/// Refines the hero with his own cards: one row of them, or as many as can be paid.
struct EnchantActorSequence {
    static void Run(const Ptr<ActorSchema>& actorSchema, bool asMuchAsCanPay, SequenceCallback callback);
};
struct EvolveActorSequence {
    static void Run(const Ptr<ActorSchema>& actorSchema, SequenceCallback callback);
};
struct EatFoodSequence {
    static void Run(int32_t race, int32_t consumableFoodType, SequenceCallback callback);
};
struct UseActorGrowTicketSequence {
    static void Run(const Ptr<ActorSchema>& actor, int32_t itemType, SequenceCallback callback);
};

struct LevelUpActorSkillSequence {
    static void Run(const Ptr<ActorSchema>& actorSchema, const Ptr<SkillSchema>& skillSchema, int32_t count, SequenceCallback callback);
};
struct LevelUpActorAttrSequence {
    static void Run(const Ptr<ActorSchema>& actorSchema, int32_t attrType, SequenceCallback callback);
};
struct ChangeCostumeSequence {
    static void Run(const Ptr<ActorSchema>& actorSchema, int32_t costumeType, SequenceCallback callback);
};
struct LevelUpActorRuneCostLevelSequence {
    static void Run(int32_t raceType, SequenceCallback callback);
};

/// The temple has to be open for a battle that awakens a hero further.
struct OpenAwakeningTempleSequence {
    static void Run(const String& actorId, SequenceCallback callback);
};
/// A step that needs no battle.
struct LevelUpActorAwakeningLevelSequence {
    static void Run(const String& actorId, SequenceCallback callback);
};
struct SelectActorAwkSkillSequence {
    static void Run(const String& actorId, int32_t sid, int32_t type, SequenceCallback callback);
};
struct UnselectActorAwkSkillSequence {
    static void Run(const String& actorId, int32_t sid, SequenceCallback callback);
};

/// `equipPresetApplyFlag`: which groups of items preset 0 lends, for the battle power that is told.
struct EquipItemSequence {
    static void Run(const Ptr<ActorSchema>& actorSchema, const Ptr<ItemSchema>& itemSchema, int32_t itemSlotType, int32_t presetIdx,
                    int32_t equipPresetApplyFlag, SequenceCallback callback);
};
struct UnequipItemSequence {
    static void Run(const Ptr<ActorSchema>& actorSchema, const Ptr<ItemSchema>& itemSchema, int32_t presetIdx, int32_t equipPresetApplyFlag,
                    SequenceCallback callback);
};

/// Many at once. What comes off is taken off first; what goes on replaces what is still there.
struct ChangeOutfitSequence {
    using Piece = OutfitChoice::Piece;
    static void Run(const Ptr<ActorSchema>& actorSchema, const List<Piece>& off, const List<Piece>& on, int32_t presetIdx,
                    int32_t equipPresetApplyFlag, SequenceCallback callback);
};

/// The companion cheers the company on.
struct UseRozoSupportSequence {
    static void Run(int32_t supportType, SequenceCallback callback);
};

}  // namespace game
