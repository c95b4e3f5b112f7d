/*
 * Covers the way into an arena battle. A chooser picks the screen by game mode; Begin listens to
 * the game and covers the view, End enters the game once loading is done, and the screen closes
 * when the battle starts, entry fails or the connection is lost. The game may start before or
 * after loading ends, so _done, _isLate, _hasEntered and _closed record what has already happened.
 * The classes for each mode change how the view is covered and uncovered, what is written
 * meanwhile, and what a latecomer is asked.
 */
#include "arena/ArenaLoadingScreens.h"

#include "account/hero/ActorSchemaUtil.h"
#include "account/modes/ArenaDescTool.h"
#include "account/modes/ResultCode.h"
#include "account/team/Session.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/ActorSystem.h"
#include "battle/rules/stage/BattleViewParam.h"
#include "battle/show/camera/CameraController.h"
#include "data/ArenaGameRecords.h"
#include "data/HeroRecords.h"
#include "data/LayoutRecords.h"
#include "data/TeamRecords.h"
#include "data/tables/TextureTables.h"
#include "engine/app/Application.h"
#include "engine/base/Hook.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/text/Format.h"
#include "engine/ui/UICamera.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIBlockerManager.h"
#include "ui/UILoader.h"
#include "ui/UIMessagePopup.h"
#include "ui/UIScreenFade.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(LoadingScreenContextArena, root, labelMsg)
MAY_LACK(LoadingScreenContextArena, root, labelMsg)
MEMBERS(LoadingScreenContextDominion, blueTeam, redTeam)
MEMBERS(LoadingScreenContextDuel)
MEMBERS(LoadingScreenContextRaid)
MEMBERS(LoadingScreenContextWorldBoss)
MEMBERS(UIDominionLoadingScreenEntryInfo, labelTeamName, labelBattlePower, labelLoadingProgress, texActorPort, texTier)

namespace {

const Fills chooser([] {
    LoadingScreen::AddChooser([](const LoadingScreen::Change& change) -> LoadingScreenContext* {
        const auto* battle = dynamic_cast<const BattleViewParam*>(change.viewParam.get());
        if (change.targetViewType != ViewType::BattleView || !battle) return nullptr;
        // The mode name completes the prefab path, so Duel loads LoadingScreenContextDuel. For
        // other modes the chooser returns null and offers no screen.
        const char* mode = battle->modeType == GameModeType::Dominion    ? "Dominion"
                           : battle->modeType == GameModeType::Duel      ? "Duel"
                           : battle->modeType == GameModeType::Raid      ? "Raid"
                           : battle->modeType == GameModeType::WorldBoss ? "WorldBoss"
                                                                         : nullptr;
        GameObject* made = mode ? UILoader::Instantiate(std::string("Ui/Prefab/LoadingScreen/LoadingScreenContext") + mode) : nullptr;
        return made ? made->GetInChildren<LoadingScreenContext>(true) : nullptr;
    });
});

void GoBack(UIPopupResult) {
    if (ViewLoader::Instance().IsLoading()) return;  // on the way to another page, which has closed the question
    if (*IArenaGame::current) (*IArenaGame::current)->Leave();
    else ViewLoader::Instance().BackToPrev(Unasked());
}

}  // namespace

// ---- the way of all of them ----

void LoadingScreenContextArena::Begin(Func<void()> startLoad, float transitionDuration) {
    if (IArenaGame* game = *IArenaGame::current) {
        // Late means that the game started before End was called: a start at 40 percent of loading
        // sets _isLate, and End then goes through OnLate instead of entering directly.
        game->GameStarted.Add(this, [this] {
            _isLate = !_done;
            if (_hasEntered) Close();  // whoever isn't in it yet still needs its state
            OnGameStarted();
        });
        game->Disconnected.Add(this, [this] { Close(); });
    }
    Cover(std::move(startLoad), transitionDuration);
}

void LoadingScreenContextArena::Cover(Func<void()> startLoad, float transitionDuration) {
    Show(root, false);
    _screenFade = UIScreenFade::Create(UIScreenFade::Type::Simple, true);
    if (!_screenFade) return startLoad();
    _screenFade->SetBgTexture(LoadingScreenBgTable::Instance().GetTexture(LoadingScreenBgTable::Place::Void));
    // The load begins even if this screen is gone by the time it is dark, because the view change
    // depends on it. Only showing root needs the screen.
    _screenFade->FadeOut([self = Ref<LoadingScreenContextArena>(this), startLoad] {
        if (self && self->root) self->root->SetActive(true);
        startLoad();
    }, transitionDuration);
}

