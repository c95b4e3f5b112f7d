/*
 * Sorts a mail by its tag and owner ids, and lets its key, its box and whether it can be confirmed
 * follow from that one answer. The text getters of mails and notices share a single lookup by
 * language code. The chat part charges shout tickets lazily: a query first adds what has become
 * due by the given server tick, so even reading the count can change the record.
 */
#include "account/social/MailSchemaUtil.h"

#include "account/social/GameNotice.h"
#include "data/BalanceManager.h"
#include "data/ChatRecords.h"
#include "data/Global.h"
#include "data/InnRecords.h"
#include "data/RewardRecords.h"
#include "data/ShopRecords.h"
#include "engine/base/LetterCase.h"
#include "engine/base/Log.h"

namespace game {

namespace {

// An id can be unset in two ways, empty or as the null object's id, and both count the same.
bool IsSet(const String& id) { return !id.empty() && id != Global::NullObjectId; }

/// In the player's language where the record has it; an empty text counts.
const String& LocalText(const List<Ptr<LocalizedMsgSchema>>& locals, std::string_view code, String LocalizedMsgSchema::* text,
                        const String& otherwise) {
    // The first entry with the code decides, and null entries are passed over. The result is a
    // reference into the record, so it holds only while that record lives.
    for (const auto& local : locals)
        if (local && SameIgnoringCase(local->code, code)) return (*local).*text;
    return otherwise;
}

}  // namespace

MailSchemaType MailSchemaUtil::GetMailType(const MailSchema& mail) {
    // The order decides where several marks are set: the tag goes before both ids, and a mail with
    // a guild and a team id is a guild mail.
    return mail.tag == "Notice"  ? MailSchemaType::NoticeMail
           : IsSet(mail.guildId) ? MailSchemaType::GuildMail
           : IsSet(mail.teamId)  ? MailSchemaType::TeamMail
                                 : MailSchemaType::None;
}

String MailSchemaUtil::GetMailKey(const MailSchema& mail) {
    switch (GetMailType(mail)) {
        case MailSchemaType::GuildMail:
            return "GuildMail_" + mail._id;
        case MailSchemaType::NoticeMail:
            return "NoticeMail_" + mail._id;
        default:
            // Team mails and those of no type share the bare id; only the other two need a prefix.
            return mail._id;
    }
}

bool MailSchemaUtil::IsConfirmable(const MailSchema& mail) {
    return GetMailType(mail) != MailSchemaType::NoticeMail && (!mail.rewardGens.empty() || !mail.subRewards.empty());
}

Deal MailSchemaUtil::Take(TeamSchema& team, const MailSchema& mail) {
    // Read before the erase, because the mail passed in may itself lie in the box that is about to
    // lose it.
    const Deal deal{.cause = AnalyticsActionType(mail.analyticsActionType), .showsHeroes = true};
    auto& box = GetMailType(mail) == MailSchemaType::GuildMail ? team.guildMails : team.mails;
    // The id is copied into the predicate for the same reason: a reference to it could die in the
    // middle of the erase.
    std::erase_if(box, [id = String(mail._id)](const auto& other) { return other->_id == id; });
    return deal;
}

const String& MailSchema::GetTitle(std::string_view code) const { return LocalText(locals, code, &LocalizedMsgSchema::title, title); }
const String& MailSchema::GetMsg(std::string_view code) const { return LocalText(locals, code, &LocalizedMsgSchema::msg, msg); }
const String& GameNoticeSchema::GetTitle(std::string_view code) const { return LocalText(locals, code, &LocalizedMsgSchema::title, title); }
const String& GameNoticeSchema::GetMsg(std::string_view code) const { return LocalText(locals, code, &LocalizedMsgSchema::msg, msg); }
const String& SDK::GameNotice::GetMsg(std::string_view code) const { return LocalText(locals, code, &LocalizedMsgSchema::msg, msg); }

List<Ptr<RewardGenData>> MailSchema::GetGainableRewardGens(const TeamSchema& team) const {
    List<Ptr<RewardGenData>> gained(rewardGens.begin(), rewardGens.end());
    for (const auto& sub : subRewards) {
        if (!sub || !sub->condData) continue;
        const bool hasActor = team.FindOwnActorByRaceType(sub->condData->race) != nullptr;
        // A condType of 0 wants an actor of that race in the team, 1 wants none there; a
        // sub-reward with another number is never gained.
        if (sub->condData->condType == (hasActor ? 0 : 1)) gained.insert(gained.end(), sub->rewardGens.begin(), sub->rewardGens.end());
    }
    return gained;
}

// ---- shouting in the chat: tickets that charge by themselves ----

int32_t ChatSchema::GetFreeShoutTicket(int64_t serverTick) {
    const ChatBalanceData* data = BalanceManager::GetChatBalanceData();
    if (!data) return freeShoutTicketCount;
    if (data->freeShoutTicketChargeInterval > 0) {
        // With an interval of 100, a start of 1000 and a tick of 1250, two tickets are charged and
        // the start moves to 1200, so the 50 already waited still count. A tick behind the start
        // charges nothing.
        const int64_t charged = std::max<int64_t>(0, (serverTick - freeShoutTicketChargeStartTime) / data->freeShoutTicketChargeInterval);
        freeShoutTicketCount = int32_t(std::min<int64_t>(freeShoutTicketCount + charged, data->maxFreeShoutTicket));
        freeShoutTicketChargeStartTime += charged * data->freeShoutTicketChargeInterval;
    }
    return freeShoutTicketCount;
}
int32_t ChatSchema::UseFreeShoutTicket(int64_t serverTick) {
    // Asking first brings the count up to date. If it was full, the clock starts now, so the
    // ticket about to be spent takes a whole interval to return.
    if (!IsFreeShoutTicketCharging(serverTick)) freeShoutTicketChargeStartTime = serverTick;
    if (freeShoutTicketCount > 0) --freeShoutTicketCount;
    return freeShoutTicketCount;
}
bool ChatSchema::IsFreeShoutTicketCharging(int64_t serverTick) {
    const int32_t count = GetFreeShoutTicket(serverTick);
    const ChatBalanceData* data = BalanceManager::GetChatBalanceData();
    return data && count < data->maxFreeShoutTicket;
}
int64_t ChatSchema::GetFreeShoutTicketChargeElapsed(int64_t serverTick) {
    // The condition has to run before the subtraction, since it moves the start time past the
    // intervals already paid out.
    return IsFreeShoutTicketCharging(serverTick) ? serverTick - freeShoutTicketChargeStartTime : 0;
}

}  // namespace game
