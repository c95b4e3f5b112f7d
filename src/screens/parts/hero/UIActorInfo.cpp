/*
 * Draws a hero on a panel: grade, gauges, figures, lists of options, elements and portrait.
 * OnRefresh() drops the cached stats and draws anew; the parts that need numbers get them through
 * GetParameter(), which works them out once for the hero, his preset and the current tag. Labels
 * and portrait come last, and on a panel bound to a widget they wait until that can be seen, with
 * a routine that OnEnable() starts again if the panel was hidden meanwhile. Parts that a layout
 * lacks are skipped.
 */
#include "screens/parts/hero/UIActorInfo.h"

#include <algorithm>
#include <cmath>

#include "account/hero/ActorDescTool.h"
#include "account/hero/FoodDataUtil.h"
#include "account/hero/SkillDescTool.h"
#include "account/item/ItemDescTool.h"
#include "account/team/Session.h"
#include "battle/rules/actor/AbilityLimits.h"
#include "data/BalanceManager.h"
#include "data/ExpRecords.h"
#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "data/tables/ColorTable.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UIGrid.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIPanel.h"
#include "engine/ui/UIProgressBar.h"
#include "engine/ui/UISprite.h"
#include "screens/parts/hero/UIActorInfoDetailPopup.h"
#include "screens/parts/item/UIItemInfo.h"
#include "screens/parts/notifier/NotifierContexts.h"
#include "showcase/UIModelViewer.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIAsyncTexture.h"
#include "ui/UIProgressBarFiller.h"

