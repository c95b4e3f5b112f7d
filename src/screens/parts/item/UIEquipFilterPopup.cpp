/*
 * Decides how a list of equipment, runes, el-stones or pets is sorted and which kinds it keeps,
 * going by a shared EquipFilterContext. Show opens the layout that fits the context's AllType,
 * Init sets up the tab, and a change there is written to the context before Changed is called. The
 * static sorters read the same context: SorterOf picks one by AllType, Offered settles the sort
 * type, and GearSorter turns that into a sorter with a fixed order of shapes or kinds. KindsOf
 * gives the item kinds behind an equipment type.
 */
#include "screens/parts/item/UIEquipFilterPopup.h"

#include "engine/base/Log.h"
#include "engine/object/Members.h"
#include "engine/text/Format.h"

namespace game {

MEMBERS(UIEquipFilterPopup, equipTypeFilterTab)
METHODS(UIEquipFilterPopup, Reset, SortAscending, SortDescending, ChangeSorterType, ChangeFilterEquipType)

namespace {

using Kind = ItemKindType;
using Shape = ItemShapeType;
using Sorter = UIItemListSorter::Sorter;

const UIItemListSorter::Context& GearOrder() {
    // Sorters are given the address of this object. Being static, it is built once and stays valid
    // however long a list keeps its sorter.
    static const UIItemListSorter::Context order{
        Empty,
        {Shape::Treasure, Shape::Talisman, Shape::Ring, Shape::Brooch, Shape::Necklace, Shape::Shoes, Shape::Shield, Shape::Armor,
         Shape::Helmet, Shape::Orb, Shape::Fan, Shape::Staff, Shape::Bow, Shape::Lance, Shape::Knuckle, Shape::Mace, Shape::Axe,
         Shape::Sword}};
    return order;
}
const UIItemListSorter::Context& RuneOrder() {
    static const UIItemListSorter::Context order{{Kind::RuneSub, Kind::RuneMain}, Empty};
    return order;
}

/// Lists without a potential are sorted by rarity when somebody asks for it.
String Offered(const EquipFilterContext& ctx, bool hasPotential) {
    if (ctx.sorterType == "Rarity" || ctx.sorterType == "Level" || (hasPotential && ctx.sorterType == "Potential")) return ctx.sorterType;
    // An unknown sort type gets here too. An el-stone list asked for "Potential" is answered with
    // "Rarity", and so gets the basic sorter.
    LogWarning(Format("a list of things can't be sorted by \"{0}\"", ctx.sorterType));
    return "Rarity";
}

Sorter GearSorter(const EquipFilterContext& ctx, const UIItemListSorter::Context& order, ViewType viewType, bool hasPotential) {
    const String by = Offered(ctx, hasPotential);
    // Offered returns one of three words, so the last branch means "Rarity".
    const auto make = by == "Level"       ? UIItemListSorter::HeroViewEquipLevelSorter
                      : by == "Potential" ? UIItemListSorter::HeroViewEquipPotentialSorter
                                          : UIItemListSorter::HeroViewEquipBasicSorter;
    return make(&order, viewType, ctx.isAscending, ctx.compareIsNew);
}

void OpenPopup(const String& name, const Ptr<EquipFilterContext>& ctx, UIEquipFilterPopup::CallbackDelegate callback) {
    // When no popup comes back, the callback is dropped without being called.
    if (auto* popup = UIPopupBase::Show<UIEquipFilterPopup>("Ui/Popup/FilterPopup/" + name)) popup->Init(ctx, std::move(callback));
}

}  // namespace

List<ItemKindType> EquipFilterContext::KindsOf(const String& equipType) {
    static const struct {
        const char* key;
        List<Kind> kinds;
    } types[] = {
        {"Weapon", {Kind::NormalWeapon, Kind::ExcWeapon}},
        {"Armor", {Kind::HeadArmor, Kind::BodyArmor, Kind::SubArmor}},
        {"Acc", {Kind::Accessory, Kind::Treasure, Kind::Talisman}},
        {"Rune", {Kind::RuneMain, Kind::RuneSub}},
        {"RuneMain", {Kind::RuneMain}},
        {"RuneSub", {Kind::RuneSub}},
        {"ElStone", {Kind::ElStoneMain, Kind::ElStoneSub}},
        {"ElStoneMain", {Kind::ElStoneMain}},
        {"ElStoneSub", {Kind::ElStoneSub}},
        {"Pet", {Kind::Pet}},
        {"EnchantStone", {Kind::EnchantStoneAccessory, Kind::EnchantStoneArmor, Kind::EnchantStoneWeapon, Kind::EnchantStoneRune}},
    };
    // Keys are compared whole, so "Rune" doesn't catch "RuneMain" and the order of the rows is
    // free.
    for (const auto& type : types)
        if (equipType == type.key) return type.kinds;
    // "All" has no row and lands here, as does an unknown type: weapons, armor and accessories,
    // but no runes, el-stones, pets or enchant stones.
    return {Kind::NormalWeapon, Kind::ExcWeapon, Kind::HeadArmor, Kind::BodyArmor,
            Kind::SubArmor,     Kind::Accessory, Kind::Treasure,  Kind::Talisman};
}

void UIEquipFilterPopup::Show(const Ptr<EquipFilterContext>& ctx, CallbackDelegate callback) {
    const String& all = ctx->AllType();
    // "All" opens EquipFilterPopup, "Rune" opens EquipRuneFilterPopup. A new AllType needs a
    // layout named in this way.
    OpenPopup(all == "All" ? String("EquipFilterPopup") : "Equip" + all + "FilterPopup", ctx, std::move(callback));
}
void UIEquipFilterPopup::ShowRuneEnchantFilter(const Ptr<EquipFilterContext>& ctx, CallbackDelegate callback) {
    OpenPopup("EquipRuneEnchantFilterPopup", ctx, std::move(callback));
}

void UIEquipFilterPopup::Init(const Ptr<EquipFilterContext>& ctx, CallbackDelegate callback) {
    UIFilterBasePopup::Init(ctx, std::move(callback));
    if (equipTypeFilterTab) equipTypeFilterTab->Init(ctx->EquipType());
}
void UIEquipFilterPopup::ResetByEquipType(const String& equipType) {
    UIFilterBasePopup::Reset();
    // Rarity is a sort type that Offered accepts for every list, with or without a potential.
    if (sortTypeTab) sortTypeTab->SetSourceOnly("Rarity");
    if (equipTypeFilterTab) equipTypeFilterTab->SetSourceOnly(equipType);
}
void UIEquipFilterPopup::ChangeFilterEquipType(const String& equipType) {
    if (!Context()) return;
    // The context must hold the new type before Changed runs.
    Context()->SetEquipType(equipType);
    Changed();
}

Sorter UIEquipFilterPopup::EquipSorter(const EquipFilterContext& ctx, ViewType viewType) {
    return GearSorter(ctx, GearOrder(), viewType, true);
}
Sorter UIEquipFilterPopup::RuneSorter(const EquipFilterContext& ctx, ViewType viewType) {
    return GearSorter(ctx, RuneOrder(), viewType, true);
}
Sorter UIEquipFilterPopup::ElStoneSorter(const EquipFilterContext& ctx, ViewType viewType) {
    return GearSorter(ctx, GearOrder(), viewType, false);
}
Sorter UIEquipFilterPopup::PetSorter(const EquipFilterContext& ctx) {
    const auto make = Offered(ctx, false) == "Level" ? UIItemListSorter::PetEquipLevelSorter : UIItemListSorter::PetEquipBasicSorter;
    return make(&GearOrder(), ctx.isAscending, ctx.compareIsNew);
}
Sorter UIEquipFilterPopup::SorterOf(const EquipFilterContext& ctx, ViewType viewType) {
    // AllType decides here as it does in Show, not the type picked in the tab. Anything but these
    // three gets EquipSorter.
    const String& all = ctx.AllType();
    return all == "Pet"       ? PetSorter(ctx)
           : all == "ElStone" ? ElStoneSorter(ctx, viewType)
           : all == "Rune"    ? RuneSorter(ctx, viewType)
                              : EquipSorter(ctx, viewType);
}

}  // namespace game
