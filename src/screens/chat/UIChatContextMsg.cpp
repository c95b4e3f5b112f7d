/*
 * Shows the lines of the chosen chat source and sends what the player writes there: text, a piece
 * of equipment or a shout. `Open` sets the source, and `Refresh` then fills the rows and the texts
 * about the connection. From then on `OnUpdate` polls connection, shout pause and typing in each
 * frame, while new messages arrive through the manager's `MsgAdded`. Sending passes the same
 * checks that light the buttons, then asks whether the player is barred from chatting, and looks
 * up the room only after that answer. Half-written lines and the time of the last shout are kept
 * per world, outside the component, so they outlive it.
 */
#include "screens/chat/UIChatContextMsg.h"

#include "account/social/ShownItem.h"
#include "account/team/Session.h"
#include "arena/chat/Chat.h"
#include "arena/chat/ChatProtocol.h"
#include "core/TimeUtil.h"
#include "data/AchievementRecords.h"
#include "data/BalanceManager.h"
#include "data/ChatRecords.h"
#include "data/TeamRecords.h"
#include "engine/input/DoubleClick.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UIInput.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIScrollView.h"
#include "screens/chat/ChatUtil.h"
#include "screens/chat/PaidShoutSequence.h"
#include "screens/chat/UIChatEquipSelectPopup.h"
#include "screens/chat/UIChatMsgManager.h"
#include "screens/parts/menu/Ways.h"
#include "text/Localizer.h"
#include "text/TextValidator.h"
#include "text/TimeFormatter.h"
#include "ui/OptionalParts.h"
#include "ui/ProgressBlock.h"
#include "ui/UIAlert.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(UIChatContextMsg, listMsg, inputMsg, labelSend, labelNotConnected, labelShouts, objNotOnline, objNobody, switcherCanSend,
        switcherCanShowThing)
METHODS(UIChatContextMsg, SendMsg, StatusButtonClick, SelectAndSendEquip)

using SDK::Chat;
using SDK::ConnStatus;

namespace {

constexpr int64_t Minute = 60'000;
PerWorld<int64_t> lastShout;  // by the device's clock

/// Whoever leaves a line finds it where he began it, and nowhere else: what is meant for a friend isn't for the whole road.
PerWorld<Dict<String, String>> halfWritten;

// Milliseconds until the next shout is allowed. With a cooldown of 30000, a shout 12000 ago leaves
// 18000 and one 40000 ago leaves 0. A negative `passed` gives 0 too, else the wait would grow by
// as much as the clock was set back.
int64_t ShoutCooldown() {
    const int64_t passed = TimeUtil::GetCurrentClientTick() - *lastShout;
    const int64_t left = BalanceManager::Get<ChatBalanceData>()->shoutCooldown - passed;
    return passed < 0 ? 0 : std::max<int64_t>(left, 0);  // somebody has set his clock back
}

/// A house's room needs a house.
bool LacksHouse(ChatRoomType room) { return room == ChatRoomType::Guild && (Team().guildId.empty() || Team().guildId == NilId); }
// Null means that the way to the guild page is open, not that the player has a house.
String WhyNoHouse() { return Ways::WhyClosed(Ways::guild.IsOpen(), UnlockId::Guild); }
void FindHouse() {
    const String whyNot = WhyNoHouse();
    whyNot.IsNull() ? Ways::guild() : UIAlert::Show(whyNot);
}

}  // namespace

// Static, since the time is shared: a shout from elsewhere makes this component wait as well.
void UIChatContextMsg::MarkShout() { *lastShout = TimeUtil::GetCurrentClientTick(); }

// ---- the source ----

