/*
 * Shows the notice of the player's house and lets a member with the right permission replace it.
 * Opening the popup fills both the input and the reading label, and from then on the buttons
 * change the edit mode and leave it to Refresh to work out what is visible. Saving goes through
 * cleaning, judging, a renewal of the house's record, perhaps a question to the player, and then
 * the request. An accepted notice is written into the local record, and a flag shared with the
 * closing callback remembers it.
 */
#include "screens/guild/UIGuildNoticeEditPopup.h"

#include "account/guild/GuildSyncUnit.h"
#include "account/team/Session.h"
#include "data/GuildRecords.h"
#include "data/TeamRecords.h"
#include "engine/object/Members.h"
#include "engine/ui/UIInput.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIScrollView.h"
#include "screens/chat/ChatDirectMessage.h"
#include "screens/guild/GuildRequestUtil.h"
#include "server/AskServer.h"
#include "server/requests/GuildSquareRequests.h"
#include "ui/AskPlayer.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"
#include "ui/UIMessagePopup.h"

namespace game {

MEMBERS(UIGuildNoticeEditPopup, editModeInput, viewModeLabel, viewModeObj, editModeObj, saveActiveObj, saveInactiveObj, switcherMayWrite)
METHODS(UIGuildNoticeEditPopup, OnEvent_NoticeChange, OnEvent_ViewEditClick, OnEvent_EditCancelClick, OnEvent_EditSaveClick)

static constexpr const char* NeedsKeys = "code.guildmgrviewcontextconfig.1";
bool UIGuildNoticeEditPopup::MayWrite() { return GuildViewUtil::HasPermission(Team().guild.get(), "SetGuildNotice"); }

void UIGuildNoticeEditPopup::Show(UIPopupCallback callback) {
    if (!Team().guild) return;
    // The closing callback has to be handed over before the popup exists, so it captures an empty
    // holder, which gets the popup's own flag once Show has returned.
    const auto changed = std::make_shared<Ptr<bool>>();
    auto* popup =
        UIPopupBase::Show<UIGuildNoticeEditPopup>("Ui/Popup/Guild/GuildNoticeEditPopup", [changed, callback](UIPopupResult result) {
        // The first test asks whether the holder has been filled, the second reads the flag
        // itself. A player who saves and then closes with any other button is thus still reported
        // as Ok; without a save the result passes unchanged.
        if (callback) callback(*changed && **changed ? UIPopupResult::Ok : result);
    });
    if (!popup) return;
    *changed = popup->_isChanged;
    popup->Init();
}
void UIGuildNoticeEditPopup::Init() {
    editModeInput->SetPlaceholder(Localizer::LT("code.uiguildnoticeeditpopup.1"));
    editModeInput->limit = words.MaxLength();
    ShowNotice();
    Refresh();
}
void UIGuildNoticeEditPopup::ShowNotice() {
    // Reads the house without asking whether there is one, so callers have to make sure: Show
    // returns early without a house, and OnEvent_EditCancelClick tests it. An empty notice stays
    // empty in the input, since HasOtherWords compares it with the record; the substitute sentence
    // goes to the label alone.
    const String& notice = Team().guild->notice;
    editModeInput->SetText(notice);
    if (viewModeLabel) viewModeLabel->SetPlainText(notice.empty() ? Localizer::LT("code.guildsquarenoticeobject.1") : notice);
}
void UIGuildNoticeEditPopup::Refresh() {
    Switch(switcherMayWrite, MayWrite());
    game::Show(viewModeObj, !_isEditMode);
    game::Show(editModeObj, _isEditMode);
    game::Show(saveActiveObj, HasOtherWords());
    game::Show(saveInactiveObj, !HasOtherWords());
    UIScrollView* read = _isEditMode || !viewModeLabel ? nullptr : viewModeLabel->Object().GetInParent<UIScrollView>();
    if (read) read->ResetPosition();  // the notice before may have been longer
}
// Without a house nothing counts as changed, so the save button stays inactive and closing asks no
// question.
bool UIGuildNoticeEditPopup::HasOtherWords() const { return Team().guild && editModeInput->Text() != Team().guild->notice; }

/// Nobody writes so much twice because he has touched the place beside it.
void UIGuildNoticeEditPopup::CheckWhenClose(UIPopupResult, Func<void(bool)> answer) {
    // Answers at once unless there are unsaved words. Otherwise the answer waits for the message
    // box, and anything but Yes keeps the popup open.
    if (!_isEditMode || !HasOtherWords()) return answer(true);
    UIMessagePopup::Show(Empty, Localizer::LT("code.uiguildnoticeeditpopup.6"), Empty, UIMessagePopup::OwnNo,
                         [answer](UIPopupResult result) { answer(result == UIPopupResult::Yes); });
}

void UIGuildNoticeEditPopup::OnEvent_NoticeChange() {
    // The cleaned text goes back into the input before Refresh, so that the save buttons are
    // decided by what would really be compared.
    editModeInput->SetText(GuildViewUtil::RemoveControlChars(editModeInput->Text(), GuildViewUtil::LineBreaks));
    Refresh();
}
void UIGuildNoticeEditPopup::OnEvent_ViewEditClick() {
    // Asked again at the click instead of relying on what Refresh showed last, because keys can
    // change while the popup is open.
    if (!MayWrite()) return UIAlert::Refuse(NeedsKeys);
    _isEditMode = true;
    // Kept for the moment of saving: if the renewed record then differs from this, somebody else
    // has written in the meantime.
    _replaced = Team().guild->notice;
    Refresh();
    editModeInput->Focus();
}
// Also ends a successful save. Send puts the new notice into the record first, so ShowNotice
// brings the new words then, and the old ones after a real cancel.
void UIGuildNoticeEditPopup::OnEvent_EditCancelClick() {
    _isEditMode = false;
    if (Team().guild) ShowNotice();
    Refresh();
}

void UIGuildNoticeEditPopup::OnEvent_EditSaveClick() {
    editModeInput->Unfocus();
    if (!Team().guild) return;
    if (!MayWrite()) return UIAlert::Refuse(NeedsKeys);
    // The cleaned text is put back into the input, so that the player sees exactly what is judged
    // and sent.
    const String notice = words.Cleaned(editModeInput->Text());
    editModeInput->SetText(notice);
    Refresh();
    const HouseWords::Verdict verdict = words.Judge(notice);
    if (verdict == HouseWords::Invalid) return UIAlert::Refuse("Error_Guild_InvalidNotice");
    if (verdict == HouseWords::Undrawable) return UIAlert::Refuse("code.uiguildnoticeeditpopup.5");
    if (notice == Team().guild->notice) return UIAlert::Refuse("code.uiguildnoticeeditpopup.2");
    if (verdict == HouseWords::RefusedBefore) return UIAlert::Refuse("Error_Guild_InvalidNotice");
    // Somebody else may have written, too, and nobody has read it yet.
    GuildRequestUtil::RequestSync(GuildSyncUnit::Basic, [self = Ref(this), notice](GuildRequestUtil::GuildSyncResult) {
        if (!self || !Team().guild) return;
        const String& theirs = Team().guild->notice;
        // Say the player began with A on the wall and wants C. If the renewed record says A or C,
        // C is sent at once; if it says B, the player is asked first, because B would be lost
        // unread.
        if (theirs == self->_replaced || theirs == notice) return self->Send(notice);
        // Their words are escaped because they are set into a formatted text, where markup in them
        // would otherwise take effect.
        AskPlayer(*self, Localizer::LTFormat("ui.guild.theirnotice", EscapeMarkup(theirs.View())), [self, notice] { self->Send(notice); });
    });
}
void UIGuildNoticeEditPopup::Send(const String& notice) {
    AskServer<GameRequest::SetGuildNotice>({Team().guildId, notice}, [self = Ref(this), notice] {
        // The popup may have been closed before the answer comes. The record, the message to the
        // members and the alert don't depend on it, so they come before the test of self.
        if (Team().guild) {
            Team().guild->notice = notice;
            ChatDirectMessage::BroadcastToGuildMembers(ChatDirectMessage::MessageType::GuildNoticeChange, *Team().guild, Team()._id);
            UIAlert::Tell("code.uiguildnoticeeditpopup.4");
        }
        if (!self) return;
        *self->_isChanged = true;
        self->OnEvent_EditCancelClick();
    }, [self = Ref(this), notice] {
        // Remembered in words, whose verdict RefusedBefore stops OnEvent_EditSaveClick before it
        // sends another request.
        if (self) self->words.Refused(notice);
    });
}

}  // namespace game
