#pragma once

#include "core/Game.h"
#include "engine/base/List.h"

namespace game {

struct ItemSchema;

/// A thing as a line of chat carries it: by what makes its name, so that each reader's client can say it in his language.
struct ShownItem {
    /// "1101,0,5,10,6": type, set, grade, level, rarity.
    static String ParamsOf(const ItemSchema& item);
    /// "equip;equip-id=...;item-params=...;item-rank=..."
    static List<String> ExtrasOf(const ItemSchema& item);
};

}  // namespace game
