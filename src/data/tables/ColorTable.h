/*
 * Defines the keys for the interface's colours and the table that maps them to colours. A key is
 * an enum value whose number is also the lookup key, and ColorTable finds its row through an index
 * made from the list of rows. The static methods work on the table's shared instance and always
 * give a result, while GetConfig works on the object it is called on and shows whether a row
 * exists.
 */
#pragma once

#include "data/Cached.h"
#include "data/tables/AssetTable.h"
#include "engine/base/Dict.h"
#include "engine/base/List.h"
#include "engine/base/Math.h"

namespace game {

/// What the interface colours. The numbers stand in tables, and some callers count on from one to the next.
enum class ColorType : int32_t {
    // None is 0. A name without a number is one more than the name before it: ItemRarityText1 is
    // 2100, so ItemRarityText8 is 2107, and 2108 and 2109 stay free before ItemRarityBack1 at
    // 2110. A name put into the middle of a run shifts those after it up to the next written
    // number, which changes what stored numbers mean; add at the end of a run, and only while
    // there is room.
    None,
    // clang-format off
    ActorLevel = 1000, ActorName, ActorReserved_1, ActorAbility, ActorAbilityBonus, ActorPromoFrame1 = 1100, ActorPromoFrame2, ActorPromoFrame3, ActorPromoFrame4, ActorPromoFrame5, ActorPromoFrame6, ActorPromoFrameBg1 = 1110, ActorPromoFrameBg2, ActorPromoFrameBg3, ActorPromoFrameBg4, ActorPromoFrameBg5, ActorPromoFrameBg6, ActorBarPromo = 1120, ActorBarPromoMax, ItemLevel = 2000, ItemDesc, ItemBuffOpName, ItemAppliableBuffOp, ItemNotAppliableBuffOp, ItemLevelMax, ItemActorBonusBuffOp, ItemBuffOpUp, ItemBuffOpDown, ItemSameItemEnchantExpAmount, ItemEnchantExpAmount, ItemBuffOpLock, ItemBuffOpValue, ItemRarityText1 = 2100, ItemRarityText2, ItemRarityText3, ItemRarityText4, ItemRarityText5, ItemRarityText6, ItemRarityText7, ItemRarityText8, ItemRarityBack1 = 2110, ItemRarityBack2, ItemRarityBack3, ItemRarityBack4, ItemReqOk = 2120, ItemReqNo, ItemNotEnoughQuantity = 2130, ItemGradeText1 = 2140, ItemGradeText2, ItemGradeText3, ItemGradeText4, ItemGradeText5, ItemGradeText6, ItemMealBuffDesc1 = 2150, ItemMealBuffDesc2, SkillLevel = 3000, SkillName, SkillDesc, SkillBuffOp, SkillKeepTime, SkillAmount, SkillDmgOrBuffType, SkillCondition, SkillNextLevelDesc, SkillCommonDesc, SkillUnlockConditionOK, SkillUnlockCondition, SkillNamePrefix, SkillStackTarget, SkillStackType, SkillRaceType, SkillDesc_Target, SkillDesc_GradationStep, SkillDesc_Abil, SkillType_Ultimate, SkillType_Active, SkillType_Pasive, SkillType_DialogueInDesc, SkillDesc_Title, SpeechBalloon_Bg_Normal = 4000, SpeechBalloon_Bg_Friendship, SpeechBalloon_Bg_Rage, SpeechBalloon_Text_Normal = 4100, SpeechBalloon_Text_Friendship, SpeechBalloon_Text_Rage, CombatText_Burning = 5001, CombatText_Poisoning, CombatText_Buff = 5005, CombatText_Debuff, CombatText_Sacrifice = 5009, CombatText_Bleeding, CombatText_ReflectDamage, CombatText_Potion = 5014, CombatText_GetCoin, CombatText_Invulnerable, CombatText_Shield, CombatText_IncBp, AchievementMessageBody = 6000, AchievementMessageKeyword, CombatGauge_PlayerHp = 7000, CombatGauge_PlayerHpSub, CombatGauge_EnemyHp, CombatGauge_EnemyHpSub, CombatGauge_EscortTargetHp, CombatGauge_EscortTargetHpSub, CombatGauge_SlaveHp, CombatGauge_SlaveHpSub, CombatGauge_RedTeamHp, CombatGauge_RedTeamHpSub, CombatGauge_BlueTeamHp, CombatGauge_BlueTeamHpSub, CombatGauge_GreenTeamHp, CombatGauge_GreenTeamHpSub, Adv_PointNo_Normal_Active = 10000, Adv_PointNo_Hard_Active, Adv_PointNo_Normal_ActiveShadow = 10050, Adv_PointNo_Hard_ActiveShadow, Adv_PointNo_Normal_Inactive = 10100, Adv_PointNo_Hard_Inactive, Adv_PointNo_Normal_InactiveShadow = 10150, Adv_PointNo_Hard_InactiveShadow, Speech_Glossary = 11000, Speech_Glossary_DarkBg, Speech_Explain, Speech_Explain_DarkBg, Speech_Onomatopoeia, Speech_Onomatopoeia_DarkBg, Speech_Dictionary, Speech_Emphasis, Location_Ok = 12000, Location_Invalid, Chat_NormalMessage = 20000, Chat_MyMessage, Chat_SystemMessage, Chat_NoticeMessage, Chat_PublicMessage, Chat_PrivateMessage, Chat_GuildMessage, Chat_Time, Chat_WhipserMessage, Chat_AwakenMessage, Chat_CustomMessage, Chat_GuildAwakenMessage, Chat_ShoutTeamName, Chat_AwakenShoutTeamName, Chat_ShoutMessage, Chat_AwakenShoutMessage, FlagPvpOpponentFrameBg_Rank1 = 21000, FlagPvpOpponentFrameBg_Rank2, FlagPvpOpponentFrameBg_Rank3, FlagPvpRankUp = 21100, FlagPvpRankDown, FlagPvpTargetTacticsCostOk = 21200, FlagPvpTargetTacticsCostOver, UI_Title_1 = 22000, UI_Title_2, UI_Title_3, UI_Text_1 = 22100, UI_Text_2, UI_Text_3, UI_Text_Lock, UI_Btn_1_On = 22200, UI_Btn_1_Off, UI_Btn_2_On, UI_Btn_2_Off, UI_Btn_3_On, UI_Btn_3_Off, UI_Bubble_Name = 22250, UI_Bubble_Talk, UI_Etc_1 = 22300, UI_Etc_2, UI_Battle, ManorDefense_OccupiableCell = 24003, ManorDefense_NotOccupiableCell, ManorDefense_SelectedTower = 24007, ManorDefense_SensorWhenOccupiableCell, ManorDefense_SensorWhenNotOccupiableCell
    // clang-format on
};
// The pointer's type picks the overload, which is how each enum gets names of its own.
const EnumType* EnumNames(const ColorType*);

struct ColorConfig {
    // A row whose type is never set keeps None, and so is filed under 0.
    ColorType type = ColorType::None;
    Color color;
    static const RecordType Type;
};

/// White for what has no row.
struct ColorTable : AssetTable<ColorTable> {
    static constexpr const char* AssetName = "ColorTable";
    // The index refers to rows by their place in this list, so the order matters once it is built.
    List<ColorConfig> datas;

    // Null when the key has no row. Use this rather than GetColor where a missing row must be told
    // from one that really is white.
    const ColorConfig* GetConfig(ColorType colorType) const;
    // Reads the shared instance, so no table object is needed; the two text methods below get
    // their colour through it.
    static Color GetColor(ColorType colorType);
    static String GetColorHexRGB(ColorType colorType);
    /// The text in the label's colour marks. Marks in `str` stay marks: texts that players wrote are escaped first.
    static String MakeColorString(const String& str, ColorType colorType);
    static const RecordType Type;

private:
    // Place in `datas` by the key's number. It is filled on demand from GetConfig, which is const.
    // Rows that are removed or reordered after that would leave places that name the wrong row or
    // lie past the end.
    Cached<Dict<int32_t, int32_t>> rows;
};

}  // namespace game
