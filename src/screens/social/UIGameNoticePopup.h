#pragma once

#include "data/TeamRecords.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"

namespace engine {
class UILabel;
}

namespace game {

class UIGameNoticeListElem : public UIInfo<GameNoticeSchema> {
    COMPONENT(UIGameNoticeListElem, UIInfo<GameNoticeSchema>)
protected:
    void OnRefresh() override;

private:
    Ref<UILabel> labelSubject;
    Ref<GameObject> newMark;
};

class UIGameNoticetList : public UIList<UIGameNoticeListElem, GameNoticeSchema> {
    COMPONENT(UIGameNoticetList, UIList<UIGameNoticeListElem, GameNoticeSchema>)
};

/// The operator's notices: a list, and one of them in full. One that asks for it is opened at once.
class UIGameNoticePopup : public UIPopupBase {
    COMPONENT(UIGameNoticePopup, UIPopupBase)
public:
    enum class Mode : int32_t { GameNoticeList, GameNoticeDetail };

    /// Without notices it closes again at once.
    static void Show(const List<Ptr<GameNoticeSchema>>& gameNotices, UIPopupCallback callback);
    void Init(const List<Ptr<GameNoticeSchema>>& gameNotices);
    /// Back, or a touch beside it, leads from a notice to the list in which it was chosen.
    void CheckWhenClose(UIPopupResult result, Func<void(bool)> answer) override;

    void OnSelectedElem(UIGameNoticeListElem& elem);
    void OnCloseGameNoticeDetail();
    void OnSelectedLinkToHomePage();

private:
    void Open(const Ptr<GameNoticeSchema>& notice);
    void Refresh();

    Ref<UIGameNoticetList> list;
    Ref<UILabel> labelSubject, labelContents;
    Ref<UIScrollView> contentsScrollView;
    Ptr<UISwitcherByBool> switcherIsNoticeItemList, switcherIsNotEmptyItemList;

    Mode _mode = Mode::GameNoticeList;
    List<Ptr<GameNoticeSchema>> _cachedGameNotices;
    Ptr<GameNoticeSchema> _selectedGameNoticeSchema;
};

}  // namespace game
