#pragma once

#include "core/Game.h"
#include "engine/base/Func.h"
#include "engine/base/List.h"
#include "engine/object/Component.h"
#include "engine/object/Routine.h"

namespace engine {
class UILabel;
}

namespace game {

/// A box that types what it is given, letter by letter, and waits for a touch at the end of each paragraph:
///
///     box->Begin("<talker:kew>Good evening.<end>[e2553f]Careful[-] with the lamp.", [] { ... });
class UIDialogue : public Component {
    COMPONENT(UIDialogue, Component)
public:
    using EndCallback = Func<void()>;
    void Begin(const String& text, EndCallback callback);
    void Show();
    void Hide();
    /// Shows his portrait, by the name of its object, and his name.
    void ChangeTalker(const String& talkerName);

protected:
    void OnCreate() override;

private:
    enum class Tag : uint8_t { None, End, Other };
    Routine Type();
    Tag TakeTag();
    void SetShown(bool shown);

    List<Ref<GameObject>> portraits, activate, deactivate;  // `deactivate` is seen while the box isn't
    Ref<UILabel> labelTalker, labelText;
    float interval = 0.03f;  // seconds between two letters
    bool activateOnShow = true, deactivateOnHide = true, skipOnClick = true;

    String _text;
    size_t _curPos = 0;
    bool _waitInput = false, _skip = false;
    EndCallback _callback;
    RoutineHandle typing;
};

}  // namespace game
