/*
 * Turns the records of the game with pieces into what a player reads and sees: localized names,
 * formatted numbers, and the names or assets of pictures. A skill's description goes through
 * `ParseSkillDesc`, which fills each placeholder by asking the smaller methods about one action of
 * that skill. League names and icons add one to the tier for their text or picture, and one more
 * for champions. Nothing is kept between calls: balance data is fetched anew where it is needed,
 * and its absence leads to a plainer answer.
 */
#include "account/modes/ChessDescTool.h"

#include <cmath>

#include "data/BalanceManager.h"
#include "engine/object/Asset.h"
#include "engine/record/Record.h"
#include "engine/ui/UISprite.h"
#include "text/TextTemplate.h"
#include "text/Words.h"

namespace game {

namespace {

String Percent(float value) { return FormatValue(value).Text("0.0") + "%"; }
// Zero reads "-"; other values are shown without decimals, so 1200 becomes "1,200".
String Plain(float value) { return value == 0 ? String("-") : String(FormatValue(value).Text("N0")); }

/// The first value of an action as one says it: "979" of a piece that is known, else "110%".
String Amount(const ChessSkillActionData& action, const ChessStrength* of) {
    using enum ChessSkillAction;
    // These are the actions whose first coefficient is a share of the user's own attack or life. A
    // shield by the target's life isn't among them, because that life isn't known here and so it
    // stays a percentage.
    const bool isByAttack = action.action == Attack || (action.action == AddEffect && action.vEffect == ChessEffect::Bomb),
               isByLife = action.action == StealHp || (action.action == AddEffect && action.vEffect == ChessEffect::ShieldOfInvokerHp);
    // With 890 attack and a coefficient of 110 this gives 890 * 110 / 100 = 979.
    if (of && (isByAttack || isByLife))
        return Format("{0:N0}", std::lround(float(isByAttack ? of->attack : of->life) * action.vCoefficient01 / 100));
    // Without a known piece, or for other actions, the usual text is taken and only a trailing
    // ".0%" is shortened: "110.0%" becomes "110%", while "12.5%" stays as it is.
    std::string text = ChessDescTool::GetSkillActionDataValue1(action, action.vCoefficient01);
    constexpr std::string_view Whole = ".0%";
    if (text.ends_with(Whole)) text.replace(text.size() - Whole.size(), Whole.size(), "%");
    return text;
}

/// Only the best few of the highest tier are champions, whose tier counts one higher.
bool IsChallenger(int32_t lp, int32_t rank) {
    // Both conditions have to hold: enough points, and a rank no lower than the last one that
    // counts. Without balance data nobody is a champion.
    const ChessBalanceData* data = BalanceManager::GetChessBalanceData();
    return data && lp >= data->challengerLp && data->challengerRank >= rank;
}
Ptr<TextureAsset> TierIcon(const char* format, int32_t tier, int32_t lp, int32_t rank) {
    // Tiers count from 0 and pictures from 1, so tier 3 takes picture 4, or picture 5 for a
    // champion.
    return LoadAsset<TextureAsset>(Format(format, tier + 1 + IsChallenger(lp, rank)));
}

}  // namespace

String ChessDescTool::GetAbilityName(ChessAbilityType type) { return LTOf("ChessAbilityType_{0}", type); }

String ChessDescTool::GetAbilityValue(int32_t value, int32_t bonus, std::optional<int32_t> current) {
    // Without `current` only the whole is shown. A bonus below 1 is left out, so neither "(+0)"
    // nor a negative one appears.
    String text = current ? Format("{0:N0}/{1:N0}", *current, value) : Format("{0:N0}", value);
    if (bonus >= 1) text += Format("(+{0})", bonus);
    return text;
}

String ChessDescTool::GetColoredTierText(int32_t tier) {
    constexpr const char* colors[] = {"B0B0B0", "8EBF6C", "7FB4D5", "E778FF"};
    // The range is checked before the table is read, as tiers count from 1 and the table from 0:
    // tier 2 gives "[8EBF6C]T2[-]". Tiers outside 1 to 4 are white.
    return Format("[{0}]T{1}[-]", tier >= 1 && tier <= 4 ? colors[tier - 1] : "FFFFFF", tier);
}
String ChessDescTool::GetTierSpriteName(int32_t tier) { return Format("Frame_ChessT{0}", tier); }
String ChessDescTool::GetAttrSpriteName(ChessAttr attr) {
    // The picture for Earth goes by another name than its enum value, so it has to be answered
    // before the general rule.
    if (attr == ChessAttr::Earth) return "Frame_Attr_Stone";
    // This relies on the order of `ChessAttr`: what lies outside Water to Dark has no frame and
    // gives an empty name.
    return attr >= ChessAttr::Water && attr <= ChessAttr::Dark ? Format("Frame_Attr_{0}", attr) : String(Empty);
}
String ChessDescTool::GetCardProgressForegroundSpriteNmae(float progress) {
    return progress < 1 ? "Main_Progress_Enchant_3" : "Main_Progress_Enchant_2";
}

String ChessDescTool::GetEffectName(ChessEffect type) { return LTOf("ChessEffect_{0}", type); }
String ChessDescTool::GetEffectTurn(ChessEffect type, int32_t keepTime) {
    return Format(Localizer::LT(type == ChessEffect::Threat ? "code.chessdesctool.1" : "code.chessdesctool.2"), keepTime);
}

// The kind of effect decides how its number reads: an amount, a percentage, a signed percentage,
// or "-" where there is nothing to tell. The tests compare positions in `ChessEffect`, so a value
// that is added or moved there can change its format here.
String ChessDescTool::GetEffectValue(ChessEffect type, float value) {
    using enum ChessEffect;
    if (type == Recovery || type == Shield) return FormatValue(int32_t(value)).Text("N0");
    if ((type >= IncATK && type <= IncCR) || (type >= Reflect && type <= Threat) || (type >= DecATK && type <= DecCR) || type == Brand ||
        type == ContinuousDamage)
        return Percent(value);
    // The three parts of the format are for values above, below and at zero: 5 reads "+5.0%", -5
    // reads "-5.0%" and 0 reads "+0%".
    if (type >= MaxHP && type <= CriticalDmg) return FormatValue(value).Text("+0.0;-0.0;+0") + "%";
    // These wide ranges have to come last. An effect that also lies in one of the narrower ranges
    // above has been answered already, and would lose its number if this came first.
    const bool hasNone =
        (type > Recovery && type < Reflect) || (type > BadEffectBegin && type < BadEffectEnd) || (type >= StunImmune && type <= CRImmune);
    return hasNone ? String("-") : Plain(value);
}

String ChessDescTool::GetSkillTarget(ChessSkillTarget type) { return LTOf("ChessSkillTarget_{0}", type); }
String ChessDescTool::GetSkillActionName(ChessSkillAction type) { return LTOf("ChessSkillAction_{0}", type); }
String ChessDescTool::GetSkillTrigger(ChessSkillTrigger type) { return LTOf("ChessSkillTrigger_{0}", type); }

String ChessDescTool::GetSkillActionDataValue1(const ChessSkillActionData& action, float value) {
    using enum ChessSkillAction;
    // The coefficient means different things by action. The first group holds percentages; an
    // added effect depends on which effect it is; the rest are plain numbers.
    switch (action.action) {
        case Attack:
        case Recovery:
        case StealHp:
        case Resurrection:
        case AbsorbActionGauge:
        case DecActionGauge:
        case IncActionGauge:
        case AtkEnhance_BreakMaxHp:
            return Percent(value);
        case AddEffect: {
            const ChessEffect effect = action.vEffect;
            // These effects are measured by somebody's strength, so their value is a share,
            // whereas `GetEffectValue` would read it by the kind of effect alone.
            const bool isShare =
                effect == ChessEffect::ShieldOfTargetHp || effect == ChessEffect::ShieldOfInvokerHp || effect == ChessEffect::Bomb;
            return isShare ? Percent(value) : GetEffectValue(effect, value);
        }
        default:
            return Plain(value);
    }
}
String ChessDescTool::GetSkillActionDataValue2(float value) { return Plain(value); }

String ChessDescTool::GetSkillName(int32_t skillType) { return LTOf("ChessSkillName_{0}", skillType); }
String ChessDescTool::GetSkillDesc(int32_t skillType, const ChessStrength* of) {
    const ChessBalanceData* data = BalanceManager::GetChessBalanceData();
    const ChessSkillData* skill = data ? data->FindChessSkillData(skillType) : nullptr;
    // An id without a record shows this marker in place of the description.
    return skill ? ParseSkillDesc(LTOf("ChessSkillDesc_{0}", skillType), *skill, of) : String("NOSKILLDATA");
}

String ChessDescTool::ParseSkillDesc(const String& text, const ChessSkillData& skill, const ChessStrength* of) {
    return TextTemplate::Expand(text.View(), [&skill, of](std::string_view name) -> String {
        // The key is split into its parts: "act[3].chance" has the family "act", the index 3 and
        // the rest "chance". Another family or rest is answered with `Unknown`.
        const TextTemplate::Key key(name);
        if (key.family != "act") return TextTemplate::Unknown;
        const ChessSkillActionData* action = nullptr;
        // The index is an action's id and not its place in the list. The first match is kept, and
        // empty entries are passed over.
        for (const Ptr<ChessSkillActionData>& each : skill.actionDatas)
            if (!action && each && each->id == key.index) action = each.get();
        if (!action) return "NOACTIONDATA";
        // An action aimed at the selected target has no target of its own to name, so the skill's
        // target is named instead.
        if (key.rest == "target") return GetSkillTarget(action->target == ChessSkillTarget::Selected ? skill.target : action->target);
        if (key.rest == "trigger") return GetSkillTrigger(action->trigger);
        if (key.rest == "action") return GetSkillActionName(action->action);
        if (key.rest == "chance") return Format("{0}%", action->chance);
        // "amount" can become a real number by the strength of `of`; "v1" stays the raw
        // coefficient even when the piece is known.
        if (key.rest == "amount") return Amount(*action, of);
        if (key.rest == "v1") return GetSkillActionDataValue1(*action, action->vCoefficient01);
        if (key.rest == "v2") return Plain(action->vCoefficient02);
        if (key.rest == "v3") return Plain(action->vCoefficient03);
        if (key.rest == "v4") return Plain(action->vCoefficient04);
        if (key.rest == "effect") return GetEffectName(action->vEffect);
        if (key.rest == "keepTime") return GetEffectTurn(action->vEffect, action->keepTime);
        return TextTemplate::Unknown;
    });
}

String ChessDescTool::BuildLeagueTierName(const ChessSeasonRewardData& reward) {
    const ChessBalanceData* data = BalanceManager::GetChessBalanceData();
    const ChessLeagueTierData* tier = nullptr;
    // Degrees divide a tier, so both have to match to find the row with the right bound of points.
    if (data)
        for (const Ptr<ChessLeagueTierData>& row : data->leagueTierDatas)
            if (!tier && row && row->leagueTier == reward.leagueTier && row->degree == reward.degree) tier = row.get();
    // Without balance data no row is found either, so this return also guards the uses of `data`
    // below.
    if (!tier) return Empty;
    // A reward is for a range of ranks, and 0 doesn't count as a rank among the few. Both ends
    // must be within the champions' limit, or the reward would carry their name for players who
    // are below them.
    const auto isFew = [&](int32_t rank) { return rank != 0 && rank <= data->challengerRank; };
    const bool isChallenger = tier->upLp >= data->challengerLp && isFew(reward.upperRank) && isFew(reward.lowerRank);
    const String name = LTOf("ChessLeagueTier_{0}", reward.leagueTier + 1 + isChallenger);
    return isChallenger ? name : Format("{0} {1}", name, reward.degree);
}

String ChessDescTool::BuildLeagueTierName(int32_t tier, int32_t lp, int32_t rank, bool includeDegree) {
    const bool isChallenger = IsChallenger(lp, rank);
    const String name = LTOf("ChessLeagueTier_{0}", tier + 1 + isChallenger);
    const ChessBalanceData* data = BalanceManager::GetChessBalanceData();
    // Champions have no degrees, so theirs is the bare name. The degree is worked out from the
    // points within the tier, which needs balance data.
    return isChallenger || !includeDegree || !data ? name : Format("{0} {1}", name, data->GetLeagueTierDegree(tier, lp));
}

Ptr<TextureAsset> ChessDescTool::GetLeagueTierIcon(int32_t tier, int32_t lp, int32_t rank) {
    return TierIcon("Texture/Ui/Frame/Tex_Frame_Icon_Promotion_0{0}", tier, lp, rank);
}
Ptr<TextureAsset> ChessDescTool::GetLeagueTierSmallIcon(int32_t tier, int32_t lp, int32_t rank) {
    return TierIcon("Texture/Ui/Frame/Tex_Frame_Icon_Promotion_Small_0{0}", tier, lp, rank);
}

}  // namespace game
