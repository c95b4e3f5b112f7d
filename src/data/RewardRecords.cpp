/*
 * Describes the reward, hero and item records to the record system and names the values of three
 * enums. Members stored as plain int32_t but meaning an enum are wrapped in HOLDS together with
 * that enum. The records nest: a RankRewardData holds RewardGenData rows, and these point to a
 * record for each kind of reward. The ItemSchema constructor gives every new item its own opChange
 * and potenEnc, so both start out non-null.
 */
#include "data/RewardRecords.h"

#include "data/CommonRecords.h"
#include "engine/record/Record.h"

namespace game {

// The values have gaps (10 to 17, 31 to 34, 40 to 47, then 51), so a slot's number is not its
// place in this list: RuneMain is the tenth name but has the value 31.
RECORD_ENUM(EquipSlotType, None, NormalWeapon, BodyArmor, HeadArmor, SubArmor, Accessory, Treasure, ExcWeapon, Talisman, RuneMain, RuneSub1,
            RuneSub2, RuneSub3, ElStoneMain, ElStoneSub1, ElStoneSub2, ElStoneSub3, ElStoneSub4, ElStoneSub5, ElStoneSub6, ElStoneSub7, Pet)
RECORD_ENUM(GameResourceOpType, Reward, Cost, Nothing)
RECORD_ENUM(GameResourceTag, None, Hidden, OnlySweep, PerfectRank, LimitedRaidReward, EventBonusApplied, RozoBonusReward, ItemPick,
            CustomItemCost)

RECORD(GameResourceData, HOLDS(type, GameResourceType), HOLDS(tag, GameResourceTag), HOLDS(op, GameResourceOpType), stock, point, actor,
       item, gotchaId, raceAndCostume, guildSquare, guildMark, guildOrnament, chessActorCardRace, chessActorLevel, chessActorGotchaItemType,
       chessActorGotchaItemCount)
RECORD(RewardGenData, HOLDS(type, GameResourceType), HOLDS(tag, GameResourceTag), notSearchable, chance, constraint, stock,
       stockPriceIncRate, price, point, item, actor, gotcha, chessActorGotcha, raceAndCostume, guildSquare, guildMark, guildOrnament,
       groupInfo)
RECORD(RankRewardData, from, to, fromPercent, toPercent, rewardGens)
RECORD(ActorSchema, _id, teamId, race, costume, grade, level, exp, encLevel, encExp, proficiency, awkLevel, isTempleOpened, runeCostLv,
       skills, awkSkills, attrs, satiety, foodAbils, hiredCnt, helpCnt)
ItemSchema::ItemSchema() : opChange(std::make_shared<ItemOpChangeSchema>()), potenEnc(std::make_shared<ItemPotentialEnchantSchema>()) {}
// ActorSchema's list above leaves out presetEquips, so what a hero wears is recorded on the item's
// side: actorId names the wearer, and each entry of slots pairs a preset with a slot.
RECORD(ItemSchema, _id, teamId, actorId, guildId, type, heroes, heroBonus, setBonus, grade, rarity, level, exp, awkLevel, awkMileage, count,
       slots, ops, sks, opChange, potenEnc, locked)
RECORD(RewardGenConstraintData, reqRaceType)
RECORD(PointRewardGenData, min, max, raceType)
RECORD(ItemRewardGenData, HOLDS(itemType, ItemType), HOLDS(potentialTableType, ItemPotentialTableType), itemGradeChances, itemRarityChances,
       itemAwkLevelChances, itemLevelRanges, heroNums, fixedHeroBonusType, fixedHeroes, numMin, numMax, randSeed, fixedOpVal)
RECORD(ActorRewardGenData, actor)
RECORD(GotchaRewardGenData, HOLDS(showType, GotchaShowType), gotchaId)
RECORD(ChessActorGotchaRewardGenData, gotchaItemType, gotchaItemCount)
RECORD(SkillSchema, level, sid)
RECORD(AwkSkillSchema, sid, type)
RECORD(ActorAttrSchema, type, level)
RECORD(FoodAbilitySchema, abilType, amount)
RECORD(ItemSlotSchema, preset, HOLDS(slot, EquipSlotType))
RECORD(ItemOpChangeSchema, dur, chargeCnt, changedOps, useMileage, lastTargetIdx, fixedIdx, mileage)
RECORD(ItemPotentialEnchantSchema, dur, chargeCnt)
RECORD(ItemLevelRangeData, chance, levelRange)

}  // namespace game
