#pragma once

#include <deque>
#include <string>
#include <vector>

#include "account/adventure/AdventureCoreData.h"
#include "engine/record/Type.h"

namespace engine {
class Json;
}

namespace game {

/// While one exists, this thread reads and prints quests, entities and points of the world map by name. Authors do; the game has numbers.
class AdventureNames {
public:
    explicit AdventureNames(const Json& story);  // in the authors' form
    explicit AdventureNames(const AdventureCoreData& story);
    ~AdventureNames();
    AdventureNames(const AdventureNames&) = delete;

private:
    struct Table {
        std::deque<std::string> texts;
        std::vector<EnumType::Name> names;
        EnumType type;
        void Add(std::string_view name, int32_t id);
    };
    void Use();

    Table quests, entities, points;
};

}  // namespace game
