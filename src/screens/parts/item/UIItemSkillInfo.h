#pragma once

#include <optional>

#include "data/RewardRecords.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"

namespace engine {
class UISprite;
class UIWidget;
}  // namespace engine

namespace game {

struct SkillData;

// ---- levels that a thing adds to its wearer's own skills ----

struct UIItemSkillOpInfoParam : UIParam {
    String exStr = Empty;  // what stands behind the skill: mostly a difference of levels
    bool isRemoved = false, isDisable = false;
};

/// One skill that a thing raises, in one number: see ItemSchemaUtil::MakeItemSkillOpVal. 0: none.
class UIItemSkillOpInfo : public UIInfo<int32_t> {
    COMPONENT(UIItemSkillOpInfo, UIInfo<int32_t>)
    LAYOUT_ASKS((None, SkillName, SkillLevel, ExStr, ColorSkillName = 100, ColorSkillLevel, ColorUpOrDown, ColorUp, ColorDown),
                (Always, IfIsExStrParseFailedOrIsDisable, IfIsRemoved, IfIsNotRemoved, IfIsDisable, IfIsEnable))
public:
    FormatValue LabelFormatterValueProvider(LabelFormatterValueType valueType) const;
    bool LabelFormatterConditionChecker(LabelFormatterConditionType type) const;

protected:
    void OnRefresh() override;

private:
    const UIItemSkillOpInfoParam& Given() const;
    std::optional<int32_t> Difference() const;

    Ref<UISprite> sprUpArrow, sprDownArrow;
};

class UIItemSkillOpListElem : public UIItemSkillOpInfo {
    COMPONENT(UIItemSkillOpListElem, UIItemSkillOpInfo)
public:
    using UIItemSkillOpInfo::SetSourceOnly;
    UISource<int32_t>& SetSourceOnly(const Value& source, const Ptr<UIParam>& param) override {
        ResetTags();
        return UIItemSkillOpInfo::SetSourceOnly(source, param);
    }
};
class UIItemSkillOpList : public UIList<UIItemSkillOpListElem, int32_t> {
    COMPONENT(UIItemSkillOpList, UIList<UIItemSkillOpListElem, int32_t>)
};

// ---- the skill that a thing brings along ----

struct UIEquipSkillInfoSource {
    Ptr<ItemSchema> item;
    int32_t minPoten = 0, maxPoten = 0;  // in thousandths
    int32_t skillType = 0, skillLevel = 0;

    const SkillData* CachedSkillData() const;
    /// What a thing's own skill is, at the level that battles take. Null for things without one.
    static Ptr<UIEquipSkillInfoSource> Of(const Ptr<ItemSchema>& item, int32_t minPoten, int32_t maxPoten);

private:
    mutable const SkillData* data = nullptr;
};

/// Runes, talismans and heroes' own weapons do something in battles that no other thing does.
class UIEquipSkillInfo : public UIInfo<UIEquipSkillInfoSource> {
    COMPONENT(UIEquipSkillInfo, UIInfo<UIEquipSkillInfoSource>)
    LAYOUT_ASKS((None, Ability, AutoUseCond, CoolTime, Name, PotentialAbility),
                (Always, IfCooldownGreaterThanZero, IfCooldownMaxValue, IfIsTalisman))
public:
    FormatValue LabelFormatterValueProvider(LabelFormatterValueType valueType) const;
    bool LabelFormatterConditionChecker(LabelFormatterConditionType type) const;

protected:
    void OnRefresh() override;

private:
    List<Ref<UIWidget>> anchors;
};

}  // namespace game
