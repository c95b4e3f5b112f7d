/*
 * Decodes a sound file held in memory through FFmpeg. Open sets up the chain: ReadBytes and
 * SeekBytes serve the bytes, the demuxer yields packets, the codec turns them into frames and the
 * converter makes 16-bit stereo of these at the same rate. Read then hands out what Decode has
 * left in `converted`, asking for the next piece when it is used up. Open has to succeed before
 * Read, and the static AudioDecoder::Open discards a decoder that fails.
 */
#include "engine/audio/AudioDecoder.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libavutil/opt.h>
#include <libswresample/swresample.h>
}

namespace engine {
namespace {

constexpr int64_t LongestSeconds = 20 * 60;

class FileDecoder final : public AudioDecoder {
public:
    explicit FileDecoder(std::vector<uint8_t> bytes) : file(std::move(bytes)) {}
    ~FileDecoder() override {
        // Open may have stopped halfway; these calls accept null pointers, so whatever was made is
        // freed.
        swr_free(&converter);
        avcodec_free_context(&codec);
        av_frame_free(&frame);
        av_packet_free(&packet);
        avformat_close_input(&format);
        // FFmpeg doesn't free the buffer with the context and may have replaced the first one, so
        // the pointer is taken from `io`. It goes after the format, which reads through it.
        if (io) av_freep(&io->buffer);
        avio_context_free(&io);
    }

    const char* Open() {
        constexpr int Buffer = 1 << 14;
        io = avio_alloc_context(static_cast<uint8_t*>(av_malloc(Buffer)), Buffer, 0, this, &ReadBytes, nullptr, &SeekBytes);
        format = avformat_alloc_context();
        format->pb = io;
        if (avformat_open_input(&format, nullptr, nullptr, nullptr) < 0 || avformat_find_stream_info(format, nullptr) < 0)
            return "no sound file";
        const AVCodec* decoder = nullptr;
        index = av_find_best_stream(format, AVMEDIA_TYPE_AUDIO, -1, -1, &decoder, 0);
        if (index < 0 || !decoder) return "no sound in it";
        const AVStream& stream = *format->streams[index];
        codec = avcodec_alloc_context3(decoder);
        if (avcodec_parameters_to_context(codec, stream.codecpar) < 0 || avcodec_open2(codec, decoder, nullptr) < 0)
            return "its codec can't be opened";

        rate = codec->sample_rate;
        // Length in frames: 270000 ticks of 1/90000 s are 3 s, or 132300 frames at 44100. Without
        // a stream length the container's own is used, which counts in AV_TIME_BASE units.
        const int64_t duration = stream.duration > 0 ? av_rescale_q(stream.duration, stream.time_base, {1, std::max(rate, 1)})
                                                     : av_rescale(format->duration, rate, AV_TIME_BASE);
        // At 48000 the limit is 57600000 frames, which fits the 32 bits of `frames`.
        if (rate <= 0 || duration <= 0 || duration > rate * LongestSeconds) return "its length is unknown or far too long";
        frames = uint32_t(duration);

        AVChannelLayout stereo;
        av_channel_layout_default(&stereo, 2);
        if (swr_alloc_set_opts2(&converter, &stereo, AV_SAMPLE_FMT_S16, rate, &codec->ch_layout, codec->sample_fmt, rate, 0, nullptr) < 0 ||
            swr_init(converter) < 0)
            return "its samples can't be converted";
        frame = av_frame_alloc();
        packet = av_packet_alloc();

        const int64_t start = Tag(stream, "LOOPSTART", -1), length = Tag(stream, "LOOPLENGTH", 0);
        // Both tags count frames. If either is missing, its default of -1 or 0 fails here, and the
        // loop stays 0, 0.
        if (start >= 0 && length > 0 && start + length <= duration) {
            loopStart = uint32_t(start);
            loopEnd = uint32_t(start + length);
        }
        return nullptr;
    }

