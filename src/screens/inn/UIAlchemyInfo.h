/*
 * Widgets for the inn's brewing screens: a panel for a kettle, one for a recipe and one for a
 * place beside a kettle, and for each a list element and a list built on that element. A panel is
 * handed its source, and its OnRefresh fills the bound parts from it. The kettle and recipe panels
 * also answer their layouts through ValueOf and Holds, for the names listed in LAYOUT_ASKS. The
 * kettle panel keeps a KettleState beside its source and has its bar set from outside as time
 * passes.
 */
#pragma once

#include "account/inn/AlchemyDeals.h"
#include "data/ForgeRecords.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"

namespace engine {
// Names are enough here, as the header only holds these types through Ref; code that calls into
// them has to include their own headers.
class UIProgressBar;
class UISprite;
class UITexture;
}  // namespace engine

namespace game {

class UIEffectTexture;
class UIGameResourceList;
class UIRewardGenInfo;

/// A kettle: what is in it, and how far it is.
class UIAlchemyInfo : public UIInfo<AlchemySchema> {
    COMPONENT(UIAlchemyInfo, UIInfo<AlchemySchema>)
    LAYOUT_ASKS((None, IncreaseExpAmount = 10, SlotUnlockCond = 20, TargetItemName = 30, TargetItemDesc, RewardRange = 40, CurRewardAmount),
                (Always, IfIsUnlocked = 10, IfIsLocked, IfCanGetReward = 20, IfCanNotGetReward, IfIsInProgress = 30, IfIsNotInProgress,
                 IfHasAlchemy = 40, IfHasNotAlchemy, IfIsEmptyActorSlot = 50, IfIsNotEmptyActorSlot,
                 IfIsIdle = 60  // it waits for a light
                 ))
public:
    // Null while no kettle is set, so test it before use. The recipe is looked up anew at each
    // call. The return type needs game:: because inside the class the bare name means this method.
    const game::AlchemyData* AlchemyData() const { return Source() ? AlchemyDeals::RecipeOf(Source().get()) : nullptr; }
    // A reference into the panel, valid only as long as the panel lives; copy it to keep it
    // longer.
    const KettleState& State() const { return _state; }
    /// As time goes by.
    void SetInProgressBar(float share, int64_t left);

protected:
    void OnRefresh() override;

private:
    FormatValue ValueOf(LabelFormatterValueType value) const;
    bool Holds(LabelFormatterConditionType condition) const;

    Ref<UIProgressBar> barInprogress;
    Ref<UILabel> labelRemainedTime;
    Ref<UIRewardGenInfo> infoReward;
    Ref<UIEffectTexture> rewardEffectTexture, inProgressEffectTexture;
    KettleState _state;
};

class UIAlchemyListElem : public UIAlchemyInfo {
    COMPONENT(UIAlchemyListElem, UIAlchemyInfo)
};
class UIAlchemyList : public UIList<UIAlchemyListElem, AlchemySchema> {
    COMPONENT(UIAlchemyList, UIList<UIAlchemyListElem, AlchemySchema>)
};

/// What a kettle could make.
class UIAlchemyRecipeInfo : public UIInfo<const AlchemyData> {
    // The source type is const, so the panel can read a recipe but not change it.
    COMPONENT(UIAlchemyRecipeInfo, UIInfo<const AlchemyData>)
    LAYOUT_ASKS((None, RamainedSlotCount = 10, MaxSlotCount, CurAmount = 20, IncreaseExpAmount = 30, CraftTime = 40, TargetItemName = 50,
                 TargetItemDesc, RewardRange = 60, UnlockCond = 70, UnlockHint),
                (Always, IfIsUnlocked = 10, IfIsLocked, IfHasRemainedSlot = 20, IfHasNotRemainedSlot, IfIsItemType = 30, IfIsNotItemType,
                 IfTakesThings = 40, IfTakesNothing))
public:
    static String NameOf(const AlchemyData& recipe);

protected:
    void OnRefresh() override;

private:
    FormatValue ValueOf(LabelFormatterValueType value) const;
    bool Holds(LabelFormatterConditionType condition) const;

    Ref<UIRewardGenInfo> infoReward;
    Ref<UIGameResourceList> listCosts;  // of one try
};

class UIAlchemyRecipeListElem : public UIAlchemyRecipeInfo {
    COMPONENT(UIAlchemyRecipeListElem, UIAlchemyRecipeInfo)
public:
    using UIAlchemyRecipeInfo::SetSourceOnly;
    // Clears the tags before the base takes the new recipe. The using line above keeps the base's
    // other SetSourceOnly overloads visible, which this override would otherwise hide.
    UISource<const AlchemyData>& SetSourceOnly(const Value& source, const Ptr<UIParam>& param) override {
        ResetTags();
        return UIAlchemyRecipeInfo::SetSourceOnly(source, param);
    }
};
class UIAlchemyRecipeList : public UIList<UIAlchemyRecipeListElem, const AlchemyData> {
    COMPONENT(UIAlchemyRecipeList, UIList<UIAlchemyRecipeListElem, const AlchemyData>)
};
struct UIAlchemyRecipeListSorter {
    using Sorter = Func<void(List<const AlchemyData*>&)>;
    /// What can be brewed now comes first.
    static const Sorter& DefaultSorter();
};

/// A place beside a kettle, and who stirs there.
struct UIAlchemyActorSlotInfoSource {
    // Made with defaults, a source is place 0, with role type 0 and nobody in it.
    int32_t idx = 0;
    int32_t roleType = 0;    // who does it best; All: anybody
    String actorId = NilId;  // NilId: it is free
};
class UIAlchemyActorSlotInfo : public UIInfo<UIAlchemyActorSlotInfoSource> {
    COMPONENT(UIAlchemyActorSlotInfo, UIInfo<UIAlchemyActorSlotInfoSource>)
    LAYOUT_ASKS((None, AmountBonus), (Always, IfHasRoleBonus = 10, IfHasNotRoleBonus, IfIsEmpty = 20, IfIsNotEmpty))
protected:
    void OnRefresh() override;

private:
    Ref<UISprite> spriteRoleType;
    Ref<UITexture> texPortrait;
};

class UIAlchemyActorSlotListElem : public UIAlchemyActorSlotInfo {
    COMPONENT(UIAlchemyActorSlotListElem, UIAlchemyActorSlotInfo)
};
class UIAlchemyActorSlotList : public UIList<UIAlchemyActorSlotListElem, UIAlchemyActorSlotInfoSource> {
    COMPONENT(UIAlchemyActorSlotList, UIList<UIAlchemyActorSlotListElem, UIAlchemyActorSlotInfoSource>)
};

}  // namespace game
