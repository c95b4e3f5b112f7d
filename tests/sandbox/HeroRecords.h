/*
 * Helpers that write straight into a TeamState, without any request, so that a hero's next step is
 * affordable and allowed. Afford fills the purse and the bag, Reach enters a deed as completed,
 * and MakeReadyToAwaken raises the hero itself. Tests combine them while they prepare an account.
 */
#pragma once

#include "account/economy/GameResourceDataUtil.h"
#include "account/item/ItemSchemaUtil.h"
#include "account/progress/AchievementContSchemaUtil.h"
#include "data/AchievementRecords.h"
#include "data/BalanceManager.h"
#include "data/Global.h"
#include "data/HeroRecords.h"
#include "data/RecordLists.h"
#include "data/TeamRecords.h"
#include "sandbox/Accounts.h"

namespace game {

// What an account on the server must hold before its heroes can grow.

inline ActorSchema& FirstHero(TeamState& state) { return *state.actors.at(0); }

// Adds to what is there: 3 pieces afforded twice make a stack of 6. Gold and crystal grow by fixed
// sums, whatever the costs say.
inline void Afford(TeamState& state, const GameResources& costs) {
    state.team->gold += 10000000;
    state.team->crystal += 10000;
    for (const Ptr<ItemSchema>& cost : GameResourceDataUtil::GetItemCosts(costs)) {
        Ptr<ItemSchema> stack = FindRecord(state.items, &ItemSchema::type, cost->type);
        if (!stack) {
            // A new stack starts at 0, because the line after this branch adds the count for new
            // and old stacks alike.
            state.items.push_back(stack = ItemSchemaUtil::CreateMaterial(cost->type, 0));
            stack->_id = Global::CreateObjectId();
            stack->teamId = state.team->_id;
        }
        stack->count += cost->count;
    }
}

inline void Reach(TeamState& state, int32_t aid) {
    const AchievementBalanceData& rules = AchievementRows();
    const int32_t type = rules.FindAchievementDataById(aid)->type, set = rules.FindAchievementSetDataById(aid)->type;
    Ptr<AchievementContSchema> cont = FindRecord(state.achievementConts, &AchievementContSchema::type, type);
    if (!cont) {
        state.achievementConts.push_back(cont = std::make_shared<AchievementContSchema>());
        cont->teamId = state.team->_id;
        cont->type = type;
        cont->achieves = Empty;
    }
    // A deed takes two neighbouring entries, first the set and aid packed into one number and then
    // its progress. Keep the two pushes together and in this order. The aid must have a row, since
    // the lookups above are used unchecked.
    cont->achieves.push_back(AchievementContSchemaUtil::MakeHighInt(set, aid));
    cont->achieves.push_back(AchievementContSchemaUtil::Completed);
}

/// All that can be had before the first awakening.
inline void MakeReadyToAwaken(ActorSchema& hero) {
    hero.grade = ActorBalanceData::GetActorMaxGrade();
    hero.encLevel = ActorRows().GetActorMaxEnchantLevel(hero.grade);
    hero.encExp = 0;
}

}  // namespace game
