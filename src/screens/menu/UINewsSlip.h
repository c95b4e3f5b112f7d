#pragma once

#include "core/Game.h"
#include "engine/base/String.h"
#include "engine/object/Component.h"
#include "engine/object/Routine.h"

namespace engine {
class UILabel;
}

namespace game {

/// Slips of paper in the camp: what the main story waits for, or else where on the road the party stands, and what the company's next
/// levels open.
class UINewsSlip : public Component {
    COMPONENT(UINewsSlip, Component)
public:
    /// To what the slip names.
    void Go();

protected:
    void OnEnable() override;

private:
    Routine Follow();
    void RefreshStory();
    void RefreshDoor();
    Ref<GameObject> slip, door;
    Ref<UILabel> labelTitle, labelPlace, labelDoor;

    int32_t level = 0;   // of the company, as the door has it
    uint32_t words = 0;  // their language
};

/// The last thing that somebody said in the chat, and the way there.
class UIChatLine : public Component {
    COMPONENT(UIChatLine, Component)
public:
    /// For the chat. While nobody has spoken, the line invites to.
    static void Say(const String& name, const String& text);
    /// The player wants to hear no more of that company.
    static void Unsay(const String& name);

protected:
    void OnEnable() override;

private:
    void Refresh();
    Ref<UILabel> labelName, labelText, labelNotice;
};

}  // namespace game
