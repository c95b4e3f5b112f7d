/*
 * Runs the screen of a great boss's season, from asking the server about it to opening or joining
 * a room. OnStartup shows a likely boss from the tables, then Enter asks the server, and Init
 * takes the answer, picks a degree and fills the rest. Later changes of degree go through
 * SetDegree, which redraws what depends on it. Until the answer comes _worldBoss is null, so
 * Season() can be null as well. At each reset of victories a timer calls Enter again, so Init must
 * also work on a view that is already filled.
 */
#include "screens/boss/WorldBossView.h"

#include <algorithm>

#include "account/hero/ActorDescTool.h"
#include "account/modes/ArenaDescTool.h"
#include "account/modes/WorldBossRules.h"
#include "account/team/Session.h"
#include "account/team/TeamCache.h"
#include "account/team/TeamSaveData.h"
#include "arena/net/NetworkService.h"
#include "arena/room/RoomCommands.h"
#include "core/TimeUtil.h"
#include "data/ArenaGameRecords.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/GameType.h"
#include "data/GuildRecords.h"
#include "data/PlanRecords.h"
#include "data/RecordLists.h"
#include "data/TeamRecords.h"
#include "data/TimeEventSystem.h"
#include "data/tables/IconTables.h"
#include "data/tables/TextureTables.h"
#include "engine/object/Members.h"
#include "engine/scenery/PlaceView.h"
#include "engine/ui/UIProgressBar.h"
#include "engine/ui/UISprite.h"
#include "screens/boss/UIWorldBossDifficultyList.h"
#include "screens/boss/UIWorldBossRankingListPopup.h"
#include "screens/boss/UIWorldBossSupplyListPopup.h"
#include "screens/boss/WorldBossUtil.h"
#include "screens/friend/FriendUtil.h"
#include "screens/friend/UIFriendCommonRewardPopup.h"
#include "screens/parts/hero/HeroPower.h"
#include "screens/raid/ArenaUtil.h"
#include "screens/raid/RaidPopups.h"
#include "screens/raid/UIArenaRewardInfo.h"
#include "screens/room/ArenaManager.h"
#include "screens/room/UIArenaTipPopup.h"
#include "server/AskServer.h"
#include "server/requests/WorldBossRequests.h"
#include "showcase/ViewBackgroundManager.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"
#include "ui/OptionalParts.h"
#include "ui/Screen.h"
#include "ui/UIAlert.h"
#include "ui/UIMessagePopup.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(UIWorldBossTopRankerListElem, labelTeamName, labelGuildName, sprGuildMark, texPortrait, switcherByHasGuild)
MEMBERS(UIWorldBossTopRankerList)
MEMBERS(WorldBossView, labelBossName, labelBossSubName, labelCommonReward, labelSuggestedTeamBattlePower, labelOwnBattlePower,
        labelTopScore, labelMaxEntryNum, labelControlHeroNum, labelSuccessCount, labelDegree, labelStep, labelRemainedResetTime,
        labelRemainedWaitTime, sliderDifficultyStep, candles, listDifficulties, topRankers, rewardInfo, switcherByIsKnown,
        switcherByCanPlay, switcherByJoinAsHelper, switcherByIsOpen, switcherByCanGetCommonReward, switcherHasEasier, switcherHasHarder)
METHODS(WorldBossView, DecDifficultyStep, IncDifficultyStep, OnDifficulty, ToggleHelper, CreateGame, AutoJoin, ShowScoreRanking,
        ShowSupplyList, ShowTip, ShowCommonRewardRule, ClickCommonReward)

namespace {

const Screen<WorldBossView> screen(
    {.title = "code.uitopbar.47", .music = SoundCategory::WorldBossView, .hasPurses = false, .keepsLines = true});

using Arena::ResultCode;

void GoBack() { ViewLoader::Instance().BackToPrev(); }
// Goes back whichever way the popup is closed.
void TellAndGoBack(const String& message) {
    UIMessagePopup::Show(message, [](auto) { GoBack(); });
}

using Best = GameRequest::GetWorldBossTopRankerList;
/// Those who share the first place.
List<Ptr<UIWorldBossTopRankerListElemSource>> FirstOf(const Best::ResponseData& answer) {
    List<Ptr<UIWorldBossTopRankerListElemSource>> first = Empty;
    for (const auto& rank : answer.ranks) {
        // Stops at the first rank that differs from the top one, so the ranks must come sorted:
        // 50, 50, 40 yields two. With no ranks the loop doesn't run and ranks[0] isn't touched.
        if (rank->s != answer.ranks[0]->s) break;
        const Ptr<TeamSchema> team = FindRecord(answer.teams, &TeamSchema::_id, rank->m);
        // Whoever has no team in the answer is left out, while a missing guild or hero only leaves
        // its fields empty or 0.
        if (!team) continue;
        const Ptr<ActorSchema> hero = FindRecord(answer.repActors, &ActorSchema::teamId, rank->m);
        const Ptr<GuildSchema> guild = FindRecord(answer.guilds, &GuildSchema::_id, team->guildId);
        first.push_back(std::make_shared<UIWorldBossTopRankerListElemSource>(UIWorldBossTopRankerListElemSource{
            team->name, guild ? guild->name : String(Empty), guild ? guild->mark : 0, hero ? hero->race : 0}));
    }
    return first;
}

}  // namespace

