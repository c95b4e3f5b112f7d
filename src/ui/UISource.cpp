/*
 * Subscribes during static initialization to the refresh of labels, and then tells every source in
 * all scenes of the world that the language has changed.
 */
#include "engine/app/Application.h"
#include "engine/object/Event.h"
#include "engine/object/MayLack.h"
#include "text/Localizer.h"
#include "ui/UIInfo.h"

namespace game {

MAY_LACK(UIInfo, chains, tags)
MEMBERS(UISourceBase)
RECORD(UIInfoTagConfig, name, tagObject)

static const Subscription refreshed = Localizer::LabelsRefreshed().Add([] {
    // All are gathered before the first is told, so that what a handler changes in the tree can't
    // disturb the walk.
    std::vector<UISourceBase*> sources;
    for (const auto& scene : Application::Instance()->GetWorld().Scenes())
        for (const auto& root : scene->Roots()) root->GetAllInChildren(sources, true);
    for (UISourceBase* source : sources) source->OnChangeLanguage();
});

}  // namespace game
