/*
 * Runs the screen of a guild's square, the player's own or one he visits. OnStartup opens the
 * stage and furnishes it, then splits: a visitor or an offline player gets a lone hero, while an
 * online member syncs the guild data first and connects only once that has succeeded. OnUpdate
 * follows the quick menu, the refresh cooldown and the regular count of people. Server answers
 * come later, so callbacks that use the view hold a Ref to it and check IsStarted first. OnCleanup
 * keeps the hero's position for the next visit, closes the stage and leaves the guild line.
 */
#include "screens/guild/GuildSquareView.h"

#include <algorithm>
#include <cstdlib>

#include "account/guild/GuildApi.h"
#include "account/modes/ArenaDescTool.h"
#include "account/progress/SeasonPassUtil.h"
#include "account/team/Session.h"
#include "account/team/TeamCache.h"
#include "account/team/TeamSaveData.h"
#include "arena/battle/LiveMoves.h"
#include "arena/battle/LiveSigns.h"
#include "arena/battle/YardStage.h"
#include "arena/chat/Chat.h"
#include "arena/net/NetworkService.h"
#include "arena/room/LobbyCommands.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/stage/GameCharacterMaker.h"
#include "battle/rules/stage/LayoutMarkers.h"
#include "battle/rules/stage/Stage.h"
#include "battle/rules/stage/StageLayout.h"
#include "battle/show/panel/UIBattleSubUi.h"
#include "battle/show/screen/PlayerController.h"
#include "battle/show/screen/TouchManager.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/EventRecords.h"
#include "data/HeroRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/tables/SceneTables.h"
#include "engine/base/PerWorld.h"
#include "engine/object/World.h"
#include "engine/ui/UISprite.h"
#include "screens/chat/ChatDirectMessage.h"
#include "screens/guild/GuildJoinView.h"
#include "screens/guild/GuildRequestUtil.h"
#include "screens/guild/GuildSquareNotice.h"
#include "screens/guild/UIGuildInfoPopup.h"
#include "screens/guild/UIGuildNoticeEditPopup.h"
#include "screens/menu/UIQuickMenu.h"
#include "screens/parts/guild/HouseThings.h"
#include "screens/parts/menu/Ways.h"
#include "screens/social/QuickMenus.h"
#include "server/GameClient.h"
#include "server/requests/GuildRequests.h"
#include "text/TimeFormatter.h"
#include "ui/OptionalParts.h"
#include "ui/Screen.h"
#include "ui/UIAlert.h"
#include "ui/UIMessagePopup.h"
#include "ui/UINoticePopup.h"
#include "ui/UISlide.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(GuildSquareView, hideForVisitation, exclusiveHidingSlides, noticeActionButtonSlide, animActionButtonSlide, rootJoystick, latency,
        quickChat, quickEmoticon, labelRefreshSquare, refreshSquareCooldownSeconds, guildInfo, animationGauge, animationDelay,
        seasonPassBtnSwitcher, switcherByVisit, switcherMayWrite, switcherCanLook)
METHODS(GuildSquareView, GoBack, ShowQuickMenu, ShowQuickGuildMenu, ShowSeasonPass, RefreshSquare, ShowGuildInfoPopup,
        ShowGuildNoticeEditPopup, PlayVictoryAnim)

namespace {

using Result = GuildSquareView::RefreshSquareResult;

/// Each kind of yard is a place of its own.
List<String> SceneOf(const ScreenState& state) {
    // The same choice as in OnStartup: the guild that was asked for, else the player's own. The
    // desert scene stands in when there is no guild, no row for its square or no scene name in
    // that row.
    const auto* param = state.Param<GuildSquareViewParam>();
    const Ptr<GuildSchema> house = param && param->guildSchema ? param->guildSchema : Team().guild;
    const GuildSquareData* square = house ? GuildApi::FindGuildSquareData(house->square) : nullptr;
    return {square && !square->sceneName.empty() ? square->sceneName : String("GuildSquare_desert_LV01")};
}
const Screen<GuildSquareView> screen({.title = "code.uitopbar.38",
                                      .music = SoundCategory::GuildSquareView,
                                      .scene = SceneOf,
                                      .cover = Cover::Plaza,
                                      .bar = Bar::None,
                                      .ground = ScreenGround::Base,
                                      .keepsLines = true});

PerWorld<int64_t> lastRefresh;  // outlives the screen
NS_Guild* Line() { return NetworkServiceManager::Find<NS_Guild>(); }

void Slide(const Ref<UISlide>& slide, bool in) {
    // Compared with the present direction first, so that asking twice for the same one doesn't
    // start the slide again.
    if (slide && slide->SlideIn() != in) slide->BeginSlide(in);
}

}  // namespace

