#pragma once

#include "data/RewardRecords.h"
#include "screens/parts/item/UIItemBuffOpInfo.h"

namespace engine {
class UIGrid;
class UIProgressBar;
class UITexture;
}  // namespace engine

namespace game {

class UIAsyncTexture;
class UIEquipSkillInfo;
class UIItemBattlePowerInfo;
class UIEventGotchaContextNotifier;
class UIItemContextNotifier;
class UIItemSkillOpList;
class UIStackableItemContextNotifier;
struct ItemData;

/// For whom a thing is shown, and beside what.
struct UIItemInfoParam : UIParam {
    Ptr<ItemSchema> compareItemSchema;   // what it would feed
    Ptr<ActorSchema> targetActorSchema;  // who would wear it
    int32_t targetActorPresetIdx = 0;
    int32_t equipPresetApplyFlag = 15;  // which kinds fall back on the default preset while the hero's own is empty: gear 1, runes 2,
                                        // el-stones 4, pets 8
    int32_t minEquipmentPoten = -1, maxEquipmentPoten = -1;  // in thousandths; -1: none
    bool isHideSelectCheckMark = false;
};

/// A thing that somebody owns, in every size: a tile, a card, a tooltip. Everything in it is optional.
///
/// An entry of a list with a `bound` widget fills its texts, badges and portrait only once it can be seen.
class UIItemInfo : public UIInfo<ItemSchema> {
    COMPONENT(UIItemInfo, UIInfo<ItemSchema>)
    LAYOUT_ASKS((None, Name = 100, NamePrefix, NameSuffix, PotionExp, Quantity, RequiredQuantity, Desc, Level, ActorBonus, SetName,
                 MaxEnchantExp, CurEnchantExp, EnchantExpAmount, EnchantPercent, MaxLevel, EquipActor = 116, RarityName, GradeName,
                 ShapeName, OwnQuantity, EssenceKindName, KindType, ExclusiveBonusName, BonusOptionDesc, PotentialAvgRank, PotentialAvgRate,
                 EquippedActorName, RuneCost, ActorCardActorName, CurAwkMileage = 133, MaxAwkMileage, MaxAwkLevel, OpChangeCurDur,
                 OpChangeMaxDur, OpChangeRemainedChargeCnt, OpChangeMaxChargeCnt, AwkLevel, PotenEncCurDur, PotenEncMaxDur,
                 PotenEncRemainedChargeCnt, PotenEncMaxChargeCnt, RuneCategoryName, RuneSubCategoryName, CurOpChangeMileage,
                 MaxOpChangeMileage, ColorRarity = 200, ColorEnchantExpAmount, ColorActiveBonusOption, ColorInactiveBonusOption,
                 LevelLimit = 210),
                (Always, IfIsEquipment, IfIsMaterial, IfIsQuantityZero, IfIsQuantityNotZero, IfIsRequiredQuantityZero,
                 IfIsRequiredQuantityNotZero, IfIsLevelZero, IfIsLevelNotZero, IfHasActorBonus, IfHasNotActorBonus, IfIsSetItem,
                 IfIsExpPotion, IfIsMaxEnchant, IfIsNotMaxEnchant, IfIsNotSetItem, IfHasEnoughQuantity, IfHasNotEnoughQuantity,
                 IfIsEquippedByActor, IfIsNotEquippedByActor, IfIsNull, IfIsNotNull, IfIsMaxActorGrade = 28, IfIsNotMaxActorGrade,
                 IfHasSkillOp, IfHasNotSkillOp, IfIsActorCard, IfIsNotActorCard, IfIsGradeZero = 50, IfIsWeapon = 60, IfIsExclusiveWeapon,
                 IfIsArmor, IfIsaccessory, IfIsExclusiveEquip, IfIsActiveBonusOption, IfIsInactiveBonusOption, IfIsInActorPreset,
                 IfIsGotchaTicket, IfHasEquipSkillBonus, IfIsRuneMain, IfIsRuneSub, IfIsNotRuneMain, IfIsRune, IfIsTalisman, IfIsPet,
                 IfIsElStone, IfIsElStoneMain, IfIsElStoneSub, IfIsNotJumpingEventMaterial, IfHasFixedPotential = 90,
                 IfSetAndEquipped = 100, IfSetAndNotEquipped, IfNotSetAndEquipped, IfNotSetAndNotEquipped, IfCanNotEquip = 110,
                 IfIsMaxEnchantAndLevelZero = 120, IfIsMaxEnchantAndLevelNotZero, IfIsHasShapeType = 200, IfIsLocked = 210, IfIsNotLocked,
                 IfHasEmoticonOrEmblem = 220, IfIsHideSelectCheckMark = 230, IfCanEnchant = 235, IfCanUpgrade = 240, IfHasNoUpgradeData,
                 IfHasAwakeningData = 244, IfIsAwkLevelZero, IfIsAwkLevelNotZero, IfHasAlreadyItem = 250, IfHasElStoneBonusData = 260,
                 IfHasNotElStoneBonusData, IfIsActiveElStoneBonusOption, IfIsInactiveElStoneBonusOption, IfHasRisen))
public:
    using Options = List<ItemBuffOpResultData>;

