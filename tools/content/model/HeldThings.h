#pragma once

#include <string>
#include <vector>

#include "engine/json/Json.h"
#include "engine/model/Model.h"

namespace content {

/// Weapons as whoever wears one has them in his hands: the very things of their pictures.
class HeldThings {
public:
    /// Reads look/held.json, look/items.json and the rows of things below this folder.
    explicit HeldThings(const std::string& source);

    std::vector<int> Types() const;
    /// A model of Held::thing.
    engine::Model Make(int itemType) const;

private:
    engine::Ptr<const engine::Json> table, items, rows;
};

}  // namespace content