bool GuildSquareView::IsOurSquare() const {
    // The player's own id must be valid before it is compared, so two ids that are equal but
    // invalid don't pass for one guild.
    return Param() && Param()->guildSchema && GuildApi::IsValidObjectId(Team().guildId.View()) &&
           Param()->guildSchema->_id == Team().guildId;
}
bool GuildSquareView::CanShowChatNotifictaion() const { return !UIQuickMenu::Instance() || !UIQuickMenu::Instance()->Visible(); }

void GuildSquareView::ResetPrivateVariables() {
    _lastInQuickMenu = false;
    _isTouchHoldingNotice = false;
    // No text written yet: a first remainder of 0 then counts as a change and gets its label.
    _labelRefreshSquareSec = -1;
    // The first count waits out its pause from here, as the sync at startup already fetches
    // members and applicants.
    _lastCount = GetWorld().Clock().time;
    _hasSomebodyMoved = false;
    // So far back that the victory button is ready at once and its gauge empty.
    _lastAnimationTime = -1e9;
}

// ---- coming and going ----

void GuildSquareView::OnStartup() {
    // This has to come before IsOurSquare and Furnish, which both read the guild from the param.
    if (!Param()->guildSchema && Team().guild) TakeOwnSquare();  // whoever asks for none comes home
    YardStage::Open(GameModeType::GuildSquare, *this, rootJoystick);
    UIQuickMenu::Preload();
    SDK::Chat::LeaveFromRoomOfType(ChatRoomType::Custom);

    const bool isOurs = IsOurSquare();
    for (const Ref<GameObject>& object : hideForVisitation) game::Show(object, isOurs);
    Switch(switcherByVisit, !isOurs);
    Furnish();
    Switch(seasonPassBtnSwitcher, isOurs && SeasonPassUtil::FindSeasonOf(Team(), Now()));

    for (const auto& words : {quickChat, quickEmoticon})
        if (words && isOurs) words->Init({});
    if (isOurs) HearTouches();
    // Taken off before it is added, so that a view started again doesn't hear each message twice.
    ChatDirectMessage::atDoor.RemoveAllOf(this);
    if (isOurs) ChatDirectMessage::atDoor.Add(this, [this](ChatDirectMessage::MessageType) { _hasSomebodyMoved = true; });
    if (!isOurs || !Session::Instance().IsOnlineMode) return EnterAlone();
    // The menu asked for opens without waiting for the server's answer.
    const auto menu = Param()->GetMetaData<UIQuickMenu::QuickMenuType>("openQuickMenuType");
    if (menu != UIQuickMenu::QuickMenuType::None) UIQuickMenu::Show(menu, true);
    SyncSquare([self = Ref(this)](Result result) {
        // SuccessWithSceneChange stops here, too: a new square view is on its way then, and
        // connects from its own OnStartup.
        if (!self || !self->IsStarted() || result != Result::Success) return;
        self->Connect();
        self->TellOfLeases();
    });
}

