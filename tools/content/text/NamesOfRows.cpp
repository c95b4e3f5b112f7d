/*
 * Compares the rows of the game's data with the texts that name them, in both directions. The
 * table of families says how a member's value becomes text keys; CheckNamesOfRows walks the source
 * rows and the story with one visitor and reports each key that Localizer lacks. It then goes
 * through the given keys and reports numbered ones whose family neither list knows. Localizer must
 * hold the texts before the call, or the keys asked for count as missing.
 */
#include "tools/content/text/NamesOfRows.h"

#include <algorithm>
#include <map>
#include <sstream>

#include "account/adventure/AdventureCoreData.h"
#include "data/AchievementRecords.h"
#include "data/ItemRecords.h"
#include "data/MissionRecords.h"
#include "data/Purses.h"
#include "text/Localizer.h"
#include "tools/content/data/SourceRows.h"
#include "tools/content/data/Story.h"

using namespace engine;

namespace content {
namespace {

using game::Localizer;

/// What the rows of one kind are called: "#" in a key is the member's value, "@" the name that this number has in the program. A "?" behind
/// a key: nobody misses it.
struct Family {
    // `keys` holds patterns parted by spaces, each with one mark to replace. A family with "@"
    // must also set `names` and have a numeric member, because KeyOf calls the one and converts
    // the other without asking.
    const char *record, *member, *keys;
    const EnumType* (*names)() = nullptr;
    const char* unnamed = "";  // rows that no page names
};

// A record may stand here several times, once for each member that leads to a text. A bare "#"
// means that the value is itself the whole key. Records and members are given as strings, so a
// wrong one shows only when the check runs.
const Family families[] = {
    {"AchievementSetData", "type", "AchievementSetName_@ AchievementSetDesc_@", EnumTypeOf<game::AchievementSetType>},
    {"AdventureAreaData", "areaId", "WorldAreaName_# AdvSign_#?"},
    {"AwkSkillCategoryData", "type", "AwkSkillCategoryName_# AwkSkillCategoryDesc_#"},
    {"CashShopAccumEventData", "eventType", "CashShopAccumEventName_# CashShopAccumEventDesc_#"},
    {"CashShopProductData", "dispDesc1", "#"},
    {"CashShopProductData", "dispDesc2", "#"},
    {"CashShopProductData", "dispDesc3", "#"},
    {"CashShopProductData", "dispName", "#"},
    {"CashShopProductData", "dispPrice", "StorePrice_#?"},
    {"ChessGotchaData", "id", "ChessGotchaName_#"},
    {"ChessSkillData", "type", "ChessSkillName_# ChessSkillDesc_#"},
    {"CountryData", "code", "CountryName_#?"},
    {"CouponData", "msg", "#"},
    {"CouponData", "title", "#"},
    {"EquipCollectionCategoryData", "collectionRateKey", "#"},
    {"EquipCollectionTabData", "tabNameKey", "#"},
    // Gifts of the day and the draws behind two banners show what is in them.
    {"GotchaData", "gotchaId", "GotchaName_# GotchaDesc_# GotchaSubDesc_#? GotchaTag_#?", nullptr, "801 802 803 50021 50022 60001"},
    {"GuildMarkData", "type", "GuildMarkName_# GuildMarkDesc_#"},
    {"GuildOrnamentData", "type", "GuildOrnamentName_# GuildOrnamentDesc_#"},
    {"GuildSquareData", "type", "GuildSquareName_# GuildSquareDesc_# GuildSquarePlaceDesc_#"},
    {"InnInteractionData", "type", "InnInteraction_#"},
    {"ItemData", "kindType", "ItemKindDesc_@", EnumTypeOf<game::ItemKindType>},
    {"ItemData", "shapeType", "ItemShapeName_@", EnumTypeOf<game::ItemShapeType>},
    {"ItemExclusiveBonusData", "bonusType", "ExclusiveBonusName_#"},
    {"ItemHeroBonusData", "bonusType", "ItemHeroBonusName_#"},
    {"JumpingEventData", "type", "JumpingEventName_# JumpingEventDesc_#"},
    {"ManorData", "type", "ManorDefenseManorName_#"},
    {"MercenaryData", "raceType", "ManorDefenseMercenaryDesc_#"},
    {"MissionData", "missionType", "MissionType_@ MissionDesc_@", EnumTypeOf<game::MissionType>},
    {"QuestGroupData", "name", "QuestGroup_#?"},
    {"RaceData.CostumeData", "costumeType", "CostumeType_#? CostumeDesc_#?"},
    {"RaidCardData", "type", "RaidTitle_# RaidDesc_#"},
    {"RozoSupportData", "supportType", "RozoSupportName_# RozoSupportDesc1_# RozoSupportDesc2_# RozoSupportDesc3_#"},
    {"SeasonPassData", "type", "SeasonPassName_#"},
    {"ShopData", "shopType", "commonstring.word.ShopType_#"},
    {"ShopRewardGroupData", "groupKey", "ShopRewardGroupName_#"},
    {"SpecialDailyRewardData", "type", "SpecialDailyRewardName_# SpecialDailyRewardDesc_#"},
    {"SpecialGotchaGroupData", "gotchaIds", "GotchaSubTitle_#"},
    {"SpecialGotchaGroupData", "groupId", "SpecialGotchaGroupName_#"},
    {"SpecialGrowRewardData", "type", "SpecialGrowRewardName_# SpecialGrowRewardDesc_#"},
    {"SpecialQuestPackData", "questPackType", "SpecialQuestName_# SpecialQuestDesc_# SpecialQuestSubTitle_#"},
    {"TowerData", "raceType", "ManorDefenseTowerDesc_#"},
    // Open from the first day, so that nobody reads that they open.
    {"UnlockData", "id", "UnlockContentName_# UnlockContentDesc_#", nullptr, "20100 30400 30600 33000"},
};

/// Families whose numbers aren't those of one list of rows, or whose names others look for (CheckTexts.cpp).
constexpr std::string_view others =
    " AIAggressionDesc AIAggressionName AITargetDesc AITargetName AchievementDesc AchievementName ActorAttrName ActorDesc ActorDialogue"
    " ActorName ActorNickname ActorShortStory ActorStory ActorSubName AdvLit AdvWait AdventMissionDifficulty AlchemyPointDesc"
    " ChessLeagueTier CutsceneChapter CutsceneChapterOrder EssenceKindName EventGotchaDesc EventGotchaDesc2 EventGotchaName EventShopDesc"
    " EventShopEnd EventShopName FlagPvpPromotion FlagPvpTier FoodCategoryName FoodName GameModeType GameResourceDesc GameResourceName "
    "GlobalBuffTargetName"
    " GotchaGuaranteeDesc GuildDescPreset ItemDesc ItemGrade ItemName ItemNamePrefix ItemRarity ItemRuneKindType LoadingBgActorDesc"
    " MiniGameName MonthlyShopSlotName NormalMissionDifficulty QuickChat RozoSupportBuffContents SkillAbil SkillAutoUseCond SkillDesc"
    " SkillDialogue SkillName SkillUse SubQuest SubQuestDesc TeamDescPreset Tip TournamentNextRoundName TowerSkillDescLeft"
    " TowerSkillDescRight UsedSquadDesc WorldPointName commonstring.word.adventureDegree ui.battle.hurt ";

/// The values of a member: one, or those of a list.
std::vector<std::string> ValuesOf(const Type& type, const void* value) {
    if (type.kind == Kind::Int32) return {std::to_string(*static_cast<const int32_t*>(value))};
    if (type.kind == Kind::String) return {std::string(static_cast<const String*>(value)->View())};
    std::vector<std::string> values;
    // Lists are taken apart recursively: one with 7 and 9 gives "7" and "9". The test of the kind
    // comes first because `type.list` is wanted for lists alone. A member of any other kind yields
    // no values, and its family then checks nothing.
    for (size_t i = 0; type.kind == Kind::List && i < type.list->size(value); ++i)
        for (std::string& one : ValuesOf(*type.element, type.list->at(const_cast<void*>(value), i))) values.push_back(std::move(one));
    return values;
}

/// Nobody reads such a key: the value has no name of its own, or the row has none at all.
std::string KeyOf(std::string_view pattern, const std::string& value, const Family& family) {
    std::string key(pattern);
    // The position is used untested, so each pattern needs a "#" or "@". Only the first one is
    // replaced.
    const size_t at = key.find_first_of("#@");
    // "MissionType_@" with the value 2 asks the enum for the name of 2 and puts that in;
    // "ShopType_#" with 2 becomes "ShopType_2". A null or empty name gives an empty key, which the
    // caller skips.
    const char* name = key[at] == '@' ? family.names()->NameOf(std::stoi(value)) : value.c_str();
    return name && *name ? key.replace(at, 1, name) : std::string();
}

// Compares whole words. A plain search would find "500" inside "50021" and excuse a row that isn't
// listed.
bool Names(std::string_view words, std::string_view word) {
    std::istringstream in{std::string(words)};
    for (std::string one; in >> one;)
        if (one == word) return true;
    return false;
}

}  // namespace

void CheckNamesOfRows(const std::string& source, const std::set<std::string>& keys, std::set<std::string>& faults) {
    // The views and pointers refer to the constant table above, so nothing has to be copied.
    std::multimap<std::string_view, const Family*> byRecord;
    std::set<std::string, std::less<>> known;
    for (const Family& family : families) {
        // Tests the table itself, so that a renamed record or member is reported instead of going
        // unchecked. Only families that pass enter `byRecord`, which is why the visitor can
        // dereference FindMember. One that fails stays out of `known` too, so its numbered texts
        // may be reported further down.
        const RecordType* type = RecordType::Find(family.record);
        if (!type || !type->FindMember(family.member)) {
            faults.insert(std::string("NamesOfRows.cpp: there is no member ") + family.record + "." + family.member);
            continue;
        }
        byRecord.emplace(family.record, &family);
        std::istringstream patterns(family.keys);
        // Keeps what stands before the first underscore: "WorldAreaName_#" is known as
        // "WorldAreaName". Optional patterns are included, since their texts may exist even if
        // nobody misses them. A bare "#" is kept as it is and matches no family.
        for (std::string pattern; patterns >> pattern;) known.insert(pattern.substr(0, pattern.find('_')));
    }
    // Many rows can lead to the same key; it is reported once, at the first row that needs it.
    std::set<std::string> missing;
    const RecordVisitor look = [&](const RecordType& type, const void* record, const std::string& where) {
        // Yields all families of this record, or an empty range for a record that has none.
        const auto [begin, end] = byRecord.equal_range(type.name);
        for (auto at = begin; at != end; ++at) {
            const Family& family = *at->second;
            const Member& member = *type.FindMember(family.member);
            for (const std::string& value : ValuesOf(*member.type, member.In(record))) {
                if (Names(family.unnamed, value)) continue;
                std::istringstream patterns(family.keys);
                for (std::string pattern; patterns >> pattern;) {
                    // An optional pattern gives an empty key and so is never looked up.
                    const std::string key = pattern.ends_with('?') ? "" : KeyOf(pattern, value, family);
                    if (!key.empty() && !Localizer::Contains(key) && missing.insert(key).second)
                        faults.insert(where + ": there is no text " + key);
                }
            }
        }
    };
    std::vector<std::string> ignored;  // told by the checkers of rows and of the story
    SourceRows(source, ignored).EachRecord(look);
    // A story that can't be read comes back as null and is left out here; the rows have been
    // checked by then.
    if (const Ptr<game::AdventureCoreData> story = ReadStory(source, ignored)) {
        std::string where = "story";
        EachRecord(game::AdventureCoreData::Type, story.get(), where, look);
    }

    for (const game::Purse& purse : game::Purses) {
        const std::string number = std::to_string(int32_t(purse.type));
        const char* name = EnumTypeOf<game::GameResourceType>()->NameOf(int32_t(purse.type));
        // Each purse needs two texts, one under its number and one under its enum name. Where the
        // enum has no name for it, the number stands in the second key as well.
        for (const std::string& key : {"GameResourceName_" + number, "Error_NotEnough" + (name ? name : number)})
            if (!Localizer::Contains(key)) faults.insert("a company's purses (data/Purses.h): there is no text " + key);
    }

    // The other direction: a numbered text whose family is in neither list is one that nothing
    // here would miss if it were gone.
    for (const std::string& key : keys) {
        const size_t end = key.find('_');
        // Only keys with nothing but digits behind the first underscore count. "QuestGroup_12" is
        // looked at; "QuestGroup_", "QuestGroup_a" and "QuestGroup_1_2" are passed over.
        if (end == key.npos || end + 1 == key.size() || key.find_first_not_of("0123456789", end + 1) != key.npos) continue;
        const std::string family = key.substr(0, end);
        // The insert comes last and always succeeds when it is reached. It remembers the family,
        // so that forty texts of one unknown family make one fault, not forty.
        if (!known.contains(family) && !Names(others, family) && known.insert(family).second)
            faults.insert(key + ": tools/content/text/NamesOfRows.cpp doesn't say which rows are called so");
    }
}

}  // namespace content
