/*
 * Finds two buttons by name below an object and sets whether each is usable; a name or button that
 * isn't there is passed over.
 */
#include "ui/LessAndMore.h"

#include "engine/object/GameObject.h"
#include "engine/ui/UIButton.h"

namespace game {

void ShowEnds(const GameObject& around, bool hasLess, bool hasMore, const char* less, const char* more) {
    for (const auto& [name, isUsable] : {std::pair(less, hasLess), std::pair(more, hasMore)})
        if (const GameObject* found = around.FindDeep(name))
            if (UIButton* button = found->GetInChildren<UIButton>(true)) {
                button->SetUsable(isUsable);
                // The button is the handler's owner, so repeated calls replace the handler;
                // otherwise one refused click would run OnClick several times.
                button->OnRefused.RemoveAllOf(button);
                button->OnRefused.Add(button, [button] { button->OnClick(); });  // who has something to say about it says it
            }
}

}  // namespace game
