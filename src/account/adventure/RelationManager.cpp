/*
 * Turns the actions of entities into lists that link quests, entities and points of the world map.
 * BuildRelations visits the entities, CollectEntityRelations files a link under the ids of those
 * it joins, and the getters hand out views of these lists. Quests are looked up by id while
 * building, so the QuestManager must have been set up before.
 */
#include "account/adventure/RelationManager.h"

#include "account/adventure/AdventureMainSystem.h"

namespace game {

void RelationManager::BuildRelations() {
    _adventureMainSystem.EntityManager().ForEachEntity([this](Entity& entity) { CollectEntityRelations(entity); }, true);
}

void RelationManager::CollectEntityRelations(Entity& entity) {
    for (const EntityBehaviorData& behavior : entity.Data().behaviors)
        for (const EntityActionData& action : behavior.actions) {
            int32_t flag = 0;
            switch (action.type) {
                case EntityActionType::ShowAdventureEntryPopup:
                case EntityActionType::CompleteQuest:
                    flag = EntityAndQuestRelation::EntityIsCompleter;
                    break;
                case EntityActionType::ShowQuestAcceptancePopup:
                case EntityActionType::AcceptQuest:
                    flag = EntityAndQuestRelation::EntityIsStarter;
                    break;
                default:
                    // This goes on with the next action, so other kinds leave no relation at all.
                    continue;
            }
            Quest* quest = _adventureMainSystem.QuestManager().GetQuestById(action.refQuestId);
            if (!quest) continue;
            const Ptr<Entity> self = entity.shared_from_this();
            // The relation shares ownership of the entity but holds plain pointers to the quest
            // and the action, so both must stay in place as long as the lists are used.
            const EntityAndQuestRelation relation{self, quest, &action, flag};
            _entityAndQuestRelationMapByEntityId[entity.EntityId()].push_back(relation);
            _entityAndQuestRelationMapByQuestId[quest->Data().questId].push_back(relation);
            // Just the entry popup leads to a point of the world map; the other three kinds end
            // with the quest relation.
            if (action.type != EntityActionType::ShowAdventureEntryPopup) continue;
            const WorldPointRelation point{action.refWorldPointUid, quest, self};
            _worldPointRelationMapByPointUid[point.worldPointUid].push_back(point);
            _worldPointRelationMapByQuestId[quest->Data().questId].push_back(point);
            _worldPointRelationMapByEntityId[entity.EntityId()].push_back(point);
        }
}

template <class T>
static std::span<const T> ListOf(const Dict<int32_t, std::vector<T>>& lists, int32_t id) {
    // Looking up an unknown id adds no empty list. The view holds until its list grows.
    const std::vector<T>* found = lists.Find(id);
    return found ? std::span<const T>(*found) : std::span<const T>();
}

std::span<const EntityAndQuestRelation> RelationManager::GetEntityAndQuestRelations(const Quest& quest) const {
    return ListOf(_entityAndQuestRelationMapByQuestId, quest.Data().questId);
}
std::span<const EntityAndQuestRelation> RelationManager::GetEntityAndQuestRelations(const Entity& entity) const {
    return ListOf(_entityAndQuestRelationMapByEntityId, entity.EntityId());
}
std::span<const WorldPointRelation> RelationManager::GetWorldPointRelation(const Quest& quest) const {
    return ListOf(_worldPointRelationMapByQuestId, quest.Data().questId);
}
std::span<const WorldPointRelation> RelationManager::GetWorldPointRelation(int32_t worldPointUid) const {
    return ListOf(_worldPointRelationMapByPointUid, worldPointUid);
}
std::span<const WorldPointRelation> RelationManager::GetWorldPointRelation(const Entity& entity) const {
    return ListOf(_worldPointRelationMapByEntityId, entity.EntityId());
}

}  // namespace game
