/*
 * Turns a colour key into a colour, its hex text or a marked-up string. The calls build on one
 * another: MakeColorString asks GetColorHexRGB, which asks GetColor, which asks GetConfig on the
 * shared table. GetConfig finds the row through an index from key number to place in `datas`. A
 * key without a row is replaced in GetColor, so the two text methods get a colour in any case.
 */
#include "data/tables/ColorTable.h"

#include "core/ColorUtil.h"
#include "engine/record/Record.h"

namespace game {

// Only the names stand here; the numbers are set in the header. Both lists hold the same names in
// the same order, so an added or renamed key has to change in both.
RECORD_ENUM(ColorType, None, ActorLevel, ActorName, ActorReserved_1, ActorAbility, ActorAbilityBonus, ActorPromoFrame1, ActorPromoFrame2,
            ActorPromoFrame3, ActorPromoFrame4, ActorPromoFrame5, ActorPromoFrame6, ActorPromoFrameBg1, ActorPromoFrameBg2,
            ActorPromoFrameBg3, ActorPromoFrameBg4, ActorPromoFrameBg5, ActorPromoFrameBg6, ActorBarPromo, ActorBarPromoMax, ItemLevel,
            ItemDesc, ItemBuffOpName, ItemAppliableBuffOp, ItemNotAppliableBuffOp, ItemLevelMax, ItemActorBonusBuffOp, ItemBuffOpUp,
            ItemBuffOpDown, ItemSameItemEnchantExpAmount, ItemEnchantExpAmount, ItemBuffOpLock, ItemBuffOpValue, ItemRarityText1,
            ItemRarityText2, ItemRarityText3, ItemRarityText4, ItemRarityText5, ItemRarityText6, ItemRarityText7, ItemRarityText8,
            ItemRarityBack1, ItemRarityBack2, ItemRarityBack3, ItemRarityBack4, ItemReqOk, ItemReqNo, ItemNotEnoughQuantity, ItemGradeText1,
            ItemGradeText2, ItemGradeText3, ItemGradeText4, ItemGradeText5, ItemGradeText6, ItemMealBuffDesc1, ItemMealBuffDesc2,
            SkillLevel, SkillName, SkillDesc, SkillBuffOp, SkillKeepTime, SkillAmount, SkillDmgOrBuffType, SkillCondition,
            SkillNextLevelDesc, SkillCommonDesc, SkillUnlockConditionOK, SkillUnlockCondition, SkillNamePrefix, SkillStackTarget,
            SkillStackType, SkillRaceType, SkillDesc_Target, SkillDesc_GradationStep, SkillDesc_Abil, SkillType_Ultimate, SkillType_Active,
            SkillType_Pasive, SkillType_DialogueInDesc, SkillDesc_Title, SpeechBalloon_Bg_Normal, SpeechBalloon_Bg_Friendship,
            SpeechBalloon_Bg_Rage, SpeechBalloon_Text_Normal, SpeechBalloon_Text_Friendship, SpeechBalloon_Text_Rage, CombatText_Burning,
            CombatText_Poisoning, CombatText_Buff, CombatText_Debuff, CombatText_Sacrifice, CombatText_Bleeding, CombatText_ReflectDamage,
            CombatText_Potion, CombatText_GetCoin, CombatText_Invulnerable, CombatText_Shield, CombatText_IncBp, AchievementMessageBody,
            AchievementMessageKeyword, CombatGauge_PlayerHp, CombatGauge_PlayerHpSub, CombatGauge_EnemyHp, CombatGauge_EnemyHpSub,
            CombatGauge_EscortTargetHp, CombatGauge_EscortTargetHpSub, CombatGauge_SlaveHp, CombatGauge_SlaveHpSub, CombatGauge_RedTeamHp,
            CombatGauge_RedTeamHpSub, CombatGauge_BlueTeamHp, CombatGauge_BlueTeamHpSub, CombatGauge_GreenTeamHp,
            CombatGauge_GreenTeamHpSub, Adv_PointNo_Normal_Active, Adv_PointNo_Hard_Active, Adv_PointNo_Normal_ActiveShadow,
            Adv_PointNo_Hard_ActiveShadow, Adv_PointNo_Normal_Inactive, Adv_PointNo_Hard_Inactive, Adv_PointNo_Normal_InactiveShadow,
            Adv_PointNo_Hard_InactiveShadow, Speech_Glossary, Speech_Glossary_DarkBg, Speech_Explain, Speech_Explain_DarkBg,
            Speech_Onomatopoeia, Speech_Onomatopoeia_DarkBg, Speech_Dictionary, Speech_Emphasis, Location_Ok, Location_Invalid,
            Chat_NormalMessage, Chat_MyMessage, Chat_SystemMessage, Chat_NoticeMessage, Chat_PublicMessage, Chat_PrivateMessage,
            Chat_GuildMessage, Chat_Time, Chat_WhipserMessage, Chat_AwakenMessage, Chat_CustomMessage, Chat_GuildAwakenMessage,
            Chat_ShoutTeamName, Chat_AwakenShoutTeamName, Chat_ShoutMessage, Chat_AwakenShoutMessage, FlagPvpOpponentFrameBg_Rank1,
            FlagPvpOpponentFrameBg_Rank2, FlagPvpOpponentFrameBg_Rank3, FlagPvpRankUp, FlagPvpRankDown, FlagPvpTargetTacticsCostOk,
            FlagPvpTargetTacticsCostOver, UI_Title_1, UI_Title_2, UI_Title_3, UI_Text_1, UI_Text_2, UI_Text_3, UI_Text_Lock, UI_Btn_1_On,
            UI_Btn_1_Off, UI_Btn_2_On, UI_Btn_2_Off, UI_Btn_3_On, UI_Btn_3_Off, UI_Bubble_Name, UI_Bubble_Talk, UI_Etc_1, UI_Etc_2,
            UI_Battle, ManorDefense_OccupiableCell, ManorDefense_NotOccupiableCell, ManorDefense_SelectedTower,
            ManorDefense_SensorWhenOccupiableCell, ManorDefense_SensorWhenNotOccupiableCell)
RECORD(ColorConfig, type, color)
RECORD(ColorTable, datas)

const ColorConfig* ColorTable::GetConfig(ColorType colorType) const {
    // The lambda describes how to build the index from `datas`, and the lookup then goes by the
    // key's number instead of walking the rows.
    const int32_t* row = rows.Get([this] {
        Dict<int32_t, int32_t> byType;
        // The index holds places, not pointers, so it doesn't depend on where the list keeps its
        // rows in memory. If the third row has type ItemLevel, the entry is 2000 to 2.
        for (size_t i = 0; i < datas.size(); ++i) byType.Add(int32_t(datas[i].type), int32_t(i));
        return byType;
    }).Find(int32_t(colorType));
    // Tests the pointer, not the number behind it: place 0 is a valid row. The result points into
    // `datas` and lasts no longer than that row.
    return row ? &datas[size_t(*row)] : nullptr;
}
// Returns a copy, so callers may keep it whatever becomes of the row. ColorType::None gets no
// special treatment: it is looked up like any other key and falls back the same way.
Color ColorTable::GetColor(ColorType colorType) {
    const ColorConfig* row = Instance().GetConfig(colorType);
    return row ? row->color : Color();
}
// A key without a row yields the hex text of the fallback colour, not an empty string, which keeps
// the marks in MakeColorString well formed.
String ColorTable::GetColorHexRGB(ColorType colorType) { return ColorUtil::ToHexStringRGB(GetColor(colorType)); }
String ColorTable::MakeColorString(const String& str, ColorType colorType) {
    // The marks close in the reverse order of opening: [-] ends the colour and [/c] ends [c]. The
    // text "Hi" becomes [c], the hex digits in brackets, Hi, [-], [/c]. An empty `str` still gives
    // the marks, so the result is never empty.
    return "[c][" + GetColorHexRGB(colorType) + "]" + str + "[-][/c]";
}

}  // namespace game
