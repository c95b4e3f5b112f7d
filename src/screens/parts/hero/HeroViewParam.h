#pragma once

#include "core/ViewParam.h"
#include "engine/base/Hook.h"
#include "screens/parts/hero/ActorFilterContext.h"
#include "screens/parts/item/EquipFilterContext.h"

namespace game {

struct ActorSchema;
struct BattleViewOutput;
struct RecommendedEquipPlace;
enum class UnlockId : int32_t;

/// Which hero is shown, and on which tab. Others fill in what they want to be open; the screen keeps here what it shows while another one
/// covers it.
struct HeroViewParam : ViewParam {
    String startupMode = "Basic";                 // a tab's name
    int32_t startupActorRaceType = -1;            // -1: the first of the list
    Func<bool(const ActorSchema&)> startupNeeds;  // who else is shown, where the player has left one to whom this doesn't apply
    Ptr<ActorFilterContext> startupActorFilterContext;

    // ---- for single tabs ----
    int32_t selectedChallengeActorRace = -1;
    int32_t startupSelectedCostumeType = -1;
    bool showBuyPopupImmediately = false;
    int32_t startupMatType = 0;  // whoever went to get it sees once more where there is some, and how much of it he has now
    String startupSkillTab;
    static constexpr int32_t AnyThatGrows = -1;
    int32_t startupSkill = 0;  // its id
    int32_t startupActorAttrType = -1;
    Ptr<BattleViewOutput> awakeningBattle;  // from which the player comes back
    int32_t startupDishType = 0;            // the thing in the bag that he would eat

    /// Of the four tabs for what heroes wear.
    struct GearParam {
        String startupUnequippedItemId = NilId, startupEquippedItemId = NilId;
        Ptr<EquipFilterContext> startupFilterCtx;
        int32_t startupOutfit = 0;  // an EquipPresetIdx
        // ---- popups that were open; they open again with the tab ----
        Ptr<RecommendedEquipPlace> recommendedEquip;
        bool showCostLevelupPopup = false;
    };
    Dict<String, GearParam> gear;  // by the tab's name

    /// What that tab waits for.
    static inline Hook<UnlockId(const String& tab)> contentOf{"HeroViewParam::contentOf", "the heroes' page"};
};

}  // namespace game
