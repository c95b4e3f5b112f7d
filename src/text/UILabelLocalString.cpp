#include "text/UILabelLocalString.h"

#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "text/Localizer.h"

namespace game {

MEMBERS(UILabelLocalString, key, _dontLocalize)
METHODS(UILabelLocalString, Localize)

void UILabelLocalString::Localize() {
    UILabel* label = _dontLocalize || key.empty() ? nullptr : Object().Get<UILabel>();
    if (label) label->SetText(Localizer::LT(key.View()));
}

void UILabelLocalString::Replace(UILabel& label, const String& text) {
    if (UILabelLocalString* local = label.Object().Get<UILabelLocalString>()) local->DontLocalize();
    label.SetText(text);
}

}  // namespace game
