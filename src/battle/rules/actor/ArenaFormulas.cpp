/*
 * Works out arena values from hero records and balance tables: a hero's health and mana with given
 * items, the health rate its passive skills give to friends, and the bots that fill up a team. The
 * three calculations are independent of one another. Where the records they need are absent, they
 * return an empty result or skip the entry.
 */
#include "account/hero/ActorSchemaUtil.h"
#include "account/item/ItemSchemaUtil.h"
#include "battle/rules/actor/ActorExtensions.h"
#include "battle/rules/actor/ActorParameter.h"
#include "core/MersenneTwister.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/GameType.h"
#include "data/Global.h"
#include "data/HeroRecords.h"
#include "data/RowOf.h"
#include "data/Rows.h"
#include "data/SkillRecords.h"
#include "data/StageRecords.h"

// What an arena's server works out about heroes before and during a game.

namespace game {

Tuple2 ArenaBalanceData::CalcMaxHpMp(int32_t gameType, const Ptr<ActorSchema>& actor, const List<Ptr<ItemSchema>>& items,
                                     const List<int32_t>& extraBuffOps, float additionalHpRate) const {
    const BattleBalanceData* formulas = BalanceManager::GetBattleBalanceData();
    if (!actor || !formulas) return {};
    // The items are put on the caller's own actor, before Setup reads it, so the record is left
    // changed after the call.
    for (const Ptr<ItemSchema>& item : items)
        if (item) ActorSchemaUtil::SetEquipItemToActor(*actor, ItemSchemaUtil::GetEquippedSlotType(*item, 0, true), item, nullptr, 0);
    ActorParameterBase parameter;
    ActorParameterBase::SetupParam setup;
    setup.extraBuffOps = extraBuffOps;
    setup.additionalHpRate = additionalHpRate;
    setup.parameterTable = GetActorParameterTable(gameType);
    parameter.Setup(actor, setup);
    return {formulas->CalcMaxHp(parameter, false), formulas->mpMax};
}

float ArenaBalanceData::CalcFriendPassiveHpRateBuff(const ActorSchema& actor) {
    const SkillBalanceData* skills = BalanceManager::GetSkillBalanceData();
    const RaceData* race = RowOf::Race(actor.race);
    float sum = 0;
    for (const Ptr<SkillSchema>& own : actor.skills) {
        const RaceData_SkillData* slot = own && race ? race->FindActorSkill(own->sid) : nullptr;
        const SkillData* skill = slot ? skills->FindSkillData(slot->skillType) : nullptr;
        const SkillConstraint* first = skill ? RowAt(skill->autoUseConstraints, 0) : nullptr;
        const bool isPassive = skill && (skill->tag & (int32_t(SkillTagType::PassiveSlot) | int32_t(SkillTagType::Auto))) != 0;
        // The first constraint alone decides whether a skill counts: it must apply from the start
        // and target friends.
        if (!isPassive || !first || first->cond != SkillConstraint_ConditionType::Started ||
            !ActorExtensions::IsFriendType(first->hitTarget))
            continue;
        // Level 1 gives the fixed amount and further levels add the increment: with 5 fixed and 2
        // per level, a level 3 skill adds 5 + 2 * 2 = 9. Matching buffs add up.
        for (const Ptr<SkillOpDataGroup>& group : skill->opGroups) {
            for (const Ptr<SkillAddBuffOpData>& buff : group->addBuffOp)
                if (buff->abilityType == int32_t(ActorAbilityType::HpRate))
                    sum += buff->fixAmount + float(own->level - 1) * buff->amountInc;
        }
    }
    return sum;
}

List<Ptr<ActorSchema>> ArenaBalanceData::GetListOfBotsToFill(int32_t gameType, const List<List<Ptr<ActorSchema>>>& entries) const {
    List<Ptr<ActorSchema>> bots = Empty;
    const ActorBalanceData* actors = BalanceManager::GetActorBalanceData();
    const DominionData* row =
        GameType::GetCategory(gameType) == GameCategoryType::Dominion ? FindDominionData(GameType::GetSubType(gameType)) : nullptr;
    if (!row || !actors) return bots;
    const auto roleOf = [actors](int32_t raceType) {
        const RaceData* race = actors->FindRaceData(raceType);
        return race ? ActorRoleType(race->roleType) : ActorRoleType();
    };
    struct {
        ActorRoleType role;
        bool isThere = false;
    } sides[] = {{ActorRoleType::Warrior}, {ActorRoleType::Supporter}, {ActorRoleType::Assassin}};
    for (const List<Ptr<ActorSchema>>& entry : entries)
        for (const Ptr<ActorSchema>& hero : entry) {
            const ActorRoleType role = hero ? roleOf(hero->race) : ActorRoleType();
            // A specialist fills the supporter's place, so a team that has one gets no supporter
            // bot.
            for (auto& side : sides) side.isThere |= side.role == (role == ActorRoleType::Specialist ? ActorRoleType::Supporter : role);
        }
    // Half of the places belong to one side: with a maximum of 6 and one entry present, two bots
    // are wanted. An entry counts as one place however many heroes it lists.
    for (int64_t missing = row->maxEntryNum / 2 - int64_t(entries.size()); missing > 0; --missing) {
        bool found = false;
        for (auto& side : sides) {
            if (side.isThere) continue;
            List<const RotationHeroData*> heroes;
            for (const Ptr<RotationHeroData>& hero : row->rotationHeroes)
                if (hero && roleOf(hero->race) == side.role) heroes.push_back(hero.get());
            // A role without a rotation hero is passed over in favour of the next one, in the
            // order of the sides array.
            if (heroes.empty()) continue;
            bots.push_back(heroes[size_t(MersenneTwister::Range(0, int32_t(heroes.size()) - 1))]->BuildActorSchema());
            bots.back()->teamId = Global::CreateObjectId();
            // Marking the role as taken keeps the bots to one for each role, so no more than three
            // are ever added.
            found = side.isThere = true;
            break;
        }
        if (!found) break;  // nor will the next one be
    }
    return bots;
}

}  // namespace game
