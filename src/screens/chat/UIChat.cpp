/*
 * Runs the chat window with its tabs, the list of private rooms, the counts of unread messages,
 * the notice and the change of channel. What is shown follows from source and _currPrivateRoomId:
 * a change of tab or room sets them first, and ShowSource then turns them into the message view or
 * the room list. ShowInPopup has to come first, as it listens to the message store and chooses the
 * first source. The popup asks for a new channel, but the outcome is noticed in OnUpdate, which
 * compares the number of the online channel. The popups and the opener at the end are ways into
 * the window.
 */
#include "screens/chat/UIChat.h"

#include <algorithm>
#include <charconv>

#include "account/social/GameNotice.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "arena/chat/Chat.h"
#include "core/ByItself.h"
#include "core/TimeUtil.h"
#include "data/TeamRecords.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UIBounds.h"
#include "engine/ui/UIInput.h"
#include "engine/ui/UILabel.h"
#include "screens/chat/ChatUtil.h"
#include "screens/chat/UIChatBlacklistPopups.h"
#include "screens/chat/UIChatContextMsg.h"
#include "screens/chat/UIChatContextRoom.h"
#include "screens/chat/UIChatMsgManager.h"
#include "screens/chat/UIRoomInput.h"
#include "screens/social/GameNoticeUtil.h"
#include "screens/social/UINoticeAlert.h"
#include "text/Localizer.h"
#include "text/StringUtil.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"
#include "ui/UITab.h"

