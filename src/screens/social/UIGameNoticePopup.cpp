/*
 * Shows the notices as a list or one of them in full, with the mode and the selected notice
 * deciding what Refresh draws. Init sorts the notices and may open one straight away; choosing an
 * entry opens it, and a Cancel leads back to the list instead of closing. The full text may have
 * to be fetched, so what is already held is shown first and the answer is used only while the same
 * notice is still selected.
 */
#include "screens/social/UIGameNoticePopup.h"

#include "account/team/Session.h"
#include "account/team/TeamCache.h"
#include "core/ByItself.h"
#include "core/SystemLanguageUtil.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/GuideUtil.h"
#include "engine/base/Sort.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIScrollView.h"
#include "screens/option/UIOptionGuide.h"
#include "screens/social/GameNoticeUtil.h"
#include "text/Localizer.h"

namespace game {

MEMBERS(UIGameNoticeListElem, labelSubject, newMark)
MEMBERS(UIGameNoticetList)
MEMBERS(UIGameNoticePopup, list, labelSubject, labelContents, contentsScrollView, switcherIsNoticeItemList, switcherIsNotEmptyItemList)
METHODS(UIGameNoticePopup, OnSelectedElem, OnCloseGameNoticeDetail, OnSelectedLinkToHomePage)

void UIGameNoticeListElem::OnRefresh() {
    labelSubject->SetText(Source()->GetTitle(GameNoticeUtil::LanguageCode()));
    newMark->SetActive(GameNoticeUtil::IsNew(*Source()));
}

void UIGameNoticePopup::Show(const List<Ptr<GameNoticeSchema>>& gameNotices, UIPopupCallback callback) {
    UIGameNoticePopup* popup = UIPopupBase::Show<UIGameNoticePopup>("Ui/Popup/GameNoticePopup", std::move(callback));
    if (popup) popup->Init(gameNotices);
}

void UIGameNoticePopup::Init(const List<Ptr<GameNoticeSchema>>& gameNotices) {
    // Null, as after a failed sync, closes the popup. An empty list stays open and is shown as
    // empty by Refresh.
    if (gameNotices.IsNull()) return Close();
    _cachedGameNotices = gameNotices;
    // Highest order first: 1, 5, 3 becomes 5, 3, 1. The loop below therefore opens the highest of
    // those that ask for it.
    Sort(_cachedGameNotices, [](const auto& a, const auto& b) { return a->order > b->order; });
    _selectedGameNoticeSchema = nullptr;
    _mode = Mode::GameNoticeList;
    if (TeamCache* cache = Session::Instance().TeamCache()) cache->LastShownGameNoticesPopupTime = Now();
    for (const auto& notice : _cachedGameNotices)
        if (notice->open) return Open(notice);
    Refresh();
}

void UIGameNoticePopup::Open(const Ptr<GameNoticeSchema>& notice) {
    _selectedGameNoticeSchema = notice;
    _mode = Mode::GameNoticeDetail;
    // Marked before the text has arrived, so a notice counts as read even if fetching it fails.
    GameNoticeUtil::MarkRead(*notice);
    Refresh();
}

void UIGameNoticePopup::Refresh() {
    const bool isList = _mode == Mode::GameNoticeList;
    switcherIsNoticeItemList->Switch(isList);
    if (isList) {
        switcherIsNotEmptyItemList->Switch(!_cachedGameNotices.empty());
        list->SetSourceList(_cachedGameNotices).Renew();
        return;
    }
    if (!_selectedGameNoticeSchema) return;
    labelSubject->SetText(_selectedGameNoticeSchema->GetTitle(GameNoticeUtil::LanguageCode()));
    labelContents->SetText(_selectedGameNoticeSchema->GetMsg(GameNoticeUtil::LanguageCode()));  // not the last one's while this one's comes
    const Ref<UIGameNoticePopup> self = this;
    // The handler ignores its argument and reads the notice's own record again. After a failure
    // the label thus keeps what the record held, and a text already known is handled within this
    // very call.
    GameNoticeUtil::GetGameNoticeMsg(_selectedGameNoticeSchema->_id, [self, asked = _selectedGameNoticeSchema](const String&) {
        if (!self || self->_selectedGameNoticeSchema != asked) return;  // the player has gone on meanwhile
        if (self->labelContents) self->labelContents->SetText(asked->GetMsg(GameNoticeUtil::LanguageCode()));
        if (self->contentsScrollView) self->contentsScrollView->ResetPosition();
    });
}

void UIGameNoticePopup::OnSelectedElem(UIGameNoticeListElem& elem) {
    const Ptr<GameNoticeSchema> notice = elem.Source();
    if (!notice || (_selectedGameNoticeSchema && _selectedGameNoticeSchema->_id == notice->_id)) return;
    Open(notice);
    // Set only for a notice chosen from the list; one opened by Init leaves the result of an
    // outside touch as it was.
    outsideTouchResult = UIPopupResult::Cancel;
}

void UIGameNoticePopup::CheckWhenClose(UIPopupResult result, Func<void(bool)> answer) {
    const bool isBack = result == UIPopupResult::Cancel;
    if (isBack) OnCloseGameNoticeDetail();
    // Cancel is answered with false, so the popup stays and shows the list. Other results let it
    // close.
    answer(!isBack);
}

void UIGameNoticePopup::OnCloseGameNoticeDetail() {
    outsideTouchResult = UIPopupResult::Close;
    _mode = Mode::GameNoticeList;
    // Lets the same notice be chosen again, which OnSelectedElem would otherwise ignore, and makes
    // a text that arrives late be dropped.
    _selectedGameNoticeSchema = nullptr;
    const ByItself happens;  // the next one lies below the one that he has read
    Refresh();
}

void UIGameNoticePopup::OnSelectedLinkToHomePage() {
    const GuideBalanceData* guide = BalanceManager::Get<GuideBalanceData>();
    if (!guide) return;
    // The null pointer only picks the enum by its type. A language without a name is passed on as
    // an empty string.
    const char* language = EnumNames(static_cast<SystemLanguageId*>(nullptr))->NameOf(int32_t(Localizer::CurLanguage()));
    OpenPage(GuideUtil::GetOfficialWebSiteUrl(*guide, language ? language : ""));
}

}  // namespace game
