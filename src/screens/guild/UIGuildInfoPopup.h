#pragma once

#include "screens/guild/UIGuildMemberInfo.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"

namespace engine {
class UIProgressBar;
}

namespace game {

class UIGuildOrnamentList;

/// All about a house: how it has grown, who lives there, and what it owns, if it is the player's.
class UIGuildInfoPopup : public UIPopupBase {
    COMPONENT(UIGuildInfoPopup, UIPopupBase)
public:
    static void Show(const Ptr<GuildSchema>& guildSchema, int32_t rank, int32_t score);
    /// Whosever it is, as its servers know it now.
    static void ShowOf(const String& guildId);
    void OnEvent_TabClick(const String& key);
    void OnEvent_ImpossibleTabClick(const String& key);
    void OnEvent_NoticeEditClick();

private:
    bool IsOwn() const;
    void Refresh();
    void RequestMembers();
    void LookAgain();

    Ref<UITabString> modeTab;
    Ref<UIGuildInfo> guildInfo;
    Ref<UILabel> rankLabel, scoreLabel, guildCoinLabel;
    Ref<UIProgressBar> expBar;
    Ref<UIGuildMemberList> guildMemberList;
    Ref<UIGuildOrnamentList> guildOrnamentList;
    Ptr<UISwitcherByBool> switcherGuildOrnamentListIsEmpty, switcherIsOwn;

    String _mode = Empty;
    Ptr<GuildSchema> _guildSchema;
    int32_t _rank = 0, _score = 0;
    GuildPeople people;
    bool _hasMemberList = false;
};

}  // namespace game
