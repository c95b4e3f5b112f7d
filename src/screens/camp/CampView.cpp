/*
 * Runs the camp: startup chooses the music, gives the companion something to say, asks for the
 * entry views and starts a routine that places squad, companion and pet. After that each frame
 * handles touches, the quick menu and news that has come due. Flags in the param are exchanged as
 * they are read, so a later startup with the same param skips what has been done once. The startup
 * and the frame update share requestedEnterMainViews, which keeps the entry views from being asked
 * for twice.
 */
#include "screens/camp/CampView.h"

#include "account/economy/AccountChanges.h"
#include "account/progress/SeasonPassUtil.h"
#include "account/team/RozoAndPetUtil.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "battle/show/camera/PickingHelper.h"
#include "battle/show/intro/IntroTutorial.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/EventRecords.h"
#include "data/TeamRecords.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/scene/SceneCamera.h"
#include "engine/ui/UISystem.h"
#include "platform/FirebaseHelper.h"
#include "screens/camp/CampModelLocations.h"
#include "screens/camp/HelperSpeechManager.h"
#include "screens/camp/PlacedCampCharacter.h"
#include "screens/menu/UIQuickMenu.h"
#include "screens/menu/UIQuickWays.h"
#include "screens/parts/camp/CompanionNews.h"
#include "screens/parts/camp/Rozo.h"
#include "screens/parts/menu/Tutorials.h"
#include "screens/parts/menu/Ways.h"
#include "screens/parts/notifier/NotifierContexts.h"
#include "screens/parts/notifier/NotifierManager.h"
#include "screens/parts/startup/EnterMainViewsUtil.h"
#include "server/GameClient.h"
#include "showcase/Reaction.h"
#include "sound/BackgroundSoundManager.h"
#include "sound/SoundLoader.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/Screen.h"
#include "ui/UIAlert.h"
#include "ui/UIClosePopup.h"
#include "ui/UILock.h"
#include "ui/UIMessagePopup.h"
#include "ui/UISlide.h"
#include "ui/UISwitcher.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(CampView, exclusiveHidingSlides, helperSpeechManager, seasonPassBtnSwitcher, taleIsNewSwitcher, giftWaitsSwitcher)
METHODS(CampView, ChooseSquad, ShowQuickMenu, ShowInn, GoToPackageShop, GoToTeam, ShowSeasonPass, TouchRozo)

namespace {

/// What the camp looks and sounds like now; null for every day.
const TeamCampData* Season() {
    // Nothing is kept between calls, so scene and music each follow the time at which they are
    // asked for.
    const TeamBalanceData* data = BalanceManager::GetTeamBalanceData();
    return data ? data->GetTeamCampData(Now()) : nullptr;
}

List<String> SeasonalScene(const ScreenState&) {
    const TeamCampData* season = Season();
    return {season && !season->sceneName.empty() ? season->sceneName : String("Camp")};
}

const Screen<CampView> screen({
    .music = SoundCategory::CampView,
    .scene = SeasonalScene,
    .cover = Cover::Camp,
    .bar = Bar::Portrait,
    .ground = ScreenGround::Base,
});

/// A new company hasn't heard the companion's tale, which is where one learns to fight.
bool IsTaleNew() {
    constexpr int32_t Beginners = 2;  // whoever has come further on another device knows how
    // At level 1 or 2 the save data decides; from level 3 on the tale doesn't count as new, even
    // if it was never heard.
    return Team().level <= Beginners && !Session::Instance().TeamSaveData()->HasHeardTale();
}

using Music = BackgroundSoundManager::CategoryType;

// Answers for the camp's category alone, and gives null as well for a season that names no music
// of its own.
Ptr<AudioClip> SeasonalMusic(Music category) {
    const TeamCampData* season = category == Music::CampView ? Season() : nullptr;
    return season && !season->bgmPath.empty() ? SoundLoader::Load("Sound/BGM/" + season->bgmPath) : nullptr;
}

bool IsOfLogin(Music category) {
    return category == Music::LoginView || category == Music::LoginViewSeason2 || category == Music::LoginViewSeason3;
}

}  // namespace

