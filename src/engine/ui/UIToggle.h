#pragma once

#include "engine/object/Component.h"
#include "engine/object/Event.h"

namespace engine {

class UIWidget;

/// On or off, alone or as one of a group: lists, tabs and radio buttons rest on it.
///
/// Turning one on first turns off the others of its group, each with its own report. Before its start hook a value is only
/// noted (and reads back so); it is applied and reported at the start.
class UIToggle : public Component {
    COMPONENT(UIToggle, Component)
public:
    bool Value() const { return started ? value : startValue; }
    /// False when the validator refused: nothing has changed then, in the group neither.
    bool Set(bool newValue);

    int32_t group = 0;       // 0: none
    bool canBeNone = false;  // a tap may turn off the group's last one
    Ref<UIWidget> mark;      // shown while on
    int32_t sound = 0;       // of a tap that changes it, as UIButton::playSound knows it; 0: none

    Event<> Changed;       // bound by templates and added by code
    Func<void()> handler;  // one owner's, replaced when a pooled element changes hands
    Func<bool(bool newValue)> validator;

    /// The toggle whose report is running.
    static UIToggle* Current();
    /// Neither reports nor keeps anyone else's: for an instance that goes back into a pool.
    void Forget();

protected:
    void OnEnable() override;
    void OnStart() override;
    void OnDestroy() override;

private:
    void Apply(bool newValue);
    void Tap();
    void ShowMark();

    bool startValue = false, value = false, started = false;
};

}  // namespace engine
