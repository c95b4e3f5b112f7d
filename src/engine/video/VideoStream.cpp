/*
 * Decodes a video on a worker thread into a short queue of RGBA pictures and a sound clip. Run
 * builds the Decoder, steps it packet by packet and sleeps when enough lies ahead; Take removes
 * the pictures that are due and wakes it. The lock guards the queue, the spare buffers and the end
 * flag. Errors travel as exceptions up to Run, which turns them into the Failed state.
 */
#include "engine/video/VideoStream.h"

#include <algorithm>

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libavutil/imgutils.h>
#include <libswresample/swresample.h>
#include <libswscale/swscale.h>
}

#include "engine/audio/AudioClip.h"

namespace engine {
namespace {

constexpr size_t Ahead = 8, Most = 48;  // pictures; more than the first only while the sound lags behind
constexpr int SoundRate = 44100;

struct Fault {
    String text;
};

// FFmpeg reports errors as negative numbers; zero and above pass.
void Check(int result, const char* what) {
    if (result >= 0) return;
    char text[AV_ERROR_MAX_STRING_SIZE];
    throw Fault{String(std::string(what) + ": " + av_make_error_string(text, sizeof text, result))};
}

}  // namespace

/// Everything that only the worker touches.
class VideoStream::Decoder {
public:
    explicit Decoder(VideoStream& s) : stream(s) {
        format = avformat_alloc_context();
        // FFmpeg polls this during blocking reads, and a result other than 0 breaks them off.
        // Without it, the destructor's join could wait for the network.
        format->interrupt_callback = {[](void* self) { return int(static_cast<VideoStream*>(self)->stopping.load()); }, &stream};
        const bool remote = stream.address.starts_with("http://") || stream.address.starts_with("https://");
        AVDictionary* options = nullptr;
        // A stream from elsewhere may name further parts of itself, but none on this machine.
        av_dict_set(&options, "protocol_whitelist", remote ? "http,https,tcp,tls" : "file", 0);
        if (remote) {
            av_dict_set(&options, "tls_verify", "1", 0);
            av_dict_set(&options, "rw_timeout", "15000000", 0);  // microseconds
        }
        const int opened = avformat_open_input(&format, stream.address.c_str(), nullptr, &options);
        // Freed before the check, which may throw.
        av_dict_free(&options);
        Check(opened, "can't be opened");
        Check(avformat_find_stream_info(format, nullptr), "no video");
        packet = av_packet_alloc();
        frame = av_frame_alloc();
        video = OpenCodec(AVMEDIA_TYPE_VIDEO, videoIndex);
        // A picture is required, sound is not: a null audio codec just means a silent video.
        if (!video) throw Fault{"no picture in it"};
        audio = OpenCodec(AVMEDIA_TYPE_AUDIO, audioIndex);
        // The container counts in microseconds: 90500000 becomes 90.5 seconds. An unknown duration
        // gives 0.
        stream.length = format->duration > 0 ? double(format->duration) / AV_TIME_BASE : 0;
        start = format->start_time == AV_NOPTS_VALUE ? 0 : double(format->start_time) / AV_TIME_BASE;
        if (audio) OpenSound();
    }

    ~Decoder() {
        sws_freeContext(scaler);
        swr_free(&resampler);
        avcodec_free_context(&video);
        avcodec_free_context(&audio);
        av_frame_free(&frame);
        av_packet_free(&packet);
        avformat_close_input(&format);
    }

    /// One packet further. False at the end.
    bool Step() {
        const int read = av_read_frame(format, packet);
        if (read == AVERROR_EOF) {
            // A null packet tells the decoder to hand out the frames it still holds back; without
            // it the last pictures would be lost.
            Decode(video, nullptr);
            if (audio) Decode(audio, nullptr);
            if (stream.sound) stream.sound->Complete(soundFrames);
            return false;
        }
        Check(read, "broke off");
        if (packet->stream_index == videoIndex) Decode(video, packet);
        else if (audio && packet->stream_index == audioIndex) Decode(audio, packet);
        // Each packet read owns a reference that must be released before the next read.
        av_packet_unref(packet);
        return true;
    }