/// From the road, a battle or a sign-in he comes home.
void CampView::NoteWhereFrom() {
    // Taking the value out resets it, so a change of view is counted for one startup only. At the
    // very first startup nothing has been noted yet, and isBackFromPage becomes false.
    const game::ViewType from = std::exchange(comesFrom, ViewType::NoView);
    const ScreenFacts& facts = Screens::Of(from);
    Param()->isBackFromPage = from != ViewType::NoView && facts.ground == ScreenGround::None && facts.bar != Bar::None;
    // The hook is added once and stays through OnCleanup, because it has to hear the very change
    // of view that leads back here.
    if (std::exchange(hooked, true)) return;
    ViewLoader::Instance().onBeginChangeView.Add(
        this, [this](game::ViewType last, const Ptr<ViewParam>&, game::ViewType next, const Ptr<ViewParam>&) {
        if (next == ViewType::CampView) comesFrom = last;
    });
}

void CampView::OnStartup() {
    NoteWhereFrom();
    BackgroundSoundManager& music = BackgroundSoundManager::Instance();
    // The selector is set before the fade below, so that music chosen from then on can already be
    // the season's.
    music.SetCustomMusicSelector(SeasonalMusic);
    // The login's music would otherwise be played to its end.
    if (const TeamCampData* season = Season(); season && !season->bgmPath.empty() && IsOfLogin(music.CurCategoryType()))
        music.ForceFadeOutAll(1);

    if (!std::exchange(Param()->firebaseUpdated, true)) FirebaseHelper::UpdateAll(Team());
    Switch(taleIsNewSwitcher, IsTaleNew());
    LetCompanionSpeak();
    ShowGiftButton();
    // The listener hears only of later changes, hence the direct call before it. OnCleanup removes
    // it by the same owner, this.
    AccountChanges::Instance().Told.Add(this, [this](uint32_t) { ShowGiftButton(); });
    UIQuickMenu::Preload();
    // Makes UpdateQuickMenu set the slides once, even if the menu is just as visible as it was at
    // the end of the last visit.
    forceInQuickMenuCheck = true;
    // Has to come before Arrive, which sets it to true. If a tutorial keeps Arrive from running,
    // it stays false and OnUpdate makes up for the request later.
    requestedEnterMainViews = false;
    nextArrival = EnterMainViewsUtil::NextArrivalThatCounts(Now());
    // The recovery of rewards is tried only if no tutorial is running or waiting, and its success
    // holds back the arrival just as a tutorial does.
    if (Tutorials::HasRunningOrDelayedTutorial() || Tutorials::TryRecoveryTutorialRewards(Team())) UIQuickMenu::ResetAutoOpenFlag();
    else Arrive();

    if (CampModelLocations* spots = CampModelLocations::Instance()) spots->ClearActors();
    placing.Stop();
    // The first startup passes false and gets the slow entrance; later ones with this param pass
    // true. An earlier routine is stopped first, or two of them would fill the same spots.
    placing = GetWorld().Start(*this, LoadCampModelAndPreload(std::exchange(Param()->knowsEverybody, true)));
}

/// Whoever comes back for another evening hears first where the story stands.
void CampView::LetCompanionSpeak() {
    if (!helperSpeechManager) return;
    helperSpeechManager->Startup(*Param());
    const bool isFirst = EnterMainViewsUtil::IsFirstArrival();
    // Returns after the welcome, since both Welcome and Invite store the way that a click takes,
    // and an invitation would replace the story's.
    if (const StorySoFar story = isFirst && StorySoFar::ask ? StorySoFar::ask() : StorySoFar(); !story.words.empty())
        return helperSpeechManager->Welcome(story);
    // For a beginner the tale goes before any news; the companion holds only one invitation at a
    // time.
    if (IsTaleNew()) helperSpeechManager->Invite(Localizer::LT("ui.hub.taleinvitation"), &IntroTutorial::StartTutorial);
    else if (CompanionNews news = CompanionNews::latest ? CompanionNews::latest() : CompanionNews(); !news.words.empty())
        helperSpeechManager->Invite(news.words, std::move(news.way));
}

/// It is there as long as a gift is.
void CampView::ShowGiftButton() {
    const NullContext anything;
    Switch(giftWaitsSwitcher, NotifierManager::Check({NotifierType::DailyReward}, &anything) > 0);
}

