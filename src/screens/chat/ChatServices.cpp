/*
 * Ties the chat to login, account changes and the camp. At login one service sets up the
 * connection's address and another calls Listen, which creates the message store, subscribes to it
 * and connects. From then on each added message is counted as unread or not, passed to the
 * notification, and perhaps shown in the camp. Changes of the player's name or hero go out to his
 * friends. The login reset takes down the managers and the connection.
 */
#include <algorithm>

#include "account/economy/AccountChanges.h"
#include "account/economy/AccountEvents.h"
#include "account/hero/ActorDescTool.h"
#include "account/team/PerCompany.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "arena/chat/Chat.h"
#include "arena/chat/ChatImpl_Pelworth.h"
#include "battle/show/screen/SkillButtons.h"
#include "content/CdnConfig.h"
#include "content/CdnConfigManager.h"
#include "content/CdnSetting.h"
#include "data/TeamRecords.h"
#include "engine/base/Hook.h"
#include "engine/text/Format.h"
#include "engine/text/TextLayout.h"
#include "screens/chat/ChatDirectMessage.h"
#include "screens/chat/ChatNotifierItemOptain.h"
#include "screens/chat/ChatTypingManager.h"
#include "screens/chat/ChatUtil.h"
#include "screens/chat/UIChat.h"
#include "screens/chat/UIChatMsgManager.h"
#include "screens/chat/UIChatNotification.h"
#include "screens/menu/UINewsSlip.h"
#include "screens/parts/startup/LoginSteps.h"
#include "screens/social/BroadcastNotices.h"
#include "screens/social/UnreadChat.h"
#include "screens/team/ChangeTeamDescSequence.h"
#include "text/Localizer.h"
#include "ui/ViewRoot.h"

