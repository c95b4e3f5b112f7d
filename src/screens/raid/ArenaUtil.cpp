/*
 * Leads the player from a raid card or another's game into a room, and out of the field
 * afterwards. The prechecks refuse or offer a ticket before anything is opened. SetOut connects to
 * NS_Lobby and asks for a game, a raid by way of CreateRaid and RequestEnterRaid; IntoRoom takes
 * the token from the answer, connects to NS_Arena and changes the view. Most steps end in a
 * callback that runs later, so state that may have changed is looked up again there.
 */
#include "screens/raid/ArenaUtil.h"

#include <algorithm>
#include <cmath>

#include "account/economy/GameResourceDataUtil.h"
#include "account/modes/ArenaDescTool.h"
#include "account/modes/RaidDeals.h"
#include "account/team/GameOptionManager.h"
#include "account/team/Session.h"
#include "account/team/TeamCache.h"
#include "arena/battle/ArenaLink.h"
#include "arena/battle/ArenaSystem.h"
#include "arena/chat/Chat.h"
#include "arena/net/NetworkService.h"
#include "arena/room/RoomCommands.h"
#include "core/TimeUtil.h"
#include "data/ArenaGameRecords.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/GameType.h"
#include "data/ItemTypeUtil.h"
#include "data/TeamRecords.h"
#include "engine/base/PerWorld.h"
#include "engine/record/Copy.h"
#include "platform/PlatformPlugin.h"
#include "screens/chat/ChatDirectMessage.h"
#include "screens/parts/economy/GameResourceNotAppliablePopupUtil.h"
#include "screens/parts/economy/ViewCommonUtil.h"
#include "screens/parts/hero/HeroPower.h"
#include "screens/raid/RaidFinaleView.h"
#include "server/ApplyAnswer.h"
#include "server/AskServer.h"
#include "server/requests/ArenaRequests.h"
#include "server/requests/RaidRequests.h"
#include "text/Localizer.h"
#include "ui/UIAlert.h"
#include "ui/UIMessagePopup.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

using Arena::ResultCode;

// Filled by SetOut for a raid card and emptied by CallCompanions, so a list serves one room at
// most.
PerWorld<List<String>> companions;  // by their teams' ids: whom the player wants with him in the next room that he opens

// Reckoned from the clock at each call. Callers that wait for an answer ask again instead of
// keeping the old result, since the counts may differ by then.
RaidSchema Today() { return RaidDeals::Today(*Team().GetRaid(), Now()); }

void SendTicketPurchase() {
    AskServer<GameRequest::BuyPaidRaidJoinTicket>({}, [](const auto& answer) {
        ApplyAnswer(answer, RaidDeals::BuyJoinTicket(*Team().GetRaid()));
        UIAlert::Tell("code.arenautil.11");
    });
}
/// Asks by `question`, unless no ticket is for sale or he can't pay.
void OfferTicket(const char* question, bool asksFirst) {
    if (Today().GetRemainedPaidJoinTicketBuyCount() < 1) return UIAlert::Refuse("code.arenautil.10");
    // Shows by itself what is lacking, so callers simply stop when it returns false.
    const auto canPay = [] {
        const Ptr<GameResourceData>& cost = ArenaRows().raidCardCommon->paidJoinCost;
        const bool isEnough = GameResourceDataUtil::CanPayCost(cost, Team(), Now());
        if (!isEnough) GameResourceNotAppliablePopupUtil::Show(cost);
        return isEnough;
    };
    // With `asksFirst` the price is tested only after a Yes; without it, he who can't pay never
    // sees the question.
    if (!asksFirst && !canPay()) return;
    const String asked = Localizer::LTFormat(question, ArenaRows().raidCardCommon->paidJoinCost->point);
    UIMessagePopup::Show(Empty, asked, Empty, UIMessagePopup::OwnNo, [canPay](UIPopupResult result) {
        if (result != UIPopupResult::Yes) return;
        if (Today().GetRemainedJoinCount() > 0) return UIAlert::Refuse("code.uiarenagamelistpopup.2");  // another day has begun meanwhile
        // Tested here even if it was tested before the question: what he owns may have changed
        // while the popup was open.
        if (canPay()) SendTicketPurchase();
    });
}