void GuildSquareView::EnterAlone() {
    Character* hero = YardStage::AddOwnHero();
    // OnCleanup stored this position when the player last left, so he comes back to the same spot.
    // Without one he stays where AddOwnHero put him.
    if (hero && Param()->startupPos) hero->SetPosition(*Param()->startupPos);
}
void GuildSquareView::Connect() {
    NS_Guild::Connect(Team().guild->square, [self = Ref(this)](NS_Guild* line, Arena::ResultCode result) {
        if (!self || !self->IsStarted()) return;
        // A null line means the connection failed: the player is told why, and closing the message
        // takes him back.
        if (!line)
            return void(UIMessagePopup::Show(Localizer::LTFormat("code.guildsquareview.1", ArenaDescTool::BuildErrorMsg(result)),
                                             [](UIPopupResult) { ViewLoader::Instance().BackToPrev(); }));
        // Listening starts before the square is entered, so that nobody who leaves after that is
        // missed. The flag only shortens the wait in CountPeople; it sends nothing itself.
        ActorManager::Instance().ActorDestroyed.Add(self.Get(), [self] { self->_hasSomebodyMoved = true; });
        if (self->latency) self->latency->Init({.name = "UIBattleNetworkLatency", .form = ArenaNet::AtGuild});
        line->GetCommand<ArenaNet::EnterGuildSquare>().Execute();
    });
}

void GuildSquareView::OnCleanup() {
    if (ActorManager::HasInstance()) ActorManager::Instance().ActorDestroyed.RemoveAllOf(this);
    const IActor* hero = PlayerController::HasInstance() ? PlayerController::Instance().ControlActor() : nullptr;
    // Read before YardStage::Close below, while the hero can still be asked where he stands.
    if (hero) Param()->startupPos = hero->Position();
    if (_notice) _notice->Object().Destroy();
    if (TouchManager::HasInstance()) {
        TouchManager::Instance().TouchStart.RemoveAllOf(this);
        TouchManager::Instance().TouchEnd.RemoveAllOf(this);
    }
    _ornamentActors.clear();
    UIQuickMenu::Hide(true);
    YardStage::Close(*this);
    // Connect isn't called on a visit or offline, so the line may be missing or down here.
    if (NS_Guild* line = Line(); line && line->IsConnected()) line->GetCommand<ArenaNet::LeaveGuildSquare>().Request();
}

// ---- what stands there ----

void GuildSquareView::Furnish() {
    // Furnish runs at startup and again after each sync that stays in the same square. Both setups
    // below first remove what they made before, so nothing stands there twice.
    if (guildInfo && Param()->guildSchema) guildInfo->SetSource(Param()->guildSchema);
    SetupOrnaments();
    SetupNotice();
}

/// What has no picture, no place here, or has had its time is left out.
void GuildSquareView::SetupOrnaments() {
    for (const Ref<IActor>& actor : _ornamentActors)
        if (actor) actor->DestroyActor(0);
    _ornamentActors = Empty;
    const Stage* stage = Stage::Instance();
    const Ptr<GuildSquareSchema>& plan = Param()->guildSquareSchema;
    // The old ornaments are gone by now, so a square without a plan or layout stays empty.
    if (!plan || !stage || !stage->Layout()) return;
    for (const auto& place : plan->places) {
        // Type 0 marks a place where nothing has been put.
        if (!place || place->type == 0) continue;
        const int64_t expiry = GuildApi::GetGuildOrnamentExpireTime(Param()->guildSchema.get(), place->type);
        const GuildOrnamentConfig* config = GuildOrnamentConfigTable::GetGuildOrnamentConfig(place->type);
        const GuildSquarePoint* point = stage->Layout()->GetGuildSquarePoint(place->id);
        if (!config || !point || GuildApi::IsExpired(expiry, Now())) continue;
        const auto& races = ActorRows().FindRaceDatasByModelName(config->modelName.View());
        if (races.empty()) continue;
        GameCharacterCreateParam param;
        param.type = ActorType::Npc;
        param.schema = std::make_shared<ActorSchema>();
        // Several rows may share one model name; the first gives the race.
        param.schema->race = races[0]->type;
        param.schema->level = param.schema->grade = 1;
        param.pos = point->Object().Position();
        // A point one unit away, turned about the upright axis by 180 - rot degrees: rot 180 looks
        // along +z, rot 0 along -z.
        param.lookPos = *param.pos + Rotate(AxisAngle({0, 1, 0}, float(180 - place->rot)), {0, 0, 1});
        param.teamFlag = TeamFlagType::Red;
        param.hpBarType = HpBarType::None;
        param.useAI = param.firstCreated = false;
        // An ornament is scenery made from an actor: it can't be aimed at or killed, and others
        // have to walk around it.
        param.cantBeTarget = param.isImmortal = param.isNavMeshObstacle = true;
        param.body = [config](GameObject& figure) -> Character& {
            figure.SetLocalScale(config->scale);  // as broad as it looks, it stands in the way
            return figure.Add<Character>();
        };
        if (Character* actor = GameCharacterMaker::Create(param)) _ornamentActors.push_back(actor);
    }
}