void UIWorldBossTopRankerListElem::OnRefresh() {
    const Value best = Source();
    if (!best) return;
    if (labelTeamName) labelTeamName->SetPlainText(best->teamName);
    if (labelGuildName) labelGuildName->SetPlainText(best->guildName);
    if (sprGuildMark) sprGuildMark->SetSprite(GuildMarkIconTable::Instance().GetSpriteName(best->guildMark));
    // A missing guild arrives here as an empty name, since its mark of 0 can't be told from a real
    // one.
    Switch(switcherByHasGuild, !best->guildName.empty());
    if (texPortrait) texPortrait->SetPicture(PortraitTable::Instance().GetTexture(best->repActorRace, 0));
}

// ---- coming and going ----

void WorldBossView::ResetPrivateVariables() {
    _worldBoss = nullptr;
    // No degree is -1, so the first one set counts as a change and everything is drawn. In the
    // same way shownBoss starts at 0, which ShowBoss doesn't accept as a race.
    _degree = -1;
    shownBoss = 0;
    isHelper = false;
}
// Null before the server has answered, and also when the tables don't know the season it named.
const WorldBossData* WorldBossView::Season() const { return _worldBoss ? ArenaRows().FindWorldBossData(_worldBoss->season) : nullptr; }
int32_t WorldBossView::MaxDegree() const { return Season() ? WorldBossRules::MaxDegree(*Season()) : 0; }
int32_t WorldBossView::GameTypeNow() const {
    // Reads the current _degree, so _degree has to be set before this is used for rewards or
    // suggested power.
    return _worldBoss ? GameType::Make(GameCategoryType::WorldBoss, _worldBoss->season, _degree) : -1;
}

void WorldBossView::OnStartup() {
    // Nothing is known or playable until the answer comes; Init and Refresh turn these on.
    Switch(switcherByIsKnown, false);
    Switch(switcherByIsOpen, false);
    Switch(switcherByCanPlay, false);
    // Whom the answer will most likely name stands there when the cover lifts.
    if (const WorldBossData* season = ArenaRows().GetLastWorldBossData(Now()))
        ShowBoss(*season, std::max(1, Session::Instance().TeamSaveData()->GetLastWorldBossDegree(season->season)));
    Enter();
    ArenaManager::Instance().CheckPlayingGame();
}
void WorldBossView::Enter() {
    // The answer may come after the view has closed, so the callbacks hold a Ref and also ask
    // whether the view is still started.
    const Ref<WorldBossView> self = this;
    WorldBossUtil::RequestEnterWorldBoss([self](const Ptr<WorldBossSchema>& worldBoss) {
        if (!self || !self->IsStarted()) return;
        if (!worldBoss) return TellAndGoBack(Localizer::LT("code.worldbossview.13"));  // and no other season follows
        self->Init(worldBoss);
        self->ConnectToYard();
    }, [self] {
        if (self && self->IsStarted()) TellAndGoBack(Localizer::LT("code.worldbossview.16"));
    });
}
/// Rooms are opened there.
void WorldBossView::ConnectToYard() {
    // Enter runs again at each reset, and a connection that stands is kept.
    if (const NS_Lobby* yard = NetworkServiceManager::Find<NS_Lobby>(); yard && yard->IsConnected()) return;
    NS_Lobby::Connect([self = Ref<WorldBossView>(this)](NS_Lobby* yard, ResultCode result) {
        if (self && self->IsStarted() && !yard)
            TellAndGoBack(Localizer::LTFormat("code.worldbossview.4", ArenaDescTool::BuildErrorMsg(result)));
    });
}
void WorldBossView::OnCleanup() {
    // Param remembers the degree for coming back to this view, and the save data remembers it by
    // season. Neither is written if the server hasn't answered, as _degree would still be -1.
    if (_worldBoss) Param()->selectedDegree = _degree;
    if (TeamSaveData* saved = Session::Instance().TeamSaveData(); saved && _worldBoss)
        saved->SetLastWorldBossDegree(_worldBoss->season, _degree);
    // The timers' callbacks hold the bare view, so they have to go with it.
    TimeEventSystem::Attach(Object()).Clear();
    ViewBackgroundManager::Leave();
}