void LoadingScreenContextArena::End() {
    _done = true;
    // Without a game, or after a disconnect during loading, there is nothing left to enter. A
    // repeated Close does nothing.
    if (!*IArenaGame::current || _closed) return Close();
    if (!_isLate) return Enter();
    // The answer may come long afterwards, from a popup, so the screen is held by a Ref and
    // checked again.
    OnLate([self = Ref<LoadingScreenContextArena>(this)](bool goesIn) {
        if (self) goesIn ? self->Enter() : self->Close();
    });
}

// Entering takes two answers, first the world info and then the entry itself. The screen may close
// or the game may vanish before either arrives, so each callback looks again instead of relying on
// what held before.
void LoadingScreenContextArena::Enter() {
    if (_closed) return;
    (*IArenaGame::current)->GetWorldInfo([self = Ref<LoadingScreenContextArena>(this)](Arena::ResultCode result) {
        if (!self || self->_closed) return;
        IArenaGame* now = *IArenaGame::current;
        if (result != Arena::ResultCode::Ok || !now) {
            self->OnRefused(result);
            return self->Close();
        }
        const Arena_GameInfo* info = now->GameInfo();
        // Read before EnterGame, which could change the state. Only a game in Ready still has a
        // start to wait for; in any other state the screen closes right after the entry is
        // requested.
        const bool waits = info && info->state == int32_t(IArenaGame::State::Ready);
        // Set before EnterGame, so that a start arriving during that call already closes the
        // screen.
        self->_hasEntered = true;
        // TellsWhenTooLate is asked now because the screen may be destroyed before the answer
        // comes. Entered then runs without it, and only Close needs self.
        now->EnterGame([self, tells = self->TellsWhenTooLate()](Arena::ResultCode entered) {
            Entered(entered, tells);
            if (self && entered != Arena::ResultCode::Ok) self->Close();  // else it would wait for a battle without this player
        });
        if (self && !waits) self->Close();
    });
}

// The entry can succeed after the player has moved on to another view. The popup says so, and
// closing it runs GoBack.
void LoadingScreenContextArena::Entered(Arena::ResultCode result, bool tellsWhenTooLate) {
    if (result == Arena::ResultCode::Ok && tellsWhenTooLate && ViewLoader::Instance().CurrentViewType() != ViewType::BattleView)
        UIMessagePopup::Show(Localizer::LT("code.loadingscreencontextraid.3"), GoBack);
}

void LoadingScreenContextArena::Close() {
    // Start, disconnect, refusal and End can each lead here; the exchange lets Uncover run only
    // once.
    if (std::exchange(_closed, true)) return;
    Uncover();
}
// Lowers the camera of the fade so that a popup can be seen and answered while the view stays
// covered.
void LoadingScreenContextArena::LetPopupsThrough() {
    constexpr int BelowPopups = 1;
    if (UICamera* camera = _screenFade ? _screenFade->Object().GetInParent<UICamera>() : nullptr) camera->order = BelowPopups;
}
void LoadingScreenContextArena::Uncover() {
    if (_screenFade) _screenFade->FadeIn(nullptr);
    Object().Destroy();
}

// The pointer belongs to the game info, so use it at once and don't keep it. It is null without a
// game or when this team has no entry.
Arena_GameEntryInfo* LoadingScreenContextArena::MyEntry() {
    const Arena_GameInfo* info = *IArenaGame::current ? (*IArenaGame::current)->GameInfo() : nullptr;
    if (!info) return nullptr;
    for (const auto& entry : info->entries)
        if (entry && entry->id == Team()._id) return entry.get();
    return nullptr;
}

void LoadingScreenContextArena::ReportProgress(float progress) {
    // Cut to whole percent: 0.456 becomes 45, and 0.459 after it reports nothing, which keeps the
    // number of messages down.
    const int32_t percent = int32_t(progress * 100);
    Arena_GameEntryInfo* mine = MyEntry();
    if (!mine || mine->loadingProgress == percent) return;
    mine->loadingProgress = percent;
    // Offline, only the local entry changes. A found entry implies a current game, so the pointer
    // needs no further check.
    if (Session::Instance().IsOnlineMode) (*IArenaGame::current)->UpdateLoadingProgress(percent);
}

