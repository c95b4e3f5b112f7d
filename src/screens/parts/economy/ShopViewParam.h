#pragma once

#include "core/ViewParam.h"

namespace game {

/// Which counter of the market the player walks up to. The view writes the open one back when it is left.
struct ShopViewParam : ViewParam {
    /// A tab: "SpecialGotcha", "PetGotcha", "HonorGotcha", "Glory", "MonthlyShop"; "GuildPub"; "Honor", "Wanderer", "Costume", "Mileage",
    /// "Raid", "Event", "Dev".
    String startupMode = "SpecialGotcha";
    Dict<String, String> startupFilters;  // what the player was looking through, by the tab's name

    struct CostumeContextParam {
        int32_t startupSelectedRaceAndCostumeType = -1;  // -1: none
    } costumeContextParam;
    struct SpecialGotchaContextParam {
        int32_t selectedItemPickGotchaId = -1;  // whose wishes the player was making; -1: none
    } specialGotchaContextParam;
};

}  // namespace game
