#include "battle/show/report/BattleEnd.h"

#include "account/team/Session.h"
#include "battle/show/screen/BattleView.h"
#include "engine/base/Dict.h"
#include "ui/ViewLoader.h"

namespace game {

static Dict<int32_t, const BattleEnd*>& Ends() {
    static Dict<int32_t, const BattleEnd*> ends;
    return ends;
}
BattleEnd::BattleEnd(BattleContentsType type, Tell tell, Ways ways) : _tell(tell), _ways(ways) { Ends()[int32_t(type)] = this; }
const BattleEnd* BattleEnd::Of(const BattleViewParam* battle) {
    const BattleEnd* const* found = battle ? Ends().Find(int32_t(battle->contentsType)) : nullptr;
    return found ? *found : nullptr;
}

void BattleEnd::Run(const BattleOutcome& outcome) {
    const auto report = std::make_shared<ReportViewParam>();
    report->isWin = outcome.IsWon();
    report->rank = outcome.rank;
    report->playTime = outcome.seconds;
    report->actorIds = outcome.heroes;
    report->statistics = outcome.statistics;
    report->battle = outcome.battle;
    if (const BattleEnd* end = Of(outcome.battle.get())) end->_tell(outcome, *report);
    if (report->opens) Leave(report, true);
}

bool BattleEnd::MayAsk(ReportViewParam& report) {
    report.opens = false;
    if (Session::Instance().IsOnlineMode) return true;
    Leave(report.shared_from_this(), false);  // nobody would answer
    return false;
}

void BattleEnd::Leave(const Ptr<ReportViewParam>& report, bool toReport) {
    const BattleView* view = BattleView::Instance();
    if (!view || view->Param() != report->battle.get()) return;  // the player has gone elsewhere meanwhile
    if (!toReport) return ViewLoader::Instance().BackToPrev();
    const auto unasked = std::make_shared<ViewLoaderParam>();
    unasked->ignoreCheckCurrentViewToBackOrPush = true;
    ViewLoader::Instance().ChangeCurrent(ViewType::ReportView, report, unasked);
}

void BattleEnd::GoAgain(const ReportViewParam& report) {
    const BattleEnd* end = Of(report.battle.get());
    if (end && end->_ways.again) end->_ways.again(report);
    else GoBack(report);
}
void BattleEnd::GoBack(const ReportViewParam& report) {
    const BattleEnd* end = Of(report.battle.get());
    if (end && end->_ways.back) end->_ways.back(report);
    else ViewLoader::Instance().BackToPrev();
}

}  // namespace game
