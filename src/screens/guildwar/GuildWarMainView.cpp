/*
 * Runs the lobby of the house war. OnStartup shows what the session already knows and calls
 * RequestAndRefresh, which starts the countdown, decides between closed and open, and asks the
 * server only when open. ShowDay writes the answer out and stores the rival's id, rank and score,
 * which MoveToOffense and ShowReward use later; RequestTopRankers then fills the stage behind.
 * When the countdown ends, RequestAndRefresh runs again for the next day.
 */
#include "screens/guildwar/GuildWarMainView.h"

#include "account/guild/GuildApi.h"
#include "account/guild/GuildWarHours.h"
#include "account/modes/RankDataSchemaUtil.h"
#include "account/team/ServerBulkDatas.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/RankRecords.h"
#include "data/RecordLists.h"
#include "data/TimeEventSystem.h"
#include "engine/object/Members.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "screens/guildwar/GuildWarDefenseView.h"
#include "screens/guildwar/GuildWarFortressRequests.h"
#include "screens/guildwar/GuildWarOffenseView.h"
#include "screens/guildwar/GuildWarPopups.h"
#include "screens/guildwar/LeaveWithTheWar.h"
#include "screens/guildwar/UIGuildWarRankingListPopup.h"
#include "screens/menu/UIQuickWays.h"
#include "screens/parts/guild/UIGuildInfo.h"
#include "screens/parts/guild/UIGuildMarkInfo.h"
#include "screens/parts/team/UITeamInfo.h"
#include "screens/rank/RankLight.h"
#include "server/AskServer.h"
#include "showcase/CampCharacterMaker.h"
#include "showcase/ViewBackgroundManager.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"
#include "ui/OptionalParts.h"
#include "ui/Screen.h"
#include "ui/UIAlert.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(UIGuildWarTopRankerInfo, infoTeam, infoGuild, labelRank)
MEMBERS(GuildWarMainView, labelSeason, labelResetCntRemainTime, labelCloseReason, labelBattleCount, labelNotice, labelMyGuildName,
        labelMyGuildRank, labelMyGuildScore, labelMyGuildTodayScore, labelOppGuildName, labelOppGuildRank, labelOppGuildScore,
        labelOppGuildTodayScore, myGuildMark, oppGuildMark, switcherByState, topRankers, switcherByHasTopRankers, switcherByHasOpponents,
        switcherCanHire, switcherIsDone)
METHODS(GuildWarMainView, MoveToOffense, MoveToDefense, ShowRanking, ShowReward, HireMercenary)

namespace {

const Screen<GuildWarMainView> screen({.title = "code.uitopbar.56", .music = SoundCategory::GuildWarMainView, .hasPurses = false});

}  // namespace

void UIGuildWarTopRankerInfo::Set(const UIGuildWarTopRankerInfoSource& source) {
    if (infoTeam) infoTeam->SetSource(source.team);
    if (infoGuild) infoGuild->SetSource(source.guild);
    Write(labelRank, Localizer::LTFormat("code.uiguildwartoprankerinfo.1", source.rank));
}

// ---- the day ----

void GuildWarMainView::ResetPrivateVariables() {
    // Back to the state of a screen that has had no answer: no rival, zero scores, and no cached
    // rankers, so the next start asks for them again.
    _rank = _score = _totalRank = 0;
    _oppGuildId = Empty;
    _topRankerCache = nullptr;
}
void GuildWarMainView::OnStartup() {
    ViewBackgroundManager::Instance().ChangeBackground("GuildWarMain");
    // Our own name and sign come from the session, so they stand there before the server answers
    // and also while the war is closed.
    if (const Ptr<GuildSchema>& own = Team().guild) {
        if (labelMyGuildName) labelMyGuildName->SetPlainText(own->name);
        if (myGuildMark) myGuildMark->SetSource(own->mark);
    }
    RequestAndRefresh();
    LookAtTheWarAgain(*this, [this] {
        // ShowDay turns the state to "Open", so this look must not happen without a guild or
        // outside the open hours. It redraws the day's figures alone and leaves the countdown and
        // the top rankers as they are.
        if (!Team().guild || !GuildWarHours::At(Now()).IsOpen()) return;
        AskServer<GameRequest::EnterGuildWarMainView>(this, {}, [this](const auto& answer) { ShowDay(answer); }, Silently());
    });
}
void GuildWarMainView::OnCleanup() {
    // The countdown's callbacks hold a bare this, so they have to go before the screen does.
    TimeEventSystem::Attach(Object()).Clear();
    ViewBackgroundManager::Leave();
}

