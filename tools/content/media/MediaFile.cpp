/*
 * Encodes sound and pictures with FFmpeg's libraries and weaves them into one file. AddSound and
 * AddPictures prepare an encoder and pass it to Open, whose result is the track number that Tag
 * and Write take. Begin writes the header, so tracks and tags must be there before it. Each Write
 * cuts its input into frames, stamps them from the track's running count and sends them to the
 * encoder; Drain then moves finished packets into the file. End flushes every encoder the same way
 * before it writes the trailer.
 */
#include "tools/content/media/MediaFile.h"

#include <algorithm>
#include <cstring>
#include <stdexcept>

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libswscale/swscale.h>
}

namespace content {
namespace {

// FFmpeg reports failure by negative numbers; positive ones can be success too, so only the sign
// counts.
void Check(int result, const std::string& what) {
    if (result >= 0) return;
    char text[AV_ERROR_MAX_STRING_SIZE];
    throw std::runtime_error(what + ": " + av_make_error_string(text, sizeof text, result));
}

struct Free {
    void operator()(AVFormatContext* c) const {
        // The format context doesn't close its output by itself. Before Begin there is none yet.
        if (c->pb) avio_closep(&c->pb);
        avformat_free_context(c);
    }
    void operator()(AVCodecContext* c) const { avcodec_free_context(&c); }
    void operator()(AVFrame* f) const { av_frame_free(&f); }
    void operator()(AVPacket* p) const { av_packet_free(&p); }
    void operator()(SwsContext* c) const { sws_freeContext(c); }
};
template <class T>
using Owned = std::unique_ptr<T, Free>;

}  // namespace

struct MediaFile::File {
    // One packet serves all tracks, since writing it takes its contents away and leaves it blank.
    Owned<AVFormatContext> format;
    Owned<AVPacket> packet{av_packet_alloc()};
};

struct MediaFile::Track {
    Owned<AVCodecContext> encoder;
    // Belongs to the format context, which frees it.
    AVStream* stream = nullptr;
    // Also the time stamp of the next frame, as the encoder's time base is one sample or one
    // picture.
    int64_t written = 0;  // samples or pictures
    Owned<SwsContext> scaler;
};

MediaFile::MediaFile(const std::string& p, const char* format) : path(p), file(std::make_unique<File>()) {
    av_log_set_level(AV_LOG_ERROR);  // it would comment on every file
    AVFormatContext* opened = nullptr;
    Check(avformat_alloc_output_context2(&opened, nullptr, format, path.c_str()), path);
    file->format.reset(opened);
    opened->flags |= AVFMT_FLAG_BITEXACT;
    opened->max_interleave_delta = 0;  // a whole sound may wait for its pictures
}
MediaFile::~MediaFile() = default;

int MediaFile::Open(std::unique_ptr<Track> track, const char* name, int quality) {
    AVCodecContext& encoder = *track->encoder;
    // These must be set before the encoder opens. The global header puts the codec's setup data
    // where the parameters copied below can carry it into the file.
    encoder.flags |= AV_CODEC_FLAG_QSCALE | AV_CODEC_FLAG_GLOBAL_HEADER | AV_CODEC_FLAG_BITEXACT;
    encoder.global_quality = FF_QP2LAMBDA * quality;
    Check(avcodec_open2(&encoder, nullptr, nullptr), name);
    track->stream = avformat_new_stream(file->format.get(), nullptr);
    // Only a wish: the muxer may choose another base when the header is written, so Drain converts
    // every packet.
    track->stream->time_base = encoder.time_base;
    Check(avcodec_parameters_from_context(track->stream->codecpar, &encoder), path);
    tracks.push_back(std::move(track));
    return int(tracks.size()) - 1;
}

static Owned<AVCodecContext> MakeEncoder(const char* name) {
    const AVCodec* codec = avcodec_find_encoder_by_name(name);
    if (!codec) throw std::runtime_error(std::string("this machine's libavcodec can't write ") + name);
    return Owned<AVCodecContext>(avcodec_alloc_context3(codec));
}

int MediaFile::AddSound(const char* name, int quality) {
    auto track = std::make_unique<Track>();
    track->encoder = MakeEncoder(name);
    AVCodecContext& encoder = *track->encoder;
    encoder.sample_rate = SampleRate;
    encoder.sample_fmt = AV_SAMPLE_FMT_FLTP;
    av_channel_layout_default(&encoder.ch_layout, 2);
    encoder.time_base = {1, SampleRate};
    return Open(std::move(track), name, quality);
}

int MediaFile::AddPictures(const char* name, int quality, int width, int height, int perSecond) {
    auto track = std::make_unique<Track>();
    track->encoder = MakeEncoder(name);
    AVCodecContext& encoder = *track->encoder;
    // JPEG uses the full range of brightness, video the narrower one; pixel format and range must
    // agree or the colours shift.
    const bool isPhotograph = encoder.codec_id == AV_CODEC_ID_MJPEG;
    encoder.width = width;
    encoder.height = height;
    encoder.pix_fmt = isPhotograph ? AV_PIX_FMT_YUVJ420P : AV_PIX_FMT_YUV420P;
    encoder.color_range = isPhotograph ? AVCOL_RANGE_JPEG : AVCOL_RANGE_MPEG;
    encoder.time_base = {1, perSecond};
    encoder.framerate = {perSecond, 1};
    // A key picture at least every two seconds: at 30 per second, every 60 pictures.
    encoder.gop_size = perSecond * 2;
    return Open(std::move(track), name, quality);
}

void MediaFile::Tag(int track, const char* name, int64_t value) {
    av_dict_set_int(&tracks[size_t(track)]->stream->metadata, name, value, 0);
}

void MediaFile::Begin() {
    AVDictionary* options = nullptr;
    if (!std::strcmp(file->format->oformat->name, "mp4")) av_dict_set(&options, "movflags", "faststart", 0);  // it may be streamed
    Check(avio_open(&file->format->pb, path.c_str(), AVIO_FLAG_WRITE), path);
    const int begun = avformat_write_header(file->format.get(), &options);
    // Freed before the check, because Check may throw and nothing else owns the options.
    av_dict_free(&options);
    Check(begun, path);
}

void MediaFile::Drain(Track& track) {
    AVPacket& packet = *file->packet;
    // An encoder may hold input back, so one frame can yield no packet or several. The loop ends
    // when it wants more input or is flushed.
    while (avcodec_receive_packet(track.encoder.get(), &packet) >= 0) {
        // Set before the conversion, in the encoder's ticks: at 30 pictures per second and a
        // stream base of 1/15360, 1 becomes 512.
        if (track.encoder->codec_type == AVMEDIA_TYPE_VIDEO) packet.duration = 1;
        av_packet_rescale_ts(&packet, track.encoder->time_base, track.stream->time_base);
        packet.stream_index = track.stream->index;
        Check(av_interleaved_write_frame(file->format.get(), &packet), path);
    }
}

void MediaFile::Write(int index, const Stereo& sound) {
    Track& track = *tracks[size_t(index)];
    AVCodecContext& encoder = *track.encoder;
    // A frame size of 0 means that the encoder takes any length. With 1024, a sound of 2500
    // samples per side goes out as 1024, 1024 and 452; only the last frame may be short, so the
    // sound has to come whole.
    const size_t step = size_t(encoder.frame_size ? encoder.frame_size : 1024);
    for (size_t at = 0; at < sound.Frames(); at += step) {
        const Owned<AVFrame> frame(av_frame_alloc());
        frame->nb_samples = int(std::min(step, sound.Frames() - at));
        frame->format = encoder.sample_fmt;
        frame->ch_layout = encoder.ch_layout;
        frame->sample_rate = SampleRate;
        frame->pts = track.written;
        track.written += frame->nb_samples;
        Check(av_frame_get_buffer(frame.get(), 0), "memory");
        // The source alternates left and right, the encoder wants a plane for each: with `at` 1024
        // and `i` 1, the right side reads sample 2051.
        for (size_t i = 0; i < size_t(frame->nb_samples); ++i)
            for (size_t side = 0; side < 2; ++side) reinterpret_cast<float*>(frame->data[side])[i] = sound.samples[2 * (at + i) + side];
        Check(avcodec_send_frame(&encoder, frame.get()), path);
        Drain(track);
    }
}

void MediaFile::Write(int index, const engine::Pixels& picture) {
    Track& track = *tracks[size_t(index)];
    AVCodecContext& encoder = *track.encoder;
    // Made for the size of the first picture and kept, so all pictures of a track must have that
    // size. It also converts RGBA to the encoder's format.
    if (!track.scaler)
        track.scaler.reset(sws_getContext(picture.width, picture.height, AV_PIX_FMT_RGBA, encoder.width, encoder.height, encoder.pix_fmt,
                                          SWS_BICUBIC | SWS_ACCURATE_RND | SWS_BITEXACT, nullptr, nullptr, nullptr));
    const Owned<AVFrame> frame(av_frame_alloc());
    frame->format = encoder.pix_fmt;
    frame->width = encoder.width;
    frame->height = encoder.height;
    frame->pts = track.written++;
    Check(av_frame_get_buffer(frame.get(), 0), "memory");
    const uint8_t* planes[] = {picture.data.data(), nullptr, nullptr, nullptr};
    const int strides[] = {picture.width * 4, 0, 0, 0};
    sws_scale(track.scaler.get(), planes, strides, 0, picture.height, frame->data, frame->linesize);
    // With a fixed quality, encoders like MJPEG read it from the frame, and a new frame has 0.
    frame->quality = encoder.global_quality;
    Check(avcodec_send_frame(&encoder, frame.get()), path);
    Drain(track);
}

void MediaFile::End() {
    for (const auto& track : tracks) {
        // A null frame tells the encoder that no more will come, so it gives out what it held
        // back.
        Check(avcodec_send_frame(track->encoder.get(), nullptr), path);
        Drain(*track);
    }
    Check(av_write_trailer(file->format.get()), path);
}

}  // namespace content
