#pragma once

#include <span>

#include "core/RecordBasics.h"

namespace game {

enum class EquipSlotType : int32_t;
enum class ItemKindType : int32_t;

/// Game-wide constants, the ids that the client makes itself, which slot an item goes to, and small bit tests.
///
/// An object id is 24 hexadecimal digits: the second of its creation, 8 zeros, a running number. Servers make theirs alike.
class Global {
public:
    static constexpr int32_t Target = 0, Self = 1, Master = 2;
    static constexpr int32_t DistMax = 999;
    static constexpr float InfinityTime = 999999.0f;
    static constexpr int32_t FloatRes = 100;

    // ---- ids ----
    static constexpr const char* NullObjectId = NilId;

    static String CreateObjectId();
    /// Milliseconds since 1970. Ids of predefined heroes and bot teams, which hold no time, lie before 1970; what is no id gives 0.
    static int64_t GetObjectIdTicks(std::string_view id);
    static bool IsTempObjectId(std::string_view id) { return id.starts_with("temp@"); }

    /// Heroes that a stage lends to the player, by their index in its squad.
    static String CreatePredefinedActorId(int32_t idx);
    static bool IsPredefinedActorId(std::string_view actorId) { return actorId.starts_with(PredefinedActor); }

    static String CreateRandomMyHeroBotTeamId();
    static bool IsMyHeroBotTeamId(std::string_view teamId) { return teamId.starts_with(BotTeam); }

    // ---- equipment ----
    static EquipSlotType GetFirstEquipSlotType(ItemKindType kindType);
    /// Empty for what nobody wears.
    static std::span<const EquipSlotType> GetEquipSlotTypes(ItemKindType kindType);
    static bool CanEquipToSlotOfKindType(ItemKindType kindType, EquipSlotType slotType);
    static ItemKindType GetItemKindType(EquipSlotType slotType);

    // ---- bits ----
    static constexpr bool CheckType(int32_t srcType, int32_t tarType) { return (srcType & tarType) == tarType; }  // all of them
    static constexpr bool CheckTypeOr(int32_t srcType, int32_t tarType) { return (srcType & tarType) > 0; }  // any but the sign bit alone
    static constexpr bool IsFlagSet(int32_t value, int32_t check) { return (value & check) != 0; }           // any
    static constexpr int64_t MakeLong(int32_t highInt, int32_t lowInt) {
        return int64_t(uint64_t(uint32_t(highInt)) << 32 | uint32_t(lowInt));
    }
    static constexpr int32_t GetLowInt(int64_t value) { return int32_t(uint32_t(uint64_t(value))); }
    static constexpr int32_t GetHighInt(int64_t value) { return int32_t(value >> 32); }

private:
    static constexpr std::string_view PredefinedActor = "FEFEFEFECDCDCDCD", BotTeam = "FF00000000000000";
};

/// Any bit in common.
constexpr bool HasFlag(int32_t value, int32_t check) { return (value & check) != 0; }
template <class E>
    requires(__is_enum(E))
constexpr bool HasFlag(E value, E check) {
    return HasFlag(int32_t(value), int32_t(check));
}

}  // namespace game