void GuildWarMainView::RequestAndRefresh() {
    const int64_t now = Now();
    const GuildWarHours hours = GuildWarHours::At(now);
    TimeEventSystem& clock = TimeEventSystem::Attach(Object());
    // This method runs again each time a period ends. Clearing first keeps an earlier "Reset" from
    // running beside the new one, and leaves none behind when there is no next end to wait for.
    clock.Clear();
    // Both choices are string literals, so the callback below can keep the bare pointer long after
    // this call has returned.
    const char* ends = hours.IsLastDay() ? "ui.war.seasonends" : "code.guildwarmainview.5";
    // An end of zero means there is nothing to count down to. Otherwise the timeout is a span, not
    // a moment: an end of 5000 seen at 4400 gives 600.
    if (hours.until)
        clock.SetTimeout("Reset", TimeEventPriority::High, hours.until - now)
            .SetOnUpdate([this, ends](int64_t remaining) {
            Write(labelResetCntRemainTime, Localizer::LTFormat(ends, TimeFormatter::GetRemainTimeString(remaining)));
        }).SetOnTime([this](int64_t) {
            _topRankerCache = nullptr;  // another day's, or last season's
            RequestAndRefresh();
            return TimeEventOnTimeResult::StopRunning;
        });
    // Hiring has its own condition and is settled before the early return below, so its switch is
    // right on a closed day too.
    Switch(switcherCanHire, WhyNoHands().IsNull());
    // The missing guild is tested first: a player without one is told so whether or not the war is
    // open.
    const char* closedFor = !Team().guild ? "Error_Guild_NotMember" : hours.IsOpen() ? nullptr : "Error_GuildWar_Preparing";
    // "Init" holds only until the answer comes; ShowDay then switches to "Open".
    Switch(switcherByState, closedFor ? "Close" : "Init");
    // A closed war ends here: nothing is asked, and the labels of the day stay untouched.
    if (closedFor) return Write(labelCloseReason, Localizer::LT(closedFor));
    AskServer<GameRequest::EnterGuildWarMainView>({}, [self = Ref<GuildWarMainView>(this)](const auto& answer) {
        // The answer may come after the screen has closed or been stopped. Both are checked before
        // anything of it is touched, which is why a Ref is captured here and not this.
        if (!self || !self->IsStarted()) return;
        self->ShowDay(answer);
        self->RequestTopRankers();
    });
}