    // Without sound the huge value means that it never lags, so the queue stops at Ahead.
    double SoundTime() const { return stream.sound ? double(soundFrames) / SoundRate : 1e9; }

private:
    AVCodecContext* OpenCodec(AVMediaType type, int& index) {
        const AVCodec* decoder = nullptr;
        index = av_find_best_stream(format, type, -1, -1, &decoder, 0);
        if (index < 0 || !decoder) return nullptr;
        AVCodecContext* codec = avcodec_alloc_context3(decoder);
        if (avcodec_parameters_to_context(codec, format->streams[index]->codecpar) < 0 || avcodec_open2(codec, decoder, nullptr) < 0)
            avcodec_free_context(&codec);
        // Null after a failure too, because avcodec_free_context clears the pointer.
        return codec;
    }

    void OpenSound() {
        constexpr double Longest = 20 * 60;
        AVChannelLayout stereo;
        av_channel_layout_default(&stereo, 2);
        // The clip is created with its full number of frames, so the length must be known and
        // bounded: 20 minutes make 52920000 frames.
        if (stream.length <= 0 || stream.length > Longest ||
            swr_alloc_set_opts2(&resampler, &stereo, AV_SAMPLE_FMT_S16, SoundRate, &audio->ch_layout, audio->sample_fmt, audio->sample_rate,
                                0, nullptr) < 0 ||
            swr_init(resampler) < 0) {
            // This also sets audio to null, so Step skips the sound packets from then on.
            avcodec_free_context(&audio);  // it plays without sound
            return;
        }
        stream.sound = std::make_shared<AudioClip>("video", SoundRate, uint32_t(stream.length * SoundRate));
    }

    void Decode(AVCodecContext* codec, const AVPacket* data) {
        avcodec_send_packet(codec, data);  // damaged parts leave a gap
        // One packet may yield no frame or several, so it reads until the decoder has no more to
        // give.
        while (avcodec_receive_frame(codec, frame) >= 0) {
            if (codec == video) AddPicture();
            else AddSound();
            av_frame_unref(frame);
        }
    }

    void AddSound() {
        // Room for the upper estimate, times two for stereo; the converter then returns the frames
        // really written. 1024 frames at 48000 Hz become about 941.
        samples.resize(size_t(swr_get_out_samples(resampler, frame->nb_samples)) * 2);
        uint8_t* target = reinterpret_cast<uint8_t*>(samples.data());
        const int got =
            swr_convert(resampler, &target, int(samples.size() / 2), const_cast<const uint8_t**>(frame->extended_data), frame->nb_samples);
        if (got > 0) soundFrames = stream.sound->Append(soundFrames, samples.data(), uint32_t(got));
    }

    void AddPicture() {
        const int w = stream.width > 0 ? stream.width : frame->width, h = stream.height > 0 ? stream.height : frame->height;
        // The cached scaler is kept while sizes and format stay the same and rebuilt when the
        // video changes them midway.
        scaler = sws_getCachedContext(scaler, frame->width, frame->height, AVPixelFormat(frame->format), w, h, AV_PIX_FMT_RGBA,
                                      SWS_BILINEAR, nullptr, nullptr, nullptr);
        if (!scaler) return;
        Picture picture{0, {}};
        {
            // Held only to fetch a buffer. The slow conversion below runs without the lock, so
            // that Take need not wait for it.
            const std::lock_guard guard(stream.lock);
            if (!stream.spare.empty()) {
                picture.pixels = std::move(stream.spare.back());
                stream.spare.pop_back();
            }
        }
        // A spare buffer may be of another size or empty, since Take puts the caller's old picture
        // there.
        if (picture.pixels.width != w || picture.pixels.height != h) picture.pixels = Pixels(w, h);
        uint8_t* planes[] = {picture.pixels.data.data(), nullptr, nullptr, nullptr};
        const int strides[] = {w * 4, 0, 0, 0};
        sws_scale(scaler, frame->data, frame->linesize, 0, frame->height, planes, strides);
        const int64_t stamp = frame->best_effort_timestamp;
        // With a time base of 1/90000, a stamp of 180000 is 2 seconds; taking off the container's
        // start makes times begin near 0. A frame without a stamp keeps the previous time.
        if (stamp != AV_NOPTS_VALUE) lastTime = double(stamp) * av_q2d(format->streams[videoIndex]->time_base) - start;
        picture.time = lastTime;
        const std::lock_guard guard(stream.lock);
        stream.pictures.push_back(std::move(picture));
    }

