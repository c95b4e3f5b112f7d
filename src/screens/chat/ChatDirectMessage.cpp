/*
 * Writes and reads the small JSON messages that clients exchange through the chat. One table,
 * indexed by MessageType, gives each kind its name on the wire, its words and its handler. Sending
 * goes through MakeJson, which takes the name from the table. On receipt the processor finds the
 * row again and passes a Told to its handler, which updates the friend lists, the times kept in
 * the save data, or whoever listens to the hooks and events. A blacklisted sender's words are held
 * back, but what his message changes is still recorded.
 */
#include "screens/chat/ChatDirectMessage.h"

#include <algorithm>

#include "account/economy/AccountChanges.h"
#include "account/social/FriendDeals.h"
#include "account/social/IChatNotificationAcceptable.h"
#include "account/team/Session.h"
#include "account/team/TeamCache.h"
#include "account/team/TeamSaveData.h"
#include "arena/chat/Chat.h"
#include "battle/show/speech/CutsceneEventManager.h"
#include "core/TimeUtil.h"
#include "data/GuildRecords.h"
#include "data/TeamRecords.h"
#include "engine/json/Json.h"
#include "engine/text/TextLayout.h"
#include "screens/chat/ChatUtil.h"
#include "text/Localizer.h"
#include "ui/UIAlert.h"
#include "ui/UIPopupBase.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

using SDK::Chat;

/// What lies over a page hides its signs, and what is said there.
bool IsPageSeen() { return UIPopupBase::Popups().empty(); }

/// What another client has told.
struct Told {
    ChatDirectMessage::MessageType type;
    const char* words;
    // Both references point into what OnChatMessage holds, so a Told is good for the length of the
    // handler's call and must not be kept.
    const ChatMessage& message;
    const Json& json;
    const String sender = EscapeMarkup(message.nickname.View());
    const bool isHeard = !ChatUtil::IsChatBlacklistTeam(message.userId);  // what it has done is true all the same

    // Nothing but a boolean false is a refusal; a result of another kind counts as a yes.
    bool IsRefusal() const { return json["result"].GetKind() == Json::Kind::Bool && !json["result"].Bool(); }
    void Say(const char* text) const {
        if (!isHeard) return;
        Chat::SendSelfSystemMessage(Localizer::LTFormat(text, "00FFFF", sender), {ChatRoomType::Channel});
        // Most pages show nothing of what is said, and somebody waits for the player.
        const bool isShown = IsPageSeen() && dynamic_cast<const IChatNotificationAcceptable*>(ViewLoader::Instance().CurrentView());
        // The alert is the second way to reach the player, for pages that don't show the system
        // message sent above. During a cutscene it is held back, and the system message alone
        // remains.
        if (!isShown && !CutsceneEventManager::IsPlaying()) UIAlert::Tell(text, "00FFFF", sender);
    }
};

// ---- games ----

void BeInvited(const Told& told, bool isSaidEverywhere) {
    const Ptr<ChatRoom> house = Chat::GetFirstOnlineRoom(ChatRoomType::Guild);
    // Whoever may not invite is dropped before anything else happens, so the hook below doesn't
    // hear of his game either.
    if (!ChatUtil::MayInvite(told.message.userId, house && house->GetMemberByTeamId(told.message.userId.View()))) return;
    const ViewType view = ViewLoader::Instance().CurrentViewType();
    // A raid is not put into words while one of these three views lies open with no popup over it;
    // a duel is announced on any page. The hook is told in both cases.
    const bool isSeenAnyway =
        IsPageSeen() && (view == ViewType::CampView || view == ViewType::AdventureView || view == ViewType::PlazaView);
    if (isSaidEverywhere || !isSeenAnyway) told.Say(told.words);
    if (ChatDirectMessage::invited) ChatDirectMessage::invited(told.message.userId);
}
void BeInvitedToRaid(const Told& told) { BeInvited(told, false); }
void BeInvitedToDuel(const Told& told) { BeInvited(told, true); }
void BeAnswered(const Told& told) {
    // A yes passes without words here; the alert is for a refusal.
    if (told.IsRefusal() && told.isHeard) UIAlert::Refuse(told.words, told.sender);
}
void BeCalledOff(const Told& told) {
    const auto& calledOff = ChatDirectMessage::calledOff;
    const String challenger = calledOff ? calledOff(told.json["gameId"].Text()) : String(Empty);
    if (!challenger.empty()) UIAlert::Refuse(told.words, EscapeMarkup(challenger.View()));
}

