/*
 * Shows one item in a popup and offers what can be done with it. Show swaps the given item for the
 * team's own where there is one, stores it with the viewer and the callback, and runs Init, which
 * fills the parts. ShowGrown then redraws for the present or the highest level and refits the
 * layout by measuring the texts, so it runs after the folded rows are settled. The item may be the
 * one the team holds, which is why a changed level is shown on a clone.
 */
#include "screens/parts/item/UIItemSheetPopup.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <utility>

#include "account/economy/GameResourceDataUtil.h"
#include "account/economy/RewardPictures.h"
#include "account/hero/ThingUse.h"
#include "account/item/ItemSchemaUtil.h"
#include "account/progress/UnlockDescTool.h"
#include "account/team/Session.h"
#include "data/AchievementRecords.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/TeamRecords.h"
#include "engine/object/Members.h"
#include "engine/record/Copy.h"
#include "engine/ui/UIGrid.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIPanel.h"
#include "engine/ui/UIScrollView.h"
#include "engine/ui/UISprite.h"
#include "screens/parts/economy/UILocationInfo.h"
#include "screens/parts/hero/HeroViewParam.h"
#include "screens/parts/item/BagSequences.h"
#include "screens/parts/item/UIForgeQuickMenuPopup.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(UIItemSheetPopup, infoItem, infoSet, infoHero, rootTraits, rootAwakening, rootElStone, gridParts, setPieces, labelDesc, labelSkill,
        labelLocation, labelUse, switcherByPart, switcherByUse, switcherLocked, switcherIsOwn, switcherHasForge, switcherPotential,
        switcherCanGrow)
METHODS(UIItemSheetPopup, ShowSet, ShowHero, ShowAwakening, ShowElStone, ShowAtBest, ShowNow, FindIt, LockItem, UseItem, GoToHero)

/// In the bag and at the forge it is looked at for whoever wears it: what it does for him isn't pale.
static Ptr<UIItemInfoParam> AboutWearer(const ItemSchema& item) {
    // Null for an item that nobody wears or whose wearer isn't in the team. Init takes a missing
    // viewer as its cue to look for a hero who could use the item.
    const Ptr<ActorSchema> hero = item.IsEquipped() ? Team().FindActor(item.actorId) : nullptr;
    if (!hero) return nullptr;
    const auto about = std::make_shared<UIItemInfoParam>();
    about->targetActorSchema = hero;
    // A negative index, where no preset holds the item, becomes the first preset, so that the
    // index can be used for reading the hero's equipment.
    about->targetActorPresetIdx = std::max(0, hero->GetItemEquippedPresetIdx(item._id.View()));
    return about;
}

void UIItemSheetPopup::Show(const Ptr<ItemSchema>& item, const Ptr<UIItemInfoParam>& about, Func<void()> changed) {
    auto* popup = item ? UIPopupBase::Show<UIItemSheetPopup>("Ui/Popup/Item/ItemSheetPopup") : nullptr;
    if (!popup) return;
    const Ptr<ItemSchema> own = Team().FindItemById(item->_id);
    popup->_item = own ? own : item;  // rankings and the chat have copies, which no lock changes
    popup->_about = about ? about : AboutWearer(*item);
    popup->_changed = std::move(changed);
    // Comes last, because Init reads the item and the viewer that are set above.
    popup->Init();
}

void UIItemSheetPopup::ShowThing(const Ptr<GameResourceData>& thing) {
    if (!thing) return;
    // Equipment opens the sheet only if the item itself comes along; a thing with just a type goes
    // on to the list of places. For an actor nothing opens.
    if (thing->item && ItemTypeUtil::IsEquipment(thing->item->type)) Show(thing->item);
    else if (GameResourceType(thing->type) != GameResourceType::Actor) UIGameResourceLocationInfoPopup::Show(thing);
}