    VideoStream& stream;
    AVFormatContext* format = nullptr;
    AVCodecContext *video = nullptr, *audio = nullptr;
    int videoIndex = -1, audioIndex = -1;
    SwsContext* scaler = nullptr;
    SwrContext* resampler = nullptr;
    AVPacket* packet = nullptr;
    AVFrame* frame = nullptr;
    std::vector<int16_t> samples;
    uint32_t soundFrames = 0;
    double start = 0, lastTime = 0;
};

// The thread starts within this list, so whatever Run uses must be declared before worker.
VideoStream::VideoStream(const String& a, int w, int h) : address(a), width(w), height(h), worker([this] { Run(); }) {}

VideoStream::~VideoStream() {
    stopping = true;
    {
        // Otherwise the worker could test stopping just before it is set, miss the notification
        // while falling asleep, and the join would never return.
        const std::lock_guard guard(lock);  // whoever is about to wait sees it
    }
    wake.notify_one();
    worker.join();
}

void VideoStream::Fail(const String& text) {
    const std::lock_guard guard(lock);
    error = text;
    ended = true;
    // Closes the clip at what has been decoded so far.
    if (sound) sound->Complete(sound->Ready());
    // Stored last with release order, so whoever reads Failed with acquire order also sees the
    // error text.
    state.store(State::Failed, std::memory_order_release);
}

void VideoStream::Run() {
    try {
        Decoder decoder(*this);
        for (bool more = true; more;) {
            more = decoder.Step();
            std::unique_lock guard(lock);
            if (!more) ended = true;
            // Ready is who has something to show.
            if (state.load() == State::Opening && (!pictures.empty() || ended)) state.store(State::Ready, std::memory_order_release);
            // With 8 pictures queued up to 5.0 seconds and sound decoded to 4.6, it goes on, at
            // most to 48, since the missing sound may lie behind more picture packets.
            wake.wait(guard, [&] {
                return stopping || pictures.size() < Ahead || (pictures.size() < Most && decoder.SoundTime() < pictures.back().time);
            });
            if (stopping) return;
        }
    } catch (const Fault& fault) {
        Fail(fault.text);
    } catch (const std::exception& fault) {
        Fail(fault.what());
    }
}

bool VideoStream::Take(double time, Pixels& picture) {
    const std::lock_guard guard(lock);
    bool taken = false;
    // Late pictures are skipped: with 0.00, 0.04 and 0.08 queued and a time of 0.05, the caller
    // ends up with 0.04. The swap passes the replaced buffers to spare for reuse.
    while (!pictures.empty() && pictures.front().time <= time) {
        std::swap(picture, pictures.front().pixels);
        spare.push_back(std::move(pictures.front().pixels));
        pictures.pop_front();
        taken = true;
    }
    if (taken) wake.notify_one();
    return taken;
}

bool VideoStream::IsStarving(double time) const {
    const std::lock_guard guard(lock);
    // After the end nothing more will come, so an empty queue no longer counts as starving and the
    // clock can run out.
    return !ended && (pictures.empty() || pictures.back().time < time);
}

bool VideoStream::IsOver() const {
    const std::lock_guard guard(lock);
    return ended && pictures.empty();
}

}  // namespace engine
