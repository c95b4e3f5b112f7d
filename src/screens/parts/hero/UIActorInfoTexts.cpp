/*
 * Turns a hero's data into the values that text templates insert and into the yes-or-no answers
 * that decide which parts are shown. LabelFormatterValueProvider gives the values and
 * LabelFormatterConditionChecker the conditions. Both dereference Source() straight away, so a
 * hero must be set before a template asks. Race data, team and param may be null, and answers that
 * rest on them have a fallback such as empty text or false. The methods keep no result of their
 * own, so a changed hero shows up once the template asks again.
 */
#include <algorithm>

#include "account/hero/ActorDescTool.h"
#include "account/hero/FoodDataUtil.h"
#include "account/progress/ActorChallenges.h"
#include "account/team/Session.h"
#include "account/team/SquadDescTool.h"
#include "account/team/SquadSchemaUtil.h"
#include "core/TimeUtil.h"
#include "data/AchievementRecords.h"
#include "data/BalanceManager.h"
#include "data/ExpRecords.h"
#include "data/ForgeRecords.h"
#include "data/Global.h"
#include "data/HeroRecords.h"
#include "data/ItemRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "engine/object/Members.h"
#include "engine/render/Renderer.h"
#include "screens/parts/hero/UIActorInfo.h"
#include "text/Localizer.h"

// What a hero's template can ask for: the values that its texts name, and the conditions under which parts are shown.

