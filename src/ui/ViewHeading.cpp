/*
 * Passes the back button on to the view root and, on each update, shows its child objects just
 * while isReplaced doesn't say otherwise.
 */
#include "ui/ViewHeading.h"

#include "engine/object/GameObject.h"
#include "engine/object/Members.h"
#include "ui/ViewRoot.h"

namespace game {

MEMBERS(ViewHeading)
METHODS(ViewHeading, Back)

void ViewHeading::Back() {
    if (ViewRoot* root = ViewRoot::Instance()) root->OnBackButton();
}

void ViewHeading::OnUpdate() {
    const bool shown = !isReplaced || !isReplaced();
    // Its own object stays active, so that it goes on updating and can show the children again.
    for (const auto& child : Object().Children())
        if (child->ActiveSelf() != shown) child->SetActive(shown);
}

}  // namespace game
