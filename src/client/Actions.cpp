#include "battle/skill/ActionData.h"
#include "client/Client.h"
#include "engine/base/Log.h"

namespace game {

/// Without them every fighter swings through the air: nothing says when a blow lands.
static const StartupHook actions(130, "actions", [](Client& client) {
    RuntimeActionData::load = [folder = client.Options().content + "/actiondata/"](const String& modelName) {
        String error;
        Ptr<const Json> data = Json::Load(folder + modelName + ".json", &error);
        if (!data) LogError(error);
        return data;
    };
});

}  // namespace game
