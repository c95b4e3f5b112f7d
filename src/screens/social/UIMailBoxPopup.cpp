/*
 * Shows the player's mail or that of his house, and opens single letters or takes what all of them
 * hold. The box first draws the mails already in the team's records; for the player's own it then
 * asks the server, merges the answer and draws again. Closing a letter or taking everything leads
 * back into that same refresh. Which letters count as opened is kept in the save data, and both
 * the order and the unread count go by it.
 */
#include "screens/social/UIMailBoxPopup.h"

#include "account/team/Session.h"
#include "account/team/TeamCache.h"
#include "account/team/TeamSaveData.h"
#include "core/ByItself.h"
#include "core/TimeUtil.h"
#include "data/Global.h"
#include "engine/base/Hook.h"
#include "engine/base/Sort.h"
#include "engine/ui/UILabel.h"
#include "screens/parts/menu/Ways.h"
#include "screens/parts/startup/EnterMainViewsUtil.h"
#include "screens/social/ConfirmMailSequence.h"
#include "server/AskServer.h"
#include "server/GameClient.h"
#include "server/requests/MailRequests.h"
#include "ui/OptionalParts.h"
#include "ui/PopupReturns.h"
#include "ui/UIAlert.h"

namespace game {

MEMBERS(UIMailBoxPopup, mailList, allConfirmOnBtn, allConfirmOffBtn, notHaveMailNotice, labelMailCount, switcherIsHouse)
METHODS(UIMailBoxPopup, MailOpen, OnConfirmAll, NoticeHasNotMail)
MEMBERS(UIMailPopup, mailInfo)
METHODS(UIMailPopup, OnConfirm)

namespace {

using Mails = List<Ptr<MailSchema>>;

// Lets other screens open the box through Ways; the startup action in Show comes back by the same
// hook.
const Fills mailBox([] { Ways::mailBox = [](MailSchemaType type) { UIMailBoxPopup::Show(type, nullptr); }; });

bool IsOpened(const MailSchema& mail) {
    const auto* seen = Session::Instance().TeamSaveData();
    // Without save data every letter counts as unopened.
    return seen && seen->FindMailKey(MailSchemaUtil::GetMailKey(mail));
}

/// Letters to the house are for those who may open them.
bool MayConfirm(const MailSchema& mail, const char* refusal) {
    if (MailSchemaUtil::GetMailType(mail) != MailSchemaType::GuildMail) return true;
    // A hook that isn't set counts as no permission. The refusal is shown here, so callers need
    // only return.
    if (MailBoxUtil::mayConfirmGuildMail && MailBoxUtil::mayConfirmGuildMail()) return true;
    UIAlert::Refuse(refusal);
    return false;
}

}  // namespace

// ---- what has come ----

void MailBoxUtil::SyncMailBox(Func<void(const Mails&)> callback) {
    TeamCache& cache = *Session::Instance().TeamCache();
    AskServer<GameRequest::GetMails>({cache.LastGetMailsTime}, [callback](const auto& answer) {
        const int64_t now = GameClient::Instance().LastTimestamp();
        TeamSchema& team = Team();
        // The server's time of this answer, sent with the next request so that it asks from here
        // on.
        Session::Instance().TeamCache()->LastGetMailsTime = now;
        // Must come before the adding, or notices that have just arrived would be removed as well.
        team.RemoveNoticeMails();
        team.AddNewMails(answer.newMails);
        // Comes after the adding, so that newly added letters are tested for age too.
        team.RemoveOldMails(now);
        for (const auto& product : answer.cashShopProducts) team.SetCashShopProduct(product);
        callback(Mails(team.mails));
    }, [callback] { callback(nullptr); });
}

void MailBoxUtil::DefaultSorter(Mails& mails) {
    struct Row {
        bool isLater, isOpened;
        int64_t age;
        Ptr<MailSchema> mail;
    };
    std::vector<Row> rows;
    // Notices come first, then unopened letters before opened ones, then the newest. The ticks are
    // negated for that: 100 and 200 become -100 and -200, and the later letter sorts ahead. The
    // keys are worked out once per letter, not at each comparison.
    for (const auto& mail : mails)
        rows.push_back({MailSchemaUtil::GetMailType(*mail) != MailSchemaType::NoticeMail, IsOpened(*mail),
                        -Global::GetObjectIdTicks(mail->_id.View()), mail});
    Sort(rows, [](const Row& a, const Row& b) { return std::tie(a.isLater, a.isOpened, a.age) < std::tie(b.isLater, b.isOpened, b.age); });
    for (size_t i = 0; i < rows.size(); ++i) mails[i] = rows[i].mail;
}

// ---- the box ----

UIMailBoxPopup* UIMailBoxPopup::Show(MailSchemaType mailSchemaType, UIPopupCallback callback) {
    UIMailBoxPopup* popup = UIPopupBase::Show<UIMailBoxPopup>("Ui/Popup/Mail/MailBoxPopup", std::move(callback));
    if (!popup) return nullptr;
    // Must be set before RefreshMailList, which chooses by it between the house's letters and the
    // player's.
    popup->_mailSchemaType = mailSchemaType;
    EnterMainViewsUtil::onEntered().Add(popup, [popup](const auto&) { popup->ShowMails(); });  // midnight brings some
    // When an errand leads away from here, the view that is left gets a startup action that opens
    // the same kind of box again.
    ReturnAfterErrands(*popup, [mailSchemaType](ViewParam& left) {
        left.ReserveStartupAction([mailSchemaType](ViewBase&) {
            if (mailSchemaType == MailSchemaType::GuildMail) Ways::guildMail();
            else Ways::mailBox(mailSchemaType);
        });
    });
    popup->RefreshMailList();
    return popup;
}

void UIMailBoxPopup::RefreshMailList() {
    ShowMails();
    // The sync brings only the player's own mails up to date, so the house's are drawn from what
    // the team holds.
    if (_mailSchemaType == MailSchemaType::GuildMail) return;
    const GameClient::Glance glance;  // he reads what he has, while others may have come
    MailBoxUtil::SyncMailBox([self = Ref<UIMailBoxPopup>(this)](const Mails& answered) {
        if (!self) return;
        // Whoever isn't told of new letters still has those that came before.
        if (answered.IsNull() && Team().mails.empty()) return self->Close();
        self->ShowMails();
    });
}

void UIMailBoxPopup::ShowMails() {
    const bool isHouse = _mailSchemaType == MailSchemaType::GuildMail;
    const Mails mails = isHouse ? Team().guildMails : Team().mails;
    // For the house any letter is enough, as MayConfirm decides about the right later. In an empty
    // box this is false, which shows the off button.
    const bool canConfirm = std::ranges::any_of(mails, [&](const auto& mail) { return isHouse || MailSchemaUtil::IsConfirmable(*mail); });
    game::Show(allConfirmOnBtn, canConfirm);
    game::Show(allConfirmOffBtn, !canConfirm);
    game::Show(notHaveMailNotice, mails.empty());
    Switch(switcherIsHouse, isHouse);
    // Unopened out of all: five letters of which two were opened give "3/5".
    if (labelMailCount)
        labelMailCount->SetText(
            Format("{0}/{1}", std::ranges::count_if(mails, [](const auto& mail) { return !IsOpened(*mail); }), mails.size()));
    if (!mailList) return;
    const ByItself happens;  // whoever has read a letter goes on where he was
    // Set before the sources, so that the sorter is in place when the list is renewed.
    mailList->customSorter = MailBoxUtil::DefaultSorter;
    mailList->SetSourceList(mails).Renew();
    // Only after Renew do the elements stand for the current letters.
    for (UIMailListElem* element : mailList->ContElems())
        if (element) element->CountDown();
}

void UIMailBoxPopup::MailOpen(UIMailListElem& elem) {
    UIMailPopup::Show(elem.Source(), [self = Ref<UIMailBoxPopup>(this)](UIPopupResult) {
        // Whatever the result, since merely reading a letter can change its place and the count.
        if (self) self->RefreshMailList();
    });
}

void UIMailBoxPopup::OnConfirmAll() {
    Mails mails = Empty;
    for (const auto& mail : mailList->FilteredSources())
        if (MailSchemaUtil::IsConfirmable(*mail)) mails.push_back(mail);
    // The first letter stands for all: the box is filled either from the house's mails or from the
    // player's, never from both.
    if (mails.empty() || !MayConfirm(*mails[0], "code.uimailboxpopup.2")) return;
    // The outcome is ignored: the box is refreshed even if not everything was taken.
    ConfirmMailSequence::Run(mails, {this, [this](bool) { RefreshMailList(); }});
}
void UIMailBoxPopup::NoticeHasNotMail() { UIAlert::Refuse("code.uimailboxpopup.1"); }

// ---- a letter ----

UIMailPopup* UIMailPopup::Show(const Ptr<MailSchema>& mail, UIPopupCallback callback) {
    UIMailPopup* popup = UIPopupBase::Show<UIMailPopup>("Ui/Popup/Mail/MailPopup", std::move(callback));
    if (popup) popup->Init(mail);
    return popup;
}

void UIMailPopup::Init(const Ptr<MailSchema>& mail) {
    auto* seen = Session::Instance().TeamSaveData();
    // Saved on opening, so the box already counts the letter as opened when it refreshes after the
    // closing.
    if (seen && mail->GetGainableRewardGens(Team()).empty()) seen->SaveMailKey(MailSchemaUtil::GetMailKey(*mail));
    mailInfo->SetSource(mail);
    mailInfo->CountDown();
}

/// Letters with something in them count as unread until it is taken; then they are gone.
void UIMailPopup::OnConfirm() {
    const Ptr<MailSchema> mail = mailInfo->Source();
    // With nothing to take, or too late for it, the button merely closes the letter. A missing
    // right, below, leaves it open.
    if (!MailSchemaUtil::IsConfirmable(*mail) || MailSchemaUtil::HasExpired(*mail, Now())) return Yes();
    if (!MayConfirm(*mail, "code.uimailpopup.1")) return;
    ConfirmMailSequence::Run(mail, {this, [this](bool isTaken) { CloseWithResult(isTaken ? UIPopupResult::Yes : UIPopupResult::No); }});
}

}  // namespace game
