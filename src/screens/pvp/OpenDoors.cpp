// The House of Shut Doors, for whoever looks for something to do, as long as he has a round left today.

#include <algorithm>

#include "account/modes/SurvivalPvpDeals.h"
#include "account/progress/UnlockDescTool.h"
#include "account/progress/UnlockManager.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/AchievementRecords.h"
#include "data/CommonRecords.h"
#include "data/TeamRecords.h"
#include "screens/parts/menu/NextStep.h"
#include "text/Localizer.h"
#include "ui/ViewLoader.h"
#include "ui/ViewType.h"

namespace game {
namespace {

// An empty step means there is nothing to offer: a closed feature, a locked one and the time of
// preparation end here before the entry is looked at.
NextStep ToDoors() {
    if (!UnlockManager::IsFeatureOpen(FeatureType::SurvivalPvp) || !UnlockDescTool::IsUnlocked(int32_t(UnlockId::SurvivalPvp)) ||
        SurvivalPvpDeals::IsPreparing(Now()))
        return {};
    // May be null. Then there is no run to go on with, but the rounds are still counted, with null
    // handed on.
    const SurvivalPvpEntrySchema* own = Team().survivalPvpEntry.get();
    const bool isInRun = own && SurvivalPvpDeals::IsInRun(*own, Now());
    const int32_t left = SurvivalPvpEntrySchemaUtil::GetRemainedBattleCnt(own, Now());
    // An unfinished run is offered even with 0 rounds left; a new one needs at least 1.
    if (!isInRun && left < 1) return {};
    return {Localizer::LT("code.uitopbar.51"),
            isInRun ? Localizer::LT("ui.survival.waits")
                    : Localizer::LTFormat("ui.survival.left", left, SurvivalPvpDeals::Rules().maxBattleCnt),
            0, [] { ViewLoader::Instance().Push(ViewType::SurvivalPvpView); }};
}

// The function is handed over during static initialisation, but its checks are made whenever it is
// called.
const NextStep::Offers offers(NextStep::Kind::Doors, ToDoors);

}  // namespace
}  // namespace game
