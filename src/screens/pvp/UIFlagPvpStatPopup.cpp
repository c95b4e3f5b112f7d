/*
 * Shows the heroes' figures of a league as a table, and a second popup that chooses how it is
 * sorted. Show asks the server, ShowStat decides between table and empty state, and Invalidate
 * builds columns and rows, which must keep the same order. The filter popup knows nothing of the
 * table: it gets the present column and direction, and reports each change through a callback.
 * Columns are named by index in both popups, so Hero and BattleCount must match the order in
 * Invalidate.
 */
#include "screens/pvp/UIFlagPvpStatPopup.h"

#include "account/hero/ActorDescTool.h"
#include "data/BattleStatRecords.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "server/AskServer.h"
#include "server/GameClient.h"
#include "server/requests/FlagPvpRequests.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIFilterBasePopup.h"
#include "ui/UIGridTable.h"
#include "ui/resource/OwnLook.h"

namespace game {

MEMBERS(UIFlagPvpStatPopup, gridTable, fixedColumnWidth, columnWidth, switcherHasInited, switcherHasData)
METHODS(UIFlagPvpStatPopup, ShowFilter)
MEMBERS(UIFlagPvpStatFilterPopup, tabSorts, switcherIsDescending, sortAscending, sortDescending, labelsDescending, labelsAscending)
METHODS(UIFlagPvpStatFilterPopup, OnSort, OnResetSort, OnToggleDescending, SortAscending, SortDescending)

static constexpr int32_t Hero = 0, BattleCount = 1;  // columns; everything begins with the second

namespace {

// std::get throws if the value holds another type, so a race must go into its row as an int32_t.
String NameOf(const UIGridTableValue& race) { return ActorDescTool::GetActorName(std::get<int32_t>(race)); }

/// Whose numbers stand in the row.
class UIFlagPvpStatHero : public UIGridTableCell {
    COMPONENT(UIFlagPvpStatHero, UIGridTableCell)
public:
    void Refresh(const UIGridTableColumn&) override {
        Write(labelName, NameOf(data));
        if (texFace) texFace->SetPicture(OwnLook::Face(std::get<int32_t>(data)));
    }

private:
    Ref<UITexture> texFace;
    Ref<UILabel> labelName;
};
MEMBERS(UIFlagPvpStatHero, texFace, labelName)

}  // namespace

void UIFlagPvpStatPopup::Show(FlagPvpType type) {
    auto* popup = UIPopupBase::Show<UIFlagPvpStatPopup>("Ui/Popup/FlagPvp/FlagPvpStatPopup");
    if (!popup) return;
    // Until an answer or a failure comes, neither figures nor their absence are claimed.
    Switch(popup->switcherHasInited, false);
    // An answer without a stat hands on null, which ends in the same empty state as a failed
    // request.
    AskServer<GameRequest::GetFlagPvpStat>(popup, {int32_t(type)}, [popup](const auto& answer) { popup->ShowStat(answer.stat.get()); },
                                           [popup] {
        popup->ShowStat(nullptr);  // there is nothing to read, and that is said here
        return true;
    });
}

void UIFlagPvpStatPopup::ShowStat(const FlagPvpStatSchema* stat) {
    const bool hasData = stat && !stat->records.empty();
    // Set even without data: the waiting is over either way, and switcherHasData tells the two
    // results apart.
    Switch(switcherHasInited, true);
    Switch(switcherHasData, hasData);
    if (hasData) Invalidate(*stat);
}

void UIFlagPvpStatPopup::Invalidate(const FlagPvpStatSchema& stat) {
    if (!gridTable) return;
    constexpr const char* Whole = "{0:N0}";
    constexpr const char* Broken = "{0:N2}";
    // The order here is the order of the values in each row below; a new column needs its value at
    // the same place there. The name is also the end of the header's text key, as in
    // FlagPvpStatHeader_BattleCnt.
    constexpr struct {
        const char *name, *format;
    } Columns[] = {{"Race", ""},       {"BattleCnt", Whole}, {"AvgAtk", Whole},  {"AvgDef", Whole},   {"AvgHealed", Whole},
                   {"AvgHeal", Whole}, {"AvgEvd", Broken},   {"AvgCri", Broken}, {"AvgKill", Broken}, {"TotDeath", Whole}};
    List<UIGridTableColumn> headers = Empty;
    for (const auto& [name, format] : Columns) {
        // The new column is counted already, so a size of 1 below means the first one, which gets
        // the hero cell and the fixed width.
        UIGridTableColumn& column = headers.emplace_back();
        column.name = Localizer::LT(Format("FlagPvpStatHeader_{0}", name));
        column.headerPrefab = LoadAsset<const Template>("ui/prefab/FlagPvpStatHeader");
        column.cellPrefab = LoadAsset<const Template>(headers.size() == 1 ? "ui/prefab/FlagPvpStatHero" : "ui/prefab/FlagPvpStatCell");
        column.fmt = format;
        column.fixedWidth = headers.size() == 1 ? fixedColumnWidth : columnWidth;
    }
    // The cell holds the race's number but shows a name, so the column is compared by name. The
    // strings from NameOf live until the end of the whole expression, so both views stay valid
    // during the comparison.
    headers[Hero].customSorter = [](const auto& a, const auto& b) { return NameOf(a).View().compare(NameOf(b).View()); };
    List<UIGridTable::Row> rows = Empty;
    for (const auto& hero : stat.records)
        rows.push_back({hero->race, hero->battleCnt, hero->avgAtk, hero->avgDef, hero->avgHealed, hero->avgHeal, hero->avgEvd, hero->avgCri,
                        hero->avgKill, hero->totDeath});
    gridTable->SetHeaders(headers);
    gridTable->SetRowDatas(rows);
    gridTable->Renew();
    // Most battles first, the same order to which OnResetSort returns.
    gridTable->SortByHeaderIdx(BattleCount, true);
}

// ---- sorted by what ----

void UIFlagPvpStatPopup::ShowFilter() {
    if (!gridTable) return;
    // The callback keeps its own Ref to the table and tests it, since the table may be gone by the
    // time a choice is made.
    UIFlagPvpStatFilterPopup::Show(gridTable->SortedHeaderIdx(), gridTable->IsDescendingSort(),
                                   [table = gridTable](int32_t column, bool isDescending) {
        if (table) table->SortByHeaderIdx(column, isDescending);
    });
}

void UIFlagPvpStatFilterPopup::Show(int32_t column, bool isDescending, SortCallback callback) {
    auto* popup = UIPopupBase::Show<UIFlagPvpStatFilterPopup>("Ui/Popup/FlagPvp/FlagPvpStatFilterPopup");
    if (!popup) return;
    // Direction and callback are in place before a tab is chosen, because OnSort reads both.
    popup->isDescending = isDescending;
    popup->sortCallback = std::move(callback);
    if (popup->tabSorts) popup->tabSorts->Init(column);
    // Without Tell: the table is already sorted this way.
    popup->ShowOrder();
}
void UIFlagPvpStatFilterPopup::ShowOrder() {
    Switch(switcherIsDescending, isDescending);
    game::Show(sortAscending, !isDescending);
    game::Show(sortDescending, isDescending);
    // The hero column is sorted by name and gets other words for its two directions than the
    // columns of figures.
    NameSortWays(tabSorts && tabSorts->Source() == Hero ? "Name" : "Figure", labelsDescending, labelsAscending);
}
// The argument isn't needed, since ShowOrder and Tell read the column from tabSorts.
void UIFlagPvpStatFilterPopup::OnSort(int32_t) {
    ShowOrder();
    Tell();
}
void UIFlagPvpStatFilterPopup::OnResetSort() {
    isDescending = true;
    if (tabSorts) tabSorts->Init(BattleCount);
    ShowOrder();
    Tell();
}
void UIFlagPvpStatFilterPopup::OnToggleDescending() {
    isDescending = !isDescending;
    ShowOrder();
    Tell();
}
void UIFlagPvpStatFilterPopup::SortAscending() {
    // Choosing the direction that is already set does nothing, so the table isn't sorted again for
    // it.
    if (isDescending) OnToggleDescending();
}
void UIFlagPvpStatFilterPopup::SortDescending() {
    if (!isDescending) OnToggleDescending();
}

}  // namespace game
