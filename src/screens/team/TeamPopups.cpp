/*
 * Runs the popups in which the player edits the team's name, description or country, reads its
 * record, or picks a pet. A static Show opens the popup, gives up quietly if none came, and fills
 * it from Team() and the balance rows. What is typed or chosen is compared with the team's present
 * value, and the change itself is left to a sequence. Yes is called only when that sequence
 * reports true, so a refused change doesn't confirm the popup. The record popup only reads, and
 * the pet popup changes nothing on the team: it hands the chosen pet to its callback.
 */
#include "screens/team/TeamPopups.h"

#include "account/adventure/AdventureCoreUtil.h"
#include "account/adventure/AdventureMainSystem.h"
#include "account/adventure/Quest.h"
#include "account/item/ItemDescTool.h"
#include "account/progress/QuestWords.h"
#include "account/team/Session.h"
#include "account/team/SquadDescTool.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/ItemRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/RecordLists.h"
#include "data/TeamRecords.h"
#include "engine/base/Sort.h"
#include "engine/text/Format.h"
#include "engine/ui/UIInput.h"
#include "engine/ui/UILabel.h"
#include "screens/adventure/AdventureContextHelper.h"
#include "screens/parts/item/EquipFilterContext.h"
#include "screens/parts/item/UIEquipFilterPopup.h"
#include "screens/team/ChangeTeamDescSequence.h"
#include "screens/team/TeamSequences.h"
#include "showcase/UIModelViewer.h"
#include "text/Localizer.h"
#include "text/StringUtil.h"
#include "text/TimeFormatter.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"
#include "ui/UIMessagePopup.h"

