/*
 * Shows the rankings of a boss season page by page and lets the player pick another season. Tabs,
 * page turns and the season popup set the flag changed; the next OnUpdate then calls Invalidate,
 * which draws the page in hand or asks the server for it. Answers are kept by season, ranking and
 * tab, and Refresh joins their separate records into rows. The season popup hands its choice back
 * through a callback and knows nothing of the ranking.
 */
#include "screens/boss/UIWorldBossRankingListPopup.h"

#include <algorithm>

#include "account/hero/ActorDescTool.h"
#include "account/modes/ArenaDescTool.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/PlanSchemaUtil.h"
#include "data/RecordLists.h"
#include "data/tables/IconTables.h"
#include "data/tables/TextureTables.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "screens/rank/AsksAgain.h"
#include "server/AskServer.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"
#include "ui/UINetPicture.h"

namespace game {

MEMBERS(UIWorldBossRankingListElem, switcherByIsSelf, switcherByHasActor, switcherByHasGuild, labelRank, labelName, labelTeamNameNumber,
        labelGuildName, labelDifficulty, labelScore, sprGuildMark, sprActorMedalFrame, texRepActor)
MEMBERS(UIWorldBossRankingList)
MEMBERS(UIWorldBossRankingListPopup, labelTitle, labelMyRank, labelMyRankRate, labelSeason, labelNobody, rankTab, scoreTab, listRankers,
        switcherByNoRankingList, switcherHasPrevPage, switcherHasNextPage)
METHODS(UIWorldBossRankingListPopup, SwitchRankTab, SwitchScoreTab, ShowPrevPage, ShowNextPage, ShowSeasonSelectPopup)
MEMBERS(UIWorldBossSeasonListElem, labelSeason, labelName, labelOpenTime, texBoss)
MEMBERS(UIWorldBossSeasonList)
MEMBERS(UIWorldBossSeasonSelectPopup, seasonList)
METHODS(UIWorldBossSeasonSelectPopup, Select)

// ---- a row ----

void UIWorldBossRankingListElem::OnRefresh() {
    constexpr int64_t Step = 1'000'000'000;  // what damage counts for each difficulty
    const Value row = Source();
    const WorldBossData* season = row ? ArenaRows().FindWorldBossData(row->season) : nullptr;
    // A row whose season isn't known is left as it is.
    if (!season) return;
    Switch(switcherByHasActor, row->actor != nullptr);
    Switch(switcherByHasGuild, row->guild != nullptr);
    Switch(switcherByIsSelf, row->rank->m == Team()._id);
    Write(labelRank, Localizer::LTFormat("code.uiworldbossrankinglistelem.1", row->rank->cachedRank));
    const bool isDamage = row->rankingType >= WorldBossRankingType::TotalDamageDealt;
    // Damage rankings carry the difficulty in the billions of the score: 3,000,450,000 gives
    // difficulty 3 and, in the next line, a shown score of 450,000. Other rankings take 0 here, so
    // their score is shown whole.
    const int64_t difficulty = isDamage ? row->rank->s / Step : 0;
    Write(labelScore, FormatValue(row->rank->s - difficulty * Step).Text("N0"));
    // The max turns a damage score below one billion into difficulty 1. For other rankings the
    // result isn't used, as the label below gets a fixed text.
    const WorldBossDifficultyData* degree = season->GetDifficultyData(std::max(1, int32_t(difficulty)));
    Write(labelDifficulty, !isDamage ? Localizer::LT("code.uiworldbossrankinglistelem.3")
                           : degree  ? ArenaDescTool::GetWorldBossDifficultyTypeName(degree->type)
                                     : String(Empty));
    if (labelName && row->team) labelName->SetPlainText(row->team->name);
    if (row->team) Write(labelTeamNameNumber, Format("#{0}", row->team->nameNo));
    if (labelGuildName && row->guild) labelGuildName->SetPlainText(row->guild->name);
    if (sprGuildMark && row->guild) sprGuildMark->SetSprite(GuildMarkIconTable::Instance().GetSpriteName(row->guild->mark));
    if (texRepActor) {
        // Hidden without a hero, or the row would go on showing the picture of whoever it held
        // before.
        texRepActor->Object().SetActive(row->actor != nullptr);
        if (row->actor) texRepActor->SetPicture(PortraitTable::Instance().GetTexture(row->actor->race, row->actor->costume));
    }
    if (sprActorMedalFrame) sprActorMedalFrame->SetSprite(MedalIconTable::Instance().GetSpriteNameByActorRank(row->actorRank));
}

// ---- the popup ----

void UIWorldBossRankingListPopup::Show(int32_t season) {
    // Without a single season there is nothing to rank, and the popup isn't opened.
    if (ArenaRows().worldBossDatas.empty()) return;
    if (auto* popup = UIPopupBase::Show<UIWorldBossRankingListPopup>("ui/popup/WorldBossRankingListPopup")) popup->Init(season);
}
void UIWorldBossRankingListPopup::Init(int32_t season) {
    _season = season;
    Write(labelTitle, Localizer::LT("code.uiworldbossrankinglistpopup.5"));
    // Init sets the first tabs, the top of the list and the guild score. Drawing waits for the
    // next OnUpdate, when both are in place.
    if (rankTab) rankTab->Init("Top");
    if (scoreTab) scoreTab->Init("GuildScore");
    changed = true;
}
void UIWorldBossRankingListPopup::OnUpdate() {
    // The flag is cleared before the call, so a change made during Invalidate is kept for the next
    // frame instead of being wiped out.
    if (std::exchange(changed, false)) Invalidate();
}

WorldBossRankingType UIWorldBossRankingListPopup::Type() const {
    // The position of a key becomes the enum's value, so the keys must stay in the order of
    // WorldBossRankingType. A missing tab or an unknown key gives position 0.
    constexpr const char* keys[] = {"GuildScore", "Score", "TotalDamageDealt", "DamageTaken"};
    const String key = scoreTab ? scoreTab->Source() : String(Empty);
    const auto found = std::ranges::find_if(keys, [&](const char* one) { return key == one; });
    return WorldBossRankingType(found == std::end(keys) ? 0 : found - keys);
}
UIWorldBossRankingListPopup::Pages* UIWorldBossRankingListPopup::Current() {
    // Season, ranking and tab in one number: season 12, ranking 2 and the near tab give 1200 + 20
    // + 1 = 1221. Type returns 0 to 3, so the digits can't run into each other.
    Ptr<Pages>& pages = seen[_season * 100 + int32_t(Type()) * 10 + IsNear()];
    if (!pages) pages = std::make_shared<Pages>();
    return pages.get();
}
void UIWorldBossRankingListPopup::TurnPage(int32_t offset) {
    Pages& pages = *Current();
    if (!pages.Has(offset)) return UIAlert::Refuse("code.uiworldbossrankinglistpopup.4");
    // Turn succeeds when the page is already in hand, and a redraw is enough; otherwise the server
    // is asked.
    if (pages.Turn(pages.page + offset)) changed = true;
    else Request(pages, pages.page + offset);
}

void UIWorldBossRankingListPopup::Invalidate() {
    // Written at once, so the chosen season is seen even while its page is still on the way.
    Write(labelSeason, Localizer::LTFormat("code.uiworldbossseasonlistelem.1", _season));
    Pages& pages = *Current();
    if (pages.Current()) Refresh(pages);
    else Request(pages, pages.page);
}
void UIWorldBossRankingListPopup::Request(Pages& pages, int32_t page) {
    // The third value asks for the top of the ranking, hence the negation of IsNear.
    AskServer<GameRequest::GetWorldBossRankingList>(this, {_season, int32_t(Type()), !IsNear(), page},
                                                    [this, pages = &pages](const Ptr<Page>& answer) {
        pages->Keep(answer);
        // Must come first: Refresh reads the team id of each rank without a check.
        std::erase(answer->pageRanks, nullptr);
        // Sorting goes before numbering, because the ranks are given in the order of the list.
        RankDataSchemaUtil::PutFirstAmongEquals(answer->pageRanks, Team()._id.View());
        RankDataSchemaUtil::SetCachedRanksInOrder(answer->pageRanks, answer->pageTopRank, answer->page2ndRank);
        // The player may have changed tab or season since asking. The answer is kept then, but not
        // drawn over what he looks at now.
        if (pages == Current()) Refresh(*pages);
    }, AsksAgain(*this, [this] {
        // Asks again only if what is shown now still lacks its page; by this time the player may
        // have gone to a ranking already in hand.
        if (!Current()->Current()) Invalidate();
    }));
}

void UIWorldBossRankingListPopup::Refresh(const Pages& pages) {
    // The page must be there: Invalidate tests for it, and Request comes here just after keeping
    // the answer.
    const Ptr<Page> page = pages.Current();
    List<Ptr<UIWorldBossRankingListElemSource>> rows = Empty;
    for (const auto& rank : page->pageRanks) {
        const auto row = std::make_shared<UIWorldBossRankingListElemSource>();
        row->season = _season;
        row->rankingType = Type();
        row->rank = rank;
        // The server sends ranks, teams, heroes and guilds as separate lists. The rank's m is the
        // team's id and ties them together; the guild is found through the team, so a row without
        // a team has none.
        row->team = FindRecord(page->teams, &TeamSchema::_id, rank->m);
        row->actor = FindRecord(page->repActors, &ActorSchema::teamId, rank->m);
        if (row->team) row->guild = FindRecord(page->guilds, &GuildSchema::_id, row->team->guildId);
        if (const Ptr<RankData> own = FindRecord(page->actorRanks, &RankData::teamId, rank->m)) row->actorRank = own->rank;
        rows.push_back(row);
    }
    // Rank 5 of 200 gives 0.025. With fewer than two ranked the share is 0, which also avoids
    // dividing by zero.
    const float share = page->totalRank < 2 ? 0 : float(page->myRank) / float(page->totalRank);
    Write(labelMyRank, page->myRank ? Localizer::LTFormat("code.uiworldbossrankinglistpopup.2", page->myRank)
                                    : Localizer::LT("code.uiworldbossrankinglistpopup.1"));
    Write(labelMyRankRate,
          page->myRank && page->totalRank ? Localizer::LTFormat("code.uiworldbossrankinglistpopup.3", share) : String(Empty));
    Switch(switcherHasPrevPage, pages.Has(-1));
    Switch(switcherHasNextPage, pages.Has(1));
    const WorldBossData* season = ArenaRows().FindWorldBossData(_season);
    // The end date itself no longer belongs to the season. An unknown season counts as not over.
    const bool isOver = season && season->openPlan->endDate <= Now();
    const bool isOfWeek = Type() == WorldBossRankingType::GuildScore;  // of a season that is over it is the last one
    // Written even when there are rows; the switch below tells whether the list is empty.
    Write(labelNobody, Localizer::LT(!isOver    ? "code.uiworldbossrankinglistpopup.6"
                                     : isOfWeek ? "ui.worldboss.notlastweek"
                                                : "code.uiworldbossrankinglistpopup.7"));
    Switch(switcherByNoRankingList, rows.empty());
    if (!listRankers) return;
    listRankers->SetSourceList(rows).Renew();
    const String& own = Team()._id;
    // Only after Renew, since it looks for the player's own row among the new ones.
    if (IsNear()) listRankers->Focus([&own](auto& elem) { return elem.Source()->rank->m == own; });
}

void UIWorldBossRankingListPopup::ShowSeasonSelectPopup() {
    // The callback holds a Ref instead of this, because the ranking may be gone by the time a
    // season is chosen.
    UIWorldBossSeasonSelectPopup::Show(_season, [self = Ref<UIWorldBossRankingListPopup>(this)](int32_t season) {
        if (!self) return;
        self->_season = season;
        self->changed = true;
    });
}

// ---- seasons ----

void UIWorldBossSeasonListElem::OnRefresh() {
    const Value season = Source();
    if (!season || season->difficulties.empty()) return;
    // Name and picture come from the first difficulty, which is why a season without difficulties
    // was turned away above.
    const int32_t boss = ArenaDescTool::GetBossRaceType(*season->difficulties[0]);
    UINetPicture::Show(texBoss, Format("poster/Tex_Raid_Enemy_{0}.jpg", boss));
    Write(labelSeason, Localizer::LTFormat("code.uiworldbossseasonlistelem.1", season->season));
    Write(labelName, ActorDescTool::GetActorName(boss));
    // The end date is the first moment after the season, so one is taken off: an end at midnight
    // on 8 May is shown as 7 May.
    const DateTime from = TimeUtil::GetServerDateTime(season->openPlan->startDate),
                   to = TimeUtil::GetServerDateTime(season->openPlan->endDate - 1);  // its last day
    Write(labelOpenTime, season->IsOpen(Now()) ? Localizer::LT("code.uiworldbossseasonlistelem.2")
                                               : Localizer::LTFormat("code.uiworldbossseasonlistelem.3", from.Year(), from.Month(),
                                                                     from.DayOfMonth(), to.Year(), to.Month(), to.DayOfMonth()));
}

void UIWorldBossSeasonSelectPopup::Show(int32_t curSeason, Func<void(int32_t)> callback) {
    auto* popup = UIPopupBase::Show<UIWorldBossSeasonSelectPopup>("ui/popup/WorldBossSeasonSelectPopup");
    if (!popup || !popup->seasonList) return;
    popup->_callback = std::move(callback);
    List<Ptr<WorldBossData>> begun = Empty;
    // Seasons that are over stay in the list; those still to come are left out.
    for (const auto& season : ArenaRows().worldBossDatas)
        if (season->openPlan->startDate <= Now()) begun.push_back(season);
    popup->seasonList->SetSourceList(begun).Renew();
    // The current season is selected from the start, so confirming without a choice gives it back.
    popup->seasonList->SelectAndFocus([curSeason](auto& elem) { return elem.Source()->season == curSeason; });
}
void UIWorldBossSeasonSelectPopup::Select() {
    const auto chosen = seasonList ? seasonList->Source() : nullptr;
    // With nothing selected the popup stays open.
    if (!chosen) return;
    // Called before Close, while the popup that owns the callback is certainly still there.
    if (_callback) _callback(chosen->season);
    Close();
}

}  // namespace game
