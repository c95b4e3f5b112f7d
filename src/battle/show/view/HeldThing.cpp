/*
 * Settles what a figure holds by the type of the weapon that its hero wears. WeaponOf finds that
 * type, with 0 for no hero or no weapon, and Show turns it into a model of its own or into mere
 * paint.
 */
#include "battle/show/view/HeldThing.h"

#include "data/OwnWeapon.h"
#include "data/RewardRecords.h"
#include "data/RowOf.h"
#include "data/tables/AssetTable.h"
#include "engine/model/Figure.h"
#include "engine/record/Record.h"
#include "engine/text/Format.h"

namespace game {
namespace {

struct HeldThingTable : AssetTable<HeldThingTable> {
    static constexpr const char* AssetName = "HeldThingTable";
    List<Color> series = Empty;  // by the last digit of a weapon's type, from 1 on
    static const RecordType Type;
};

}  // namespace
RECORD(HeldThingTable, series)

int32_t HeldThing::WeaponOf(const ActorSchema* hero) {
    constexpr int32_t OfBattles = 0;
    const Ptr<ItemSchema> weapon = hero ? hero->GetEquipItemSchemaAtSlot(int32_t(EquipSlotType::NormalWeapon), OfBattles) : nullptr;
    return weapon ? weapon->type : 0;
}

void HeldThing::Show(Figure& figure, int32_t race, int32_t weapon) {
    constexpr int32_t Series = 10;
    const ItemData* data = weapon != 0 ? RowOf::Item(weapon) : nullptr;
    if (!data) return figure.Hold({});
    if (!OwnWeapon::HasShapeOf(*data, race)) return figure.Hold({.thing = LoadAsset<const Model>(Format("held/{0}", weapon))});
    const List<Color>& colors = HeldThingTable::Instance().series;
    // The last digit less one is the place: a type ending in 3 takes colors[2]. An ending of 0
    // gives -1, and that, like a digit beyond the list, leaves the paint clear.
    const int32_t place = weapon % Series - 1;
    figure.Hold({.paint = place >= 0 && place < std::ssize(colors) ? colors[size_t(place)] : Color{0, 0, 0, 0}});
}

}  // namespace game
