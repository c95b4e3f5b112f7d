/*
 * Checks what worn items do for a hero: abilities, skills, set bonuses, stones and battle power. A
 * small balance table with round numbers replaces the real one, so every expected value can be
 * worked out by hand. Wear puts items on the shared hero, and Ability then sets the parameters up
 * anew from him and reads one value, so each question sees what is worn at that moment.
 */
#include "account/hero/ActorPower.h"
#include "account/hero/ActorSchemaUtil.h"
#include "account/item/ItemSchemaUtil.h"
#include "battle/rules/actor/ActorParameter.h"
#include "data/Global.h"
#include "data/RewardRecords.h"
#include "tests/data/GameData.h"

namespace game {
namespace {

using Util = ItemSchemaUtil;
using Category = ItemBuffOpCategoryType;

/// Coats 5001 give strength, charms 21001 a skill, el-stones 8001 (main) and 8002 stamina; set 7 gives resistance.
class EquipmentTest : public testing::Test {
protected:
    const GameData data{
        {"ActorBalanceData",
         R"({"raceDataMap": {"3": {"type": 3, "damageType": 1, "bornStrWeight": 1, "bornResWeight": 1, "bornIntWeight": 1, "actorSkillList": [{"skillType": 31, "level": 3}]}}})"},
        {"SkillBalanceData", R"({"skillDataMap": {"31": {"skillId": 1, "maxLevel": 9}}})"},
        {"BattleBalanceData", R"({"hpPerStamina": 10, "atkPerStr": 1, "phyDefPerRes": 1, "magDefPerInt": 1,
            "itemBP_OperationPtPerRarity": [100, 200, 300], "minBornAbilityHpWeight": 0.1, "maxBornAbilityHpWeight": 3})"},
        {"ItemBalanceData", R"({"itemSetBonusPotential": 1000, "itemElStonePotential": 1000, "itemBuffStepDatas": [{"weight": 1}],
            "itemRarityStepDatas": [{"weight": 0}, {"weight": 1}, {"weight": 2}, {"weight": 3}, {"weight": 4}, {"weight": 5}],
            "talismanSkillLevelRangeByRarity": [{"x": 1, "y": 10}], "itemTalismanBonusMap": {"9": {"bonusType": 9, "talismanOp": {"skillType": 55}}},
            "itemSetBonusMap": {"7": {"bonusType": 7, "buffOps": [{"abilityType": 3, "amountBase": 10}, {"abilityType": 3, "amountBase": 100},
                {"abilityType": 3, "amountBase": 1000}, {"abilityType": 3, "amountBase": 10000}]}},
            "itemElStoneBonusDatas": [{"itemType": 8002, "buffOps": [{"abilityType": 0, "amountBase": 5}]}],
            "itemDataMap": {"5001": {"itemType": 5001, "kindType": 2, "buffOps": [{"groupId": 0, "abilityType": 1, "amountBase": 20}]},
                "21001": {"itemType": 21001, "kindType": 4, "talismanBonusType": 9}, "8001": {"itemType": 8001, "kindType": 36},
                "8002": {"itemType": 8002, "kindType": 37}}})"}};
    // Shared by a whole test, so items put on earlier stay on and add up.
    const Ptr<ActorSchema> hero = FromJson<ActorSchema>(R"({"_id": "A", "race": 3, "grade": 1, "level": 1})");

