#pragma once

#include "battle/rules/actor/ActorParameter.h"
#include "data/RewardRecords.h"
#include "engine/object/Tween.h"
#include "screens/parts/item/UIItemBuffOpInfo.h"
#include "ui/UIList.h"

namespace engine {
class UIGrid;
class UIProgressBar;
class UITexture;
}  // namespace engine

namespace game {

class UIActorContextNotifier;
class UIAsyncTexture;
class UIItemInfo;
class UIModelViewer;
class UIProgressBarFiller;
struct TeamSchema;

/// Whose hero a panel shows, and in which of his outfits. `UIActorInfoParam::Own()` is the player's, as he stands.
struct UIActorInfoParam : UIParam {
    Ptr<TeamSchema> teamSchema;
    bool isRotation = false;  // lent for a while: never above his highest level
    int32_t targetPresetIdx = 0;
    int32_t equipPresetApplyFlag = 15;  // which kinds fall back on the default outfit where the shown one is empty
    int32_t alchemySlotIdx = -1, alchemyActorSlotIdx = -1;

    static Ptr<UIActorInfoParam> Own(int32_t presetIdx = 0, int32_t equipPresetApplyFlag = 15);
    /// For another screen: the same team and outfit, no place in a kettle.
    Ptr<UIActorInfoParam> Clone() const;
};

enum class UIAbilityType : int32_t { None, Health, Attack, PhyDef, MagDef, BattlePower, FinalNormalAttack = 10, FinalSkillAttack };
const EnumType* EnumNames(const UIAbilityType*);

/// One figure of a hero's strength: {"AbilityRow": "Health"} in a layout.
struct AbilityConfig {
    UIAbilityType abilityType = UIAbilityType::None;
    bool addBonusAbility = false;  // what outfit and skills add stands behind it
    Ref<UILabel> labelName, labelValue;
    Ref<UISprite> sprUpArrow, sprDownArrow;  // of comparisons
    static const RecordType Type;
};

/// How a figure compares with the best of his role, alone and with all that he wears and has learned: {"AbilityBar": "Health"}.
struct BarAbilityConfig {
    UIAbilityType abilityType = UIAbilityType::None;
    Ref<UIProgressBar> barBase, barAfterEquip;
    Ref<GameObject> objBaseArrow, objAfterArrow;  // he is beyond the scale
    static const RecordType Type;
};

/// A hero in every size: a card, a line, a whole sheet of numbers. Everything in it is optional.
///
/// Entries of lists with a `bound` widget load faces and write texts only once they can be seen.
class UIActorInfo : public UIInfo<ActorSchema> {
    COMPONENT(UIActorInfo, UIInfo<ActorSchema>)
    LAYOUT_ASKS((None, Level = 100, Name, EnchantLevel, BattlePower, CurExp, MaxExp, ActorRewardName = 109, ActorRewardDesc,
                 CurEnchantExp = 112, MaxEnchantExp, Grade, RoleType, AwkLevel, CostLevel, HiredCnt, PositionType, StrongTags, WeakTags,
                 HelpCnt, Story = 200, Nickname, Dialogue, Desc, ShortStory, AIAggressionTactics = 300, AITargetTactics, FlagPvpLoc = 400,
                 ChallengeAchievementProgress = 500, AlchemyAmountBonus = 600, Satiety = 700, FoodAbilSyncPointLevel,
                 FoodAbilSyncPointProgressForNextLevel, MaxSatiety),
                (Always, IfMaxLevel = 10, IfNotMaxLevel, IfMaxGrade, IfNotMaxGrade, IfMaxCostLevel, IfNotMaxCostLevel,
                 IfMaxEnchantLevel = 20, IfNotMaxEnchantLevel, IfIsEnchantLevelNotZero, IfIsEnchantLevelZero, IfIsLocked = 30, IfIsUnlocked,
                 IfIsInSquad = 40, IfIsNotInSquad, IfIsControlActor = 50, IfIsNotControlActor, IfUsableAiTactics = 54, IfNotUsableAiTactics,
                 IfControllableActor = 60, IfNotControllableActor, IfHasRune, IfHasNotRune, IfHasMainRune, IfHasNotMainRune, IfHasElStone,
                 IfHasNotElStone, IfHasMainElStone, IfHasNotMainElStone, IfHasPet, IfHasNotPet, IfIsFlagPvp = 101, IfIsFlagPvpGrand,
                 IfIsFlagPvpOrFlagPvpGrand, IfNotOwned = 110, IfIsAwakening = 120, IfIsNotAwakening, IfIsAlchemySlotAssign = 130,
                 IfIsAlchemyInProgress, IfIsFoodAbilSyncPointMaxLevelAndMaxProgress = 140, IfIsNotFoodAbilSyncPointMaxLevelAndMaxProgress))
public:
    int32_t squadIdx = 0;  // by which "in the squad" is meant
    int32_t AIAggressionTactics = 0, AITargetTactics = 0;
    void RefreshAiTargetTacticsIcon();

