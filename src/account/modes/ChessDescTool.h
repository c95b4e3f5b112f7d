#pragma once

#include <optional>

#include "data/ChessRecords.h"
#include "engine/base/Ptr.h"
#include "engine/base/String.h"

namespace engine {
struct TextureAsset;
}

namespace game {

/// What a piece puts into its skills.
struct ChessStrength {
    int32_t attack = 0, life = 0;
};

/// The words about the game with pieces, and the pictures of what pieces are.
struct ChessDescTool {
    // ---- pieces ----
    static String GetAbilityName(ChessAbilityType type);
    /// "1,200/1,500(+300)": what is left, the whole, and what is above the usual.
    static String GetAbilityValue(int32_t value, int32_t bonus, std::optional<int32_t> current = std::nullopt);
    static String GetColoredTierText(int32_t tier);
    static String GetTierSpriteName(int32_t tier);
    static String GetAttrSpriteName(ChessAttr attr);
    static String GetCardProgressForegroundSpriteNmae(float progress);

    // ---- effects and skills ----
    static String GetEffectName(ChessEffect type);
    static String GetEffectTurn(ChessEffect type, int32_t keepTime);
    static String GetEffectValue(ChessEffect type, float value);
    static String GetSkillTarget(ChessSkillTarget type);
    static String GetSkillActionName(ChessSkillAction type);
    static String GetSkillTrigger(ChessSkillTrigger type);
    static String GetSkillActionDataValue1(const ChessSkillActionData& action, float value);
    static String GetSkillActionDataValue2(float value);  // the third and the fourth read alike
    static String GetSkillName(int32_t skillType);
    /// `of`: who uses it. Then it says how hard it hits; otherwise what share of the piece's own strength.
    static String GetSkillDesc(int32_t skillType, const ChessStrength* of = nullptr);
    /// "<act[3].chance>" names a value of the action with that id.
    static String ParseSkillDesc(const String& text, const ChessSkillData& skill, const ChessStrength* of = nullptr);

    // ---- the league ----
    static String BuildLeagueTierName(const ChessSeasonRewardData& data);
    static String BuildLeagueTierName(int32_t tier, int32_t lp, int32_t rank, bool includeDegree = true);
    static Ptr<TextureAsset> GetLeagueTierIcon(int32_t tier, int32_t lp, int32_t rank);
    static Ptr<TextureAsset> GetLeagueTierSmallIcon(int32_t tier, int32_t lp, int32_t rank);
};

}  // namespace game
