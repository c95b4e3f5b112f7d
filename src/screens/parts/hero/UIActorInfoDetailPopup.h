#pragma once

#include "screens/parts/hero/UIActorInfo.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"
#include "ui/UITab.h"
#include "ui/UITooltipOpener.h"

namespace game {

class UIActorSkillList;
struct ActorAttrData;

/// Two or three states of a hero side by side. Arrows point up where `compare` is stronger than `source`.
struct UIActorAbilityCompareInfoSource {
    Ptr<ActorSchema> sourceActorSchema, compareActorSchema;
    Ptr<ActorSchema> initialActorSchema;  // where both began; only Absoulte and Both ask for it
    bool ignoreAttackDamageType = false;  // compare attacks though one strikes and the other casts
    int32_t equipPresetIdx = 0;

    /// What his outfit gives: the hero with nothing on beside himself.
    static Ptr<UIActorAbilityCompareInfoSource> OfOutfit(const Ptr<ActorSchema>& hero, int32_t presetIdx);
    /// What an attribute alone gives at that level, free of all else that the hero has become, and what the next level adds.
    static Ptr<UIActorAbilityCompareInfoSource> OfAttribute(const ActorSchema& hero, int32_t attrType, int32_t level);
    /// Of each ability that the attribute raises, how much it gives now, and in brackets what the next level adds.
    void ShowGains(const Ref<UIItemBuffOpList>& list, const ActorAttrData& attr) const;
};
class UIActorAbilityCompareInfo : public UIInfo<UIActorAbilityCompareInfoSource> {
    COMPONENT(UIActorAbilityCompareInfo, UIInfo<UIActorAbilityCompareInfoSource>)
    LAYOUT_ASKS((Health = 1, Attack, PhyDef, MagDef, BattlePower, FinalNormalAttack = 10, FinalSkillAttack), (Always))
public:
    enum class DisplayType : int32_t { Variance, Absoulte, Both };

protected:
    void OnRefresh() override;

private:
    List<Ptr<AbilityConfig>> compareAbils;
    DisplayType displayType = DisplayType::Variance;
};
const EnumType* EnumNames(const UIActorAbilityCompareInfo::DisplayType*);

/// What a hero's blows and skills are made of, in percent of his abilities.
class UIActorAtkFactorInfo : public UIInfo<ActorSchema> {
    COMPONENT(UIActorAtkFactorInfo, UIInfo<ActorSchema>)
protected:
    void OnRefresh() override;

private:
    Ref<UILabel> labelNormalAtkHpFactor, labelNormalAtkAtkFactor, labelNormalAtkPhyDefFactor, labelNormalAtkMagDefFactor;
    Ref<UILabel> labelSkillAtkHpFactor, labelSkillAtkAtkFactor, labelSkillAtkPhyDefFactor, labelSkillAtkMagDefFactor;
};

/// A hero's whole sheet: all of his figures, what his outfit adds, and how he compares with others of his role.
class UIActorDetailInfo : public Component {
    COMPONENT(UIActorDetailInfo, Component)
public:
    void Refresh(const Ptr<ActorSchema>& actor);
    void InitTabMode(const String& tab);
    void ChangeActorDetailMode(const String&) { Refresh(_actor); }
    Ptr<UIActorInfoParam> GetActorInfoParam() const { return _actorInfoParam; }
    void SetActorInfoParamOnly(const Ptr<UIActorInfoParam>& param) { _actorInfoParam = param; }
    void Hide();
    Func<void()> OnHideBtnPressed;

private:
    Ref<UIActorInfo> infoAll, infoEquip, infoRole;
    Ref<UIActorSkillList> listSkill;
    Ref<UIActorAtkFactorInfo> infoAtkFactor;
    Ref<UIActorAbilityCompareInfo> infoEquipCompare;
    Ref<UITabString> tabMode;
    Ptr<UISwitcherByString> switcherActorDetailPopupTab;
    Ptr<ActorSchema> _actor;
    Ptr<UIActorInfoParam> _actorInfoParam;
};

/// A hero in full, beside his card. Of whom no level is known, only who he is.
class UIActorInfoTooltip : public UITooltipBase {
    COMPONENT(UIActorInfoTooltip, UITooltipBase)
public:
    void SetSource(const Ptr<ActorSchema>& hero, const Ptr<UIParam>& param);

private:
    Ref<UIActorInfo> actorInfo;
    Ptr<UISwitcherByBool> switcherIsKnown;
};

/// Who somebody is, and on the other side his numbers.
class UIActorInfoDetailPopup : public UIPopupBase {
    COMPONENT(UIActorInfoDetailPopup, UIPopupBase)
public:
    static void Show(const UIActorInfo& actorInfo);
    void Init(const UIActorInfo& actorInfo);
    void SwitchMode();

private:
    Ref<UIActorInfo> basicInfo, detailInfo;
    Ref<UIActorSkillList> basicSkillList;
    bool _isBasic = false;
};

}  // namespace game
