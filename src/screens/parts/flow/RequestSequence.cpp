/*
 * Runs a flow as a chain of four steps, each of which gets a callback to report to. Go starts the
 * step at an index, a true report starts the next one, and the first false goes straight to the
 * caller. A deferred run stops before Execute and hands the flow itself to the caller, who holds
 * on to it until RunDeferredExecution.
 */
#include "screens/parts/flow/RequestSequence.h"

#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "server/GameClient.h"
#include "ui/UIAlert.h"
#include "ui/UIMessagePopup.h"

namespace game {

void RequestSequence::RunSequence(DefferedExecutionResultCallback callback) {
    // The caller gets the flow on false as well as on true. shared_from_this needs a flow that a
    // shared pointer already owns, as StartFlow makes it.
    RunSequenceInternal([callback, self = shared_from_this()](bool result) { callback(result, self); }, true);
}
void RequestSequence::RunDeferredExecution(const ResultCallback& callback) {
    // Calls Execute directly, without the checks before it. After a run that was not deferred
    // nothing happens and the callback stays silent.
    if (_defferedExecution) Execute([callback, self = shared_from_this()](bool result) { callback(result); });
}
void RequestSequence::RunSequenceInternal(ResultCallback callback, bool deffered) {
    _defferedExecution = deffered;
    Go(0, callback);
}

void RequestSequence::Go(size_t index, const ResultCallback& callback) {
    static constexpr Step steps[] = {&RequestSequence::PreCheck, &RequestSequence::Ask, &RequestSequence::PostCheck,
                                     &RequestSequence::Execute};
    constexpr size_t Last = std::size(steps) - 1;
    // True here means that the checks and the question have passed, while Execute has not begun.
    if (index == Last && _defferedExecution) return callback(true);
    // What waits for a step keeps the flow alive.
    const auto hasReported = std::make_shared<bool>(false);
    (this->*steps[index])([self = shared_from_this(), index, callback, hasReported](bool result) {
        if (index == Last) return callback(result);
        // The exchange gives back the old value: the first report finds false and goes on, a
        // second finds true and is dropped. Otherwise the following step would start twice.
        if (std::exchange(*hasReported, true)) return;  // a popup that is closed by two hands
        if (result) self->Go(index + 1, callback);
        else callback(false);
    });
}

void RequestSequence::Tell(const String& text) { UIAlert::Show(text); }

void RequestSequence::CheckResources(const ResultCallback& report, const GameResources& costsAndRewards,
                                     GameResourceNotAppliablePopupUtil::RewardOption option) {
    using Util = GameResourceNotAppliablePopupUtil;
    const GameResources missing = GameResourceDataUtil::GetNotAppliableGameResources(costsAndRewards, Team(), Now());
    // With nothing missing the report comes at once and no popup opens; otherwise only Ok lets the
    // flow go on.
    if (missing.empty()) return report(true);
    Util::Show(missing, option, [report](Util::Result result) { report(result == Util::Result::Ok); });
}

void RequestSequence::AskPlayer(const ResultCallback& report, const String& question) {
    UIMessagePopup::Show(Empty, question, Empty, UIMessagePopup::OwnNo,
                         [report](UIPopupResult result) { report(result == UIPopupResult::Yes); });
}

int64_t RequestSequence::AnswerTime() { return GameClient::Instance().LastTimestamp(); }
GameResourceApplyResult RequestSequence::Apply(const AnswerParts& answer, const Deal& deal) { return ApplyAnswer(answer, deal); }

}  // namespace game
