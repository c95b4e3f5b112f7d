#pragma once

#include "account/social/ChatMessage.h"
#include "engine/object/Component.h"

namespace engine {
class UILabel;
class UIPanel;
class UIWidget;
}  // namespace engine

namespace game {

/// One line over the screen with the latest word, for five seconds. Only where the view allows it, and never over a scene.
class UIChatNotification : public Component {
    COMPONENT(UIChatNotification, Component)
public:
    static constexpr int32_t MAX_DISPLAY_LENGTH = 25;

    static void Tell(const ChatMessage& msg);
    /// The last word of those with whom the player is, if it came while his screen had no room for it.
    static void TellMissed();
    /// Lower while the player aims.
    static void SetAlpha(float alpha);
    static String ConvertChatMessageForce(const String& msg);

protected:
    void OnUpdate() override;

private:
    void Say(const ChatMessage& msg);
    Ref<UILabel> labelTeam, labelText;
    Ref<UIWidget> bg;          // as long as what it says
    Ref<UIWidget> room;        // as much of the screen as that takes; in battle it has a place of its own
    Ref<GameObject> rootLine;  // all of it
    Ref<UIPanel> panel;
    float alphaSmoothTime = 0.1f;
    float left = 0;
};

}  // namespace game
