/*
 * Declares the view of an ornament, which shows its texts, picture and remaining time, and a list
 * made of such views. The source is a type number, and everything else is looked up from it on
 * refresh, while the countdown is brought up to date on each update.
 */
#pragma once

#include "screens/parts/guild/HouseThings.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"

namespace engine {
class UISprite;
}

namespace game {

/// The plan by which it is asked whether an ornament stands somewhere.
struct UIGuildOrnamentInfoParam : UIParam {
    // Read for the SetOnPlace condition alone; the other conditions do without a plan.
    Ptr<GuildSquareSchema> guildSquareSchema;
};

/// Something to put up in the yard.
class UIGuildOrnamentInfo : public UIInfo<int32_t> {
    COMPONENT(UIGuildOrnamentInfo, UIInfo<int32_t>)
    LAYOUT_ASKS((None = 0, Name = 10, Desc, Size, Cnt = 20, ExtendCost = 40),
                (Always = 0, HasGuildOrnament = 10, HasMaxGuildOrnament, SetOnPlace = 20, HasExpireTime = 30, HasExpired,
                 HasExtendDuration = 50))
protected:
    void OnRefresh() override;
    // The HouseThing is built anew from the current source each time, so no copy of it can grow
    // stale when the source changes.
    void OnUpdate() override { countdown.Update({HouseThing::Ornament, Source()}, labelRemainedExpireTime, switcherByExpired); }

private:
    bool Holds(LabelFormatterConditionType condition) const;
    Ref<UISprite> sprIcon;
    Ref<UILabel> labelRemainedExpireTime;
    Ptr<UISwitcherByBool> switcherByExpired;
    HouseThingCountdown countdown;
};

class UIGuildOrnamentListElem : public UIGuildOrnamentInfo {
    COMPONENT(UIGuildOrnamentListElem, UIGuildOrnamentInfo)
public:
    using UIGuildOrnamentInfo::SetSourceOnly;
    UISource<int32_t>& SetSourceOnly(const int32_t& source, const Ptr<UIParam>& param) override {
        // Comes before the base takes the new source, so that tags from the row's earlier ornament
        // don't carry over.
        ResetTags();
        return UIGuildOrnamentInfo::SetSourceOnly(source, param);
    }
};
class UIGuildOrnamentList : public UIList<UIGuildOrnamentListElem, int32_t> {
    COMPONENT(UIGuildOrnamentList, UIList<UIGuildOrnamentListElem, int32_t>)
};

}  // namespace game
