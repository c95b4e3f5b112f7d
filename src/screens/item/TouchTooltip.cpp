/*
 * Turns a touch on a tile into the tooltip that fits what the tile shows. OnStart hooks the tile's
 * collider, and both a long press and a plain click lead to Tell, which looks for the info panels
 * on the same object and opens the tooltip for the first kind it finds. The tooltips themselves
 * fill their panels from the source they are given; the one for resources also looks up where more
 * can be got. SetSource comes before SetTarget wherever a tooltip is opened.
 */
#include "screens/item/TouchTooltip.h"

#include "account/economy/RewardGenDescTool.h"
#include "data/tables/SoundTables.h"
#include "engine/object/Members.h"
#include "engine/ui/UICollider.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIToggle.h"
#include "screens/parts/economy/Locations.h"
#include "screens/parts/hero/UIActorInfoDetailPopup.h"
#include "screens/parts/item/UIItemAllInOneInfo.h"
#include "screens/parts/item/UIItemList.h"
#include "screens/parts/item/UIItemTags.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(UIRewardGenInfoTooltip, rewardGenInfo, labelHowMany)
MEMBERS(UIGameResourceInfoTooltip, gameResourceInfo, labelWhere, rootWhere)
MEMBERS(UITouchTooltip)
MEMBERS(UIRewardTooltipOpener)
METHODS(UIRewardTooltipOpener, ShowRewardGenInfoTooltip)

/// "Green Room; Bobbin Mill, Night 12 and 8 more"; empty: nowhere.
static String WhereIsMore(const GameResourceData& thing) {
    constexpr size_t Named = 2;
    UILocationFinder::Places places = UILocationFinder::FindLocationsOf(thing);
    UILocationFinder::DefaultSorter(places);
    List<String> names = Empty;
    // Places are many, names fewer: several places that share a name count once, also in the
    // "more" at the end.
    for (const auto& place : places)
        if (const String name = UILocationUtil::GetLocationContext(*place).name; !names.Contains(name)) names.push_back(name);
    if (names.empty()) return Empty;
    const String first = names.size() == 1 ? names[0] : Format("{0}; {1}", names[0], names[1]);
    // The subtraction is reached only with more than two names. With one it would wrap around, as
    // the size is unsigned.
    return names.size() <= Named ? first : Localizer::LTFormat("ui.tooltip.where.more", first, names.size() - Named);
}

void UIRewardGenInfoTooltip::SetSource(const Ptr<RewardGenData>& reward) {
    if (rewardGenInfo) rewardGenInfo->SetSource(reward);
    // The range replaces the amount only when there are both. Where the tile shows no amount, the
    // label stays empty even if a range could be built.
    const String amount = ResourceLook::Of(*reward).amount, range = RewardGenDescTool::BuildRange(*reward);
    Write(labelHowMany, amount.empty() || range.empty() ? amount : range);
}
void UIGameResourceInfoTooltip::SetSource(const Ptr<GameResourceData>& resource) {
    if (gameResourceInfo) gameResourceInfo->SetSource(resource);
    const String where = WhereIsMore(*resource);
    Write(labelWhere, Localizer::LTFormat("ui.tooltip.where", where));
    Show(rootWhere, !where.empty());
}

void UITouchTooltip::OnStart() {
    // Without a collider on the same object nothing is hooked up, and the tile stays silent.
    UICollider* touched = Object().Get<UICollider>();
    if (!touched) return;
    touched->LongPressed.Add(this, [this] { Tell(); });
    touched->Clicked.Add(this, [this] {
        const UIToggle* choice = Object().Get<UIToggle>();  // lists lend their tiles to each other
        if (!choice || !choice->Enabled()) Tell();
    });
}

/// A place in a squad where nobody stands, or in an outfit where nothing is worn.
static bool IsEmptyPlace(const GameObject& tile) {
    const auto* hero = tile.Get<UIActorInfo>();
    const auto* thing = tile.Get<UIItemInfo>();
    return (hero && hero->Source() && hero->Source()->race == 0) || (thing && thing->Source() && thing->Source()->type == 0);
}

// Hiding comes first, so a touch on an empty place still closes a tooltip that is open.
void UITouchTooltip::Tell() {
    HideAllTootips();
    if (IsEmptyPlace(Object())) return;
    if (!Object().Get<UIItemButtonSound>()) UISoundTable::PlaySound(UISoundType::ClickDetail);
    // The answer means "this tile has such a panel", not "a tooltip was opened". A panel without a
    // source, or a tooltip that can't open, thus ends the search as well.
    const auto tell = [this]<class Tooltip, class Panel>(Tooltip*, Panel* panel) {
        Tooltip* tooltip = panel && panel->Source() ? Open<Tooltip>() : nullptr;
        if (!tooltip) return panel != nullptr;
        // Decided at compile time: panels with a Param hand it over where the tooltip takes one.
        if constexpr (requires { tooltip->SetSource(panel->Source(), panel->Param()); })
            tooltip->SetSource(panel->Source(), panel->Param());
        else tooltip->SetSource(panel->Source());
        tooltip->SetTarget(Object());
        return true;
    };
    const GameObject& tile = Object();
    // Gear that is already there is told in full: who wears it, and what it does.
    const auto* won = tile.Get<UIGameResourceInfo>();
    const Ptr<ItemSchema> gear = won && won->Source() ? won->Source()->item : nullptr;
    if (auto* tooltip = gear && !gear->ops.empty() ? Open<UIItemInfoTooltip>() : nullptr) {
        tooltip->SetSource(gear);
        return tooltip->SetTarget(Object());
    }
    // The order is the rule of precedence, as `||` stops at the first panel found. The null
    // pointers carry only the tooltip's type.
    tell((UIRewardGenInfoTooltip*)nullptr, tile.Get<UIRewardGenInfo>()) ||
        tell((UIGameResourceInfoTooltip*)nullptr, tile.Get<UIGameResourceInfo>()) ||
        tell((UIItemAllInOneInfoTooltip*)nullptr, tile.Get<UIItemAllInOneInfo>()) ||
        tell((UIItemInfoTooltip*)nullptr, tile.Get<UIItemInfo>()) || tell((UIActorInfoTooltip*)nullptr, tile.Get<UIActorInfo>());
}

// The tooltip points at the tile it was called for, not at the object that bears this opener.
void UIRewardTooltipOpener::ShowRewardGenInfoTooltip(UIRewardGenInfo& info) {
    HideAllTootips();
    auto* tooltip = Open<UIRewardGenInfoTooltip>();
    if (!tooltip) return;
    tooltip->SetSource(info.Source());
    tooltip->SetTarget(info.Object());
}

}  // namespace game
