/*
 * Describes the guide, helper speech and customer support records to the record system, together
 * with the names of the two guide enums. The lines name the fields of the structs in the header,
 * and HOLDS ties a number to its enum, as for a guide's type. Names and fields are repeated here
 * by hand, so a change in the header needs the same change here.
 */
#include "data/GuideRecords.h"

#include "engine/record/Record.h"

namespace game {

// Only names are listed; the numbers come from the enums in the header.
RECORD_ENUM(GuideCategoryType, All, Controls, AdventureAndMission, RaidAndPvp, Others)
RECORD_ENUM(GuideType, Squad, BattleControls_1, BattleControls_2, TeamInfo, Mission, Advent, Map, QuestChase, Inn, Alchemy, Cook,
            SpecialQuest, RozoSupport, Expedition, AdventMission, RainEntry, RaidPlaza, RaidOffice, Dominion, FlagPvp, StarMerc, Guild,
            Rune, Emoticon, Chance, GotChaShop, WhereCrystal, OpsRefine, PotentialRefine, EquipAwakening, EquipCraft, UseEquip,
            WorldTreasureBox, HeroRank, Friend, PastStory, ThemaMusic, SurvivalPvp, Coupon)
RECORD_OF(GuideBalanceData, BalanceData, guideGroupDatas, officialWebSiteUrlByLanguageMap, couponUrlRegionCodeMap, couponUrlLanguageCodeMap,
          helperSpeechGroups, firstSpeechWaitTime, nextSpeechTime, speechHoldingTime, regionsToShowShopPaymentAgree,
          regionsToShowWriteStoreReview)
RECORD_OF(CustomerSupportBalanceData, BalanceData, faqCategories, initialCategoryIndex, mailAddressKey, mailSubjectKey, mailBodyKey,
          couponUrl)
RECORD(GuideGroupData, HOLDS(category, GuideCategoryType), guideDatas)
RECORD(HelperSpeechGroupData, showLimitLevel, helperSpeechDataList)
RECORD(CustomerSupportFaqCategoryData, nameKey, items)
RECORD(GuideData, HOLDS(type, GuideType), disabledRegionList, urlByLanguage)
RECORD(HelperSpeechData, isGuideType, speechType)
RECORD(CustomerSupportFaqItemData, subjectKey)

}  // namespace game
