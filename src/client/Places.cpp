#include "client/Client.h"
#include "engine/base/Log.h"
#include "engine/json/Json.h"
#include "engine/scenery/PlaceView.h"

namespace game {

static const StartupHook places(110, "places", [](Client& client) {
    const String folder = client.Options().content + "/place";
    String error;
    PlaceView::table = Json::Load(folder + "/places.json", &error);
    PlaceView::things = Json::Load(folder + "/things.json", &error);
    if (!PlaceView::table || !PlaceView::things) LogError(error);
});

}  // namespace game
