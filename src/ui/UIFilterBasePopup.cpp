/*
 * Writes the names of both sort directions on a popup's labels.
 */
#include "ui/UIFilterBasePopup.h"

#include "engine/object/MayLack.h"
#include "text/Words.h"
#include "ui/OptionalParts.h"

namespace game {

MAY_LACK(UIFilterBasePopup, labelsAscending, labelsDescending, sortAscending, sortDescending, sortTypeTab)
void NameSortWays(const String& sorterType, const List<Ref<UILabel>>& descending, const List<Ref<UILabel>>& ascending) {
    const auto name = [&sorterType](const List<Ref<UILabel>>& labels, const char* way) {
        const String usual = Localizer::LT(Format("ui.order.{0}", way));
        // For "Name" and "down" this asks for "ui.order.Name.down" and gives the text of
        // "ui.order.down" as the one to fall back on.
        for (const auto& label : labels) Write(label, LTOr(Format("ui.order.{0}.{1}", sorterType, way), usual));
    };
    name(descending, "down");
    name(ascending, "up");
}

}  // namespace game
