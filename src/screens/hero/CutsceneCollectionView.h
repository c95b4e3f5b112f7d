#pragma once

#include "ui/UIInfo.h"
#include "ui/UIList.h"
#include "ui/UISwitcher.h"
#include "ui/ViewBase.h"

namespace engine {
class UILabel;
class UITexture;
}  // namespace engine

namespace game {

/// Which chapter and scene are shown first; -1: the first there is. Who comes back from a scene finds it chosen.
struct CutsceneCollectionViewParam : ViewParam {
    int32_t startupSelectedChapter = 0, startupFocusedOrder = 0;
};

struct UICutsceneChapterInfoSource {
    int32_t chapter = 0;
};
class UICutsceneChapterListElem : public UIInfo<UICutsceneChapterInfoSource> {
    COMPONENT(UICutsceneChapterListElem, UIInfo<UICutsceneChapterInfoSource>)
protected:
    void OnRefresh() override;

private:
    Ref<UILabel> labelOrder, labelName;
};
class UICutsceneChapterList : public UIList<UICutsceneChapterListElem, UICutsceneChapterInfoSource> {
    COMPONENT(UICutsceneChapterList, UIList<UICutsceneChapterListElem, UICutsceneChapterInfoSource>)
};

struct UICutsceneInfoSource {
    int32_t chapter = 0, order = 0;
    bool isUnlocked = false;
};
/// A playbill: what was played, or that the road leads there yet.
class UICutsceneListElem : public UIInfo<UICutsceneInfoSource> {
    COMPONENT(UICutsceneListElem, UIInfo<UICutsceneInfoSource>)
protected:
    void OnRefresh() override;

private:
    Ref<UITexture> texBanner;
    Ref<UILabel> labelTitle;
    Ptr<UISwitcherByBool> switcherIsUnlocked;
};
class UICutsceneList : public UIList<UICutsceneListElem, UICutsceneInfoSource> {
    COMPONENT(UICutsceneList, UIList<UICutsceneListElem, UICutsceneInfoSource>)
};

/// The scenes of the story that the player has seen, to be seen again.
class CutsceneCollectionView : public ViewBaseEx<CutsceneCollectionViewParam> {
    COMPONENT(CutsceneCollectionView, ViewBaseEx<CutsceneCollectionViewParam>)
public:
    static bool IsUnlockedCutscene(int32_t chapter, int32_t order);
    static void PlayCutscene(const String& cutsceneName, const String& sceneName);

    void OnSelectedCutsceneChapter(UICutsceneChapterListElem& elem);
    void OnSelectedCutscene(UICutsceneListElem& elem);

protected:
    void OnStartup() override;
    void OnCleanup() override;

private:
    Ref<UICutsceneChapterList> listCutsceneChapter;
    Ref<UICutsceneList> listCutscene;
};

}  // namespace game