    uint32_t Read(int16_t* out, uint32_t count) override {
        uint32_t done = 0;
        while (done < count) {
            if (pending == 0 && !Decode()) break;
            const uint32_t take = std::min(count - done, pending);
            // A frame is two 16-bit samples, thus 4 bytes. If 1000 frames are wanted and 400 are
            // pending, these are copied first and Decode brings the next piece.
            std::memcpy(out + size_t(done) * 2, converted.data() + size_t(taken) * 2, size_t(take) * 4);
            done += take;
            taken += take;
            pending -= take;
        }
        return done;
    }

private:
    int64_t Tag(const AVStream& stream, const char* name, int64_t otherwise) const {
        const AVDictionaryEntry* tag = av_dict_get(stream.metadata, name, nullptr, 0);
        if (!tag) tag = av_dict_get(format->metadata, name, nullptr, 0);
        return tag ? std::strtoll(tag->value, nullptr, 10) : otherwise;
    }

    /// The next piece into `converted`. False at the end.
    bool Decode() {
        for (;;) {
            // The codec is asked for output first and fed a packet only when it answers EAGAIN, as
            // one packet may give several frames or none.
            const int result = avcodec_receive_frame(codec, frame);
            if (result >= 0) {
                converted.resize(size_t(frame->nb_samples) * 2);
                uint8_t* target = reinterpret_cast<uint8_t*>(converted.data());
                const int got = swr_convert(converter, &target, frame->nb_samples, const_cast<const uint8_t**>(frame->extended_data),
                                            frame->nb_samples);
                av_frame_unref(frame);
                if (got <= 0) continue;
                pending = uint32_t(got);
                taken = 0;
                return true;
            }
            if (result != AVERROR(EAGAIN)) return false;
            if (av_read_frame(format, packet) < 0) {
                // A null packet at the end of the file makes the codec give out what it still
                // holds; after that it reports the end, and Decode returns false.
                avcodec_send_packet(codec, nullptr);
            } else {
                if (packet->stream_index == index) avcodec_send_packet(codec, packet);  // a damaged packet leaves a gap
                av_packet_unref(packet);
            }
        }
    }

    static int ReadBytes(void* self, uint8_t* out, int size) {
        FileDecoder& d = *static_cast<FileDecoder*>(self);
        const size_t take = std::min(size_t(size), d.file.size() - d.position);
        // FFmpeg wants the end reported as an error code, not as 0 bytes.
        if (take == 0) return AVERROR_EOF;
        std::memcpy(out, d.file.data() + d.position, take);
        d.position += take;
        return int(take);
    }
    static int64_t SeekBytes(void* self, int64_t offset, int whence) {
        FileDecoder& d = *static_cast<FileDecoder*>(self);
        // Only asks for the size; the position has to stay.
        if (whence == AVSEEK_SIZE) return int64_t(d.file.size());
        const int64_t base = whence == SEEK_CUR ? int64_t(d.position) : whence == SEEK_END ? int64_t(d.file.size()) : 0;
        if (base + offset < 0 || base + offset > int64_t(d.file.size())) return AVERROR(EINVAL);
        d.position = size_t(base + offset);
        return int64_t(d.position);
    }

    std::vector<uint8_t> file;
    size_t position = 0;
    AVIOContext* io = nullptr;
    AVFormatContext* format = nullptr;
    AVCodecContext* codec = nullptr;
    SwrContext* converter = nullptr;
    AVFrame* frame = nullptr;
    AVPacket* packet = nullptr;
    int index = -1;
    std::vector<int16_t> converted;
    uint32_t pending = 0, taken = 0;
};

}  // namespace

std::unique_ptr<AudioDecoder> AudioDecoder::Open(std::vector<uint8_t> file, String* error) {
    // FFmpeg's log level holds for the whole process, so it is set once, with the first file.
    static const bool quiet = (av_log_set_level(AV_LOG_FATAL), true);
    (void)quiet;
    auto decoder = std::make_unique<FileDecoder>(std::move(file));
    const char* fault = decoder->Open();
    if (!fault) return decoder;
    if (error) *error = fault;
    return nullptr;
}

}  // namespace engine
