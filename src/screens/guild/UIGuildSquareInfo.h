#pragma once

#include "screens/parts/guild/HouseThings.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"
#include "ui/UIPopupBase.h"

namespace engine {
class UISprite;
class UITexture;
}  // namespace engine

namespace game {

/// A yard that a house can have. The player looks around in it by turning pictures.
class UIGuildSquareInfo : public UIInfo<int32_t> {
    COMPONENT(UIGuildSquareInfo, UIInfo<int32_t>)
    LAYOUT_ASKS((None = 0, Name = 10, Desc, PlaceDesc, ExtendCost = 20),
                (Always = 0, HasGuildSquare = 10, IsCurGuildSquare = 30, HasExpireTime = 40, HasExtendDuration = 50))
public:
    void PrevPreview() { Turn(-1); }
    void NextPreview() { Turn(1); }

protected:
    void OnRefresh() override;
    void OnUpdate() override { countdown.Update({HouseThing::Square, Source()}, labelRemainedExpireTime, nullptr); }

private:
    bool HasPicture(int32_t number) const;  // from 0
    void Turn(int32_t step);
    void ShowPreview();

    Ref<UITexture> texThumbnail, texPreview, texLayout;
    Ref<UISprite> sprIcon;
    Ref<UILabel> labelRemainedExpireTime;
    List<Ref<GameObject>> dots, litDots;  // one for each picture
    Ptr<UISwitcherByBool> switcherHasEarlier, switcherHasLater;
    HouseThingCountdown countdown;
    int32_t shown = 0, preview = 0;
};

class UIGuildSquareListElem : public UIGuildSquareInfo {
    COMPONENT(UIGuildSquareListElem, UIGuildSquareInfo)
public:
    using UIGuildSquareInfo::SetSourceOnly;
    UISource<int32_t>& SetSourceOnly(const int32_t& source, const Ptr<UIParam>& param) override {
        ResetTags();
        return UIGuildSquareInfo::SetSourceOnly(source, param);
    }
};
class UIGuildSquareList : public UIList<UIGuildSquareListElem, int32_t> {
    COMPONENT(UIGuildSquareList, UIList<UIGuildSquareListElem, int32_t>)
};

/// Pictures of a yard, for whoever wants to see it before he buys.
class UIGuildSquarePreviewPopup : public UIPopupBase {
    COMPONENT(UIGuildSquarePreviewPopup, UIPopupBase)
public:
    static void Show(int32_t guildSquareType);

private:
    Ref<UIGuildSquareInfo> infoGuildSquare;
};

}  // namespace game
