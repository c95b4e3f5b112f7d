/*
 * Builds the names, descriptions, speech and sprite names of heroes from their race, role, costume
 * and tag numbers. Most texts come from a key made of a kind of words and a number; several
 * methods first ask whether a key of the hero's own exists and fall back to a shared one or to an
 * empty text. Tags are bit masks, cut down to the wanted bits before they are turned into names.
 * Balance data is read for dummies and tag weights, and nothing is stored between calls.
 */
#include "account/hero/ActorDescTool.h"

#include "account/progress/AchievementDescTool.h"
#include "account/progress/QuestWords.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/StageRecords.h"
#include "text/Words.h"

namespace game {
namespace {

/// What a kind of words has for a race, as the texts are keyed: "ActorStory_12".
String OfRace(std::string_view words, int32_t raceType, bool replaceJosa = true) {
    return Localizer::LT(Format("{0}_{1}", words, raceType), replaceJosa);
}

// For race 12 and SpeechBalloon_Die this tries SpeechBalloon_Die_12 and then
// SpeechBalloon_Die_Common, so a race without words of its own still says something.
String OfRaceOrCommon(std::string_view words, int32_t raceType) {
    const String own = Format("{0}_{1}", words, raceType);
    return Localizer::LT(Localizer::Contains(own) ? own : Format("{0}_Common", words));
}

// Tries race and costume together, then the costume alone: CostumeType_12_3 before CostumeType_3.
// The second key is returned unchecked, so a caller that can do without the text has to ask for it
// again.
String KeyOfCostume(std::string_view words, int32_t raceType, int32_t costumeType) {
    const String own = Format("{0}_{1}_{2}", words, raceType, costumeType);
    return Localizer::Contains(own) ? own : Format("{0}_{1}", words, costumeType);
}

/// The names of the tags in `tags`, the lowest bit first.
List<String> TagNames(int32_t tags) {
    List<String> names = Empty;
    // The bit is unsigned so that it can run through all 32 places: shifted out of the highest, it
    // becomes 0 and ends the loop.
    for (uint32_t bit = 1; bit; bit <<= 1)
        if (uint32_t(tags) & bit) names.push_back(Localizer::LT(Format("RaceTag_{0}", RaceTag(bit))));
    return names;
}

// ShownTags keeps bits 1 to 10; bit 0 and whatever lies above bit 10 get no name in the list.
constexpr int32_t Elements = int32_t(RaceTag::AttrTagMask), ShownTags = 0x7FE;

}  // namespace

String ActorDescTool::GetActorName(int32_t raceType) {
    // Names can be asked for before the balance data is ready. The test for a dummy is then left
    // out and the plain name is returned.
    const ActorBalanceData* heroes = BalanceManager::IsReady() ? BalanceManager::GetActorBalanceData() : nullptr;
    const RaceData* race = heroes ? heroes->FindRaceData(raceType) : nullptr;
    // A dummy carries the name of its race inside a text of its own.
    if (race && race->HasTag(int32_t(RaceTag::Dummy))) return Format(Localizer::LT("code.actordesctool.1"), OfRace("ActorName", raceType));
    return OfRace("ActorName", raceType, false);
}

String ActorDescTool::GetActorSubName(int32_t raceType) {
    const String key = Format("ActorSubName_{0}", raceType);
    // Not every race needs a sub name; a missing one gives an empty text.
    return Localizer::Contains(key) ? Localizer::LT(key, false) : String(Empty);
}

String ActorDescTool::BuildActorCustomName(int32_t raceType, const String& nameKey) {
    return Localizer::LT(Format("ActorName_{0}_{1}", raceType, nameKey));
}
String ActorDescTool::BuildActorDesc(int32_t raceType) { return OfRace("ActorDesc", raceType, false); }
String ActorDescTool::BuildActorStory(int32_t raceType) { return OfRace("ActorStory", raceType); }
String ActorDescTool::BuildActorShortStory(int32_t raceType) { return OfRace("ActorShortStory", raceType); }
String ActorDescTool::BuildActorNickname(int32_t raceType) { return OfRace("ActorNickname", raceType); }
String ActorDescTool::BuildActorDialogue(int32_t raceType) { return OfRace("ActorDialogue", raceType); }
String ActorDescTool::GetLoadingBgActorDesc(int32_t raceType) { return OfRace("LoadingBgActorDesc", raceType); }
String ActorDescTool::GetCostumeName(int32_t race, int32_t costume) { return Localizer::LT(KeyOfCostume("CostumeType", race, costume)); }
String ActorDescTool::BuildCostumeNameOfHero(int32_t race, int32_t costume) {
    const String name = GetCostumeName(race, costume);
    // The same key that KeyOfCostume tries first. If it exists, the costume's name already belongs
    // to this hero; a shared costume gets the hero's name added, so that the same costume of two
    // heroes can be told apart.
    const bool isHisAlone = Localizer::Contains(Format("CostumeType_{0}_{1}", race, costume));
    return isHisAlone ? name : Localizer::LTFormat("CostumeNameOfHero", GetActorName(race), name);
}
String ActorDescTool::GetCostumeDesc(int32_t race, int32_t costume) {
    const String key = KeyOfCostume("CostumeDesc", race, costume);
    // KeyOfCostume may return a key that doesn't exist, so it is checked once more and a costume
    // without a description gives an empty text.
    return Localizer::Contains(key) ? Localizer::LT(key) : String(Empty);
}

String ActorDescTool::BuildRoleName(int32_t roleType) { return Localizer::LT(Format("ActorRole_{0}", ActorRoleType(roleType))); }
String ActorDescTool::BuildActorPositionName(int32_t positionType) {
    return Localizer::LT(Format("ActorPosition_{0}", ActorPositionType(positionType)));
}
String ActorDescTool::BuildActorAttrName(int32_t attrType) { return Localizer::LT(Format("ActorAttrName_{0}", attrType)); }

String ActorDescTool::BuildActorRewardName(int32_t raceType, int32_t roleType) {
    return Format(Localizer::LT("ActorRewardName"), GetActorName(raceType), BuildRoleName(roleType));
}
String ActorDescTool::BuildActorRewardDesc(int32_t raceType) {
    const String own = Format("ActorRewardDesc_{0}", raceType);
    // A description of the hero's own stands without arguments; the general one has a place for
    // his name.
    return Localizer::Contains(own) ? Localizer::LT(own) : Format(Localizer::LT("ActorRewardDesc"), GetActorName(raceType));
}

String ActorDescTool::GetSpeechBallonDetectEnemyMsg(int32_t race) { return OfRaceOrCommon("SpeechBalloon_DetectEnemy", race); }
String ActorDescTool::GetSpeechBallonBeginHelpMsg(int32_t race) { return OfRaceOrCommon("SpeechBalloon_BeginHelp", race); }
String ActorDescTool::GetSpeechBalloonRequestHelpMsg(int32_t race) { return OfRaceOrCommon("SpeechBalloon_RequestHelp", race); }
String ActorDescTool::GetSpeechBalloonDieMsg(int32_t race) { return OfRaceOrCommon("SpeechBalloon_Die", race); }
String ActorDescTool::GetSpeechBalloonBreakIntoMsg(int32_t race) { return OfRaceOrCommon("SpeechBalloon_BreakInto", race); }
String ActorDescTool::GetSpeechBalloonBreakIntoEndMsg(int32_t race) { return OfRaceOrCommon("SpeechBalloon_BreakIntoEnd", race); }
// Returns a key and not a text: the caller still has to look it up. Without an entry for this race
// the key comes back unchanged.
String ActorDescTool::OwnKey(const String& key, int32_t raceType) {
    const String own = Format("{0}_{1}", key, raceType);
    return Localizer::Contains(own) ? own : key;
}

String ActorDescTool::BuildStrongWeakTagsText(int32_t raceTags) {
    const List<String> elements = TagNames(raceTags & Elements);
    // Two elements become one line with " / " between them, in the order of their bits. No element
    // at all gives a fixed text, so the line isn't blank.
    return elements.empty() ? Localizer::LT("code.actordesctool.2") : Joined(elements, " / ");
}

String ActorDescTool::BuildAttrAbilityDesc(int32_t raceTag) {
    const BattleBalanceData* battle = BalanceManager::GetBattleBalanceData();
    // Weights are fractions and are shown as percentages: 0.25 becomes 25. Both are handed to the
    // text, the strong one first. Without balance data they are 0.
    return Format(Localizer::LT(Format("AttrAbilityDesc_{0}", RaceTag(raceTag))), battle ? battle->strongTagWeight * 100 : 0.0f,
                  battle ? battle->weakTagWeight * 100 : 0.0f);
}

List<String> ActorDescTool::BuildRaceTagList(int32_t raceTags) { return TagNames(raceTags & ShownTags); }
List<String> ActorDescTool::BuildRaceAttrTagList(int32_t raceTags) { return TagNames(raceTags & Elements); }
// Makes one key from the masked bits taken together, where BuildRaceAttrTagList gives a name for
// each bit. It is meant for a value with a single element.
String ActorDescTool::BuildRaceAttrTag(int32_t raceTags) { return Localizer::LT(Format("RaceTag_{0}", RaceTag(raceTags & Elements))); }

// The types are bits, so both names can appear, physical first; with neither bit the list is
// empty.
List<String> ActorDescTool::BuildDamageTypeList(int32_t damageTypes) {
    List<String> names = Empty;
    if (damageTypes & int32_t(DamageType::Physical)) names.push_back(Localizer::LT("code.actordesctool.3"));
    if (damageTypes & int32_t(DamageType::Magic)) names.push_back(Localizer::LT("code.actordesctool.4"));
    return names;
}

String ActorDescTool::BuildAwakeningCondName(const ActorAwakeningConditionData& condition) {
    switch (ActorAwakeningConditionType(condition.condType)) {
        case ActorAwakeningConditionType::CompleteAchievement:
            return AchievementDescTool::BuildName(condition.aid);
        case ActorAwakeningConditionType::CompleteQuest:
            return QuestWords::CompleteCondition(condition.questName);
    }
    // Reached by a condition type that has no case above; its name is empty.
    return Empty;
}
// Achievements have a description of their own. For a quest the name already says what is to be
// done and is used again, and an unknown type stays empty.
String ActorDescTool::BuildAwakeningCondDesc(const ActorAwakeningConditionData& condition) {
    return ActorAwakeningConditionType(condition.condType) == ActorAwakeningConditionType::CompleteAchievement
               ? AchievementDescTool::BuildDesc(condition.aid)
               : BuildAwakeningCondName(condition);
}

String ActorDescTool::GetRoleTypeSpriteName(int32_t roleType, RoleIconType iconType) {
    const char* prefix = iconType == RoleIconType::SideMenu ? "Main2_Icon_SideMenu_Actor_" : "Main_Icon_Actor_";
    switch (ActorRoleType(roleType)) {
        case ActorRoleType::Warrior:
        case ActorRoleType::Supporter:
        case ActorRoleType::Specialist:
        case ActorRoleType::Assassin:
            // The sprite is the prefix and the role together. Another icon type leaves this branch
            // and takes the sprite below.
            if (iconType == RoleIconType::Default || iconType == RoleIconType::SideMenu)
                return Format("{0}{1}", prefix, ActorRoleType(roleType));
            [[fallthrough]];
        default:
            // The fallback has a fixed full name, so an unknown role gets this sprite in the side
            // menu too, without the side menu's prefix.
            return "Main_Icon_Actor_Warrior";
    }
}

const char* ActorDescTool::GetElementSpriteName(int32_t raceTags) {
    // The order must follow the tag bits from Water upwards, because the index is used as the
    // shift: "sign-earth" at index 2 belongs to Water << 2.
    const char* signs[] = {"sign-water", "sign-fire", "sign-earth", "sign-wind", "sign-dark", "sign-light"};
    for (size_t i = 0; i < std::size(signs); ++i)
        if (raceTags & int32_t(RaceTag::Water) << i) return signs[i];
    // No element has no sign, so callers must be ready for null. The other results are string
    // literals, which outlive the array.
    return nullptr;
}

String ActorDescTool::GetMagicAttrSpriteName(int32_t magicAttr) {
    // The whole value is compared, not its bits: 16 gives ice, but 16 and 128 together are 144 and
    // fall to the default, as 0 does.
    switch (magicAttr) {
        case 16:
            return "Icon_Material_Ice_Small";
        case 128:
            return "Icon_Material_Lightning_Small";
        case 1024:
            return "Icon_Material_Poison_Small";
        case 8192:
            return "Icon_Material_Holy_Small";
        case 65536:
            return "Icon_Material_Dark_Small";
        default:
            return "Icon_Material_Fire_Small";
    }
}

// The sprite numbers don't follow the order of the cases, so they can't be worked out from the
// enum. A tactic without a case has no sprite and gives an empty name.
String ActorDescTool::GetAITargetTacticsSpriteName(AITargetTacticsType tactics) {
    switch (tactics) {
        case AITargetTacticsType::Protection:
            return "Main2_Icon_AttckType_4";
        case AITargetTacticsType::FreeRoll:
            return "Main2_Icon_AttckType_1";
        case AITargetTacticsType::Destruction:
            return "Main2_Icon_AttckType_3";
        case AITargetTacticsType::Assassination:
            return "Main2_Icon_AttckType_2";
        case AITargetTacticsType::Interception:
            return "Main2_Icon_AttckType_5";
        default:
            return Empty;
    }
}

}  // namespace game
