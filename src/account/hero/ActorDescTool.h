#pragma once

#include "data/Enums.h"
#include "engine/base/List.h"
#include "engine/base/String.h"

namespace game {

enum class MagicAttrType : int32_t;
struct ActorAwakeningConditionData;

/// The words about heroes and all others who fight, by race, and the pictures of what they are.
struct ActorDescTool {
    /// Practice dummies say that they are some.
    static String GetActorName(int32_t raceType);
    static String BuildActorName(int32_t raceType) { return GetActorName(raceType); }
    static String GetActorSubName(int32_t raceType);  // empty for most
    static String BuildActorCustomName(int32_t raceType, const String& nameKey);
    static String BuildActorDesc(int32_t raceType);
    static String BuildActorStory(int32_t raceType);
    static String BuildActorShortStory(int32_t raceType);
    static String BuildActorNickname(int32_t raceType);
    static String BuildActorDialogue(int32_t raceType);
    static String GetLoadingBgActorDesc(int32_t raceType);
    static String GetCostumeName(int32_t raceType, int32_t costumeType);
    /// For places that name nobody beside it: festivals have costumes for several heroes, all by one name.
    static String BuildCostumeNameOfHero(int32_t raceType, int32_t costumeType);
    /// Empty for most that are earned: what they wait for says enough.
    static String GetCostumeDesc(int32_t raceType, int32_t costumeType);

    static String BuildRoleName(int32_t roleType);
    static String BuildActorPositionName(int32_t positionType);
    static String BuildActorAttrName(int32_t attrType);
    static String BuildActorRewardName(int32_t raceType, int32_t roleType);
    static String BuildActorRewardDesc(int32_t raceType);

    // What they say in a fight: their own line, or everybody's.
    static String GetSpeechBallonDetectEnemyMsg(int32_t raceType);
    static String GetSpeechBallonBeginHelpMsg(int32_t raceType);
    static String GetSpeechBalloonRequestHelpMsg(int32_t raceType);
    static String GetSpeechBalloonDieMsg(int32_t raceType);
    static String GetSpeechBalloonBreakIntoMsg(int32_t raceType);
    static String GetSpeechBalloonBreakIntoEndMsg(int32_t raceType);
    /// Where everybody has a line, whoever speaks may have his own: the key "AdvLit_1_5" goes before "AdvLit_1".
    static String OwnKey(const String& key, int32_t raceType);

    // ---- what races are (RaceTag) ----
    static String BuildStrongWeakTagsText(int32_t raceTags);
    static String BuildAttrAbilityDesc(int32_t raceTag);
    static List<String> BuildRaceTagList(int32_t raceTags);
    static List<String> BuildRaceAttrTagList(int32_t raceTags);
    static List<String> BuildBeastAttrTagList(int32_t raceTags) { return BuildRaceAttrTagList(raceTags); }
    static String BuildRaceAttrTag(int32_t raceTags);
    static List<String> BuildDamageTypeList(int32_t damageTypes);

    // ---- what an awakening waits for ----
    static String BuildAwakeningCondName(const ActorAwakeningConditionData& condition);
    static String BuildAwakeningCondDesc(const ActorAwakeningConditionData& condition);

    // ---- sprites ----
    enum class RoleIconType : int32_t { Default, SideMenu };
    static String GetRoleTypeSpriteName(int32_t roleType, RoleIconType iconType = RoleIconType::Default);
    static String GetMagicAttrSpriteName(int32_t magicAttr);
    static const char* GetElementSpriteName(int32_t raceTags);  // null: of no element
    static String GetAITargetTacticsSpriteName(AITargetTacticsType tactics);
};

}  // namespace game
