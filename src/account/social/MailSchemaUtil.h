#pragma once

#include "account/economy/Deal.h"
#include "data/TeamRecords.h"

namespace game {

enum class MailSchemaType : int32_t { None, NoticeMail, TeamMail, GuildMail };

class MailSchemaUtil {
public:
    /// A notice is one whoever it is addressed to.
    static MailSchemaType GetMailType(const MailSchema& mail);
    /// Tells mails of all boxes apart, also in what the device remembers as read.
    static String GetMailKey(const MailSchema& mail);
    /// There is something to take, though perhaps not for everybody.
    static bool IsConfirmable(const MailSchema& mail);
    static bool HasExpired(const MailSchema& mail, int64_t now) { return mail.expire > 0 && mail.expire < now; }
    /// It leaves its box with what was in it.
    static Deal Take(TeamSchema& team, const MailSchema& mail);
};

}  // namespace game
