// A company's fort in the war of the houses: who stands in it tomorrow.

#include "account/guild/GuildApi.h"
#include "sandbox/HouseWar.h"
#include "sandbox/Neighbours.h"
#include "sandbox/Payment.h"
#include "server/requests/GuildWarRequests.h"

namespace game {
namespace {

using namespace GameRequest;

const Answers<GetTomorrowGuildWarFortress> getTomorrow([](Caller& caller, const auto& sent, auto& answer) {
    const HouseWar war(caller);
    if (!GuildApi::HasMember(caller.Home().guild.get(), sent.teamId.View())) throw Refusal("Guild_Changed");
    const WarCompany company = war.forts.Of(sent.teamId);
    answer.fortress = company.tomorrow;
    answer.refuseAssign = company.entry->refuseAssign;
    war.forts.Tell(*answer.fortress, answer);
});

}  // namespace
}  // namespace game
