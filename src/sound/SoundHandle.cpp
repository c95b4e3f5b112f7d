/*
 * Lets a caller steer one play of a pooled source without owning the source. Making a handle
 * raises the source's revision and keeps the number, so once the source is given to the next
 * sound, the earlier handle no longer matches and its setters, stop, pause and resume do nothing.
 * The handle keeps the bookkeeping alive, but the audio source behind it may be gone, which is why
 * both are checked.
 */
#include "sound/SoundHandle.h"

#include "engine/object/GameObject.h"

namespace game {

bool SoundSource::IsUnused(double now) const {
    constexpr double Grace = 0.3;
    // Times are in seconds: a source made at 10.0 that is still silent counts as used at 10.2 and
    // as unused at 10.4.
    return (!audio || (!audio->IsPlaying() && !audio->IsPaused())) && now - loadedTime > Grace;
}
void SoundSource::Stop() {
    if (audio) audio->Stop();
}
void SoundSource::Pause() {
    if (audio) audio->Pause();
}
void SoundSource::UnPause() {
    if (audio) audio->UnPause();
}

Ptr<SoundHandle> SoundHandle::Create(const Ptr<SoundSource>& source) {
    const auto handle = std::make_shared<SoundHandle>();
    handle->_source = source;
    // Raised before it is copied, so this handle matches and earlier ones turn stale: at revision
    // 4, the new handle holds 5.
    handle->_revId = ++source->revId;
    handle->_id = ++IdSeed;
    return handle;
}

Ptr<AudioClip> SoundHandle::Clip() const { return Audio() ? Audio()->Clip() : nullptr; }
bool SoundHandle::IsPlaying() const { return IsValid() && Audio() && Audio()->IsPlaying(); }

float SoundHandle::Volume() const { return IsPlaying() ? Audio()->Volume() : 0; }
void SoundHandle::SetVolume(float value) {
    if (IsPlaying()) Audio()->SetVolume(value);
}
float SoundHandle::PanStereo() const { return IsPlaying() ? Audio()->PanStereo() : 0; }
void SoundHandle::SetPanStereo(float value) {
    if (IsPlaying()) Audio()->SetPanStereo(value);
}
float SoundHandle::ReverbZoneMix() const { return IsPlaying() ? Audio()->ReverbZoneMix() : 1; }
void SoundHandle::SetReverbZoneMix(float value) {
    if (IsPlaying()) Audio()->SetReverbZoneMix(value);
}
float SoundHandle::Time() const { return IsPlaying() ? Audio()->Time() : 0; }
void SoundHandle::SetTime(float seconds) {
    // Unlike volume, pan and reverb, the time can also be set while nothing is playing.
    if (IsValid() && Audio()) Audio()->SetTime(seconds);
}
float SoundHandle::Length() const { return IsPlaying() && Clip() ? Clip()->Length() : 0; }
float SoundHandle::RemainLength() const { return IsPlaying() && Clip() ? Clip()->Length() - Time() : 0; }

Vec3 SoundHandle::Position() const { return Audio() ? Audio()->Object().Position() : Vec3(); }
void SoundHandle::SetPosition(Vec3 value) {
    if (IsValid() && Audio()) Audio()->Object().SetPosition(value);
}

void SoundHandle::Stop() {
    if (IsValid()) _source->Stop();
}
void SoundHandle::Pause() {
    if (IsValid()) _source->Pause();
}
void SoundHandle::Resume() {
    if (IsValid()) _source->UnPause();
}
void SoundHandle::ChangeManageType(SoundSource::ManageType type) {
    if (IsValid()) _source->type = type;
}

}  // namespace game