void UIItemSheetPopup::Init() {
    if (switcherCanGrow) switcherCanGrow->Switch(_item->level < _item->CachedMaxLevel());
    if (infoSet) infoSet->SetSource(_item);
    if (infoHero) infoHero->SetSource(_item);
    if (rootAwakening) rootAwakening->SetActive(!ItemSchemaUtil::BuildAwkBuffOps(_item->type).empty());
    if (rootElStone) rootElStone->SetActive(!UIItemInfo::GetElStoneBuffOps(ItemSchemaUtil::BuildBuffOps(*_item)).empty());
    ShowSetPieces();
    if (gridParts) gridParts->Reposition();
    if (labelLocation) {
        const size_t places = UILocationFinder::FindLocationsByItemType(_item->type).size();
        labelLocation->SetText(Localizer::LTFormat("ui.item.places", places));
    }
    // Has to follow the rows being switched on or off above: the room for the traits depends on
    // how many children of the grid are active.
    ShowGrown(false);
    Switch(switcherByPart, _part);
    if (switcherIsOwn) switcherIsOwn->Switch(Team().FindItemById(_item->_id) != nullptr);
    // Looks for a hero only when the caller named nobody and no wearer was found. Until the unlock
    // is reached, _hero stays -1 and the sheet doesn't offer wearing.
    if (!_about && IsPlainGear(_item->type) && UnlockDescTool::IsUnlocked(UnlockId::Equip))
        if (const Ptr<ActorSchema> hero = GearUse::Of(*_item, Team()).hero) _hero = hero->race;
    // A hero who could use it goes before the kind of item, so a pet is offered for raising only
    // when _hero is -1.
    Switch(switcherByUse, _hero != -1 ? "Wear" : ItemTypeUtil::IsPet(_item->type) ? "Raise" : "Forge");
    Switch(switcherHasForge, UnlockDescTool::IsUnlocked(UnlockId::EquipEnchant));
    RefreshLock();
}

void UIItemSheetPopup::ShowAtBest() {
    // At the highest level there is nothing further to preview; the sheet stays as it was.
    if (_item->level >= _item->CachedMaxLevel()) return UIAlert::Refuse("ui.forge.grown");
    ShowGrown(true);
}
void UIItemSheetPopup::ShowGrown(bool isGrown) {
    Switch(switcherPotential, isGrown);
    // The clone takes the raised level. Writing it to _item would change the item that the team
    // and other screens may share.
    const Ptr<ItemSchema> shown = isGrown ? Clone(_item) : _item;
    if (isGrown) shown->level = _item->CachedMaxLevel();
    if (infoItem) infoItem->SetSource(shown, _about);
    // A worn item gets no advice. Otherwise the words judge the item as shown, so they can differ
    // between the present and the highest level.
    Write(labelUse, _item->IsEquipped() ? String(Empty) : GearUse::Words(*shown));
    // Measures labelUse, so its text must be written first.
    MakeRoomForTraits();
}

static void GrowDown(const GameObject& lists, float by) {
    std::vector<UIScrollBar*> bars;
    lists.GetAllInChildren(bars, true);
    for (const UIScrollBar* bar : bars) {
        UIPanel& list = *bar->view->Object().Get<UIPanel>();
        // The clip is placed by its centre, so moving that down by half of the growth keeps the
        // upper edge still. With by = 45 the centre drops 22.5, the height gains 45 and the lower
        // edge drops 45. A negative value shrinks the list the same way.
        list.SetClip(list.ClipCenter() - Vec2{0, by / 2}, list.ClipSize() + Vec2{0, by});
        GameObject& track = bar->track->Object();
        track.SetLocalPosition(track.LocalPosition() - Vec3{0, by / 2, 0});
        // Cutting to whole units loses nothing here, since the caller passes multiples of one
        // trait's height.
        bar->track->SetHeight(bar->track->Height() + int(by));
    }
}

/// What is said above them takes one line, or five with some heroes' own weapons; the folded parts below leave more or less free, too.
void UIItemSheetPopup::MakeRoomForTraits() {
    constexpr float Room = 55, Free = 317, Part = 58, Trait = 45, Least = 3 * Trait, Apart = 8;
    if (!rootTraits || !labelDesc || !labelSkill || !labelUse || !gridParts) return;
    // How much taller than the planned 55 the text above is; a shorter text gives a negative value
    // and moves the traits up. The position is set outright, so repeated calls don't add up.
    const float lower = (labelSkill->IsActive() ? labelSkill : labelDesc)->PrintedSize().y - Room;
    rootTraits->SetLocalPosition({0, -lower, 0});
    const auto folded = float(std::ranges::count_if(gridParts->Object().Children(), [](const auto& part) { return part->IsActive(); }));
    const float room = Free - lower - Part * folded - labelUse->PrintedSize().y;
    // Whole traits only, and at least three. With lower = 0, two rows and an empty labelUse, room
    // is 317 - 116 = 201, which holds four traits: traits = 180 and more = 45. With four rows room
    // is 85, and the minimum of 135 applies.
    const float traits = std::max(std::floor(room / Trait) * Trait, Least), more = traits - Least;
    // GrowDown changes sizes relative to what they are, so it gets the difference from the last
    // call. A second call with the same result passes 0; without the remembered value the lists
    // would grow at each switch of level.
    GrowDown(*rootTraits, more - std::exchange(_more, more));
    // Up to 8 units of what is left over go between the lists and the words below. In the example
    // 21 are left, so the words move down 45 + 8 = 53.
    const float way = more + std::clamp(room - traits, 0.0f, Apart);
    labelUse->Object().SetLocalPosition(labelUse->Object().LocalPosition() - Vec3{0, way - std::exchange(_useLower, way), 0});
}

