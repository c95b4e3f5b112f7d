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
#include "ui/ViewLoader.h"

namespace game {
namespace {

using SDK::Chat;

struct Kind {
    const char *name, *words;
    void (TeamSaveData::*received)(int64_t) = nullptr;  // of changes in the house
    const char* notice = nullptr;
};
constexpr Kind kinds[] = {
    {"RaidInvitation", "code.chatdirectmessage.1"},
    {"DuelInvitation", "code.chatdirectmessage.2"},
    {"GuildSquareChange", "code.chatdirectmessage.3", &TeamSaveData::SetGuildSquareChangeRecvTime,
     "onGuildSquareChagne"},  // so on the wire
    {"GuildOrnamentChange", "code.chatdirectmessage.4", &TeamSaveData::SetGuildOrnamentChangeRecvTime, "onGuildOrnamentChange"},
    {"GuildNoticeChange", "code.chatdirectmessage.5", &TeamSaveData::SetGuildNoticeChangeRecvTime, "onGuildNoticeChange"},
    {"DuelInvitationAnswer", "code.chatdirectmessage.6"},
    {"GameCalledOff", "ui.duel.calledoff"},
    {"FriendInvitation", "ui.friend.asks"},
    {"FriendAccepted", "ui.friend.accepts"},
    {"FriendParted", nullptr},
    {"HouseKnock", "ui.guild.knocks"},
    {"HouseInvitation", "ui.guild.invites"},
    {"HouseAnswer", "ui.guild.letsin"},
    {"HouseNewcomer", "ui.guild.movesin"},
    {"HouseKeys", nullptr},
};

void TellHouse(const Kind& kind, const ChatMessage& message) {
    const Ptr<ChatRoom> house = Chat::GetFirstOnlineRoom(ChatRoomType::Guild);
    if (!house || !house->GetMemberByTeamId(message.userId.View())) return;
    if (TeamSaveData* save = Session::Instance().TeamSaveData()) (save->*kind.received)(Now());
    if (ChatUtil::IsChatBlacklistTeam(message.userId)) return;
    const auto notice = std::make_shared<ChatMessage>(message);
    notice->type = ChatMessage::Type::Broadcast;
    notice->room = house;
    notice->message = Localizer::LTFormat(kind.words, EscapeMarkup(message.nickname.View()));
    notice->timestamp = Now();
    notice->extras = {"notification", std::string("notificationType=") + kind.notice};
    Chat::PropagateNotificationMessage(notice);
}

}  // namespace

String ChatDirectMessage::MakeJson(MessageType type, bool accepted) {
    JsonWriter out;
    out.BeginObject().Name("msgType").Text(kinds[size_t(type)].name);
    if (type == MessageType::DuelInvitationAnswer || type == MessageType::HouseAnswer) out.Name("result").Bool(accepted);
    return out.EndObject().Take();
}
void ChatDirectMessage::Send(MessageType type, const List<String>& teamIds, bool accepted) {
    if (!teamIds.empty()) Chat::SendDirectMessage(MakeJson(type, accepted), teamIds);
}
void ChatDirectMessage::Invite(MessageType type, const List<String>& teamIds) {
    if (teamIds.empty()) return;
    // A duel's room doesn't wait for long.
    const char* away = type == MessageType::DuelInvitation ? "code.uichatcreateroompopup.4" : "ui.invitation.away";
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
    const Ptr<const Json> told = Json::Parse(message.message.View());
    if (!told) return;
    const Json& given = (*told)["msgType"];
    for (size_t i = 0; i < std::size(kinds); ++i) {
        if (given.IsNumber() ? given.Int() != int32_t(i) : given.Text() != kinds[i].name) continue;
        const Kind& kind = kinds[i];
        const String name = EscapeMarkup(message.nickname.View());
        const bool isRefusal = (*told)["result"].GetKind() == Json::Kind::Bool && !(*told)["result"].Bool();
        const bool isHeard = !ChatUtil::IsChatBlacklistTeam(message.userId);  // what it has done is true all the same
        const auto tell = [&](const char* words) {
            if (isHeard) Chat::SendSelfSystemMessage(Localizer::LTFormat(words, "00FFFF", name), {ChatRoomType::Channel});
        };
        if (kind.received) return TellHouse(kind, message);
        if (MessageType(i) == MessageType::DuelInvitationAnswer) {
            if (isRefusal && isHeard) UIAlert::Refuse(kind.words, name);
            return;
        }
        if (MessageType(i) == MessageType::GameCalledOff) {
            const String challenger = calledOff ? calledOff((*told)["gameId"].Text()) : String(Empty);
            if (!challenger.empty()) UIAlert::Refuse(kind.words, EscapeMarkup(challenger.View()));
            return;
        }
        TeamCache& cache = *Session::Instance().TeamCache();
        TeamSchema& team = Team();
        const bool hasParted = MessageType(i) == MessageType::FriendParted || MessageType(i) == MessageType::FriendInvitation;
        if (hasParted && team.FindFriend(message.userId.View())) {  // nobody asks his friends
            FriendDeals::Remove(team, message.userId);
            cache.FriendTeamsCache.SetDataNumInServer(cache.FriendTeamsCache.GetDataNumInServer() - 1);
        }
        if (MessageType(i) == MessageType::FriendParted) return AccountChanges::Note(team, AccountPart::Records);
        if (MessageType(i) == MessageType::FriendInvitation || MessageType(i) == MessageType::FriendAccepted) {
            // Whoever opens the page finds more at the servers than he knows of, and asks for them.
            auto& known = MessageType(i) == MessageType::FriendInvitation ? cache.InviterTeamsCache : cache.FriendTeamsCache;
            known.SetDataNumInServer(known.GetDataNumInServer() + 1);
            if (MessageType(i) == MessageType::FriendInvitation) FriendDeals::BeInvited(team, message.userId, Now());
            AccountChanges::Note(team, AccountPart::Records);
            return tell(kind.words);
        }
        if (MessageType(i) >= MessageType::HouseKnock) {
            if (kind.words) tell(isRefusal ? "ui.guild.turnedaway" : kind.words);
            return atDoor(MessageType(i));
        }
        const ViewType view = ViewLoader::Instance().CurrentViewType();
        const bool isSeenAnyway = view == ViewType::CampView || view == ViewType::AdventureView || view == ViewType::PlazaView;
        if (MessageType(i) == MessageType::DuelInvitation || !isSeenAnyway) tell(kind.words);
        // Most pages show nothing of what is said, and somebody waits for the player.
        const bool isShown = isSeenAnyway || dynamic_cast<const IChatNotificationAcceptable*>(ViewLoader::Instance().CurrentView());
        if (isHeard && !isShown && !CutsceneEventManager::IsPlaying()) UIAlert::Tell(kind.words, "00FFFF", name);
        if (invited) invited(message.userId);
        return;
    }
}

}  // namespace game
