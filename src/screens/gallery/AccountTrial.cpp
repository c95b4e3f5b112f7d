#include <fstream>
#include <stdexcept>

#include "account/team/ServerBulkDatas.h"
#include "account/team/Session.h"
#include "data/TeamRecords.h"
#include "engine/app/Driver.h"
#include "engine/record/RecordJson.h"
#include "server/requests/TeamRequests.h"

namespace game {
namespace {

/// account FILE: the signed-in company as it stands on this machine, a record a line. Written before and after another sign-in, two such
/// files tell whether the servers have kept what the player saw.
const DriverStep account("account", [](const std::vector<std::string>& words) {
    if (words.size() < 2) throw std::runtime_error("account needs a file");
    GameRequest::LoginTeam::ResponseData state;
    TeamSchema::ServerBulkDatas::Spread(Session::Instance().Team(), state);
    std::ofstream file(words[1]);
    file << ToJson(state, "\n") << '\n';
    if (!file) throw std::runtime_error("can't write " + words[1]);
    return true;
});

}  // namespace
}  // namespace game
