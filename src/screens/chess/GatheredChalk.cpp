// A game of Chalk and Pegs, for whoever looks for something to do, as long as all the Chalk that can gather is there to be won.

#include "account/progress/UnlockDescTool.h"
#include "account/progress/UnlockManager.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/AchievementRecords.h"
#include "data/BalanceManager.h"
#include "data/ChessRecords.h"
#include "data/CommonRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/TeamRecords.h"
#include "screens/parts/menu/NextStep.h"
#include "screens/parts/notifier/NotifierContexts.h"
#include "screens/parts/notifier/NotifierManager.h"
#include "text/Localizer.h"
#include "ui/ViewLoader.h"
#include "ui/ViewType.h"

namespace game {
namespace {

/// Whoever has never played finds as much.
bool HasGathered() {
    const NullContext anything;
    return !Team().chess || NotifierManager::Check({NotifierType::ChessFullFreeCoin}, &anything) > 0;
}

/// A month's first hour is between two seasons, and nobody plays.
bool IsSeason(const ChessBalanceData& rules) {
    return Now() >= PlanSchemaUtil::GetCurBaseTimeOfPlan(rules.seasonPlan.get(), Now()) + rules.seasonPrepareDuration;
}

NextStep ToPieces() {
    const ChessBalanceData* rules = BalanceManager::GetChessBalanceData();
    if (!rules || !IsSeason(*rules) || !UnlockManager::IsFeatureOpen(FeatureType::Chess) ||
        !UnlockDescTool::IsUnlocked(int32_t(UnlockId::Chess)) || !HasGathered())
        return {};
    return {Localizer::LT("code.uitopbar.67"), Localizer::LTFormat("ui.next.chalk", rules->maxFreeCoinChargeAmount), 0,
            [] { ViewLoader::Instance().Push(ViewType::ChessMainView); }};
}

const NextStep::Offers offers(NextStep::Kind::Pieces, ToPieces);

}  // namespace
}  // namespace game
