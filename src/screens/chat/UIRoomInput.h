#pragma once

#include "core/Game.h"
#include "engine/object/Component.h"
#include "engine/object/Ref.h"

namespace engine {
class UIInput;
}

namespace game {

struct ChatRoom;
enum class ChatRoomType : int32_t;

/// Makes a field the place where one talks to those around: in the yard, in a room before its battle, on the field after it. Whatever room
/// of the chat the player is in there, it is the one of type Custom; in the yard of his house it is the house's. The others see that he
/// types.
///
///     {"class": "UIRoomInput", "stack": [{"field": "input"}]}
class UIRoomInput : public Component {
    COMPONENT(UIRoomInput, Component)
public:
    void Send();
    /// In the yard of the player's own house: whoever only looks into another one has no such field.
    bool IsOfHouse() const { return isOfHouse; }

protected:
    void OnStart() override;
    void OnUpdate() override;
    void OnDisable() override { TellTyping(false); }

private:
    void TellTyping(bool types);
    ChatRoomType Type() const;
    Ptr<ChatRoom> RoomHere() const;

    Ref<UIInput> input;
    bool isOfHouse = false;
    bool isTyping = false;
    float typingFor = 0;  // seconds for which it has been otherwise than told
};

}  // namespace game