// Bots aren't counted. With three players and two here, the text shows 2 and 3; a single player
// who isn't here yet gets the aloneKey text. If all are here, the first message wins.
void LoadingScreenContextArena::ShowWhoIsHere(bool (*isHere)(const Arena_GameEntryInfo&), const char* aloneKey) {
    const Arena_GameInfo* info = *IArenaGame::current ? (*IArenaGame::current)->GameInfo() : nullptr;
    if (!labelMsg || !info) return;
    int32_t players = 0, here = 0;
    for (const auto& entry : info->entries) {
        if (!entry || entry->isBot) continue;
        ++players;
        here += isHere(*entry);
    }
    if (here >= players) labelMsg->SetText(Localizer::LT("code.loadingscreencontextraid.2"));
    else if (players >= 2) labelMsg->SetText(Format(Localizer::LT("code.loadingscreencontextraid.1"), here, players));
    else labelMsg->SetText(Localizer::LT(aloneKey));
}

// ---- each of them ----

void LoadingScreenContextDominion::Cover(Func<void()> startLoad, float) {
    UIBlockerManager::HoldFor(*this);
    const Arena_GameInfo* info = *IArenaGame::current ? (*IArenaGame::current)->GameInfo() : nullptr;
    const auto fill = [&](const auto& widgets, TeamFlagType team) {
        // The position in the entries is kept from one widget to the next. With entries Blue, Red,
        // Blue, two blue widgets get entries 0 and 2. Widgets left over are hidden, and a missing
        // widget uses up no entry.
        size_t next = 0;
        for (const auto& widget : widgets) {
            while (info && next < info->entries.size() && info->entries[next]->teamFlag != int32_t(team)) ++next;
            const bool isPlayer = info && next < info->entries.size();
            if (!widget) continue;
            widget->Object().SetActive(isPlayer);
            if (isPlayer) widget->SetSource(std::make_shared<UIDominionLoadingScreenEntryInfoSource>(info->entries[next++]));
        }
    };
    // As in the battle: one's own side is the blue one, whoever looks.
    const Arena_GameEntryInfo* own = MyEntry();
    const bool isExchanged = own && own->teamFlag == int32_t(TeamFlagType::Red);
    fill(blueTeam, isExchanged ? TeamFlagType::Red : TeamFlagType::Blue);
    fill(redTeam, isExchanged ? TeamFlagType::Blue : TeamFlagType::Red);
    // Measured in unscaled time, so a slowed or stopped game clock doesn't hold back the load.
    GetWorld().GetTweens().After(this, 0.1f, std::move(startLoad), TweenClock::Unscaled);
}

/// From the teams to the battle through the dark.
void LoadingScreenContextDominion::Uncover() {
    UIBlockerManager::ReleaseFor(*this);
    const Ref<UIScreenFade> dark = UIScreenFade::Create(UIScreenFade::Type::Empty, true);
    if (!dark) return Object().Destroy();
    // The screen is destroyed only once it is dark, so the change isn't seen. If no fade can be
    // made, it goes at once.
    dark->FadeOut([self = Ref<LoadingScreenContextDominion>(this), dark] {
        if (self) self->Object().Destroy();
        // This object is gone by now, so the world is reached through the application and the
        // delay hangs on the fade, which then lifts itself.
        Application::Instance()->GetWorld().GetTweens().After(dark.Get(), 0.5f, [dark] { dark->FadeIn(nullptr, 0.1f); },
                                                              TweenClock::Unscaled);
    }, -1);
}

// Here a player counts as present at 100 percent progress, while the raid counts those who have
// entered.
void LoadingScreenContextDuel::OnUpdate() {
    ShowWhoIsHere([](const Arena_GameEntryInfo& entry) { return entry.loadingProgress >= 100; }, "code.loadingscreencontextduel.1");
}

