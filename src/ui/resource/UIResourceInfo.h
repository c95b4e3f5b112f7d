#pragma once

#include "data/RewardRecords.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "ui/UIInfo.h"
#include "ui/resource/ResourceLook.h"

namespace game {

/// Things of some kinds have a panel of their own: a hero his card, a thing its level and options. Whoever draws it says so beside the
/// panel, and every tile of a cost or reward becomes it:
///
///     const ResourcePanel<UIItemInfo> thing(GameResourceType::Item, "ui/prefab/UIItemInfo",
///                                           [](UIItemInfo& panel, const GameResourceData& resource) { panel.SetSource(resource.item); });
///
/// It is scaled to the height of the tile's frame, and the tile's amount stands over it.
class ResourcePanelBase {
public:
    static const ResourcePanelBase* Find(int32_t resourceType);
    const char* const path;
    virtual void Show(GameObject& panel, const GameResourceData& resource) const = 0;

protected:
    ResourcePanelBase(GameResourceType type, const char* templatePath);
    ~ResourcePanelBase() = default;
};
template <class Panel>
class ResourcePanel final : public ResourcePanelBase {
public:
    using Binder = void (*)(Panel& panel, const GameResourceData& resource);
    ResourcePanel(GameResourceType type, const char* path, Binder bind) : ResourcePanelBase(type, path), bind(bind) {}
    void Show(GameObject& object, const GameResourceData& resource) const override {
        if (Panel* panel = object.Get<Panel>()) bind(*panel, resource);
    }

private:
    const Binder bind;
};

/// The widgets that show a thing; all may be null.
struct ResourceWidgets {
    UISprite *icon, *frame;
    UITexture* face;
    UILabel *name, *amount, *about;
    GameObject* rootAbout;  // only while there is something to say

    void Show(const ResourceLook& look) const;
    /// The panel of its kind, in place of the frame and what is in it. Null: there is none.
    GameObject* ShowOwnPanel(const GameResourceData& resource, GameObject* last) const;
};

/// Shows one thing that is paid, won or given: the base of panels whose records tell of one. Layouts have its widgets in three sizes:
/// `Price` on a button, `ResourceTile`, `ResourceLarge`.
template <class T>
class UIResourceInfo : public UIInfo<T> {
    COMPONENT(UIResourceInfo, UIInfo<T>)
public:
    /// Until it shows something else.
    void SetName(const String& name) {
        if (labelName) labelName->SetText(name);
    }

protected:
    /// `example` is what a panel of its own shows.
    void Draw(const ResourceLook& look, const GameResourceData& example) {
        const ResourceWidgets widgets{spriteIcon.Get(),  spriteFrame.Get(), textureFace.Get(), labelName.Get(),
                                      labelAmount.Get(), labelDesc.Get(),   rootDesc.Get()};
        widgets.Show(look);
        ownPanel = widgets.ShowOwnPanel(example, ownPanel.Get());
    }

    Ref<UISprite> spriteIcon, spriteFrame;
    Ref<UITexture> textureFace;
    Ref<UILabel> labelName, labelAmount, labelDesc;
    Ref<GameObject> rootDesc;

private:
    Ref<GameObject> ownPanel;
};
TEMPLATE_MEMBERS((class T), UIResourceInfo, (T), spriteIcon, spriteFrame, textureFace, labelName, labelAmount, labelDesc, rootDesc)

}  // namespace game