ChatRoomType UIChatSource::RecvRoomType() const {
    // Indexed by the number of the mode, so the order must follow the enum, and a new mode needs
    // its entry here. Private stands twice because two modes read from it.
    constexpr ChatRoomType types[] = {ChatRoomType::Channel, ChatRoomType::Guild, ChatRoomType::Private, ChatRoomType::Custom,
                                      ChatRoomType::Private, ChatRoomType::All,   ChatRoomType::Shout};
    return types[size_t(mode)];
}
ChatRoomType UIChatSource::SendRoomType() const {
    const ChatRoomType type = RecvRoomType();
    // All and Shout are collections to read from, not rooms to write into. What is typed under All
    // goes to the channel, and for shouts the channel's connection decides whether the player is
    // online.
    return type == ChatRoomType::All || type == ChatRoomType::Shout ? ChatRoomType::Channel : type;
}
const char* UIChatSource::TabOf(ChatRoomType category) {
    return category == ChatRoomType::Guild     ? "Guild"
           : category == ChatRoomType::Private ? "Private"
           : category == ChatRoomType::Custom  ? "Custom"
           : category == ChatRoomType::All     ? "All"
           : category == ChatRoomType::Shout   ? "Shout"
                                               : "Channel";
}
UIChatSource UIChatSource::OfTab(std::string_view name) {
    // Goes back from name to mode by way of `TabOf`, so the names stand in one place. A name that
    // matches none of these, "Channel" among them, gets the default source.
    for (const Mode mode : {Mode::ChatGuild, Mode::RoomPrivate, Mode::ChatCustom, Mode::ChatAll, Mode::ChatShout})
        if (name == TabOf(UIChatSource{mode}.RecvRoomType())) return {mode};
    return {};
}

// ---- what is read ----

void UIChatContextMsg::OnCreate() {
    if (UIChatMsgManager::HasInstance())
        UIChatMsgManager::Instance().MsgAdded.Add(this, [this](const Ptr<ChatMessage>& msg) { OnMsgAdded(*msg); });
    if (inputMsg) inputMsg->OnSubmit.Add(this, [this] { SendMsg(); });
}

void UIChatContextMsg::OnDisable() {
    UpdateTypingStatus(false);  // whoever leaves over a half-written line has stopped typing
    // Must come before `isOpen` is cleared, as it keeps nothing once that is false.
    KeepHalfWritten();
    isOpen = false;
}

String UIChatContextMsg::ForWhom() const {
    // Shouts get a key of their own here, because `SendRoomType` would give them the channel's.
    // All and Channel do share one, since both write to the same room.
    const ChatRoomType type = source.mode == UIChatSource::Mode::ChatShout ? ChatRoomType::Shout : source.SendRoomType();
    // A custom room isn't named by `roomId`, so the joined one supplies its id.
    const Ptr<ChatRoom> room = type == ChatRoomType::Custom ? Chat::GetFirstJoinedRoom(type) : nullptr;
    return Format("{0} {1} {2}", Team()._id, int32_t(type), room ? room->roomId : roomId);
}
void UIChatContextMsg::KeepHalfWritten() const {
    // Before the first `Open` there is no source the text could belong to, and without save data
    // there is no team to keep it for.
    if (isOpen && inputMsg && Session::Instance().TeamSaveData()) (*halfWritten)[ForWhom()] = inputMsg->Text();
}

void UIChatContextMsg::Open(UIChatSource what, const String& privateRoomId) {
    // These two still speak of the old source and room. After the assignments below, the old text
    // would be kept under the new key.
    UpdateTypingStatus(false);
    KeepHalfWritten();
    source = what;
    roomId = privateRoomId;
    isOpen = true;
    // A wish to write belongs to one opening; `WriteAtOnce` therefore has to be called after
    // `Open`.
    isToWrite = false;
    if (inputMsg) inputMsg->SetText(halfWritten->ValueOf(ForWhom(), Empty));
    Refresh();
}

void UIChatContextMsg::Refresh() {
    // Differs from the last written status, so that `UpdateConnectionStatus` doesn't return early
    // but writes the texts again. Until then `ShowWhetherNobodySpoke` takes it for not online and
    // hides its object.
    shownStatus = -2;
    if (inputMsg) inputMsg->limit = Chat::GetCharacterLimit();
    ShowRows(true);
    UpdateConnectionStatus();
    LightSend();
}