/// Who left the camp through the menu finds it open.
void CampView::Arrive() {
    const auto menu = Param()->GetMetaData<UIQuickMenu::QuickMenuType>("openQuickMenuType");
    if (menu == UIQuickMenu::QuickMenuType::None) UIQuickMenu::ResetAutoOpenFlag();
    else UIQuickMenu::Show(menu, true);
    // Hidden for now; the callback of the request below decides whether it is shown.
    Switch(seasonPassBtnSwitcher, false);
    requestedEnterMainViews = true;
    EnterMainViewsUtil::RequestEnterMainViews(false, [this] { ShowSeasonPassButton(); });
}

void CampView::ShowSeasonPassButton() {
    const bool isInSeason = SeasonPassUtil::FindSeasonOf(Team(), Now());
    if (seasonPassBtnSwitcher) seasonPassBtnSwitcher->Switch(isInSeason);
}

void CampView::OnCleanup() {
    if (helperSpeechManager) helperSpeechManager->Cleanup();
    AccountChanges::Instance().Told.RemoveAllOf(this);
    UIQuickMenu::Hide(true);
    // The routine must not go on after this, or it would place more actors on spots that have just
    // been cleared.
    placing.Stop();
    if (CampModelLocations* spots = CampModelLocations::Instance()) spots->ClearActors();
}

/// The first time they appear one by one. Who comes back finds them all as he left them.
Routine CampView::LoadCampModelAndPreload(bool comesBack) {
    // There is room for four heroes, the fourth on spot 5, because 3 and 4 belong to the companion
    // and the pet. On a first visit with a full squad the heroes come after 0, 0.1, 0.2 and 0.3
    // seconds, the companion after 0.4 and the pet after 0.5.
    constexpr int HeroSpots[] = {0, 1, 2, 5}, CompanionSpot = 3, PetSpot = 4;
    constexpr float BetweenTwo = 0.1f;
    const auto Place = [comesBack](int spot, const Ptr<ActorSchema>& schema) {
        // Looked up again for each actor, since the routine sleeps in between and the spots may be
        // gone by then.
        CampModelLocations* spots = CampModelLocations::Instance();
        Character* actor = spots ? spots->CreateActor(spot, schema) : nullptr;
        if (actor && !comesBack) actor->RenderingSystem().Dissolve("appear");
    };

    const int* spot = HeroSpots;
    // Two passes put the heroes under control first. If slots A and C are and B isn't, the order
    // is A, C, B on spots 0, 1, 2.
    for (const bool control : {true, false}) {
        const Ptr<SquadSchema> squad = Team().GetSquad(SquadSchema::MainSquadIdx);
        // Leaves only the loop over the squad; companion and pet are placed even without one.
        if (!squad) break;
        for (const auto& slot : squad->slots) {
            const Ptr<ActorSchema> hero = slot && slot->isControlActor == control ? Team().FindActor(slot->actorId) : nullptr;
            if (!hero || spot == std::end(HeroSpots)) continue;
            Place(*spot++, hero);
            if (!comesBack) co_await Seconds(BetweenTwo);
        }
    }
    Place(CompanionSpot, RozoAndPetUtil::CreateRozoActorSchema());
    if (!comesBack) co_await Seconds(BetweenTwo);
    Place(PetSpot, RozoAndPetUtil::CreatePetActorSchema());
}

void CampView::OnUpdate() {
    ViewBaseEx::OnUpdate();
    if (!IsStarted()) return;
    // Touches and the menu are handled before the check for tutorials, so they work during a
    // lesson, while invitations and arrivals wait.
    ProcessPicking();
    UpdateQuickMenu();
    if (Tutorials::HasRunningOrDelayedTutorial()) return;
    if (!lastInQuickMenu && checkInvitations) checkInvitations();
    constexpr int64_t Moment = 2000;  // the servers have to be there first
    // Whoever sits here all night hears what has begun and ended, and has his letters.
    if (const int64_t now = Now() - Moment; now >= nextArrival) {
        // Reckons from the delayed time as well. With an arrival at 10000 the condition holds from
        // 12000 on, and the search goes on from 10000, so one at 11000 isn't passed over.
        nextArrival = EnterMainViewsUtil::NextArrivalThatCounts(now);
        requestedEnterMainViews = false;
    }
    // A lesson has kept the player from hearing what is new. It may have led him away, and then he hears when he comes back.
    if (!ViewLoader::Instance().IsLoading() && !std::exchange(requestedEnterMainViews, true))
        EnterMainViewsUtil::RequestEnterMainViews(true, [this] { ShowSeasonPassButton(); });
}