// ---- friends ----

/// Whoever opens the page finds another number at the servers than he knows of, and asks for them.
void Count(TeamCache::TeamSchemaCache& known, int32_t more) { known.SetDataNumInServer(known.GetDataNumInServer() + more); }

void LoseFriend(const Told& told) {
    TeamSchema& team = Team();
    // The count goes down only if the sender is still found among the friends, so a message about
    // somebody who isn't in the list can't lower it. The change is noted either way, so that
    // listeners look again.
    if (team.FindFriend(told.message.userId.View())) {
        FriendDeals::Remove(team, told.message.userId);
        Count(Session::Instance().TeamCache()->FriendTeamsCache, -1);
    }
    AccountChanges::Note(team, AccountPart::Records);
}
void BeAskedByFriend(const Told& told) {
    LoseFriend(told);  // nobody asks his friends
    Count(Session::Instance().TeamCache()->InviterTeamsCache, 1);
    FriendDeals::BeInvited(Team(), told.message.userId, Now());
    told.Say(told.words);
}
void GainFriend(const Told& told) {
    Count(Session::Instance().TeamCache()->FriendTeamsCache, 1);
    AccountChanges::Note(Team(), AccountPart::Records);
    told.Say(told.words);
}

void SeeFriendChanged(const Told&) {
    TeamCache::TeamSchemaCache& known = Session::Instance().TeamCache()->FriendTeamsCache;
    // A sync time of 0 is left as it is: there is no fetched list to make stale. The 1 written
    // below is as old as a time can be and still differs from 0, so a second change gets through
    // this check too.
    if (known.LastDataSyncTime() == 0) return;
    known.SetDatas(known.Datas(), 1);  // long ago
    AccountChanges::Note(Team(), AccountPart::Records);
}

// ---- the house ----

void SeeChange(const Told& told, void (TeamSaveData::*setReceived)(int64_t), const char* notice) {
    const Ptr<ChatRoom> house = Chat::GetFirstOnlineRoom(ChatRoomType::Guild);
    // The news is believed only from somebody who is a member of the player's own guild room.
    if (!house || !house->GetMemberByTeamId(told.message.userId.View())) return;
    // The time is saved and the event raised before the blacklist is asked: the yard has changed,
    // whoever did it. What follows is just the line in the chat.
    if (TeamSaveData* save = Session::Instance().TeamSaveData()) (save->*setReceived)(Now());
    ChatDirectMessage::inYard(told.type);
    if (!told.isHeard) return;
    // A copy, because the received message is const and belongs to the caller. The copy gets the
    // guild room and the player's own clock, and its JSON is replaced by readable words.
    const auto shown = std::make_shared<ChatMessage>(told.message);
    shown->type = ChatMessage::Type::Broadcast;
    shown->room = house;
    shown->message = Localizer::LTFormat(told.words, told.sender);
    shown->timestamp = Now();
    shown->extras = {"notification", std::string("notificationType=") + notice};
    Chat::PropagateNotificationMessage(shown);
}
void SeeSquare(const Told& told) { SeeChange(told, &TeamSaveData::SetGuildSquareChangeRecvTime, "onGuildSquareChagne"); }  // so on the wire
void SeeOrnament(const Told& told) { SeeChange(told, &TeamSaveData::SetGuildOrnamentChangeRecvTime, "onGuildOrnamentChange"); }
void SeeNotice(const Told& told) { SeeChange(told, &TeamSaveData::SetGuildNoticeChangeRecvTime, "onGuildNoticeChange"); }

void HearAtDoor(const Told& told) {
    // HouseKeys has no words and is passed on in silence. For a HouseAnswer with result false the
    // words of the table give way to those for being turned away. The event is raised in each
    // case.
    if (told.words) told.Say(told.IsRefusal() ? "ui.guild.turnedaway" : told.words);
    ChatDirectMessage::atDoor(told.type);
}

