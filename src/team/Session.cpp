/*
 * Holds the signed-in team's data, made empty on first use, and destroys its own object when the
 * login view is about to start.
 */
#include "team/Session.h"

#include "data/TeamRecords.h"
#include "engine/object/Members.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(Session)

TeamSchema& Session::Team() {
    if (!_teamSchema) Init(std::make_shared<TeamSchema>());
    return *_teamSchema;
}

void Session::Init(Ptr<TeamSchema> team) {
    // While data is held, new data replaces it without adding a second listener.
    if (!_teamSchema) ViewLoader::Instance().onBeforeStartupView.Add(this, [this](ViewBase& view) { OnBeforeStartupView(view); });
    _teamSchema = std::move(team);
}

void Session::OnBeforeStartupView(ViewBase& view) {
    if (view.ViewType() == ViewType::LoginView) Object().Destroy();
}

}  // namespace game