void CampView::UpdateQuickMenu() {
    const UIQuickMenu* menu = UIQuickMenu::Instance();
    // Without a menu the forced check stays pending and is made up for as soon as there is one.
    if (!menu || (!forceInQuickMenuCheck && lastInQuickMenu == menu->Visible())) return;
    lastInQuickMenu = menu->Visible();
    forceInQuickMenuCheck = false;
    // Only a slide that is in while the menu is open, or out while it is closed, gets moved; one
    // that is already right isn't started again.
    for (const Ref<UISlide>& slide : exclusiveHidingSlides)
        if (slide && slide->SlideIn() == lastInQuickMenu) slide->BeginSlide(!lastInQuickMenu);
}

void CampView::ProcessPicking() {
    UISystem& ui = GetWorld().Service<UISystem>();
    if (!ui.WentDownThisFrame() || UILock::HasAnyExclusiveLock()) return;
    // The touch that went down last is the one meant. Taking the element relies on
    // WentDownThisFrame being true only while there is a touch.
    const UITouch& touch = *std::ranges::max_element(ui.Touches(), {}, &UITouch::downTime);  // others rest, or are a mouse that lies there
    const auto picked = PickingHelper::ProcessPicking(touch.position);
    if (!picked || !picked->actor) return;
    const Rozo* companion = Rozo::Instance();
    // The companion is known by the parent of the picked actor and comes before the general
    // reactions, because a touch may also offer the tale.
    if (companion && picked->actor->Object().Parent() == &companion->Object()) return TouchRozo();
    if (const auto* placed = picked->actor->Object().Get<PlacedCampCharacter>()) {
        // A placed character without a touch state stays still; it doesn't fall back to the cheer
        // below.
        if (placed->TouchState() != AnimationStateType::None) picked->actor->AnimationSystem().ChangeState(placed->TouchState());
    } else {
        React(*picked->actor, AnimationStateType::Victory1, true);
    }
}

void CampView::CheckWhenBack(Func<void(bool)> callback) {
    // With the login view in the stack the way back leads out of the session, so the player is
    // asked before the connection is cut; otherwise the popup for closing comes up.
    if (ViewLoader::Instance().HasViewInStack(ViewType::LoginView)) {
        UIMessagePopup::Show(Empty, Localizer::LT("code.campview.3"), Empty, UIMessagePopup::OwnNo, [](UIPopupResult result) {
            if (result == UIPopupResult::Yes) GameClient::Instance().Disconnect();
        });
    } else {
        UIClosePopup::Show();
    }
    // Answered at once and with false in both cases: whatever the player decides is carried out by
    // the popup, not by the caller.
    callback(false);
}

bool CampView::CanShowChatNotifictaion() const { return !UIQuickMenu::Instance() || !UIQuickMenu::Instance()->Visible(); }

void CampView::ChooseSquad() { ViewLoader::Instance().Push(ViewType::SquadView); }
void CampView::ShowQuickMenu() { UIQuickMenu::Show(UIQuickMenu::QuickMenuType::Normal, false); }
/// To all its doors, once there is more than one.
void CampView::ShowInn() {
    const auto isOpen = [](const char* way) { return UIQuickWays::WhyClosed(way).IsNull(); };
    // With both other doors closed only the scout is left, so a menu is skipped. This needs a
    // UIQuickWays on the view's own object.
    if (!isOpen("ClickSpecialQuest") && !isOpen("ClickAlchemyAndCook")) return Object().Get<UIQuickWays>()->ClickActorScout();
    UIQuickMenu::ShowGroup("clickInn");
}
void CampView::GoToPackageShop() { ViewLoader::Instance().Push(ViewType::PackageShopView); }
void CampView::GoToTeam() { ViewLoader::Instance().Push(ViewType::TeamView); }
void CampView::ShowSeasonPass() { Ways::SeasonPass(); }
void CampView::TouchRozo() {
    Rozo::DoInteraction("hi");
    if (IsTaleNew()) IntroTutorial::OfferTale();
}

}  // namespace game
