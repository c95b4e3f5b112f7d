/*
 * Turns a few milestones of play into named events for the platform plugin, all through Send,
 * which holds them back until Allow was called.
 */
#include "platform/Attribution.h"

#include "engine/base/PerWorld.h"
#include "engine/text/Format.h"
#include "platform/PlatformPlugin.h"

namespace game::SDK {
namespace {

PerWorld<bool> allowed;

// An event that comes before Allow is dropped, not kept for later.
void Send(const String& event) {
    if (*allowed) PlatformPlugin::Instance().TrackEvent(event, {});
}

}  // namespace

void Attribution::Allow() { *allowed = true; }

void Attribution::TrackLogin() { Send("login"); }
void Attribution::TrackTeamProgress(int32_t progress) {
    constexpr int32_t AdventureStarted = 180;
    // Only this exact value counts, so a progress that jumps past 180 sends nothing.
    if (progress != AdventureStarted) return;
    Send("tutorial_done");
    Send("adventure_started");
}
void Attribution::TrackWorldPointClear(int32_t areaId, int32_t openOrder) {
    if (areaId == 1 && openOrder >= 0 && openOrder <= 11) Send(Format("point_clear_{0}", openOrder));
}
// From 4 to 12 sends only team_level_5; from 7 to 12 sends team_level_10; from 5 to 6 sends
// nothing.
void Attribution::TrackTeamLevel(int32_t oldLevel, int32_t newLevel) {
    if (oldLevel <= 4 && newLevel >= 5) Send("team_level_5");
    else if (oldLevel <= 9 && newLevel >= 10) Send("team_level_10");
}
void Attribution::TrackCdnStart() { Send("content_download_start"); }
void Attribution::TrackCdnDone() { Send("content_download_done"); }

}  // namespace game::SDK