namespace game {
namespace {

using SDK::Chat;

/// The badges count what isn't being read.
bool CountUnread(const ChatMessage& msg) {
    const UIChat* open = UIChat::Instance();
    // A private note is read if its own room is open. Messages of other rooms count as read while
    // the chat is in guild mode.
    const bool isRead = open && (msg.room->roomType == ChatRoomType::Private ? open->CurrPrivateRoomId() == msg.room->roomId
                                                                             : open->Mode() == UIChatSource::Mode::ChatGuild);
    return UnreadChat::Count(int32_t(msg.room->roomType), msg.room->roomId, msg.userId, msg.timestamp, isRead);
}

/// Whoever is sent a note is called into its room by it, and finds it there among what was said before: it is news to him all the same.
ChatMessage AsSaidNow(ChatMessage msg) {
    // This erases the mark from a copy. The stored message keeps it, and Listen looks for it there
    // afterwards.
    if (msg.room->roomType == ChatRoomType::Private) std::erase(msg.extras, "history");
    return msg;
}

bool IsNoteUnread() {
    const TeamSaveData* seen = Session::Instance().TeamSaveData();
    const auto rooms = ChatUtil::RoomsOfNotes();
    return seen && std::ranges::any_of(rooms, [seen](const auto& room) { return seen->GetNewChatMessage(room->roomId) > 0; });
}

/// In the camp the last word of somebody else's stands over the way out. A note stays there until it has been read, and says whose it is.
/// There is little room: names go without their numbers.
void ShowInCamp(const ChatMessage& msg) {
    if (msg.userId == Team()._id || msg.type == ChatMessage::Type::System || ChatUtil::IsChatBlacklistTeam(msg.userId)) return;
    String words = msg.SupportBBCode() ? StripMarkup(msg.message.View()) : msg.message;
    // While a note is unread, other rooms can't take its place; another note can.
    if (msg.room->roomType != ChatRoomType::Private && IsNoteUnread()) return;
    // "Mira#1234" becomes "Mira". A name without '#' stays whole, as substr then runs to the end.
    const std::string_view name = msg.nickname.View().substr(0, msg.nickname.View().find('#'));
    // A notice has the sender's name in its sentence already, so the name is shortened where it
    // stands and not put in front a second time.
    if (msg.HasExtra("notification") && !msg.HasExtra("user-style")) {
        if (const size_t at = words.find(msg.nickname); at != words.npos) words.replace(at, msg.nickname.size(), name);
        return UIChatLine::Say(Empty, words);
    }
    UIChatLine::Say(msg.nickname, Format("{0}: {1}", name, words));
}

/// Their lists show a company by its name, and by its hero as he is dressed.
void TellFriendsOfChange() {
    static PerCompany<String> shown;
    const TeamSchema& team = Team();
    const Ptr<ActorSchema> hero = team.FindActor(team.repActorId);
    const String now = Format("{0} {1} {2}", team.name, team.repActorId, hero ? hero->costume : 0);
    // The new state is stored before the comparison, so a change is told once. The first call for
    // a company finds nothing stored and tells nobody; later a new name, another hero or another
    // costume is enough to differ. A hero that isn't found counts as costume 0.
    const String before = std::exchange(*shown, now);
    if (before.empty() || before == now) return;
    List<String> friends = Empty;
    for (const auto& own : team.friends)
        if (own) friends.push_back(own->id);
    ChatDirectMessage::Send(ChatDirectMessage::MessageType::FriendChanged, friends);
}

void Listen() {
    UIChatMsgManager::Create();
    UIChatMsgManager& store = UIChatMsgManager::Instance();
    store.MsgAdded.Add([](const Ptr<ChatMessage>& msg) {
        // System messages are sorted out before CountUnread and don't reach the badges. The
        // counting must come before ShowInCamp, which asks whether a note is unread and would
        // otherwise miss this one.
        const bool isNews = msg->type != ChatMessage::Type::System && CountUnread(*msg);
        UIChatNotification::Tell(isNews ? AsSaidNow(*msg) : *msg);
        const bool isOldNote = !isNews && msg->room->roomType == ChatRoomType::Private && msg->HasExtra("history");
        if (!isOldNote) ShowInCamp(*msg);  // else who signs in is told again what he has read
    });
    ChatTypingManager::Create();
    AccountChanges::Instance().Told.Add(&store, [](uint32_t parts) {
        if (parts & uint32_t(AccountPart::Records)) ChatUtil::TellOwnName();
        // Both parts matter: the name belongs to the company, the costume to the hero.
        // TellFriendsOfChange itself finds out whether anything that friends see is different.
        if (parts & (uint32_t(AccountPart::Records) | uint32_t(AccountPart::Heroes))) TellFriendsOfChange();
    });
    AccountEvents::ItemObtained.Add(&store, [](TeamSchema&, const Ptr<ItemSchema>& item) {
        ChatNotifierItemOptain::CheckAndNotify(*item, ChatNotifierItemOptain::ItemOptainType::Optain);
    });
    // Who aims must see where.
    constexpr float Faint = 0.3f;
    ControllerEventListener::SkillControllerPressEvent.Add(&store, [](Skill&) { UIChatNotification::SetAlpha(Faint); });
    ControllerEventListener::SkillControllerReleaseEvent.Add(&store, [](Skill&) { UIChatNotification::SetAlpha(1); });
    store.GameNotices.Add([](const List<Ptr<SDK::GameNotice>>& notices) { BroadcastNotices::Instance().Receive(notices); });
    ViewRoot::SetBackHandler(ViewRoot::BackOrder::Chat,
                             [] { return UIChatMsgManager::HasInstance() && UIChatMsgManager::Instance().OnBackKey(); });
    // Connecting comes last, so that the first messages already find their listeners.
    ChatUtil::TryConnect();
}

const PlayService service(PlayService::Chat, [](const Ptr<TeamSchema>&, const LoginContext&) {
    Chat::Init();
    // Without the CDN, or without a host in the region's settings, the address is left as Init has
    // set it up.
    const CdnRegionConfig* region = CdnSetting::UseCdn() ? CdnConfigManager::Instance().SelectedRegionConfig() : nullptr;
    if (region && !region->chat_server_host.empty()) Chat::SetHostAddress(region->chat_server_host, region->chat_server_port);
});
const PlayService messages(PlayService::ChatMessages, [](const Ptr<TeamSchema>&, const LoginContext&) { Listen(); });
const LoginReset reset(LoginReset::Chat, [] {
    UIChatMsgManager::DestroyManager();
    ChatTypingManager::DestroyManager();
    Chat::Disconnect();
    // Clears the line in the camp, or the last words would still stand there after the reset.
    UIChatLine::Say(Empty, Empty);
});
// A lost connection ends the chat's connection too, but the store and its subscriptions stay,
// unlike at a reset.
const ConnectionLost lost([] { Chat::Disconnect(); });

/// What has become of somebody's hero, in the words of whoever reads it.
String WordsOfHero(const char* key, const List<String>& extras, std::string_view number, const String& teamName) {
    // `number` is the key of the extra that holds what was reached. With raceType=3 and
    // actorGrade=5, the key "actorGrade" gives the name of hero 3 and the number 5. If either is
    // missing, or the hero has no name here, there are no words.
    const String race = ChatUtil::ValueInExtras(extras, "raceType"), reached = ChatUtil::ValueInExtras(extras, number);
    const String hero = race.empty() ? String(Empty) : ActorDescTool::GetActorName(std::atoi(race.c_str()));
    if (hero.empty() || reached.empty()) return nullptr;
    return Localizer::LTFormat(key, EscapeMarkup(teamName.View()), hero, std::atoi(reached.c_str()));
}
const ChatImpl_Pelworth::NoticeWords stars("onActorGrade", [](const List<String>& extras, const String& teamName) {
    return WordsOfHero("code.heroviewcontextevolution.1", extras, "actorGrade", teamName);
});
const ChatImpl_Pelworth::NoticeWords awakened("onActorAwakeningLevel", [](const List<String>& extras, const String& teamName) {
    return WordsOfHero("code.awakeningview.3", extras, "awkLevel", teamName);
});

const Fills hooks([] {
    // The list is built anew at each call, so rooms that were added since are in it.
    UnreadChat::privateRooms = [] {
        List<String> rooms = Empty;
        for (const Ptr<ChatRoom>& room : ChatUtil::RoomsOfNotes()) rooms.push_back(room->roomId);
        return rooms;
    };
    ChangeTeamDescSequence::isBannedWord = [](const String& text) { return Chat::IsBannedWord(text); };
});

}  // namespace
}  // namespace game
