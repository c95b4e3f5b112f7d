#pragma once

#include "engine/object/Component.h"
#include "engine/object/Routine.h"
#include "sound/SoundHandle.h"

namespace game {

/// What can be heard of an entity: that it comes and goes, and what the story has it do.
enum class AdventureEventForSound : int32_t {
    OnCreate,
    OnCreateChange,  // in place of what it was before
    OnCreateFirst,
    OnDestroy,
    OnDestroyFinal,
    OnDestroyChange,
    OnAction0,
    OnAction1,
    OnAction2,
    OnAction3,
    OnAction4,
    OnAction5
};
const EnumType* EnumNames(const AdventureEventForSound*);

/// A sound in the template of a thing that stands on the field. When its event comes, a free copy of it plays: near the company it is
/// loud, `range` units away it is silent.
class AdventureEntitySound : public Component {
    COMPONENT(AdventureEntitySound, Component)
public:
    String clipName;
    Ptr<AudioClip> clip;  // in place of the name
    AdventureEventForSound evt = AdventureEventForSound::OnCreate;
    bool dontSyncLife = false;  // it goes on when its thing has gone, as all do that tell of the end
    bool dontFollow = false;
    bool loop = false;
    bool is3D = false;
    float delayTime = 0, keepTime = 0, fadeInTime = 0, fadeOutTime = 0;  // seconds
    float volume = 1;
    float range = 0;  // 0: everywhere

    AdventureEntitySound& Launch() const;
    String GetSpawnName() const;
    /// Of its volume, so far away.
    float VolumeAt(float distance) const;
    /// Of that, so long after it began. Below 0: it is over.
    float FadeAt(double elapsed) const;

protected:
    void OnDestroy() override;

private:
    void Play(float localVolume);
    Routine Run();

    Ref<const GameObject> _source;
    Ptr<SoundHandle> _handle;
    double _playTime = 0;
};

}  // namespace game
