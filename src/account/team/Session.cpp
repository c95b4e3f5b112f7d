/*
 * Keeps the current session and builds its cache and save data around one account record, at login
 * or on first use.
 */
#include "account/team/Session.h"

#include "account/adventure/AdventureQuests.h"
#include "account/team/TeamCache.h"
#include "account/team/TeamSaveData.h"
#include "core/InstallSecret.h"
#include "core/KeyValueStore.h"
#include "data/TeamRecords.h"
#include "engine/base/PerWorld.h"

namespace game {

static PerWorld<Session> current;

Session::Session() = default;
Session::~Session() = default;

Session& Session::Instance() { return *current; }
bool Session::HasInstance() { return current.Find() != nullptr; }
void Session::End() { current.End(); }

void Session::Init(Ptr<TeamSchema> team) {
    _teamSchema = std::move(team);
    // A null team is let through: cache and save data are still made, but IsInited() stays false.
    if (_teamSchema) _teamSchema->quests = AdventureQuests::OfRunningStory();
    _teamCache = std::make_unique<game::TeamCache>(_teamSchema);
    _teamSaveData = std::make_unique<game::TeamSaveData>(_teamSchema, KeyValueStore::Instance(), InstallSecret::StoreSecret());
}

const Ptr<TeamSchema>& Session::TeamPtr() {
    // Merely asking for the team therefore creates an empty account, after which IsInited() is
    // true and TeamCache() isn't null.
    if (!_teamSchema) Init(std::make_shared<TeamSchema>());
    return _teamSchema;
}
TeamSchema& Session::Team() { return *TeamPtr(); }

}  // namespace game
