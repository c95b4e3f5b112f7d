#include "screens/minigame/UIMiniGameRankingListPopup.h"

#include "account/modes/MiniGameDeals.h"
#include "account/team/Session.h"
#include "data/PlanSchemaUtil.h"
#include "data/RecordLists.h"
#include "data/tables/TextureTables.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "screens/minigame/MiniGameUtil.h"
#include "screens/rank/AsksAgain.h"
#include "server/AskServer.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"

namespace game {

MEMBERS(UIMiniGameRankingListElem, texRepActor, labelRank, labelTeamName, labelScore, objSelf)
MEMBERS(UIMiniGameRankingList)
MEMBERS(UIMiniGameRankRewardListElem, labelRankRange, listRewards, objInRank)
MEMBERS(UIMiniGameRankRewardList)
MEMBERS(UIMiniGameRankingListPopup, tabMenu, texRepActor, labelTitle, labelMyRank, labelMyRankRate, labelWeekLeft, listRankers,
        listRankRewards, switcherByTab, switcherHasRank, switcherHasPrevPage, switcherHasNextPage)
MAY_LACK(UIMiniGameRankingListPopup, labelWeekLeft, listRankRewards)
METHODS(UIMiniGameRankingListPopup, SwitchTab, ShowPrevPage, ShowNextPage)

namespace {

void ShowFace(const Ref<UITexture>& picture, const Ptr<ActorSchema>& hero) {
    if (!picture) return;
    picture->Object().SetActive(hero != nullptr);
    if (hero) picture->SetPicture(PortraitTable::Instance().GetTexture(hero->race, hero->costume));
}

/// "1", "4 to 10", or shares of all who have played.
String RangeOf(const RankRewardData& row) {
    const auto text = [](const char* number, auto... args) {
        return Localizer::LTFormat(std::string("code.uirankrewardinfo.") + number, args...);
    };
    if (row.from != 0 && row.to != 0)
        return row.to == row.from ? text("1", row.from) : row.to == -1 ? text("2", row.from) : text("3", row.from, row.to);
    if (row.fromPercent == 0) return text("4", row.toPercent);
    return row.toPercent == -1 ? text("5", row.fromPercent) : text("6", row.fromPercent, row.toPercent);
}

}  // namespace

void UIMiniGameRankingListElem::OnRefresh() {
    const Value source = Source();
    if (!source) return;
    ShowFace(texRepActor, source->actor);
    if (labelRank) labelRank->SetText(Format("{0}", source->rank->cachedRank));
    if (labelTeamName) labelTeamName->SetPlainText(source->team ? source->team->name : Empty);  // others have chosen it
    if (labelScore) labelScore->SetText(source->score);
    if (objSelf) objSelf->SetActive(source->rank->m == Team()._id);
}

void UIMiniGameRankRewardListElem::OnRefresh() {
    const Value source = Source();
    if (!source || !source->rankRewardData) return;
    if (labelRankRange) labelRankRange->SetText(RangeOf(*source->rankRewardData));
    if (listRewards) listRewards->SetSourceList(source->rankRewardData->rewardGens).Renew();
    if (objInRank) objInRank->SetActive(source->isInRank);
}

void UIMiniGameRankingListPopup::Show(MiniGameType type) {
    auto* popup = UIPopupBase::Show<UIMiniGameRankingListPopup>("Ui/Popup/MiniGame/MiniGameRankingListPopup");
    if (!popup) return;
    popup->_type = type;
    popup->Init(Localizer::LT(Format("MiniGameName_{0}", int32_t(type)).View()));
}

void UIMiniGameRankingListPopup::Init(const String& title) {
    Write(labelTitle, title);
    const TeamSchema& team = Team();
    Ptr<ActorSchema> own;
    for (const Ptr<ActorSchema>& hero : team.actors)
        if (hero->_id == team.repActorId) own = hero;
    ShowFace(texRepActor, own);
    if (tabMenu) tabMenu->Init("Top");
}

void UIMiniGameRankingListPopup::SwitchTab(const String& key) {
    Switch(switcherByTab, key == "Reward" ? "Reward" : "Ranks");
    RequestAndInvalidate(Current() ? Current()->page : -1);
}

RankingPages<UIMiniGameRankingListPopup::Page>* UIMiniGameRankingListPopup::Current() {
    const String key = tabMenu ? tabMenu->Source() : Empty;
    return key == "Top" ? &cachedTop : key == "Near" ? &cachedNear : nullptr;
}
bool UIMiniGameRankingListPopup::HasPage(int32_t offset) {
    const RankingPages<Page>* pages = Current();
    return pages && pages->Has(offset);
}
void UIMiniGameRankingListPopup::TurnPage(int32_t offset) {
    if (!HasPage(offset)) return UIAlert::Refuse("code.uiminigamerankinglistpopup.4");
    RequestAndInvalidate(Current()->page + offset);
}

void UIMiniGameRankingListPopup::RequestAndInvalidate(int32_t page) {
    RankingPages<Page>* pages = Current();
    if (!pages || pages->Turn(page)) return Refresh();
    Ask(pages == &cachedTop, page, [self = Ref<UIMiniGameRankingListPopup>(this), pages](const Ptr<Page>& answer) {
        if (!self) return;
        pages->Keep(answer);
        self->totalRank = answer->totalRank;
        self->myRank = answer->myRank;
        self->Refresh();
    });
}
void UIMiniGameRankingListPopup::Ask(bool isTop, int32_t page, Answer answer) {
    AskServer<GameRequest::GetMiniGameRankingPaged>({int32_t(_type), isTop, page}, std::move(answer), Again());
}
Func<bool()> UIMiniGameRankingListPopup::Again() {
    return AsksAgain(*this, [this] {
        if (const RankingPages<Page>* pages = Current(); pages && !pages->Current()) RequestAndInvalidate(pages->page);
    });
}
String UIMiniGameRankingListPopup::ScoreOf(const RankDataSchema& rank) const { return FormatValue(rank.s).Text("#,##0"); }

void UIMiniGameRankingListPopup::Refresh() {
    if (labelMyRank)
        labelMyRank->SetText(myRank < 1 ? Localizer::LT("code.uiminigamerankinglistpopup.1")
                                        : Localizer::LTFormat("code.uiminigamerankinglistpopup.2", myRank));
    const int32_t top = MiniGameUtil::TopPercent(myRank, totalRank);
    Write(labelMyRankRate, top > 0 ? Localizer::LTFormat("code.uiminigamerankinglistpopup.3", top) : String(Empty));
    Switch(switcherHasPrevPage, HasPage(-1));
    Switch(switcherHasNextPage, HasPage(1));

    const RankingPages<Page>* pages = Current();
    if (!pages) return RefreshRewards();
    const Ptr<Page> page = pages->Current();
    if (!page || !listRankers) return;
    List<Ptr<UIMiniGameRankingListElemSource>> rows = Empty;
    for (const Ptr<RankDataSchema>& rank : page->pageRanks) {
        const auto row = std::make_shared<UIMiniGameRankingListElemSource>();
        row->rank = rank;
        row->score = ScoreOf(*rank);
        row->team = FindRecord(page->teams, &TeamSchema::_id, rank->m);
        row->actor = FindRecord(page->repActors, &ActorSchema::teamId, rank->m);
        rows.push_back(row);
    }
    Switch(switcherHasRank, !rows.empty());
    listRankers->SetSourceList(rows).Renew();
    const String& own = Team()._id;
    if (pages == &cachedNear) listRankers->Focus([&own](UIMiniGameRankingListElem& element) { return element.Source()->rank->m == own; });
}

void UIMiniGameRankingListPopup::RefreshRewards() {
    const MiniGameData* data = MiniGameDeals::FindData(int32_t(_type));
    if (!data || !listRankRewards) return;
    const int64_t weekEnd = PlanSchemaUtil::GetNextTimeRangeOfPlan(data->rankResetPlan.get(), Now()).start;
    Write(labelWeekLeft, Localizer::LTFormat("ui.stalls.weekends", TimeFormatter::GetSpecifiedTimeString(weekEnd - Now(), 2)));
    const RankRewardData* own = myRank >= 1 ? RankRewardData::Find(data->rankRewards, myRank, totalRank) : nullptr;
    List<Ptr<UIMiniGameRankRewardListElemSource>> rows = Empty;
    for (const Ptr<RankRewardData>& row : data->rankRewards)
        rows.push_back(std::make_shared<UIMiniGameRankRewardListElemSource>(UIMiniGameRankRewardListElemSource{row, row.get() == own}));
    listRankRewards->SetSourceList(rows).Renew();
    listRankRewards->Focus([](UIMiniGameRankRewardListElem& element) { return element.Source()->isInRank; });
}

}  // namespace game
