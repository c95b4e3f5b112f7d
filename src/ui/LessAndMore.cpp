#include "ui/LessAndMore.h"

#include "engine/object/GameObject.h"
#include "engine/ui/UIButton.h"

namespace game {

void ShowEnds(const GameObject& around, bool hasLess, bool hasMore) {
    for (const auto& [name, isUsable] : {std::pair("Less", hasLess), std::pair("More", hasMore)})
        if (const GameObject* found = around.FindDeep(name))
            if (UIButton* button = found->GetInChildren<UIButton>(true)) button->SetUsable(isUsable);
}

}  // namespace game
