/*
 * Runs the yard where players of one channel meet, from connecting to the lobby to clearing up on
 * leaving. OnStartup opens the stage and enters over a living connection, or connects first; the
 * answer comes as OnPlazaEntered, which joins the channel's chat and asks for the list of games.
 * Each new list comes back through ArenaManager and brings the raid hosts' puppets up to date.
 * Meanwhile OnUpdate refreshes that list when it is due, moves panels aside for the quick menu and
 * draws the cheering delay. The handlers hold a bare pointer to the view, so OnCleanup has to
 * remove them.
 */
#include "screens/yard/PlazaView.h"

#include <algorithm>

#include "account/modes/ArenaDescTool.h"
#include "account/progress/UnlockDescTool.h"
#include "account/team/Session.h"
#include "arena/battle/LiveMoves.h"
#include "arena/battle/LiveSigns.h"
#include "arena/battle/NetworkActorBuilder.h"
#include "arena/battle/PuppetSystem.h"
#include "arena/battle/YardStage.h"
#include "arena/chat/Chat.h"
#include "arena/net/NetworkService.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/show/panel/UIBattleSubUi.h"
#include "core/TimeUtil.h"
#include "data/AchievementRecords.h"
#include "data/BalanceManager.h"
#include "data/EventRecords.h"
#include "data/GameType.h"
#include "data/TeamRecords.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UISprite.h"
#include "engine/ui/UIWidget.h"
#include "screens/boss/WorldBossUtil.h"
#include "screens/chat/ChatUtil.h"
#include "screens/menu/UIQuickMenu.h"
#include "screens/parts/menu/Tutorials.h"
#include "screens/parts/menu/Ways.h"
#include "screens/parts/startup/EnterMainViewsUtil.h"
#include "screens/room/ArenaManager.h"
#include "screens/social/QuickMenus.h"
#include "screens/yard/UIArenaGameListPopup.h"
#include "screens/yard/UIChangePlazaChannelPopup.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/Screen.h"
#include "ui/UIAlert.h"
#include "ui/UIMessagePopup.h"
#include "ui/UISlide.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(PlazaView, exclusiveHidingSlides, switcherByUnlockWorldBoss, switcherByUnlockDominion, labelPlazaInfo, labelGameCount, rootJoystick,
        latency, quickChat, quickEmoticon, animationGauge, animationDelay)
METHODS(PlazaView, GoBack, ShowQuickMenu, ShowDominionModeSelectPopup, PlayVictoryAnim, ShowGameList, ChangePlazaChannel, ClickWorldBoss,
        ClickRaid)

namespace {

/// Some weeks it is another place.
List<String> SeasonalScene(const ScreenState&) {
    const int64_t now = Now();
    if (const TeamBalanceData* rules = BalanceManager::GetTeamBalanceData())
        for (const auto& season : rules->teamPlazaDatas)
            if (season && season->startTime <= now && now < season->endTime && !season->sceneName.empty()) return {season->sceneName};
    return {"Raid_Lobby"};
}

const Screen<PlazaView> screen(
    {.music = SoundCategory::PlazaView, .scene = SeasonalScene, .cover = Cover::Plaza, .bar = Bar::None, .ground = ScreenGround::Base});

// Null when no lobby service is found, which each caller has to test.
NS_Lobby* Yard() { return NetworkServiceManager::Find<NS_Lobby>(); }

bool IsOpen(UnlockId what) { return UnlockDescTool::IsUnlocked(int32_t(what)); }
/// True: the player has been told what he must do first.
bool TellIsLocked(UnlockId what) {
    if (IsOpen(what)) return false;
    UIAlert::Show(UnlockDescTool::BuildLockNotice(int32_t(what)));
    return true;
}

}  // namespace

void PlazaView::ResetPrivateVariables() {
    _forceInQuickMenuCheck = _lastInQuickMenu = false;
    // Far enough in the past that the first cheer needn't wait and the gauge starts out empty.
    _lastAnimationTime = -1e9;
}

// ---- coming and going ----

