/*
 * Prints which sounds are playing, either once or from a routine that compares the audio sources
 * frame by frame. ForEachSound supplies the playing sources to both ways and to the checks
 * TunesAtOnce and Silence. These two answer with a text while something is amiss and with an empty
 * one otherwise, and a Lapse for each turns the answers into a line once the trouble has ended.
 */
#include <algorithm>
#include <cmath>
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

/// Tells how long something lasted that nobody should hear for long.
class Lapse {
public:
    explicit Lapse(float patience) : patience(patience) {}
    // Prints only when the text changes, so a state that still lasts has not been told yet. With a
    // patience of 0.3, a text seen from 10.0 to 10.2 passes silently, and one seen from 10.0 to
    // 10.5 is printed with 0.5 s.
    void Watch(double now, const std::string& what) {
        if (what == last) return;
        if (!last.empty() && now - since > patience) std::printf("%6.1f %s for %.1f s\n", now, last.c_str(), now - since);
        last = what;
        since = now;
    }

private:
    const float patience;
    double since = 0;
    std::string last;
};

/// Two tunes that are about as loud as each other; empty: there is one at most.
std::string TunesAtOnce() {
    constexpr float Apart = 15;  // decibels
    std::vector<const AudioSource*> tunes;
    ForEachSound([&](const AudioSource& source) {
        if (source.Clip()->Name().starts_with("bgm_") && source.Volume() > 0) tunes.push_back(&source);
    });
    // The loudest comes first, so the ratio below is at least 1, and sources of volume 0 were left
    // out, so nothing is divided by zero. Volumes 0.8 and 0.2 are 12 decibels apart and clash; 0.8
    // and 0.1 are 18 apart and don't.
    std::ranges::sort(tunes, std::greater(), [](const AudioSource* tune) { return tune->Volume(); });
    if (tunes.size() < 2 || 20 * std::log10(tunes[0]->Volume() / tunes[1]->Volume()) > Apart) return "";
    return "two tunes at once";
}
std::string Silence() {
    constexpr float Audible = 0.02f;
    bool isThere = false;
    ForEachSound([&](const AudioSource& source) {
        const String& name = source.Clip()->Name();
        const bool isGround = name.starts_with("bgm_") || name.starts_with("amb_") || name.starts_with("ui_tune_");
        isThere |= isGround && source.Volume() > Audible;
    });
    return isThere ? "" : "no music and no ambience";
}

Routine NameWhatBegins() {
    // The clip and the playing time of each source in the frame before. It starts empty, so what
    // already sounds is named in the first frame.
    std::map<const AudioSource*, std::pair<const AudioClip*, double>> known;
    Lapse clash(0.3f), silence(1);
    for (;; co_await NextFrame()) {
        const double seconds = SoundManager::Instance().GetWorld().Clock().unscaledTime;
        std::map<const AudioSource*, std::pair<const AudioClip*, double>> now;
        ForEachSound([&](const AudioSource& source) {
            const auto last = known.find(&source);
            // A source goes on if it has the same clip and its time has not jumped back: from 1.2
            // to 0.1 is a new beginning. Loops are excepted, since their time returns to the start
            // by itself.
            const bool goesOn =
                last != known.end() && last->second.first == source.Clip().get() && (source.Loop() || source.Time() >= last->second.second);
            if (!goesOn) std::printf("%6.1f begins %s\n", seconds, source.Clip()->Name().c_str());
            now[&source] = {source.Clip().get(), source.Time()};
        });
        // Replaced as a whole, so a source that was silent for one frame is forgotten and named
        // again when it returns.
        known = std::move(now);
        clash.Watch(seconds, TunesAtOnce());
        silence.Watch(seconds, Silence());
    }
}

/// heard: names everything that sounds at this moment, where the script was started. heard on: from now on, whatever begins to sound and
/// when; also two tunes at once, and silence.
const DriverStep heard("heard", [](const std::vector<std::string>& words) {
    SoundManager& sounds = SoundManager::Instance();
    if (words.size() > 1) sounds.GetWorld().Start(sounds, NameWhatBegins());
    else ForEachSound([](const AudioSource& source) { std::printf("heard %s\n", source.Clip()->Name().c_str()); });
    return true;
});

}  // namespace
}  // namespace game
