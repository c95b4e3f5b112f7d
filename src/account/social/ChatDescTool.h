#pragma once

#include "account/social/ChatMessage.h"
#include "data/tables/ColorTable.h"
#include "engine/base/Func.h"

namespace game {

/// The coloured pieces of a line of chat: "[RRGGBB]" and words, open to the line's end.
struct ChatDescTool {
    static String BuildChatHeader(const ChatMessage& msg);  // which room
    static Color GetChatTeamNameColor(const ChatMessage& msg);
    static String BuildChatTeamName(const ChatMessage& msg);
    static Color GetChatMessageColor(const ChatMessage& msg);
    static String BuildChatMessage(const ChatMessage& msg, const Func<String(const String&)>& msgTextConverter = nullptr);
    static String BuildChatTime(const ChatMessage& msg);
};

}  // namespace game
