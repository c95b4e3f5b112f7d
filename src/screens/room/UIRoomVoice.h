#pragma once

#include "arena/chat/IChatEventListener.h"
#include "engine/object/Component.h"

namespace engine {
class UILabel;
}  // namespace engine

namespace game {

/// A balloon beside somebody in a room: what he says, or that he is typing.
class UIArenaEntryChatBalloon : public Component {
    COMPONENT(UIArenaEntryChatBalloon, Component)
public:
    /// `autoHide`: for five seconds. `hideCallback` hears when it is gone.
    void Show(const String& msg, bool autoHide, Func<void()> hideCallback = nullptr);
    void Hide(bool immediately);

private:
    void ScaleTo(float scale, Ease ease, Func<void()> done);
    void Gone();

    Ref<UILabel> labelMsg;
    Func<void()> _hideCallback;
};

/// What somebody in a place of a room says or types there. Another speaker: both balloons go, and nothing is remembered.
class UIRoomVoice : public Component, public IChatEventListener {
    COMPONENT(UIRoomVoice, Component)
public:
    ~UIRoomVoice() override;
    /// Empty: nobody.
    void SetSpeaker(const String& teamId);

    void OnMessage(const Ptr<ChatMessage>& message) override;
    void OnTyping(const ChatTyping& typing) override;

protected:
    void OnCreate() override;
    void OnEnable() override { Forget(); }  // views are kept: what was said in the last room is over
    void OnUpdate() override;
    void OnDestroy() override;

private:
    void Forget();

    Ref<UIArenaEntryChatBalloon> balloon, typing;
    String speaker;
    bool types = false, showsTyping = false;
    double lastWord = 0;  // when he last said something
};

}  // namespace game