void PlazaView::OnStartup() {
    YardStage::Open(GameModeType::Plaza, *this, rootJoystick);
    UIQuickMenu::Preload();
    // Makes UpdateQuickMenu do its work once even if the menu's state equals the remembered one,
    // so the panels start out on the right side.
    _forceInQuickMenuCheck = true;
    const auto menu = Param()->GetMetaData<UIQuickMenu::QuickMenuType>("openQuickMenuType");
    if (menu != UIQuickMenu::QuickMenuType::None) UIQuickMenu::Show(menu, true);
    Switch(switcherByUnlockWorldBoss, IsOpen(UnlockId::WorldBoss));
    Switch(switcherByUnlockDominion, IsOpen(UnlockId::Dominion));
    Write(labelPlazaInfo, Localizer::LT("code.plazaview.4"));
    Write(labelGameCount, Empty);
    for (const auto& words : {quickChat, quickEmoticon})
        if (words) words->Init({});

    // The label counts every room in the list, while the puppets are narrowed down to this
    // channel.
    ArenaManager::Instance().OnUpdateGameList.Add(this, [this](const auto& rooms) {
        Write(labelGameCount, rooms.empty() ? Localizer::LT("ui.yard.norooms") : Localizer::LTFormat("ui.yard.rooms", rooms.size()));
        UpdatePuppets();
    });
    if (NS_Lobby* yard = Yard(); yard && yard->IsConnected()) return Enter(*yard);
    // The answer may come after the view has gone or stopped, hence the Ref and the test before
    // anything is touched. Without a lobby there is nothing to do here, so closing the message
    // leads back whatever the button.
    NS_Lobby::Connect([self = Ref<PlazaView>(this)](NS_Lobby* yard, Arena::ResultCode result) {
        if (!self || !self->IsStarted()) return;
        if (yard) return self->Enter(*yard);
        UIMessagePopup::Show(Localizer::LTFormat("code.plazaview.5", ArenaDescTool::BuildErrorMsg(result)),
                             [](auto) { ViewLoader::Instance().BackToPrev(); });
    });
}

void PlazaView::Enter(NS_Lobby& yard) {
    // Subscribed before the command goes out, so that its answer can't be missed.
    yard.OnPlazaEntered.Add(this, [this](NetworkService& entered) { OnEnterPlaza(entered); });
    yard.GetCommand<ArenaNet::EnterPlaza>().Execute();
    EnterMainViewsUtil::RequestEnterMainViews(false, [] {});
}

/// In the yard, or in another of its channels.
void PlazaView::OnEnterPlaza(NetworkService& yard) {
    if (latency) latency->Init({.name = "UIBattleNetworkLatency", .form = ArenaNet::AtLobby});
    Write(labelPlazaInfo, Localizer::LTFormat("code.plazaview.6", yard.ChannelId));
    UIAlert::Tell("code.plazaview.2", yard.ChannelId);
    // On a change of channel he would otherwise stay in the old channel's room as well. The new
    // room's id is built from server name and channel, the same pair by which UpdatePuppets tells
    // whether a host is here.
    SDK::Chat::LeaveFromRoomOfType(ChatRoomType::Custom);
    SDK::Chat::JoinToCustomRoom(ChatRoomType::Custom,
                                ChatUtil::MakeCustomChannelRoomId("plaza", {yard.ServerName, Format("{0}", yard.ChannelId)}), true, true);
    UpdatePuppets();
    ArenaManager::Instance().RefreshGameList(true);  // coming here has emptied it
}

void PlazaView::OnCleanup() {
    // Stopped before the stage closes, or the routine could still put a puppet into it.
    building.Stop();
    UIQuickMenu::Hide(true);
    YardStage::Close(*this);
    SDK::Chat::LeaveFromRoomOfType(ChatRoomType::Custom);
    if (NS_Lobby* yard = Yard()) {
        yard->OnPlazaEntered.RemoveAllOf(this);
        // The lobby may have lost its connection by now; then there is nobody to tell that he
        // leaves.
        if (yard->IsConnected()) yard->GetCommand<ArenaNet::LeavePlaza>().Request();
    }
    if (ArenaManager::HasInstance()) ArenaManager::Instance().OnUpdateGameList.RemoveAllOf(this);
}

// ---- those who wait for company ----

void PlazaView::UpdatePuppets() {
    // Brings the puppets in line with the list: those whose room has gone are removed, those still
    // listed stay, and only the missing ones are built. The limit counts what this pass builds,
    // not who stands there already: with 5 standing and 30 missing, 20 are built.
    constexpr size_t MostAtOnce = 20;
    const NS_Lobby* yard = Yard();
    if (!yard) return;
    ArenaManager::Rooms here = ArenaManager::Instance().GameList();
    std::erase_if(here, [yard](const auto& room) { return room.lobbyServerName != yard->ServerName || room.plazaId != yard->ChannelId; });

    std::vector<String> standing;
    // Walks a list of its own, since Remove may change the manager's while the loop runs.
    for (const auto& actor : List<Ref<IActor>>(ActorManager::Instance().Actors())) {
        const PuppetSystem* puppet = actor ? PuppetSystem::Of(*actor) : nullptr;
        if (!puppet) continue;
        if (std::ranges::find(here, puppet->GameId(), &ArenaNet::OpenRoom::id) == here.end()) PuppetSystem::Remove(*actor);
        else standing.push_back(puppet->GameId());
    }
    // Only raids get a new puppet, and a room that has one already mustn't get a second.
    std::erase_if(here,
                  [&](const auto& room) { return !GameType::IsRaid(room.type) || std::ranges::find(standing, room.id) != standing.end(); });
    std::ranges::reverse(here);  // who has waited longest comes first
    // Cut after the reversal, so that the newest rooms are the ones left out.
    if (here.size() > MostAtOnce) here.resize(MostAtOnce);
    // The earlier routine still holds rooms of an older list and could build one that has closed
    // or one that the new routine builds too. Nothing is lost by stopping it: what it hadn't
    // reached isn't standing, so it is in the new list if still open.
    building.Stop();
    building = GetWorld().Start(*this, BuildPuppets(std::move(here)));
}

