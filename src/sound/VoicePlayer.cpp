/*
 * Plays a voice clip by its text key and keeps one handle per layer, so a new line stops the one
 * before it on that layer, and the cleanup of a view stops them all.
 */
#include "sound/VoicePlayer.h"

#include <algorithm>

#include "engine/object/Members.h"
#include "sound/SoundLoader.h"
#include "sound/SoundManager.h"
#include "text/Localizer.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(VoicePlayer)

void VoicePlayer::OnCreate() {
    ViewLoader::Instance().onBeforeCleanupView.Add(this, [this](ViewBase&) {
        for (Ptr<SoundHandle>& handle : _handles)
            if (const Ptr<SoundHandle> last = std::exchange(handle, nullptr)) last->Stop();
    });
}

bool VoicePlayer::IsEllipsis(std::string_view text) {
    // Empty text needs its own check, since all_of holds for an empty range.
    return !text.empty() && std::ranges::all_of(text, [](char c) { return c == '.' || c == '\n'; });
}

Ptr<SoundHandle> VoicePlayer::Play(VoiceLayer layer, const String& key) {
    Ptr<AudioClip> clip = SoundLoader::LoadVoice(key);
    // LT gives back the key itself when it has no text, so a key that merely lacks a recording
    // still ends in null.
    if (!clip && IsEllipsis(Localizer::LT(key).View())) clip = SoundLoader::LoadVoice("ellipsis");
    if (!clip) return nullptr;
    const Ptr<SoundHandle> handle = SoundManager::Instance().Play2D(clip, false, 1, true, false, "voice", SoundManager::ManageType::Auto);
    if (!handle) return nullptr;
    if (const Ptr<SoundHandle> last = std::exchange(_handles[size_t(layer)], handle)) last->Stop();
    return handle;
}

}  // namespace game
