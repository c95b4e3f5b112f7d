#include "battle/show/view/HeldThing.h"

#include "data/RewardRecords.h"
#include "data/tables/AssetTable.h"
#include "engine/model/Figure.h"
#include "engine/record/Record.h"

namespace game {
namespace {

struct HeldThingTable : AssetTable<HeldThingTable> {
    static constexpr const char* AssetName = "HeldThingTable";
    List<Color> series = Empty;  // by the last digit of a weapon's type, from 1 on
    static const RecordType Type;
};

}  // namespace
RECORD(HeldThingTable, series)

void HeldThing::Show(Figure& figure, const ActorSchema* hero) {
    constexpr int32_t Series = 10, OfBattles = 0;
    const Ptr<ItemSchema> weapon = hero ? hero->GetEquipItemSchemaAtSlot(int32_t(EquipSlotType::NormalWeapon), OfBattles) : nullptr;
    const List<Color>& colors = HeldThingTable::Instance().series;
    const int32_t place = weapon ? weapon->type % Series - 1 : -1;
    figure.PaintHeld(place >= 0 && place < std::ssize(colors) ? colors[size_t(place)] : Color{0, 0, 0, 0});
}

}  // namespace game
