#pragma once

#include "screens/manor/ManorDefenseView.h"
#include "screens/manor/MercenaryWidgets.h"

namespace game {

class UIGameResourceListElem;

/// Hired hands: who works for soup, and what he can still learn. Whoever lacks something for it can go and get it, and comes back here.
class ManorDefenseViewContextMercenaryList : public ManorDefenseViewContext {
    COMPONENT(ManorDefenseViewContextMercenaryList, ManorDefenseViewContext)
public:
    void OnSelectedMercenaryListElem(UIMercenaryListElem& elem);
    void OnSelectedGameResource(UIGameResourceListElem& elem);
    /// Hires him, or teaches him something.
    void UpgradeMercenary();
    void OnDrag(Vec2 delta);

protected:
    void OnEnter() override;

private:
    void Renew();

    Ref<UILabel> labelOwnedCount;
    Ref<UIMercenaryList> mercenaryList;
    Ref<UIMercenaryInfo> mercenaryInfo;
    Ref<UIModelViewer> modelViewer;
    float modelViewerRotationSensitivity = 0.6f;
};

}  // namespace game
