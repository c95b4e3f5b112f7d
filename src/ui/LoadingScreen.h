#pragma once

#include "core/Game.h"
#include "core/ViewParam.h"
#include "engine/object/Component.h"
#include "ui/ViewType.h"

namespace game {

class UIScreenFade;

/// One kind of loading screen: covers in its own way, then calls `startLoad` exactly once. Outlives the scenes behind it.
class LoadingScreenContext : public Component {
    COMPONENT(LoadingScreenContext, Component)
public:
    virtual void Begin(Func<void()> startLoad, float transitionDuration) = 0;
    virtual void End() = 0;
    virtual void SetProgress(float) {}
    virtual void SetErrorMsg(const String&) {}

protected:
    void OnCreate() override;
};

/// Chooses a loading screen for each change of views and speaks to it.
class LoadingScreen {
public:
    struct Change {
        ViewType prevViewType, targetViewType;
        Ptr<ViewParam> viewParam;
        List<String> sceneNamesToLoad;  // null: none
        bool isAdditiveSceneLoad;
    };
    static void Begin(ViewType prevViewType, ViewType targetViewType, Ptr<ViewParam> viewParam, const List<String>& sceneNamesToLoad,
                      bool isAdditiveSceneLoad, float transitionDuration, Func<void()> startLoad);
    static void SetProgress(float value);
    static void SetErrorMsg(const String& value);
    static void End();

    /// Modes with a loading screen of their own add a chooser; the first that answers wins. Null: not mine.
    static void AddChooser(Func<LoadingScreenContext*(const Change& change)> chooser);
    /// A new program starts: the next change is the first again. For tests.
    static void Reset();
};

/// Blocks input; shows nothing, or for the first change of a run a black cover.
class LoadingScreenContextEmpty : public LoadingScreenContext {
    COMPONENT(LoadingScreenContextEmpty, LoadingScreenContext)
public:
    void Begin(Func<void()> startLoad, float transitionDuration) override;
    void End() override;
};
class LoadingScreenContextFirst : public LoadingScreenContext {
    COMPONENT(LoadingScreenContextFirst, LoadingScreenContext)
public:
    void Begin(Func<void()> startLoad, float transitionDuration) override;
    void End() override;
    void SetErrorMsg(const String& value) override;

private:
    Ref<UIScreenFade> _screenFade;
};

/// Every other change: a cover with a picture, a tip and a progress bar.
class LoadingScreenContextFade : public LoadingScreenContext {
    COMPONENT(LoadingScreenContextFade, LoadingScreenContext)
public:
    void Begin(Func<void()> startLoad, float transitionDuration) override;
    void End() override;
    void SetProgress(float value) override;
    void SetErrorMsg(const String& value) override;

    LoadingScreen::Change change{};

private:
    Ref<UIScreenFade> _screenFade;
};

}  // namespace game
