#pragma once

#include "account/hero/SkillSchemaUtil.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"
#include "ui/UITooltipOpener.h"

namespace engine {
class UISprite;
class UITexture;
}  // namespace engine

namespace game {

class UIActorAttributeContextNotifier;
class UIActorContextNotifier;
class UIActorSkillContextNotifier;
struct SkillData;

/// Whose skill it is, and how it is shown.
struct UISkillInfoParam : UIParam {
    Ptr<ActorSchema> actorSchema;
    bool forceUnlock = false;  // shown as open whatever the hero has reached
    bool suppressNotifier = false;
    int32_t targetPresetIdx = 0;  // whose things add to its level
};

/// One skill of a hero, of either kind: its disc, or everything about it.
class UISkillInfo : public UIInfo<UnifiedSkillSchema> {
    COMPONENT(UISkillInfo, UIInfo<UnifiedSkillSchema>)
    LAYOUT_ASKS((None, Level, Name, MPCost, CoolTime, Desc, MaxLevel, SkillRange, UnlockCondition = 9, Abillity = 11, Chain, SwitchLevel,
                 SkillSlotType, AutoUseCond, Dialog, Growth, Use),
                (Always, IfIsUnlocked, IfIsNotPassiveSkill, IfHasLearned, IfIsNotMaxLevel = 5, IfIsLocked, IfCanApplyCritical, IfIsAwkSkill,
                 IfHasUnlockCondition = 10, IfNotHasUnlockCondition, IfIsCurrentLevel = 20, IfIsLevelZero, IfCooldownGreaterThanZero,
                 IfCooldownEqualToZero, IfIsFriendshipOrRage = 100, IfIsNotFriendshipOrRage, IfIsNotPassiveAndCanApplyCritical,
                 IfIsNotPassiveAndCanNotApplyCritical))
public:
    /// What things add counts too.
    int32_t AdjustedSkillLevel() const;
    /// Shows it so many levels further.
    void ChangeLevelOffset(int32_t offset);
    int32_t SkillType() const;  // 0: none
    const game::SkillData* SkillData() const;
    const UISkillInfoParam* SkillParam() const { return dynamic_cast<const UISkillInfoParam*>(Param().get()); }

    FormatValue LabelFormatterValueProvider(LabelFormatterValueType valueType) const;
    bool LabelFormatterConditionChecker(LabelFormatterConditionType type) const;

protected:
    void OnRefresh() override;

private:
    const ActorSchema* Hero() const { return SkillParam() ? SkillParam()->actorSchema.get() : nullptr; }
    bool IsUnlocked() const;
    int32_t MaxLevel() const;
    String SlotName() const;
    String FrameName() const;
    float SkillRange() const;

    void ShowBadges();

    Ref<GameObject> nullObj, notNullObj, awkSkillNullEffectRoot;
    Ref<UIActorSkillContextNotifier> skillNotifier;  // it can grow
    Ref<UIActorContextNotifier> awkSkillNotifier;
    Ref<UIActorAttributeContextNotifier> attributeNotifier;
    bool addPrefixInName = true;
    Ref<UITexture> texIcon;
    Ref<UISprite> sprFrame;  // its hero's element, and whether it is used or always works
    int32_t levelOffset = 0;
};

class UISkillListElem : public UISkillInfo {
    COMPONENT(UISkillListElem, UISkillInfo)
public:
    using UISkillInfo::SetSourceOnly;
    UISource<UnifiedSkillSchema>& SetSourceOnly(const Value& source, const Ptr<UIParam>& param) override {
        ResetTags();
        return UISkillInfo::SetSourceOnly(source, param);
    }
};

/// A hero's skills: all that his race can raise, learned or not.
class UIActorSkillList : public UIList<UISkillListElem, UnifiedSkillSchema> {
    COMPONENT(UIActorSkillList, UIList<UISkillListElem, UnifiedSkillSchema>)
public:
    void SetSourceListFromActorSchema(const Ptr<ActorSchema>& actorSchema);
    /// These and no others; for awakening skills.
    void SetSkills(const Ptr<ActorSchema>& actorSchema, const List<Value>& skills);

private:
    bool forceUnlock = false, suppressNotifier = false;
};

/// The disc that is chosen; null without one.
GameObject* ChosenDisc(const Ref<UIActorSkillList>& list);

/// What a skill does, beside its disc.
class UISkillInfoTooltip : public UITooltipBase {
    COMPONENT(UISkillInfoTooltip, UITooltipBase)
public:
    void Show(UISkillInfo& info);

private:
    Ref<UISkillInfo> skillInfo;
};

class UISkillTooltipOpener : public UITooltipOpener {
    COMPONENT(UISkillTooltipOpener, UITooltipOpener)
public:
    void ShowSkillInfoTooltip(UISkillInfo& info);
};

}  // namespace game
