/*
 * Opens a popup on one hero of a ranked team and sorts his equipment under tabs. Show fills in the
 * name, guild and hero; ChangeContext then picks the items for a tab from the hero held by
 * infoActor, and LookCloser opens one of them.
 */
#include "screens/hero/UIActorRankingDetailPopup.h"

#include "account/team/Session.h"
#include "data/ItemTypeUtil.h"
#include "data/TeamRecords.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "screens/parts/guild/UIGuildInfo.h"
#include "screens/parts/item/UIItemSheetPopup.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(UIActorRankingDetailPopup, labelTeamName, tabMenu, infoActor, infoGuild, listEquip, objNothing, switcherShowAbility,
        switcherHasGuild)
METHODS(UIActorRankingDetailPopup, ChangeContext, LookCloser)

bool UIActorRankingDetailPopup::MayOpen(const TeamSchema& team) { return !team.hideActorRankDetail || team._id == Team()._id; }

void UIActorRankingDetailPopup::Show(const TeamSchema& team, int32_t rank, const Ptr<ActorSchema>& actor, UIPopupCallback callback) {
    auto* popup =
        UIPopupBase::Show<UIActorRankingDetailPopup>("Ui/Popup/ActorRankingDetailPopup/ActorRankingDetailPopup", std::move(callback));
    if (!popup) return;
    // A company's name is nobody's markup.
    popup->labelTeamName->SetPlainText(rank < 1 ? Localizer::LTFormat("code.uiactorrankingdetailpopup.2", team.name)
                                                : Localizer::LTFormat("code.uiactorrankingdetailpopup.1", rank, team.name));
    Switch(popup->switcherHasGuild, team.guild != nullptr);
    if (popup->infoGuild && team.guild) popup->infoGuild->SetSource(team.guild);
    popup->infoActor->SetSource(actor, UIActorInfoParam::Own());
    // The hero has to be set before this, since ChangeContext reads infoActor's source without a
    // test.
    popup->tabMenu->Init("Equip");
}

void UIActorRankingDetailPopup::ChangeContext(const String& name) {
    Switch(switcherShowAbility, name == "Ability");
    List<Ptr<ItemSchema>> worn = Empty;
    // Runes pass only under "Rune", and other items under the remaining names: for "Equip" both
    // sides are false for a sword, so it is kept. Empty slots are skipped. as_const selects the
    // const form of GetPresetEquips.
    for (const auto& item : std::as_const(*infoActor->Source()).GetPresetEquips(0))
        if (item && ItemTypeUtil::IsRune(item->type) == (name == "Rune")) worn.push_back(item);
    listEquip->SetSourceList(worn).Renew();
    game::Show(objNothing, worn.empty());
}

void UIActorRankingDetailPopup::LookCloser(UIItemListElem& element) {
    const auto about = std::make_shared<UIItemInfoParam>();
    // The sheet is told who wears the item, not just which item it is.
    about->targetActorSchema = infoActor->Source();
    UIItemSheetPopup::Show(element.Source(), about);
}

}  // namespace game
