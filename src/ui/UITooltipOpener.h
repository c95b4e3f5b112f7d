#pragma once

#include "engine/object/Asset.h"
#include "ui/UITooltipBase.h"

namespace game {

/// Opens tooltips of one kind from a screen's template, and closes them all when it is switched off.
///
/// What is shown depends on the game's records, so each kind of panel adds its opening method in a class of its own:
///
///     void ShowSkillInfoTooltip(UISkillInfo& info) { if (auto* tip = Open<UISkillInfoTooltip>()) tip->Show(info); }
///
/// Without a template of its own it is the kind's, without a place it stands above what it tells about.
class UITooltipOpener : public Component {
    COMPONENT(UITooltipOpener, Component)
public:
    void HideAllTootips();
    void OnTooltipIsDestroyedSelf(UITooltipBase& tooltip);
    Event<> DestroyedSelfEvent;

protected:
    void OnCreate() override;
    void OnDisable() override { HideAllTootips(); }
    /// Null when the template is missing or of another kind. The caller fills it and sets its target.
    template <class T>
    T* Open() {
        T* tooltip = UITooltipBase::Create<T>(TemplateOf(T::StaticType()), param);
        if (tooltip) _tooltips.push_back(tooltip);
        return tooltip;
    }

private:
    Ptr<const Template> TemplateOf(const ComponentType& tooltip) const;
    AssetRef<const Template> tooltipTemplate;
    Ptr<UITooltipParam> param;
    List<Ref<UITooltipBase>> _tooltips;
};

}  // namespace game
