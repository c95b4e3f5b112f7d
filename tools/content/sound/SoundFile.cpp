#include "tools/content/sound/SoundFile.h"

#include <algorithm>
#include <cstring>
#include <memory>
#include <stdexcept>

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
}

namespace content {
namespace {

constexpr int Quality = 4;  // of 10: about 100 kbit a second for a band

void Check(int result, const char* what) {
    if (result >= 0) return;
    char text[AV_ERROR_MAX_STRING_SIZE];
    throw std::runtime_error(std::string(what) + ": " + av_make_error_string(text, sizeof text, result));
}

struct Free {
    void operator()(AVFormatContext* c) const {
        if (c->pb) avio_closep(&c->pb);
        avformat_free_context(c);
    }
    void operator()(AVCodecContext* c) const { avcodec_free_context(&c); }
    void operator()(AVFrame* f) const { av_frame_free(&f); }
    void operator()(AVPacket* p) const { av_packet_free(&p); }
};
template <class T>
using Owned = std::unique_ptr<T, Free>;

}  // namespace

void WriteSound(const Stereo& sound, bool loops, const std::string& path) {
    const AVCodec* codec = avcodec_find_encoder_by_name("libvorbis");
    if (!codec) throw std::runtime_error("this machine's libavcodec can't write Vorbis");
    AVFormatContext* opened = nullptr;
    Check(avformat_alloc_output_context2(&opened, nullptr, "ogg", path.c_str()), path.c_str());
    const Owned<AVFormatContext> file(opened);
    const Owned<AVCodecContext> encoder(avcodec_alloc_context3(codec));
    encoder->sample_rate = SampleRate;
    encoder->sample_fmt = AV_SAMPLE_FMT_FLTP;
    av_channel_layout_default(&encoder->ch_layout, 2);
    encoder->time_base = {1, SampleRate};
    encoder->flags |= AV_CODEC_FLAG_QSCALE | AV_CODEC_FLAG_GLOBAL_HEADER | AV_CODEC_FLAG_BITEXACT;
    encoder->global_quality = FF_QP2LAMBDA * Quality;
    Check(avcodec_open2(encoder.get(), codec, nullptr), "Vorbis");

    AVStream* stream = avformat_new_stream(file.get(), nullptr);
    stream->time_base = encoder->time_base;
    Check(avcodec_parameters_from_context(stream->codecpar, encoder.get()), path.c_str());
    file->flags |= AVFMT_FLAG_BITEXACT;  // the same sound, the same file
    if (loops) {
        av_dict_set(&stream->metadata, "LOOPSTART", "0", 0);
        av_dict_set_int(&stream->metadata, "LOOPLENGTH", int64_t(sound.Frames()), 0);
    }
    Check(avio_open(&file->pb, path.c_str(), AVIO_FLAG_WRITE), path.c_str());
    Check(avformat_write_header(file.get(), nullptr), path.c_str());

    const Owned<AVPacket> packet(av_packet_alloc());
    const auto drain = [&] {
        while (avcodec_receive_packet(encoder.get(), packet.get()) >= 0) {
            av_packet_rescale_ts(packet.get(), encoder->time_base, stream->time_base);
            packet->stream_index = 0;
            Check(av_interleaved_write_frame(file.get(), packet.get()), path.c_str());
        }
    };
    const size_t step = size_t(encoder->frame_size ? encoder->frame_size : 1024);
    for (size_t at = 0; at < sound.Frames(); at += step) {
        const Owned<AVFrame> frame(av_frame_alloc());
        frame->nb_samples = int(std::min(step, sound.Frames() - at));
        frame->format = encoder->sample_fmt;
        frame->ch_layout = encoder->ch_layout;
        frame->sample_rate = SampleRate;
        frame->pts = int64_t(at);
        Check(av_frame_get_buffer(frame.get(), 0), "memory");
        for (size_t i = 0; i < size_t(frame->nb_samples); ++i)
            for (size_t side = 0; side < 2; ++side) reinterpret_cast<float*>(frame->data[side])[i] = sound.samples[2 * (at + i) + side];
        Check(avcodec_send_frame(encoder.get(), frame.get()), "Vorbis");
        drain();
    }
    Check(avcodec_send_frame(encoder.get(), nullptr), "Vorbis");
    drain();
    Check(av_write_trailer(file.get()), path.c_str());
}

}  // namespace content
