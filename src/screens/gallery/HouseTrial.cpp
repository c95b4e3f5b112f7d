#include <algorithm>
#include <stdexcept>
#include <string>

#include "account/guild/GuildApi.h"
#include "account/hero/ActorSchemaUtil.h"
#include "account/team/Session.h"
#include "data/GuildWarRecords.h"
#include "data/ItemTypeUtil.h"
#include "engine/app/Driver.h"
#include "engine/base/Sort.h"
#include "screens/guild/GuildRequestUtil.h"
#include "screens/guildwar/GuildWarFortressRequests.h"
#include "server/AskServer.h"
#include "server/requests/GuildRequests.h"
#include "server/requests/GuildWarRequests.h"
#include "ui/ViewLoader.h"

// A house and its war without a visit to every screen.

namespace game {
namespace {

/// True once what was asked for has come; the step is tried again until then.
PerWorld<int> waits;
constexpr int Nothing = 0, Asked = 1, Done = 2, Full = 3;

/// house [NAME]: moves in there. Where nobody lives by that name it is founded, with an open door for others.
const DriverStep house("house", [](const std::vector<std::string>& words) {
    const String name = words.size() > 1 ? words[1] : "The Long Lunch";
    if (Team().guild) {
        *waits = Nothing;
        return true;
    }
    if (*waits == Full) {
        *waits = Nothing;
        throw std::runtime_error(std::string(name.View()) + " is full: another name founds a house");
    }
    if (std::exchange(*waits, Asked) != Nothing) return false;
    AskServer<GameRequest::FindGuildByName>({name}, [name](const auto& found) {
        if (found.guild && GuildApi::IsFull(*found.guild)) return void(*waits = Full);
        if (found.guild) return GuildRequestUtil::RequestGuildJoin(found.guild, false, [](auto) {});
        const auto draft = std::make_shared<GuildSchema>();
        draft->name = name;
        draft->mark = 1;
        draft->openType = int32_t(GuildOpenType::Open);
        draft->joinReqTeamLv = draft->joinReqActorGrade = draft->joinReqActorGradeCnt = 1;
        GuildRequestUtil::RequestCreateGuild(draft, [](bool) {});
    });
    return false;
});

/// fort: the strongest heroes hold tomorrow's fort, three in each room. fort plan: shows it.
const DriverStep fort("fort", [](const std::vector<std::string>& words) {
    if (words.size() > 1) {
        if (ViewLoader::Instance().IsLoading()) return false;
        return ShowTomorrowsFortress(Team()._id), true;
    }
    if (*waits == Done) {
        *waits = Nothing;
        return true;
    }
    if (std::exchange(*waits, Asked) != Nothing) return false;
    auto heroes = Team().actors;
    const auto power = [](const auto& hero) { return ActorSchemaUtil::CalcBattlePower(*hero, int32_t(EquipPresetIdx::Pvp), 15); };
    Sort(heroes, [&](const auto& a, const auto& b) { return power(a) > power(b); });
    GameRequest::SaveGuildWarFortressLayout::RequestData plan;
    for (int i = 0; i < std::min(int(heroes.size()), 12); ++i)
        plan.heroes.push_back(std::make_shared<GuildWarFortressHeroLocationSchema>(
            GuildWarFortressHeroLocationSchema{heroes[size_t(i)]->_id, float(i % 3 * 3 - 3), float(-6 - i / 3 * 20)}));
    AskServer<GameRequest::SaveGuildWarFortressLayout>(plan, [](const auto&) { *waits = Done; });
    return false;
});

}  // namespace
}  // namespace game
