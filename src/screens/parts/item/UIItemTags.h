#pragma once

#include "data/RewardRecords.h"
#include "ui/UIInfo.h"

namespace engine {
class UILabel;
class UITexture;
}  // namespace engine

namespace game {

/// The set that a thing belongs to; one of its panel's `chains`. Nothing for what belongs to none.
class UIItemSetInfo : public UIInfo<ItemSchema> {
    COMPONENT(UIItemSetInfo, UIInfo<ItemSchema>)
protected:
    void OnRefresh() override;

private:
    Ref<UILabel> lableItemSetName;
};

/// The hero whom a thing suits best. Nothing for what suits everybody.
class UIItemActorBonusInfo : public UIInfo<ItemSchema> {
    COMPONENT(UIItemActorBonusInfo, UIInfo<ItemSchema>)
protected:
    void OnRefresh() override;

private:
    Ref<UILabel> labelName;
    Ref<UITexture> texPortrait;
};

/// A thing that is touched sounds like what it is made of.
class UIItemButtonSound : public Component {
    COMPONENT(UIItemButtonSound, Component)
public:
    int32_t ItemType = 0;  // whoever puts a thing there says which

protected:
    void OnStart() override;
};

}  // namespace game