void UIChatContextMsg::ShowRows(bool toNewest) {
    List<Ptr<ChatMessage>> messages = Empty;
    engine::UIScrollView* view = listMsg->ScrollView();
    // Near the end counts as the end, so a new line is followed even if the view stands slightly
    // above it. A list that fits its view can't be scrolled away from the end.
    const bool wasAtEnd = toNewest || !view || view->Fits() || view->DragAmount().y > 0.97f;
    if (UIChatMsgManager::HasInstance()) {
        const auto& all = UIChatMsgManager::Instance().GetMsgList(source.RecvRoomType());
        // For whoever reads further up nothing goes: all the rest would move.
        const Ptr<ChatMessage> first = wasAtEnd ? nullptr : listMsg->Sources().ValueAt(0);
        const bool isThere = first && all.Contains(first);
        // Walks from the newest line backwards. At the end of the list it stops at 50 lines; for
        // somebody reading further up it goes on until it reaches the line that was first. With 50
        // shown and 3 new, it gathers 53 and the old first line stays first. `back()` is reached
        // only once the list holds 50, so it isn't called on an empty one.
        for (size_t i = all.size(); i-- > 0 && (messages.size() < MaxMsgCnt || (isThere && messages.back() != first));)
            if ((source.mode != UIChatSource::Mode::ChatPrivate || ChatUtil::IsPrivateMsg(*all[i], roomId, true)) &&
                !ChatUtil::IsChatBlacklistTeam(all[i]->userId))  // also what they said before they were blocked
                messages.push_back(all[i]);
        // Gathered newest first, shown oldest first.
        std::reverse(messages.begin(), messages.end());
    }
    listMsg->SetSourceList(messages).Renew();
    view = listMsg->ScrollView();
    if (wasAtEnd && view) {
        // The rows have just changed; the end has to be measured anew before the view is dragged
        // there.
        view->InvalidateBounds();
        view->SetDragAmount(0, 1);
    }
    ShowWhetherNobodySpoke();
}

/// Without a line nobody knows what is said there.
void UIChatContextMsg::ShowWhetherNobodySpoke() {
    Show(objNobody, shownStatus == int32_t(ConnStatus::Online) && listMsg->Sources().empty());
}

void UIChatContextMsg::OnMsgAdded(const ChatMessage& msg) {
    // An inactive component skips the work, as `Open` and `Refresh` build the whole list from the
    // manager.
    if (Object().IsActive() && ChatUtil::CanAddMsg(source.RecvRoomType(), roomId, msg)) ShowRows(false);
}

// ---- each frame ----

void UIChatContextMsg::OnUpdate() {
    UpdateConnectionStatus();
    LightSend();
    // The field is inactive while there is no connection or a shout has to wait, so the wish is
    // kept until the field can take the focus.
    if (isToWrite && inputMsg && inputMsg->IsActive()) {
        isToWrite = false;
        inputMsg->Focus();
    }
    const bool types = inputMsg && inputMsg->HasFocus() && !inputMsg->Text().empty();
    // A change has to last a quarter of a second before it is reported. A field emptied for 0.1
    // seconds and filled again sets the count back to 0 and sends nothing.
    typingFor = types == isTyping ? 0 : typingFor + GetWorld().Clock().unscaledDelta;
    if (typingFor >= 0.25f) UpdateTypingStatus(types);
}

void UIChatContextMsg::UpdateTypingStatus(bool types) {
    typingFor = 0;
    if (types == isTyping) return;
    isTyping = types;
    // The room is remembered from the start of typing, so that the end is reported to the same
    // room even if another source is open by then. Channels aren't told.
    if (types) typedIn = ChatUtil::FindCurrOnlineRoom(source.SendRoomType(), roomId);
    if (typedIn && typedIn->roomType != ChatRoomType::Channel)
        Chat::SendTypingStatusToRoom(typedIn->roomType, typedIn->roomId, types ? TypingStatus::Typing : TypingStatus::None);
    if (!types) typedIn = nullptr;
}