void WorldBossView::Init(const Ptr<WorldBossSchema>& worldBoss) {
    _worldBoss = worldBoss;
    const WorldBossData* season = Season();
    if (!season) return;
    Switch(switcherByIsKnown, true);
    const Ptr<WorldBossEntrySchema> entry = Team().FindWorldBossEntry(season->season);
    // Without an entry no victory has been used up, so the full number is left.
    const int32_t left = entry ? entry->GetRemainedSuccessCount(Now()) : season->maxSuccessCnt;
    Write(labelMaxEntryNum, Localizer::LTFormat("ui.worldboss.companies", season->maxEntryNum));
    // The leader isn't counted in maxSubActorNum, so one is added.
    Write(labelControlHeroNum, Localizer::LTFormat("ui.worldboss.heroes", season->maxSubActorNum + 1));
    Write(labelSuccessCount, Format("{0}/{1}", left, season->maxSuccessCnt));
    if (listDifficulties) {
        List<Ptr<UIWorldBossDifficultyListElemSource>> difficulties = Empty;
        for (const auto& row : season->difficulties)
            difficulties.push_back(std::make_shared<UIWorldBossDifficultyListElemSource>(UIWorldBossDifficultyListElemSource{row}));
        listDifficulties->SetSourceList(difficulties).Renew();
        // Without this, SetDegree would find the same degree as before and return early, leaving
        // the new list with nothing selected.
        _degree = -1;  // nobody is chosen in it yet
    }
    // Taken once and put back to -1. A 5 here wins over a saved 3, and the next Init falls back on
    // the saved one unless Param is set again.
    const int32_t asked = std::exchange(Param()->selectedDegree, -1);
    SetDegree(asked > 0 ? asked : Session::Instance().TeamSaveData()->GetLastWorldBossDegree(season->season));
    // Comes after SetDegree, because whether one can play also depends on the rewards of the
    // chosen degree.
    Refresh();
    ShowTopRankers();
}

// ---- how hard ----

void WorldBossView::SetDegree(int32_t value) {
    const WorldBossData* season = Season();
    // With 7 degrees, 0 becomes 1 and 9 becomes 7. If there are none the upper bound is still 1,
    // as clamp needs bounds in order.
    value = std::clamp(value, 1, std::max(1, MaxDegree()));
    // The season is tested first, so that _degree stays as it was without one. When the degree is
    // the same nothing is redrawn, and callers who need that must see to it themselves.
    if (!season || std::exchange(_degree, value) == value) return;
    // Degree 3 of 5 gives 2 / 4 = 0.5. A single degree fills the slider, which also avoids
    // dividing by zero.
    if (sliderDifficultyStep) sliderDifficultyStep->Set(MaxDegree() > 1 ? float(value - 1) / float(MaxDegree() - 1) : 1);
    // Degree 3 lights the candles at 0, 1 and 2.
    for (size_t i = 0; i < candles.size(); ++i) Show(candles[i], int32_t(i) < value);
    if (listDifficulties) listDifficulties->Select([value](auto& elem) { return elem.Source() && elem.Source()->Type() == value; });
    Switch(switcherHasEasier, value > 1);
    Switch(switcherHasHarder, value < MaxDegree());
    Write(labelDegree, Localizer::LTFormat("code.worldbossview.5", value));
    Write(labelStep, Localizer::LTFormat("code.worldbossview.6", value, MaxDegree()));
    Write(labelSuggestedTeamBattlePower, FormatValue(ArenaRows().CalcSuggestedBattlePower(GameTypeNow(), -1, false)).Text("N0"));
    const int32_t each = season->maxSubActorNum + 1;
    // Names as many heroes as can really go: with 4 companies of 2 it is 8, but 5 for a team that
    // has only 5. The two powers after it are those of all companies together and of the best
    // single one.
    Write(labelOwnBattlePower,
          Localizer::LTFormat("ui.worldboss.power", std::min(int32_t(Team().actors.size()), season->maxEntryNum * each),
                              WorldBossUtil::PowerAlone(*season), HeroPower::OfBest(size_t(each), int32_t(EquipPresetIdx::Raid))));
    ShowRewards();
    ShowBoss(*season, _degree);
}
void WorldBossView::DecDifficultyStep() {
    // Doesn't return after the refusal: SetDegree brings 0 back to 1, finds no change and leaves
    // all as it is. IncDifficultyStep does the same at the top.
    if (_degree <= 1) UIAlert::Refuse("code.worldbossview.7");
    SetDegree(_degree - 1);
}
void WorldBossView::IncDifficultyStep() {
    if (_degree >= MaxDegree()) UIAlert::Refuse("code.worldbossview.8");
    SetDegree(_degree + 1);
}
void WorldBossView::OnDifficulty(UIWorldBossDifficultyListElem& elem) {
    if (elem.Source()) SetDegree(elem.Source()->Type());
}
void WorldBossView::ShowRewards() {
    // Rewards depend on the degree and on whether he helps, so both SetDegree and ToggleHelper
    // come through here.
    if (rewardInfo && Season()) rewardInfo->SetSource(std::make_shared<UIWorldBossRewardInfoSource>(GameTypeNow(), isHelper));
    LightWays();
}
void WorldBossView::LightWays() {
    // Asks without messages, as this runs on each refresh and not on a touch. Full bags don't
    // matter here, because the player may still go on with them; MayBegin asks about those.
    Switch(switcherByCanPlay, _worldBoss && WorldBossUtil::PreCheckStartWorldBoss(_worldBoss->season, isHelper, false) &&
                                  WorldBossUtil::HasRoomInPurses(_worldBoss->season, _degree, isHelper));
}

