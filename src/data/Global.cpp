/*
 * Makes and reads the ids of the client and maps item kinds to equipment slots. Ids are put
 * together from blocks of hexadecimal digits, and GetObjectIdTicks reads the time back from the
 * first 8. The slot questions all go to the one table kindSlots, so both directions agree.
 */
#include "data/Global.h"

#include <atomic>
#include <charconv>
#include <cstdio>

#include "core/MersenneTwister.h"
#include "core/TimeUtil.h"
#include "data/ItemRecords.h"
#include "data/RewardRecords.h"
#include "engine/base/Log.h"

namespace game {

namespace {

// Pads to 8 digits but doesn't cut: a value beyond 32 bits gets longer.
String Hex8(int64_t value) {
    char text[24];
    std::snprintf(text, sizeof text, "%08llX", static_cast<unsigned long long>(value));
    return text;
}
// Goes through uint32_t so that -1 gives FFFFFFFF and not 16 digits.
String Hex8(int32_t value) { return Hex8(int64_t(uint32_t(value))); }

using enum EquipSlotType;

struct KindSlots {
    ItemKindType kind;
    std::span<const EquipSlotType> slots;
};
// Gives each list static storage, so the spans in kindSlots stay valid.
template <EquipSlotType... Slots>
constexpr EquipSlotType SlotList[] = {Slots...};

// Order counts within a row: the first slot is the one GetFirstEquipSlotType gives, such as
// RuneSub1 for RuneSub.
const KindSlots kindSlots[] = {
    {ItemKindType::NormalWeapon, SlotList<NormalWeapon>},
    {ItemKindType::BodyArmor, SlotList<BodyArmor>},
    {ItemKindType::Accessory, SlotList<Accessory>},
    {ItemKindType::Talisman, SlotList<Talisman>},
    {ItemKindType::HeadArmor, SlotList<HeadArmor>},
    {ItemKindType::SubArmor, SlotList<SubArmor>},
    {ItemKindType::Treasure, SlotList<Treasure>},
    {ItemKindType::ExcWeapon, SlotList<ExcWeapon>},
    {ItemKindType::Pet, SlotList<Pet>},
    {ItemKindType::RuneMain, SlotList<RuneMain>},
    {ItemKindType::RuneSub, SlotList<RuneSub1, RuneSub2, RuneSub3>},
    {ItemKindType::ElStoneMain, SlotList<ElStoneMain>},
    {ItemKindType::ElStoneSub, SlotList<ElStoneSub1, ElStoneSub2, ElStoneSub3, ElStoneSub4, ElStoneSub5, ElStoneSub6, ElStoneSub7>},
};

}  // namespace

String Global::CreateObjectId() {
    // Atomic, so threads that make ids in the same second still get different numbers. It starts
    // over with each run.
    static std::atomic<int32_t> objectIDIdx = 0;
    return Hex8(Now() / 1000) + "00000000" + Hex8(++objectIDIdx);
}

// An id that begins with 0000003C gives 60000. One that begins with FEFEFEFE is read as a negative
// number of seconds.
int64_t Global::GetObjectIdTicks(std::string_view id) {
    uint32_t seconds = 0;
    const char* const end = id.data() + 8;
    // The length is tested before anything is read, and parsing must reach `end`, so a stray
    // character among the 8 fails.
    if (id.size() < 8 || std::from_chars(id.data(), end, seconds, 16).ptr != end) {
        LogWarning("an object id begins with 8 hexadecimal digits, not \"" + std::string(id.substr(0, 24)) + "\"");
        return 0;
    }
    // Ids made by rule, not by time, begin with FE or FF and stand before everything else.
    return (seconds >= 0xFE000000u ? int64_t(int32_t(seconds)) : int64_t(seconds)) * 1000;
}

// 16 fixed digits and 8 of the index make up the usual 24.
String Global::CreatePredefinedActorId(int32_t idx) { return String(PredefinedActor) + Hex8(idx); }
String Global::CreateRandomMyHeroBotTeamId() { return String(BotTeam) + Hex8(MersenneTwister::Instance().Next()); }

std::span<const EquipSlotType> Global::GetEquipSlotTypes(ItemKindType kindType) {
    for (const KindSlots& row : kindSlots)
        if (row.kind == kindType) return row.slots;
    return {};
}

EquipSlotType Global::GetFirstEquipSlotType(ItemKindType kindType) {
    const auto slots = GetEquipSlotTypes(kindType);
    return slots.empty() ? EquipSlotType::None : slots.front();
}

bool Global::CanEquipToSlotOfKindType(ItemKindType kindType, EquipSlotType slotType) {
    for (const EquipSlotType slot : GetEquipSlotTypes(kindType))
        if (slot == slotType) return true;
    return false;
}

// The reverse lookup; a slot that no row lists gives None.
ItemKindType Global::GetItemKindType(EquipSlotType slotType) {
    for (const KindSlots& row : kindSlots)
        if (CanEquipToSlotOfKindType(row.kind, slotType)) return row.kind;
    return ItemKindType::None;
}

}  // namespace game
