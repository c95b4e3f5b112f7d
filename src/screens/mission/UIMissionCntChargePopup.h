#pragma once

#include "engine/base/Ptr.h"
#include "ui/UIPopupBase.h"

namespace engine {
class UILabel;
class UISprite;
}  // namespace engine

namespace game {

class UIMissionInfo;
struct MissionSchema;

/// Sells tries for a mission whose tries are used up. Closes with Yes once there are new ones.
class UIMissionCntChargePopup : public UIPopupBase {
    COMPONENT(UIMissionCntChargePopup, UIPopupBase)
public:
    static UIMissionCntChargePopup* Show(const Ptr<MissionSchema>& mission, UIPopupCallback callback);
    void Charge();

private:
    void Init(const Ptr<MissionSchema>& mission);

    Ref<UIMissionInfo> infoMission;
    Ref<UILabel> labelRemainedChargeCnt, labelPrice;
    Ref<UISprite> sprGameResource;
    Ptr<MissionSchema> _missionSchema;
};

}  // namespace game
