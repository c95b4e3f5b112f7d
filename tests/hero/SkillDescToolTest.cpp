/*
 * Checks how skill texts are put together from templates, number rows and localized words. The
 * fixture supplies two small skills, one race and a handful of texts, and its tests compare
 * finished strings with the markup taken off where colours would get in the way. The last test
 * leaves the fixture behind and runs the texts of the whole game through the same parser, looking
 * for marks of a failed lookup.
 */
#include "account/hero/SkillDescTool.h"

#include "data/SkillRecords.h"
#include "data/tables/ColorTable.h"
#include "engine/text/TextLayout.h"
#include "tests/data/GameData.h"
#include "tests/text/GameTexts.h"

namespace game {
namespace {

// Skill 7 carries one operation of each kind that the templates ask for, with growth per level
// beside the base value. Its second buff has a negative amount and keepTime -1, for the sign and
// for a buff without end. Skill 8 has a single heal and serves as the skill of another owner.
constexpr const char* skills = R"({"skillDataMap": {
    "7": {"type": 7, "tag": 1024, "rpRechargeAmount": 4, "opGroups": [{
        "damageOp": [{"damageType": 2, "damageWeight": 150, "damageInc": 10}],
        "addBuffOp": [{"fixAmount": 5, "amountInc": 0.5, "keepTime": 2500, "keepTimeInc": 500}, {"fixAmount": -5, "amountInc": -0.5, "keepTime": -1}],
        "healOp": [{"amount": 12.345, "amountType": 2}],
        "reduceCooldownOp": [{"targetSkill": 0, "amount": 1.5}]}],
        "autoUseConstraints": [{"cond": 1, "condCompareValue": 30, "selfCooltime": 8}]},
    "8": {"type": 8, "tag": 3145728, "opGroups": [{"healOp": [{"amount": 10, "amountInc": 1}]}]}}})";

class SkillTexts : public testing::Test {
protected:
    // Race 3 starts with skill 8 at level 2, which is the level used when an owner has no entry of
    // his own for that skill.
    const GameData data{{"SkillBalanceData", skills},
                        {"ActorBalanceData", R"({"raceDataMap": {"3": {"type": 3, "actorSkillList": [{"skillType": 8, "level": 2}]}}})"}};
    // Texts may hold templates themselves: the one behind Burn is filled in after it is inserted,
    // while Loop names itself and must end in NULL instead of running on.
    const GameTexts texts{R"({"code.skilldesctool.16": "magic", "SkillAbilSubStr_Infinity": "for good", "SkilAbilSubStr_AllSkills": "all",
        "SkillAbilSubStr_Burn": "burns for <op[0].buff[0].keeptime> s", "Loop": "<#Loop>x", "SkillAbil_7": "Hits <op[0].dmg[0].weight:%>, <op[0].buff[1].amount>, <op[0].buff[0].amount>",
        "SkillConditionType_HpRate": "below {0}%", "ActorName_3": "Tilla", "code.skilldesctool.27": "{0}'s friendship",
        "code.skilldesctool.1": "Passive", "SkillName_7": "Kindle", "SkillName_8": "Mend"})"};

    /// Without its colours.
    static String Told(const char* text, int32_t level, const SkillOwner* owner = nullptr) {
        // Skill 7 is the one being told, so templates without a skill[...] prefix read its rows.
        return StripMarkup(SkillDescTool::ParseSkillDesc(text, owner, 7, level).View());
    }
};

TEST_F(SkillTexts, NumbersStandWhereTheirNamesDo) {
    // Values grow from level 1: weight 150 with 10 a level makes 150 + 2 * 10 = 170 at level 3,
    // and a keepTime of 2500 ms with 500 a level makes 3.5 s. Level 0 gives 0.0, not the 4.5 that
    // the same sum would yield. An amount shows its sign, a rawamount drops it, and 12.345 is
    // rounded to 12.35. Tags are read without regard to case.
    const struct {
        const char* text;
        int32_t level;
        const char* told;
    } cases[] = {
        {"Hits for <op[0].dmg[0].weight:%>!", 3, "Hits for 170.0%!"},
        {"<OP[0].DMG[0].Type>", 1, "magic"},
        {"<op[0].buff[0].amount>", 1, "+5.0"},
        {"<op[0].buff[0].amount>", 0, "0.0"},
        {"<op[0].buff[0].keeptime>", 3, "3.5"},
        {"<op[0].buff[1].keeptime>", 1, "for good"},
        {"<op[0].buff[1].amount> <op[0].buff[1].rawamount>", 1, "-5.0 5.0"},
        {"<op[0].heal[0].amount:Pts>", 1, "+12.35Pts"},
        {"<op[0].reducecooldown[0].skillname>", 1, "all"},
        {"<rprecharge.amount>", 1, "+4.0"},
        {"<autouse[0].cond>, <autouse[0].selfcooltime>", 1, "below 30%, 8.0"},
        {"It <#Burn>.", 1, "It burns for 2.5 s."},
        // What names nothing is seen; the rest is told all the same.
        {"a <op.dmg[0].weight> b", 1, "a NULL b"},
        {"a <op[0].dmg[x].weight> b", 1, "a NULL b"},
        {"a <op[0].dmg[0].colour> b", 1, "a NULL b"},
        // What makes no sense leaves nothing to tell.
        {"a <op[5].dmg[0].weight> b", 1, "NULL"},
        {"a <autouse.cond>", 1, "NULL"},
        {"a <op[0", 1, "NULL"},
        {"a <skill[8].op[0].heal[0].amount>", 1, "NULL"},  // of nobody
        {"<#Loop>", 1, "NULL"},
    };
    for (const auto& c : cases) EXPECT_EQ(Told(c.text, c.level), c.told) << c.text;
}

