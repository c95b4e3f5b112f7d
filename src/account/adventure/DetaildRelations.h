#pragma once

#include <array>
#include <vector>

#include "account/adventure/AdventureCoreData.h"
#include "engine/base/Dict.h"

namespace game {

/// Which quests, entities and points of the world map change or wait for which others: for authors, who want to know what a change touches.
class DetaildRelations {
public:
    enum class Element { Quest, Entity, Point };

    /// Entities count by their number without its sign.
    explicit DetaildRelations(const AdventureCoreData& story);

    // In the order in which the story names them; empty when there are none.
    const std::vector<int32_t>& Modified(Element by, int32_t id, Element what) const { return ListOf(modified[Direction(by, what)], id); }
    const std::vector<int32_t>& ListenedTo(Element by, int32_t id, Element what) const { return ListOf(listened[Direction(what, by)], id); }

private:
    using Lists = Dict<int32_t, std::vector<int32_t>>;
    static size_t Direction(Element from, Element to) { return 3 * size_t(from) + size_t(to); }
    static const std::vector<int32_t>& ListOf(const Lists& lists, int32_t id);

    /// A 0 stands for `self`.
    void Add(int32_t self, Element from, int32_t source, Element to, int32_t target);
    void AddConditions(Element element, int32_t self, const List<AdventureConditionData>& conditions);
    void AddEntity(const EntityData& entity);
    void AddQuest(const QuestData& quest);

    std::array<Lists, 9> modified, listened;  // by direction, under the source and under the target
};

}  // namespace game
