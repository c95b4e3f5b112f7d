#include "core/VantorHelper.h"

namespace game {

void VantorHelper::SetLayer(GameObject& object, int layer) {
    if (object.Layer() != LayerKept) object.SetLayer(layer);
    for (const auto& child : object.Children()) SetLayer(*child, layer);
}

}  // namespace game