void UIChatContextMsg::UpdateConnectionStatus() {
    const ChatRoomType type = source.SendRoomType();
    const Ptr<ChatRoom> room = type == ChatRoomType::Channel ? Chat::GetFirstJoinedRoom(type) : ChatUtil::FindCurrJoinedRoom(type, roomId);
    // A channel not yet joined can still be on its way, so its status is asked for without a room.
    // Other types without a room count as offline.
    const ConnStatus status = room                            ? Chat::GetRoomConnStatus(room->roomType, room->roomId)
                              : type == ChatRoomType::Channel ? Chat::GetRoomConnStatus(type, nullptr)
                                                              : ConnStatus::Offline;
    const bool isShout = source.mode == UIChatSource::Mode::ChatShout;
    const int32_t channel = room ? room->roomNo : 0;
    // Rounded up to whole seconds: 1500 ms left shows 2, and 1 ms still shows 1, so 0 means that
    // the pause is really over.
    const int64_t now = Now(), pause = isShout ? (ShoutCooldown() + 999) / 1000 : 0;
    const int32_t free = isShout && Team().chat ? Team().chat->GetFreeShoutTicket(now) : 0;
    const ChatBalanceData& rules = *BalanceManager::Get<ChatBalanceData>();
    // Minutes until the next free ticket, rounded up. With an interval of 3600000 and 3500000
    // elapsed, 100000 ms are left, which gives 2. It stays 0 while the tickets are full.
    const int64_t untilNext =
        isShout && free < rules.maxFreeShoutTicket && Team().chat
            ? (rules.freeShoutTicketChargeInterval - Team().chat->GetFreeShoutTicketChargeElapsed(now) + Minute - 1) / Minute
            : 0;
    // Three values in one number to compare: a pause of 12, 5 minutes and 3 tickets give 12000503.
    // They stay apart as long as there are fewer than 100 tickets and 10000 minutes.
    const int64_t shouts = (pause * 10000 + untilNext) * 100 + free;
    // Runs in each frame, so the texts are written only when one of these has changed. Anything
    // else they depend on, such as the character limit, needs a `Refresh` to show at once.
    if (int32_t(status) == shownStatus && channel == shownChannel && shouts == shownShouts) return;
    shownStatus = int32_t(status);
    shownChannel = channel;
    shownShouts = shouts;

    const bool isOnline = status == ConnStatus::Online, hasNoHouse = LacksHouse(type);
    const int32_t limit = Chat::GetCharacterLimit();
    // The first case that holds wins. The missing house comes before the connection because it is
    // what the player can do something about.
    const String says = hasNoHouse                           ? Localizer::LT("code.uichatcontextmsg.9")
                        : status == ConnStatus::LobbyRequest ? Localizer::LT("code.uichatcontextmsg.13")
                        : status == ConnStatus::EnterRequest ? Localizer::LT("code.uichatcontextmsg.14")
                        : !isOnline                          ? Localizer::LT("code.uichatcontextmsg.4")
                        : pause > 0                          ? Localizer::LTFormat("code.uichatcontextmsg.15", pause)
                        : isShout                            ? Localizer::LTFormat("code.uichatcontextmsg.16", limit)
                                                             : Localizer::LTFormat("code.uichatcontextmsg.3", limit);
    Write(labelNotConnected, says);
    if (inputMsg) {
        inputMsg->SetPlaceholder(says);
        inputMsg->Object().SetActive(isOnline && pause == 0);
    }
    Show(objNotOnline, !isOnline || pause > 0);
    ShowWhetherNobodySpoke();
    const String sends = hasNoHouse                                  ? Localizer::LT("code.uichatcontextmsg.10")
                         : !isOnline                                 ? Localizer::LT("code.uichatcontextmsg.5")
                         : type == ChatRoomType::Channel && !isShout ? Localizer::LTFormat("code.uichatcontextmsg.7", channel)
                                                                     : Localizer::LT("code.uichatcontextmsg.6");
    for (const Ref<UILabel>& label : labelSend) Write(label, sends);
    String tickets = isShout ? Localizer::LTFormat("code.uichatcontextmsg.11", free, rules.maxFreeShoutTicket) : String(Empty);
    if (untilNext > 0)
        tickets = Format("{0} · {1}", tickets,
                         Localizer::LTFormat("code.uichatcontextmsg.12", TimeFormatter::GetSpecifiedTimeString(untilNext * Minute, -1)));
    Write(labelShouts, tickets);
}

