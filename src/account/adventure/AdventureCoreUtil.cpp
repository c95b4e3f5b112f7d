/*
 * Answers questions about rows of the story without keeping state: which area most places lie in,
 * which chapter and number a main quest's name holds, and where certain actions stand. The
 * searches for a single place rest on one range search, Find; FindIn nests an action search inside
 * it to look through behaviours. The functions that list all matches use plain loops and return
 * them in the order of the data.
 */
#include "account/adventure/AdventureCoreUtil.h"

#include <algorithm>
#include <charconv>
#include <stdexcept>

namespace game {

int32_t AdventureCoreUtil::GetMajorAreaFromLocationDataArray(const List<EntityLocationData>& locations, int32_t invalidAreaId) {
    int32_t major = invalidAreaId;
    std::ptrdiff_t most = 0;
    // Each place is counted against the whole list, which is quadratic and fine for short lists.
    // With areas 3, 5, 5, 3 the first 3 counts 2 and wins; 5 also counts 2, isn't more, and
    // changes nothing. An empty list leaves invalidAreaId.
    for (const EntityLocationData& location : locations) {  // a handful
        const auto count = std::ranges::count(locations, location.areaId, &EntityLocationData::areaId);
        if (count <= most) continue;
        most = count;
        major = location.areaId;
    }
    return major;
}

AdventureCoreUtil::MainQuestNumbers AdventureCoreUtil::ParseMainQuestNumbers(const QuestData& quest) {
    static constexpr std::string_view Front = "MainQuest_";
    std::string text = quest.name;
    // The front is cut wherever it occurs, not just at the beginning: "MainQuest_3_12" becomes
    // "3_12", which gives chapter 3 and number 12.
    for (size_t at; (at = text.find(Front)) != std::string::npos;) text.erase(at, Front.size());
    const char *at = text.data(), *end = at + text.size();
    int32_t numbers[2] = {};
    for (int i = 0; i < 2; ++i) {
        const auto [rest, wrong] = std::from_chars(at, end, numbers[i]);
        // A number must end at an underscore or at the end of the text, and the first one must
        // have something after it. So "3" and "3a_1" throw, and "3_" throws because the second
        // number is empty. What follows a second underscore isn't looked at: "3_12_b" gives 3 and
        // 12.
        if (wrong != std::errc() || (rest != end && *rest != '_') || (i == 0 && rest == end))
            throw std::invalid_argument(quest.name + " is no quest of the main story");
        // Steps over the underscore, but stays put at the end of the text so that the pointer
        // doesn't leave it.
        at = rest + (rest != end);
    }
    return {numbers[0], numbers[1]};
}

// ---- looking for actions ----

/// The first place between `start` and `end` that fits.
template <class T, class F>
static int32_t Find(const List<T>& list, int32_t start, int32_t end, bool ascending, F&& fits) {
    // Start is looked at and end isn't, in both directions, and both are cut to the list. Of 5
    // items, ascending from 1 to 3 looks at 1 and 2; descending from 9 to 1 looks at 4, 3 and 2.
    const int32_t count = int32_t(list.size());
    if (ascending) {
        for (int32_t i = std::max(0, start); i < std::min(end, count); ++i)
            if (fits(list[size_t(i)])) return i;
    } else {
        // Descending, end is the lower bound, so a caller has to pass it: -1 reaches the first
        // item, while the default INT_MAX lets the loop look at nothing.
        for (int32_t i = std::min(start, count - 1); i > std::max(end, -1); --i)
            if (fits(list[size_t(i)])) return i;
    }
    return -1;
}
static bool Has(AdventureCoreUtil::Types types, EntityActionType type) { return std::ranges::find(types, type) != types.end(); }

int32_t AdventureCoreUtil::EntityActionIndexOfActionTypes(const Actions& actions, Types types, int32_t start, int32_t end, bool ascending) {
    return Find(actions, start, end, ascending, [&](const EntityActionData& action) { return Has(types, action.type); });
}
int32_t AdventureCoreUtil::EntityActionIndexOfActionTypeWithQuestId(const Actions& actions, EntityActionType type, int32_t questId,
                                                                    int32_t start, int32_t end, bool ascending) {
    // Type and quest must match in the same action; an action of this type for another quest is
    // passed over.
    return Find(actions, start, end, ascending,
                [&](const EntityActionData& action) { return action.type == type && action.refQuestId == questId; });
}

int32_t AdventureCoreUtil::EntityActionIndexOfSyncActionTypes(const EntityBehaviorData* behavior) {
    using enum EntityActionType;
    // The result is the earliest match in the behaviour, whatever the order of this table. An
    // action type missing here makes BehaviorContainsSyncAction false for behaviours that have no
    // other type from the table.
    static constexpr EntityActionType types[] = {SetEntityFlag,
                                                 UnsetEntityFlag,
                                                 AcceptQuest,
                                                 CompleteQuest,
                                                 FinishObjectiveTarget,
                                                 AddMembers,
                                                 RemoveMembers,
                                                 NewMembers,
                                                 MemberWithSquadMembers,
                                                 MemberWithRefActor,
                                                 MemberWithRefActorExceptAreas,
                                                 Teleport};
    return behavior ? EntityActionIndexOfActionTypes(behavior->actions, types) : -1;
}
bool AdventureCoreUtil::BehaviorContainsExclusiveAction(const EntityBehaviorData* behavior) {
    // A null behaviour contains nothing, so the answer is false rather than an error.
    return behavior && EntityActionIndexOfActionTypes(behavior->actions, EntityActionTypeExtension::ExclusiveActionTypes) >= 0;
}
List<int32_t> AdventureCoreUtil::ListEntityActionIndexOfActionTypes(const Actions& actions, Types types) {
    List<int32_t> found = Empty;
    for (size_t i = 0; i < actions.size(); ++i)
        if (Has(types, actions[i].type)) found.push_back(int32_t(i));
    return found;
}

template <class F>
static AdventureCoreUtil::BehaviorAndAction FindIn(const List<EntityBehaviorData>& behaviors, int32_t start, int32_t end, bool ascending,
                                                   F&& actionIn) {
    int32_t action = -1;
    // The test leaves the place of the action in the variable outside. Find stops at the first
    // behaviour that fits, so the value left there belongs to the behaviour it returns.
    const int32_t behavior =
        Find(behaviors, start, end, ascending, [&](const EntityBehaviorData& data) { return (action = actionIn(data.actions)) >= 0; });
    return {behavior, behavior < 0 ? -1 : action};
}
AdventureCoreUtil::BehaviorAndAction AdventureCoreUtil::EntityBehaviorAndActionIndexOfActionTypes(const Behaviors& behaviors, Types types,
                                                                                                  int32_t start, int32_t end,
                                                                                                  bool ascending) {
    // Start, end and direction choose among the behaviours. Inside each one the actions are
    // searched from the first upwards, even when the behaviours are walked backwards.
    return FindIn(behaviors, start, end, ascending, [&](const Actions& actions) { return EntityActionIndexOfActionTypes(actions, types); });
}
AdventureCoreUtil::BehaviorAndAction AdventureCoreUtil::EntityBehaviorAndActionIndexOfActionTypeWithQuestId(const Behaviors& behaviors,
                                                                                                            EntityActionType type,
                                                                                                            int32_t questId, int32_t start,
                                                                                                            int32_t end, bool ascending) {
    return FindIn(behaviors, start, end, ascending,
                  [&](const Actions& actions) { return EntityActionIndexOfActionTypeWithQuestId(actions, type, questId); });
}
std::vector<AdventureCoreUtil::BehaviorAndAction> AdventureCoreUtil::ListEntityBehaviorAndActionIndexOfWithActionTypes(
    const EntityData& entity, Types types) {
    std::vector<BehaviorAndAction> found;
    // A behaviour with several fitting actions gives a pair for each: matches at 0 and 2 of
    // behaviour 1 become {1, 0} and {1, 2}.
    for (size_t i = 0; i < entity.behaviors.size(); ++i)
        for (const int32_t action : ListEntityActionIndexOfActionTypes(entity.behaviors[i].actions, types))
            found.push_back({int32_t(i), action});
    return found;
}

}  // namespace game
