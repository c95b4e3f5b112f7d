/*
 * Keeps the settings of one sound and a handle to the voice that plays it in the mixer. Setters
 * such as those for volume and pitch store the value and pass it on, so it holds for this voice
 * and for the next play; a stale handle makes the mixer do nothing, so they need no check. Place
 * works out a volume factor and a pan from the listener. Play and the setters combine them with
 * the source's own, and OnLateUpdate renews them while the handle is set.
 */
#include "engine/audio/AudioSource.h"

#include <algorithm>

#include "engine/audio/Audio.h"
#include "engine/audio/AudioListener.h"
#include "engine/object/GameObject.h"
#include "engine/object/Members.h"

namespace engine {

MEMBERS(AudioSource, clip, playOnAwake, loop, mute, volume, pitch, panStereo, reverbZoneMix, spatialBlend, minDistance, maxDistance,
        rollOff)

static AudioMixer* Mixer() { return Audio::Instance() ? &Audio::Instance()->Mixer() : nullptr; }

void AudioSource::OnCreate() {
    if (playOnAwake) Play();
}
void AudioSource::OnDisable() { Stop(); }

void AudioSource::SetClip(const Ptr<AudioClip>& value) {
    if (clip.Get() == value) return;
    Stop();
    clip = value;
}

// Stops the old voice first, as overwriting the handle would leave it playing out of reach. Place
// runs before the mixer is asked, so that the voice starts with the volume and pan of where it is
// now.
void AudioSource::Play() {
    AudioMixer* mixer = Mixer();
    if (!mixer) return;
    mixer->Stop(voice);
    Place();
    voice = mixer->Play(clip.Get(), {.volume = mute ? 0 : volume * placeVolume,
                                     .pitch = pitch,
                                     .pan = std::clamp(panStereo + placePan, -1.0f, 1.0f),
                                     .reverb = reverbZoneMix,
                                     .loop = loop,
                                     .start = start,
                                     .group = group});
    start = 0;
}

void AudioSource::Stop() {
    if (AudioMixer* mixer = Mixer()) mixer->Stop(voice);
    voice = {};
    start = 0;
}
void AudioSource::Pause() {
    if (AudioMixer* mixer = Mixer()) mixer->SetPaused(voice, true);
}
void AudioSource::UnPause() {
    if (AudioMixer* mixer = Mixer()) mixer->SetPaused(voice, false);
}
// A turn of 0 marks a handle that Stop has cleared or no play has set.
bool AudioSource::IsPlaying() const {
    const AudioMixer* mixer = Mixer();
    return mixer && voice.turn && mixer->IsAlive(voice) && !mixer->IsPaused(voice);
}
bool AudioSource::IsPaused() const {
    const AudioMixer* mixer = Mixer();
    return mixer && voice.turn && mixer->IsPaused(voice);
}

// Once the voice has ended, this is the time set for the next play, or 0.
float AudioSource::Time() const {
    const AudioMixer* mixer = Mixer();
    return mixer && mixer->IsAlive(voice) ? mixer->Time(voice) : start;
}
void AudioSource::SetTime(float seconds) {
    AudioMixer* mixer = Mixer();
    if (mixer && mixer->IsAlive(voice)) mixer->SetTime(voice, seconds);
    else start = seconds;
}

void AudioSource::SetLoop(bool value) {
    loop = value;
    if (AudioMixer* mixer = Mixer()) mixer->SetLoop(voice, loop);
}
void AudioSource::SetVolume(float value) {
    volume = value;
    if (AudioMixer* mixer = Mixer()) mixer->SetVolume(voice, mute ? 0 : volume * placeVolume);
}
void AudioSource::SetMute(bool value) {
    if (mute == value) return;
    mute = value;
    SetVolume(volume);
}
void AudioSource::SetPitch(float value) {
    pitch = value;
    if (AudioMixer* mixer = Mixer()) mixer->SetPitch(voice, pitch);
}
void AudioSource::SetPanStereo(float value) {
    panStereo = value;
    if (AudioMixer* mixer = Mixer()) mixer->SetPan(voice, std::clamp(panStereo + placePan, -1.0f, 1.0f));
}
void AudioSource::SetReverbZoneMix(float value) {
    reverbZoneMix = value;
    if (AudioMixer* mixer = Mixer()) mixer->SetReverb(voice, reverbZoneMix);
}
void AudioSource::SetGroup(int value) {
    group = value;
    if (AudioMixer* mixer = Mixer()) mixer->SetGroup(voice, group);
}

// Without a curve, minDistance 1 and maxDistance 40 give 1/4 at a distance of 4, and 1/40 from 40
// on.
float AudioSource::RollOff(float distance) const {
    if (!rollOff.keys.empty()) return std::clamp(rollOff.At(distance / std::max(maxDistance, 1e-3f)), 0.0f, 1.0f);
    return distance <= minDistance ? 1 : minDistance / std::min(distance, maxDistance);
}

/// How loud and from where, for the ears of now.
void AudioSource::Place() {
    placeVolume = 1;
    placePan = 0;
    const AudioListener* ears = spatialBlend > 0 ? AudioListener::Current() : nullptr;
    if (!ears) return;
    const Vec3 way = Object().Position() - ears->Object().Position();
    const float distance = Length(way);
    // Half a blend with a roll-off of 0.25 gives 0.625.
    placeVolume = Lerp(1.0f, RollOff(distance), spatialBlend);
    const float near = std::min(1.0f, distance / std::max(minDistance, 1e-3f));  // what stands in the ears comes from everywhere
    // Measured along the listener's own x axis, so it turns with the listener; at half of
    // minDistance the pan is halved.
    placePan = Dot(Normalized(way), Rotate(ears->Object().Rotation(), Vec3{1, 0, 0})) * near * spatialBlend;
}

void AudioSource::OnLateUpdate() {
    if (spatialBlend <= 0 || !voice.turn) return;
    const float oldVolume = placeVolume, oldPan = placePan;
    Place();
    // Handing back the stored value changes no setting; it only sends the product with the new
    // placement.
    if (oldVolume != placeVolume) SetVolume(volume);
    if (oldPan != placePan) SetPanStereo(panStereo);
}

}  // namespace engine
