/*
 * Loads the two place tables at startup and again whenever the content files report a change. If
 * either can't be read, neither is replaced, so a new table isn't paired with an old one.
 */
#include "client/Client.h"
#include "content/ContentFiles.h"
#include "engine/base/Log.h"
#include "engine/scenery/PlaceView.h"

namespace game {
namespace {

void ReadPlaces() {
    const Ptr<const Json> places = ContentFiles::ReadJson("place/places.json"), things = ContentFiles::ReadJson("place/things.json");
    if (!places || !things) {
        LogError("there are no places");  // those from before stay
        return;
    }
    PlaceView::table = places;
    PlaceView::things = things;
}

const StartupHook places(110, "places", [](Client&) {
    ReadPlaces();
    ContentFiles::whenChanged.Add([] { ReadPlaces(); });
});

}  // namespace
}  // namespace game