// ---- what is written ----

void UIChatContextMsg::StatusButtonClick() {
    const char* whyNot = WhyNobodyHears();
    UIAlert::Show(Localizer::LT(whyNot ? whyNot : "code.uichatcontextmsg.22"), whyNot != nullptr);
}

const char* UIChatContextMsg::WhyNobodyHears() const {
    // The order decides which reason is told. The status is the one last shown, so it is as fresh
    // as the last `UpdateConnectionStatus`.
    if (LacksHouse(source.SendRoomType())) return "code.guildrequestutil.1";
    if (shownStatus != int32_t(ConnStatus::Online)) return "code.uichatcontextmsg.2";
    return source.mode == UIChatSource::Mode::ChatShout && ShoutCooldown() > 0 ? "code.uichatcontextmsg.18" : nullptr;
}
const char* UIChatContextMsg::WhyCantSend() const {
    if (const char* whyNot = WhyNobodyHears()) return whyNot;
    return ChatUtil::FixChatInputText(inputMsg->Text()).empty() ? "code.uichatcontextmsg.17" : nullptr;
}

void UIChatContextMsg::LightSend() {
    // Without a house the button leads to the guild page instead of sending, so it is lit while
    // that way is open.
    Switch(switcherCanSend, LacksHouse(source.SendRoomType()) ? WhyNoHouse().IsNull() : !WhyCantSend());
    Switch(switcherCanShowThing, !WhyCantShowThing());
}

/// `rest` was written meanwhile.
void UIChatContextMsg::MarkSent(const String& rest) {
    inputMsg->SetText(rest);
    sentAt = GetWorld().Clock().unscaledTime;
}

void UIChatContextMsg::SendMsg() {
    // The second tap of a double tap finds the field already emptied by the first. It is ignored
    // instead of being refused for lack of words.
    if (inputMsg->Text().empty() && GetWorld().Clock().unscaledTime - sentAt < DoubleClick) return;
    if (LacksHouse(source.SendRoomType())) return FindHouse();
    const bool isShout = source.mode == UIChatSource::Mode::ChatShout;
    // Taken before the field is cleared. Text of which nothing remains after `FixChatInputText`
    // has its reason here, so the function returns below.
    const char* whyNot = WhyCantSend();
    const String text = ChatUtil::FixChatInputText(inputMsg->Text());
    if (text.empty()) inputMsg->SetText(Empty);
    if (whyNot) return UIAlert::Refuse(whyNot);
    if (!TextValidator::Instance().IsValidString(text)) return UIAlert::Refuse("code.uichatcontextmsg.19");
    ChatUtil::CheckChatBlockState([self = Ref<UIChatContextMsg>(this), text, isShout](bool isBlocked) {
        if (!self) return;
        if (isBlocked) {
            self->inputMsg->Unfocus();
            return ChatUtil::ShowChatBlockInfoPopup();
        }
        const String typed = ChatUtil::FixChatInputText(self->inputMsg->Text());
        // Compares with the field as it is now, since the answer may take a while. If "hello" was
        // sent and "hello there" stands there, "hello" goes out and " there" remains. If a first
        // answer has emptied the field, the second one stops here.
        if (!typed.starts_with(text.View())) return;  // sent again before the server had answered: it is out
        if (isShout)
            return self->Shout(text, Empty, true, [self](bool isOut) {
                if (isOut && self) self->MarkSent(Empty);
            });
        // Looked up after the answer, as the connection may have been lost in the meantime.
        const Ptr<ChatRoom> room = ChatUtil::FindCurrOnlineRoom(self->source.SendRoomType(), self->roomId);
        if (!room) return UIAlert::Refuse("code.uichatcontextmsg.1");  // the words stay
        if (!Chat::SendMessageToRoom(room->roomType, room->roomId, text)) return UIAlert::Refuse("code.uichatcontextmsg.24");
        self->MarkSent(typed.View().substr(text.size()));
        self->ShowRows(true);
        // The note has gone out by now; the player is told afterwards that its receiver is on his
        // own blacklist.
        const bool isNote = room->roomType == ChatRoomType::Private;
        if (isNote && ChatUtil::IsChatBlacklistTeam(Chat::GetPrivateRoomTargetTeamId(room->roomId, Team()._id)))
            UIAlert::Refuse("code.uichatcontextmsg.23");
    });
}