TEST_F(SkillTexts, OtherSkillsCountAtTheLevelThatTheirOwnerHas) {
    // Race 3 without skills of his own: level 2 comes from the race row, so 10 + 1 = 11.
    SkillOwner tilla(3);
    const char* text = "<skill[8].op[0].heal[0].rawamount>";
    EXPECT_EQ(Told(text, 1, &tilla), "11.0") << "as her race begins";
    // A known skill is one number, the type in the upper 32 bits and the level in the lower. The
    // cast must come before the shift, or 8 would be shifted out of a 32-bit int. Level 4 gives 10
    // + 3 = 13 and overrides the race row.
    tilla.skills.push_back(int64_t(8) << 32 | 4);
    EXPECT_EQ(Told(text, 1, &tilla), "13.0");
    // Race 4 has no row, so the heal is told at its base value. That differs from having no owner
    // at all, which gives NULL.
    const SkillOwner stranger(4);
    EXPECT_EQ(Told(text, 1, &stranger), "10.0");
}

TEST_F(SkillTexts, WhatGrowsIsShownAsARange) {
    // From level 1 to 10 the weight goes from 150 to 150 + 9 * 10 = 240. The buffs end at -9.5 and
    // +9.5, but in a range the second number stands without its sign.
    EXPECT_EQ(StripMarkup(SkillDescTool::BuildSkillMinMaxAbilDesc(nullptr, 7, 1, 10).View()),
              "Hits 150.0 ~ 240.0%, -5.0 ~ 9.5, +5.0 ~ 9.5");
    // Gains keep the sign on both sides of the arrow, unlike the range above.
    EXPECT_EQ(StripMarkup(SkillDescTool::BuildSkillGains(nullptr, 7, 1, 2).View()), "Hits 150.0 → 160.0%, -5.0 → -5.5, +5.0 → +5.5");
    EXPECT_EQ(SkillDescTool::BuildSkillGains(nullptr, 7, 2, 2), "") << "nothing changes";
    // There is no text SkillDesc_7, and a missing description is simply empty; a missing ability
    // text comes back as its key, as the next check shows.
    EXPECT_EQ(SkillDescTool::BuildSkillDesc(nullptr, 7, 1), "");
    EXPECT_EQ(SkillDescTool::BuildSkillAbilDesc(nullptr, 9, 1), "SkillAbil_9");
}

TEST_F(SkillTexts, NamesSayWhoseSkillItIsAndHowItWorks) {
    EXPECT_EQ(SkillDescTool::BuildSkillName(7, 3, false), "Kindle");
    EXPECT_EQ(SkillDescTool::BuildSkillName(7, 3, true),
              "[" + ColorTable::GetColorHexRGB(ColorType::SkillNamePrefix) + "][Passive][-] Kindle");
    // Skill 8 belongs to race 3, so the call with a level names it after that actor; the call
    // without one gives the plain name.
    EXPECT_EQ(SkillDescTool::BuildSkillName(8, 3, false), "Tilla's friendship");
    EXPECT_EQ(SkillDescTool::BuildSkillName(8, false), "Mend");
    EXPECT_EQ(SkillDescTool::BuildSkillName(99, 3, true), "SkillName_99");
    // No such text is loaded here, so the key itself comes back, in the spelling that is looked
    // up.
    EXPECT_EQ(SkillDescTool::BuildConditionName(ActorConditionType::Silence), "ActorAbility_Silience");
    EXPECT_EQ(SkillDescTool::BuildAbilityName(ActorAbilityType::AllDefRate), SkillDescTool::BuildAbilityName(ActorAbilityType::AllDef));
    EXPECT_EQ(SkillDescTool::BuildAbilityName(ActorAbilityType::Reserved1), "");
    EXPECT_EQ(SkillDescTool::BuildStackName(ActorStackType::LillyStack), "");
}

TEST(SkillWords, EverySkillOfTheGameCanBeTold) {
    const GameData data = GameData::World();
    const GameTexts texts = GameTexts::World();
    std::map<int32_t, SkillOwner> owners;
    // Where several races share a skill, emplace keeps the first one found.
    for (const auto& [race, row] : ActorRows().raceDataMap)
        for (const auto& known : row->actorSkillList) owners.emplace(known->skillType, race);
    int told = 0;
    for (const auto& [type, skill] : SkillRows().skillDataMap) {
        for (const char* kind : {"SkillDesc_", "SkillAbil_", "SkillChain_", "SkillAutoUseCond_"}) {
            const String key = kind + std::to_string(type);
            // Few skills have all four kinds of text; those that are absent are no failure.
            if (!Localizer::Contains(key)) continue;
            const auto owner = owners.find(type);
            // Skills that no race starts with are told without an owner.
            const String text =
                SkillDescTool::ParseSkillDesc(Localizer::LT(key), owner != owners.end() ? &owner->second : nullptr, type, 1);
            // NULL marks a template that found no value, and a bare ActorAbility_ key a word
            // without a text.
            EXPECT_EQ(text.find("NULL"), text.npos) << key << ": " << text;
            EXPECT_EQ(text.find("ActorAbility_"), text.npos) << key << ": " << text;
            ++told;
        }
    }
    // Without this the test would also pass if no text were found at all.
    EXPECT_GT(told, 100);
}

}  // namespace
}  // namespace game