/// Fought or swept, a card must be there, in time, and leave room in the bags.
void CheckCard(const String& cardId, const char* expired, const ArenaUtil::Answer& answer) {
    const Ptr<RaidCardSchema> card = Team().GetRaid()->FindCard(cardId);
    // The first reason that holds is the one told, and the missing card must come first because
    // the others read from it. A card whose expireTime equals Now() is already too late. `expired`
    // is the only text in which fighting and sweeping differ.
    const char* why = !card                       ? "code.arenautil.7"
                      : card->done                ? "code.arenautil.8"
                      : card->hasReward           ? "code.arenautil.14"
                      : card->expireTime <= Now() ? expired
                                                  : nullptr;
    if (why) {
        UIAlert::Refuse(why);
        return answer(false);
    }
    using Util = GameResourceNotAppliablePopupUtil;
    GameResources missing;
    const RaidCardDegreeData* degree = card->CachedDegreeData();
    // Without degree data there are no rewards to find room for, so the card passes.
    if (!degree || ViewCommonUtil::CheckBagSpace(degree->rewards, missing)) return answer(true);
    // Full bags don't forbid the raid: the player may choose to go on, and OverflowInventory is
    // the one result that answers true.
    Util::Show(missing, Util::RewardOption::CanBattle,
               [answer](Util::Result result) { answer(result == Util::Result::OverflowInventory); });
}

}  // namespace

void ArenaUtil::RequestEnterRaid(Func<void()> success, Func<void()> fail) {
    constexpr int32_t OnlyRaid = 1;
    // Power is measured with the equipment preset for raids, so the strongest hero here may be
    // another than with a different preset.
    const auto power = [](const Ptr<ActorSchema>& hero) { return HeroPower::Of(*hero, int32_t(EquipPresetIdx::Raid)); };
    const auto strongest = std::ranges::max_element(Team().actors, std::less(), power);
    const bool hasHero = strongest != Team().actors.end();
    // max_element returns end() for an empty list, which must not be dereferenced. Without a hero
    // the lowest int stands in, weaker than any real power.
    const int32_t highest = hasHero ? power(*strongest) : INT32_MIN;
    int32_t maxDegree = 0;
    // Each degree that passes overwrites the one before, so the order of the rows decides. If
    // degrees 1 and 2 of 3 pass, maxDegree is 2; if none does, or there is no card data, it stays
    // 0.
    if (const RaidCardData* card = ArenaRows().FindRaidCardData(OnlyRaid))
        for (const auto& degree : card->degrees)
            if (Team().GetRaid()->CheckRequirements(*degree, Team(), highest)) maxDegree = degree->degree;  // the hardest is the last
    AskServer<GameRequest::EnterRaid>({hasHero ? (*strongest)->_id : String(Empty), maxDegree}, [maxDegree, success](const auto& answer) {
        // The counts and cards come from the answer, but maxDegree is the number that was sent,
        // captured above. The account is brought up to date before `success` runs, so that it may
        // read the new state.
        RaidDeals::Follow(*Team().GetRaid(), {.lastResetTime = answer.lastResetTime,
                                              .cards = answer.cards,
                                              .freeSearchCount = answer.freeSearchCount,
                                              .paidSearchCount = answer.paidSearchCount,
                                              .freeJoinCount = answer.freeJoinCount,
                                              .paidJoinTicketCount = answer.paidJoinTicketCount,
                                              .paidJoinTicketBuyCount = answer.paidJoinTicketBuyCount,
                                              .maxDegree = maxDegree});
        TeamCache& cache = *Session::Instance().TeamCache();
        cache.FriendCommonRewardCount = answer.commonRewardCount;
        cache.CanGetFriendCommonReward = answer.commonRewardCount > 0;
        if (success) success();
    }, [fail] {
        if (fail) fail();
        return bool(fail);  // who knows what to do then says so himself
    });
}

void ArenaUtil::MoveToRaidViewFromNonArenaViews() {
    NetworkServiceManager::ShutdownAll();
    ViewLoader::Instance().Push(ViewType::RaidView);
}

// ---- somebody else's raid ----

