#pragma once

#include "core/Game.h"
#include "engine/base/String.h"
#include "engine/object/Component.h"
#include "engine/object/Routine.h"

namespace engine {
class UILabel;
}

namespace game {

/// A slip of paper in the camp: what the main story waits for. Gone when it waits for nothing.
class UINewsSlip : public Component {
    COMPONENT(UINewsSlip, Component)
protected:
    void OnEnable() override;

private:
    Routine Follow();
    void Refresh();
    Ref<GameObject> slip;
    Ref<UILabel> labelTitle, labelPlace;

    const void* shown = nullptr;  // the quest's row, in the words of
    uint32_t words = 0;
};

/// The last thing that somebody said in the chat, and the way there.
class UIChatLine : public Component {
    COMPONENT(UIChatLine, Component)
public:
    /// For the chat. While nobody has spoken, the line invites to.
    static void Say(const String& name, const String& text);

protected:
    void OnEnable() override;

private:
    void Refresh();
    Ref<UILabel> labelName, labelText, labelNotice;
};

}  // namespace game
