#pragma once

#include "battle/rules/stage/BattleOutcome.h"
#include "battle/rules/stage/BattleViewParam.h"
#include "battle/show/report/ReportViewParam.h"
#include "server/GameClient.h"
#include "server/GameRequest.h"

namespace game {

/// What the battles of one kind lead to: what the server is told, what the report shows of its answer, and the way into another try.
/// Registered in the folder of the feature:
///
///     const BattleEnd mission(BattleContentsType::Mission, [](const BattleOutcome& outcome, ReportViewParam& report) {
///         GameRequest::EndMissionBattle::RequestData data;
///         ...
///         BattleEnd::Send<GameRequest::EndMissionBattle>(report, std::move(data), [](const auto& answer, ReportViewParam& report) { ...
///         });
///     });
///
/// The report opens once the function returns, or, after a Send, once the server has agreed. A player who is offline, or whom the server
/// refuses, gets back to where he came from; there nothing has been won.
class BattleEnd {
public:
    using Tell = void (*)(const BattleOutcome& outcome, ReportViewParam& report);
    /// Begins the same battle again; false: it can't, and the player has been told why.
    using Again = bool (*)(const ReportViewParam& report);
    /// Whether another try is left to offer. Lamp oil is no reason against it: more can be had from there.
    using HasTries = bool (*)(const ReportViewParam& report);
    /// What is asked in place of `leaveQuestion` while turning back costs something else.
    struct AnotherQuestion {
        bool (*when)(const BattleViewParam&) = nullptr;
        const char* question = nullptr;
    };
    /// Which page tells of it, unless `tell` chooses another, and whether the page offers another try.
    struct Report {
        ReportType won = ReportType::Mission, lost = ReportType::DefeatRecommend;
        Again again = nullptr;
        HasTries hasTries = nullptr;                    // null: as many as one likes
        const char* leaveQuestion = "ui.battle.leave";  // what it costs to turn back
        AnotherQuestion otherwise;
        const char* whenSpent = "ui.report.spent";  // told in place of another try once `hasTries` says no
    };
    BattleEnd(BattleContentsType type, Tell tell, Report report);
    BattleEnd(BattleContentsType type, Tell tell) : BattleEnd(type, tell, {}) {}

    /// `apply` changes the account, whoever is still there to see the report. `notCounted` hears that the servers have said no.
    template <class Request, class Apply>
    static void Send(ReportViewParam& report, typename Request::RequestData data, Apply apply, Func<void()> notCounted = {}) {
        if (!MayAsk(report)) return;
        Request::Request(std::move(data), [kept = report.shared_from_this(), apply, notCounted](GameResponseType type, const auto& answer) {
            if (type == GameResponseType::SpecifiedError && notCounted) notCounted();
            WhenSeen(*kept, [kept, apply, type, answer, error = GameClient::Instance().LastErrMsg()] {
                if (type != GameResponseType::OK) return HearRefusal(kept, type, error);
                apply(answer, *kept);
                Leave(kept, true);
            });
            return true;
        });
    }

    // ---- for the screens ----
    static void Run(const BattleOutcome& outcome);
    static bool CanGoAgain(const ReportViewParam& report);
    static bool GoAgain(const ReportViewParam& report);
    static const char* LeaveQuestion(const BattleViewParam* battle);
    /// Why another try isn't offered where one usually is; otherwise empty.
    static String WhySpent(const ReportViewParam& report);

private:
    static const BattleEnd* Of(const BattleViewParam* battle);
    static bool MayAsk(ReportViewParam& report);
    static void WhenSeen(const ReportViewParam& report, Func<void()> hear);
    static void HearRefusal(const Ptr<ReportViewParam>& report, GameResponseType type, const String& error);
    static void Leave(const Ptr<ReportViewParam>& report, bool toReport);

    Tell _tell;
    Report _report;
};

}  // namespace game