/// An ornament that is lent goes without a sound: once a day the house hears of one that is about to go, or has just gone.
void GuildSquareView::TellOfLeases() const {
    constexpr int64_t Near = 5 * PlanSchemaUtil::OneDay;
    const Ptr<GuildSquareSchema>& plan = Param()->guildSquareSchema;
    TeamSaveData* seen = Session::Instance().TeamSaveData();
    if (!plan || !seen || !seen->ShouldTellOfLeases()) return;
    const int64_t now = Now();
    int32_t ornament = 0;
    int64_t left = Near;
    for (const auto& place : plan->places) {
        // An empty place or a thing without an end gives 0 and is passed over by the next line.
        const int64_t end = place && place->type != 0 ? HouseThing{HouseThing::Ornament, place->type}.ExpireTime() : 0;
        // The end nearest to now wins, ahead or past, and left starts at five days as the limit.
        // Say one ends in 3 days: left becomes 3 days. One that ended 4 days ago is then passed
        // over, but one that ended a day ago takes its place with left at minus one day.
        if (end <= 0 || std::abs(end - now) >= std::abs(left)) continue;
        ornament = place->type;
        left = end - now;
    }
    if (ornament == 0) return;
    // Marked only once there is something to tell, so a look that finds nothing doesn't use up the
    // day's message.
    seen->DisableLeaseNoticeToday();
    const String name = HouseThing{HouseThing::Ornament, ornament}.Name();
    // An end that falls exactly on now counts as gone.
    if (left > 0) UIAlert::Tell("ui.guild.goessoon", name, TimeFormatter::GetSpecifiedTimeString(left, 1));
    else UIAlert::Tell("ui.guild.wentback", name);
}

/// A visitor sees the board, but what stands on it isn't for him.
void GuildSquareView::SetupNotice() {
    if (_notice) _notice->Object().Destroy();
    // The board object with its balloon is made only in the player's own square. Create may still
    // give null, when the config has no row for this kind of square.
    _notice = IsOurSquare() ? GuildSquareNoticeObject::Create(GetWorld(), Param()->guildSchema->square) : nullptr;
    if (!_notice) return;
    _notice->ShowHideSpeech.Add(this, [this](bool isThere) {
        // Judged anew at each coming and going, and before the menu check, so the switch is right
        // even if the menu is open.
        Switch(switcherMayWrite, UIGuildNoticeEditPopup::MayWrite());
        // The slides stay away while the menu is open; UpdateQuickMenu sets them from IsRead when
        // it closes.
        if (_lastInQuickMenu) return;
        Slide(noticeActionButtonSlide, isThere);
        Slide(animActionButtonSlide, !isThere);
    });
}

/// Whoever touches the board from afar may write on it, too, unless the finger leads him away.
void GuildSquareView::HearTouches() {
    TouchManager& touches = TouchManager::Instance();
    touches.TouchStart.Add(this, [this](const CustomInput& touch) { _isTouchHoldingNotice = _notice && _notice->IsUnder(touch.position); });
    touches.TouchEnd.Add(this, [this](const CustomInput& touch) {
        // The touch must both start and end on the board. The flag is cleared wherever the finger
        // lifts, and OnUpdate clears it earlier once the player tries to move.
        if (std::exchange(_isTouchHoldingNotice, false) && _notice && _notice->IsUnder(touch.position)) ShowGuildNoticeEditPopup();
    });
}

// ---- looking again ----

