/*
 * Opens tooltips for reward and resource tiles, by touch or by a direct call. A touched tile
 * closes what is open, finds out which kind of info it carries, and hands itself to the matching
 * tooltip, which copies the tile's source and takes the tile as its target.
 */
#include "screens/mission/RewardTooltip.h"

#include "engine/object/Members.h"
#include "engine/ui/UICollider.h"
#include "engine/ui/UIToggle.h"

namespace game {

MEMBERS(UIRewardGenInfoTooltip, rewardGenInfo)
MEMBERS(UIGameResourceInfoTooltip, gameResourceInfo)
MEMBERS(UITouchTooltip)
MEMBERS(UIRewardTooltipOpener)
METHODS(UIRewardTooltipOpener, ShowRewardGenInfoTooltip)

void UIRewardGenInfoTooltip::Show(UIRewardGenInfo& info) {
    rewardGenInfo->SetSource(info.Source());
    SetTarget(info.Object());
}

void UIGameResourceInfoTooltip::Show(UIGameResourceInfo& info) {
    gameResourceInfo->SetSource(info.Source());
    SetTarget(info.Object());
}

void UITouchTooltip::OnStart() {
    UICollider* touched = Object().Get<UICollider>();
    if (!touched) return;
    touched->LongPressed.Add(this, [this] { Tell(); });
    touched->Clicked.Add(this, [this] {
        // With an enabled toggle a click means choosing, so only the long press tells. The toggle
        // is looked up at each click, not once at the start.
        const UIToggle* choice = Object().Get<UIToggle>();  // lists lend their tiles to each other
        if (!choice || !choice->Enabled()) Tell();
    });
}
void UITouchTooltip::Tell() {
    HideAllTootips();
    if (auto* reward = Object().Get<UIRewardGenInfo>()) {
        // A reward tile without a source ends here and isn't tried as a resource.
        if (auto* tooltip = reward->Source() ? Open<UIRewardGenInfoTooltip>() : nullptr) tooltip->Show(*reward);
    } else if (auto* resource = Object().Get<UIGameResourceInfo>(); resource && resource->Source()) {
        if (auto* tooltip = Open<UIGameResourceInfoTooltip>()) tooltip->Show(*resource);
    }
}

void UIRewardTooltipOpener::ShowRewardGenInfoTooltip(UIRewardGenInfo& info) {
    HideAllTootips();
    if (auto* tooltip = Open<UIRewardGenInfoTooltip>()) tooltip->Show(info);
}

}  // namespace game