void GuildWarMainView::ShowDay(const Answer& answer) {
    const String& ownId = Team().guildId;
    // The first guild of the answer is today's rival. Without one the stored id is empty, and
    // MoveToOffense refuses on that.
    const Ptr<GuildSchema> rival = answer.guilds.ValueAt(0);
    _oppGuildId = rival ? rival->_id : String(Empty);
    _totalRank = answer.totalRank;
    // A guild without a row gets a default RankData, so the lines below need no null check.
    const auto rankOf = [&answer](const String& guildId) {
        const auto row = FindRecord(answer.ranks, &GameRequest::EnterGuildWarMainView::RankData::guildId, guildId);
        return row ? *row : GameRequest::EnterGuildWarMainView::RankData();
    };
    const auto own = rankOf(ownId), opp = rankOf(_oppGuildId);
    _rank = own.rank;
    _score = own.score;
    // Ranks start at 1: a rank of 3 is written with its number, while 0 gets the text that has
    // none.
    const auto rankText = [](int32_t rank) {
        return rank < 1 ? Localizer::LT("code.guildwarmainview.3") : Localizer::LTFormat("code.guildwarmainview.2", rank);
    };
    const auto scoreText = [](int32_t score) { return Localizer::LTFormat("code.guildwarmainview.4", Format("{0:N0}", score)); };
    const auto todayText = [](int32_t score) { return Localizer::LTFormat("code.guildwarmainview.6", score); };

    const auto ownDay = FindRecord(answer.dailies, &GuildWarDailySchema::guildId, ownId);
    const auto oppDay = rival ? FindRecord(answer.dailies, &GuildWarDailySchema::guildId, _oppGuildId) : nullptr;
    const GuildWarHours hours = GuildWarHours::At(Now());
    // Our own daily record decides season and day. Only if it is missing do the local hours fill
    // in, and with no season there either, the season shows as 0.
    const int32_t season = ownDay ? ownDay->season : hours.season ? hours.season->season : 0, day = ownDay ? ownDay->day : hours.day;
    if (switcherByState) switcherByState->Switch("Open");
    Write(labelSeason, Localizer::LTFormat("code.guildwarmainview.1", season, day));
    Write(labelMyGuildRank, rankText(own.rank));
    Write(labelMyGuildScore, scoreText(own.score));
    Write(labelMyGuildTodayScore, todayText(ownDay ? ownDay->GetTotalOffenseScore() : 0));
    if (labelOppGuildName) labelOppGuildName->SetPlainText(rival ? rival->name : String("-"));
    if (oppGuildMark) oppGuildMark->SetSource(rival ? rival->mark : 0);
    Write(labelOppGuildRank, rankText(opp.rank));
    Write(labelOppGuildScore, scoreText(opp.score));
    Write(labelOppGuildTodayScore, todayText(oppDay ? oppDay->GetTotalOffenseScore(ownId) : 0));
    const int32_t battles = hours.season ? hours.season->maxBattleCount : 0;
    // Battles are counted against this rival alone, and no entry state counts as none fought. With
    // 3 allowed and 1 used, the label gets 2 and 3.
    const int32_t used = answer.entryState ? answer.entryState->GetBattleCount(_oppGuildId) : 0;
    Write(labelBattleCount, Localizer::LTFormat("code.guildwarmainview.7", battles - used, battles));
    // The notice depends on the role, but only after the day: the last day comes first, then day
    // 1, and only on the days between do a master and the others read different texts.
    const bool choosesGuards = GuildApi::GetMemberPrivilegeClass(Team().guild.get(), Team()._id) == GuildMemberPrivilegeClass::Master;
    Write(labelNotice, Localizer::LT(hours.IsLastDay() ? "ui.war.lastday"
                                     : day == 1        ? "code.guildwarmainview.9"
                                     : choosesGuards   ? "code.guildwarmainview.10"
                                                       : "ui.war.buildyours"));
    Switch(switcherByHasOpponents, rival != nullptr);
    const auto against =
        answer.entryState ? FindRecord(answer.entryState->guilds, &GuildWarEntryStateGuildSchema::guildId, _oppGuildId) : nullptr;
    // Done needs all three: a record against this rival, no battles left, and no fort still in
    // combat. With 3 of 3 used and one fight still running, it stays off.
    Switch(switcherIsDone, against && used >= battles && against->fortressesInCombat.empty());
}

// ---- the best ----