void WorldBossView::ShowBoss(const WorldBossData& season, int32_t degree) {
    const WorldBossDifficultyData* row = season.GetDifficultyData(degree);
    const int32_t race = row ? ArenaDescTool::GetBossRaceType(*row) : 0;
    // Race 0 is turned away before shownBoss is changed, so a missing row leaves the old boss
    // standing. Degrees with the same boss don't load the stage again.
    if (!race || std::exchange(shownBoss, race) == race) return;
    Write(labelBossName, ActorDescTool::GetActorName(race));
    Write(labelBossSubName, ActorDescTool::GetActorSubName(race));
    // Two places are called the same: the season says which it is.
    const char* arena = season.bgTextureType == 2 ? "arena-garden" : "arena-bell";
    ViewBackgroundManager::Instance().ChangeBackground("WorldBoss", [self = Ref<WorldBossView>(this), arena] {
        if (!self) return;
        ViewBackgroundManager& stage = ViewBackgroundManager::Instance();
        stage.ClearActors();
        if (PlaceView* place = stage.Current() ? stage.Current()->Object().Get<PlaceView>() : nullptr) place->Show(arena);
        const auto boss = std::make_shared<ActorSchema>();
        // Read when the background is there rather than when it was asked for, so the boss is the
        // one last chosen. The old actors are cleared before he is added.
        boss->race = self->shownBoss;
        stage.CreateActor(0, boss, false, TeamFlagType::Blue, 0);
    });
}

// ---- the season ----

void WorldBossView::Refresh() {
    const WorldBossData* season = Season();
    // WaitForSeason uses the season without testing it, so it depends on this line.
    if (!season) return;
    const int64_t now = Now();
    Switch(switcherByJoinAsHelper, isHelper);
    LightWays();
    Switch(switcherByIsOpen, season->IsOpen(now));
    // RequestEnterWorldBoss puts this count in the cache before Init is called.
    const int32_t shared = Session::Instance().TeamCache()->FriendCommonRewardCount;
    Switch(switcherByCanGetCommonReward, shared > 0);
    Write(labelCommonReward, Localizer::LTFormat("code.worldbossview.15", shared));
    WaitForSeason();
}

/// Victories count afresh each day; the season itself begins, and ends, also while one looks on.
void WorldBossView::WaitForSeason() {
    TimeEventSystem& times = TimeEventSystem::Attach(Object());
    // Each Refresh comes by here, and without clearing, the timers of earlier calls would run on
    // beside the new ones.
    times.Clear();
    const WorldBossData* season = Season();
    const int64_t now = Now();
    // An open season waits for its next reset and one still to come for its start. A season that
    // is over gets no timer.
    if (season->IsOpen(now)) {
        times.SetPlanStartTime("", TimeEventPriority::Medium, season->resetPlan)
            .SetOnUpdate([this](int64_t left) {
            Write(labelRemainedResetTime, Localizer::LTFormat("code.worldbossview.10", TimeFormatter::GetRemainTimeString(left)));
        }).SetOnTime([this, end = season->openPlan->endDate](int64_t) {
            if (Now() < end) {
                // Init prefers this to the saved degree, so a reset doesn't move the player to
                // another one.
                Param()->selectedDegree = _degree;  // the player is just looking at it
                Enter();
                return TimeEventOnTimeResult::KeepRunning;
            }
            TellAndGoBack(Localizer::LT("code.worldbossview.13"));
            return TimeEventOnTimeResult::StopRunning;
        });
    } else if (season->openPlan->startDate > now) {
        // The wait is counted from now: a start at 10000 seen at 4000 waits 6000. Once it is over
        // the player is told and sent back, and a new visit asks the server afresh.
        times.SetTimeout("TimeOut", TimeEventPriority::Medium, season->openPlan->startDate - now)
            .SetOnUpdate([this](int64_t left) {
            Write(labelRemainedWaitTime, Localizer::LTFormat("code.worldbossview.12", TimeFormatter::GetRemainTimeString(left)));
        }).SetOnTime([](int64_t) {
            TellAndGoBack(Localizer::LT("code.worldbossview.14"));
            return TimeEventOnTimeResult::StopRunning;
        });
    }
}

