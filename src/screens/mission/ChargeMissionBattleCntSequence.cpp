/*
 * Buys more tries for a mission: PreCheck() refuses what can't be bought or paid, then Execute()
 * sends the request and, with the time that comes with the answer, books the purchase on the
 * mission held here.
 */
#include "screens/mission/ChargeMissionBattleCntSequence.h"

#include "account/adventure/MissionSchemaUtil.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "screens/mission/MissionUtil.h"
#include "server/requests/MissionRequests.h"

namespace game {

void ChargeMissionBattleCntSequence::Run(const Ptr<MissionSchema>& mission, ResultCallback callback) {
    StartFlow<ChargeMissionBattleCntSequence>(std::move(callback), mission);
}
ChargeMissionBattleCntSequence::ChargeMissionBattleCntSequence(const Ptr<MissionSchema>& m) : mission(m), data(MissionUtil::DataOf(*m)) {}

void ChargeMissionBattleCntSequence::PreCheck(ResultCallback report) {
    const int32_t charged = mission->CalcChargeCnt(Now());
    // The count of purchases so far is also the index of the next price. With a limit of 2, counts
    // 0 and 1 go on to their price, and 2 is refused.
    if (!data || charged >= data->GetMaxChargeCnt()) return Refuse(report, "code.uimissioncntchargepopup.3");
    if (!MissionSchemaUtil::HasSetBattles(Team(), *data, Now())) return Refuse(report, "code.startmissionbattleutil.1");
    CheckResources(report, {data->GetChargeCost(charged)}, GameResourceNotAppliablePopupUtil::RewardOption::OnlyMoveView);
}

void ChargeMissionBattleCntSequence::Execute(ResultCallback report) {
    Send<GameRequest::ChargeMissionBattleCnt>(report, {mission->type},
                                              [this](const auto&, int64_t now) { return MissionSchemaUtil::Charge(*mission, *data, now); });
}

}  // namespace game
