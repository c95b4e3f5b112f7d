#include "core/VantorHelper.h"

namespace game {

void VantorHelper::SetLayer(GameObject& object, int layer) {
    if (object.Layer() != LayerPicking) object.SetLayer(layer);
    for (const auto& child : object.Children()) SetLayer(*child, layer);
}

}  // namespace game
