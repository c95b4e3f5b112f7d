/*
 * Plays sounds on two pools of sources, one for 2D and one for 3D. A pooled play first passes the
 * limits on equal sounds, then makes room among the voices, takes an idle source or makes one,
 * sets it up, starts it and returns a new handle, which turns older handles of that source stale.
 * The pools are also what the limits, the stop calls and the lowering of music look at, so a
 * source outside them goes unnoticed there. OnCreate has to set up the mixer's volumes and groups
 * before sounds can be sorted into them.
 */
#include "sound/SoundManager.h"

#include <algorithm>

#include "core/GlobalSaveData.h"
#include "engine/app/Application.h"
#include "engine/audio/Audio.h"
#include "engine/base/LetterCase.h"
#include "engine/object/Members.h"
#include "engine/object/Template.h"
#include "sound/SoundLoader.h"

namespace game {

MEMBERS(SoundManager, MaxPlayCount, userVolumeGradientCurve)

namespace {

/// Each group under the volume that the player sets, which at its highest plays the sounds as they were recorded.
constexpr struct {
    const char *group, *volume;
} MixerGroups[] = {
    {"Ambience3D", "EffectVolume"}, {"Ambience2D", "EffectVolume"}, {"Music", "MusicVolume"}, {"UI", "EffectVolume"},
    {"Voice", "VoiceVolume"},       {"Battle", "EffectVolume"},     {"Sfx", "EffectVolume"},  {"Etc", "EffectVolume"},
};
constexpr const char* VolumeNames[] = {"MusicVolume", "EffectVolume", "VoiceVolume"};
constexpr float LoudestVolume = 0;

PerWorld<Ref<SoundManager>> current;

AudioMixer& Mixer() { return Application::Instance()->Sound().Mixer(); }

// Expects a lower-case name. The order matters: "amb_object" must be tested before "amb", which it
// also begins with. A hero or enemy name needs "voice" somewhere in it, so "hero_1_voice" goes to
// Voice and "hero_1_hit" to Etc.
const char* GroupOf(const std::string& name) {
    if (name.starts_with("amb_object")) return "Ambience3D";
    if (name.starts_with("amb")) return "Ambience2D";
    if (name.starts_with("bgm")) return "Music";
    if (name.starts_with("ui")) return "UI";
    if (name.starts_with("voice") || ((name.starts_with("hero") || name.starts_with("enemy")) && name.find("voice") != name.npos))
        return "Voice";
    if (name.starts_with("battle")) return "Battle";
    if (name.starts_with("sfx")) return "Sfx";
    return "Etc";
}

}  // namespace

// ---- the instance ----

SoundManager& SoundManager::Instance() {
    if (HasInstance()) return *current;
    World& world = Application::Instance()->GetWorld();
    const Ptr<const Template> made = LoadAsset<const Template>("Sound/SoundManager");
    // GetOrAdd below takes the component that the template brings along, with its values; without
    // a template a bare object gets one with the defaults.
    GameObject& object = made ? made->Instantiate(world) : world.Create("");
    object.SetName("~SoundManager");
    world.Keep(object);
    SoundManager& manager = object.GetOrAdd<SoundManager>();
    current = &manager;
    return manager;
}
// A manager that is being destroyed counts as none, so Instance() then makes a new one.
bool SoundManager::HasInstance() { return current && !current->IsDying(); }
void SoundManager::DestroyInstance() {
    if (HasInstance()) current->Object().Destroy();
    current = nullptr;
}

void SoundManager::OnCreate() {
    if (userVolumeGradientCurve.keys.empty()) userVolumeGradientCurve = Curve::Line();
    // Volumes come before groups because each group names the volume it is under, and the player's
    // settings come last because they need both names in place.
    for (const char* name : VolumeNames) Mixer().AddVolume(name, LoudestVolume);
    for (const auto& [group, volume] : MixerGroups) Mixer().AddGroup(group, volume);
    ApplyUserVolumes();
    // Applies the saved settings again whenever the sound device changes.
    Application::Instance()->Sound().DeviceChanged.Add(this, [this] { ApplyUserVolumes(); });
}

// ---- volumes ----

void SoundManager::ApplyUserVolumes() {
    for (const char* name : VolumeNames) Mixer().SetVolume(name, ConvertUserVolumeToMixerVolume(name, GetUserVolume(name)));
}

void SoundManager::SetUserVolume(const String& group, int32_t volume) {
    Mixer().SetVolume(group, ConvertUserVolumeToMixerVolume(group, volume));
    GlobalSaveData::Instance().SetUserVolume(group, volume);
}
int32_t SoundManager::GetUserVolume(const String& group) const { return GlobalSaveData::Instance().GetUserVolume(group); }

float SoundManager::ConvertUserVolumeToMixerVolume(const String& group, int32_t volume) const {
    // The clamp keeps the result between silence and the loudest even if the curve overshoots.
    // With a straight curve, 50 gives a share of 0.5, which is halfway in decibels, not half the
    // loudness.
    const float share = std::clamp(userVolumeGradientCurve.At(float(volume) / 100), 0.0f, 1.0f);
    return Lerp(GetMinMixerVolume(), GetMaxMixerVolume(group), share);
}
float SoundManager::GetMaxMixerVolume(const String&) const { return LoudestVolume; }

int SoundManager::GetMixerGroup(const String& soundName) {
    if (const int* known = _cachedMixerGroups.Find(soundName)) return *known;
    const int group = Mixer().FindGroup(GroupOf(Lower(soundName)));
    // Kept under the name as it was given, so later calls skip the lower-casing and prefix tests.
    // A failed search is not kept and is made again next time.
    if (group >= 0) _cachedMixerGroups.Add(soundName, group);
    return group;
}

// ---- sources ----

int32_t SoundManager::PlayingCount(const Ptr<AudioClip>& clip, const Sources& pool) const {
    const double now = GetWorld().Clock().unscaledTime;
    // Counts by IsUnused rather than by IsPlaying, so paused plays and sources still in their
    // grace time take up places too.
    return int32_t(std::count_if(pool.begin(), pool.end(),
                                 [&](const Ptr<SoundSource>& s) { return s->audio && s->audio->Clip() == clip && !s->IsUnused(now); }));
}

Ptr<SoundSource> SoundManager::GetSource(Sources& pool, const char* name, bool isDestroyIfStopped) {
    std::erase_if(pool, [](const Ptr<SoundSource>& s) { return !s->audio; });  // went with their scene
    const double now = GetWorld().Clock().unscaledTime;
    // A Manual source is passed over even when idle, until its handle changes it back to Auto.
    for (const Ptr<SoundSource>& source : pool)
        if (source->type == ManageType::Auto && source->IsUnused(now) &&
            std::find(_nonRecyclableSources.begin(), _nonRecyclableSources.end(), source->audio) == _nonRecyclableSources.end())
            return source;

    const Ptr<const Template> made = LoadAsset<const Template>(String("Sound/") + name);
    GameObject& object = made ? made->Instantiate(GetWorld(), &Object()) : GetWorld().Create("", &Object());
    object.SetName(name);
    const auto source = std::make_shared<SoundSource>();
    source->audio = &object.GetOrAdd<AudioSource>();
    source->loadedTime = now;
    source->isDestroyIfStoped = isDestroyIfStopped;
    // Marks the object as the manager's own, which allows UnloadUnusedSounds to destroy it.
    source->isManaged = true;
    pool.push_back(source);
    return source;
}

void SoundManager::AddNonRecyclableSource(AudioSource& source) {
    // Sweeps out dead entries and an earlier entry for the same source, so adding one twice leaves
    // it listed once.
    std::erase_if(_nonRecyclableSources, [&](const Ref<AudioSource>& s) { return !s || s.Get() == &source; });
    _nonRecyclableSources.push_back(&source);
}

/// A skill that strikes four makes four equal sounds: in step they are no fight, only four times as loud.
bool SoundManager::IsCrowdedFrame(const AudioClip& clip) {
    constexpr int MostOfAKind = 3;
    // The first call in a new frame empties the list, so its bare pointers are not used beyond the
    // frame in which they were added.
    if (const uint64_t frame = GetWorld().Clock().frame; std::exchange(_frame, frame) != frame) _startedInFrame.clear();
    int alike = 0;
    for (const AudioClip* other : _startedInFrame) {
        if (other == &clip) return true;
        // Adds one for each earlier clip of the same kind. After three different battle_ clips a
        // fourth is refused, while an sfx_ clip still passes. Names of other kinds add nothing and
        // are refused just for repeating the same clip.
        for (const char* kind : {"battle_", "sfx_"}) alike += clip.Name().starts_with(kind) && other->Name().starts_with(kind);
    }
    if (alike >= MostOfAKind) return true;
    _startedInFrame.push_back(&clip);
    return false;
}

/// In the thick of a fight nobody misses the swing or the step that has sounded longest.
void SoundManager::MakeRoom() {
    constexpr int MostVoices = 24;
    // The limit is soft: if no swing or step is playing, nothing is stopped and the new sound
    // starts all the same.
    if (Mixer().Count() < MostVoices) return;
    AudioSource* oldest = nullptr;
    for (const Sources* pool : {&_2dSources, &_3dSources})
        for (const Ptr<SoundSource>& source : *pool) {
            AudioSource* audio = source->audio.Get();
            if (!audio || !audio->IsPlaying() || audio->Loop()) continue;
            const String& name = audio->Clip()->Name();
            if (!name.starts_with("battle_swing") && !name.starts_with("sfx_step")) continue;
            // The playback position serves as age, which works because loops were skipped above.
            if (!oldest || audio->Time() > oldest->Time()) oldest = audio;
        }
    if (oldest) oldest->Stop();
}

void SoundManager::OnUpdate() {
    constexpr float BehindVoice = -4, BehindTune = -20;  // decibels: two tunes at a time are none
    const int voices = Mixer().FindGroup("Voice");
    float behind = 0;
    for (const Ptr<SoundSource>& source : _2dSources) {
        const AudioSource* audio = source->audio.Get();
        if (!audio || !audio->IsPlaying()) continue;
        // The order of sources makes no difference: a tune sets -20 outright, and a voice can
        // lower the value but not raise it.
        if (audio->Clip()->Name().starts_with("ui_tune_")) behind = BehindTune;
        else if (audio->Group() == voices) behind = std::min(behind, BehindVoice);
    }
    // Music drops fast and returns slowly. With frames of 0.02 seconds it falls by up to 4
    // decibels a frame, so -20 is reached in five frames, and it rises by 0.8 a frame, so the way
    // back to 0 takes 25. Unscaled time keeps this pace independent of the game's speed.
    const float step = GetWorld().Clock().unscaledDelta * (behind < _ducked ? 200 : 40);  // decibels a second
    // The max and min stop the fade exactly at its target, so it neither overshoots nor swings
    // around it.
    const float ducked = behind < _ducked ? std::max(_ducked - step, behind) : std::min(_ducked + step, behind);
    // The mixer is called just in frames where the value has changed.
    if (std::exchange(_ducked, ducked) != ducked) Mixer().Duck(Mixer().FindGroup("Music"), ducked);
}

// ---- play ----

Ptr<SoundHandle> SoundManager::Play2D(const String& clipName, bool loop, float volume, bool force, bool isDestroyIfStopped) {
    return Play2D(GetClip(clipName), loop, volume, force, isDestroyIfStopped, {}, ManageType::Auto);
}

Ptr<SoundHandle> SoundManager::Play2D(const Ptr<AudioClip>& clip, bool loop, float volume, bool force, bool isDestroyIfStopped,
                                      const String& mixerName, ManageType type) {
    // With force the count is not checked, but a missing clip still gives null.
    if (!clip || (!force && IsTooMany(clip, _2dSources))) return nullptr;
    // Done before GetSource, so that a source stopped here can already be taken for the new sound.
    MakeRoom();
    const Ptr<SoundSource> source = GetSource(_2dSources, "AudioSource2D", isDestroyIfStopped);
    source->type = type;
    AudioSource& audio = *source->audio;
    audio.Object().SetPosition({});
    audio.Object().SetName(clip->Name());
    audio.SetClip(clip);
    audio.SetLoop(loop);
    audio.SetVolume(volume);
    // Time, pan and reverb are reset because an earlier handle may have changed them on this
    // pooled source.
    audio.SetTime(0);
    audio.SetPanStereo(0);
    audio.SetReverbZoneMix(1);
    // A mixerName replaces the clip's name for sorting, so a clip called "sfx_a" played with
    // "voice" is mixed as a voice.
    audio.SetGroup(GetMixerGroup(mixerName.empty() ? clip->Name() : mixerName));
    audio.Play();
    // Made last, so the new revision marks the play that has just been started.
    return SoundHandle::Create(source);
}

void SoundManager::Play2D(AudioSource* audio, const Ptr<AudioClip>& clip, bool loop, float volume, bool force) {
    // The limit is checked against the 2D pool, but the caller's source is not added to it, and no
    // handle is returned.
    if (!audio || !clip || (!force && IsTooMany(clip, _2dSources))) return;
    audio->Object().SetPosition({});
    audio->Object().SetName(clip->Name());
    audio->SetClip(clip);
    audio->SetLoop(loop);
    audio->SetVolume(volume);
    audio->SetGroup(GetMixerGroup(clip->Name()));
    audio->Play();
}

Ptr<SoundHandle> SoundManager::Play3D(const String& clipName, Vec3 position, bool loop, bool isDestroyIfStopped, float volume) {
    return Play3D(GetClip(clipName), position, loop, isDestroyIfStopped, volume);
}

Ptr<SoundHandle> SoundManager::Play3D(const Ptr<AudioClip>& clip, Vec3 position, bool loop, bool isDestroyIfStopped, float volume) {
    // IsCrowdedFrame comes last because it records the clip as started; a clip refused by the
    // earlier tests must not use up a place in the frame. Loops are exempt from it.
    if (!clip || IsTooMany(clip, _3dSources) || (!loop && IsCrowdedFrame(*clip))) return nullptr;
    MakeRoom();
    const Ptr<SoundSource> source = GetSource(_3dSources, "AudioSource3D", isDestroyIfStopped);
    AudioSource& audio = *source->audio;
    audio.Object().SetPosition(position);
    audio.Object().SetName(clip->Name());
    audio.SetClip(clip);
    audio.SetLoop(loop);
    audio.SetVolume(volume);
    audio.SetGroup(GetMixerGroup(clip->Name()));
    audio.Play();
    return SoundHandle::Create(source);
}

Ptr<SoundHandle> SoundManager::Play3D(AudioSource* audio, bool isDestroyIfStopped) {
    if (!audio || !audio->Clip() || IsTooMany(audio->Clip(), _3dSources)) return nullptr;
    GameObject& object = audio->Object();
    // Placed under the manager, which survives scenes, with its local position, rotation and scale
    // reset.
    object.SetParent(&Object());
    object.SetLocalPosition({});
    object.SetLocalRotation({});
    object.SetLocalScale(1);

    // isManaged stays false, so UnloadUnusedSounds leaves the caller's object alone.
    const auto own = std::make_shared<SoundSource>();
    own->audio = audio;
    own->loadedTime = GetWorld().Clock().unscaledTime;
    own->isDestroyIfStoped = isDestroyIfStopped;
    const auto known =
        std::find_if(_3dSources.begin(), _3dSources.end(), [&](const Ptr<SoundSource>& s) { return s->audio.Get() == audio; });
    // The pool gets a copy, so the play is counted and can be stopped by clip while the handle
    // follows the caller's own record. A source played again is not entered twice; it just gets a
    // new grace time. Its pool entry is Auto, so once idle it may be handed out for other sounds
    // unless it was given to AddNonRecyclableSource.
    if (known == _3dSources.end()) _3dSources.push_back(std::make_shared<SoundSource>(*own));
    else (*known)->loadedTime = own->loadedTime;

    object.SetName(audio->Clip()->Name());
    audio->SetGroup(GetMixerGroup(audio->Clip()->Name()));
    audio->Play();
    return SoundHandle::Create(own);  // the caller's source: this handle stays valid
}

void SoundManager::StopSound(const Ptr<AudioClip>& clip) {
    if (!clip) return;
    for (Sources* pool : {&_2dSources, &_3dSources})
        std::erase_if(*pool, [&](const Ptr<SoundSource>& source) {
            if (!source->audio || source->audio->Clip() != clip) return false;
            source->audio->SetLoop(false);
            source->audio->Stop();
            if (source->isDestroyIfStoped) source->audio->Object().Destroy();
            // The entry leaves the pool exactly when its object was destroyed; other sources stay,
            // ready for reuse.
            return source->isDestroyIfStoped;
        });
}

void SoundManager::StopLoop(const Ptr<AudioClip>& clip) {
    if (!clip) return;
    for (const Sources* pool : {&_2dSources, &_3dSources})
        for (const Ptr<SoundSource>& source : *pool)
            if (source->audio && source->audio->Clip() == clip) source->audio->SetLoop(false);
}

// ---- clips ----

Ptr<AudioClip> SoundManager::Load(const String& name) {
    if (name.empty()) return nullptr;
    if (const auto* known = _clips.Find(name)) return *known;
    const Ptr<AudioClip> clip = SoundLoader::Load(name);
    // A miss is not stored, so a clip that becomes available later is still found. A hit stays
    // until UnloadUnusedSounds empties the store.
    if (clip) _clips.Add(name, clip);
    return clip;
}

void SoundManager::UnloadUnusedSounds() {
    _clips.clear();
    const double now = GetWorld().Clock().unscaledTime;
    for (Sources* pool : {&_3dSources, &_2dSources})
        std::erase_if(*pool, [&](const Ptr<SoundSource>& source) {
            if (!source->audio) return true;
            // Sources of the caller's, and those playing, paused or in their grace time, stay in
            // the pool.
            if (!source->isManaged || !source->IsUnused(now)) return false;
            source->audio->Object().Destroy();
            return true;
        });
}

}  // namespace game
