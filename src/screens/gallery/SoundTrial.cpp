#include <cstdio>
#include <vector>

#include "engine/app/Driver.h"
#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "sound/SoundManager.h"

namespace game {
namespace {

/// heard: names everything that sounds at this moment, where the script was started.
const DriverStep heard("heard", [](const std::vector<std::string>&) {
    std::vector<AudioSource*> sources;
    SoundManager::Instance().Object().GetAllInChildren(sources, true);
    for (const AudioSource* source : sources)
        if (source->IsPlaying() && source->Clip()) std::printf("heard %s\n", source->Clip()->Name().c_str());
    return true;
});

}  // namespace
}  // namespace game
