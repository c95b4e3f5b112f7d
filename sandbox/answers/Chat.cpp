// What the chat asks of the account: blocks, reports, and shouts beyond the free ones.

#include "account/social/ShoutDeals.h"
#include "core/crypto/BasicCrypto.h"
#include "core/crypto/Cipher.h"
#include "data/BalanceManager.h"
#include "data/ChatRecords.h"
#include "data/TeamRecords.h"
#include "sandbox/Neighbours.h"
#include "sandbox/Payment.h"
#include "sandbox/RoadNames.h"
#include "sandbox/chat/Silence.h"
#include "server/requests/AccountRequests.h"
#include "server/requests/ChatRequests.h"

namespace game {
namespace {

// Answers what the chat asks about silences, reports, paid shouts and names. A paid shout takes
// two requests: the first puts a token and the step Given on the team's chat record, the second
// compares the sent token with that record and hands the price to Agree. A name is looked for
// among the accounts first, and among the neighbours only when no account matches.
const Answers<GameRequest::GetBlockInfo> getBlockInfo([](Caller& caller, const auto& sent, auto& answer) {
    answer.blockReason = Empty;
    if (GameRequest::BlockType(sent.type) != GameRequest::BlockType::ChatBlock) return;
    const Silence::Times silence = Silence::Of(caller.GetAccounts(), caller.Team()._id, caller.Now());
    if (silence.end == 0) return;
    answer.blockName = caller.Language() == "kr" ? "채팅" : "Chat";
    answer.blockStartTime = silence.begin;
    answer.blockEndTime = silence.end;
    answer.blockReason = BalanceManager::Get<ChatBalanceData>()->blockedByTooManyReportsMessage;
}, ForStrangers);

const Answers<GameRequest::ChatReport> report([](Caller& caller, const auto& sent, auto&) { Silence::Report(caller, sent.targetTeamId); });

const Answers<GameRequest::GetChatPaidShoutToken> getToken([](Caller& caller, const auto&, auto& answer) {
    ChatSchema& chat = *caller.Team().chat;
    // While the step is still Given, asking again is allowed and replaces the token, so the record
    // knows only the newest one.
    if (chat.paidShoutStep == ShoutDeals::Shouted) throw Refusal("BadRequest");  // the last one first
    // Two hex digits for each of the 12 bytes make 24. Record and answer get the same text, since
    // useToken has only the record to compare with.
    chat.paidShoutToken = answer.token = BasicCrypto::BytesToHexString(RandomBytes(12));
    chat.paidShoutStep = ShoutDeals::Given;
});

const Answers<GameRequest::UseChatPaidShoutToken> useToken([](Caller& caller, const auto& sent, auto& answer) {
    ChatSchema& chat = *caller.Team().chat;
    if (!ShoutDeals::IsToBePaid(chat, sent.token.View())) throw Refusal("BadRequest");
    Agree(caller, answer, ShoutDeals::Pay(chat));
});

const Answers<GameRequest::GetTeamIdByName> getTeamIdByName([](Caller& caller, const auto& sent, auto& answer) {
    answer._id = caller.GetAccounts().TeamMeantBy(sent.name);
    if (!answer._id.empty()) caller.See(answer._id, [&](const TeamSchema& team) { answer.nameNo = team.nameNo; });
    // The first neighbour that matches fills the id, and the check for an empty id then keeps
    // later ones from replacing it.
    for (const Ptr<TeamSchema>& team : Neighbours::All())
        if (answer._id.empty() && RoadNames::IsMeant(team->name, sent.name)) {
            answer._id = team->_id;
            answer.nameNo = team->nameNo;
        }
});

}  // namespace
}  // namespace game