void WorldBossView::ShowTopRankers() {
    if (!topRankers) return;
    // Emptied before asking, so that rankers from an earlier answer don't stand there while the
    // new one is on its way or if it fails.
    topRankers->Clear();
    AskServer<Best>(this, {_worldBoss->season, int32_t(WorldBossRankingType::GuildScore), Season()->maxEntryNum},
                    [this](const auto& answer) {
        // Tested again because the list may have gone while the server was asked.
        if (!topRankers) return;
        topRankers->SetSourceList(FirstOf(answer)).Renew();
        Write(labelTopScore,
              answer.ranks.empty() ? Localizer::LT("code.uiworldbossrankinglistpopup.1") : FormatValue(answer.ranks[0]->s).Text("N0"));
    },
                    Silently());  // the boss can be fought without them
}

// ---- into a room ----

void WorldBossView::ToggleHelper() {
    isHelper = !isHelper;
    // SetDegree wouldn't redraw here, the degree being the same, so the switch and then the
    // rewards are renewed directly.
    Refresh();
    ShowRewards();
}

/// He may, and has room for what he wins.
void WorldBossView::MayBegin(Func<void()> then) {
    // Here the player has touched something, so a refusal is shown to him.
    if (!_worldBoss || !WorldBossUtil::PreCheckStartWorldBoss(_worldBoss->season, isHelper, true)) return;
    WorldBossUtil::CheckBagSpaceForWorldBoss(_worldBoss->season, _degree, isHelper, [self = Ref<WorldBossView>(this), then](bool fits) {
        // The answer may come from a popup long after. The callers' functions hold the bare view,
        // so they run only while it is still started.
        if (fits && self && self->IsStarted()) then();
    });
}

void WorldBossView::CreateGame() {
    MayBegin([this] {
        Session::Instance().TeamSaveData()->SetLastWorldBossDegree(_worldBoss->season, _degree);
        if (!NetworkServiceManager::Find<NS_Lobby>()) return TellAndGoBack(Localizer::LT("code.worldbossview.9"));
        // Compares the power of all the heroes he could bring alone with the suggested one, and
        // passes the result to the popup that asks whether he goes solo.
        const bool isEnoughAlone = WorldBossUtil::PowerAlone(*Season()) >= ArenaRows().CalcSuggestedBattlePower(GameTypeNow(), -1, false);
        UIArenaNetworkModeSelectPopup::Show(isEnoughAlone, [self = Ref<WorldBossView>(this)](bool isSolo) {
            if (self) ArenaUtil::SetOut(self->GameTypeNow(), self->isHelper, isSolo);
        });
    });
}
void WorldBossView::AutoJoin() {
    MayBegin([this] { ArenaManager::Instance().AutoJoin(GameTypeNow(), isHelper); });
}

// ---- what else there is to see ----

void WorldBossView::ShowScoreRanking() {
    const int64_t now = Now();
    const WorldBossData* last = ArenaRows().GetLastWorldBossData(now);
    // Before the season opens or after it ends, the last season in the tables is shown instead; if
    // there is none, it stays with his own.
    if (_worldBoss) UIWorldBossRankingListPopup::Show(_worldBoss->IsOpen(now) || !last ? _worldBoss->season : last->season);
}
void WorldBossView::ShowSupplyList() {
    // Before the server has answered there is no season to list, so nothing opens.
    if (_worldBoss) UIWorldBossSupplyListPopup::Show(_worldBoss);
}
void WorldBossView::ShowTip() { UIArenaTipPopup::Show(GameTypeNow()); }
void WorldBossView::ShowCommonRewardRule() { UIFriendCommonRewardPopup::Show(); }
void WorldBossView::ClickCommonReward() { FriendUtil::ShowCommonReward(); }

}  // namespace game