/// One by one: nobody notices the work.
Routine PlazaView::BuildPuppets(std::vector<ArenaNet::OpenRoom> rooms) {
    // With 20 rooms the last puppet appears about four seconds after the first. The rooms are
    // taken by value because the routine outlives the call that started it.
    constexpr float Between = 0.2f;
    for (const ArenaNet::OpenRoom& room : rooms) {
        PuppetSystem::Build(room);
        co_await Seconds(Between);
    }
}

// ---- each frame ----

void PlazaView::OnUpdate() {
    ViewBaseEx::OnUpdate();
    if (!IsStarted()) return;
    // Comes first, since the next line reads the menu state that this one brings up to date.
    UpdateQuickMenu();
    if (!_lastInQuickMenu && !Tutorials::HasRunningOrDelayedTutorial()) ArenaManager::Instance().CheckAndSyncInvitation();
    // Hosts come and go before the eyes of whoever stands here; a list of them that he reads keeps still.
    if (ArenaManager::Instance().GameListRefreshDelay() <= 0 && !UIPopupBase::GetLastPopup())
        ArenaManager::Instance().RefreshGameList(false);
    UpdateAnimationDelayGauge();
}
void PlazaView::UpdateQuickMenu() {
    const UIQuickMenu* menu = UIQuickMenu::Instance();
    // Goes on only when the menu has opened or closed, or when forced. Without a menu the force
    // flag stays set, so the work is done as soon as there is one.
    if (!menu || (!_forceInQuickMenuCheck && _lastInQuickMenu == menu->Visible())) return;
    _lastInQuickMenu = menu->Visible();
    _forceInQuickMenuCheck = false;
    // Panels belong on screen exactly while the menu is closed. Those already on the right side
    // are left alone, so their slide doesn't start over.
    for (const Ref<UISlide>& slide : exclusiveHidingSlides)
        if (slide && slide->SlideIn() == _lastInQuickMenu) slide->BeginSlide(!_lastInQuickMenu);
    for (const auto& words : {quickChat, quickEmoticon})
        if (words) words->SetToggleFold(false);
}
void PlazaView::UpdateAnimationDelayGauge() {
    const double since = GetWorld().Clock().time - _lastAnimationTime;
    // Full right after a cheer and empty when the next is allowed: with a delay of 5, two seconds
    // later it shows 0.6.
    if (animationGauge) animationGauge->SetFillAmount(1 - std::clamp(float(since) / animationDelay, 0.0f, 1.0f));
}
bool PlazaView::CanShowChatNotifictaion() const { return !UIQuickMenu::Instance() || !UIQuickMenu::Instance()->Visible(); }

// ---- the buttons ----

void PlazaView::GoBack() { ViewLoader::Instance().BackToPrev(); }
void PlazaView::ShowQuickMenu() { UIQuickMenu::Show(UIQuickMenu::QuickMenuType::Normal, false); }
void PlazaView::ShowDominionModeSelectPopup() {
    if (!TellIsLocked(UnlockId::Dominion)) ViewLoader::Instance().Push(ViewType::DominionView);
}
void PlazaView::ClickRaid() { ViewLoader::Instance().Push(ViewType::RaidView); }
void PlazaView::ClickWorldBoss() {
    if (!TellIsLocked(UnlockId::WorldBoss)) Ways::worldBoss();
}

void PlazaView::PlayVictoryAnim() {
    constexpr int32_t WhoActs = 25027;  // whose victory isn't made for a crowd
    const double now = GetWorld().Clock().time;
    NS_Lobby* yard = Yard();
    // The hero is looked up only if there is a lobby and the delay has run out. A press that fails
    // here doesn't start the delay again, as the time is noted only after the request.
    const IActor* own = yard && now - _lastAnimationTime >= animationDelay ? LiveSigns::OwnHero() : nullptr;
    if (!own) return;
    const bool acts = own->Parameter().RaceType() == WhoActs;
    yard->GetCommand<ArenaNet::ChangeAnimationState>().Request(*own, acts ? AnimationStateType::Action1 : AnimationStateType::Victory1);
    _lastAnimationTime = now;
}

/// Raids are there long before great bosses. The rows tell whether one may help against one of those.
void PlazaView::ShowGameList() {
    // With world bosses open, their data is requested first and the list shows up in the answer;
    // otherwise it opens at once, provided that raids are unlocked.
    if (IsOpen(UnlockId::WorldBoss)) return WorldBossUtil::RequestEnterWorldBoss([](const auto&) { UIArenaGameListPopup::Show(); });
    if (!TellIsLocked(UnlockId::Raid)) UIArenaGameListPopup::Show();
}
void PlazaView::ChangePlazaChannel() { UIChangePlazaChannelPopup::Show(); }

}  // namespace game