namespace game {

MEMBERS(UIChangeTeamNamePopup, labelDesc, labelCost, inputName, siwtcherIsFree, switcherIsNew)
METHODS(UIChangeTeamNamePopup, Enter, Change, OnTyped)
MEMBERS(UIChangeTeamDescPopup, inputDesc)
METHODS(UIChangeTeamDescPopup, Change)
MEMBERS(UIChangeTeamCountryPopup, tabContinents, listCountries, switcherIsNew)
METHODS(UIChangeTeamCountryPopup, OnContinentSelected, Confirm, OnCountrySelected)
MEMBERS(UITeamRecordPopup, labelDesc, listTeamRecord)
MEMBERS(UIPetSelectionPopup, listItem, labelName, labelDesc, modelViewer, switcherHasPetItem, switcherHasSelectedPet)
METHODS(UIPetSelectionPopup, OnSelectItem, OnUnselectItem)

/// One line, without what can't be seen.
static String Tidy(const String& typed) {
    std::string text;
    // The cast matters: bytes from 128 up belong to multibyte letters, and as a signed char they
    // would be negative and fail the test. Control characters vanish without a blank in their
    // place, so a tab between A and B leaves "AB".
    for (const char c : typed.View())
        if (uint8_t(c) >= 32 && c != 127) text += c;
    // Trimmed last, so that a blank which stood before a dropped line break at the end goes too.
    return StringUtil::Trimmed(String(text));
}

// ---- name and words ----

void UIChangeTeamNamePopup::Show(UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UIChangeTeamNamePopup>("Ui/Popup/Team/ChangeTeamNamePopup", std::move(callback));
    if (!popup) return;
    // The x is the shortest and y the longest length allowed. Only y can be enforced while typing;
    // a name that is too short is caught by InvalidNameReason.
    const Tuple2 range = ChangeTeamNameSequence::LengthRange();
    if (popup->labelCost) popup->labelCost->SetText(Format("{0:N0}", TeamRows().teamNameChangeCrystalCost));
    Write(popup->labelDesc, Format(Localizer::LT("code.uichangeteamnamepopup.1"), range.x, range.y));
    // The first change is free: the same test on nameChangeCnt lets PreCheck pass without looking
    // at the crystals.
    Switch(popup->siwtcherIsFree, Team().nameChangeCnt == 0);
    popup->inputName->limit = range.y;
    popup->inputName->SetText(Team().name);
    // Called by hand so that switcherIsNew fits the text that was just put in, before the player
    // has typed anything.
    popup->OnTyped();
}

void UIChangeTeamNamePopup::OnTyped() {
    const String name = Tidy(inputName->Text());
    // On only for a name that differs from the present one and passes the local tests. Whether
    // another team has it already is not known here; the server is asked for that in the sequence.
    Switch(switcherIsNew,
           name != Team().name && ChangeTeamNameSequence::InvalidNameReason(name) == ChangeTeamNameSequence::InvalidReasonType::Ok);
}

/// Amber is only spent by the button on which the price stands.
void UIChangeTeamNamePopup::Enter() { Team().nameChangeCnt == 0 ? Change() : inputName->Unfocus(); }
// Writes the tidied name back first, so that the player sees exactly what is sent. The unchanged
// name must be stopped here, since the sequence does not test for it; length and letters are left
// to its PostCheck.
void UIChangeTeamNamePopup::Change() {
    const String name = Tidy(inputName->Text());
    inputName->SetText(name);
    if (name == Team().name) return UIAlert::Refuse("code.uichangeteamnamepopup.3");
    ChangeTeamNameSequence::Run(name, {this, [this](bool done) {
        if (done) Yes();
    }});
}

void UIChangeTeamDescPopup::Show(UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UIChangeTeamDescPopup>("Ui/Popup/Team/ChangeTeamDescPopup", std::move(callback));
    if (!popup) return;
    popup->inputDesc->limit = TeamRows().maxTeamDescLength;
    // The field starts with the localized words, not with the raw Team().desc. HasOtherWords must
    // compare with the same call, or untouched words could count as a change.
    popup->inputDesc->SetText(TeamDescTool::GetLocalizedDesc(Team().desc));
}

bool UIChangeTeamDescPopup::HasOtherWords() const { return Tidy(inputDesc->Text()) != TeamDescTool::GetLocalizedDesc(Team().desc); }

// Asks only if the popup is closed by a touch outside while the words differ; any other result is
// let through at once. The answer may come later, from the second popup, and is true only for its
// Yes.
void UIChangeTeamDescPopup::CheckWhenClose(UIPopupResult result, Func<void(bool)> answer) {
    if (result != outsideTouchResult || !HasOtherWords()) return answer(true);
    UIMessagePopup::Show(Empty, Localizer::LT("code.uiguildnoticeeditpopup.6"), Empty, UIMessagePopup::OwnNo,
                         [answer](UIPopupResult sure) { answer(sure == UIPopupResult::Yes); });
}

void UIChangeTeamDescPopup::Change() {
    const String desc = Tidy(inputDesc->Text());
    inputDesc->SetText(desc);
    // Unchanged words need no request, so the popup just closes, without a Yes for the caller.
    // HasOtherWords reads the field again, which by now holds the tidied text.
    if (!HasOtherWords()) return Close();
    ChangeTeamDescSequence::Run(desc, {this, [this](bool done) {
        if (done) Yes();
    }});
}

// ---- the country ----

void UIChangeTeamCountryPopup::Show(const String& initialCountry, UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UIChangeTeamCountryPopup>("Ui/Popup/Team/ChangeTeamCountryPopup", std::move(callback));
    if (!popup) return;
    // Set before the list is filled, because OnContinentSelected looks for the row whose code is
    // _country. "NIL" matches no row, as that country is left out of the list, so an empty
    // initialCountry starts with nothing matched.
    popup->_country = initialCountry.empty() ? String("NIL") : initialCountry;
    // Without tabs on the popup the list would never be filled, so the whole world is loaded
    // directly.
    if (popup->tabContinents) popup->tabContinents->Init("All");
    else popup->OnContinentSelected("All");
}

// Rebuilds the list for one continent, then looks for the remembered country in it. The rows are
// bare pointers into the balance data's countryDatas and own nothing, so that data has to outlive
// the list.
void UIChangeTeamCountryPopup::OnContinentSelected(const String& continent) {
    const TeamBalanceData& rules = TeamRows();
    List<const CountryData*> countries = Empty;
    for (const auto& country : rules.countryDatas)
        if (country && country->code != "NIL" && (continent == "All" || Format("{0}", country->continent) == continent))
            countries.push_back(country.get());
    // Sorted by the name that is shown, not by the code, so the order follows what the player
    // reads.
    listCountries->customSorter = [](List<const CountryData*>& list) {
        Sort(list, [](const CountryData* a, const CountryData* b) {
            return StringUtil::CompareNames(UICountryInfo::NameOf(*a), UICountryInfo::NameOf(*b)) < 0;
        });
    };
    listCountries->SetSourceList(countries).Renew();
    listCountries->SelectAndFocus([this](UICountryListElem& element) { return element.Source()->code == _country; });
    // Needed even if no row matched, so that the switch goes off instead of keeping its state from
    // the previous continent.
    RefreshChoice();
}

// If the list has no chosen row, _country keeps its old value and only the switch goes off. So a
// country picked under "All" survives a visit to a continent without it and is found again on
// return.
void UIChangeTeamCountryPopup::RefreshChoice() {
    const CountryData* chosen = listCountries->Source();
    if (chosen) _country = chosen->code;  // so it is still chosen after a look at another continent
    Switch(switcherIsNew, chosen && chosen->code != Team().country);
}

void UIChangeTeamCountryPopup::Confirm() {
    const CountryData* chosen = listCountries->Source();
    // Only the missing choice is refused here. Choosing the present country is refused by the
    // sequence, with its own words.
    if (!chosen) return UIAlert::Refuse("code.uichangeteamcountrypopup.1");
    ChangeTeamCountrySequence::Run(chosen->code, {this, [this](bool done) {
        if (done) Yes();
    }});
}

// ---- the road so far ----

String UITeamRecordPopup::GetAdventureProgressString() {
    if (!AdventureMainSystem::HasInstance()) return Empty;
    const AdventureMainSystem& story = AdventureMainSystem::Instance();
    // The main quest comes first, unless there is none or it is still locked. Only then are the
    // areas searched.
    const Quest* main = story.QuestManager().GetPlayingMainQuest();
    if (main && main->GetState() != QuestStateType::Locked) return QuestWords::Head(main->Data().name);
    const AreaManager& areas = story.AreaManager();
    // Runs from the last area to the first, so the latest one with a quest under way wins. With
    // three areas it looks at 2, 1 and 0; with none the body never runs.
    for (int32_t i = areas.GetAreaCount(); i-- > 0;) {
        const int32_t area = areas.GetAreaAt(i)->areaId;
        // An area whose local number is 0 is passed over without asking for its quest group.
        const QuestGroup* group = AdventureCoreUtil::GetAreaLocal(area) == 0 ? nullptr : AdventureContextHelper::GetArealQuestGroup(area);
        const Quest* quest = group ? group->GetPlayingQuest() : nullptr;
        if (quest && quest->GetState() != QuestStateType::Locked && quest->GetState() != QuestStateType::Completed)
            return QuestWords::Head(quest->Data().name);
    }
    return Empty;
}

void UITeamRecordPopup::Show() {
    auto* popup = UIPopupBase::Show<UITeamRecordPopup>("Ui/Popup/Team/TeamRecordPopup");
    if (!popup) return;
    TeamSchema& team = Team();
    // The name is the player's own text, so it is escaped before it enters a label that reads
    // markup.
    if (popup->labelDesc) popup->labelDesc->SetText(Format(Localizer::LT("code.uiteamrecordpopup.1"), EscapeMarkup(team.name.View())));
    List<Ptr<UITeamRecordInfoSource>> rows = Empty;
    const auto add = [&rows](const char* sign, const char* name, const String& value) {
        rows.push_back(std::make_shared<UITeamRecordInfoSource>(Localizer::LT(name), value, sign));
    };
    const auto level = [](int32_t value) { return Format(Localizer::LT("code.uiteamrecordpopup.9"), value); };
    add("sign-calendar", "code.uiteamrecordpopup.2", TimeFormatter::GetDateString(team.createdTime));
    // The row is added even if no quest is found; its value is then empty.
    add("sign-lantern", "code.uiteamrecordpopup.3", GetAdventureProgressString());
    add("sign-thorn", "code.uiteamrecordpopup.4", level(team.GetRaid()->hunterLv));
    add("sign-fire", "code.uiteamrecordpopup.5", level(team.cookLevel));
    add("sign-potion", "code.uiteamrecordpopup.6", level(team.alcLevel));
    // This row appears only above zero, so the list has five rows or six.
    if (team.oldHelpCnt > 0)
        add("sign-friends", "code.uiteamrecordpopup.7", Format(Localizer::LT("code.uiteamrecordpopup.8"), team.oldHelpCnt));
    popup->listTeamRecord->SetSourceList(rows).Renew();
}

// ---- a pet ----

void UIPetSelectionPopup::Show(const String& selectTargetId, Func<void(UIPopupResult, const Ptr<ItemSchema>&)> callback) {
    // The callback is built before Show returns the popup, so it can't capture it directly. This
    // shared holder is filled afterwards and read when the callback runs; while it is still empty
    // the caller gets null.
    const auto opened = std::make_shared<Ref<UIPetSelectionPopup>>();
    *opened = UIPopupBase::Show<UIPetSelectionPopup>("Ui/Popup/PetSelectionPopup", [opened, callback](UIPopupResult result) {
        // The chosen pet is passed along with any result, not just Yes, so the caller must look at
        // the result before using it.
        callback(result, *opened ? (*opened)->_selectedItem : nullptr);
    });
    if (*opened) (*opened)->Init(selectTargetId);
}

void UIPetSelectionPopup::Init(const String& selectTargetId) {
    List<Ptr<ItemSchema>> pets = Empty;
    const auto add = [&pets](const List<Ptr<ItemSchema>>& items) {
        for (const auto& item : items)
            if (item && ItemTypeUtil::IsPet(item->type) && !pets.Contains(item)) pets.push_back(item);
    };
    add(Team().items);
    // Pets in the heroes' presets are gathered as well as those among the items. One pet can sit
    // in several presets, and the Contains test in add keeps it to a single row.
    for (const auto& hero : Team().actors) add(hero->GetAllPresetEquips());
    EquipPetFilterContext order;
    order.compareIsNew = false;
    // Must come before SelectAndFocus below, since OnSelectItem turns this switch on for the row
    // that gets picked.
    Switch(switcherHasSelectedPet, false);
    Switch(switcherHasPetItem, !pets.empty());
    listItem->customSorter = UIEquipFilterPopup::PetSorter(order);
    listItem->SetSourceList(pets).Renew();
    // Without one, or once that one is sold, the first shows himself.
    const Ptr<ItemSchema> own = FindRecord(pets, &ItemSchema::_id, selectTargetId);
    listItem->SelectAndFocus([&](UIItemListElem& element) { return !own || element.Source() == own; });
}

void UIPetSelectionPopup::OnSelectItem(UIItemListElem& element) {
    _selectedItem = element.Source();
    Switch(switcherHasSelectedPet, true);
    Write(labelName, ItemDescTool::GetItemName(_selectedItem->type));
    Write(labelDesc, ItemDescTool::BuildItemDesc(_selectedItem->type));
    const ItemData* data = _selectedItem->CachedItemData();
    // Item data may be missing and the viewer is optional; in either case the name and words above
    // are still shown.
    if (modelViewer && data) modelViewer->SetActorRaceType(data->petRaceType, 0).Refresh();
}
void UIPetSelectionPopup::OnUnselectItem(UIItemListElem& element) {
    // Guards against the order of events: if B is selected before A is reported as unselected,
    // _selectedItem is already B, and A's late message must not clear it.
    if (_selectedItem != element.Source()) return;
    _selectedItem = nullptr;
    Switch(switcherHasSelectedPet, false);
}

}  // namespace game
