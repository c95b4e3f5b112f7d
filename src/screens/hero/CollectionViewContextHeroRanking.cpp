/*
 * Shows the ranking of one race page by page, either from the top or around the company's own
 * place, and posts the company's hero to it. Choosing a hero forgets the pages of both tabs and
 * asks the server; the answer becomes rows, is kept under its page number and drawn by Show. Tabs
 * and page buttons draw from what is kept and ask only for the rest. A counter of questions drops
 * late answers, and a timer holds back the next post until the pause is over.
 */
#include "screens/hero/CollectionViewContextHeroRanking.h"

#include "account/hero/ActorSchemaUtil.h"
#include "account/item/ItemSchemaUtil.h"
#include "account/modes/RankDataSchemaUtil.h"
#include "account/progress/MedalDescTool.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/GuildRecords.h"
#include "data/RecordLists.h"
#include "data/TimeEventSystem.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "screens/hero/UIActorRankingDetailPopup.h"
#include "screens/parts/guild/UIGuildInfo.h"
#include "screens/parts/team/TeamWidgets.h"
#include "screens/rank/AsksAgain.h"
#include "server/AskServer.h"
#include "server/requests/HeroRequests.h"
#include "showcase/UIModelViewer.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"
#include "ui/UIMessageTooltip.h"

