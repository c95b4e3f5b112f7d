#pragma once

#include "core/RecordBasics.h"
#include "core/ViewParam.h"
#include "engine/base/Dict.h"
#include "engine/base/Func.h"
#include "engine/base/PerWorld.h"

namespace game {

struct EquipFilterContext;
struct ItemSchema;
struct MaterialFilterContext;

/// Where the bag opens, and on what. Tabs take their part when they are entered, and write it before a way leads elsewhere.
struct BagViewParam : ViewParam {
    String startupMode = "Equip";  // a tab: "Equip", "Rune", "ElStone", "Pet", "Consumable", "Material", "ActorCard", "Emoticon", "Event"

    Dict<String, String> startupFilters;  // the chip that was chosen, by the tab's name
    Ptr<MaterialFilterContext> stackOrder;

    struct EquipContextParam {
        String startupEquipId = NilId;
        Ptr<EquipFilterContext> startupEquipFilterCtx;
        String startupTooltipMode;  // "Normal" or "Potential"
    } equipContextParam;
    struct MaterialContextParam {
        String startupMaterialId = NilId;
    } materialContextParam;
    struct ConsumableContextParam {
        String startupConsumableId = NilId;
        Ptr<const ItemSchema> openedTicket;  // the last one; by now there may be none of its kind left
    } consumableContextParam;
    struct EventContextParam {
        String startupItemId = NilId;
    } eventContextParam;

    /// Turns to a tab of the bag that is open already. Set by the bag.
    static inline PerWorld<Func<void(const String& mode)>> changeMode;
};

}  // namespace game