void ArenaUtil::PreCheckJoinRaid(int32_t gameType, bool isHelper, Answer answer) {
    // One reckoning serves both tests, so they can't fall on different sides of a change of day.
    const RaidSchema raid = Today();
    if (!raid.CanPlay(gameType, Team())) {
        TellWhatRaidAsks(gameType);
        return answer(false);
    }
    // A helper passes without any joins left.
    if (isHelper || raid.GetRemainedJoinCount() > 0) return answer(true);
    // Answered before the ticket is offered. Buying one therefore doesn't resume the join; the
    // player has to start it again.
    answer(false);
    OfferTicket("code.arenautil.5", true);
}
bool ArenaUtil::MayJoinRaid(int32_t gameType, bool isHelper) {
    const RaidSchema raid = Today();
    // Wider than PreCheckJoinRaid: with no joins left but 2 tickets for sale this is true, while
    // the precheck answers false and offers a ticket.
    return raid.CanPlay(gameType, Team()) && (isHelper || raid.GetRemainedJoinCount() > 0 || raid.GetRemainedPaidJoinTicketBuyCount() > 0);
}
void ArenaUtil::TellWhatRaidAsks(int32_t gameType) {
    String lacks;
    const RaidCardData* card = ArenaRows().FindRaidCardData(GameType::GetSubType(gameType));
    const RaidCardDegreeData* degree = card ? card->GetDegreeData(GameType::GetDifficulty(gameType)) : nullptr;
    // Without card or degree data the list is empty and only the general sentence is shown.
    // Otherwise the first lack starts a new line and the rest follow on it: two lacks read "A ·
    // B".
    for (const auto& asked : degree ? degree->requirements : List<Ptr<RaidRequirementData>>(Empty))
        if (asked && !Team().GetRaid()->CheckRequirement(*asked, Team(), -1))
            lacks = lacks + (lacks.empty() ? "\n" : " · ") + ArenaDescTool::GetRaidRequirement(*asked);
    UIAlert::Show(Localizer::LT("code.uiarenagamelistelem.14") + lacks);
}
void ArenaUtil::BuyPaidRaidJoinTicket() {
    // No ticket is sold while joins are left; OfferTicket asks the same again after a Yes.
    if (Today().GetRemainedJoinCount() > 0) return UIAlert::Refuse("code.uiarenagamelistpopup.2");
    // The player came to buy, so the price is tested before he is asked.
    OfferTicket("code.arenautil.13", false);
}

// ---- one's own ----

void ArenaUtil::PreCheckCreateRaid(const String& cardId, Answer answer) { CheckCard(cardId, "code.arenautil.9", answer); }
void ArenaUtil::PreCheckSweepRaid(const String& cardId, Answer answer) { CheckCard(cardId, "code.arenautil.15", answer); }

// The wished companions are replaced even by an empty list, so those of an earlier attempt aren't
// called into this room. The card is cloned because the connection answers later, when the
// reference may no longer be good.
void ArenaUtil::SetOut(const RaidCardSchema& card, bool isSolo, const List<String>& others) {
    *companions = others;
    NS_Lobby::Connect([card = Clone(card), isSolo](NS_Lobby* yard, ResultCode result) {
        if (yard) CreateRaid(*card, false, 0, isSolo);
        else TellWhy("code.uiraidcreatepopup.5", result);
    });
}
void ArenaUtil::SetOut(int32_t gameType, bool isHelper, bool isSolo) {
    // Unlike a raid of one's own, this goes straight to CreateCustomGame, without RequestEnterRaid
    // before it.
    NS_Lobby::Connect([=](NS_Lobby* yard, ResultCode result) {
        if (!yard) return TellWhy("code.worldbossview.2", result);
        yard->GetCommand<ArenaNet::CreateCustomGame>().Request(
            gameType, false, 0, isHelper, isSolo, IntoRoom(ViewType::WorldBossRoomView, "code.worldbossview.2", "code.worldbossview.1"));
    });
}
void ArenaUtil::CallCompanions(const Arena_GameInfo& room) {
    // Taken out before the tests, so the list is gone even if the room turns out to be someone
    // else's, and a second call invites nobody.
    const List<String> others = std::exchange(*companions, Empty);
    if (others.empty() || room.creatorId != Team()._id) return;
    AskServer<GameRequest::SendArenaInvitation>({room.id, others}, [](const auto& answer) {
        // Only those whom the server names as invited get the message, which may be fewer than
        // were asked for.
        ChatDirectMessage::Invite(ChatDirectMessage::MessageType::RaidInvitation, answer.invitedTargetIds);
    });
}

