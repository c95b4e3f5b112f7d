#pragma once

#include <string>
#include <vector>

#include "engine/object/World.h"
#include "engine/ui/UISprite.h"
#include "engine/ui/UISystem.h"
#include "ui/UIPopupBase.h"
#include "ui/ViewLoader.h"

namespace game {

/// The names of all buttons that shine on the open page. Of several of them nobody would know which comes next.
inline std::vector<std::string> AmberButtons() {
    const UIPopupBase* popup = UIPopupBase::GetLastPopup();
    std::vector<UISprite*> sprites;
    (popup ? popup->Object() : ViewLoader::Instance().CurrentView()->Object()).GetAllInChildren(sprites);
    std::vector<std::string> names;
    for (const UISprite* sprite : sprites) {
        if (!sprite->IsActive() || sprite->FinalAlpha() <= 0 || sprite->Sprite() != "button-primary") continue;
        const UICamera* camera = sprite->GetWorld().Service<UISystem>().CameraOf(sprite->Object().Layer());
        if (camera && Rect{0, 0, 1, 1}.Contains(camera->FromWorld(sprite->Object().Position())))  // some wait outside the window
            names.emplace_back(sprite->Object().Name().View());
    }
    return names;
}

}  // namespace game