// A row's place must equal the value of its MessageType: MakeJson and Invite index the table by
// it, and OnChatMessage turns the place back into the type. A new kind therefore goes to the same
// position in both.
struct Kind {
    const char *name, *words;  // without words the player isn't told
    void (*hear)(const Told&);
    bool isAnswer = false;  // it says yes or no
    const char* whenAway = "ui.invitation.away";
};
/// In the order of MessageType.
constexpr Kind kinds[] = {
    {"RaidInvitation", "code.chatdirectmessage.1", BeInvitedToRaid},
    {"DuelInvitation", "code.chatdirectmessage.2", BeInvitedToDuel, false,
     "code.uichatcreateroompopup.4"},  // its room doesn't wait for long
    {"GuildSquareChange", "code.chatdirectmessage.3", SeeSquare},
    {"GuildOrnamentChange", "code.chatdirectmessage.4", SeeOrnament},
    {"GuildNoticeChange", "code.chatdirectmessage.5", SeeNotice},
    {"DuelInvitationAnswer", "code.chatdirectmessage.6", BeAnswered, true},
    {"GameCalledOff", "ui.duel.calledoff", BeCalledOff},
    {"FriendInvitation", "ui.friend.asks", BeAskedByFriend},
    {"FriendAccepted", "ui.friend.accepts", GainFriend},
    {"FriendParted", nullptr, LoseFriend},
    {"HouseKnock", "ui.guild.knocks", HearAtDoor},
    {"HouseInvitation", "ui.guild.invites", HearAtDoor},
    {"HouseAnswer", "ui.guild.letsin", HearAtDoor, true},
    {"HouseNewcomer", "ui.guild.movesin", HearAtDoor},
    {"HouseKeys", nullptr, HearAtDoor},
    {"FriendChanged", nullptr, SeeFriendChanged},
};

}  // namespace

// A DuelInvitationAnswer with accepted false becomes
// {"msgType":"DuelInvitationAnswer","result":false}. For a kind that is no answer, `accepted` is
// dropped.
String ChatDirectMessage::MakeJson(MessageType type, bool accepted) {
    JsonWriter out;
    out.BeginObject().Name("msgType").Text(kinds[size_t(type)].name);
    if (kinds[size_t(type)].isAnswer) out.Name("result").Bool(accepted);
    return out.EndObject().Take();
}
void ChatDirectMessage::Send(MessageType type, const List<String>& teamIds, bool accepted) {
    if (!teamIds.empty()) Chat::SendDirectMessage(MakeJson(type, accepted), teamIds);
}
void ChatDirectMessage::Invite(MessageType type, const List<String>& teamIds) {
    if (teamIds.empty()) return;
    const char* away = kinds[size_t(type)].whenAway;
    // The reply comes after Invite has returned, so `away` is captured by value; it points to a
    // literal of the table, which stays. Null means that there is no result at all. Otherwise a
    // single failed recipient is enough for the alert, which appears once however many were away.
    Chat::SendDirectMessage(MakeJson(type), teamIds, [away](const List<SDK::SendDirectMessageElement>* sent) {
        if (!sent) return UIAlert::Refuse("code.uiarenainvitepopup.26");
        if (!std::ranges::all_of(*sent, &SDK::SendDirectMessageElement::result)) UIAlert::Refuse(away);
    });
}

void ChatDirectMessage::BroadcastToGuildMembers(MessageType type, const GuildSchema& guild, const String& callerTeamId) {
    List<String> others = Empty;
    for (const auto& member : guild.members)
        if (member && member->teamId != callerTeamId) others.push_back(member->teamId);
    Send(type, others);
}

void ChatDirectMessage::Processor::OnChatMessage(const ChatMessage& message) {
    // Text that isn't JSON is ignored, as is a kind that matches no row.
    const Ptr<const Json> told = Json::Parse(message.message.View());
    if (!told) return;
    const Json& given = (*told)["msgType"];
    for (size_t i = 0; i < std::size(kinds); ++i) {
        const Kind& kind = kinds[i];
        // The kind may come as a number or as a name: 6 and "GameCalledOff" both lead to
        // BeCalledOff.
        if (given.IsNumber() ? given.Int() == int32_t(i) : given.Text() == kind.name)
            return kind.hear({MessageType(i), kind.words, message, *told});
    }
}

}  // namespace game
