#include "screens/mission/UIMissionCntChargePopup.h"

#include "account/economy/GameRequestUtil.h"
#include "account/economy/RewardPictures.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/MissionRecords.h"
#include "data/TeamRecords.h"
#include "engine/object/Members.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "screens/economy/GameResourceNotAppliablePopupUtil.h"
#include "screens/guide/NotifierManager.h"
#include "screens/mission/MissionUtil.h"
#include "server/GameClient.h"
#include "server/requests/ManorRequests.h"
#include "text/Localizer.h"
#include "ui/UIAlert.h"

namespace game {

MEMBERS(UIMissionCntChargePopup, labelRemainedChargeCnt, labelPrice, sprGameResource)
METHODS(UIMissionCntChargePopup, Charge)

UIMissionCntChargePopup* UIMissionCntChargePopup::Show(const Ptr<MissionSchema>& mission, UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UIMissionCntChargePopup>("Ui/Popup/Mission/MissionCntChargePopup", std::move(callback));
    if (popup) popup->Init(mission);
    return popup;
}

void UIMissionCntChargePopup::Init(const Ptr<MissionSchema>& mission) {
    _missionSchema = mission;
    const MissionData* data = MissionUtil::DataOf(*mission);
    const int32_t used = mission->CalcChargeCnt(TimeUtil::GetCurrentServerTick()), most = data ? data->GetMaxChargeCnt() : 0;
    if (labelRemainedChargeCnt) labelRemainedChargeCnt->SetText(Format(Localizer::LT("code.uimissioncntchargepopup.2"), most - used, most));
    const Ptr<GameResourceData> cost = data ? data->GetChargeCost(used) : nullptr;
    if (labelPrice) labelPrice->SetText(cost ? Format("{0:N0}", cost->point) : String("-"));
    if (sprGameResource && cost) sprGameResource->SetSprite(RewardPictures::OfPoint(GameResourceType(cost->type)));
}

void UIMissionCntChargePopup::Charge() {
    const MissionData* data = MissionUtil::DataOf(*_missionSchema);
    const int64_t now = TimeUtil::GetCurrentServerTick();
    const int32_t used = _missionSchema->CalcChargeCnt(now);
    if (!data || used >= data->GetMaxChargeCnt()) return UIAlert::Show(Localizer::LT("code.uimissioncntchargepopup.3"));
    const TeamSchema& team = Session::Instance().Team();
    if (const auto lacking = GameResourceDataUtil::GetRequiredCost(data->GetChargeCost(used), team, now))
        return GameResourceNotAppliablePopupUtil::Show(lacking, GameResourceNotAppliablePopupUtil::RewardOption::OnlyMoveView);

    const auto charged = [self = Ref<UIMissionCntChargePopup>(this), mission = _missionSchema, data](GameResponseType type, const auto&) {
        if (type != GameResponseType::OK) return false;
        const int64_t at = GameClient::Instance().LastTimestamp();
        const int32_t before = mission->CalcChargeCnt(at);
        mission->battleCnt = std::max(0, mission->battleCnt - data->chargeAmount);
        GameRequest::GameRequestUtil::ApplyGameResources(AnalyticsActionType::ChargeMissionBattleCnt, {data->GetChargeCost(before)},
                                                         Session::Instance().Team(), at);
        mission->chargeCnt = before + 1;
        mission->lastChargeTime = at;
        NotifierManager::Instance().InvalidateAll();
        if (self) self->CloseWithResult(UIPopupResult::Yes);
        return true;
    };
    GameRequest::ChargeMissionBattleCnt::Request({_missionSchema->type}, charged);
}

}  // namespace game
