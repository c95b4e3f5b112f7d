#pragma once

#include "data/GuideRecords.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"
#include "ui/UITab.h"

namespace game {

class UIEffectTexture;

/// One topic that the operator's pages explain.
class UIGuideListElem : public UIInfo<GuideData> {
    COMPONENT(UIGuideListElem, UIInfo<GuideData>)
public:
    void SpawnFocusEffect();

protected:
    void OnRefresh() override;
    void OnDisable() override { HideFocusEffect(); }

private:
    void HideFocusEffect();
    Ref<UILabel> labelGuideTitleName, labelGuideName;
    Ref<UIEffectTexture> focusEffect;  // whoever was sent here sees which one is meant
};
class UIGuideList : public UIList<UIGuideListElem, GuideData> {
    COMPONENT(UIGuideList, UIList<UIGuideListElem, GuideData>)
};

/// In a browser. What is no whole address is a page of the content network.
void OpenPage(const String& address);

/// The options' page with all guides. They open in a browser.
class UIOptionGuide : public Component {
    COMPONENT(UIOptionGuide, Component)
public:
    void OnChangeGuideCategory(const String& category);
    void OnClickGuide(UIGuideListElem& elem);

private:
    Ref<UITabString> tabCategory;
    Ref<UIGuideList> listGuide;
    bool _isFirstTime = true;
};

}  // namespace game
