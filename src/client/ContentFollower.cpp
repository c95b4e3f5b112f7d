#ifdef DEVELOPER_LOGIN
#include <filesystem>

#include "client/Client.h"
#include "content/ContentFiles.h"
#include "content/PrefabLoader.h"
#include "core/Singleton.h"
#include "engine/object/Members.h"
#include "engine/ui/UIWidget.h"
#include "text/Localizer.h"
#include "text/StringResourceManager.h"
#include "ui/UILoader.h"
#include "ui/ViewLoader.h"
#include "ui/ViewSceneSelector.h"

namespace game {

/// Shows content that is made while the game runs (`content make --watch`): what stands on the screen changes in its place.
///
/// The view begins again, with its parameter, only when it has got other parts, which nobody has filled yet, or other words.
class ContentFollower : public Component, public Singleton<ContentFollower> {
    COMPONENT(ContentFollower, Component)
public:
    static constexpr const char* ObjectName = "~ContentFollower";

protected:
    void OnCreate() override {
        made = (ContentFiles::folder + "/all.made").c_str();
        seen = LastMade();
        words = ContentFiles::Read("text.made");
        Template::FollowCopies();
    }
    void OnUpdate() override {
        constexpr double Pause = 0.1;
        const double now = GetWorld().Clock().unscaledTime;
        if (now < next || ViewLoader::Instance().IsLoading()) return;
        next = now + Pause;
        if (const auto last = LastMade(); last != seen) {
            seen = last;
            Follow();
        }
    }

private:
    std::filesystem::file_time_type LastMade() const {
        std::error_code none;
        return std::filesystem::last_write_time(made, none);
    }

    void Follow() {
        ContentFiles::Changed();
        UILoader::ClearCache();
        const ViewBase* view = ViewLoader::Instance().CurrentView();
        bool begins = false;
        for (const Template::ChangedCopy& copy : Template::RenewCopies(PrefabLoader::Load)) {
            begins |= copy.isRebuilt && view && copy.root->IsBelow(view->Object());
            // Widgets of one depth are drawn in the order in which they came: the tree's again.
            std::vector<UIWidget*> widgets;
            copy.root->GetAllInChildren(widgets);
            for (UIWidget* widget : widgets) {
                if (!widget->Enabled()) continue;
                widget->SetEnabled(false);
                widget->SetEnabled(true);
            }
        }
        if (const auto now = ContentFiles::Read("text.made"); now != words) {
            words = now;
            StringResourceManager::ClearAndReload();
            Localizer::RefreshAllLabels();
            begins = true;
        }
        if (begins) BeginViewAgain();
        LogInfo("the content has changed");
    }

    /// Battles, whose world would have to begin again too, go on as they are.
    void BeginViewAgain() {
        ViewLoader& loader = ViewLoader::Instance();
        ViewBase* view = loader.CurrentView();
        if (!view || !view->IsStarted() || ViewSceneSelector::ShouldReloadScene(view->ViewType())) return;
        loader.onBeforeCleanupView(*view);
        view->Cleanup();
        loader.onAfterCleanupView(*view);
        loader.onBeforeStartupView(*view);
        view->Startup(loader.ViewStack().back()->viewParam);
        loader.onAfterStartupView(*view);
        view->UpdateContext();
    }

    std::filesystem::path made;
    std::filesystem::file_time_type seen;
    std::optional<std::string> words;  // what they were made of
    double next = 0;
};

MEMBERS(ContentFollower)

static const StartupHook follower(130, "following the content", [](Client&) { ContentFollower::Instance(); });

}  // namespace game
#endif