void ArenaUtil::CreateRaid(const RaidCardSchema& card, bool isPrivate, int32_t requiredBattlePower, bool isSolo) {
    // The account is refreshed first and the room is asked for in the success callback. The card
    // is cloned for that wait.
    RequestEnterRaid([=, kept = Clone(card)] {
        // Looked up only now, because the line may have closed while the request was under way.
        NS_Lobby* yard = NetworkServiceManager::Find<NS_Lobby>();
        // The comma with void() drops what Show returns, so that this lambda returns nothing on
        // every path.
        if (!yard) return UIMessagePopup::Show(Localizer::LT("code.uiraidmodeselectpopup.5"), nullptr), void();
        yard->GetCommand<ArenaNet::CreateCustomGame>().Request(
            *kept, isPrivate, requiredBattlePower, isSolo,
            IntoRoom(ViewType::RaidRoomView, "code.uiraidcreatepopup.5", "code.uiraidcreatepopup.4"));
    });
}

List<Ptr<RewardGenData>> ArenaUtil::GetVisibleRewards(const RaidCardDegreeData& degree) {
    List<Ptr<RewardGenData>> visible = Empty;
    // Leaves out HunterExp and GuildExp and keeps the order of the rest.
    for (const auto& reward : degree.rewards)
        if (reward->type != int32_t(GameResourceType::HunterExp) && reward->type != int32_t(GameResourceType::GuildExp))
            visible.push_back(reward);
    return visible;
}

// ---- rooms of every kind ----

ViewType ArenaUtil::RoomViewOf(int32_t gameType) {
    switch (GameType::GetCategory(gameType)) {
        case GameCategoryType::Raid:
            return ViewType::RaidRoomView;
        case GameCategoryType::Duel:
            return ViewType::DuelRoomView;
        case GameCategoryType::Dominion:
            return ViewType::DominionRoomView;
        // World bosses come here, and so does any category without a case of its own.
        default:
            return ViewType::WorldBossRoomView;
    }
}
const char* ArenaUtil::KindOf(int32_t gameType) {
    // The position in this array is the category's number, so the order has to follow the enum: 2
    // gives "Raid".
    constexpr const char* Kinds[] = {"None", "Dominion", "Raid", "Duel", "WorldBoss"};  // GameCategoryType
    const auto kind = size_t(GameType::GetCategory(gameType));
    // A number past the end gives "None". A negative one does too, as the cast to size_t makes it
    // huge.
    return Kinds[kind < std::size(Kinds) ? kind : 0];
}
Func<void(ResultCode, const Ptr<Arena_GameToken>&)> ArenaUtil::IntoRoom(ViewType room, const char* notOpened, const char* notLetIn) {
    return [=](ResultCode opened, const Ptr<Arena_GameToken>& token) {
        // Two things can fail, each with its own key: without a token no room was opened, and
        // without an arena below the room exists but didn't let him in.
        if (!token) return TellWhy(notOpened, opened);
        NS_Arena::ConnectByToken(token->ip, token->port, [=](NS_Arena* arena, ResultCode entered) {
            ViewLoader& views = ViewLoader::Instance();
            // Read when the connection answers, not when it was asked for, since the player may
            // have moved on. A finale or report page is replaced by the room, so going back
            // doesn't lead to it; any other page stays beneath.
            const ViewType now = views.CurrentViewType();
            if (!arena) TellWhy(notLetIn, entered);
            else if (now == ViewType::RaidFinaleView || now == ViewType::ReportView) views.ChangeCurrent(room, nullptr, Unasked());
            else views.Push(room);
        });
    };
}
void ArenaUtil::TellWhy(const char* key, ResultCode why) {
    // The text behind `key` receives the reason as its argument.
    UIMessagePopup::Show(Localizer::LTFormat(key, ArenaDescTool::BuildErrorMsg(why)), nullptr);
}

void ArenaUtil::VibrateForAnswer() {
    if (!GameOptionManager::Instance().DisableNotifyByVibrate()) PlatformPlugin::Instance().Vibrate();
}

