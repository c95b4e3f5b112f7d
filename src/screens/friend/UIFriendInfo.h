#pragma once

#include "data/TeamRecords.h"
#include "screens/parts/notifier/NotifierContexts.h"
#include "ui/FilterContextBase.h"
#include "ui/UIFilterBasePopup.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"
#include "ui/UISwitcher.h"

namespace engine {
class UISprite;
}

namespace game {

class UIEffectTexture;
class UITeamInfo;

/// Another company in one of the lists about friends. The mode says in which, and so what can be done with it.
struct UIFriendInfoSource {
    enum class FilterMode : int32_t { Send, Remove, Reward, Invite, Recommend };
    FilterMode mode = FilterMode::Send;
    Ptr<FriendSchema> friendSchema;  // the player's record of it; null for those he doesn't know
    Ptr<TeamSchema> teamSchema;
    Ptr<FriendCommonRewardRewardSchema> friendCommonRewardRewardSchema;  // of shared gifts
    int32_t actorRank = 0;                                               // 0: its hero isn't ranked
    bool isAway = false;                                                 // a word would reach nobody now
    bool showsLevel = false;                                             // in place of when it was last seen: it is ordered by that
};
const EnumType* EnumNames(const UIFriendInfoSource::FilterMode*);

class UIFriendInfo : public UIInfo<UIFriendInfoSource> {
    COMPONENT(UIFriendInfo, UIInfo<UIFriendInfoSource>)
    LAYOUT_ASKS((),
                (Always, CanSendFriendship = 10, CanNotSendFriendship, CanRemove = 20, CanNotRemove, CanGetReward = 30, CanNotGetReward))
public:
    using Action = Func<void(const Ptr<UIFriendInfoSource>&)>;

    void SetRemainedTimeLabel(int64_t remainedTime);
    void OnDetailButtonClicked() { Do(OnDetail); }
    void OnRemoveButtonClicked() { Do(OnRemove); }
    void OnSendButtonClicked() { Do(OnSend); }
    void OnRewardButtonClicked() { Do(OnReward); }
    void OnAcceptButtonClicked() { Do(OnAccept); }
    void OnRejectButtonClicked() { Do(OnReject); }
    void OnInviteButtonClicked() { Do(OnInvite); }
    void OnChatButtonClicked() { Do(OnChat); }

    /// Set by the list's screen after each renewal.
    Action OnDetail, OnRemove, OnSend, OnReward, OnAccept, OnReject, OnInvite, OnChat;

protected:
    void OnRefresh() override;
    void OnDisable() override;

private:
    bool Holds(LabelFormatterConditionType condition) const;
    void Do(const Action& action) {
        if (action && Source()) action(Source());
    }

    Ptr<UISwitcherByString> switcherByMode;
    Ptr<UISwitcherByBool> switcherHasRoom, switcherCanWrite, switcherShowsLevel;
    Ref<UILabel> labelRemainedTime, labelGameCategory, labelGameDifficulty;
    Ref<UITeamInfo> infoTeam;
    Ref<UIFriendContextNotifier> friendNotifier;
    Ref<UISprite> sprActorMedalFrame;
    Ref<UIEffectTexture> actorMedalEffectTexture;
    Ref<GameObject> photo;  // hangs a little askew, each in its own way
};

class UIFriendListElem : public UIFriendInfo {
    COMPONENT(UIFriendListElem, UIFriendInfo)
public:
    using UIFriendInfo::SetSourceOnly;
    UISource<UIFriendInfoSource>& SetSourceOnly(const Value& source, const Ptr<UIParam>& param) override {
        ResetTags();
        return UIFriendInfo::SetSourceOnly(source, param);
    }
};
class UIFriendList : public UIList<UIFriendListElem, UIFriendInfoSource> {
    COMPONENT(UIFriendList, UIList<UIFriendListElem, UIFriendInfoSource>)
};

// ---- their order ----

/// Whatever an order asks first, the others decide between equals, all in the same direction.
struct UIFriendListSorter {
    using Sources = List<Ptr<UIFriendInfoSource>>;
    using Sorter = Func<void(Sources&)>;
    static Sorter ActiveTimeSorter(bool isAscending);
    static Sorter LevelSorter(bool isAscending);
    static Sorter NameSorter(bool isAscending);
};

/// From the start, who was there last comes first.
struct FriendFilterContext : FilterContextBase {
    FriendFilterContext() { sorterType = "ActiveTime"; }
};

class UIFriendFilterPopup : public UIFilterBasePopup<FriendFilterContext> {
    COMPONENT(UIFriendFilterPopup, UIFilterBasePopup<FriendFilterContext>)
public:
    static void Show(const Ptr<FriendFilterContext>& ctx, CallbackDelegate callback);
    static UIFriendListSorter::Sorter Sorter(const FriendFilterContext& ctx);
    void Reset() override;
};

}  // namespace game
