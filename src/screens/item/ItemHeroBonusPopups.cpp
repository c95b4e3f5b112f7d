/*
 * Lets the player pick a hero bonus and a hero for an item, and shows an order once more before it
 * is accepted. The selection popup keeps the running choice inside its own clone of the item: a
 * pick of a bonus or a hero goes through Choose, which writes the clone and redraws, and on Yes
 * the choice is read back from the clone and handed to the callback. The confirm popup changes
 * nothing; it displays what it was given and turns down a Yes when type, bonus and race don't fit
 * together by the item tables. In both, 0 means that nothing was chosen.
 */
#include "screens/item/ItemHeroBonusPopups.h"

#include "account/hero/ActorDescTool.h"
#include "account/item/ItemDescTool.h"
#include "account/item/ItemSchemaUtil.h"
#include "account/item/OptionPotentials.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/RowOf.h"
#include "engine/object/Members.h"
#include "engine/record/Copy.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "screens/item/ItemSelectionPopups.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"
#include "ui/UIMessagePopup.h"
#include "ui/resource/OwnLook.h"

namespace game {

MEMBERS(UIItemHeroBonusInfo, texPortrait, labelFormatters, switchers)
MEMBERS(UIItemHeroBonusListElem)
MEMBERS(UIItemHeroBonusList)
MEMBERS(UIItemHeroBonusOptionSelectionPopup, infoCraftBuffOpGroup, listHeroBonus, labelTitle, labelActorName, switcherHasHero,
        switcherSuitsSeveral)
METHODS(UIItemHeroBonusOptionSelectionPopup, OnSelectedHeroBonus, OnSelectActor)

MEMBERS(UIItemHeroBonusOptionConfirmPopup, labelMsg, labelItemName, labelBonusName, labelActorName, texPortrait, infoItem, listPrice,
        switcherHasHeroBonusType, switcherHasRaceType, switcherHasItem, switcherIsForHimAlone, switcherIsByLot)

using Popup = UIItemHeroBonusOptionSelectionPopup;

void UIItemHeroBonusInfo::OnRefresh() {
    if (!Source()) return;
    if (texPortrait) texPortrait->SetPicture(OwnLook::Face(Source()->reqHeroRaceTypes.ValueAt(0)));
    // The hero's name is given only when the bonus suits exactly one. With {7} the Hero value
    // reads as the name of 7; with {7, 9} it falls through to the bonus name, the same text that
    // Name gets.
    AnswerLayout([this](LabelFormatterValueType value) -> FormatValue {
        const List<int32_t>& heroes = Source()->reqHeroRaceTypes;
        if (value == LabelFormatterValueType::Hero && heroes.size() == 1) return ActorDescTool::GetActorName(heroes[0]);
        return value == LabelFormatterValueType::None ? String(Empty) : ItemDescTool::BuildHeroBonusName(Source()->bonusType);
    }, [](LabelFormatterConditionType condition) { return condition == LabelFormatterConditionType::Always; });
}

void Popup::Show(const Ptr<ItemSchema>& item, int32_t potentialTableType, int32_t selectedHeroBonusType, int32_t selectedRaceType,
                 Func<void(int32_t, int32_t)> onConfirm) {
    const ItemData* data = item ? item->CachedItemData() : nullptr;
    // An unknown item opens nothing, and then the callback is never kept or called.
    Popup* popup = data ? UIPopupBase::Show<Popup>("Ui/Popup/Item/ItemHeroBonusOptionSelectionPopup") : nullptr;
    if (!popup) return;
    popup->_item = Clone(item);
    Write(popup->labelTitle, UIItemActorCardSelectionPopup::TitleFor(item->type));
    popup->_potentialTableType = potentialTableType;
    popup->_old = {selectedHeroBonusType, selectedRaceType};
    popup->_onConfirm = std::move(onConfirm);
    // Choose writes into _item and reads _potentialTableType, so both must be set before it. It
    // comes before the list is filled, so that labels and option preview are right even in a
    // layout without a list.
    popup->Choose(popup->_old);
    if (!popup->listHeroBonus) return;
    List<const ItemHeroBonusData*> bonuses = Empty;
    // A bonus is offered when its row exists and at least one of its heroes passes the item's
    // matching tag. OnSelectActor filters the same way, so a bonus in this list has somebody to
    // choose there.
    for (const int32_t type : data->heroBonusTypes)
        if (const auto* bonus = ItemRows().FindHeroBonusData(type);
            bonus && !ItemSchemaUtil::FilterHeroesWithMatchingTag(bonus->reqHeroRaceTypes, data->matchingTag).empty())
            bonuses.push_back(bonus);
    popup->listHeroBonus->SetSourceList(bonuses).Renew();
    if (selectedHeroBonusType != 0)
        popup->listHeroBonus->SelectAndFocus(
            [&](UIItemHeroBonusListElem& elem) { return elem.Source()->bonusType == selectedHeroBonusType; });
}

// The one place where the clone's bonus and hero are written after Show has made it, so what is
// displayed and what Chosen() reads stay the same.
void Popup::Choose(Choice choice) {
    _item->heroBonus = choice.heroBonusType;
    // No hero is an empty list, not a list with a 0 in it. Chosen() relies on ValueAt(0) giving 0
    // for the empty list.
    _item->heroes = choice.raceType != 0 ? List<int32_t>{choice.raceType} : List<int32_t>(Empty);
    if (labelActorName)
        labelActorName->SetText(choice.raceType != 0 ? ActorDescTool::GetActorName(choice.raceType)
                                                     : Localizer::LT("code.uiitemherobonusoptionselectionpopup.1"));
    Switch(switcherHasHero, choice.raceType != 0);
    const ItemHeroBonusData* bonus = ItemRows().FindHeroBonusData(choice.heroBonusType);
    // Choosing a hero makes sense only if the bonus suits two or more; a bonus without a row turns
    // this off.
    if (switcherSuitsSeveral) switcherSuitsSeveral->Switch(bonus && bonus->reqHeroRaceTypes.size() > 1);
    if (!infoCraftBuffOpGroup) return;
    // Worked out after the clone has got its new bonus and hero, as the range is asked for the
    // item as it now stands: x is the weakest, y the strongest.
    const Tuple2 range = PotentialsOfOptions(*_item, _potentialTableType);
    const auto about = std::make_shared<UIItemCraftBuffOpGroupParam>();
    about->minPoten = range.x;
    about->maxPoten = range.y;
    infoCraftBuffOpGroup->SetSource(_item, about);
}

/// What suits one hero is for him. Otherwise who was chosen stays, if it suits him, too.
void Popup::OnSelectedHeroBonus(UIItemHeroBonusListElem& elem) {
    const ItemHeroBonusData& bonus = *elem.Source();
    int32_t race = _item->heroes.ValueAt(0);
    // With a bonus for {7}, 7 is taken whoever was chosen before. With {7, 9}, a chosen 9 stays, a
    // chosen 3 is dropped with an alert, and 0 stays 0 without one. A race of 0 isn't final:
    // CheckWhenClose refuses Yes until a hero is picked.
    if (bonus.reqHeroRaceTypes.size() == 1) {
        race = bonus.reqHeroRaceTypes[0];
    } else if (race != 0 && !bonus.reqHeroRaceTypes.Contains(race)) {
        race = 0;
        UIAlert::Refuse("code.forgeviewcontextrare.5");
    }
    Choose({bonus.bonusType, race});
}

void Popup::OnSelectActor() {
    const ItemHeroBonusData* bonus = ItemRows().FindHeroBonusData(_item->heroBonus);
    // The heroes on offer come from the bonus, so without one there is nobody to show.
    if (!bonus) return;
    UIItemActorCardSelectionPopup::Show(
        ItemSchemaUtil::FilterHeroesWithMatchingTag(bonus->reqHeroRaceTypes, _item->CachedItemData()->matchingTag),
        [popup = Ref(this)](int32_t race) {
        // The answer comes later, when this popup may be gone, hence the Ref. 0 means that the
        // hero popup was left without a pick, and then the earlier hero stays. The bonus is read
        // from the clone at that moment, not when the hero popup was opened.
        if (popup && race != 0) popup->Choose({popup->_item->heroBonus, race});
    }, UIItemActorCardSelectionPopup::TitleFor(_item->type), _item->heroes.ValueAt(0));
}

// Each path calls answer once: with false the popup stays, with true it may close. Yes needs a
// hero, and any other way out asks first if something was changed.
void Popup::CheckWhenClose(UIPopupResult result, Func<void(bool)> answer) {
    const Choice chosen = Chosen();
    if (result == UIPopupResult::Yes) {
        if (chosen.raceType == 0) {
            UIAlert::Refuse("code.uiitemherobonusoptionselectionpopup.2");
            return answer(false);
        }
        // The callback hears the choice before the popup is let go, while the clone and its values
        // are still there.
        if (_onConfirm) _onConfirm(chosen.heroBonusType, chosen.raceType);
        return answer(true);
    }
    // Values are compared, not whether anything was touched: {3, 7} changed to {3, 9} and back to
    // {3, 7} leaves without a question.
    if (chosen == _old) return answer(true);
    // The answer is held back until the player has decided, long after this method has returned,
    // so the function is captured by value.
    UIMessagePopup::Show(Empty, Localizer::LT("code.uiitemherobonusoptionselectionpopup.3"),
                         Localizer::LT("code.uiitemherobonusoptionselectionpopup.4"),
                         Localizer::LT("code.uiitemherobonusoptionselectionpopup.5"),
                         [answer](UIPopupResult leaves) { answer(leaves == UIPopupResult::Yes); });
}

// ---- once more ----

/// Whether a thing that was made for this hero fits no other.
static bool IsForHimAlone(int32_t itemType, int32_t race) {
    // A trial item with nothing but a type and this hero is tried on by a bare hero of every other
    // race, so nothing of the player's own items or heroes plays a part.
    ItemSchema item;
    item.type = itemType;
    item.heroes = {race};
    // Race 0 and an unknown type give no before anybody tries it on. After that a single other
    // race that can equip it is enough for no.
    return race != 0 && RowOf::Item(itemType) && std::ranges::none_of(ActorRows().CachedHeroRaceType(), [&](int32_t other) {
        ActorSchema hero;
        hero.race = other;
        return other != race && ItemSchemaUtil::CanEquip(item, hero);
    });
}

void UIItemHeroBonusOptionConfirmPopup::Show(const String& msg, int32_t itemType, int32_t selectedHeroBonusType, int32_t selectedRaceType,
                                             const GameResources& price, UIPopupCallback callback) {
    auto* popup =
        UIPopupBase::Show<UIItemHeroBonusOptionConfirmPopup>("Ui/Popup/Item/ItemHeroBonusOptionConfirmPopup", std::move(callback));
    if (!popup) return;
    popup->_itemType = itemType;
    popup->_selectedHeroBonusType = selectedHeroBonusType;
    popup->_selectedRaceType = selectedRaceType;
    Write(popup->labelMsg, msg);
    // Type 0 is a thing not known yet, so its name stays empty and the switcher below tells the
    // layout that there is no item.
    Write(popup->labelItemName, itemType != 0 ? ItemDescTool::GetItemName(itemType) : String(Empty));
    if (popup->listPrice) popup->listPrice->SetSourceList(price).Renew();
    Switch(popup->switcherHasItem, itemType != 0);
    Switch(popup->switcherHasHeroBonusType, selectedHeroBonusType != 0);
    Switch(popup->switcherHasRaceType, selectedRaceType != 0);
    Switch(popup->switcherIsForHimAlone, IsForHimAlone(itemType, selectedRaceType));
    if (selectedHeroBonusType != 0) Write(popup->labelBonusName, ItemDescTool::BuildHeroBonusName(selectedHeroBonusType));
    if (selectedRaceType != 0) {
        Write(popup->labelActorName, Localizer::LTFormat("ui.forge.forhero", ActorDescTool::GetActorName(selectedRaceType)));
        if (popup->texPortrait) popup->texPortrait->SetPicture(OwnLook::Face(selectedRaceType));
    }
    const ItemData* data = RowOf::Item(itemType);
    // An item can favour somebody in two ways: its first bonus hero is the only one who can equip
    // it, or it has hero bonus options at its lowest rarity. The test for data comes first, as
    // minRarity is read from it.
    const bool suitsSomebody = data && (IsForHimAlone(itemType, ItemSchemaUtil::FindBonusHeroes(itemType).ValueAt(0)) ||
                                        ItemRows().FindHeroBonusBuffOpCount(itemType, data->minRarity) > 0);
    // On only while no hero is chosen and the item could favour one. With race 0 and two such
    // options it is on; with race 7 it is off.
    Switch(popup->switcherIsByLot, selectedRaceType == 0 && suitsSomebody);
    if (!data || !popup->infoItem) return;
    // A sample for display, with type and lowest rarity only. The chosen bonus and hero aren't put
    // on it; they have their own labels.
    const auto item = std::make_shared<ItemSchema>();
    item->type = itemType;
    item->rarity = data->minRarity;
    popup->infoItem->SetSource(item);
}

// Returns the text key of the first reason found. The type is looked up first, because the later
// tests read the bonus list of its row.
const char* UIItemHeroBonusOptionConfirmPopup::WhyNot() const {
    const ItemBalanceData& rules = ItemRows();
    const ItemData* data = rules.FindItemData(_itemType);
    if (!data) return "code.craftitemsequence.5";
    if (_selectedHeroBonusType != 0 && !data->heroBonusTypes.Contains(_selectedHeroBonusType))
        return "code.uiitemherobonusoptionconfirmpopup.1";
    // Without a chosen bonus, all that the item can have are candidates, and the hero has to suit
    // just one of them. With bonuses {3, 5}, where 3 suits {7} and 5 suits {9}, hero 9 fails on 3
    // and passes on 5.
    const List<int32_t> bonuses = _selectedHeroBonusType != 0 ? List<int32_t>{_selectedHeroBonusType} : data->heroBonusTypes;
    // With no hero, or an item without bonuses, there is nothing left that could clash.
    if (bonuses.empty() || _selectedRaceType == 0) return nullptr;
    for (const int32_t type : bonuses) {
        const ItemHeroBonusData* bonus = rules.FindHeroBonusData(type);
        if (!bonus) return "code.craftitemsequence.6";
        if (bonus->reqHeroRaceTypes.Contains(_selectedRaceType)) return nullptr;
    }
    return "code.craftitemsequence.7";
}
void UIItemHeroBonusOptionConfirmPopup::CheckWhenClose(UIPopupResult result, Func<void(bool)> answer) {
    // Only a Yes to a known item is tested. Leaving in another way, or with type 0, goes through.
    const char* why = result == UIPopupResult::Yes && _itemType != 0 ? WhyNot() : nullptr;
    if (why) UIAlert::Refuse(why);
    answer(!why);
}

}  // namespace game
