#pragma once

#include "engine/object/GameObject.h"
#include "engine/object/Ref.h"
#include "engine/ui/UILabel.h"
#include "ui/UISwitcher.h"

namespace game {

// Layouts may leave out parts of a screen: these reach a part only where it is there.

inline void Write(const Ref<UILabel>& label, const String& text) {
    if (label) label->SetText(text);
}
/// What stands in the code is a key, which players must never read: Localizer::LT has its words.
void Write(const Ref<UILabel>& label, const char* key) = delete;
template <class Switcher, class Value>
void Switch(const Ptr<Switcher>& switcher, const Value& value) {
    if (switcher) switcher->Switch(value);
}
inline void Show(const Ref<GameObject>& object, bool shown) {
    if (object) object->SetActive(shown);
}

}  // namespace game