    Ptr<ItemSchema> Wear(int32_t type, int32_t slot, int32_t rarity = 1, List<int32_t> ops = Empty, int32_t set = 0) {
        const auto item = std::make_shared<ItemSchema>();
        item->_id = std::to_string(type) + "-" + std::to_string(slot);
        item->type = type;
        item->rarity = rarity;
        item->level = 1;
        item->ops = std::move(ops);
        item->setBonus = set;
        // Slot 0 means the item is made but not put on, for tests that only ask about it.
        if (slot != 0) EXPECT_TRUE(ActorSchemaUtil::SetEquipItemToActor(*hero, slot, item, nullptr, 0));
        return item;
    }
    // Each call replaces the former setup, so whatever is read from the parameter afterwards, such
    // as the skill list, belongs to the flags of the last call.
    float Ability(ActorAbilityType type, int32_t flags = ActorParameterBase::All) {
        ActorParameterBase::SetupParam param;
        param.applyFlag = flags;
        parameter.Setup(hero, param);
        return parameter.GetFinalAbility(type);
    }
    ActorParameterBase parameter;
    // The highest roll that fits into 16 bits, for the first group of operations.
    const int32_t strong = Util::MakeOpVal(Category::Default, 0, 65535);
};

TEST_F(EquipmentTest, GivesAbilitiesAndSkills) {
    const auto coat = Wear(5001, 11, 2, {strong});
    const auto charm = Wear(21001, 17);
    // The first entry is for race 3, the hero's own, and adds 2 levels; the one for race 4 must
    // not count.
    charm->sks = {Util::MakeItemSkillOpVal(3, 1, 2), Util::MakeItemSkillOpVal(4, 1, 5)};
    // A roll in the middle of the range: of the levels 1 to 10 it gives 5.
    charm->ops = {Util::MakeOpVal(Category::Default, 0, 32768)};
    // The base of 20 times the weight of rarity 2, which is 2.
    EXPECT_EQ(Ability(ActorAbilityType::Str), 40);
    EXPECT_EQ(Ability(ActorAbilityType::Str, ActorParameterBase::Runes), 0);
    // Asked only for its setup: the call before left the equipment out, and its skills with it.
    Ability(ActorAbilityType::Str);
    // Skill 31 is the hero's own at level 3 plus the charm's 2; skill 55 comes from the charm's
    // bonus 9.
    EXPECT_EQ(parameter.SkillList(), (List<int64_t>{Global::MakeLong(31, 5), Global::MakeLong(55, 5)}));
}

TEST_F(EquipmentTest, SetsGiveMoreWithEveryPiece) {
    const struct {
        int32_t slot, rarity;
        float resistance;
    } pieces[] = {{11, 5, 0}, {12, 3, 30}, {13, 4, 40 + 300}};  // always as strong as the second, the third best
    for (const auto& piece : pieces) {
        Wear(5001, piece.slot, piece.rarity, Empty, 7);
        EXPECT_EQ(Ability(ActorAbilityType::Res), piece.resistance) << piece.slot;
    }
}

TEST_F(EquipmentTest, SmallStonesNeedTheLargeOne) {
    // The bonus of 5 stamina is on the small stone from the start but sleeps until a main stone
    // sits in slot 40.
    Wear(8002, 41, 1, {Util::MakeOpVal(Category::ElStoneBonus, 0, 0)});
    EXPECT_EQ(Ability(ActorAbilityType::Stm), 0);
    Wear(8001, 40);
    EXPECT_EQ(Ability(ActorAbilityType::Stm), 5);
}

TEST_F(EquipmentTest, TellsWhatAnItemWouldAddAndLeavesTheHeroAsHeIs) {
    const auto weak = Wear(5001, 0, 1, {strong}), good = Wear(5001, 0, 3, {strong});
    const int32_t little = ActorPower::current->SimulateItemBattlePower(*weak, *hero, 0, 15);
    EXPECT_GT(little, 100) << "its own hundred, and strength";
    Wear(5001, 11, 2, {strong});
    EXPECT_EQ(ActorPower::current->SimulateItemBattlePower(*weak, *hero, 0, 15), little) << "what is worn there doesn't count";
    EXPECT_GT(ActorPower::current->SimulateItemBattlePower(*good, *hero, 0, 15), little);
    // The simulation has to put the item on to measure it; afterwards only the coat worn before
    // may be left, and the item must not think itself worn.
    EXPECT_EQ(hero->GetPresetEquips(0)->size(), 1u);
    EXPECT_FALSE(weak->IsEquipped());
    EXPECT_EQ(ActorPower::current->SimulateItemBattlePower(ItemSchema(), *hero, 0, 15), 0);
}

}  // namespace
}  // namespace game
