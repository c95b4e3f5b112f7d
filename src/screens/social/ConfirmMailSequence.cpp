/*
 * Takes the rewards out of one letter or a whole list, with one request after the other. PreCheck
 * drops or refuses what can't be taken and compares the rewards with the space in the bag; Execute
 * then goes to TakeOne or TakeNext, which both send through Take. The outcome is handed on through
 * `report`, which may be called long after the method has returned.
 */
#include "screens/social/ConfirmMailSequence.h"

#include "account/economy/RewardGenDataUtil.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "core/TimeUtil.h"
#include "data/GuildRecords.h"
#include "screens/parts/economy/ViewCommonUtil.h"
#include "screens/parts/progress/UIRewardPopup.h"
#include "server/requests/MailRequests.h"
#include "ui/UINoticePopup.h"

namespace game {
namespace {

/// Together with others: not what has faded, and no draws.
bool IsReceivable(const Ptr<MailSchema>& mail, int64_t now) {
    // The test for null has to come first, as the others look into the letter.
    return mail && !MailSchemaUtil::HasExpired(*mail, now) && !RewardGenDataUtil::HasGotcha(mail->GetGainableRewardGens(Team()));
}

}  // namespace

Event<>& ConfirmMailSequence::MailConfirmed() {
    // Made at the first call, so listeners can subscribe whatever the order in which static
    // objects are set up.
    static Event<> event;
    return event;
}

void ConfirmMailSequence::Run(const Ptr<MailSchema>& mail, ResultCallback callback) {
    const auto flow = std::make_shared<ConfirmMailSequence>();
    flow->_mails = {mail};
    flow->_isSingle = true;
    flow->RunSequence(std::move(callback));
}
void ConfirmMailSequence::Run(const List<Ptr<MailSchema>>& mails, ResultCallback callback) {
    const auto flow = std::make_shared<ConfirmMailSequence>();
    flow->_mails = mails;
    flow->RunSequence(std::move(callback));
}

void ConfirmMailSequence::PreCheck(ResultCallback report) {
    const auto refuse = [&report](const char* key) { UINoticePopup::Show(Localizer::LT(key), [report](UIPopupResult) { report(false); }); };
    const int64_t now = Now();
    // A single letter is tested for its expiry only and not by IsReceivable, so one with draws can
    // be taken this way.
    if (_isSingle && MailSchemaUtil::HasExpired(*_mails[0], now)) return refuse("Error_Mail_Expired");
    if (!_isSingle) std::erase_if(_mails, [now](const auto& mail) { return !IsReceivable(mail, now); });
    if (_mails.empty()) return refuse("code.confirmmailsequence.1");
    // The rewards of all letters are checked together: two that would each fit alone may be too
    // much as a pair.
    List<Ptr<RewardGenData>> rewards = Empty;
    for (const Ptr<MailSchema>& mail : _mails)
        for (const auto& reward : mail->GetGainableRewardGens(Team())) rewards.push_back(reward);
    GameResources overflow;
    if (ViewCommonUtil::CheckBagSpace(rewards, overflow)) return report(true);
    using Util = GameResourceNotAppliablePopupUtil;
    // Whatever the player chooses there, this run ends without taking anything.
    Util::Show(overflow, Util::RewardOption::OnlyMoveView, [report](Util::Result) { report(false); });
}

void ConfirmMailSequence::Execute(ResultCallback report) {
    if (_isSingle) TakeOne(report);
    else TakeNext(0, report);
}

/// `show` gets the answer once the account has what it tells.
template <class Show>
void ConfirmMailSequence::Take(const Ptr<MailSchema>& mail, const ResultCallback& report, Show show) {
    const auto change = [mail](const auto&, int64_t) {
        if (auto* seen = Session::Instance().TeamSaveData()) seen->RemoveMailKey(MailSchemaUtil::GetMailKey(*mail));
        return MailSchemaUtil::Take(Team(), *mail);
    };
    const auto shown = [show](const auto& answer, const auto&) { show(answer); };
    // The two requests have answers of different types, which is why Take is a template and `show`
    // takes its answer as auto.
    if (MailSchemaUtil::GetMailType(*mail) == MailSchemaType::GuildMail)
        Send<GameRequest::ConfirmGuildMail>(report, {Team().guildId, mail->_id}, change, shown);
    else Send<GameRequest::ConfirmMail>(report, {mail->_id}, change, shown);
}

void ConfirmMailSequence::TakeOne(const ResultCallback& report) {
    Take(_mails[0], report, [report](const auto& answer) {
        // Told before the reward popups open, so listeners needn't wait for the player to close
        // them. `report` does wait for them.
        MailConfirmed()();
        if (answer.rewards.empty()) return report(true);
        List<GameResources> chess;
        // Compiled only for an answer that has this list; for the other kind `chess` stays empty.
        if constexpr (requires { answer.chessActorGotchaRewardsList; }) chess = answer.chessActorGotchaRewardsList;
        UIRewardPopupUtil::ShowRewardPopupsInSequence(answer.rewards, answer.gotchaRewardsList, chess, [report] { report(true); });
    });
}

/// One that is refused holds up none of the others.
void ConfirmMailSequence::TakeNext(size_t index, const ResultCallback& report) {
    // The callbacks share ownership of the flow, which keeps it alive until the last letter is
    // answered.
    const auto self = std::static_pointer_cast<ConfirmMailSequence>(shared_from_this());
    if (index < _mails.size()) {
        // Stands in for `report` inside Take. With three letters and the second refused, the first
        // and third are still taken, and the run reports false at its end.
        const auto refused = [self, index, report](bool) {
            self->_hasFailed = true;
            self->TakeNext(index + 1, report);
        };
        return Take(_mails[index], refused, [self, index, report](const auto& answer) {
            for (const auto& reward : answer.rewards) self->_received.push_back(reward);
            self->TakeNext(index + 1, report);
        });
    }
    MailConfirmed()();
    // Merged so that the player sees one sum instead of popups for each letter. Here `report`
    // doesn't wait for them.
    const GameResources merged = GameResourceDataUtil::MergeGameResources(_received);
    if (!merged.empty()) UIRewardPopupUtil::ShowRewardPopupsInSequence(merged, nullptr);
    report(!_hasFailed);
}

}  // namespace game
