#include <algorithm>
#include <map>
#include <set>

#include "engine/json/Json.h"
#include "engine/render/Renderer.h"
#include "tools/content/Command.h"

namespace content {
namespace {

using namespace engine;

struct Lamp {
    std::string name;
    std::set<int> kinds;  // races of those who stand there
};

/// The map shows who waits at a lamp: whoever stands in a stage's row has to come, too.
void CheckGroups(const Json& stages, std::vector<std::string>& faults) {
    for (const Json& stage : stages) {
        std::set<int> come;
        for (const Json& group : stage["spawnSets"])
            for (const Json& foe : group["unitIdxs"]) come.insert(foe.Int());
        int place = 0;
        for (const Json& foe : stage["enemies"])
            if (!come.contains(place++))
                faults.push_back("stage " + std::string(stage.Name()) + ": no group brings " + std::to_string(foe["raceType"].Int()));
    }
}

/// Each evening on the road brings somebody else: two lamps that follow on each other share one kind of creature at most.
const Checker foes("foes", [](const std::string& source) {
    constexpr size_t MostAlike = 1;
    String error;
    const Ptr<const Json> story = Json::Load(source + "/data/AdventureCoreData.json", &error);
    const Ptr<const Json> rows = story ? Json::Load(source + "/data/StageBalanceData.json", &error) : nullptr;
    if (!rows) return std::vector<std::string>{error};
    std::map<std::pair<int, int>, Lamp> road;  // by area and order
    for (const Json& point : (*story)["pointDatas"]) {
        if (point["pointType"].Text() != "Field" || !point.Has("openOrder")) continue;
        Lamp& lamp = road[{point["areaId"].Int(), point["openOrder"].Int()}];
        lamp.name = point["name"].Text();
        for (const Json& foe : (*rows)["stageDataMap"][std::to_string(point["stageId"].Int())]["enemies"])
            lamp.kinds.insert(foe["raceType"].Int());
    }
    std::vector<std::string> faults;
    CheckGroups((*rows)["stageDataMap"], faults);
    const Lamp* before = nullptr;
    for (const auto& [place, lamp] : road) {
        const size_t alike =
            !before ? 0 : size_t(std::ranges::count_if(lamp.kinds, [&](int kind) { return before->kinds.contains(kind); }));
        if (alike > MostAlike)
            faults.push_back(lamp.name + ": " + std::to_string(alike) + " kinds of creatures stand at " + before->name + ", too");
        before = &lamp;
    }
    return faults;
});

}  // namespace
}  // namespace content
