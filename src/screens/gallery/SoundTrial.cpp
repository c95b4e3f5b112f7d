#include <cstdio>

#include "engine/app/Driver.h"
#include "sound/BackgroundSoundManager.h"

namespace game {
namespace {

void Tell(const char* what, const Ptr<SoundHandle>& sound) {
    const Ptr<AudioClip> clip = sound ? sound->Clip() : nullptr;
    if (!clip) std::printf("%s: none\n", what);
    else
        std::printf("%s: %s, second %.0f of %.0f%s\n", what, std::string(clip->Name().View()).c_str(), sound->Time(), sound->Length(),
                    sound->IsPlaying() ? "" : ", still");
}

/// `sound`: which music and which ambience play.
const DriverStep sound("sound", [](const std::vector<std::string>&) {
    const BackgroundSoundManager::SoundContext* context = BackgroundSoundManager::Instance().CurContext();
    Tell("music", context ? context->music : nullptr);
    Tell("ambience", context ? context->ambience : nullptr);
    std::fflush(stdout);
    return true;
});

}  // namespace
}  // namespace game
