/*
 * Fills the popups of the chess league: the paged ranking, what a season pays, and the notice of a
 * changed tier. In the ranking, a change of tab or page goes through RequestAndInvalidate, which
 * shows a kept page or asks the server, and both ways lead to Refresh. The other two are filled
 * once, in their static Show, from the entry handed in. A tier below 0 stands for a player who has
 * no place in the league yet.
 */
#include "screens/chess/UIChessLeaguePopups.h"

#include <algorithm>

#include "account/modes/ChessDescTool.h"
#include "account/team/Session.h"
#include "data/BalanceManager.h"
#include "data/RewardRecords.h"
#include "data/TeamRecords.h"
#include "data/tables/SoundTables.h"
#include "data/tables/TextureTables.h"
#include "engine/base/Sort.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "screens/rank/AsksAgain.h"
#include "server/AskServer.h"
#include "showcase/UIEffectUtil.h"
#include "text/GameResourceDescTool.h"
#include "text/Words.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"

namespace game {

MEMBERS(UIChessRankingPopup, texPortrait, myEntryInfo, listEntries, rankTab, switcherHasEntries, switcherHasPrevPage, switcherHasNextPage)
METHODS(UIChessRankingPopup, SwitchTab, ShowPrevPage, ShowNextPage)
MEMBERS(UIChessRankRewardListElem, labelRankRewardRange, sprRewardIcons, labelRewardAmounts, stateMine)
MEMBERS(UIChessRankRewardList)
MEMBERS(UIChessRewardPopup, listReward, myEntryInfo, labelCurCrystalRewardAmount, labelCurHigherRewardAmount, switcherHasPlayed,
        switcherPaysCoins, labelNextSeason)
MEMBERS(UIChessLeagueTierChangedPopup, switcherByPromotion, chessRankEntryInfo, labelMessage, rootPromotionEffect)

// ---- the ranking ----

void UIChessRankingPopup::Show(const ChessRankEntrySchema& myEntry) {
    auto* popup = UIPopupBase::Show<UIChessRankingPopup>("Ui/Popup/Chess/ChessRankingPopup");
    if (!popup) return;
    // A copy of the caller's entry, since an answer later writes the team id into it.
    popup->_myEntry = std::make_shared<ChessRankEntrySchema>(myEntry);
    const Ptr<ActorSchema> hero = Team().FindActor(Team().repActorId);
    if (popup->texPortrait) {
        popup->texPortrait->Object().SetActive(hero != nullptr);
        if (hero) popup->texPortrait->SetPicture(PortraitTable::Instance().GetTexture(hero->race, hero->costume));
    }
    // Comes last: choosing a tab can lead to Refresh, which reads _myEntry without a check.
    if (popup->rankTab) popup->rankTab->Init("Top");
}
void UIChessRankingPopup::SwitchTab(const String& key) {
    // Whatever isn't "Near" counts as the top. The flag has to change first, because Current()
    // picks the cache by it, and the page asked for next is the one that this cache stands at.
    _isTop = key != "Near";
    RequestAndInvalidate(Current().page);
}
void UIChessRankingPopup::TurnPage(int32_t offset) {
    // Past either end nothing is asked: the player gets a refusal and the page stays.
    if (!Current().Has(offset)) return UIAlert::Refuse("code.uichessrankingpopup.1");
    RequestAndInvalidate(Current().page + offset);
}

void UIChessRankingPopup::RequestAndInvalidate(int32_t page) {
    // A page that the cache can turn to is drawn at once, without the server.
    if (Current().Turn(page)) return Refresh();
    // The address of the cache is taken when asking. If the player changes tabs before the answer
    // comes, the page is still kept with the tab it belongs to, while Refresh draws the tab open
    // by then.
    AskServer<GameRequest::GetChessRankingPaged>(this, {_isTop, page}, [this, pages = &Current()](const Ptr<Page>& answer) {
        pages->Keep(answer);
        _myEntry->teamId = answer->myTeamId;
        _totalRank = answer->totalRank;
        Refresh();
    }, AsksAgain(*this, [this] {
        // Looks at the tab open at that moment, which may not be the one first asked about, and
        // asks just when it has no page to show.
        if (!Current().Current()) RequestAndInvalidate(Current().page);
    }));
}

void UIChessRankingPopup::Refresh() {
    if (myEntryInfo) myEntryInfo->SetSource(_myEntry, std::make_shared<UIChessRankEntryInfoParam>(_totalRank));
    Switch(switcherHasPrevPage, Current().Has(-1));
    Switch(switcherHasNextPage, Current().Has(1));
    const Ptr<Page> page = Current().Current();
    // Without a tier there is nobody around the player: at leagueTier -1 the "Near" tab stays
    // empty even if a page came, while the top is still listed.
    const bool isRanked = _isTop || _myEntry->leagueTier >= 0;
    List<Ptr<ChessRankEntrySchema>> rows = page && isRanked ? page->pageEntries : List<Ptr<ChessRankEntrySchema>>(Empty);
    // Equal ranks keep the order in which they came.
    std::ranges::stable_sort(rows, std::less(), [](const auto& row) { return row->rank; });
    Switch(switcherHasEntries, !rows.empty());
    if (!listEntries) return;
    listEntries->SetSourceList(rows).Renew();
    // The rows are compared by the team id that the answer brought, so this has to follow the
    // update of _myEntry.
    if (!_isTop) listEntries->Focus([this](UIChessRankEntryListElem& elem) { return elem.Source()->teamId == _myEntry->teamId; });
}

// ---- what a season brings ----

void UIChessRankRewardListElem::SetMine(bool isMine) { game::Show(stateMine, isMine); }
void UIChessRankRewardListElem::OnRefresh() {
    if (!Source()) return;
    const ChessSeasonRewardData& row = *Source();
    const String name = ChessDescTool::BuildLeagueTierName(row);
    // A 0 in either bound means that the row isn't split by rank, and the tier's name stands
    // alone. Bounds 1 and 1 give the text with one rank, 2 and 10 the text with both.
    const bool hasRanks = row.upperRank != 0 && row.lowerRank != 0;
    Write(labelRankRewardRange, !hasRanks ? name
                                : row.upperRank == row.lowerRank
                                    ? Format(Localizer::LT("code.uichessrankrewardlistelem.1").View(), name, row.upperRank)
                                    : Format(Localizer::LT("code.uichessrankrewardlistelem.2").View(), name, row.upperRank, row.lowerRank));
    // Ends with the shorter of the two lists. A place without a reward, or with an amount of 0,
    // hides its icon and empties its label, so nothing stays from a row shown there before.
    for (size_t i = 0; i < sprRewardIcons.size() && i < labelRewardAmounts.size(); ++i) {
        const Ptr<RewardGenData> gen = row.rewardGens.ValueAt(int64_t(i));
        const int32_t amount = gen && gen->point ? gen->point->min : 0;
        sprRewardIcons[i]->Object().SetActive(amount > 0);
        labelRewardAmounts[i]->SetText(amount > 0 ? Format("{0:N0}", amount) : String(Empty));
        if (amount > 0) sprRewardIcons[i]->SetSprite(GameResourceDescTool::BuildPointSmallSprName(GameResourceType(gen->type)));
    }
}

/// Where the next season would begin after the games so far, and what keeps a lamp that would be lost.
static String OfNextSeason(const ChessRankEntrySchema& entry) {
    if (entry.leagueTier < 0) return Empty;
    const ChessBalanceData& data = ChessRows();
    const auto next = data.GetNewLeagueTierAndLpWhenSeasonEnd(entry.leagueTier, entry.lp, entry.battleCnt, entry.winCnt);
    const String name = ChessDescTool::BuildLeagueTierName(next.leagueTier, next.lp, 0, true);
    // Just a drop needs a condition. The first rule that names the present tier supplies it: a
    // winRate above 0 takes the text for winning, else the one for playing. If no rule names the
    // tier, the plain text below is used.
    if (next.leagueTier < entry.leagueTier)
        for (const Ptr<ChessSeasonLeagueTierDownData>& rule : data.seasonLeagueTierDownDatas)
            if (rule->leagueTiers.Contains(entry.leagueTier))
                return Localizer::LTFormat(rule->winRate > 0 ? "ui.chess.next.win" : "ui.chess.next.play", name, rule->battleCnt,
                                           rule->winRate);
    return Localizer::LTFormat("ui.chess.next", name);
}

void UIChessRewardPopup::Show(const ChessRankEntrySchema& myEntry) {
    auto* popup = UIPopupBase::Show<UIChessRewardPopup>("Ui/Popup/Chess/ChessRewardPopup");
    if (!popup) return;
    const ChessBalanceData& data = ChessRows();
    if (popup->myEntryInfo) popup->myEntryInfo->SetSource(std::make_shared<ChessRankEntrySchema>(myEntry));
    Switch(popup->switcherHasPlayed, myEntry.battleCnt > 0);  // a season pays those who have played in it
    const int32_t tier = std::max(myEntry.leagueTier, 0);     // whoever hasn't played yet starts in the lowest
    // The rewards are made once, together with the lambda, and both lookups share them. The first
    // gen of the type that has a point counts, and its min is the amount shown.
    const auto amountOf = [rewards = data.MakeSeasonRewards(tier, myEntry.lp, myEntry.rank)](GameResourceType type) {
        for (const auto& gen : rewards)
            if (gen->type == int32_t(type) && gen->point) return Format("{0:N0}", gen->point->min);
        return String("0");
    };
    Write(popup->labelCurCrystalRewardAmount, amountOf(GameResourceType::Crystal));
    const String coins = amountOf(GameResourceType::ChessPaidCoin);
    Write(popup->labelCurHigherRewardAmount, coins);
    // Compares the text, so it relies on amountOf answering "0" where there is no such reward.
    Switch(popup->switcherPaysCoins, coins != "0");
    Write(popup->labelNextSeason, OfNextSeason(myEntry));
    if (!popup->listReward) return;
    // The rows have to be laid out before the loop below can mark them.
    popup->listReward->SetSourceList(data.seasonRewardDatas).Renew();
    const int32_t degree = data.GetLeagueTierDegree(myEntry.leagueTier, myEntry.lp);
    bool isFound = false;
    for (UIChessRankRewardListElem* elem : popup->listReward->ContElems()) {
        if (!elem) continue;
        const ChessSeasonRewardData& row = *elem->Source();
        // Tier and degree must agree and the rank must lie within the bounds, ends included: rank
        // 7 fits 4 to 10. An upperRank below 1 takes any rank above 0. isFound leaves the mark
        // with the first match, so that a later row which takes any rank doesn't get it too.
        const bool isMine = !isFound && myEntry.rank > 0 && row.leagueTier == myEntry.leagueTier && row.degree == degree &&
                            (row.upperRank < 1 || (row.upperRank <= myEntry.rank && myEntry.rank <= row.lowerRank));
        isFound |= isMine;
        // Called with false as well, which clears a mark the row may still carry.
        elem->SetMine(isMine);
        if (isMine) popup->listReward->Focus([elem](UIChessRankRewardListElem& each) { return &each == elem; });
    }
}

// The entry has to be set, since the message dereferences it. isPromotion alone chooses the
// switcher, text, effect and sound; no earlier tier is compared.
void UIChessLeagueTierChangedPopup::Show(bool isPromotion, const Ptr<ChessRankEntrySchema>& entry) {
    auto* popup = UIPopupBase::Show<UIChessLeagueTierChangedPopup>("Ui/Popup/Chess/ChessLeagueTierChangedPopup");
    if (!popup) return;
    Switch(popup->switcherByPromotion, isPromotion);
    if (popup->chessRankEntryInfo) popup->chessRankEntryInfo->SetSource(entry);
    Write(popup->labelMessage,
          Format(Localizer::LT(isPromotion ? "code.uichessleaguetierchangedpopup.1" : "code.uichessleaguetierchangedpopup.2").View(),
                 ChessDescTool::BuildLeagueTierName(entry->leagueTier, entry->lp, entry->rank, false)));
    if (const Ref<GameObject>& root = popup->rootPromotionEffect)
        UIEffectUtil::AttachEffect(isPromotion ? "Effect/Ui/RewardGlow" : "Effect/Ui/Colder", *root, root->Layer());
    UISoundTable::PlaySound(isPromotion ? UISoundType::ItemPotenEnchantSuccess : UISoundType::ItemPotenEnchantFail);
}

}  // namespace game