void GuildWarMainView::RequestTopRankers() {
    // Switched off before asking, so if no answer comes the signs stay hidden; RefreshTopRankers
    // turns them on again.
    Switch(switcherByHasTopRankers, false);
    // One answer serves until the countdown ends or the private variables are reset, which are the
    // two places that drop the cache.
    if (_topRankerCache) return RefreshTopRankers();
    AskServer<GameRequest::GetGuildWarTopRankerList>(this, {},
                                                     [this](const Ptr<GameRequest::GetGuildWarTopRankerList::ResponseData>& answer) {
        if (!IsStarted()) return;
        // The heroes come in one list beside the teams. Each team gets them here, before
        // RefreshTopRankers asks it for its hero.
        for (const auto& team : answer->teams)
            if (team) team->SetupServerBulkDatas({.actors = answer->repActors});
        // This has to come before the refresh, which reads cachedRank for both the sign and the
        // light.
        RankDataSchemaUtil::SetCachedRanksWithLeaderRanksByDescending(answer->pageRanks, answer->pageTopRank, answer->page2ndRank);
        _topRankerCache = answer;
        RefreshTopRankers();
    },
                                                     Silently());  // then nobody stands there
}
void GuildWarMainView::RefreshTopRankers() {
    ViewBackgroundManager& stage = ViewBackgroundManager::Instance();
    // Heroes from an earlier drawing leave first, or a second drawing would put new ones among
    // them.
    stage.ClearActors();
    // Counts the places filled, not the rows read. If the second of three ranks has no guild or
    // team, the third stands at place 1, next to the first, and still shows its own rank.
    int32_t place = 0;
    for (const auto& rank : _topRankerCache->pageRanks) {
        const auto guild = rank ? FindRecord(_topRankerCache->guilds, &GuildSchema::_id, rank->m) : nullptr;
        const auto team = guild ? FindRecord(_topRankerCache->teams, &TeamSchema::guildId, guild->_id) : nullptr;
        // Ranks beyond the number of signs are passed over, which also keeps the index below in
        // range.
        if (!team || place >= int64_t(topRankers.size())) continue;
        topRankers[size_t(place)]->Set({team, guild, rank->cachedRank});
        // A team whose hero isn't found still keeps its sign and its place; only the figure is
        // missing.
        if (const Ptr<ActorSchema> hero = team->FindActor(team->repActorId)) {
            CampModelSideKick::ShowOf(stage.CreateActor(place, hero, false, TeamFlagType::None, 0), false);
            LightRank(hero->_id, rank->cachedRank);
        }
        ++place;
    }
    // Signs that got nobody are hidden. With five signs and two places filled, those at 2, 3 and 4
    // go off.
    for (size_t i = 0; i < topRankers.size(); ++i) topRankers[i]->Object().SetActive(int64_t(i) < place);
    Switch(switcherByHasTopRankers, place > 0);
}

// ---- where it leads ----

void GuildWarMainView::MoveToOffense() {
    // The id is also empty before the first answer, so a press that comes too early is refused in
    // the same way as a day without a rival.
    if (_oppGuildId.empty()) return UIAlert::Refuse("code.guildwarmainview.8");
    const auto param = std::make_shared<GuildWarOffenseViewParam>();
    param->guildId = _oppGuildId;
    ViewLoader::Instance().Push(ViewType::GuildWarOffenseView, param);
}
void GuildWarMainView::MoveToDefense() { ViewLoader::Instance().Push(ViewType::GuildWarDefenseView); }
void GuildWarMainView::ShowRanking() { UIGuildWarRankingListPopup::Show(); }
// These are the numbers of the last ShowDay, and zeros if there has been none.
void GuildWarMainView::ShowReward() { UIGuildWarRewardPopup::Show(_rank, _totalRank, _score); }
/// They attack today and hold one's fort tomorrow: a season's last day still has the former. Null: they can be hired.
String GuildWarMainView::WhyNoHands() const {
    return Team().guild ? UIQuickWays::WhyClosed("ClickGuildWar") : Localizer::LT("Error_Guild_NotMember");
}
void GuildWarMainView::HireMercenary() {
    // Asked again at the press, because the switch was set when the period began. The test is for
    // a null string, not an empty one.
    if (const String whyNot = WhyNoHands(); !whyNot.IsNull()) return UIAlert::Show(whyNot);
    // The hands are for one's own fort, and the popup needs that fort's record, so it opens only
    // when the answer is there.
    AskForTomorrowsFortress(Team()._id, [](const auto& param) { UIGuildWarMercenaryPopup::Show(param->_fortress); });
}

}  // namespace game
