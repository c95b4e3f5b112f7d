#pragma once

#include <memory>

#include "engine/audio/AudioMixer.h"
#include "engine/base/Pixels.h"
#include "engine/object/Component.h"
#include "engine/object/Event.h"

namespace engine {

class VideoStream;

/// Plays a video with its sound. First it is prepared, which takes as long as the network does; then it plays, or tells why not.
///
/// Whoever shows it takes Picture() whenever its number has changed.
class VideoPlayer : public Component {
    COMPONENT(VideoPlayer, Component)
public:
    VideoPlayer();
    ~VideoPlayer() override;

    /// A file's path or an address that begins with http.
    const String& Source() const { return source; }
    void SetSource(const String& value) { source = value; }
    /// Of the pictures, from the next Prepare on; 0: the video's own.
    void SetSize(int width, int height);
    void SetPlayOnAwake(bool value) { playOnAwake = value; }
    void SetGroup(int value) { group = value; }  // of the mixer, for its sound

    void Prepare();
    void Play();  // prepares first, if need be
    void Pause();
    void Stop();
    bool IsPrepared() const;
    bool IsPlaying() const { return playing; }  // also while it waits for the network
    double Time() const { return time; }        // seconds
    double Length() const;

    const Pixels& Picture() const { return picture; }
    uint32_t PictureNumber() const { return pictureNumber; }  // 0: none yet

    Event<VideoPlayer&> Prepared, Started, Ended;
    Event<const String&> Failed;  // what went wrong, for the log

protected:
    void OnCreate() override;
    void OnUpdate() override;
    void OnDisable() override { Stop(); }

private:
    void PlaySound();

    String source;  // set by the template
    bool playOnAwake = false;

    int width = 0, height = 0, group = -1;
    std::unique_ptr<VideoStream> stream;
    bool announced = false, playing = false, started = false;
    double time = 0;
    Pixels picture;
    uint32_t pictureNumber = 0;
    Voice voice;
};

}  // namespace engine