    /// How many of it are asked for. Each new source sets it back to 0.
    int32_t RequiredQuantity = 0;
    bool IsSpecialReward = false;

    using UIInfo<ItemSchema>::SetSourceOnly;
    UISource<ItemSchema>& SetSourceOnly(const Value& source, const Ptr<UIParam>& param) override;

    int32_t AdjustedItemLevel() const { return Source() ? Source()->level + levelOffset : 0; }
    const game::ItemData* ItemData() const { return Source() ? Source()->CachedItemData() : nullptr; }
    /// Of equipment; null for everything else.
    const Options& CachedBuffOps() const { return cachedBuffOps; }
    bool CachedHasActorBonusBuffOp() const { return cachedHasActorBonusBuffOp; }
    const UIItemInfoParam* ItemParam() const { return dynamic_cast<const UIItemInfoParam*>(Param().get()); }

    FormatValue LabelFormatterValueProvider(LabelFormatterValueType valueType) const;
    bool LabelFormatterConditionChecker(LabelFormatterConditionType type) const;
    /// Its bonus for heroes or for a set works for the hero of the parameter.
    bool IsActiveBonusOption() const;

    static Options OfCategory(const Options& options, ItemBuffOpCategoryType category);
    static Options GetDefaultBuffOps(const Options& options) { return OfCategory(options, ItemBuffOpCategoryType::Default); }
    static Options GetHeroBonusBuffOps(const Options& options) { return OfCategory(options, ItemBuffOpCategoryType::HeroBonus); }
    static Options GetSetBonusBuffOps(const Options& options) { return OfCategory(options, ItemBuffOpCategoryType::SetBonus); }
    static Options GetElStoneBuffOps(const Options& options) { return OfCategory(options, ItemBuffOpCategoryType::ElStoneBonus); }

protected:
    void MakeCache() override;
    void OnRefresh() override;
    void OnEnable() override;

private:
    bool IsEmpty() const { return !Source() || Source()->type == 0; }
    int32_t DisplayRarity() const;
    void ShowGradeStars();
    void ShowPicture();
    void ShowOptions();
    void ShowSkill();
    void ShowPower();
    Ptr<UIItemBuffOpInfoParam> AboutOptions() const;
    void Renew(const Ref<UIItemBuffOpList>& list, Options options);
    void ShowOwnerOfCard();
    void ShowGauges();
    void RefreshHeavyWidget(bool delayed);
    void ShowBadges();
    void ShowGlows();
    bool IsOfWornSet() const;
    engine::Routine RefreshWhenSeen();
    void LoadPortrait(bool delayed);
    String RequirementAndKind() const;

    Ref<UIWidget> bound;
    Ref<UIGrid> gridGrade;
    Ref<UISprite> sprBgFrame, sprRarityFrame, sprRarity, sprGotchaRarityBg, sprPotentialGrade;
    bool addPrefixInName = true, addLevelInName = true, addSuffixInName = true;
    Ref<UILabel> labelName;
    Ref<UISprite> sprIcon;
    int32_t levelOffset = 0;
    Ref<UIItemBuffOpInfo> infoMainBuffOp;
    Ref<UIItemBuffOpList> listBasicBuffOp, listActorBonusBuffOp, listSetBuffOp, listAwkBuffOp, listElStoneBuffOp;
    bool hideMainOpInListBasicOps = false;
    Ref<UIEquipSkillInfo> infoEquipSkill;
    Ref<UIItemSkillOpList> listSkillOp;          // skills of its wearer that it raises
    Ref<UIItemBattlePowerInfo> battlePowerInfo;  // of the hero for whom it is shown
    Ref<UITexture> texPortrait;
    Ref<UIProgressBar> barExpRate, barActorCardQuantity;
    Ref<UILabel> labelActorCardQuantity;
    Ref<GameObject> objUnlockBtn, objEvolutionBtn, objUnlocked, objLocked;
    Ref<UILabel> actorName;
    Ref<UIGrid> gridActorGrade;  // the stars of the card's hero
    Ref<UIProgressBar> barAwkMileageRate, barOpChangeRemainedDurRate, barPotenEnchantRemainedDurRate;
    Ref<UIItemContextNotifier> equipNotifier, upgradableEquipNotifier;
    Ref<UIStackableItemContextNotifier> gotchaTicketNotifier;
    Ref<UIEventGotchaContextNotifier> eventGotchaNotifier;
    Ref<UISprite> glowEffect;    // of things for one hero alone
    Ref<UISprite> setEffect;     // its wearer has more of the same set
    Ref<UISprite> heroEffect;    // the hero for whom it is shown gets more out of it than others
    Ref<GameObject> rarityRoot;  // where its rarity glows: only one that is shown large moves
    List<Ref<UIGrid>> grids;

    Options cachedBuffOps;
    bool cachedHasActorBonusBuffOp = false;
    bool isHeavyPending = false;
    engine::RoutineHandle waiting;
    Ref<UIAsyncTexture> portraitLoader;
};

}  // namespace game