const char* UIChatContextMsg::WhyCantShowThing() const {
    if (ViewLoader::Instance().HasViewInStack(ViewType::BattleView)) return "code.uichatcontextmsg.20";
    return WhyNobodyHears();
}
void UIChatContextMsg::SelectAndSendEquip() {
    if (const char* why = WhyCantShowThing()) return UIAlert::Refuse(why);
    ChatUtil::CheckChatBlockState([self = Ref<UIChatContextMsg>(this)](bool isBlocked) {
        if (isBlocked) return ChatUtil::ShowChatBlockInfoPopup();
        UIChatEquipSelectPopup::Show([self](const Ptr<ItemSchema>& item) {
            if (self && item) self->SendEquip(*item);
        });
    });
}

void UIChatContextMsg::SendEquip(const ItemSchema& item) {
    constexpr const char *Kind = "exposeEquip", *NoWords = "()";  // each reader's client finds them
    List<String> extras = ShownItem::ExtrasOf(item);
    extras.push_back("user-style");
    if (source.mode == UIChatSource::Mode::ChatShout) {
        extras.push_back("notification");
        // A shout has no parameter for the kind, so it travels among the extras; a room message
        // passes it directly.
        extras.push_back(std::string("notificationType=") + Kind);
        return Shout(NoWords, ChatExtras::Join(extras), false, [](bool isOut) {
            if (isOut) UIAlert::Tell("code.uichatcontextmsg.21");
        });
    }
    const Ptr<ChatRoom> room = ChatUtil::FindCurrOnlineRoom(source.SendRoomType(), roomId);
    if (!room) return UIAlert::Refuse(Chat::GetFirstOnlineRoom(ChatRoomType::All) ? "code.uichatcontextmsg.1" : "code.uichatcontextmsg.2");
    if (!Chat::SendNotificationMessageToRoom(room->roomType, room->roomId, Kind, NoWords, nullptr, ChatExtras::Join(extras)))
        return UIAlert::Refuse("code.uichatcontextmsg.24");
    UIAlert::Tell("code.uichatcontextmsg.21");
}

void UIChatContextMsg::Shout(const String& msg, const String& extras, bool checkBannedWord, Func<void(bool)> callback) {
    // On the paths that end here the callback gets its answer, so a caller that waits for one
    // isn't left hanging.
    if (isShouting) return callback(false);  // one at a time: two taps are one shout
    if (checkBannedWord && Chat::IsBannedWord(msg)) {
        UIAlert::Refuse("code.chatimpl_pelworth.1");
        return callback(false);
    }
    // One moment for testing, sending and using up the ticket, so the count can't shift between
    // them while the server answers.
    const int64_t tick = Now();
    if (!Team().chat || Team().chat->GetFreeShoutTicket(tick) < 1) return PaidShoutSequence::Offer(msg, extras, callback);
    isShouting = true;
    // Held by the callback below, so the block lasts until that is let go.
    const auto waits = std::make_shared<ProgressBlock>(Empty);
    Chat::SendShoutMessage(msg, extras, tick, Empty, [self = Ref<UIChatContextMsg>(this), tick, callback, waits](bool isOut) {
        if (self) self->isShouting = false;
        if (isOut) {
            // Pause and ticket are charged only for a shout that got out. This happens even if the
            // component is gone by then.
            MarkShout();
            Team().chat->UseFreeShoutTicket(tick);
        } else {
            UIAlert::Refuse("code.uichatcontextmsg.1");
        }
        callback(isOut);
    });
}

}  // namespace game
