#pragma once

#include "screens/report/ArenaReports.h"

namespace game {

struct DominionSchema;

/// What has come of a game at the Ring of Lamps, and how the company stood before it.
struct DominionReportRewardParam : ArenaReportRewardParam {
    using ArenaReportRewardParam::ArenaReportRewardParam;
    Ptr<const DominionSchema> before;
    bool IsRanked() const;
};

struct DominionEnd {
    /// The account is as the server has it; what was before stays in what is returned.
    static Ptr<DominionReportRewardParam> Apply(const GameRequest::EndArenaBattle::ResponseData& answer);
    /// One after the other: another lamp than before, or the games for it lost. `done` hears in any case.
    static void TellOfLamp(const DominionReportRewardParam& game, Func<void()> done);
    /// Games that decide about the lamp begin.
    static void TellOfSeries(const DominionReportRewardParam& game, Func<void()> done);
    /// The player had left a game before its end: he hears now how it ended, and how long he must wait for the next one. `done` hears in
    /// any case.
    static void TellOfMissed(const GameRequest::EndArenaBattle::ResponseData& answer, Func<void()> done);
    /// Until he may look for a ranked game, as the account knows it.
    static int32_t SecondsToWait();
};

}  // namespace game
