#pragma once

#include "battle/rules/stage/BattleOutcome.h"
#include "battle/rules/stage/BattleViewParam.h"
#include "battle/show/report/ReportViewParam.h"
#include "server/GameRequest.h"

namespace game {

/// What the battles of one kind lead to: what the server is told, what the report shows of its answer, and the ways from there. Registered
/// in the folder of the feature:
///
///     const BattleEnd mission(BattleContentsType::Mission, [](const BattleOutcome& outcome, ReportViewParam& report) {
///         GameRequest::EndMissionBattle::RequestData data;
///         ...
///         BattleEnd::Send<GameRequest::EndMissionBattle>(report, std::move(data), [](const auto& answer, ReportViewParam& report) { ...
///         });
///     });
///
/// The report opens once the function returns, or, after a Send, once the server has agreed. A player who is offline, or whom the server
/// refuses, gets back to where he came from.
class BattleEnd {
public:
    using Tell = void (*)(const BattleOutcome& outcome, ReportViewParam& report);
    using Lead = void (*)(const ReportViewParam& report);
    /// The report's buttons. Null: back to the view before.
    struct Ways {
        Lead again = nullptr, back = nullptr;
    };
    BattleEnd(BattleContentsType type, Tell tell, Ways ways);
    BattleEnd(BattleContentsType type, Tell tell) : BattleEnd(type, tell, {}) {}

    /// `apply` changes the account, whoever is still there to see the report.
    template <class Request, class Apply>
    static void Send(ReportViewParam& report, typename Request::RequestData data, Apply apply) {
        if (!MayAsk(report)) return;
        Request::Request(std::move(data), [kept = report.shared_from_this(), apply](GameResponseType type, const auto& answer) {
            const bool agreed = type == GameResponseType::OK;
            if (agreed) apply(answer, *kept);
            Leave(kept, agreed);
            return agreed;
        });
    }

    // ---- for the screens ----
    static void Run(const BattleOutcome& outcome);
    static void GoAgain(const ReportViewParam& report);
    static void GoBack(const ReportViewParam& report);

private:
    static const BattleEnd* Of(const BattleViewParam* battle);
    static bool MayAsk(ReportViewParam& report);
    static void Leave(const Ptr<ReportViewParam>& report, bool toReport);

    Tell _tell;
    Ways _ways;
};

}  // namespace game
