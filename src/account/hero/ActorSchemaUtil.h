#pragma once

#include "data/RewardRecords.h"

namespace game {

class MersenneTwister;
struct TeamSchema;

/// What heroes wear, learn by awakening and gain by enchanting.
class ActorSchemaUtil {
public:
    /// Puts an item on. It leaves the team's bag unless the hero wears it already; the team may be null. False: the place is taken.
    static bool SetEquipItemToActor(ActorSchema& actor, int32_t slot, const Ptr<ItemSchema>& item, TeamSchema* team, int32_t presetIdx);
    /// The same, in place of what the preset has there.
    static bool ReplaceEquipItemOfActor(ActorSchema& actor, int32_t slot, const Ptr<ItemSchema>& item, TeamSchema& team, int32_t presetIdx);
    /// Takes it off in that preset. It goes back to the bag once no preset has it. False: the preset doesn't have it.
    static bool RemoveEquipItemFromActor(ActorSchema& actor, const ItemSchema& item, TeamSchema* team, int32_t presetIdx);
    /// Takes it off wherever the hero wears it, because it is used up or sold.
    static void RemoveFromAllPresets(ActorSchema& actor, std::string_view itemId);

    /// What counts in a preset: its own items, and those of preset 0 for each group (equipment, runes, el-stones, pet) that it lacks.
    static List<Ptr<ItemSchema>> BuildItemListForPreset(const ActorSchema& actor, int32_t presetIdx, bool canUseDefaultEquips,
                                                        bool canUseDefaultRunes, bool canUseDefaultElStones, bool canUseDefaultPets);
    static int32_t CalcCurRuneCost(const ActorSchema& actor, int32_t presetIdx);
    /// Whether wearing the rune, in place of `replacementTarget` if there is one, asks too much of the hero.
    static bool IsOverCost(const ItemSchema& item, const ItemSchema* replacementTarget, const ActorSchema& actor, int32_t presetIdx);

    /// Those of `actorSchemas` that are not there yet follow.
    static List<Ptr<ActorSchema>> MergeActorSchemas(const List<Ptr<ActorSchema>>& sources, const List<Ptr<ActorSchema>>& actorSchemas);
    /// Adds the skills that come with an awakening level. False when there was nothing to add.
    static bool SetDefaultAwkSkills(int32_t raceType, int32_t awkLevel, List<Ptr<AwkSkillSchema>>& awkSkills);

    /// What each enchantment of a row yields (EnchantSuccessType). The server draws the same from the same generator.
    static List<int32_t> MakeEnchantActorResults(const ActorSchema& actor, int32_t maxEnchantableTimes, int32_t& incEnchantExp,
                                                 MersenneTwister& random);

    /// Turns a copy of a hero into one that has nothing but an attribute's level.
    static void MakeForAttrPreview(ActorSchema& actor, int32_t attrType, int32_t level);
    static int32_t CalcBattlePower(const ActorSchema& actor, int32_t presetIdx, int32_t equipPresetApplyFlag);
    static int32_t CalcMaxHp(const ActorSchema& actor, const List<int32_t>& extraBuffOps, float additionalHpRate);
};

}  // namespace game