namespace game {

MEMBERS(UIChat, tabCategory, contextMsg, contextRoom, objBack, objNewGuildMsg, objNewPrivateMsg, slideNotice, labelNewPrivateMsg,
        labelNewGuildMsg, labelChannel, labelWith, switcherHasNewPrivateMsg, switcherHasNewGuildMsg)
METHODS(UIChat, ChangeCategory, OnSelectPrivateRoom, ChangeStateToPrivateRoom, OnClickChannelNumber, OnEvent_BlacklistManageClick)
MEMBERS(UIChatPopup, chat)
MEMBERS(UIChannelChangePopup, input, labelCurrChannel, switcherHasNumber)
METHODS(UIChannelChangePopup, OnTyped)
MEMBERS(UIChatOpener, opensNote)
METHODS(UIChatOpener, OnClick)

using SDK::Chat;

UIChat* UIChat::Instance() {
    // A window that is about to go counts as none, so nobody opens a room in it.
    UIChat* open = _instance.Get();
    return open && !open->IsDying() ? open : nullptr;
}

void UIChat::ShowInPopup() {
    _instance = this;
    ChatUtil::TryConnect();
    if (UIChatMsgManager::HasInstance()) {
        UIChatMsgManager& store = UIChatMsgManager::Instance();
        // For joining and leaving alike. The room list is built anew, while the message view is
        // refreshed just when the room is of the type that it writes to.
        const auto refresh = [this](const Ptr<ChatRoom>& room) {
            const ByItself happens;
            if (source.mode == UIChatSource::Mode::RoomPrivate) ShowSource();
            else if (source.SendRoomType() == room->roomType) contextMsg->Refresh();  // what others said elsewhere is forgotten
            RefreshNotifiers();
        };
        store.JoinedToRoom.Add(this, refresh);
        store.LeaveRoom.Add(this, refresh);
        store.GameNotices.Add(this, [this](const auto&) { RefreshNotice(); });
        store.MsgAdded.Add(this, [this](const Ptr<ChatMessage>& msg) {
            // For the house only the count is renewed here. Private messages go on below, since
            // they can also change the room list and the name on top.
            if (msg->room->roomType == ChatRoomType::Guild) RefreshNotifiers();
            if (msg->room->roomType != ChatRoomType::Private) return;
            const ByItself happens;
            if (source.mode == UIChatSource::Mode::RoomPrivate) ShowSource();
            if (msg->room->roomId == _currPrivateRoomId) ShowOther(*msg->room);  // he may have a new name
            RefreshNotifiers();
        });
        store.BackKey.Add(this, [](UIChatMsgManager::BackKeyEventArgs& key) {
            // Consumed even when no popup is open. Otherwise the last one closes, so one that lies
            // over the chat goes before the chat does.
            key.Consumed = true;
            if (UIPopupBase* popup = UIPopupBase::GetLastPopup()) popup->Close();
        });
    }
    const TeamSaveData* save = Session::Instance().TeamSaveData();
    // Begins with the tab used last; without saved data the name is empty and OfTab decides.
    source = UIChatSource::OfTab(save ? save->ChatRecentRoomType().View() : std::string_view());
    const bool isInRoom = Chat::GetFirstJoinedRoom(ChatRoomType::Custom) != nullptr;  // with whomever he is, with them he talks
    const UIRoomInput* here = GetWorld().Find<UIRoomInput>();
    // The place overrides the remembered tab: first the house's room, then a room that the player
    // has joined. If neither is there, a remembered Custom tab falls back to the default source,
    // because it would have no room.
    if (here && here->IsOfHouse()) source.mode = UIChatSource::Mode::ChatGuild;
    else if (isInRoom) source.mode = UIChatSource::Mode::ChatCustom;
    else if (source.mode == UIChatSource::Mode::ChatCustom) source = {};
    // Needs the final source, since it opens the matching tab.
    PrepareTabs();
    ShowSource();
    RefreshNotice();
    RefreshNotifiers();
}

/// The room has a tab as long as the player is in one, and the counts hang on the corners of theirs, however wide the words are.
void UIChat::PrepareTabs() {
    if (!tabCategory) return;
    const auto tabOf = [this](ChatRoomType type) {
        const auto* tab = tabCategory->GetTabConfigBySource(UIChatSource::TabOf(type));
        return tab ? tab->gameObject.Get() : nullptr;
    };
    if (GameObject* here = tabOf(ChatRoomType::Custom)) here->SetActive(Chat::GetFirstJoinedRoom(ChatRoomType::Custom) != nullptr);
    for (const auto& [type, count] : {std::pair{ChatRoomType::Guild, objNewGuildMsg}, std::pair{ChatRoomType::Private, objNewPrivateMsg}}) {
        GameObject* tab = tabOf(type);
        if (!tab || !count) continue;
        // Measured before the count becomes a child of the tab, so that the count can't add to the
        // size it is placed by.
        const UIBounds bounds = BoundsOf(*tab);
        count->SetParent(tab);
        // Set after the parent, as the position is relative to it. If the bounds reach to x 60 and
        // y 20, the count sits at (60, 20).
        count->SetLocalPosition({bounds.max.x, bounds.max.y, 0});
    }
    tabCategory->Init(UIChatSource::TabOf(source.RecvRoomType()));
}

void UIChat::OnDestroy() {
    // A newer window may have taken the place already and must keep it.
    if (_instance == this) _instance = nullptr;
}

void UIChat::ShowSource() {
    const bool isRooms = source.mode == UIChatSource::Mode::RoomPrivate;
    Show(objBack, source.mode == UIChatSource::Mode::ChatPrivate);
    // Only when the list comes up from being hidden. ShowSource also runs for new messages, and
    // the state of an open list must survive that. So this has to be asked before SetActive below.
    if (isRooms && !contextRoom->Object().IsActive()) contextRoom->ChangeStateToManageRoom();
    contextMsg->Object().SetActive(!isRooms);
    contextRoom->Object().SetActive(isRooms);
    if (isRooms) contextRoom->Refresh();
    else contextMsg->Open(source, _currPrivateRoomId);
}

void UIChat::ChangeCategory(const String& val) {
    const UIChatSource chosen = UIChatSource::OfTab(val.View());
    // The tab that is open already changes nothing but the counts, so a private conversation isn't
    // closed by it.
    if (chosen.RecvRoomType() == source.RecvRoomType()) return RefreshNotifiers();
    // The room belongs to the private tab; left in place, it would go along into the view of the
    // next one.
    _currPrivateRoomId = Empty;
    source = chosen;
    // Custom is not remembered, since its tab is there only as long as the player is in such a
    // room.
    if (TeamSaveData* save = Session::Instance().TeamSaveData(); save && source.mode != UIChatSource::Mode::ChatCustom)
        save->SetChatRecentRoomType(val);
    ShowSource();
    RefreshNotifiers();
}

void UIChat::OnSelectPrivateRoom(UIChatRoomListElem& elem) {
    if (elem.Source()) OpenPrivateRoom(elem.Source()->roomId);
}
void UIChat::OpenPrivateRoom(const String& roomId) {
    // A copy, because the caller's string may belong to a row or a room that changes during the
    // calls below.
    const String id = roomId;
    // Before source and the room id are set: ChangeCategory clears the id, so a change of tab must
    // not come after them.
    if (tabCategory) tabCategory->SetSourceOnly(UIChatSource::TabOf(ChatRoomType::Private), nullptr);
    // Opening counts as reading. It comes before RefreshNotifiers, which adds up what is left.
    if (TeamSaveData* save = Session::Instance().TeamSaveData()) save->SetNewChatMessage(id, 0);
    _currPrivateRoomId = id;
    source = {UIChatSource::Mode::ChatPrivate};
    for (const Ptr<ChatRoom>& room : Chat::GetJoinedRooms(ChatRoomType::Private))
        if (room->roomId == id) ShowOther(*room);
    ShowSource();
    RefreshNotifiers();
}
void UIChat::WriteTo(const String& roomId) {
    OpenPrivateRoom(roomId);
    contextMsg->WriteAtOnce();
}
// Names are chosen by players, so their markup is escaped and shows as plain characters.
void UIChat::ShowOther(const ChatRoom& room) { Write(labelWith, EscapeMarkup(UIChatRoomListElem::NameOf(room).View())); }
void UIChat::ChangeStateToPrivateRoom() {
    _currPrivateRoomId = Empty;
    source = {UIChatSource::Mode::RoomPrivate};
    ShowSource();
}

// Works out both counts from the saved data. While the house's tab is open its messages count as
// read and are set to zero first. Private rooms are added up, so 2 and 3 unread show as 5;
// RoomsOfNotes leaves out blocked companies.
void UIChat::RefreshNotifiers() {
    TeamSaveData* save = Session::Instance().TeamSaveData();
    if (!save) return;
    const String& guild = Team().guildId;
    if (source.mode == UIChatSource::Mode::ChatGuild && save->GetNewGuildChatMessage(guild) > 0) {
        save->SetNewGuildChatMessage(guild, 0);
    }
    const int32_t house = guild.empty() ? 0 : save->GetNewGuildChatMessage(guild);
    int32_t notes = 0;
    for (const Ptr<ChatRoom>& room : ChatUtil::RoomsOfNotes()) notes += save->GetNewChatMessage(room->roomId);
    Switch(switcherHasNewGuildMsg, house > 0);
    Switch(switcherHasNewPrivateMsg, notes > 0);
    // Written only above zero, as the switches are off otherwise.
    if (house > 0) Write(labelNewGuildMsg, Format("{0}", house));
    if (notes > 0) Write(labelNewPrivateMsg, Format("{0}", notes));
}

void UIChat::RefreshNotice() {
    // Stays if no panel notice is active and unexpired. Otherwise the first such notice is played.
    String words = Localizer::LT("code.uichat.11");
    for (const Ptr<SDK::GameNotice>& notice : Chat::GetGameNotices())
        if (notice->type == SDK::GameNotice::Panel && notice->active && !notice->IsExpired()) {
            words = notice->GetMsg(GameNoticeUtil::LanguageCode());
            break;
        }
    if (slideNotice) slideNotice->Play(words);
}

// ---- channels ----

void UIChat::OnUpdate() { RefreshChannel(); }

void UIChat::RefreshChannel() {
    const Ptr<ChatRoom> room = Chat::GetFirstOnlineRoom(ChatRoomType::Channel);
    const int32_t number = room ? room->roomNo : 0;
    // Without an online channel the number is 0 and the request stays open. Once there is one,
    // exchange clears the request, so the alert comes a single time. Whoever asked for 7 and is in
    // 7 gets the first text; in 12 he gets the other one, which also names 7.
    if (number > 0 && _requestChannelNumber > 0) {
        const int32_t asked = std::exchange(_requestChannelNumber, 0);
        UIAlert::Show(Localizer::LTFormat(number == asked ? "code.uichat.5" : "code.uichat.10", asked), number != asked);
    }
    // This runs on each update, so the label is written only when the number has changed.
    if (number == shownChannel) return;
    shownChannel = number;
    Write(labelChannel, number > 0 ? Localizer::LTFormat("code.uichat.6", number) : Localizer::LT("code.uichatcontextmsg.5"));
}

void UIChat::OnClickChannelNumber() {
    constexpr int64_t Cooldown = 3000;
    const int64_t passed = TimeUtil::GetCurrentClientTick() - _requestChannelTick;
    if (_requestChannelNumber > 0) return UIAlert::Refuse("code.uichat.12");
    // After 2999 ticks it is refused, after 3000 it goes through. A negative span, when the clock
    // was set back, doesn't block, or the wait could last as long as the clock is behind.
    if (passed >= 0 && passed < Cooldown) return UIAlert::Refuse("code.uichat.13");
    const Ptr<ChatRoom> room = Chat::GetFirstOnlineRoom(ChatRoomType::Channel);
    if (!room) return UIAlert::Refuse("code.uichatcontextmsg.2");
    // The callback needs the popup, which is known only when Show returns. So both share a holder
    // that is filled afterwards.
    const auto asked = std::make_shared<Ref<UIChannelChangePopup>>();
    *asked = UIChannelChangePopup::Show(room->roomNo, [self = Ref<UIChat>(this), asked](UIPopupResult result) {
        // Window and popup may each be gone when the answer comes, so both are checked before the
        // number is read.
        if (result != UIPopupResult::Yes || !self || !*asked) return;
        const int32_t number = (*asked)->Number();
        self->_requestChannelNumber = number;
        self->_requestChannelTick = TimeUtil::GetCurrentClientTick();
        Chat::ChangeChannel(number);
    });
}

void UIChat::OnEvent_BlacklistManageClick() {
    UIChatBlacklistManagePopup::Show([self = Ref<UIChat>(this)](UIPopupResult) {
        if (self) self->LookAgain();
    });
}
void UIChat::LookAgain() {
    // The blacklist decides which messages are shown and which rooms count, so both are built
    // anew.
    ShowSource();
    RefreshNotifiers();
}

// ---- popups ----

UIChatPopup* UIChatPopup::Show() {
    auto* popup = UIPopupBase::Show<UIChatPopup>("Ui/Popup/ChatPopup");
    if (popup) popup->chat->ShowInPopup();
    return popup;
}

void UIChatPopup::ShowPrivate(const String& teamId) {
    UIChatCreateRoomPopup::CreateOrJoin1On1RoomByTeamId(teamId, [](bool isThere) {
        // The chat opens only once the room is there; if that fails, nothing opens from here.
        if (isThere) Show();
    });
}

void UIChatOpener::OnClick() {
    const UIChatPopup* popup = UIChatPopup::Show();
    const TeamSaveData* save = Session::Instance().TeamSaveData();
    UIChat* chat = popup ? UIChat::Instance() : nullptr;
    // The popup is open by now in any case. Without opensNote it stays on the tab that ShowInPopup
    // chose, otherwise the first private room with unread messages opens.
    if (!opensNote || !chat || !save) return;
    for (const Ptr<ChatRoom>& room : ChatUtil::RoomsOfNotes())
        if (save->GetNewChatMessage(room->roomId) > 0) return chat->OpenPrivateRoom(room->roomId);
}

UIChannelChangePopup* UIChannelChangePopup::Show(int32_t currChannel, UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UIChannelChangePopup>("Ui/Popup/ChannelChangePopup", std::move(callback));
    if (!popup) return nullptr;
    Write(popup->labelCurrChannel, Localizer::LTFormat("code.uichannelchangepopup.1", currChannel));
    popup->input->wholeNumbers = true;
    // Called once by hand, so that the switch fits the text the popup starts with.
    popup->OnTyped();
    return popup;
}

int32_t UIChannelChangePopup::Number() const {
    const String typed = StringUtil::Trimmed(input->Text());
    const char *begin = typed.View().data(), *end = begin + typed.View().size();
    int32_t number = 0;
    const auto read = std::from_chars(begin, end, number);
    // The whole text must be a number from 1 to 999: " 42 " gives 42, while "12a", "1000" and an
    // empty field give 0. from_chars reports a number too large for int32_t as an error, which
    // ends in 0, too. So 0 can stand for "none".
    return read.ec == std::errc() && read.ptr == end && number >= 1 && number <= 999 ? number : 0;
}
void UIChannelChangePopup::OnTyped() { Switch(switcherHasNumber, Number() > 0); }
void UIChannelChangePopup::CheckWhenClose(UIPopupResult result, Func<void(bool)> answer) {
    const bool isNone = result == UIPopupResult::Yes && !Number();
    if (isNone) UIAlert::Refuse("code.uichat.14");
    // Yes without a valid number is answered with false, after the alert. Any other result is let
    // through, so cancelling needs no number.
    answer(!isNone);
}

}  // namespace game
