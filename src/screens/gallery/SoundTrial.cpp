#include <cstdio>
#include <map>
#include <string>
#include <vector>

#include "engine/app/Driver.h"
#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/object/Routine.h"
#include "engine/object/World.h"
#include "sound/SoundManager.h"

namespace game {
namespace {

template <class F>
void ForEachSound(F&& call) {
    std::vector<AudioSource*> sources;
    SoundManager::Instance().Object().GetAllInChildren(sources, true);
    for (const AudioSource* source : sources)
        if (source->IsPlaying() && source->Clip()) call(*source);
}

Routine NameWhatBegins() {
    std::map<const AudioSource*, std::pair<const AudioClip*, double>> known;
    for (;; co_await NextFrame()) {
        std::map<const AudioSource*, std::pair<const AudioClip*, double>> now;
        ForEachSound([&](const AudioSource& source) {
            const auto last = known.find(&source);
            const bool goesOn =
                last != known.end() && last->second.first == source.Clip().get() && (source.Loop() || source.Time() >= last->second.second);
            if (!goesOn) std::printf("begins %s\n", source.Clip()->Name().c_str());
            now[&source] = {source.Clip().get(), source.Time()};
        });
        known = std::move(now);
    }
}

/// heard: names everything that sounds at this moment, where the script was started. heard on: from now on, whatever begins to sound.
const DriverStep heard("heard", [](const std::vector<std::string>& words) {
    SoundManager& sounds = SoundManager::Instance();
    if (words.size() > 1) sounds.GetWorld().Start(sounds, NameWhatBegins());
    else ForEachSound([](const AudioSource& source) { std::printf("heard %s\n", source.Clip()->Name().c_str()); });
    return true;
});

}  // namespace
}  // namespace game
