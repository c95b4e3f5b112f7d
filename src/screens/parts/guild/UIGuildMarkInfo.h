/*
 * Shows a house's mark with the time it has left, as a single panel, as a row of a list and in a
 * popup where one is chosen. The row is the panel itself with a reset of its tags, so the list
 * draws each mark as the panel does. The popup holds such a list beside one panel, takes the
 * clicked row in its select event and keeps the chosen number, which whoever opened it can read
 * through GuildMark().
 */
#pragma once

#include "screens/parts/guild/HouseThings.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"
#include "ui/UIPopupBase.h"

namespace engine {
class UISprite;
}

namespace game {

/// A house's sign.
class UIGuildMarkInfo : public UIInfo<int32_t> {
    COMPONENT(UIGuildMarkInfo, UIInfo<int32_t>)
    LAYOUT_ASKS((None = 0, Name = 10, Desc, ExtendCost = 20),
                (Always = 0, HasGuildMark = 10, IsCurGuildMark = 30, HasExpireTime = 40, HasExtendDuration = 50))
protected:
    void OnRefresh() override;
    // The current source goes in at each update, so a panel that has been given another mark
    // counts down for that one.
    void OnUpdate() override { countdown.Update({HouseThing::Mark, Source()}, labelRemainedExpireTime, switcherByExpired); }

private:
    Ref<UISprite> guildMarkIconSprite;
    Ref<UILabel> labelRemainedExpireTime;
    Ptr<UISwitcherByBool> switcherByExpired;
    HouseThingCountdown countdown;
};

class UIGuildMarkListElem : public UIGuildMarkInfo {
    COMPONENT(UIGuildMarkListElem, UIGuildMarkInfo)
public:
    using UIGuildMarkInfo::SetSourceOnly;
    UISource<int32_t>& SetSourceOnly(const int32_t& source, const Ptr<UIParam>& param) override {
        // Has to come before the base call, so that the new mark starts from reset tags and not
        // from those of the mark shown here before.
        ResetTags();
        return UIGuildMarkInfo::SetSourceOnly(source, param);
    }
};
class UIGuildMarkList : public UIList<UIGuildMarkListElem, int32_t> {
    COMPONENT(UIGuildMarkList, UIList<UIGuildMarkListElem, int32_t>)
};

/// All signs there are. Only one that the house owns can be hung up.
class UIGuildMarkSelectPopup : public UIPopupBase {
    COMPONENT(UIGuildMarkSelectPopup, UIPopupBase)
public:
    /// Null when it can't be shown.
    static UIGuildMarkSelectPopup* Show(const Ptr<GuildSchema>& guildSchema, UIPopupCallback callback);
    void OnEvent_GuildMarkSelect(UIGuildMarkListElem& row);
    int32_t GuildMark() const { return _selectedGuildMark; }

protected:
    // The verdict goes through `answer`, not through a return value, so it needn't be known yet
    // when this returns.
    void CheckWhenClose(UIPopupResult result, Func<void(bool)> answer) override;

private:
    Ref<UIGuildMarkList> guildMarkList;
    Ref<UIGuildMarkInfo> guildMarkInfo;
    Ptr<UISwitcherByBool> switcherIsOver;  // the house's time with the chosen one
    Ptr<GuildSchema> _guildSchema;
    // GuildMark() hands this out unchecked: 0 until a mark has been set.
    int32_t _selectedGuildMark = 0;
};

}  // namespace game
