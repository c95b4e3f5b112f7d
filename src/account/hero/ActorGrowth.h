#pragma once

#include "account/economy/Deal.h"

namespace game {

struct ActorAttrData;
struct SkillData;

/// How a hero grows. For each way there is a question, whether anything but the price stands in the way, and the step itself.
///
/// The server asks and takes the step before it answers, the client asks before it sends and takes the step after the answer. What a step
/// costs can be learned by taking it with a copy of the hero.
class ActorGrowth {
public:
    /// The key of the words that tell why not. Null: nothing stands in the way; empty: no screen offers it, so there are no words.
    using Obstacle = const char*;
    static constexpr Obstacle NotOffered = "";

    // ---- levels, by Polish ----
    static Obstacle ToUsePotions(const ActorSchema& hero, const GameResources& potions);
    /// Screens pay and raise at once, and send what was used later: its `counts` follow when the server has agreed.
    static Deal UsePotions(const ActorSchema& hero, const GameResources& potions);
    /// All the Polish in the bag leads to his next level.
    static bool HasPolishFor(const ActorSchema& hero, const TeamSchema& team);

    // ---- refining, by the hero's own cards ----
    static Obstacle ToEnchant(const ActorSchema& hero);
    /// One at least, even if it can't be paid: the player is to learn what he lacks. Without `asMuchAsCanPay` no more than one row of
    /// cards.
    static int32_t CountEnchantments(const ActorSchema& hero, const TeamSchema& team, int64_t now, bool asMuchAsCanPay);
    static GameResources GetEnchantCosts(const ActorSchema& hero, int32_t times);
    /// Cards that refine him up to the next star, if none of them counts for more.
    static int32_t CountCardsToRefine(const ActorSchema& hero);
    struct Enchantment {
        Deal deal;              // pays for those that were needed, and gives the experience
        List<int32_t> results;  // of each, an EnchantSuccessType
    };
    static Enchantment Enchant(const ActorSchema& hero, int32_t maxTimes, int32_t seed);

    // ---- stars ----
    static Obstacle ToEvolve(const ActorSchema& hero);
    static Deal Evolve(ActorSchema& hero);

    // ---- skills and attributes ----
    /// What he is at heart: Anger and Friendship grow on their own page, and take no cards.
    static bool IsOfCharacter(const SkillData& skill);
    static Obstacle ToLevelUpSkill(const ActorSchema& hero, int32_t skillId, int32_t count);
    static Deal LevelUpSkill(ActorSchema& hero, int32_t skillId, int32_t count);
    static Obstacle ToLevelUpAttr(const ActorSchema& hero, int32_t attrType, const TeamSchema& team);
    static Deal LevelUpAttr(ActorSchema& hero, int32_t attrType);
    static int32_t GetAttrLevel(const ActorSchema& hero, const ActorAttrData& data);

    // ---- the runes that the hero can carry ----
    static Obstacle ToLevelUpRuneCost(const ActorSchema& hero);
    static Deal LevelUpRuneCost(ActorSchema& hero);

    // ---- awakening: some steps are won in a battle, for which the temple has to be open; the others are only paid ----
    static Obstacle ToOpenTemple(const ActorSchema& hero, const TeamSchema& team);
    static Deal OpenTemple(ActorSchema& hero);
    static Obstacle ToLevelUpAwakening(const ActorSchema& hero, const TeamSchema& team);
    static Deal LevelUpAwakening(ActorSchema& hero);
    /// The stage of the battle for the next step; 0: there is none, or the temple is shut.
    static int32_t GetAwakeningStage(const ActorSchema& hero);
    static Deal WinAwakening(ActorSchema& hero);
    /// To the top of everything below the ticket's awakening level.
    static Obstacle ToUseGrowTicket(const ActorSchema& hero, int32_t itemType);
    static Deal UseGrowTicket(ActorSchema& hero, int32_t itemType);

    // ---- awakening skills: one in each place, and one of each category ----
    static Obstacle ToSelectAwkSkill(const ActorSchema& hero, int32_t sid, int32_t type);
    /// The one that would have to leave another place.
    static Ptr<AwkSkillSchema> FindAwkSkillInTheWay(const ActorSchema& hero, int32_t sid, int32_t type);
    static void SelectAwkSkill(ActorSchema& hero, int32_t sid, int32_t type);
    static Obstacle ToUnselectAwkSkill(const ActorSchema& hero, int32_t sid);
    static void UnselectAwkSkill(ActorSchema& hero, int32_t sid);
};

}  // namespace game
