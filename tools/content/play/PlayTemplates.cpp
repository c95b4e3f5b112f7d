/*
 * Turns the plays that ReadPlays stages into templates, one scene each, while the same loop grows
 * an index of cutscene events; faults are only logged, so the plays that could be read are still
 * made.
 */
#include "tools/content/play/PlayTemplates.h"

#include "engine/base/Log.h"
#include "engine/json/Json.h"
#include "tools/content/play/Plays.h"

namespace content {

using namespace engine;

void MakePlayTemplates(const std::string& source, MadeTemplates& made) {
    std::vector<std::string> faults;
    const std::map<std::string, Play> plays = ReadPlays(source, faults);
    for (const std::string& fault : faults) LogWarning(fault);

    JsonWriter events(" ");
    events.BeginObject().Name("name").Text("Scenes").Name("components").BeginList();
    events.BeginObject().Name("type").Text("CutsceneEventGroup").EndObject().EndList().Name("children").BeginList();
    for (const auto& [name, play] : plays) {
        made["scene/" + name] = play.Scene();
        events.BeginObject().Name("name").Text(name).Name("components").BeginList();
        events.BeginObject().Name("type").Text("CutsceneEvent").Name("cutsceneName").Text(name);
        // A point of 0 means that the play belongs to no lamp, so it is listed by name alone.
        if (play.point) events.Name("cutsceneType").Text(play.when).Name("pointUid").Int(play.point);
        events.EndObject().EndList().EndObject();
    }
    made["battle/Scenes"] = events.EndList().EndObject().Take();
}

}  // namespace content