void GuildSquareView::TakeOwnSquare() {
    // Both callers check Team().guild first; the next line reads through it.
    Param()->guildSchema = Team().guild;
    Param()->guildSquareSchema = GuildApi::FindGuildSquare(Team().guildSquares, Team().guild->square);
}

void GuildSquareView::SyncSquare(Func<void(Result)> callback) {
    // Each way out of here and of the answer below ends in the callback, so a caller can rely on
    // hearing a result.
    if (!IsOurSquare()) return callback(Result::Unavailable);
    using enum GuildSyncUnit;
    const auto units =
        Basic | Mark | Square | Ornaments | Achievement | Member | Position | Applicant | Raid | GuildShop | GuildMail | CurrSquareSchema;
    // The square type is noted before the request, as the answer is compared with it to see
    // whether the guild has moved.
    GuildRequestUtil::RequestSync(units, [self = Ref(this), before = Param()->guildSchema->square, callback](auto result) {
        using enum GuildRequestUtil::GuildSyncResult;
        if (!self || !self->IsStarted() || result == BannedAndBackToCamp) return callback(Result::Error);
        // A sync that worked but leaves the player without a guild ends here as well: there is no
        // square of his own to show any more.
        if (result != GuildRequestUtil::GuildSyncResult::Success || !game::Team().guild) {
            UINoticePopup::Show(Localizer::LT("code.guildsquareview.7"),
                                [](UIPopupResult) { UIQuickMenu::LoadBaseView(game::ViewType::CampView, nullptr); });
            return callback(Result::Error);
        }
        if (game::Team().guild->square == before) {
            self->TakeOwnSquare();
            self->Furnish();
            return callback(Result::Success);
        }
        GuildViewUtil::ShutdownNSGuild();  // the house has moved: so does everybody who looks again
        // The new view gets the fresh guild, from which SceneOf picks the new scene. It is pushed
        // on top of the adventure view if the stack holds one, else on the camp.
        const auto base =
            ViewLoader::Instance().HasViewInStack(game::ViewType::AdventureView) ? game::ViewType::AdventureView : game::ViewType::CampView;
        ViewLoader::Instance().ProcessQueue(
            {ViewStackUpdaterCreator::BackTo(base),
             ViewStackUpdaterCreator::Push(game::ViewType::GuildSquareView,
                                           std::make_shared<GuildSquareViewParam>(game::Team().guild, game::Team().guildSquares))},
            Unasked());
        callback(Result::SuccessWithSceneChange);
    });
}

/// Others move in and out, and knock. Whoever goes away from the yard may have moved out just now.
void GuildSquareView::CountPeople() {
    constexpr double Pause = 60, ShortPause = 10;  // seconds: the server isn't asked for each one of a crowd
    const double now = GetWorld().Clock().time;
    // With the last count at 100 seconds the next comes at 160, or at 110 if somebody has moved;
    // ten who leave in between cost one request.
    if (!IsOurSquare() || now < _lastCount + (_hasSomebodyMoved ? ShortPause : Pause)) return;
    _lastCount = now;
    // Cleared before the request goes out, so that a move during the wait counts for the next
    // round. A failed count isn't repeated before its pause is over, either.
    _hasSomebodyMoved = false;
    using enum GuildSyncUnit;
    const GameClient::Glance glance;
    GuildRequestUtil::RequestSync(Basic | Member | Applicant, [self = Ref(this)](auto result) {
        if (!self || !self->IsStarted() || result != GuildRequestUtil::GuildSyncResult::Success || !self->guildInfo) return;
        self->guildInfo->SetSource(game::Team().guild);
    });
}