void UIItemSheetPopup::Unfold(const String& part) {
    // Asking for the part that is already open returns to the traits.
    _part = _part == part ? String("Traits") : part;
    Switch(switcherByPart, _part);
}

/// One of each kind, grey where he for whom it is looked at has none of the set.
void UIItemSheetPopup::ShowSetPieces() {
    // Both maps are ordered by kind, so the pieces keep the same order whatever the hero wears.
    std::map<int32_t, int32_t> types, worn;  // by kind
    const ItemData* own = _item->CachedItemData();
    for (const auto& [type, data] : ItemRows().itemDataMap)
        if (data->setBonusTypes.Contains(_item->setBonus)) {
            // A new entry starts at 0, which stands for none seen yet. Of several items of one
            // kind the lowest type is kept, so 30 and then 12 gives 12, in whatever order the rows
            // come.
            int32_t& known = types[data->kindType];
            known = known == 0 ? type : std::min(known, type);
        }
    // Entered before the hero's equipment: emplace below doesn't replace an entry, so this item
    // stands for its kind even if the hero wears another piece of it.
    if (own) worn[own->kindType] = _item->type;
    if (const Ptr<const ActorSchema> hero = _about ? _about->targetActorSchema : nullptr)
        for (const auto& piece : hero->GetPresetEquips(_about->targetActorPresetIdx))
            if (const ItemData* data = piece ? piece->CachedItemData() : nullptr; data && piece->setBonus == _item->setBonus)
                worn.emplace(data->kindType, piece->type);
    auto next = types.begin();
    for (const auto& sprite : setPieces) {
        if (!sprite) continue;
        sprite->Object().SetActive(next != types.end());
        // Sprites beyond the number of kinds are hidden. A null sprite is skipped before the step
        // to the next kind, so no kind is lost to it.
        if (next == types.end()) continue;
        const auto has = worn.find(next->first);
        sprite->SetSprite(RewardPictures::OfItem(has != worn.end() ? has->second : next->second, _item->rarity));
        sprite->SetGray(has == worn.end());
        ++next;
    }
}

void UIItemSheetPopup::FindIt() { UIGameResourceLocationInfoPopup::Show(GameResourceDataUtil::MakeItemReward(_item)); }

void UIItemSheetPopup::RefreshLock() {
    if (switcherLocked) switcherLocked->Switch(_item->locked);
}
void UIItemSheetPopup::LockItem() {
    LockItemSeqeunce::Run(_item->_id, !_item->locked, {this, [this](bool done) {
        // If locking didn't go through, neither the switch nor the caller's callback is touched.
        if (!done) return;
        RefreshLock();
        if (_changed) _changed();
    }});
}
/// Whoever only looks what could be done with it comes back to the sheet.
void UIItemSheetPopup::UseItem() {
    if (!UnlockDescTool::IsUnlocked(UnlockId::EquipEnchant)) return UIAlert::Show(UnlockDescTool::BuildLockNotice(UnlockId::EquipEnchant));
    // The sheet stays open beneath the menu and closes when the menu calls back. The reference is
    // checked because the sheet may be gone by then.
    UIForgeQuickMenuPopup::Show(_item, [self = Ref(this)] {
        if (self) self->Close();
    });
}
void UIItemSheetPopup::GoToHero() {
    // The page gets all it needs from _hero and _item before the sheet closes.
    const auto page = std::make_shared<HeroViewParam>();
    page->startupMode = "Equip";
    page->startupActorRaceType = _hero;
    page->gear["Equip"].startupUnequippedItemId = _item->_id;
    Close();
    ViewLoader::Instance().Push(ViewType::HeroView, page);
}

}  // namespace game
