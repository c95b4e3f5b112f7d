#pragma once

#include "account/item/ItemSchemaUtil.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"

namespace engine {
class UISprite;
}

namespace game {

/// Whose option a line shows, and for whom.
struct UIItemBuffOpInfoParam : UIParam {
    enum class DisplayType : int32_t { Single, Absoulte, Both };

    Ptr<ItemSchema> itemSchema;  // without it an option counts as locked
    Ptr<ActorSchema> reqActorSchema;
    int32_t targetPresetIdx = 0;
    bool showHyphen = false;               // in place of the value
    int32_t minPoten = -1, maxPoten = -1;  // in thousandths; -1: the end of the option's range
    DisplayType displayType = DisplayType::Single;
    float absoulteValue = 0;  // Both shows it before the option's own
};

/// One line of what a thing does for its wearer.
class UIItemBuffOpInfo : public UIInfo<ItemBuffOpResultData> {
    COMPONENT(UIItemBuffOpInfo, UIInfo<ItemBuffOpResultData>)
    LAYOUT_ASKS((None, OpName, OpValue, RawOpValue = 5, MinValue, MaxValue, UnlockLevel, PotentialRate, CategoryName, GroupId,
                 ReqAwkLevelForEnchantPotential, UnlockAwkLevel, ColorOpName = 100, ColorOpValue, ColorUpValue = 103, ColorDownValue,
                 SetPieces, MarkedName),
                (Always, IfIsActorBonusOrSetBuffOp, IfIsNotActorBonusOrSetBuffOp, IfIsPercentAbility, IfIsNonPercentAbility,
                 IfShowHyphenFlagIsTrue = 7, IfShowHyphenFlagIsFalsePositive, IfShowHyphenFlagIsFalseNegative, IfIsMax = 201, IfIsHigh,
                 IfIsLocked, IfIsUnlocked, IfCanChangeItemOpSpecial, IfCanNotChangeItemOpSpecial, IfIsDefaultCategory,
                 IfIsNotDefaultCategory, IfHasChangeCandidate = 300, IfHasNotChangeCandidate, IfCanEnchantPotential,
                 IfCanNotEnchantPotential, IfIsReqAwkLevelUpForPotentialEnchant, IfIsNotReqAwkLevelUpForPotentialEnchant,
                 IfIsLockedByAwkLevel, IfIsRemainedOneMoreAwkLevelToUnlock, IfHasFixedPotential = 400, IfIsOfSet))
public:
    bool IsUnlockedAbil() const;
    int32_t GetUnlockLevel() const;     // -1: unknown
    int32_t GetUnlockAwkLevel() const;  // -1: never, or unknown
    /// It does nothing for the hero of the parameter.
    bool IsDisable() const { return Given() && IsDisable(*Source(), *Given()); }
    static bool IsDisable(const ItemBuffOpResultData& option, const UIItemBuffOpInfoParam& about);
    /// So many of its set have to be worn for it; 0: it is of no set.
    int32_t GetSetPieces() const;
    /// Where it stands among the item's own options; -1 for those that come of a set or an awakening.
    int32_t FindPosition() const;
    int32_t GetPotentialOpSeed() const;
    float GetPotentialOpRate() const { return ItemSchemaUtil::ConvertSeedToRate(GetPotentialOpSeed()); }
    int32_t GetReqAwkLevelForPotentialEnchant() const;
    bool IsFixed() const;
    /// Its name tells in brackets what it is a share of, which a narrow line has no room for.
    static bool IsShare(const ItemBuffOpResultData& option);
    bool CanChangeItemOpSpecial() const;
    bool HasChangeCandidate() const;
    bool CanEnchantPotential() const;

    FormatValue LabelFormatterValueProvider(LabelFormatterValueType valueType) const;
    bool LabelFormatterConditionChecker(LabelFormatterConditionType conditionType) const;

protected:
    void OnRefresh() override;

private:
    const UIItemBuffOpInfoParam* Given() const { return dynamic_cast<const UIItemBuffOpInfoParam*>(Param().get()); }
    const ItemSchema* Item() const;
    bool IsLocked() const { return IsDisable() || !IsUnlockedAbil(); }
    float AmountAt(int32_t seed) const;
    float RangeEnd(int32_t potential, ItemOpSeed end) const;
    void ShowSetPieces();

    Ref<UISprite> sprAbility, sprSetNum, sprReqAwkLevel, sprPotentialGrade;
    bool useColorSetBuffRarity = false;
    Ref<UISprite> sprSetBuffRarity;
    Ref<UILabel> labelPotentialRank;
    Ref<UIWidget> valueAnchor;
};

class UIItemBuffOpListElem : public UIItemBuffOpInfo {
    COMPONENT(UIItemBuffOpListElem, UIItemBuffOpInfo)
public:
    using UIItemBuffOpInfo::SetSourceOnly;
    UISource<ItemBuffOpResultData>& SetSourceOnly(const Value& source, const Ptr<UIParam>& param) override {
        ResetTags();
        return UIItemBuffOpInfo::SetSourceOnly(source, param);
    }
};
class UIItemBuffOpList : public UIList<UIItemBuffOpListElem, ItemBuffOpResultData> {
    COMPONENT(UIItemBuffOpList, UIList<UIItemBuffOpListElem, ItemBuffOpResultData>)
protected:
    List<Value> DoFilter(const List<Value>& sources) override;
};

}  // namespace game