void GuildSquareView::RefreshSquare() {
    if (GuildJoinViewContextJoin::CalcRemainCooldownSeconds(*lastRefresh, TimeUtil::GetCurrentClientTick(), refreshSquareCooldownSeconds) >
        0)
        return UIAlert::Refuse("code.guildsquareview.3");
    SyncSquare([](Result result) {
        // Only a success starts the cooldown; after an error the player may try again at once. The
        // time is kept outside the view, since a change of scene replaces the view that asked.
        if (result == Result::Success || result == Result::SuccessWithSceneChange) *lastRefresh = TimeUtil::GetCurrentClientTick();
    });
}
void GuildSquareView::UpdateRefreshLabel() {
    const int32_t left =
        GuildJoinViewContextJoin::CalcRemainCooldownSeconds(*lastRefresh, TimeUtil::GetCurrentClientTick(), refreshSquareCooldownSeconds);
    // OnUpdate comes here each frame, but the text is built only when the number of seconds has
    // changed.
    if (!labelRefreshSquare || std::exchange(_labelRefreshSquareSec, left) == left) return;
    Switch(switcherCanLook, left == 0);
    // The formatter is given milliseconds: 30 seconds left go in as 30000, widened to 64 bits
    // before the multiplication.
    Write(labelRefreshSquare,
          left == 0 ? Localizer::LT("code.guildsquareview.5")
                    : Localizer::LTFormat("code.guildsquareview.4", TimeFormatter::GetSpecifiedTimeString(int64_t(left) * 1000, 4)));
}

// ---- each frame ----

void GuildSquareView::OnUpdate() {
    ViewBaseEx::OnUpdate();
    if (!IsStarted()) return;
    UpdateQuickMenu();
    UpdateRefreshLabel();
    if (Session::Instance().IsOnlineMode) CountPeople();
    if (PlayerController::HasInstance() && PlayerController::Instance().IsTryingMove()) _isTouchHoldingNotice = false;
    const float since = float(GetWorld().Clock().time - _lastAnimationTime);
    // Full right after the animation and empty when it may be played again: with a delay of 3, 1.5
    // seconds give 0.5. The clamp takes care of the huge span before the first one.
    if (animationGauge) animationGauge->SetFillAmount(1 - std::clamp(since / animationDelay, 0.0f, 1.0f));
}
void GuildSquareView::UpdateQuickMenu() {
    const UIQuickMenu* menu = UIQuickMenu::Instance();
    const bool isOpen = menu && menu->Visible();
    // Only opening and closing matter here. In between, the slides are left to the board's
    // ShowHideSpeech.
    if (std::exchange(_lastInQuickMenu, isOpen) == isOpen) return;
    for (const Ref<UISlide>& slide : exclusiveHidingSlides) Slide(slide, !isOpen);
    for (const auto& words : {quickChat, quickEmoticon})
        if (words) words->SetToggleFold(false);
    // The player may have come to the board or left it while the menu was open, so the present
    // state is asked for instead of restoring the old one.
    const bool isReading = _notice && _notice->IsRead();
    Slide(noticeActionButtonSlide, !isOpen && isReading);
    Slide(animActionButtonSlide, !isOpen && !isReading);
}

// ---- the buttons ----

void GuildSquareView::GoBack() { ViewLoader::Instance().BackToPrev(); }
void GuildSquareView::ShowQuickMenu() { UIQuickMenu::Show(UIQuickMenu::QuickMenuType::Normal, false); }
void GuildSquareView::ShowQuickGuildMenu() { UIQuickMenu::Show(UIQuickMenu::QuickMenuType::GuildSquare, false); }
void GuildSquareView::ShowGuildNoticeEditPopup() { UIGuildNoticeEditPopup::Show(nullptr); }

void GuildSquareView::ShowSeasonPass() { Ways::SeasonPass(); }

void GuildSquareView::ShowGuildInfoPopup() {
    if (Param()->guildSchema) UIGuildInfoPopup::ShowOf(Param()->guildSchema->_id);
}

void GuildSquareView::PlayVictoryAnim() {
    const double now = GetWorld().Clock().time;
    NS_Guild* line = Line();
    // The hero is looked up only when there is a line and the delay has run out; failing any of
    // these, the press does nothing.
    const IActor* own = line && now - _lastAnimationTime >= animationDelay ? LiveSigns::OwnHero() : nullptr;
    if (!own) return;
    line->GetCommand<ArenaNet::ChangeAnimationState>().Request(*own, AnimationStateType::Victory1);
    // Set only after a request was made, so a press that came to nothing doesn't start the delay.
    _lastAnimationTime = now;
}

}  // namespace game
