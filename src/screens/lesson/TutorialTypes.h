/*
 * Names the lessons, the occasions at which they begin, the events they wait for and the ways of
 * pointing at a thing. Each enum comes with an `EnumNames` overload that leads to an `EnumType`
 * for it. The type of the pointer argument alone picks the overload, so a new enum needs a
 * declaration of its own.
 */
#pragma once

#include <cstdint>

#include "core/Game.h"

namespace engine {
// A forward declaration is enough here, since the functions below only return pointers to it.
struct EnumType;
}

namespace game {

/// The numbers are what servers know.
enum class TutorialId : int32_t {
    None = -1,
    Tutorial_CampEnter = 0,
    Tutorial_HeroLevelUp_1 = 1010,
    Tutorial_HeroEnchant = 1020,
    Tutorial_HeroEvolution = 1030,
    Tutorial_HeroSkillUp = 1040,
    Tutorial_HeroAttr_1 = 1050,
    // Takes the number after its neighbour, 1051. An entry put between the two would shift it, so
    // a new one needs its own number.
    Tutorial_HeroAttr_2,
    Tutorial_HeroAwaken = 1060,
    Tutorial_Equipment_1 = 2010,
    Tutorial_EquipEnchant_1 = 2020,
    Tutorial_EquipOpsRefine = 2030,
    Tutorial_EquipPotentialRefine = 2040,
    Tutorial_EquipUpgrade = 2050,
    Tutorial_EquipAwakening = 2060,
    Reward_PippinGift = 3010,
    Unlock_Mission_Escort = 10001,
    // Counted on from 10001: this is 10002, and Unlock_Mission_Defense ends at 10004.
    Unlock_Mission_Solo,
    Unlock_Mission_Conquest,
    Unlock_Mission_Defense,
    Unlock_DailyReward = 10020,
    Unlock_Colosseum = 10040,
    Unlock_Raid = 10060,
    Unlock_RaidOffice,
    Unlock_GotchaShop_1 = 10080,
    Unlock_AdventMission = 10090,
    Unlock_AdventMission2,
    Unlock_Inn_1 = 10100,
    Unlock_Inn_2,
    Unlock_Inn_Gwen,
    Unlock_RepeatQuest = 10110,
    Unlock_Craft_1 = 10120,
    Unlock_Alchemy_1 = 10130,
    Unlock_Alchemy_2,
    Unlock_GrandColosseum = 10150,
    Unlock_SpecialQuest = 10160,
    Unlock_Achievement = 10170,
    Unlock_BattleBreakInto = 10180,
    Unlock_Corruption = 10190,
    Unlock_WorldBoss = 10200,
    Unlock_ManorDefense = 10210,
    Unlock_SurvivalPvp = 10220,
    Unlock_Meal = 10230,
    Unlock_RozoSupport = 10240,
    Unlock_Expedition = 10250,
    Unlock_TacticsBattle = 10260,
    Guide_OpenWorld_Automatic = 20011,
    Guide_OpenWorld_StageEntry = 20021,
    Guide_OpenWorld_ChestOpen_1 = 20031,
    Guide_OpenWorld_ChestOpen_2,
    Guide_OpenWorld_Manual = 20041,
    Guide_OpenWorld_SubQuest = 20051,
    Guide_OpenWorld_BattleDefeat = 20101,
    Guide_HeroEvolution4 = 20111,
    Guide_Guild = 20201,
    // From here the numbers run on from 20201, which makes this 20202 and Guide_PackageShop 20206.
    // Reordering these lines would change ids that servers know.
    Guide_Option,
    Guide_Rune,
    Guide_QuickChat,
    Guide_Friend,
    Guide_PackageShop,
    Guide_Pippin_Area2 = 29002,
    Get_Claire_Chap1 = 30001,
    Get_Corvane_Chap1 = 30011,
};
const EnumType* EnumNames(const TutorialId*);

/// What a lesson may begin at.
enum class TutorialStartCondType : int32_t {
    // Counted from 0, so the last entry is 9; inserting one in the middle renumbers those after
    // it.
    OnEnterView,
    OnShowPopup,
    OnClosePopup,
    OnCompleteQuest,
    OnGotAchievementReward,
    SpecialCond_OpChange,
    SpecialCond_PotenEnchant,
    SpecialCond_ItemUpgrade,
    SpecialCond_RozoSupport,
    SpecialCond_ItemAwakening,
};
const EnumType* EnumNames(const TutorialStartCondType*);

/// What a running lesson may wait for.
enum class ReqEventType : int32_t { EnterView, Touch, ShowPopup, ClosePopup };
const EnumType* EnumNames(const ReqEventType*);

/// What the player is to do with the thing that is pointed at.
enum class UIGuideType : int32_t { None = -1, Click, Drag, Highlight, Press };
const EnumType* EnumNames(const UIGuideType*);
/// Whether it belongs to the interface or stands in the world.
enum class UIGuideObjectType : int32_t { UI, NonUI };
const EnumType* EnumNames(const UIGuideObjectType*);

}  // namespace game
