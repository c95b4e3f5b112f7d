/*
 * Plays a sound as a free object of its own, apart from the thing whose template holds it. Launch
 * creates that object, copies the settings and starts Run, which waits out the delay, gets a
 * handle through Play and then sets place and volume frame by frame. When the sound ends, its time
 * is up or its source has gone, Run destroys the object, and OnDestroy stops the handle.
 */
#include "screens/adventure/field/AdventureEntitySound.h"

#include <algorithm>

#include "battle/rules/actor/IActor.h"
#include "battle/rules/stage/Stage.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"
#include "sound/SoundManager.h"
#include "text/Words.h"
#include "ui/ViewLoader.h"

namespace game {

RECORD_ENUM(AdventureEventForSound, OnCreate, OnCreateChange, OnCreateFirst, OnDestroy, OnDestroyFinal, OnDestroyChange, OnAction0,
            OnAction1, OnAction2, OnAction3, OnAction4, OnAction5)
MEMBERS(AdventureEntitySound, clipName, evt, dontSyncLife, dontFollow, loop, is3D, delayTime, keepTime, fadeInTime, fadeOutTime, volume,
        range)

static bool TellsOfTheEnd(AdventureEventForSound evt) {
    // Holds only while the three events of the end stand side by side in the enum.
    return evt >= AdventureEventForSound::OnDestroy && evt <= AdventureEventForSound::OnDestroyChange;
}

String AdventureEntitySound::GetSpawnName() const { return Format("{0}-Sound({1})", Object().Name(), evt); }

AdventureEntitySound& AdventureEntitySound::Launch() const {
    GameObject& root = GetWorld().Create(std::string(GetSpawnName()));
    root.SetPosition(Object().Position());
    auto& copy = root.Add<AdventureEntitySound>();
    copy.clipName = clipName;
    copy.clip = clip;
    copy.evt = evt;
    // Without this, Run would break off a sound of the end as soon as the thing it tells of is
    // destroyed.
    copy.dontSyncLife = dontSyncLife || TellsOfTheEnd(evt);
    copy.dontFollow = dontFollow;
    copy.loop = loop;
    copy.is3D = is3D;
    copy.delayTime = delayTime;
    copy.keepTime = keepTime;
    copy.fadeInTime = fadeInTime;
    copy.fadeOutTime = fadeOutTime;
    // A volume of 0 becomes 1 here, so a template can't ask for silence with it.
    copy.volume = volume == 0 ? 1 : volume;
    copy.range = range;
    copy._source = &Object();
    GetWorld().Start(copy, copy.Run());
    return copy;
}

float AdventureEntitySound::VolumeAt(float distance) const {
    // With volume 0.5 and range 10, distance 4 gives 0.5 * 6 / 10 = 0.3; from 10 on it is 0.
    return range == 0 ? volume : volume * std::max(0.0f, range - distance) / range;
}

float AdventureEntitySound::FadeAt(double elapsed) const {
    const auto since = float(elapsed);
    // With keepTime 5 and fadeOutTime 2, second 4 gives (5 - 4) / 2 = 0.5. The way out is asked
    // first, so it wins where it overlaps the way in.
    if (keepTime != 0 && since > keepTime - fadeOutTime) return fadeOutTime > 0 ? (keepTime - since) / fadeOutTime : 0;
    return since < fadeInTime ? since / fadeInTime : 1;
}

void AdventureEntitySound::Play(float localVolume) {
    SoundManager& sounds = SoundManager::Instance();
    const float first = fadeInTime == 0 ? localVolume : 0;
    const Vec3 place = Object().Position();
    if (clip)
        _handle = is3D ? sounds.Play3D(clip, place, loop, false, first)
                       : sounds.Play2D(clip, loop, first, false, false, {}, SoundSource::ManageType::Auto);
    else _handle = is3D ? sounds.Play3D(clipName, place, loop, false, first) : sounds.Play2D(clipName, loop, first);
    // Set anew on each try, so fades and keepTime count from the one that got a handle, without
    // the delay.
    _playTime = GetWorld().Clock().time;
}

Routine AdventureEntitySound::Run() {
    if (delayTime > 0) co_await Seconds(delayTime);
    for (; dontSyncLife || _source; co_await NextFrame()) {
        if (_source && !dontFollow) Object().SetPosition(_source->Position());
        const IActor* listener = Stage::PlayerActor();
        float local = range == 0 ? volume : listener ? VolumeAt(Length(listener->Position() - Object().Position())) : 0;
        if (!_handle) {
            Play(local);  // refused, it tries again: many sound at once when a field opens
            continue;
        }
        if (!_handle->IsPlaying()) break;
        const ViewLoader& views = ViewLoader::Instance();
        // Silenced, not stopped, so a sound that still runs is heard again when the field's view
        // is back.
        if (views.IsLoading() || views.CurrentViewType() != ViewType::AdventureView) local = 0;
        const double elapsed = GetWorld().Clock().time - _playTime;
        if (keepTime != 0 && elapsed >= keepTime) break;
        _handle->SetPosition(Object().Position());
        _handle->SetVolume(local * FadeAt(elapsed));
    }
    Object().Destroy();
}

/// Also when the whole field goes: its sources belong to nobody there, and a loop would sound for ever.
void AdventureEntitySound::OnDestroy() {
    if (_handle) _handle->Stop();
}

}  // namespace game
