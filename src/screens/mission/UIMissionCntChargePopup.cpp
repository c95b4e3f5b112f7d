/*
 * Offers further tries for a mission and shows what the next purchase costs. Show opens the popup
 * and Init fills it from the mission's data; Charge then runs the purchase and closes with Yes
 * when it succeeds. A purchase that fails leaves the popup open.
 */
#include "screens/mission/UIMissionCntChargePopup.h"

#include "account/economy/RewardPictures.h"
#include "core/TimeUtil.h"
#include "data/MissionRecords.h"
#include "engine/object/Members.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "screens/mission/ChargeMissionBattleCntSequence.h"
#include "screens/mission/MissionWidgets.h"
#include "text/Localizer.h"

namespace game {

MEMBERS(UIMissionCntChargePopup, infoMission, labelRemainedChargeCnt, labelPrice, sprGameResource)
METHODS(UIMissionCntChargePopup, Charge)

UIMissionCntChargePopup* UIMissionCntChargePopup::Show(const Ptr<MissionSchema>& mission, UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UIMissionCntChargePopup>("Ui/Popup/Mission/MissionCntChargePopup", std::move(callback));
    if (popup) popup->Init(mission);
    return popup;
}

void UIMissionCntChargePopup::Init(const Ptr<MissionSchema>& mission) {
    _missionSchema = mission;
    if (infoMission) infoMission->SetSource(mission);
    const MissionData* data = MissionUtil::DataOf(*mission);
    // Without data the limit is 0 and the price below becomes a dash.
    const int32_t used = mission->CalcChargeCnt(Now()), most = data ? data->GetMaxChargeCnt() : 0;
    // With 3 purchases allowed and 1 made, the label gets 2 and 3.
    labelRemainedChargeCnt->SetText(Format(Localizer::LT("code.uimissioncntchargepopup.2"), most - used, most));
    // The price goes by the purchases already made, so it may differ from one to the next.
    const Ptr<GameResourceData> cost = data ? data->GetChargeCost(used) : nullptr;
    labelPrice->SetText(cost ? Format("{0:N0}", cost->point) : String("-"));
    if (sprGameResource && cost) sprGameResource->SetSprite(RewardPictures::OfPoint(GameResourceType(cost->type)));
}

void UIMissionCntChargePopup::Charge() {
    if (_missionSchema->HasRemainedBattleCnt(Now(), true)) return CloseWithResult(UIPopupResult::Yes);  // midnight has brought new ones
    // The popup closes only from this callback, once the sequence has reported its outcome.
    ChargeMissionBattleCntSequence::Run(_missionSchema, {this, [this](bool isCharged) {
        if (isCharged) CloseWithResult(UIPopupResult::Yes);
    }});
}

}  // namespace game
