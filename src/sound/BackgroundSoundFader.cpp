/*
 * Moves volumes towards their targets, in one group for each tag. FadeIn only queues a sound; the
 * group's update takes in one queued sound at a time, and the last in the list is the one that
 * comes while those before it are sent to 0. What has reached 0 is taken out, stopped and given to
 * the group's callback.
 */
#include "sound/BackgroundSoundFader.h"

#include <algorithm>

namespace game {

void BackgroundSoundFader::SoundFadeConfig::SetTarget(float volume) {
    // An unchanged target must not clear isThere, or the fader would take back a volume that
    // others have set since.
    if (targetVol == volume) return;
    targetVol = volume;
    isThere = false;
}

void BackgroundSoundFader::SoundFadeConfig::OnUpdate(float seconds) {
    if (isThere || !source->IsPlaying()) return;
    // Speed 0 becomes a huge step that the clamp below cuts to the target. Speed 0.5 over 0.1
    // seconds moves the volume by 0.05.
    const float volume = source->Volume(), step = fadeSpeed > 0 ? fadeSpeed * seconds : 1e9f;
    source->SetVolume(volume < targetVol ? std::min(volume + step, targetVol) : std::max(volume - step, targetVol));
    isThere = source->Volume() == targetVol;
}

void BackgroundSoundFader::SoundFadeGroupConfig::ForceUpdateAllPendingSound() {
    soundFadeConfigs.insert(soundFadeConfigs.end(), pendingSoundFadeConfigs.begin(), pendingSoundFadeConfigs.end());
    pendingSoundFadeConfigs.clear();
}

void BackgroundSoundFader::SoundFadeGroupConfig::OnUpdate(float seconds) {
    if (!pendingSoundFadeConfigs.empty()) {
        soundFadeConfigs.push_back(pendingSoundFadeConfigs.front());
        pendingSoundFadeConfigs.erase(pendingSoundFadeConfigs.begin());
    }
    for (size_t i = 0; i < soundFadeConfigs.size();) {
        SoundFadeConfig& config = soundFadeConfigs[i];
        if (i + 1 < soundFadeConfigs.size() && config.targetVol != 0) {
            constexpr float Leaves = 2.5f;  // before one hears the new one: two tunes at a time are none
            // If the new one comes at 0.2, the old leaves at 2.5; if it comes at 0, the old one
            // goes at once, too.
            const float comes = soundFadeConfigs.back().fadeSpeed;
            config.SetTarget(0);
            config.fadeSpeed = comes == 0 ? 0 : std::max(comes, Leaves);
        }
        config.OnUpdate(seconds);
        if (!config.IsFinishedFadeOut()) {
            ++i;
            continue;
        }
        // The handle is copied because erasing ends `config`. The index stays, as the next sound
        // slides into this place.
        const Ptr<SoundHandle> source = config.source;
        soundFadeConfigs.erase(soundFadeConfigs.begin() + long(i));
        source->Stop();
        if (finished) finished(*source);
    }
}

void BackgroundSoundFader::FadeIn(const Ptr<SoundHandle>& handle, float fadeSpeed, float maximumVolume, const String& tag,
                                  OnFinishedFadeOut finished) {
    auto group = std::find_if(_soundFadeGroupConfigs.begin(), _soundFadeGroupConfigs.end(), [&](const auto& g) { return g.tag == tag; });
    if (group == _soundFadeGroupConfigs.end()) group = _soundFadeGroupConfigs.insert(group, {tag, std::move(finished), {}, {}});
    group->pendingSoundFadeConfigs.push_back({maximumVolume, handle, fadeSpeed});
}

void BackgroundSoundFader::FadeOut(const String& tag) {
    for (SoundFadeGroupConfig& group : _soundFadeGroupConfigs) {
        if (!(group.tag == tag)) continue;
        // Queued sounds have to be taken in first, or they would come up after the fade-out.
        group.ForceUpdateAllPendingSound();
        for (SoundFadeConfig& config : group.soundFadeConfigs) config.SetTarget(0);
    }
}

void BackgroundSoundFader::FadeOutAll(float fadeSpeed) {
    for (SoundFadeGroupConfig& group : _soundFadeGroupConfigs) {
        group.ForceUpdateAllPendingSound();
        for (SoundFadeConfig& config : group.soundFadeConfigs) {
            config.SetTarget(0);
            config.fadeSpeed = fadeSpeed;
        }
    }
}

void BackgroundSoundFader::OnUpdate(float seconds) {
    for (SoundFadeGroupConfig& group : _soundFadeGroupConfigs) group.OnUpdate(seconds);
}

}  // namespace game
