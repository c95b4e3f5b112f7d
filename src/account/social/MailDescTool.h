#pragma once

#include "core/Game.h"
#include "engine/base/String.h"

namespace game {

struct MailSchema;

/// A mail's words. The game's own mails bring a tag in place of a title and numbers in place of a message: they are written here, in the
/// reader's language.
struct MailDescTool {
    static String BuildTitle(const MailSchema& mail);
    static String BuildMessage(const MailSchema& mail);
    /// Kew, unless somebody has signed it: a company by its name, a figure of the game by the text's key after a "$".
    static String BuildSender(const MailSchema& mail);
};

}  // namespace game
