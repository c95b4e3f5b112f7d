#pragma once

#include "screens/parts/item/UIItemBuffOpInfo.h"
#include "screens/parts/item/UIItemCompareInfoSource.h"
#include "screens/parts/item/UIItemSkillInfo.h"

namespace engine {
class UILabel;
}

namespace game {

// ---- battle power ----

struct UIItemBattlePowerParam : UIParam {
    explicit UIItemBattlePowerParam(int32_t power) : comparePower(power) {}
    int32_t comparePower;
};

/// What a thing adds to its wearer's battle power, and how much more or less that is than with the other one.
class UIItemBattlePowerInfo : public UIInfo<int32_t> {
    COMPONENT(UIItemBattlePowerInfo, UIInfo<int32_t>)
public:
    /// The shown thing's power; the parameter has the other's.
    void Refresh() override;

private:
    Ref<UILabel> labelValue;
    Ref<GameObject> stateCompare;  // seen while they differ
    Ref<UILabel> labelDiff, labelCompareValue, labelBraketOpen, labelBraketClose;
    Ref<UISprite> sprUpArrow, sprDownArrow;
};

// ---- one option beside its like ----

struct UIItemBuffOpCompareInfoSource {
    Ptr<ItemBuffOpResultData> sourceOp, compareTargetOp;  // the second is absent when the other thing has no such option
    Ptr<ItemSchema> sourceItem, compareTartetItem;
    Ptr<ActorSchema> reqActorSchema;
    int32_t targetActorPresetIdx = 0;
};

class UIItemBuffOpCompareInfo : public UIInfo<UIItemBuffOpCompareInfoSource> {
    COMPONENT(UIItemBuffOpCompareInfo, UIInfo<UIItemBuffOpCompareInfoSource>)
    LAYOUT_ASKS((None, Difference = 100, ColorDifference),
                (Always, BothLocked, BothUnlocked, SourceLocked, SourceUnlocked, CompareTargetLocked, CompareTargetUnlocked, SameOpAmount,
                 OnlySourceLocked, SameItemAndSameMaxLevel, IfHasDifference = 100, IfIsCompared))
public:
    void Refresh() override;
    /// What the hero would have more of than now. Where no hero is given, all counts that works already.
    float Difference() const { return Difference(*Source()); }
    static float Difference(const UIItemBuffOpCompareInfoSource& pair);
    FormatValue LabelFormatterValueProvider(LabelFormatterValueType valueType) const;
    bool LabelFormatterConditionChecker(LabelFormatterConditionType type) const;

private:
    static Ptr<UIItemBuffOpInfoParam> About(const Ptr<ItemSchema>& item, const UIItemBuffOpCompareInfoSource& pair);
    Ref<UIItemBuffOpInfo> sourceInfo, compareTargetInfo;
};

class UIItemBuffOpCompareListElem : public UIItemBuffOpCompareInfo {
    COMPONENT(UIItemBuffOpCompareListElem, UIItemBuffOpCompareInfo)
public:
    using UIItemBuffOpCompareInfo::SetSourceOnly;
    UISource<UIItemBuffOpCompareInfoSource>& SetSourceOnly(const Value& source, const Ptr<UIParam>& param) override {
        ResetTags();
        return UIItemBuffOpCompareInfo::SetSourceOnly(source, param);
    }
};
class UIItemBuffOpCompareList : public UIList<UIItemBuffOpCompareListElem, UIItemBuffOpCompareInfoSource> {
    COMPONENT(UIItemBuffOpCompareList, UIList<UIItemBuffOpCompareListElem, UIItemBuffOpCompareInfoSource>)
};

// ---- the whole thing ----

/// A thing that could take the place of another: each of its options beside the other's, skills, and battle power. Alone, when there is no
/// other.
class UIItemCompareInfo : public UIInfo<UIItemCompareInfoSource> {
    COMPONENT(UIItemCompareInfo, UIInfo<UIItemCompareInfoSource>)
    LAYOUT_ASKS((None, BonusOpDesc), (Always, BonusOpsListIsEmpty, ActorOpsListIsEmpty, SetOpsListIsEmpty, SkillOpsListIsEmpty,
                                      ElStoneOpsListIsEmpty, BasicOpsListIsEmpty, HasShares))
public:
    using Options = List<ItemBuffOpResultData>;
    using Pairs = List<Ptr<UIItemBuffOpCompareInfoSource>>;

    /// One line of skills, and how it is shown.
    struct ItemSkillOpTuple {
        int32_t skillOpSource = 0;
        Ptr<UIItemSkillOpInfoParam> param;
    };

    /// One pair for each option, with the first of the others' that raises the same and has no partner yet. `common` has the rest.
    static Pairs CompareBuffOps(const Options& sourceOps, const Options& compareOps, const UIItemBuffOpCompareInfoSource& common);
    /// Compared ones first, then those that would be lost, then those that do nothing for the hero.
    static List<ItemSkillOpTuple> CompareSkillOps(bool showDiff, const List<int32_t>& sourceSkillOps, const List<int32_t>& compareSkillOps,
                                                  const ItemSchema* compareItemSchema, const ActorSchema* actorSchema, bool forceCompare);

    FormatValue LabelFormatterValueProvider(LabelFormatterValueType valueType) const;
    bool LabelFormatterConditionChecker(LabelFormatterConditionType type) const;

protected:
    void OnRefresh() override;

private:
    void ShowSkills();

    Ref<UIItemBattlePowerInfo> battlePowerInfo;
    Ref<UIItemBuffOpCompareInfo> comparedMainOpInfo;
    Ref<UIItemBuffOpCompareList> listComparedBasicOps;  // where there are no lists for the rest, it follows here
    bool hideMainOpInListBasicOps = false;
    bool onlyDifferences = false;  // what stays as it was is left out
    Ref<GameObject> rootSame;      // then nothing else may be left
    Ref<UIItemBuffOpCompareList> listComparedActorOps, listComparedSetOps, listComparedAwkOps, listComparedElStoneOps;
    Ref<UIItemSkillOpList> listSkillOps;
    bool showDiff = true;  // of skills; else their levels
};

}  // namespace game
