#pragma once

#include "engine/object/Component.h"

namespace engine {

/// What the template of a screen must hold as long as nobody has drawn one by hand, where the class's members can't tell.
///
/// In the class's .cpp, beside MEMBERS, as JSON. A member's entry holds values of the component that is made for it, and:
///     text     its words (a button's caption, a list's heading), which are also its key in the text table
///     value    what it shows until the game says otherwise; for labels, gauges, switches
///     count    how many there are: of a list's entries for which there should be room, of an array's objects
///     keys     of tabs and choices, in order
///     look     of a list: "tiles", "cards" or "rows"
///     page     the tab on whose page it stands
///     shows    of a switcher: members by the state that shows them, {"True": ["listReward"], "False": ["labelNone"]}
///     hidden   true: the class only needs it to be there
/// Beside the members stand: title, the screen's own; says, a text that never changes; answers, a popup's buttons that call the popup's own
/// methods (["No", "Yes"]); templates, further paths that are opened as this class ("ui/popup/X");
/// contexts, a view's sub-screens by name; backdrop, false for a view over a scene; set, values of the class itself.
///
///     MADE(HeroView, R"({"title": "Heroes", "listActor": {"selectMode": "SingleSelect", "selectOnRenew": true},
///                        "tabAttr": {"keys": ["All", "Fire", "Water"]}, "btnSort": {"text": "Sort"}})")
struct MadeDeclaration {
    const ComponentType* type;
    const char* json;

    MadeDeclaration(const ComponentType& type, const char* json);
    static const char* Of(const ComponentType& type);  // null: nothing was said
};

}  // namespace engine

#define MADE(C, JSON) static const engine::MadeDeclaration C##Made(C::StaticType(), JSON);
