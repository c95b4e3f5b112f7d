// What the chat asks of the account: blocks, reports, and shouts beyond the free ones.

#include "account/social/ShoutDeals.h"
#include "core/crypto/BasicCrypto.h"
#include "core/crypto/Cipher.h"
#include "data/BalanceManager.h"
#include "data/ChatRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/TeamRecords.h"
#include "sandbox/Neighbours.h"
#include "sandbox/Payment.h"
#include "sandbox/RoadNames.h"
#include "server/requests/AccountRequests.h"
#include "server/requests/ChatRequests.h"

namespace game {
namespace {

constexpr size_t ReportsToBlock = 3;  // of different companies, within a day

std::string ReportsOf(const String& teamId) { return "chat reports of " + std::string(teamId.View()); }

/// When the last report came of those that block the company; 0: there aren't enough.
int64_t BlockedSince(const Caller& caller, const String& teamId) {
    std::vector<int64_t> times;
    for (const auto& [reporter, time] : caller.GetAccounts().Posted(ReportsOf(teamId)))
        if (const int64_t tick = std::atoll(time.c_str()); tick > caller.Now() - PlanSchemaUtil::OneDay) times.push_back(tick);
    return times.size() < ReportsToBlock ? 0 : *std::max_element(times.begin(), times.end());
}

const Answers<GameRequest::GetBlockInfo> getBlockInfo([](Caller& caller, const auto& sent, auto& answer) {
    answer.blockReason = Empty;
    if (GameRequest::BlockType(sent.type) != GameRequest::BlockType::ChatBlock) return;
    const int64_t since = BlockedSince(caller, caller.Team()._id);
    if (!since || caller.Now() >= since + PlanSchemaUtil::OneHour) return;
    answer.blockName = caller.Language() == "kr" ? "채팅" : "Chat";
    answer.blockStartTime = since;
    answer.blockEndTime = since + PlanSchemaUtil::OneHour;
    answer.blockReason = BalanceManager::Get<ChatBalanceData>()->blockedByTooManyReportsMessage;
});

const Answers<GameRequest::ChatReport> report([](Caller& caller, const auto& sent, auto&) {
    if (sent.targetTeamId.empty() || sent.targetTeamId == caller.Team()._id) throw Refusal("BadRequest");
    caller.GetAccounts().Post(ReportsOf(sent.targetTeamId), caller.Team()._id, std::to_string(caller.Now()));
});

const Answers<GameRequest::GetChatPaidShoutToken> getToken([](Caller& caller, const auto&, auto& answer) {
    ChatSchema& chat = *caller.Team().chat;
    if (chat.paidShoutStep == ShoutDeals::Shouted) throw Refusal("BadRequest");  // the last one first
    chat.paidShoutToken = answer.token = BasicCrypto::BytesToHexString(RandomBytes(12));
    chat.paidShoutStep = ShoutDeals::Given;
});

const Answers<GameRequest::UseChatPaidShoutToken> useToken([](Caller& caller, const auto& sent, auto& answer) {
    ChatSchema& chat = *caller.Team().chat;
    if (!ShoutDeals::IsToBePaid(chat, sent.token.View())) throw Refusal("BadRequest");
    Agree(caller, answer, ShoutDeals::Pay(chat));
});

const Answers<GameRequest::GetTeamIdByName> getTeamIdByName([](Caller& caller, const auto& sent, auto& answer) {
    answer._id = caller.GetAccounts().TeamNamed(sent.name);
    if (!answer._id.empty()) caller.See(answer._id, [&](const TeamSchema& team) { answer.nameNo = team.nameNo; });
    for (const Ptr<TeamSchema>& team : Neighbours::All())
        if (answer._id.empty() && RoadNames::IsCalled(team->name, sent.name.View())) {
            answer._id = team->_id;
            answer.nameNo = team->nameNo;
        }
});

}  // namespace
}  // namespace game