// ---- in the battle, and after it ----

/// The question covers how long he has, so it tells. It is gone as soon as nobody can answer it any more: he got up, or his time is over.
static Routine CloseInTime(Ref<UIMessagePopup> question, Ref<IActor> fallen, String words) {
    for (int32_t shown = 0; question; co_await NextFrame()) {
        // Looked up anew each frame, since the actor may vanish while the question is open.
        const ArenaSystem* system = fallen ? ArenaSystem::Of(*fallen) : nullptr;
        if (!system || !system->CanRevive()) break;
        // Rounded up, so 4.2 seconds read as 5 and 0.3 as 1, and 0 doesn't appear while there is
        // time left.
        const auto seconds = int32_t(std::ceil(system->ReviveDuration()));
        // The message is rebuilt only when the whole second changes, not every frame.
        if (std::exchange(shown, seconds) != seconds)
            question->SetMessage(Format("{0}\n{1}", words, Localizer::LTFormat("code.uibattlemissionmessage.1", seconds)));
    }
    // Still open here means that the time ran out or he got up. It is closed as a No, and the
    // callback revives only on Yes.
    if (question) question->No();
}

void ArenaUtil::RequestRevive(IActor& fallen, bool ask) {
    const ArenaSystem* system = ArenaSystem::Of(fallen);
    if (!system) return;
    // A free revival has no cost, which also skips the test of what the player owns.
    const Ptr<GameResourceData> cost = system->CanFreeRevive() ? nullptr : system->GetReviveCost();
    if (cost)
        if (const auto missing = GameResourceDataUtil::GetNotAppliableGameResource(cost, Team(), Now()))
            return GameResourceNotAppliablePopupUtil::Show(missing);
    // He may have risen, or be gone, by the time the player answers.
    const auto revive = [actor = Ref<IActor>(&fallen)] {
        const ArenaSystem* still = actor ? ArenaSystem::Of(*actor) : nullptr;
        NetworkService* service = still && still->CanRevive() ? ArenaLink::ServiceOf(*actor) : nullptr;
        // TotalDeath is read at the moment of the request, not when the question was put.
        if (service) service->GetCommand<ArenaNet::Revive>().Request(*actor, still->TotalDeath);
    };
    // The cost was tested above in either case; `ask` only decides whether the player has to
    // confirm.
    if (!ask) return revive();
    // Stays as the question when there is no cost, or one that is neither Crystal nor Gold.
    String question = Localizer::LT("code.uiarenadeadscreen.2");
    if (system->CanFreeRevive()) question = Localizer::LT("code.uiarenadeadscreen.6");
    else if (cost && cost->type == int32_t(GameResourceType::Crystal))
        question = Localizer::LTFormat("code.uiarenadeadscreen.4", cost->point);
    else if (cost && cost->type == int32_t(GameResourceType::Gold)) question = Localizer::LTFormat("code.uiarenadeadscreen.3", cost->point);
    UIMessagePopup* asked =
        UIMessagePopup::Show(Localizer::LT("code.uiarenadeadscreen.5"), question, Localizer::LT("code.uiarenadeadscreen.7"),
                             Localizer::LT("code.uiarenadeadscreen.8"), [revive](UIPopupResult result) {
        if (result == UIPopupResult::Yes) revive();
    });
    // Runs beside the popup and gets the question's words, because each new second rewrites the
    // whole message.
    if (asked) asked->GetWorld().Start(*asked, CloseInTime(asked, &fallen, question));
}

void ArenaUtil::MoveToFinaleView() {
    // On this path the field isn't left: the connection and the chat room stay for the finale
    // page. Otherwise both are closed before going back.
    if (RaidFinaleView::HasReason()) return ViewLoader::Instance().ChangeCurrent(ViewType::RaidFinaleView, nullptr, Unasked());
    LeaveField();
    ViewLoader::Instance().BackToPrev(Unasked());
}
void ArenaUtil::LeaveField() {
    SDK::Chat::LeaveFromRoomOfType(ChatRoomType::Custom);
    // Closes only the arena's connection, whereas MoveToRaidViewFromNonArenaViews shuts down every
    // service.
    NetworkServiceManager::Shutdown<NS_Arena>();
}

}  // namespace game
