/*
 * Checks a paid shout's token against the step it has reached and, on paying, clears both and
 * returns the cost as a deal.
 */
#include "account/social/ShoutDeals.h"

#include "data/BalanceManager.h"
#include "data/ChatRecords.h"
#include "data/TeamRecords.h"

namespace game {

bool ShoutDeals::Opens(const ChatSchema& chat, std::string_view token) {
    // An empty token never matches, even where the record's own is empty too.
    return chat.paidShoutStep == Given && !token.empty() && chat.paidShoutToken == token;
}
bool ShoutDeals::IsToBePaid(const ChatSchema& chat, std::string_view token) {
    return chat.paidShoutStep == Shouted && !token.empty() && chat.paidShoutToken == token;
}
Deal ShoutDeals::Pay(ChatSchema& chat) {
    chat.paidShoutToken = Empty;
    chat.paidShoutStep = None;
    return {AnalyticsActionType::ChatShoutPaid, BalanceManager::Get<ChatBalanceData>()->paidShoutCost};
}

}  // namespace game