namespace game {

using Ask = UIActorInfo::LabelFormatterValueType;
using Condition = UIActorInfo::LabelFormatterConditionType;

namespace {

String Number(int64_t value) { return Format("{0:N0}", value); }
// 0 stands for missing food balance data, so a template that asks for the maximum still gets a
// number.
int32_t MaxSatiety() {
    const FoodBalanceData* food = BalanceManager::GetFoodBalanceData();
    return food ? food->maxSatiety : 0;
}

}  // namespace

// The result can carry a number or text: plain counts go back as integers, while grouped, prefixed
// or looked-up values go back as strings. A type that leaves the switch gives an empty value.
FormatValue UIActorInfo::LabelFormatterValueProvider(LabelFormatterValueType valueType) const {
    const ActorSchema& hero = *Source();
    const game::RaceData* race = RaceData();
    const UIActorInfoParam* param = ActorParam();
    switch (valueType) {
        // With a stored level of 120 and a MaxLevel() of 100, a rotation hero or a member of an AI
        // team shows 100, while others show 120 unchanged. A level below 1 gives empty text, not
        // 0.
        case Ask::Level:
            if (hero.level < 1) return "";  // of somebody else's, and not known yet
            // Those who are lent, or whom nobody plays, are as strong as they have to be.
            return (param && param->isRotation) || (TeamSchema() && TeamSchema()->isAI) ? std::min(hero.level, hero.MaxLevel())
                                                                                        : hero.level;
        case Ask::Name:
            return ActorDescTool::GetActorName(hero.race);
        case Ask::EnchantLevel:
            return hero.encLevel;
        case Ask::BattlePower:
            return Number(BattleRows().CalcActorBattlePower(GetParameter(), true));
        case Ask::CurExp:
            return Number(hero.exp);
        case Ask::MaxExp:
            // The limit is looked up for the level the hero has now, so it changes with each level
            // gained, while CurExp is the stored amount as it is.
            return Number(ActorRows().expTableData->CalcMaxExp(hero.level));
        case Ask::ActorRewardName:
            // Without race data the role type is passed on as 0, unlike RoleType below, which
            // gives empty text in that case.
            return ActorDescTool::BuildActorRewardName(hero.race, race ? race->roleType : 0);
        case Ask::ActorRewardDesc:
            return ActorDescTool::BuildActorRewardDesc(hero.race);
        case Ask::CurEnchantExp:
            return Number(hero.encExp);
        case Ask::MaxEnchantExp: {
            // The experience table is picked by grade and then read at the enchant level, so the
            // same enchant level can need another amount at another grade. A grade without a
            // record shows 0.
            const ActorEnchantData* grain = ActorRows().GetEnchantData(hero.grade);
            return Number(grain ? grain->expTable->CalcMaxExp(hero.encLevel) : 0);
        }
        case Ask::Grade:
            return hero.grade;
        case Ask::RoleType:
            return race ? ActorDescTool::BuildRoleName(race->roleType) : String(Empty);
        case Ask::AwkLevel:
            // Level 3 shows as W3. Level 0 is not hidden and shows as W0, so a template that wants
            // it gone needs IfIsAwakening.
            return Format("W{0}", hero.awkLevel);
        case Ask::CostLevel:
            return hero.runeCostLv;
        case Ask::HiredCnt:
            return hero.hiredCnt;
        case Ask::PositionType:
            return race ? ActorDescTool::BuildActorPositionName(race->positionType) : String(Empty);
        case Ask::StrongTags:
            return race ? ActorDescTool::BuildStrongWeakTagsText(race->StrongTag()) : String(Empty);
        case Ask::WeakTags:
            return race ? ActorDescTool::BuildStrongWeakTagsText(race->WeakTag()) : String(Empty);
        case Ask::HelpCnt:
            return hero.helpCnt;
        case Ask::Story:
            return ActorDescTool::BuildActorStory(hero.race);
        case Ask::Nickname:
            return ActorDescTool::BuildActorNickname(hero.race);
        case Ask::Dialogue:
            return ActorDescTool::BuildActorDialogue(hero.race);
        case Ask::Desc:
            return ActorDescTool::BuildActorDesc(hero.race);
        case Ask::ShortStory:
            return ActorDescTool::BuildActorShortStory(hero.race);
        case Ask::AIAggressionTactics:
            // The tactics come from this component's own members, not from the hero, so the text
            // doesn't change with the hero alone.
            return SquadDescTool::BuildSquadAIAggressionName(AIAggressionTactics);
        case Ask::AITargetTactics:
            return SquadDescTool::BuildSquadAITargetName(AITargetTactics);
        case Ask::FlagPvpLoc:
            return PlaceInLeague();
        case Ask::ChallengeAchievementProgress:
            return ChallengeProgress();
        case Ask::AlchemyAmountBonus:
            // The bonus is shown for a hero in an alchemy slot. -1 marks an index that isn't set;
            // if either index, the param or its team is missing, the value stays empty.
            if (!param || !param->teamSchema || param->alchemySlotIdx == -1 || param->alchemyActorSlotIdx == -1) return {};
            return Format("{0}%", ItemRows().FindAlchemyAmountBonus(hero.grade, hero.awkLevel));
        case Ask::Satiety:
            return hero.satiety;
        case Ask::FoodAbilSyncPointLevel:
            // The index counts from 0 and the shown level from 1, so index 2 shows as 3. The
            // condition for a fully fed hero uses the same shift.
            return FoodDataUtil::CalcMinSyncPointIdx(hero) + 1;
        case Ask::FoodAbilSyncPointProgressForNextLevel:
            return GetFoodAbilSyncPointProgressRate();
        case Ask::MaxSatiety:
            return MaxSatiety();
        case Ask::None:
            break;
    }
    return {};
}

/// "Far left" to "Far right", for the player's own heroes who stand in the line.
String UIActorInfo::PlaceInLeague() const {
    // For another's team, or without a team, the squad stays null and the order -1, which ends in
    // empty text.
    const Ptr<SquadSchema> squad = IsMyTeam() && TeamSchema() ? TeamSchema()->GetSquad(squadIdx) : nullptr;
    const int32_t order = squad ? squad->GetSquadSlotOrderByActorId(Source()->_id) : -1;
    if (order < 0) return Empty;
    // Centres the line on place 4. With 5 slots, (5 - 1) / 2 is 2, so orders 0 to 4 become places
    // 2 to 6; with 3 slots, orders 0 to 2 become 3 to 5. A line of even length leans towards the
    // higher places: 4 slots give 3 to 6.
    const int32_t place = order - (int32_t(squad->slots.size()) - 1) / 2 + 4;
    // A line longer than 5 can run past both ends: with 7 slots, orders 0 and 6 give places 1 and
    // 7, for which no text is asked.
    return place < 2 || place > 6 ? String(Empty) : Localizer::LT(Format("code.uiactorinfo.{0}", place));
}

FormatValue UIActorInfo::ChallengeProgress() const {
    const UIActorInfoParam* param = ActorParam();
    // The team comes from the param and not from TeamSchema(). Without it the value is empty,
    // which differs from a progress of zero.
    if (!param || !param->teamSchema) return {};
    return GetActorChallengeProgress(*param->teamSchema, Source()->race);
}

template <class Test>
bool UIActorInfo::WearsAny(Test&& test) const {
    // The param names the preset to look into, so without it the answer is false, meaning unknown
    // rather than bare. Null items are skipped. as_const makes the call go through a const hero,
    // so only a const overload can be chosen.
    const UIActorInfoParam* param = ActorParam();
    return param && std::ranges::any_of(std::as_const(*Source()).GetPresetEquips(param->targetPresetIdx),
                                        [&](const Ptr<ItemSchema>& item) { return item && test(item->type); });
}

bool UIActorInfo::LabelFormatterConditionChecker(LabelFormatterConditionType type) const {
    const ActorSchema& hero = *Source();
    const game::TeamSchema* team = TeamSchema();
    const UIActorInfoParam* param = ActorParam();
    // The lookups from here on are lambdas, so they run only when the condition asked for needs
    // them.
    const auto squadType = [&] { return SquadSchemaUtil::GetSquadType(squadIdx); };
    const auto isInSquad = [&] {
        // A hero with NilId is refused before the search, so he can't match a slot by that id.
        const Ptr<SquadSchema> squad = team && hero._id != NilId ? team->GetSquad(squadIdx) : nullptr;
        return squad && squad->FindSquadSlotByActorId(hero._id);
    };
    // isInSquad() must stay first: it establishes that the team and the squad exist, and the
    // second half dereferences both.
    const auto isControlled = [&] { return isInSquad() && team->GetSquad(squadIdx)->IsControlActor(hero._id); };
    const auto isMaxEnchant = [&] {
        // The grade is checked before the maximum enchant level is looked up with it. A grade
        // outside 1 to the maximum counts as not maxed, so IfNotMaxEnchantLevel holds for it.
        return hero.grade > 0 && hero.grade <= ActorRows().GetActorMaxGrade() &&
               hero.encLevel >= ActorRows().GetActorMaxEnchantLevel(hero.grade);
    };
    const auto isWellFed = [&] {
        const FoodBalanceData* food = BalanceManager::GetFoodBalanceData();
        // Takes the last sync point and the full rate together: with 3 sync points the index must
        // be 2 and the rate 100, so index 2 at 99 isn't enough. Without food data the answer is
        // false and the opposite condition holds.
        return food && FoodDataUtil::CalcMinSyncPointIdx(hero) + 1 == int32_t(food->abilitySyncPoints.size()) &&
               GetFoodAbilSyncPointProgressRate() == 100;
    };
    const auto isBrewing = [&] {
        if (!param || !param->teamSchema) return false;
        const int32_t slot = team->GetAssignedAlchemySlotIdx(hero.race);
        const Ptr<AlchemySchema> kettle = slot == -1 ? nullptr : team->FindAlchemySchema(slot);
        // The kettle is at work until the reward count for now equals the sum: with tryCnt 5 and
        // immediateCnt 2 it still brews at 6 and no longer at 7. With a tryCnt of 0 it isn't at
        // work, whatever immediateCnt says.
        return kettle && kettle->tryCnt > 0 && team->GetAlchemyRewardCount(slot, Now()) != kettle->tryCnt + kettle->immediateCnt;
    };
    constexpr auto isRune = [](int32_t item) { return ItemTypeUtil::IsRune(item); };
    constexpr auto isGlass = [](int32_t item) { return ItemTypeUtil::IsElStone(item); };
    constexpr auto isPet = [](int32_t item) { return ItemTypeUtil::IsPet(item); };
    switch (type) {
        case Condition::Always:
        // Both AI tactics conditions have fixed answers here; neither looks at the hero or his
        // squad.
        case Condition::IfNotUsableAiTactics:
            return true;
        case Condition::IfUsableAiTactics:
            return false;
        case Condition::IfMaxLevel:
            // >= and < are exact opposites, so one of the pair holds even for a hero whose level
            // is past his maximum.
            return hero.level >= hero.MaxLevel();
        case Condition::IfNotMaxLevel:
            return hero.level < hero.MaxLevel();
        case Condition::IfMaxGrade:
            return hero.grade >= ActorRows().GetActorMaxGrade();
        case Condition::IfNotMaxGrade:
            return hero.grade < ActorRows().GetActorMaxGrade();
        case Condition::IfMaxCostLevel:
            return hero.runeCostLv >= ActorRows().maxActorRuneCostLevel;
        case Condition::IfNotMaxCostLevel:
            return hero.runeCostLv < ActorRows().maxActorRuneCostLevel;
        case Condition::IfMaxEnchantLevel:
            return isMaxEnchant();
        case Condition::IfNotMaxEnchantLevel:
            return !isMaxEnchant();
        case Condition::IfIsEnchantLevelNotZero:
            return hero.encLevel != 0;
        case Condition::IfIsEnchantLevelZero:
            return hero.encLevel == 0;
        case Condition::IfIsLocked:
            return hero._id == NilId;
        case Condition::IfIsUnlocked:
            return hero._id != NilId;
        case Condition::IfIsInSquad:
            return isInSquad();
        case Condition::IfIsNotInSquad:
            return !isInSquad();
        case Condition::IfIsControlActor:
            return isControlled();
        case Condition::IfIsNotControlActor:
            return !isControlled();
        case Condition::IfControllableActor:
            return SquadSchemaUtil::IsControllableActor(squadType());
        case Condition::IfNotControllableActor:
            return !SquadSchemaUtil::IsControllableActor(squadType());
        case Condition::IfHasRune:
            return WearsAny(isRune);
        case Condition::IfHasNotRune:
            // Without a param the gear is unknown, so this and IfHasRune are both false and
            // neither part is shown. A bare negation would claim that he wears none. The ElStone
            // and pet pairs below follow the same rule.
            return param && !WearsAny(isRune);
        case Condition::IfHasMainRune:
            return WornAt(EquipSlotType::RuneMain) != nullptr;
        case Condition::IfHasNotMainRune:
            return !WornAt(EquipSlotType::RuneMain);
        case Condition::IfHasElStone:
            return WearsAny(isGlass);
        case Condition::IfHasNotElStone:
            return param && !WearsAny(isGlass);
        case Condition::IfHasMainElStone:
            return WornAt(EquipSlotType::ElStoneMain) != nullptr;
        case Condition::IfHasNotMainElStone:
            return !WornAt(EquipSlotType::ElStoneMain);
        case Condition::IfHasPet:
            return WearsAny(isPet);
        case Condition::IfHasNotPet:
            return param && !WearsAny(isPet);
        case Condition::IfIsFlagPvp:
            return squadType() == SquadType::FlagPvp;
        case Condition::IfIsFlagPvpGrand:
            return squadType() == SquadType::FlagPvpGrand;
        case Condition::IfIsFlagPvpOrFlagPvpGrand:
            return squadType() == SquadType::FlagPvp || squadType() == SquadType::FlagPvpGrand;
        case Condition::IfNotOwned:
            // Without a team to ask, the hero counts as not owned.
            return !team || !team->FindActor(hero._id);
        case Condition::IfIsAwakening:
            return hero.awkLevel > 0;
        case Condition::IfIsNotAwakening:
            return hero.awkLevel == 0;
        case Condition::IfIsAlchemySlotAssign:
            return param && param->teamSchema && team->GetAssignedAlchemySlotIdx(hero.race) != -1;
        case Condition::IfIsAlchemyInProgress:
            return isBrewing();
        case Condition::IfIsFoodAbilSyncPointMaxLevelAndMaxProgress:
            return isWellFed();
        case Condition::IfIsNotFoodAbilSyncPointMaxLevelAndMaxProgress:
            return !isWellFed();
    }
    // Reached by a value that no case handles. As the switch has no default label, compilers can
    // warn about an enumerator that was left out.
    return false;
}

}  // namespace game