void LoadingScreenContextRaid::Cover(Func<void()> startLoad, float transitionDuration) {
    Write(labelMsg, Localizer::LT("code.loadingscreencontextraid.6"));
    LoadingScreenContextArena::Cover(std::move(startLoad), transitionDuration);
}
void LoadingScreenContextRaid::SetProgress(float progress) {
    Write(labelMsg, Format(Localizer::LT("code.loadingscreencontextraid.8"), progress));
}
// Until loading is done the label belongs to SetProgress; afterwards the head count takes it over.
void LoadingScreenContextRaid::OnUpdate() {
    if (IsLoaded()) ShowWhoIsHere([](const Arena_GameEntryInfo& entry) { return entry.isEntered; }, "code.loadingscreencontextraid.4");
}
// Enter closes the screen right after this, so the popup's callback is a free function that
// doesn't need it.
void LoadingScreenContextRaid::OnRefused(Arena::ResultCode result) {
    UIMessagePopup::Show(Format(Localizer::LT("code.loadingscreencontextraid.7"), ArenaDescTool::BuildErrorMsg(result)), GoBack);
}
void LoadingScreenContextRaid::OnLate(Func<void(bool)> decide) {
    // Must come before the popup, which would otherwise lie under the cover.
    LetPopupsThrough();
    UIMessagePopup::Show(Empty, Localizer::LT("code.loadingscreencontextraid.9"), Empty, UIMessagePopup::OwnNo,
                         [decide](UIPopupResult result) {
        // The decision goes first: a refusal closes this screen, and only then does GoBack leave
        // the game.
        decide(result == UIPopupResult::Yes);
        if (result != UIPopupResult::Yes) GoBack(result);
    });
}

/// He stands far off, and nobody can do anything yet: as long as he greets, one sees him.
static Routine WatchGreeting(Ref<IActor> boss) {
    // False as soon as the camera or the boss is gone, or something else has taken the camera's
    // target.
    const auto isWatched = [boss] {
        const CameraController* camera = CameraController::Instance();
        return camera && boss && camera->ForcedCameraTarget == &boss->Object();
    };
    if (CameraController* camera = CameraController::Instance()) camera->ForcedCameraTarget = &boss->Object();
    do co_await NextFrame();
    while (isWatched() && boss->AnimationSystem().CurState() == AnimationStateType::Action1);
    // Cleared only while it still points to the boss, so a target set by others in the meantime
    // stays.
    if (isWatched()) CameraController::Instance()->ForcedCameraTarget = nullptr;
}

void LoadingScreenContextWorldBoss::OnGameStarted() {
    // Whoever is still loading skips the greeting.
    if (!IsLoaded() || !ActorManager::HasInstance()) return;
    IActor* boss = ActorManager::Instance().FindActorByFilter([](const IActor& one) { return one.ActorName == "$boss"; });
    if (!boss) return;
    boss->AnimationSystem().ResetState(AnimationStateType::Action1, 0);
    for (const Ref<IActor>& guest : ActorManager::Instance().Actors())
        if (guest && guest->ActorType == ActorType::Hero) guest->LookAt(boss->Position(), false);
    // Runs on the boss and not on this screen, which may already have been closed by the same
    // start event.
    boss->GetWorld().Start(*boss, WatchGreeting(boss));
}

// ---- a player ----

void UIDominionLoadingScreenEntryInfo::OnRefresh() {
    const auto source = Source();
    if (!source || !source->entryInfo || !source->entryInfo->actorInfo) return;
    const Arena_GameEntryInfo& entry = *source->entryInfo;
    if (labelTeamName) labelTeamName->SetPlainText(entry.teamName);
    if (labelBattlePower) labelBattlePower->SetText(Format("{0:N0}", ActorSchemaUtil::CalcBattlePower(*entry.actorInfo, 0, 15)));
    if (texActorPort) texActorPort->SetPicture(IllustTable::Instance().GetTexture(entry.actorInfo->race, entry.actorInfo->costume));
    if (texTier) texTier->SetPicture(DominionTierTextureTable::Instance().GetTexture(entry.tier));
}
// Read on each update because loadingProgress changes inside the shared entry, without a new
// source being set.
void UIDominionLoadingScreenEntryInfo::OnUpdate() {
    if (const auto source = Source(); labelLoadingProgress && source && source->entryInfo)
        labelLoadingProgress->SetText(std::to_string(source->entryInfo->loadingProgress) + "%");
}

}  // namespace game
