#include "account/team/Session.h"

#include "account/team/TeamCache.h"
#include "account/team/TeamSaveData.h"
#include "core/InstallSecret.h"
#include "core/KeyValueStore.h"

namespace game {

static std::unique_ptr<Session> current;

Session::Session() = default;
Session::~Session() = default;

Session& Session::Instance() {
    if (!current) current = std::make_unique<Session>();
    return *current;
}
bool Session::HasInstance() { return current != nullptr; }
void Session::End() { current = nullptr; }

void Session::Init(Ptr<TeamSchema> team) {
    _teamSchema = std::move(team);
    _teamCache = std::make_unique<game::TeamCache>(_teamSchema);
    _teamSaveData = std::make_unique<game::TeamSaveData>(_teamSchema, KeyValueStore::Instance(), InstallSecret::StoreSecret());
}

const Ptr<TeamSchema>& Session::TeamPtr() {
    if (!_teamSchema) Init(std::make_shared<TeamSchema>());
    return _teamSchema;
}
TeamSchema& Session::Team() { return *TeamPtr(); }

}  // namespace game