namespace game {

RECORD_ENUM(UIAbilityType, None, Health, Attack, PhyDef, MagDef, BattlePower, FinalNormalAttack, FinalSkillAttack)
RECORD(AbilityConfig, abilityType, addBonusAbility, labelName, labelValue, sprUpArrow, sprDownArrow)
MAY_LACK(AbilityConfig, labelName)
RECORD(BarAbilityConfig, abilityType, barBase, barAfterEquip, objBaseArrow, objAfterArrow)
MEMBERS(UIActorInfo, squadIdx, notifier, abilities, barAbilities, bound, gridGrade, gridStrong, gridWeak, sprGradeBg, sprGradeBar,
        sprRoleType, sprElement, sprAiTacticsTarget, spriteAwkLevel, texPortrait, textGrayPortrait, modelViewer, barExp, labelLevelLimit,
        barSatiety, barFoodAbilSyncPointProgress, listAllAppliableOps, labelAbilityNotes, listAtkOps, listDefOps, listBalanceOps,
        listRuneDefaultOps, listElStoneDefaultOps, listPetDefaultOps, infoRuneMain, isNotNullActor, isNullActor, labelFormatters, switchers)
MAY_LACK(UIActorInfo)
MEMBERS(UIActorListElem)
METHODS(UIActorListElem, ShowDetailPopup)
MEMBERS(UIActorList)

namespace {

using Ability = ActorAbilityType;
using enum ActorAbilityType;
using Stats = ActorParameterBase;

constexpr int32_t Physical = 1, Magic = 2, SkillHit = 8;  // DamageType, HitTypeDefine

void SetSprite(const Ref<UISprite>& sprite, const String& name) {
    if (sprite) sprite->SetSprite(name);
}

// ---- what the lists of options hold, in their order ----

const Ability Attacks[] = {Str,
                           AtkSpdRate,
                           HpDrain,
                           DefPiercing,
                           Accuracy,
                           Critical,
                           CriticalDmgRate,
                           NormalEnemyAtkRate,
                           EliteEnemyAtkRate,
                           PvPAtkRate,
                           DefaultAttackAtkRate,
                           SkillAtkRate,
                           UltimateSkillAtkRate};
const Ability Defences[] = {Res,
                            Int,
                            Stm,
                            Tough,
                            Evade,
                            CriticalDef,
                            CriticalDmgDefRate,
                            NormalEnemyDefRate,
                            EliteEnemyDefRate,
                            PvPDefRate,
                            DefaultAttackDefRate,
                            SkillDefRate,
                            UltimateSkillDefRate,
                            ReflectAllDmgRate,
                            ReflectPhyDmgRate,
                            ReflectMagDmgRate,
                            HpRecoverPerSec,
                            HpRecoverPerKill,
                            RecvHeal};
// Together with Attacks and Defences this is also all that ListOptionsOf() looks through: an
// ability in none of the three doesn't appear in the lists for runes, stones and pets.
const Ability Balances[] = {GiveHeal,           CooltimeReductionRate,   MoveSpdRate, AllCCSuccessChance, AllAbnormalSuccessChance,
                            AllCCDefenseChance, AllAbnormalDefenseChance};

/// What is meant for both kinds of damage counts for each.
Ability MeantForBoth(Ability type) {
    switch (type) {
        case ReflectPhyDmgRate:
        case ReflectMagDmgRate:
            return ReflectAllDmgRate;
        default:
            return Ability::None;
    }
}

/// What outfit and skills add to the figure that a born ability leads to.
float Added(Ability type, const Stats& stats) {
    // The whole figure less the initial one: health of 1500 with 1200 of his own leaves 300.
    const auto share = [&](UIAbilityType figure) {
        return float(UIActorInfo::CalcAbility(figure, stats, false) - UIActorInfo::CalcAbility(figure, stats, true));
    };
    switch (type) {
        case Stm:
            return share(UIAbilityType::Health);
        case Str:
            return share(UIAbilityType::Attack);
        case Int:
            return share(UIAbilityType::MagDef);
        case Res:
            return share(UIAbilityType::PhyDef);
        default:
            return stats.GetFinalAbility(type);
    }
}
/// What players know it by: strength is counted in attack here, so it isn't called strength.
Ability FigureOf(Ability type, const Stats& stats) {
    const RaceData* race = stats.CachedRaceData();
    switch (type) {
        case Stm:
            return Hp;
        case Str:
            // Physical goes first if a race has both bits. Without race data it is magic attack.
            return race && race->damageType & Physical ? PhyAtk : MagAtk;
        case Int:
            return MagDef;
        case Res:
            return PhyDef;
        default:
            return type;
    }
}
ItemBuffOpResultData Option(Ability type, const Stats& stats) {
    ItemBuffOpResultData option;
    option.abilityType = int32_t(FigureOf(type, stats));
    option.amount = Added(type, stats);
    // With 5 on all reflected damage and 3 on physical, the physical line shows 8, the magic one 5
    // and the common one 5.
    if (const Ability both = MeantForBoth(type); both != Ability::None) option.amount += stats.GetFinalAbility(both);
    return option;
}

/// All of a group. What the hero lacks has a dash.
void ListGroup(const Ref<UIItemBuffOpList>& list, std::span<const Ability> group, const Stats& stats) {
    if (!list) return;
    List<Ptr<ItemBuffOpResultData>> options = Empty;
    for (const Ability type : group) options.push_back(std::make_shared<ItemBuffOpResultData>(Option(type, stats)));
    // Set before the list is renewed, so that the rows drawn by that already pass through it.
    list->postProcessor = [](UIItemBuffOpListElem& line) {
        if (line.Source()->amount != 0) return;
        const auto param = std::make_shared<UIItemBuffOpInfoParam>();
        param->showHyphen = true;
        line.SetParamOnly(param);
    };
    list->SetSourceList(options).Renew();
}

/// Where a number says more than comes of it.
String NotesOn(const Stats& stats) {
    std::string reached, notes;
    const auto add = [&notes](const String& line) { notes += (notes.empty() ? "" : "\n") + std::string(line); };
    // Walks the abilities by number, so it relies on MagAtk being the first that matters and on no
    // gaps up to AbilityCount. Reaching the limit is enough: with a limit of 50, both 50 and 70
    // are named, 49 isn't, and the text shows the 50 that counts.
    for (int32_t type = int32_t(MagAtk); type < ActorParameterBase::AbilityCount; ++type)
        if (const float most = MostThatCounts(Ability(type)); stats.GetFinalAbility(Ability(type)) >= most)
            reached += (reached.empty() ? "" : ", ") + std::string(SkillDescTool::BuildAbilityName(Ability(type))) + " " +
                       std::string(ItemDescTool::BuildItemBuffOpAmount(type, most));
    if (!reached.empty()) add(Localizer::LTFormat("ui.hero.mostthatcounts", reached));
    if (stats.GetFinalAbility(Evade) > 0) add(Localizer::LTFormat("ui.hero.dodgesonce", BattleRows().evadeDelay));
    // One note serves all three kinds of reflected damage, so their sum decides.
    if (stats.GetFinalAbility(ReflectAllDmgRate) + stats.GetFinalAbility(ReflectPhyDmgRate) + stats.GetFinalAbility(ReflectMagDmgRate) > 0)
        add(Localizer::LT("ui.hero.returnedhurtsless"));
    return notes;
}

// The six tags must be neighbouring bits from this one on, as ShowElements() finds each by
// shifting.
constexpr int32_t FirstElement = int32_t(RaceTag::Water);

/// The children stand for the six elements, in the order of their tags.
void ShowElements(const Ref<UIGrid>& grid, int32_t raceTag) {
    if (!grid) return;
    const auto& signs = grid->Object().Children();
    // The shift binds before the &: child 0 tests the bit of FirstElement itself, child 2 the one
    // two places higher. A child beyond the sixth would test bits that aren't elements.
    for (size_t i = 0; i < signs.size(); ++i) signs[i]->SetActive((raceTag & FirstElement << i) != 0);
    grid->RepositionLater();
}

}  // namespace

// ---- whose hero it is ----

Ptr<UIActorInfoParam> UIActorInfoParam::Own(int32_t presetIdx, int32_t equipPresetApplyFlag) {
    const auto param = std::make_shared<UIActorInfoParam>();
    // Shares the session's team and doesn't copy it, so changes in the team are seen through this
    // param too.
    param->teamSchema = Session::Instance().TeamPtr();
    param->targetPresetIdx = presetIdx;
    param->equipPresetApplyFlag = equipPresetApplyFlag;
    return param;
}
Ptr<UIActorInfoParam> UIActorInfoParam::Clone() const {
    const auto param = std::make_shared<UIActorInfoParam>();
    param->teamSchema = teamSchema;
    param->isRotation = isRotation;
    param->targetPresetIdx = targetPresetIdx;
    return param;
}

const game::TeamSchema* UIActorInfo::TeamSchema() const {
    const UIActorInfoParam* param = ActorParam();
    // No param means the player's own team. A param without a team gives null, so whoever calls
    // this has to check.
    return param ? param->teamSchema.get() : &Team();
}
bool UIActorInfo::IsMyTeam() const {
    const UIActorInfoParam* param = ActorParam();
    // Compared by id, so another object for the same team is still the player's. A param without a
    // team is nobody's.
    return !param || (param->teamSchema && param->teamSchema->_id == Team()._id);
}

// ---- drawing ----

void UIActorInfo::OnRefresh() {
    if (!Source()) return;
    // The stats depend on the hero, the param and the tag. After a change of any of them this must
    // run before numbers are read, or GetParameter() goes on returning the old ones.
    _parameter = nullptr;
    const game::RaceData* race = RaceData();
    Show(isNotNullActor, race);
    Show(isNullActor, !race);
    // All that follows uses the race's data, so an unknown race ends here with just the sign for
    // nobody shown.
    if (!race) return;
    ShowGrade();
    if (modelViewer) modelViewer->SetActorRaceType(Source()->race, Source()->costume).Refresh();
    SetSprite(sprRoleType, ActorDescTool::GetRoleTypeSpriteName(race->roleType));
    if (const char* element = ActorDescTool::GetElementSpriteName(race->tag)) SetSprite(sprElement, element);
    // A race without an element gets no name, and the sprite is hidden so that it doesn't keep the
    // previous hero's sign.
    if (sprElement) sprElement->Object().SetActive(ActorDescTool::GetElementSpriteName(race->tag));
    ShowGauges();
    ShowOptions();
    ShowAbilities();
    ShowElements(gridStrong, race->StrongTag());
    ShowElements(gridWeak, race->WeakTag());
    RefreshAiTargetTacticsIcon();
    if (Source()->awkLevel > 0) SetSprite(spriteAwkLevel, Format("Frame_Icon_Awaken_W{0}", Source()->awkLevel));

    // Noted before the routine starts: if the panel is inactive now, none is started, and
    // OnEnable() sees by this that the fill is still due.
    isFillPending = bound.Get() != nullptr;
    if (!isFillPending) return FillLabelAndPortrait(false);
    // A routine left from an earlier refresh would otherwise fill the panel a second time.
    waiting.Stop();
    if (Object().IsActive()) waiting = GetWorld().Start(*this, FillWhenSeen());
}

/// Stars, and a frame that tells them from afar: who is awake has one of his own.
void UIActorInfo::ShowGrade() {
    const ActorSchema& hero = *Source();
    if (gridGrade) {
        const auto& stars = gridGrade->Object().Children();
        // Grade 3 lights the children 0, 1 and 2 and puts out the rest, which may still be lit for
        // another hero.
        for (size_t i = 0; i < stars.size(); ++i) stars[i]->SetActive(int32_t(i) < hero.grade);
        gridGrade->RepositionLater();
    }
    constexpr int32_t Awake = 7, WideAwake = 8;
    // Grade 3 without awakening gives frame 3. With a highest awakening of 5, levels 1 to 4 give
    // frame 7 and level 5 gives 8, whatever the grade.
    const int32_t frame = hero.awkLevel <= 0                              ? std::clamp(hero.grade, 1, ActorBalanceData::GetActorMaxGrade())
                          : hero.awkLevel < ActorRows().maxAwakeningLevel ? Awake
                                                                          : WideAwake;
    SetSprite(sprGradeBg, Format("card-{0}", frame));
    SetSprite(sprGradeBar, Format("Frame_ActorGradeBar_{0}", hero.grade));
}

void UIActorInfo::ShowGauges() {
    const ActorSchema& hero = *Source();
    if (labelLevelLimit) {
        const bool canWake = hero.awkLevel < ActorRows().maxAwakeningLevel;
        // Empty as long as he can still gain levels. At his limit it names the next awakening, so
        // 3 for one at awakening 2, or says that there is nothing higher.
        labelLevelLimit->SetText(hero.level < hero.MaxLevel() ? String(Empty)
                                 : canWake                    ? Localizer::LTFormat("ui.hero.levelsgoon", hero.awkLevel + 1)
                                                              : Localizer::LT("ui.hero.highestlevel"));
    }
    if (barExp) {
        const int32_t needed = ActorRows().expTableData->CalcMaxExp(hero.level);
        // Full at the highest level, and also where the table asks for no experience, which keeps
        // the division from a zero. Otherwise 30 of 120 fills a quarter.
        barExp->Set(hero.level >= hero.MaxLevel() || needed <= 0 ? 1 : std::clamp(float(hero.exp) / float(needed), 0.0f, 1.0f));
    }
    // The rate is in percent, the bar goes from 0 to 1.
    if (barFoodAbilSyncPointProgress) barFoodAbilSyncPointProgress->Set(GetFoodAbilSyncPointProgressRate() / 100);
    FillSatiety(hero.satiety, true);
}

void UIActorInfo::FillSatiety(int32_t satiety, bool instant) {
    const FoodBalanceData* food = BalanceManager::GetFoodBalanceData();
    // Without a positive maximum there is no share to show, and the bar stays as it is.
    if (barSatiety && food && food->maxSatiety > 0)
        barSatiety->Fill(float(satiety) / float(food->maxSatiety), UIProgressBarFiller::FillType::None, instant);
}
void UIActorInfo::PlayIncSatietyAnim(int32_t incAmount) {
    // Call it after the hero has eaten: his satiety must already contain the increase. With 80 now
    // and 30 gained, the bar jumps to 50 and then moves to 80.
    FillSatiety(Source()->satiety - incAmount, true);
    FillSatiety(Source()->satiety, false);
}

void UIActorInfo::RefreshAiTargetTacticsIcon() {
    if (sprAiTacticsTarget)
        sprAiTacticsTarget->SetSprite(ActorDescTool::GetAITargetTacticsSpriteName(AITargetTacticsType(AITargetTactics)));
}

void UIActorInfo::ShowOptions() {
    if (listAllAppliableOps) {
        List<Ptr<ItemBuffOpResultData>> options = Empty;
        // The plain list takes abilities as they are, without turning strength into attack as
        // Option() does, and leaves out zero and negative amounts.
        for (int32_t type = int32_t(MagAtk); type < ActorParameterBase::AbilityCount; ++type)
            if (const float amount = GetParameter().GetFinalAbility(Ability(type)); amount > 0) {
                options.push_back(std::make_shared<ItemBuffOpResultData>());
                options.back()->abilityType = type;
                options.back()->amount = amount;
            }
        listAllAppliableOps->SetSourceList(options).Renew();
    }
    if (labelAbilityNotes) labelAbilityNotes->SetText(NotesOn(GetParameter()));
    if (listAtkOps) ListGroup(listAtkOps, Attacks, GetParameter());
    if (listDefOps) ListGroup(listDefOps, Defences, GetParameter());
    if (listBalanceOps) ListGroup(listBalanceOps, Balances, GetParameter());
    ListOptionsOf(ActorParameterBase::Runes, listRuneDefaultOps);
    if (const Ptr<ItemSchema> rune = infoRuneMain ? WornAt(EquipSlotType::RuneMain) : nullptr) infoRuneMain->SetSource(rune);
    ListOptionsOf(ActorParameterBase::ElStones, listElStoneDefaultOps);
    ListOptionsOf(ActorParameterBase::Pets, listPetDefaultOps);
}

/// Only what one kind of things gives.
void UIActorInfo::ListOptionsOf(int32_t applyFlag, const Ref<UIItemBuffOpList>& list) const {
    if (!list) return;
    const UIActorInfoParam* param = ActorParam();
    // Has its own stats, since the cached ones mix all kinds of things together; the flag lets
    // just one kind count. They are gone when this returns, so the options hold copied amounts.
    const auto stats =
        CreateParameterByApplyFlagType(Source(), applyFlag, param ? param->targetPresetIdx : 0, param ? param->equipPresetApplyFlag : 15);
    List<Ptr<ItemBuffOpResultData>> options = Empty;
    // Unlike ListGroup() this leaves zeros out, and it tests before the common reflection is
    // added: 5 on all reflected damage and none on physical gives the common line alone.
    for (const auto group : {std::span<const Ability>(Attacks), std::span<const Ability>(Defences), std::span<const Ability>(Balances)})
        for (const Ability type : group)
            if (Added(type, *stats) != 0) options.push_back(std::make_shared<ItemBuffOpResultData>(Option(type, *stats)));
    list->SetSourceList(options).Renew();
}

// ---- numbers ----

std::unique_ptr<ActorParameterBase> UIActorInfo::CreateParameterByApplyFlagType(const Ptr<ActorSchema>& actor, int32_t applyFlag,
                                                                                int32_t presetIdx, int32_t equipPresetApplyFlag) {
    auto stats = std::make_unique<ActorParameterBase>();
    ActorParameterBase::SetupParam setup;
    setup.applyFlag = applyFlag;
    setup.equipPresetIdx = presetIdx;
    setup.equipPresetApplyFlag = equipPresetApplyFlag;
    // The numbers can be read only after Setup. The caller owns the result.
    stats->Setup(actor, setup);
    return stats;
}

const ActorParameterBase& UIActorInfo::GetParameter() const {
    // Built at the first question after a refresh and shared by all parts drawn in it. There must
    // be a source by then.
    if (_parameter) return *_parameter;
    constexpr int32_t Worn =
        ActorParameterBase::Equips | ActorParameterBase::Runes | ActorParameterBase::ElStones | ActorParameterBase::Pets;
    const UIActorInfoParam* param = ActorParam();
    // On the "Equip" tab just the four kinds of worn things count; elsewhere all that the flags
    // know does.
    _parameter = CreateParameterByApplyFlagType(Source(), _abilityTag == "Equip" ? Worn : int32_t(ActorParameterBase::All),
                                                param ? param->targetPresetIdx : 0, param ? param->equipPresetApplyFlag : 15);
    return *_parameter;
}

// With `initial` it gives what the hero has without outfit and skills, otherwise the whole;
// callers subtract one from the other to get the bonus.
int32_t UIActorInfo::CalcAbility(UIAbilityType type, const ActorParameterBase& stats, bool initial) {
    const BattleBalanceData& rules = BattleRows();
    switch (type) {
        case UIAbilityType::Health:
            return rules.CalcMaxHp(stats, initial);
        case UIAbilityType::Attack:
            return rules.CalcAttack(stats, stats.DamageType(), initial, true, false, 0, nullptr);
        case UIAbilityType::PhyDef:
            return rules.CalcDefense(stats, Physical, initial, true);
        case UIAbilityType::MagDef:
            return rules.CalcDefense(stats, Magic, initial, true);
        // The same call as for Attack but for the fifth argument; the skill figure below also
        // passes the hit type of a skill.
        case UIAbilityType::FinalNormalAttack:
            return rules.CalcAttack(stats, stats.DamageType(), initial, true, true, 0, nullptr);
        case UIAbilityType::FinalSkillAttack:
            return rules.CalcAttack(stats, stats.DamageType(), initial, true, true, SkillHit, nullptr);
        // Battle power isn't worked out here and gives 0. GetAbilityValue() returns an empty text
        // for it before it comes to that.
        case UIAbilityType::BattlePower:
        case UIAbilityType::None:
            break;
    }
    return 0;
}

String UIActorInfo::GetAbilityName(const game::RaceData* race, UIAbilityType type) {
    const int32_t damage = race ? race->damageType : 0;
    switch (type) {
        case UIAbilityType::Health:
            return SkillDescTool::BuildAbilityName(Hp);
        case UIAbilityType::Attack:
            // A race with both bits is named by its physical attack; one with neither, or an
            // unknown race, gets no name.
            return damage & Physical ? SkillDescTool::BuildAbilityName(PhyAtk)
                   : damage & Magic  ? SkillDescTool::BuildAbilityName(MagAtk)
                                     : String(Empty);
        case UIAbilityType::PhyDef:
            return SkillDescTool::BuildAbilityName(PhyDef);
        case UIAbilityType::MagDef:
            return SkillDescTool::BuildAbilityName(MagDef);
        case UIAbilityType::FinalNormalAttack:
            return Localizer::LT("ActorAbility_FinalNormalAttack");
        case UIAbilityType::FinalSkillAttack:
            return Localizer::LT("ActorAbility_FinalSkillAttack");
        case UIAbilityType::BattlePower:
        case UIAbilityType::None:
            break;
    }
    return Empty;
}

String UIActorInfo::FormatAbility(int32_t ability, int32_t bonusAbility) {
    // Anything below 1 shows as a dash, so a negative figure never appears as a number.
    const String shown = ColorTable::MakeColorString(ability < 1 ? String("-") : Format("{0:N0}", ability), ColorType::ActorAbility);
    if (bonusAbility == 0) return shown;
    // The sign is written by hand and the amount without its own, so -30 becomes (-30) and 30
    // becomes (+30). A bonus of 0 has no brackets at all.
    return shown + " " +
           ColorTable::MakeColorString(Format("({0}{1})", bonusAbility > 0 ? "+" : "-", std::abs(bonusAbility)),
                                       ColorType::ActorAbilityBonus);
}

String UIActorInfo::GetAbilityValue(const AbilityConfig& row, const ActorParameterBase& stats, bool exceptInitial) const {
    if (row.abilityType == UIAbilityType::None || row.abilityType == UIAbilityType::BattlePower) return Empty;
    const int32_t total = CalcAbility(row.abilityType, stats, false);
    // The second calculation is made only if something needs it. With 1500 in all and 1200
    // initial, a plain row shows 1500, one with addBonusAbility 1500 and (+300), and exceptInitial
    // alone 300.
    const int32_t bonus = exceptInitial || row.addBonusAbility ? total - CalcAbility(row.abilityType, stats, true) : 0;
    return FormatAbility(exceptInitial ? bonus : total, row.addBonusAbility ? bonus : 0);
}

void UIActorInfo::ShowAbilities() {
    for (const auto& row : abilities) {
        if (!row) continue;
        if (row->labelName) row->labelName->SetText(GetAbilityName(RaceData(), row->abilityType));
        // The "Equip" tab shows what the things add, not the whole figure; its stats contain only
        // what is worn.
        if (row->labelValue) row->labelValue->SetText(GetAbilityValue(*row, GetParameter(), _abilityTag == "Equip"));
    }
    RefreshAbilityBar();
}

/// The scale grows with him: it ends at the first of his role's best figures that is above his own. What he has without gear and skills is
/// measured by the same one, as a part of it.
float UIActorInfo::CalcAbilityProgress(UIAbilityType type, const ActorParameterBase& stats, bool initial) {
    const BattleBalanceData& rules = BattleRows();
    const struct {
        UIAbilityType type;
        float perPoint;
        int32_t MaxBaseAbilityData::* best;
    } scales[] = {{UIAbilityType::Health, rules.hpPerStamina, &MaxBaseAbilityData::maxHp},
                  {UIAbilityType::Attack, rules.atkPerStr, &MaxBaseAbilityData::maxAtk},
                  {UIAbilityType::PhyDef, rules.phyDefPerRes, &MaxBaseAbilityData::maxPhyDef},
                  {UIAbilityType::MagDef, rules.magDefPerInt, &MaxBaseAbilityData::maxMagDef}};
    // Only these four figures have a scale. For any other type, or without a role's best figures,
    // the progress is 0.
    const auto scale = std::ranges::find(scales, type, [](const auto& one) { return one.type; });
    const game::RaceData* race = stats.CachedRaceData();
    const RoleTypeData* role = race ? ActorRows().FindRoleTypeData(race->roleType) : nullptr;
    if (scale == std::end(scales) || scale->perPoint <= 0 || !role || role->maxAbilDatas.empty()) return 0;
    // Turned back into points, as the best figures are compared in those: health of 1500 at 10 for
    // a point of stamina makes 150.
    const float all = float(CalcAbility(type, stats, false)) / scale->perPoint;
    float best = 0;
    // Needs the rows in ascending order. With bests of 100, 200 and 400, 150 points stop at 200.
    // If none is higher, the last one stays, and the result can be 1 or more.
    for (const auto& row : role->maxAbilDatas)
        if (best = float((*row).*scale->best); best > all) break;
    // By the same 200, 150 points make 0.75, and the 120 he has without gear 0.6.
    return best > 0 ? (initial ? float(CalcAbility(type, stats, true)) / scale->perPoint : all) / best : 0;
}

void UIActorInfo::RefreshAbilityBar() {
    const auto fill = [](const Ref<UIProgressBar>& bar, const Ref<GameObject>& beyond, float progress) {
        // The bar ends at 1. The arrow beside it tells that the figure has reached or passed the
        // last of the best ones.
        if (bar) bar->Set(std::min(progress, 1.0f));
        game::Show(beyond, progress >= 1);
    };
    for (const auto& bar : barAbilities) {
        if (!bar) continue;
        fill(bar->barBase, bar->objBaseArrow, CalcAbilityProgress(bar->abilityType, GetParameter(), true));
        fill(bar->barAfterEquip, bar->objAfterArrow, CalcAbilityProgress(bar->abilityType, GetParameter(), false));
    }
}

float UIActorInfo::GetFoodAbilSyncPointProgressRate() const {
    const FoodBalanceData* rules = BalanceManager::GetFoodBalanceData();
    const ActorFoodData* food = rules ? rules->FindActorFoodData(Source()->race) : nullptr;
    if (!food) return 0;
    // The progress is measured between two sync points: from the one before this index to the one
    // at it.
    const int32_t rung = FoodDataUtil::CalcMinSyncPointIdx(*Source());
    int32_t most = 0, got = 0;
    for (const int32_t type : food->GetAllAbilityTypes()) {
        most += food->GetMaxAbilAmount(type);
        // An ability he hasn't gained yet adds to the possible total but nothing to what he has.
        if (const auto gained = Source()->FindFoodAbil(type)) got += gained->amount;
    }
    if (most == 0) return 0;
    // The points are shares of the possible total and are rounded to whole amounts; before the
    // first one lies 0.
    const auto at = [&](int32_t idx) { return idx < 0 ? 0.0f : std::nearbyint(rules->abilitySyncPoints.ValueAt(idx) * float(most)); };
    const float next = at(rung), prev = at(rung - 1);
    // With 200 possible and points at 0.1 and 0.3, the stretch goes from 20 to 60, so 30 gained
    // are 25 percent. Two points that round to the same amount count as done, which avoids
    // dividing by zero.
    return next == prev ? 100 : (float(got) - prev) / (next - prev) * 100;
}

// ---- what waits until the panel can be seen ----

/// Hiding a panel ends its routines; one that is shown again goes on where it was.
void UIActorInfo::OnEnable() {
    if (isFillPending) waiting = GetWorld().Start(*this, FillWhenSeen());
}
Routine UIActorInfo::FillWhenSeen() {
    // Waits for at least one end of frame before it looks. A widget without a panel counts as not
    // visible yet, but if the widget itself is gone, the wait ends and the panel is filled.
    do co_await FrameEnd();
    while (bound && (!bound->Panel() || !bound->Panel()->IsVisible(*bound)));
    FillLabelAndPortrait(true);
}

void UIActorInfo::FillLabelAndPortrait(bool delayed) {
    // Cleared first, so that OnEnable() doesn't start another wait for what is done here.
    isFillPending = false;
    if (texPortrait || textGrayPortrait) {
        // Fetched once and kept, so later portraits go through the same loader.
        if (!portraitLoader) portraitLoader = &Object().GetOrAdd<UIAsyncTexture>();
        UIAsyncTexture::Targets targets = Empty;
        for (const auto& picture : {texPortrait, textGrayPortrait})
            if (picture) targets.push_back(picture);
        // Both pictures get the same portrait from one request. A fill that had to wait passes the
        // refresh order along, an immediate one -1.
        portraitLoader->LoadPortrait(delayed ? refreshOrder : -1, targets, Source()->race, Source()->costume);
    }
    const auto holds = [this](LabelFormatterConditionType condition) { return LabelFormatterConditionChecker(condition); };
    // The layout's labels and switchers are answered here and not in OnRefresh(), so on a bound
    // panel they wait together with the portrait.
    AnswerLayout([this](LabelFormatterValueType value) { return LabelFormatterValueProvider(value); }, holds);
}

Ptr<ItemSchema> UIActorInfo::WornAt(EquipSlotType slot) const {
    const UIActorInfoParam* param = ActorParam();
    // Looks in the preset of the param, or in preset 0 without one, the same as the stats do.
    return Source()->GetEquipItemSchemaAtSlot(int32_t(slot), param ? param->targetPresetIdx : 0);
}

void UIActorListElem::ShowDetailPopup() { UIActorInfoDetailPopup::Show(*this); }

}  // namespace game
