/*
 * Asks through UIMessagePopup; `who` is checked only when the answer comes, so an owner that has
 * gone meanwhile drops it.
 */
#include "ui/AskPlayer.h"

#include "ui/UIMessagePopup.h"

namespace game {

void AskPlayer(Component& owner, const String& question, Func<void()> yes) {
    UIMessagePopup::Show(Empty, question, Empty, UIMessagePopup::OwnNo, [who = Ref<Component>(&owner), yes](UIPopupResult result) {
        if (who && result == UIPopupResult::Yes) yes();
    });
}

}  // namespace game
