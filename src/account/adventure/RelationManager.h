#pragma once

#include "account/adventure/Entity.h"
#include "engine/base/Dict.h"

namespace game {

struct WorldPointRelation {
    int32_t worldPointUid = 0;
    game::Quest* quest = nullptr;
    Ptr<game::Entity> entity;
};

/// Which quests, entities and points of the world map belong together, by the actions of the entities. Built once, when all are there.
class RelationManager {
public:
    explicit RelationManager(AdventureMainSystem& mainSystem) : _adventureMainSystem(mainSystem) {}
    AdventureMainSystem& MainSystem() const { return _adventureMainSystem; }
    void BuildRelations();

    // In building order; empty when there are none. What is made while playing has none.
    std::span<const EntityAndQuestRelation> GetEntityAndQuestRelations(const Quest& quest) const;
    std::span<const EntityAndQuestRelation> GetEntityAndQuestRelations(const Entity& entity) const;
    std::span<const WorldPointRelation> GetWorldPointRelation(const Quest& quest) const;
    std::span<const WorldPointRelation> GetWorldPointRelation(int32_t worldPointUid) const;
    std::span<const WorldPointRelation> GetWorldPointRelation(const Entity& entity) const;

private:
    void CollectEntityRelations(Entity& entity);

    AdventureMainSystem& _adventureMainSystem;
    template <class T>
    using Lists = Dict<int32_t, std::vector<T>>;
    Lists<EntityAndQuestRelation> _entityAndQuestRelationMapByEntityId, _entityAndQuestRelationMapByQuestId;
    Lists<WorldPointRelation> _worldPointRelationMapByPointUid, _worldPointRelationMapByQuestId, _worldPointRelationMapByEntityId;
};

}  // namespace game
