#pragma once

#include "data/ItemRecords.h"
#include "ui/FilterContextBase.h"

namespace game {

/// How a list of equipment is sorted and what it keeps. The screen owns it, its filter popup edits it, and both share it.
struct EquipFilterContext : FilterContextBase {
    EquipFilterContext() : EquipFilterContext("All") {}

    bool compareIsNew = true;  // new things come first
    /// One of the keys of Kinds(). Lists of runes, el-stones and pets have their own word for "All".
    const String& EquipType() const { return equipType; }
    void SetEquipType(const String& type) { equipType = type == "All" ? all : type; }
    /// What "All" means here: also the kind of list.
    const String& AllType() const { return all; }
    /// What the list keeps.
    List<ItemKindType> Kinds() const { return KindsOf(equipType); }
    /// Of a key: "Weapon", "RuneMain"... An unknown one counts as "All".
    static List<ItemKindType> KindsOf(const String& equipType);

protected:
    explicit EquipFilterContext(const char* all) : equipType(all), all(all) { sorterType = "Rarity"; }

private:
    String equipType, all;
};
struct EquipRuneFilterContext : EquipFilterContext {
    EquipRuneFilterContext() : EquipFilterContext("Rune") {}
};
struct EquipElStoneFilterContext : EquipFilterContext {
    EquipElStoneFilterContext() : EquipFilterContext("ElStone") {}
};
struct EquipPetFilterContext : EquipFilterContext {
    EquipPetFilterContext() : EquipFilterContext("Pet") {}
};
struct DisassembleEquipFilterContext : EquipFilterContext {
    String filterType = "Equip";  // "Equip", "Weapon", "Armor", "Accessory", "Rune", "RuneSub" or "RuneMain"
};

}  // namespace game
