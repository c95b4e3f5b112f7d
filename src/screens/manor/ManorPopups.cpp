/*
 * Opens the ranking of one manor, fetches it from the server page by page and turns stored scores
 * into text. Show stores the manor type, and Ask sends it along with the page wanted. The answer
 * is repacked into the Page that the shared ranking popup takes.
 */
#include "screens/manor/ManorPopups.h"

#include "account/modes/ManorDefenseDescTool.h"
#include "account/modes/RankDataSchemaUtil.h"
#include "account/team/Session.h"
#include "data/ManorRecords.h"
#include "engine/object/Members.h"
#include "server/AskServer.h"
#include "server/requests/ManorRequests.h"
#include "text/Localizer.h"

namespace game {

MEMBERS(UIManorDefenseRankingListPopup)
MEMBERS(UIManorDefenseRulePopup)

void UIManorDefenseRankingListPopup::Show(int32_t manorType) {
    auto* popup = UIPopupBase::Show<UIManorDefenseRankingListPopup>("Ui/Popup/ManorDefense/ManorDefenseRankingListPopup");
    if (!popup) return;
    // Set before Init, so that a request made from there on carries this manor and not the default
    // of 1.
    popup->_manorType = manorType;
    popup->Init(Localizer::LTFormat("ui.manor.ranking", ManorDefenseDescTool::BuildManorName(manorType)));
}

void UIManorDefenseRankingListPopup::Ask(bool isTop, int32_t page, Answer answer) {
    AskServer<GameRequest::GetManorDefenseRankingList>({_manorType, isTop, page}, [answer](const auto& got) {
        // Page is filled by position, so these values must stay in the order of its fields.
        const auto page =
            std::make_shared<Page>(Page{got.pageRanks, got.teams, got.repActors, got.totalRank, got.myRank, got.myScore, got.pageTopRank,
                                        got.page2ndRank, got.myPageIndex, got.minPageIndex, got.maxPageIndex, got.page});
        // Done before the page is handed over, so the receiver gets the rows in their final order.
        RankDataSchemaUtil::PutFirstAmongEquals(page->pageRanks, Team()._id.View());
        answer(page);
    }, Again());
}

String UIManorDefenseRankingListPopup::ScoreOf(const RankDataSchema& rank) const {
    // One stored number holds both the degree and the score within it, so it has to be split
    // before either can be shown.
    const auto [degree, score] = ManorDefenseBalanceData::ExtractScore(int32_t(rank.s));
    return Localizer::LTFormat("ui.manor.score", ManorDefenseDescTool::BuildManorDegreeName(degree), score);
}

}  // namespace game
