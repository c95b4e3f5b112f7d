#pragma once

#include "screens/adventure/field/AdventureEntityObject.h"
#include "ui/UISwitcher.h"

namespace game {

/// The sign that hangs over somebody's head, and points at him from the screen's edge while he is out of sight.
class UIHeadMark : public Component {
    COMPONENT(UIHeadMark, Component)
public:
    /// Null for no mark.
    static UIHeadMark* Show(AdventureEntityObject& object, const AdventureEntityObject::Mark& mark);
    static void Remove(UIHeadMark* mark);
    void SetWhat(const AdventureEntityObject::Mark& mark);
    const AdventureEntityObject::Mark& What() const { return _what; }
    void SetShown(bool on);
    void SetWhose(AdventureEntityObject& object) { _whose = &object; }
    AdventureEntityObject* Whose() const { return _whose.Get(); }
    /// Another number each time that it is hung up: the next one often hangs over the same head.
    int32_t Use() const { return _use; }
    /// A touch on the sign means him.
    void GoThere();
    /// The whole sign, on the screen: no arrow has to say where it is.
    bool IsSeen() const;
    /// Of all who are wanted for the same: one arrow is enough.
    bool IsNearest() const;

private:
    UISwitcherByString switcherByKind;
    AdventureEntityObject::Mark _what;
    Ref<AdventureEntityObject> _whose;  // null: it hangs nowhere now
    int32_t _use = 0;
};

}  // namespace game
