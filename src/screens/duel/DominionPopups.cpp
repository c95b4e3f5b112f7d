/*
 * Holds the popups around a game at the Ring: choosing how to play, leaving the room, news about
 * lamp and series, and the record of the running battle. The choice popup keeps watching the open
 * rooms and the waiting time, and starts a ranked search or opens a room through the lobby's
 * commands. The others are filled once, when shown. Waiting time lives in the account's
 * escapePenaltyTime, which is read through DominionEnd::SecondsToWait.
 */
#include "screens/duel/DominionPopups.h"

#include "account/modes/ArenaDescTool.h"
#include "account/modes/ArenaRule.h"
#include "account/team/Session.h"
#include "arena/net/ArenaExtensions.h"
#include "arena/net/NetworkService.h"
#include "arena/room/MatchingCommands.h"
#include "arena/room/RoomCommands.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/GameType.h"
#include "data/TeamRecords.h"
#include "data/tables/TextureTables.h"
#include "engine/base/Sort.h"
#include "engine/object/Members.h"
#include "engine/object/Routine.h"
#include "engine/object/World.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "screens/duel/DominionEnd.h"
#include "screens/duel/DominionRoomView.h"
#include "screens/raid/ArenaUtil.h"
#include "screens/room/ArenaManager.h"
#include "screens/yard/UIArenaGameListPopup.h"
#include "server/AskServer.h"
#include "text/Words.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"