    const game::RaceData* RaceData() const { return Source() ? Source()->CachedRaceData() : nullptr; }
    const UIActorInfoParam* ActorParam() const { return dynamic_cast<const UIActorInfoParam*>(Param().get()); }
    const game::TeamSchema* TeamSchema() const;
    bool IsMyTeam() const;

    /// "Equip" counts only what he wears. From the next refresh on.
    void ChangeAblityTag(const String& tag) { _abilityTag = tag; }
    const String& AbilityTag() const { return _abilityTag; }
    /// Everything that he can do, in numbers. Worked out once between two refreshes.
    const ActorParameterBase& GetParameter() const;
    static std::unique_ptr<ActorParameterBase> CreateParameterByApplyFlagType(const Ptr<ActorSchema>& actor, int32_t applyFlag,
                                                                              int32_t presetIdx, int32_t equipPresetApplyFlag);

    FormatValue LabelFormatterValueProvider(LabelFormatterValueType valueType) const;
    bool LabelFormatterConditionChecker(LabelFormatterConditionType type) const;
    float GetFoodAbilSyncPointProgressRate() const;  // in percent
    static String GetAbilityName(const game::RaceData* race, UIAbilityType type);
    String GetAbilityValue(const AbilityConfig& row, const ActorParameterBase& stats, bool exceptInitial) const;
    static int32_t CalcAbility(UIAbilityType type, const ActorParameterBase& stats, bool initial);
    static String FormatAbility(int32_t ability, int32_t bonusAbility);
    /// 1: as good as the best of his role at that stage of growing.
    static float CalcAbilityProgress(UIAbilityType type, const ActorParameterBase& stats, bool initial);

    /// How he fills up, or makes room.
    void PlayIncSatietyAnim(int32_t incAmount);

    Ref<UIActorContextNotifier> notifier;  // its screen says what it counts

protected:
    void OnRefresh() override;
    void OnEnable() override;

    List<Ptr<AbilityConfig>> abilities;
    List<Ptr<BarAbilityConfig>> barAbilities;

private:
    void ShowGrade();
    void ShowGauges();
    void FillSatiety(int32_t satiety, bool instant);
    void ShowOptions();
    void ShowAbilities();
    void RefreshAbilityBar();
    void ListOptionsOf(int32_t applyFlag, const Ref<UIItemBuffOpList>& list) const;
    void FillLabelAndPortrait(bool delayed);
    engine::Routine FillWhenSeen();
    Ptr<ItemSchema> WornAt(EquipSlotType slot) const;
    template <class Test>
    bool WearsAny(Test&& test) const;
    String PlaceInLeague() const;
    FormatValue ChallengeProgress() const;

    Ref<UIWidget> bound;
    Ref<UIGrid> gridGrade, gridStrong, gridWeak;
    Ref<UISprite> sprGradeBg, sprGradeBar, sprRoleType, sprElement, sprAiTacticsTarget, spriteAwkLevel;
    Ref<UITexture> texPortrait, textGrayPortrait;
    Ref<UIModelViewer> modelViewer;
    Ref<UIProgressBar> barExp, barFoodAbilSyncPointProgress;
    Ref<UIProgressBarFiller> barSatiety;
    Ref<UILabel> labelLevelLimit;    // how levels go on for whoever is at the highest; empty for others
    Ref<UILabel> labelAbilityNotes;  // what his numbers don't tell
    Ref<UIItemBuffOpList> listAllAppliableOps, listAtkOps, listDefOps, listBalanceOps, listRuneDefaultOps, listElStoneDefaultOps,
        listPetDefaultOps;
    Ref<UIItemInfo> infoRuneMain;
    Ref<GameObject> isNotNullActor, isNullActor;

    String _abilityTag;
    mutable std::unique_ptr<ActorParameterBase> _parameter;
    bool isFillPending = false;
    engine::RoutineHandle waiting;
    Ref<UIAsyncTexture> portraitLoader;
};

/// A card of a list.
class UIActorListElem : public UIActorInfo {
    COMPONENT(UIActorListElem, UIActorInfo)
public:
    using UIActorInfo::SetSourceOnly;
    /// Tags are those of the hero before: whoever sets some sets them again after every renewal.
    UISource<ActorSchema>& SetSourceOnly(const Value& source, const Ptr<UIParam>& param) override {
        ResetTags();
        return UIActorInfo::SetSourceOnly(source, param);
    }
    void ShowDetailPopup();
};
class UIActorList : public UIList<UIActorListElem, ActorSchema> {
    COMPONENT(UIActorList, UIList<UIActorListElem, ActorSchema>)
};

}  // namespace game
