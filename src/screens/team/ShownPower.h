#pragma once

#include "core/Game.h"
#include "engine/base/String.h"
#include "engine/object/Ref.h"

namespace engine {
class UILabel;
}

namespace game {

/// A squad's power wherever one is advised: in red, and with a mark, when it is less.
struct ShownPower {
    static void Write(const Ref<UILabel>& label, int32_t own, int32_t advised);
    /// With words around it, `{0}`.
    static void Write(const Ref<UILabel>& label, int32_t own, int32_t advised, const String& words);
    /// "Squad power: 19,312": elsewhere players read how strong the whole company is.
    static void WriteSquad(const Ref<UILabel>& label, int32_t squadIdx, int32_t advised);
};

}  // namespace game
