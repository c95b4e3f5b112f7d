#pragma once

#include "data/RewardRecords.h"
#include "ui/UIInfo.h"

namespace engine {
class UITexture;
}

namespace game {

/// The face of whoever wears a thing, on its tile: one of the panel's `chains`. Nothing while nobody does.
class UIItemWearerInfo : public UIInfo<ItemSchema> {
    COMPONENT(UIItemWearerInfo, UIInfo<ItemSchema>)
protected:
    void OnRefresh() override;

private:
    Ref<UITexture> texPortrait;
};

}  // namespace game
