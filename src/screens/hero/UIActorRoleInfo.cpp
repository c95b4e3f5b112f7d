/*
 * Shows heroes grouped by role, with the owned count, a portrait and a model for the selected one.
 * Selecting an element swaps its portrait for the model and starts a second of motion; OnUpdate
 * then calls Arrange until that time is used up. The animated list places its elements itself, in
 * place of the grid.
 */
#include "screens/hero/UIActorRoleInfo.h"

#include "account/hero/ActorDescTool.h"
#include "data/tables/TextureTables.h"
#include "engine/object/MayLack.h"
#include "engine/object/Tween.h"
#include "engine/object/World.h"
#include "engine/ui/UIGrid.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIProgressBar.h"
#include "engine/ui/UISprite.h"
#include "showcase/UIModelViewer.h"

namespace game {

MEMBERS(UIActorRoleListElem, sprIcon, texActorPortrait, modelViewer, labelName, labelCount, barCollectRate)
MAY_LACK(UIActorRoleListElem, texActorPortrait, labelName, barCollectRate)
MEMBERS(UIActorRoleList, useAnimation, spacing, spacingSelectedTop, refHeight, selectedScale, unselectedScale, smoothSpeed)

void UIActorRoleListElem::OnRefresh() {
    if (!Source()) return;
    const auto& all = Source()->actors;
    if (labelName) labelName->SetText(ActorDescTool::BuildRoleName(Source()->actorRoleType));
    if (labelCount) labelCount->SetText(Format("{0} / {1}", Source()->owned, all.size()));
    if (sprIcon) sprIcon->SetSprite(ActorDescTool::GetRoleTypeSpriteName(Source()->actorRoleType));
    // An empty group would divide by zero, so it shows 0; 3 owned of 12 gives 0.25.
    if (barCollectRate) barCollectRate->Set(all.empty() ? 0 : float(Source()->owned) / float(all.size()));
    if (texActorPortrait && !all.empty()) texActorPortrait->SetPicture(PortraitTable::Instance().GetTexture(all[0]->race, all[0]->costume));
}

void UIActorRoleListElem::ShowAlive(bool isAlive) {
    const Ptr<ActorSchema> hero = Source() && !Source()->actors.empty() ? Source()->actors[0] : nullptr;
    // Without both a viewer and a portrait there is nothing to swap, so the element stays as it
    // is.
    if (!modelViewer || !texActorPortrait || !hero) return;
    if (GameObject* frame = texActorPortrait->Object().Parent()) frame->SetActive(!isAlive);
    modelViewer->Object().SetActive(isAlive);
    if (isAlive) modelViewer->SetActorRaceType(hero->race, hero->costume).Refresh();
}

// ---- the list ----

void UIActorRoleList::OnRenewed() {
    if (!useAnimation || ContElems().empty() || !ContElems()[0]) return;
    if (UIGrid* grid = Grid()) grid->SetEnabled(false);  // it has shown where they begin
    // Speeds start at zero, one entry per element, so no motion carries over from the earlier
    // contents.
    motions.assign(ContElems().size(), {});
    // Taken once, with 0 meaning not yet known, as the first element may be moved later. At y 100
    // and refHeight 64 the upper edge is 132.
    if (top == 0) top = ContElems()[0]->Object().LocalPosition().y + refHeight / 2;
    Arrange(true);
}
void UIActorRoleList::OnUpdate() {
    if (!useAnimation || moves <= 0) return;
    // Unscaled time keeps this going when the game is slowed or paused.
    moves -= GetWorld().Clock().unscaledDelta;
    Arrange(false);
}

// Walks down from the upper edge, placing centres. With top 132 and the default sizes, the first
// sits at 100 and leaves y at 58; a chosen second has a half height of 36.8, sits at 21.2 and
// leaves -25.6.
void UIActorRoleList::Arrange(bool atOnce) {
    constexpr float Unlimited = 1e9f;
    const auto elements = ContElems(), chosen = SelectedElems();
    const float seconds = GetWorld().Clock().unscaledDelta;
    float y = top;
    for (size_t i = 0; i < elements.size() && i < motions.size(); ++i) {
        if (!elements[i]) continue;
        const bool isChosen = std::ranges::find(chosen, elements[i]) != chosen.end();
        const float size = isChosen ? selectedScale : unselectedScale, half = refHeight * size / 2;
        if (isChosen) y -= spacingSelectedTop;
        GameObject& object = elements[i]->Object();
        const Vec3 place{object.LocalPosition().x, y - half, 0}, scale{size, size, size};
        y -= 2 * half + spacing;
        if (atOnce) {
            object.SetLocalPosition(place);
            object.SetLocalScale(scale);
            continue;
        }
        // SmoothDamp keeps its speed here between frames; a fresh one each time would break the
        // easing.
        Motion& motion = motions[i];
        object.SetLocalPosition(SmoothDamp(object.LocalPosition(), place, motion.place, smoothSpeed, Unlimited, seconds));
        object.SetLocalScale(SmoothDamp(object.LocalScale(), scale, motion.scale, smoothSpeed, Unlimited, seconds));
    }
}

}  // namespace game