namespace game {

MEMBERS(UIDominionModeSelectPopup, labelRooms, switcherHasRooms, switcherMayBeRanked)
METHODS(UIDominionModeSelectPopup, StartRank, StartNormal, ShowRooms)
MEMBERS(UIDominionRoomExitPopup, labelAskMsg, labelPenalty)
MEMBERS(UIDominionNoticePopup, labelTitle, labelBigContext, labelSmallContext)
MEMBERS(UIDominionTierPopup, texTier, labelTier, switcherByResult)
MEMBERS(UIDominionBattleRecordPopup, recordList)

using Arena::ResultCode;

// ---- how one plays ----

void UIDominionModeSelectPopup::Show() { UIPopupBase::Show<UIDominionModeSelectPopup>("Ui/Popup/Dominion/DominionModeSelectPopup"); }

// Counting an empty list first puts the popup into its state without rooms until an answer comes.
// The listener is added before the routine starts, so that it is there for the routine's first
// request.
void UIDominionModeSelectPopup::OnStart() {
    const auto count = [this](const ArenaManager::Rooms& rooms) {
        const auto open = std::ranges::count(rooms, GameType::DominionCustom, &ArenaNet::OpenRoom::type);
        // Kept because ShowRooms decides by it later. Only rooms of type DominionCustom count,
        // though the list may hold others.
        hasRooms = open > 0;
        Switch(switcherHasRooms, hasRooms);
        Write(labelRooms, open > 0 ? Localizer::LTFormat("ui.yard.rooms", open) : Localizer::LT("ui.yard.norooms"));
    };
    count({});
    ArenaManager::Instance().OnUpdateGameList.Add(this, count);
    GetWorld().Start(*this, WatchRooms());
}
/// Whoever has left a game early waits for the next one, perhaps before this.
void UIDominionModeSelectPopup::OnUpdate() { Switch(switcherMayBeRanked, DominionEnd::SecondsToWait() < 1); }
/// Friends say "I'll open one" while this is on the screen.
Routine UIDominionModeSelectPopup::WatchRooms() {
    constexpr float Between = 3;
    // Asked for at once, so the first count does not have to wait for the three seconds below.
    ArenaManager::Instance().RefreshGameList(true);
    for (;;) {
        // Unscaled time, so the polling goes on at the same pace when the game's time is slowed or
        // stopped.
        co_await UnscaledSeconds(Between);
        if (GetLastPopup() == this) ArenaManager::Instance().RefreshGameList(true);  // the list itself keeps still while it is read
    }
}
// The listener holds a bare `this` and must go with the popup, or the next list would call into a
// destroyed object. The check keeps the teardown from reaching for a manager that is already gone.
void UIDominionModeSelectPopup::OnDestroy() {
    UIPopupBase::OnDestroy();
    if (ArenaManager::HasInstance()) ArenaManager::Instance().OnUpdateGameList.RemoveAllOf(this);
}
void UIDominionModeSelectPopup::ShowRooms() {
    if (!hasRooms) return UIAlert::Refuse("ui.yard.norooms");
    UIArenaGameListPopup::Show(GameCategoryType::Dominion);
}

// The server is asked afresh, as the penalty known here may be out of date. Its answer is stored
// first because SecondsToWait reads it from the account. With time left to wait or no lobby the
// popup stays open; once the search has been requested it closes on the reply, whether that is Ok
// or not.
void UIDominionModeSelectPopup::StartRank() {
    constexpr const char* NotSearched = "code.uidominionmodeselectpopup.1";
    AskServer<GameRequest::CheckDominionPenalty>({}, [self = Ref<UIDominionModeSelectPopup>(this)](const auto& answer) {
        Team().dominion->escapePenaltyTime = answer.escapePenaltyTime;
        if (const int32_t wait = DominionEnd::SecondsToWait(); wait > 0) return UIAlert::Refuse("code.uidominionmodeselectpopup.3", wait);
        NS_Lobby* yard = NetworkServiceManager::Find<NS_Lobby>();
        if (!yard) return ArenaUtil::TellWhy(NotSearched, ResultCode::CantConnect);
        yard->GetCommand<ArenaNet::StartMatchMaking>().Request(GameType::DominionRank, [self](ResultCode result) {
            if (result != ResultCode::Ok) ArenaUtil::TellWhy(NotSearched, result);
            // The reply comes later, when the popup may already be gone; the Ref tells, a bare
            // pointer would not.
            if (self) self->Close();
        });
    });
}

// Needs no look at the penalty, unlike StartRank: the waiting time holds back only ranked games.
void UIDominionModeSelectPopup::StartNormal() {
    constexpr const char* NotOpened = "code.uidominionmodeselectpopup.4";
    NS_Lobby* yard = NetworkServiceManager::Find<NS_Lobby>();
    if (!yard) return ArenaUtil::TellWhy(NotOpened, ResultCode::CantConnect);
    yard->GetCommand<ArenaNet::CreateCustomGame>().Request(
        GameType::DominionCustom, false, 0, false, false,
        ArenaUtil::IntoRoom(ViewType::DominionRoomView, NotOpened, "code.uidominionmodeselectpopup.2"));
}

// ---- in and after it ----

void UIDominionRoomExitPopup::Show(const Arena_GameInfo& gameInfo, UIPopupCallback callback) {
    // The callback is handed over with the popup, so the caller hears the player's choice through
    // it and not from this function.
    auto* popup = UIPopupBase::Show<UIDominionRoomExitPopup>("Ui/Popup/Arena/Dominion/DominionRoomExitPopup", std::move(callback));
    if (!popup) return;
    Write(popup->labelAskMsg, Localizer::LT("code.uidominionroomexitpopup.1"));
    const auto rule = ArenaRows().GetRule(gameInfo.type, -1, -1);
    // Milliseconds become whole seconds: 30000 gives 30, and 999 gives 0. A missing rule counts as
    // 0 too, and anything below 1 takes the other text.
    const int32_t penalty = rule ? rule->escapePenaltyDuration / 1000 : 0;
    Write(popup->labelPenalty, penalty < 1 ? Localizer::LTFormat("code.uidominionroomexitpopup.3", penalty)
                                           : Localizer::LTFormat("code.uidominionroomexitpopup.2", penalty));
}

// Names the lamp that is at stake, counted from the account as it stands now: at tier 3 that is 4
// for a promotion series and 2 for a warning. The account must therefore be up to date before this
// is called.
void UIDominionNoticePopup::Show(Type type, UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UIDominionNoticePopup>("Ui/Popup/Dominion/DominionNoticePopup", std::move(callback));
    if (!popup) return;
    const bool isUp = type == Type::PromotionSeries;
    const String next = ArenaDescTool::GetTierName(Team().dominion->tier + (isUp ? 1 : -1));
    Write(popup->labelTitle, Localizer::LT(isUp ? "code.uidominionnoticepopup.1" : "code.uidominionnoticepopup.4"));
    Write(popup->labelBigContext, Localizer::LT(isUp ? "code.uidominionnoticepopup.2" : "code.uidominionnoticepopup.5"));
    Write(popup->labelSmallContext, Localizer::LTFormat(isUp ? "code.uidominionnoticepopup.3" : "code.uidominionnoticepopup.6", next));
}

void UIDominionTierPopup::Show(Type type, int32_t tier, UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UIDominionTierPopup>("Ui/Popup/Dominion/DominionTierPopup", std::move(callback));
    if (!popup) return;
    // The switcher gets the enum's number: 0 for Promoted, 1 for NotPromoted, 2 for Demoted.
    // Reordering the enum would change which state each result selects.
    Switch(popup->switcherByResult, int32_t(type));
    Write(popup->labelTier, ArenaDescTool::GetTierName(tier));
    if (popup->texTier) popup->texTier->SetPicture(DominionTierTextureTable::Instance().GetTexture(tier));
}

// The rows are a snapshot taken on opening; later kills do not reach them. Without a connection to
// the arena the list is still set, only empty.
void UIDominionBattleRecordPopup::OnStart() {
    if (!recordList) return;
    List<Ptr<UIDominionBattleRecordListSource>> rows = Empty;
    if (NS_Arena* arena = NetworkServiceManager::Find<NS_Arena>())
        for (const auto& player : ArenaExtensions::GetCounts(arena->Record())) {
            // Counts are kept by team id and names by entry. Counts without an entry have no name
            // or side to show, and are left out.
            const Arena_GameEntryInfo* entry = arena->FindEntry(player.teamId);
            if (!entry) continue;
            using enum UIDominionBattleRecordListSource::Type;
            // One's own id is asked for before the flag, so that the player's own row is not taken
            // for a teammate's.
            const auto type = entry->id == Team()._id ? Mine : entry->teamFlag == arena->MyTeamFlag() ? OurTeam : EnemyTeam;
            rows.push_back(std::make_shared<UIDominionBattleRecordListSource>(
                UIDominionBattleRecordListSource{type, ArenaDescTool::BuildBotName(*entry), player.kill, player.death, player.assist}));
        }
    // The rows are pointers, so the comparison must look through them; comparing the pointers
    // would sort by address.
    Sort(rows, [](const auto& a, const auto& b) { return UIDominionBattleRecordListSource::IsBefore(*a, *b); });
    recordList->SetSourceList(rows).Renew();
}

}  // namespace game
