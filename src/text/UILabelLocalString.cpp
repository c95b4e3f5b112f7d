/*
 * Writes the words of a key into the label and the input field on the same object. Localize looks
 * them up afresh on each call, so it can be repeated after a change of language. Replace first
 * sets the flag that turns later calls into nothing.
 */
#include "text/UILabelLocalString.h"

#include "engine/object/Members.h"
#include "engine/ui/UIInput.h"
#include "engine/ui/UILabel.h"
#include "text/Localizer.h"

namespace game {

MEMBERS(UILabelLocalString, key, _dontLocalize)
METHODS(UILabelLocalString, Localize)

void UILabelLocalString::Localize() {
    if (_dontLocalize || key.empty()) return;
    const String words = Localizer::LT(key.View());
    if (UILabel* label = Object().Get<UILabel>()) label->SetText(words);
    if (UIInput* field = Object().Get<UIInput>()) field->SetPlaceholder(words);
}

void UILabelLocalString::Replace(UILabel& label, const String& text) {
    if (UILabelLocalString* local = label.Object().Get<UILabelLocalString>()) local->DontLocalize();
    label.SetText(text);
}

}  // namespace game
