/*
 * Holds the operator's data for the in-game guide, the helper's speeches and the customer support
 * page. Guides are sorted into groups by category, speeches into groups with a level limit, and
 * support questions into categories. The lists and maps keyed by region or language decide what a
 * player gets to see, and GuideUtil reads several of them with its own fallback rules.
 */
#pragma once

#include "core/RecordBasics.h"
#include "data/CommonRecords.h"
#include "data/Enums.h"

namespace game {

struct CustomerSupportFaqCategoryData;
struct CustomerSupportFaqItemData;
struct GuideData;
struct GuideGroupData;
struct HelperSpeechData;
struct HelperSpeechGroupData;

enum class GuideCategoryType : int32_t { All, Controls, AdventureAndMission, RaidAndPvp, Others };
// The pointer only selects the overload by its type, so a null pointer will do.
const EnumType* EnumNames(const GuideCategoryType*);

// Numbered from 0 without gaps, Squad being 0 and Coupon 38. A new entry in the middle would shift
// all later numbers and change the meaning of stored ones.
enum class GuideType : int32_t {
    Squad,
    BattleControls_1,
    BattleControls_2,
    TeamInfo,
    Mission,
    Advent,
    Map,
    QuestChase,
    Inn,
    Alchemy,
    Cook,
    SpecialQuest,
    RozoSupport,
    Expedition,
    AdventMission,
    RainEntry,
    RaidPlaza,
    RaidOffice,
    Dominion,
    FlagPvp,
    StarMerc,
    Guild,
    Rune,
    Emoticon,
    Chance,
    GotChaShop,
    WhereCrystal,
    OpsRefine,
    PotentialRefine,
    EquipAwakening,
    EquipCraft,
    UseEquip,
    WorldTreasureBox,
    HeroRank,
    Friend,
    PastStory,
    ThemaMusic,
    SurvivalPvp,
    Coupon
};
const EnumType* EnumNames(const GuideType*);

struct GuideBalanceData : BalanceData {
    List<Ptr<GuideGroupData>> guideGroupDatas = Empty;
    // Keyed by language name. The entry "Default" serves languages without one of their own; with
    // neither, the result is empty.
    Dict<String, String> officialWebSiteUrlByLanguageMap = Empty;
    // A region that is absent here gets the code -1.
    Dict<String, int32_t> couponUrlRegionCodeMap = Empty;
    Dict<String, String> couponUrlLanguageCodeMap = Empty;
    List<Ptr<HelperSpeechGroupData>> helperSpeechGroups = Empty;
    float firstSpeechWaitTime = 0;
    float nextSpeechTime = 0;
    float speechHoldingTime = 0;
    List<String> regionsToShowShopPaymentAgree = Empty;
    // A list of regions to include: left empty, the review prompt shows nowhere.
    List<String> regionsToShowWriteStoreReview = Empty;

    static const RecordType Type;
};

struct CustomerSupportBalanceData : BalanceData {
    List<Ptr<CustomerSupportFaqCategoryData>> faqCategories = Empty;
    int32_t initialCategoryIndex = 0;
    String mailAddressKey;
    String mailSubjectKey;
    String mailBodyKey;
    String couponUrl;

    static const RecordType Type;
};

struct GuideGroupData {
    // A GuideCategoryType; the initial 0 is All.
    int32_t category = 0;
    List<Ptr<GuideData>> guideDatas;

    static const RecordType Type;
};

struct HelperSpeechGroupData {
    int32_t showLimitLevel = 0;
    List<Ptr<HelperSpeechData>> helperSpeechDataList;

    static const RecordType Type;
};

struct CustomerSupportFaqCategoryData {
    String nameKey;
    List<Ptr<CustomerSupportFaqItemData>> items;

    static const RecordType Type;
};

struct GuideData {
    // A GuideType. There is no entry for "none", so the initial 0 already means Squad.
    int32_t type = 0;
    // A list of regions to exclude, so an empty one leaves the guide enabled everywhere.
    List<String> disabledRegionList;
    Dict<String, String> urlByLanguage;

    static const RecordType Type;
};

struct HelperSpeechData {
    bool isGuideType = false;
    // Kept as a plain number: its RECORD line ties it to no enum.
    int32_t speechType = 0;

    static const RecordType Type;
};

struct CustomerSupportFaqItemData {
    String subjectKey;

    static const RecordType Type;
};

}  // namespace game
