/*
 * Builds an index of links between quests, entities and points from a story, once, in the
 * constructor. Entities are walked first and quests second; their conditions, actions and targets
 * all end in Add, which files each link twice, under its source and under its target. Lookups then
 * read one list by direction and id, so list order follows that walk.
 */
#include "account/adventure/DetaildRelations.h"

#include <algorithm>
#include <cstdlib>

namespace game {

DetaildRelations::DetaildRelations(const AdventureCoreData& story) {
    for (const EntityGroupData& group : story.entityGroupDatas)
        for (const EntityData& entity : group.entities) AddEntity(entity);
    for (const QuestGroupData& group : story.questGroupDatas)
        for (const QuestData& quest : group.quests) AddQuest(quest);
}

// The shared empty list lets an unknown id return a reference without adding an entry to the
// index.
const std::vector<int32_t>& DetaildRelations::ListOf(const Lists& lists, int32_t id) {
    static const std::vector<int32_t> none;
    const std::vector<int32_t>* found = lists.Find(std::abs(id));
    return found ? *found : none;
}

// With Add(7, Entity, 7, Quest, 12) the direction is 3 * 1 + 0 = 3, so modified[3][7] gains 12 and
// listened[3][12] gains 7.
void DetaildRelations::Add(int32_t self, Element from, int32_t source, Element to, int32_t target) {
    source = std::abs(source ? source : self);
    target = std::abs(target ? target : self);
    // Still 0 only when self is 0 too: such a link has no end to file it under.
    if (source == 0 || target == 0) return;
    std::vector<int32_t>& targets = modified[Direction(from, to)][source];
    // Looking in one index is enough, since both are written together. A repeated link keeps its
    // first place in the order.
    if (std::ranges::find(targets, target) != targets.end()) return;
    targets.push_back(target);
    listened[Direction(from, to)][target].push_back(source);
}

// The link runs from what the condition looks at to the element that carries it. Condition kinds
// outside the cases leave no link.
void DetaildRelations::AddConditions(Element element, int32_t self, const List<AdventureConditionData>& conditions) {
    for (const AdventureConditionData& condition : conditions) {
        switch (KindOf(condition.type)) {
            // A range hangs on both of its ends, so a change to either quest touches the element.
            case ConditionKind::QuestRange:
                Add(self, Element::Quest, condition.refQuestId, element, self);
                Add(self, Element::Quest, condition.refQuestId2, element, self);
                break;
            case ConditionKind::QuestState:
            case ConditionKind::Quest:
            case ConditionKind::QuestStep:
                Add(self, Element::Quest, condition.refQuestId, element, self);
                break;
            case ConditionKind::EntityFlag:
                Add(self, Element::Entity, condition.refEntityId, element, self);
                break;
            default:
                break;
        }
    }
}

// The sign is dropped here, so self matches the keys that Add and ListOf use.
void DetaildRelations::AddEntity(const EntityData& entity) {
    const int32_t self = std::abs(entity.staticEntityId);
    const auto conditionsOf = [&](const auto& list) {
        for (const auto& entry : list) AddConditions(Element::Entity, self, entry.conditions);
    };
    conditionsOf(entity.lifetimes);
    conditionsOf(entity.appearances);
    conditionsOf(entity.locations);
    conditionsOf(entity.animations);
    conditionsOf(entity.timers);
    conditionsOf(entity.behaviors);

    for (const EntityBehaviorData& behavior : entity.behaviors) {
        for (const EntityActionData& action : behavior.actions) {
            switch (action.type) {
                case EntityActionType::SetEntityFlag:
                case EntityActionType::UnsetEntityFlag:
                case EntityActionType::SetEntityLocalFlag:
                case EntityActionType::UnsetEntityLocalFlag:
                case EntityActionType::ControlGroupLookAtEntity:
                case EntityActionType::LookAtEntity:
                case EntityActionType::Teleport:
                    Add(self, Element::Entity, self, Element::Entity, action.refEntityId);
                    break;
                case EntityActionType::ShowAdventureEntryPopup:
                    // A template's popup adds no links, though its conditions and its other
                    // actions do.
                    if (entity.isTemplate) break;
                    Add(self, Element::Entity, self, Element::Point, action.refWorldPointUid);
                    // The point is linked back to the entity and on to the quest, so a search may
                    // start from any of the three.
                    Add(self, Element::Point, action.refWorldPointUid, Element::Entity, self);
                    Add(self, Element::Point, action.refWorldPointUid, Element::Quest, action.refQuestId);
                    Add(self, Element::Entity, self, Element::Quest, action.refQuestId);
                    break;
                case EntityActionType::ShowQuestAcceptancePopup:
                case EntityActionType::AcceptQuest:
                case EntityActionType::CompleteQuest:
                    Add(self, Element::Entity, self, Element::Quest, action.refQuestId);
                    break;
                default:
                    break;
            }
        }
    }
}

// Targets without an entity are passed over before Add, which would otherwise put the quest's own
// number in place of the 0 and file it as an entity.
void DetaildRelations::AddQuest(const QuestData& quest) {
    AddConditions(Element::Quest, quest.questId, quest.requirements);
    for (const QuestStepData& step : quest.steps)
        for (const QuestObjectiveData& objective : step.objectives)
            for (const QuestObjectiveTargetData& target : objective.targets)
                if (target.refEntityId != 0) Add(quest.questId, Element::Entity, target.refEntityId, Element::Quest, quest.questId);
}

}  // namespace game
