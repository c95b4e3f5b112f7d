/*
 * Drives a VideoStream from the frame update and keeps picture, sound and events in step. OnUpdate
 * waits until the stream is open, announces it once, then advances the time, takes the picture due
 * and steers the sound. Stop drops the stream and resets the playback state, and Prepare begins
 * with it.
 */
#include "engine/video/VideoPlayer.h"

#include <cmath>

#include "engine/audio/Audio.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/video/VideoStream.h"

namespace engine {

MEMBERS(VideoPlayer, source, playOnAwake)

static AudioMixer* Mixer() { return Audio::Instance() ? &Audio::Instance()->Mixer() : nullptr; }

// Defined here because destroying the unique_ptr needs the complete VideoStream, which the header
// only declares.
VideoPlayer::VideoPlayer() = default;
VideoPlayer::~VideoPlayer() = default;

void VideoPlayer::OnCreate() {
    if (playOnAwake) Play();
}

void VideoPlayer::SetSize(int w, int h) {
    width = w;
    height = h;
}

void VideoPlayer::Prepare() {
    Stop();
    stream = std::make_unique<VideoStream>(source, width, height);
}

void VideoPlayer::Play() {
    if (!stream) Prepare();
    // Set after Prepare, whose Stop clears it.
    playing = true;
    if (AudioMixer* mixer = Mixer()) mixer->SetPaused(voice, false);
}

void VideoPlayer::Pause() {
    playing = false;
    if (AudioMixer* mixer = Mixer()) mixer->SetPaused(voice, true);
}

void VideoPlayer::Stop() {
    if (AudioMixer* mixer = Mixer()) mixer->Stop(voice);
    voice = {};
    stream = nullptr;
    announced = playing = started = false;
    time = 0;
}

bool VideoPlayer::IsPrepared() const { return stream && stream->GetState() == VideoStream::State::Ready; }
double VideoPlayer::Length() const { return IsPrepared() ? stream->Length() : 0; }

/// The sound follows the pictures: it waits when they wait, and is brought back when it has strayed.
void VideoPlayer::PlaySound() {
    AudioMixer* mixer = Mixer();
    if (!mixer || !stream->Sound()) return;
    const bool waits = stream->IsStarving(time);
    if (!started) voice = mixer->Play(stream->Sound(), {.reverb = 0, .group = group});
    mixer->SetPaused(voice, waits);
    constexpr double Noticed = 0.12;
    // Small differences are left alone: with the voice at 3.20 and the time at 3.05, the gap of
    // 0.15 is corrected; one of 0.10 is not.
    if (!waits && std::abs(double(mixer->Time(voice)) - time) > Noticed) mixer->SetTime(voice, float(time));
}

void VideoPlayer::OnUpdate() {
    if (!stream) return;
    const VideoStream::State state = stream->GetState();
    if (state == VideoStream::State::Failed) {
        // Built before Stop, which destroys the stream that holds the text.
        const String error = source + ": " + stream->Error();
        Stop();
        return Failed(error);
    }
    if (state == VideoStream::State::Opening) return;
    if (!announced) {
        announced = true;
        Prepared(*this);
    }
    if (!playing || !stream) return;  // a handler may have stopped it

    // The first playing frame stays at time 0, and the clock stands still while pictures are
    // missing.
    if (started && !stream->IsStarving(time)) time += double(GetWorld().Clock().unscaledDelta);
    if (stream->Take(time, picture)) ++pictureNumber;
    PlaySound();
    if (!started) {
        // Set only after PlaySound, which starts the voice while this is still false.
        started = true;
        return Started(*this);
    }
    if (stream->IsOver() && time >= stream->Length()) {
        // Stopped before the report, so that a handler can call Play again at once.
        Stop();
        Ended(*this);
    }
}

}  // namespace engine