namespace game {

MEMBERS(UIActorBattlePowerRankingListElem, infoActor, infoGuild, labelTeamName, listMedal, labelFormatters, switchers)
METHODS(UIActorBattlePowerRankingListElem, ShowMedal)
MEMBERS(UIActorBattlePowerRankingList)
MEMBERS(CollectionViewContextHeroRanking, rankTab, listRanks, labelRankingTitle, labelPostBtn, switcherIsEmpty, switcherCanPost,
        switcherWaitForResponse, switcherHasPrevPage, switcherHasNextPage, switcherNoSelectedRank, switcherShowsGear)
METHODS(CollectionViewContextHeroRanking, OnSelectedRank, OnRankTab, ShowPrevPage, ShowNextPage, PostBattlePower, ShowRankDetailPopup)

void UIActorBattlePowerRankingListElem::OnRefresh() {
    if (!Source()) return;
    const UIActorBattlePowerRankingInfoSource& row = *Source();
    if (infoActor) infoActor->SetSource(row.actor);
    // Team and hero can be null, since Ask keeps a place even when the answer has no record for
    // it; the lines below check before they read from either.
    const Ptr<GuildSchema> house = row.team ? row.team->guild : nullptr;
    if (infoGuild && house) infoGuild->SetSource(house);
    if (labelTeamName) labelTeamName->SetPlainText(row.team ? row.team->name : String(Empty));
    if (listMedal) {
        List<int32_t> medals = Empty;
        if (row.team && row.actor) medals = MedalRows().GetAvailableMedals(Now(), row.team->medals);
        std::erase_if(medals, [&row](int32_t medal) {  // those of the company's other heroes say nothing about this one
            return MedalUtil::GetCategory(medal) == int32_t(MedalCategoryType::ActorRank) &&
                   MedalUtil::GetSubType(medal) != row.actor->race;
        });
        MedalUtil::Sort(medals);
        listMedal->SetSourceList(medals).Renew();
    }
    const bool isOwn = row.team && row.team->_id == Team()._id;
    AnswerLayout([&row](LabelFormatterValueType value) -> FormatValue {
        switch (value) {
            case LabelFormatterValueType::Rank:
                return row.rank;
            case LabelFormatterValueType::BattlePower:
                return row.battlePower;
            case LabelFormatterValueType::ChallengeAchievementProgress:
                return row.challengeAchievementProgress;
            case LabelFormatterValueType::None:
                break;
        }
        return String();
    }, [&](LabelFormatterConditionType condition) {
        if (condition == LabelFormatterConditionType::HasGuild) return house != nullptr;
        // One comparison answers both remaining conditions: on the company's own row IsMyTeam
        // gives true == true and IsNotMyTeam gives true == false. On another's row it is the
        // reverse, and without a team neither holds.
        return condition == LabelFormatterConditionType::Always ||
               (row.team && isOwn == (condition == LabelFormatterConditionType::IsMyTeam));
    });
}

void UIActorBattlePowerRankingListElem::ShowMedal(UIMedalListElem& medal) {
    const auto place = std::make_shared<UITooltipParam>();
    place->showPosPivot = Pivot::Top;
    place->tooltipPivot = Pivot::Bottom;
    UIMessageTooltip::Show(medal.Object(), MedalDescTool::GetMedalName(medal.Source()), MedalDescTool::GetMedalDesc(medal.Source()), place);
}

void CollectionViewContextHeroRanking::OnEnter() {
    // Setting the tab can report to OnRankTab, which would ask before a hero is chosen here. The
    // flag lets it set isTop and the title and stop there.
    isEntering = true;
    if (rankTab) rankTab->Init("Top");
    isEntering = false;
    ShowWhenPostable();
}

void CollectionViewContextHeroRanking::OnSelectedActor(const Ptr<ActorSchema>& hero) {
    CollectionViewContext::OnSelectedActor(hero);
    ShowWhenPostable();
    top = near = {};
    Ask(-1);
}

void CollectionViewContextHeroRanking::OnRankTab(const String& tab) {
    isTop = tab == "Top";
    if (labelRankingTitle)
        labelRankingTitle->SetText(
            Localizer::LT(isTop ? "code.collectionviewcontextheroranking.1" : "code.collectionviewcontextheroranking.2"));
    if (isEntering) return;  // the hero who is chosen next is asked for
    if (Current().known.Find(Current().page)) Show();
    else if (View() && View()->SelectedActorSchema()) Ask(Current().page);
}

void CollectionViewContextHeroRanking::Turn(int32_t offset) {
    Pages& pages = Current();
    const int32_t page = pages.page + offset;
    // Before the first answer there are no bounds yet, hence the test for a negative page. With
    // first 0 and last 4, a step on from 4 gives 5 and is refused.
    if (pages.page < 0 || page < pages.first || page > pages.last) return UIAlert::Refuse("code.collectionviewcontextheroranking.5");
    // The page number stays as it is until the answer sets it, so a second press meanwhile still
    // counts from the old page.
    if (!pages.known.Find(page)) return Ask(page);
    pages.page = page;
    Show();
}

/// The page that is seen changes with the answer: when none comes, the old one stays.
void CollectionViewContextHeroRanking::Ask(int32_t page) {
    const Ptr<ActorSchema> hero = View()->SelectedActorSchema();
    if (!hero) return;
    Switch(switcherWaitForResponse, true);
    // If question 4 is sent while 3 is still out, the answer to 3 finds asked at 4 and is dropped,
    // and the waiting sign stays on for 4. Call it once per outcome, because it also turns that
    // sign off.
    const auto isAwaited = [this, question = ++asked] {
        if (question != asked) return false;
        Switch(switcherWaitForResponse, false);
        return true;
    };
    // The tab is copied with the question, since the player may change tabs before the answer
    // comes. The rows go to the tab they were asked for, while Show draws the one now open.
    AskServer<GameRequest::GetActorBattlePowerRankingPaged>(this, {hero->race, isTop, page},
                                                            [this, isAwaited, wasTop = isTop](const auto& answer) {
        if (!isAwaited()) return;
        RankDataSchemaUtil::SetCachedRanksWithLeaderRanksByDescending(answer.pageRanks, answer.pageTopRank, answer.page2ndRank);
        Rows rows = Empty;
        for (const auto& place : answer.pageRanks) {
            const auto row = std::make_shared<UIActorBattlePowerRankingInfoSource>();
            row->rank = place->cachedRank;
            row->battlePower = int32_t(place->s);
            // Places, teams and hero records come as separate lists and are joined by the team's
            // id. A place without a match stays in the list with null parts.
            for (const auto& team : answer.teams)
                if (team->_id == place->m) row->team = team;
            if (row->team) row->team->guild = FindRecord(answer.guilds, &GuildSchema::_id, row->team->guildId.View());
            for (const auto& rank : answer.actorRanks)
                if (rank->teamId == place->m) {
                    row->actor = rank->ToActorSchema();
                    row->challengeAchievementProgress = rank->challengeProgress;
                }
            rows.push_back(row);
        }
        Pages& pages = wasTop ? top : near;
        // A smaller last page means the ranking has shrunk, and pages kept from before may no
        // longer fit. With last at 7 and an answer of 5, all of them go before the new one is
        // stored.
        if (answer.maxPageIndex < pages.last) pages.known.clear();
        pages.first = answer.minPageIndex;
        pages.last = answer.maxPageIndex;
        pages.page = answer.page;
        pages.known[answer.page] = rows;
        Show();
    }, [this, isAwaited, again = AsksAgain(*this, [this] {
        if (Current().page < 0) Ask(-1);
    })] {
        // After a failed turn the page seen before is drawn again. A tab that has had no page yet
        // has nothing to draw, and a repeated question is for page -1.
        if (isAwaited() && Current().page >= 0) Show();
        return again();
    });
}

void CollectionViewContextHeroRanking::Show() {
    const Pages& pages = Current();
    const Rows* rows = pages.known.Find(pages.page);
    Switch(switcherHasPrevPage, pages.page > pages.first);
    Switch(switcherHasNextPage, pages.page < pages.last);
    Switch(switcherIsEmpty, !rows || rows->empty());
    // Set first, because only a selected row can take it back through OnSelectedRank; an empty
    // page leaves it on.
    Switch(switcherNoSelectedRank, true);
    if (!listRanks) return;
    listRanks->SetSourceList(rows ? *rows : Rows(Empty)).Renew();
    listRanks->SelectIndex(0);
    if (isTop || !rows) return;
    const auto own = std::ranges::find_if(*rows, [](const auto& row) { return row->team && row->team->_id == Team()._id; });
    if (own != rows->end())  // he stands on one of these pages only
        listRanks->SelectAndFocus([&own](auto& element) { return element.Source() == *own; });
}

/// He stands beside the list as his company has dressed him.
void CollectionViewContextHeroRanking::OnSelectedRank(UIActorBattlePowerRankingListElem& element) {
    const Ptr<ActorSchema> hero = element.Source()->actor;
    Switch(switcherNoSelectedRank, !hero);
    Switch(switcherShowsGear, element.Source()->team && UIActorRankingDetailPopup::MayOpen(*element.Source()->team));
    if (hero && modelViewer) modelViewer->SetActorRaceType(hero->race, hero->costume).Refresh();
}

void CollectionViewContextHeroRanking::ShowRankDetailPopup() {
    // The callback holds this row, so team and rank are still there for the popup when the list
    // has been refilled before the answer arrives.
    const Ptr<UIActorBattlePowerRankingInfoSource> row = listRanks ? listRanks->Source() : nullptr;
    if (!row || !row->team || !row->actor) return;
    if (!UIActorRankingDetailPopup::MayOpen(*row->team)) return UIAlert::Refuse("Error_Actor_NotOpenedActorRankDetail");
    AskServer<GameRequest::GetActorRankDetailInfo>({row->team->_id, row->actor->race}, [row](const auto& answer) {
        if (!answer.actor) return;
        for (const auto& item : answer.equips)
            if (item && item->CachedItemData())
                ActorSchemaUtil::SetEquipItemToActor(*answer.actor, ItemSchemaUtil::GetEquippedSlotType(*item, 0, true), item, nullptr, 0);
        UIActorRankingDetailPopup::Show(*row->team, row->rank, answer.actor, nullptr);
    });
}

/// One hero after the other, with a pause between them.
static int64_t UntilPostable() { return Team().lastActorRankPostTime + ActorRows().actorBattlePowerRankingPostDelay - Now(); }

void CollectionViewContextHeroRanking::ShowWhenPostable() {
    // A last post at 1000, a delay of 300 and a present time of 1100 leave 200 to wait. The time
    // belongs to the team, so a post for one hero holds back the others too.
    const int64_t left = UntilPostable();
    const Ptr<ActorSchema> hero = View() ? View()->SelectedActorSchema() : nullptr;
    const bool isOwn = hero && hero->_id != NilId;
    Switch(switcherCanPost, left <= 0 && isOwn);
    Write(labelPostBtn, String(Empty));
    TimeEventSystem& times = TimeEventSystem::Attach(Object());
    // Cleared before the early return, or the countdown begun for a former hero would go on
    // writing to the label of one who cannot be posted.
    times.Clear();
    if (left <= 0 || !isOwn) return;  // nobody waits for a hero whom he doesn't have
    times.SetTimeout("PostTimeout", TimeEventPriority::High, left)
        .SetOnUpdate([this](int64_t remaining) {
        Write(labelPostBtn,
              Localizer::LTFormat("code.uiactorbattlepowerrankingpopup.3", TimeFormatter::GetSpecifiedTimeString(remaining, 2)));
    }).SetOnTime([this](int64_t) {
        ShowWhenPostable();
        return TimeEventOnTimeResult::StopRunning;
    });
}

// The timer's callbacks write to this page, so they must not run on after it is left.
void CollectionViewContextHeroRanking::OnExit() { TimeEventSystem::Attach(Object()).Clear(); }

void CollectionViewContextHeroRanking::PostBattlePower() {
    const Ptr<ActorSchema> hero = View()->SelectedActorSchema();
    if (!hero || hero->_id == NilId) return UIAlert::Refuse("code.collectionviewcontextheroranking.3");
    if (UntilPostable() > 0) return;  // how long it takes stands beside the button
    AskServer<GameRequest::PostActorBattlePowerOnRanking>({hero->race}, [self = Ref<CollectionViewContextHeroRanking>(this)](const auto&) {
        // Set before the check on self, so that the pause counts even if the page is gone by now.
        Team().lastActorRankPostTime = Now();
        UIAlert::Tell("code.collectionviewcontextheroranking.4");
        if (!self) return;
        self->ShowWhenPostable();
        // The post may have moved places on either tab, so the kept pages are dropped before
        // anything is asked again. From the top tab it turns to the one around the company's own
        // place.
        self->top = self->near = {};
        if (self->rankTab && self->isTop) self->rankTab->SetSourceOnly("Near");
        else self->Ask(-1);
    });
}

}  // namespace game
