/*
 * Lists the towers of the data table, shows the picked one in an info panel and opens the layout
 * view where towers are placed. The pick is kept in Param()->towerType, written on selection and
 * read again by OnEnter. PlaceTowers doesn't use that pick: it hands over a manor and a degree.
 */
#include "screens/manor/ManorDefenseViewContextTowerList.h"

#include <algorithm>

#include "account/team/Session.h"
#include "data/BalanceManager.h"
#include "screens/manor/ManorTowerLayoutView.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(ManorDefenseViewContextTowerList, towerInfo, towerList)
METHODS(ManorDefenseViewContextTowerList, OnSelectedTowerListElem, PlaceTowers)

void ManorDefenseViewContextTowerList::OnEnter() {
    List<Ptr<UITowerInfoSource>> towers = Empty;
    for (const auto& row : ManorDefenseRows().towers) towers.push_back(std::make_shared<UITowerInfoSource>(row.get()));
    towerList->SetSourceList(towers).Renew();
    const int32_t wanted = Param()->towerType;
    if (wanted > 0) towerList->SelectAndFocus([wanted](UITowerListElem& elem) { return elem.Source()->data->type == wanted; });
    // Covers both no wanted tower and one that isn't in the list.
    if (towerList->SelectedElems().empty()) towerList->SelectIndex(0);
}

void ManorDefenseViewContextTowerList::OnSelectedTowerListElem(UITowerListElem& elem) {
    Param()->towerType = elem.Source()->data->type;
    if (towerInfo) towerInfo->SetSource(elem.Source());
}

/// At the manor that was looked at last, for the hardest step that it has come to.
void ManorDefenseViewContextTowerList::PlaceTowers() {
    const Ptr<ManorSchema> manor = Team().GetManorDefense()->GetManor(View()->ManorType());
    const auto param = std::make_shared<ManorTowerLayoutViewParam>();
    param->type = manor->type;
    // Keeps the degree a valid index. With 5 degrees the indices run from 0 to 4, so 5 becomes 4
    // and -1 becomes 0. The clamp needs its bounds in order, so a manor must have at least one
    // degree.
    param->degree = std::clamp(manor->degree, 0, int32_t(manor->CachedData()->degrees.size()) - 1);
    ViewLoader::Instance().Push(ViewType::ManorTowerLayoutView, param);
}

}  // namespace game
