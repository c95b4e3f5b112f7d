/*
 * Plays a short film written on the spot and checks when pictures come, what is told and what
 * reaches the screen. The brightness of each picture gives away its number, so one pixel is enough
 * to know which picture is shown. The fixture writes the player's events into a log, Await steps
 * the world until a word appears in it, and Play lets film time pass. The film is read from a path
 * and from a local server, and sources that can't be opened must end in a failure.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <thread>

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
}

#include "engine/app/Application.h"
#include "engine/audio/Audio.h"
#include "engine/device/Window.h"
#include "engine/net/HttpServer.h"
#include "engine/object/World.h"
#include "engine/ui/UICamera.h"
#include "engine/ui/UISprite.h"
#include "engine/video/VideoPlayer.h"
#include "engine/video/VideoTexture.h"

using namespace engine;

namespace {

/// Two seconds at 10 pictures a second, each grey and 10 brighter than the one before.
void WriteVideo(const std::string& path) {
    // The ASSERT macros below leave only this function when they fail; the calling test goes on.
    const AVCodec* codec = avcodec_find_encoder(AV_CODEC_ID_MJPEG);
    AVFormatContext* file = nullptr;
    ASSERT_GE(avformat_alloc_output_context2(&file, nullptr, "avi", path.c_str()), 0);
    AVCodecContext* encoder = avcodec_alloc_context3(codec);
    encoder->width = 64;
    encoder->height = 32;
    encoder->pix_fmt = AV_PIX_FMT_YUVJ420P;
    encoder->color_range = AVCOL_RANGE_JPEG;
    // One tick is a tenth of a second, so the number of a picture is also its time stamp.
    encoder->time_base = {1, 10};
    ASSERT_GE(avcodec_open2(encoder, codec, nullptr), 0);
    AVStream* stream = avformat_new_stream(file, nullptr);
    stream->time_base = encoder->time_base;
    stream->avg_frame_rate = {10, 1};
    avcodec_parameters_from_context(stream->codecpar, encoder);
    ASSERT_GE(avio_open(&file->pb, path.c_str(), AVIO_FLAG_WRITE), 0);
    ASSERT_GE(avformat_write_header(file, nullptr), 0);
    AVFrame* frame = av_frame_alloc();
    frame->format = encoder->pix_fmt;
    frame->width = 64;
    frame->height = 32;
    av_frame_get_buffer(frame, 0);
    AVPacket* packet = av_packet_alloc();
    // Twenty rounds send pictures and one more sends null, which tells the encoder to give out
    // whatever it still holds.
    for (int i = 0; i <= 20; ++i) {
        if (i < 20) {
            // The encoder may still hold the buffer of the picture before, so it mustn't be
            // written to unasked.
            av_frame_make_writable(frame);
            std::fill_n(frame->data[0], frame->linesize[0] * 32, uint8_t(i * 10));
            // The colour planes have half the height, 16 rows, and 128 in them means no colour.
            for (int plane : {1, 2}) std::fill_n(frame->data[plane], frame->linesize[plane] * 16, uint8_t(128));
            frame->pts = i;
        }
        avcodec_send_frame(encoder, i < 20 ? frame : nullptr);
        while (avcodec_receive_packet(encoder, packet) >= 0) {
            // Writing the header may have given the stream another time base than the one asked
            // for.
            av_packet_rescale_ts(packet, encoder->time_base, stream->time_base);
            packet->duration = 1;
            av_interleaved_write_frame(file, packet);
        }
    }
    av_write_trailer(file);
    av_packet_free(&packet);
    av_frame_free(&frame);
    avcodec_free_context(&encoder);
    avio_closep(&file->pb);
    avformat_free_context(file);
}

class VideoPlayerTest : public testing::Test {
protected:
    VideoPlayerTest() {
        player.Prepared.Add([this](VideoPlayer&) { log += "prepared "; });
        player.Started.Add([this](VideoPlayer&) { log += "started "; });
        player.Ended.Add([this](VideoPlayer&) { log += "ended "; });
        player.Failed.Add([this](const String& error) { log += "failed ", failure = error; });
    }
    // Removing a file that was never written does no harm, as in the test that plays only bad
    // sources.
    ~VideoPlayerTest() override { std::filesystem::remove(path); }

    /// Frames until something was told, for at most some seconds of waiting.
    void Await(const char* told) {
        // Steps of zero seconds let the player tell its news without film time passing. The sleeps
        // add up to at least four seconds before it gives up.
        for (int i = 0; i < 2000 && log.find(told) == std::string::npos; ++i) {
            world.Step(0);
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
        }
        ASSERT_NE(log.find(told), std::string::npos) << log;
    }
    /// So much time passes, none of it while the decoder is behind.
    void Play(double seconds) {
        // The thousandth taken off makes up for rounding in the added steps. The loop also ends
        // when the player stops, so asking for more time than the film has is allowed.
        for (const double end = player.Time() + seconds - 0.001; player.IsPlaying() && player.Time() < end;) {
            const double before = player.Time();
            world.Step(0.05f);
            // Time that stood still means that no picture was ready, so the decoder gets a moment.
            if (player.Time() == before) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }
    // Reads the green channel in the middle; in a grey picture it stands for the brightness.
    static int Brightness(const VideoPlayer& of) { return of.Picture().At(of.Picture().width / 2, of.Picture().height / 2)[1]; }
    int Brightness() const { return Brightness(player); }

    // The process id keeps test processes that run side by side from sharing a file.
    const std::string path = (std::filesystem::temp_directory_path() / ("video-" + std::to_string(getpid()) + ".avi")).string();
    // Stands before the world and therefore outlives the player in it.
    Audio audio;
    World world;
    VideoPlayer& player = world.Create("video").Add<VideoPlayer>();
    std::string log;
    String failure;
};

}  // namespace

TEST_F(VideoPlayerTest, PicturesComeInTheirTimeAndSize) {
    WriteVideo(path);
    player.SetSource(path);
    // Another shape than the film's own 64 by 32, so the width checked below shows that the wish
    // was followed.
    player.SetSize(32, 32);
    player.Prepare();
    Await("prepared");
    EXPECT_FALSE(player.IsPlaying());
    EXPECT_EQ(player.PictureNumber(), 0u);
    EXPECT_NEAR(player.Length(), 2, 0.001);

    player.Play();
    Await("started");
    EXPECT_EQ(player.Picture().width, 32);
    EXPECT_NEAR(Brightness(), 0, 3);
    Play(1.05);
    // At 1.05 seconds picture 10 is shown, from 1.0 to 1.1, and its brightness is 10 times 10.
    EXPECT_NEAR(Brightness(), 100, 3);
    player.Pause();
    // Half a second of steps, which would carry the film on to about 1.55 if the pause didn't
    // hold.
    for (int i = 0; i < 10; ++i) world.Step(0.05f);
    EXPECT_NEAR(player.Time(), 1.05, 0.06);
    player.Play();
    Play(5);
    EXPECT_EQ(log, "prepared started ended ");
    // The last picture, number 19, stays after the end.
    EXPECT_NEAR(Brightness(), 190, 3);

    player.Play();  // from the beginning
    // The log still holds the first start, so the words are looked for together with the end that
    // came before them.
    Await("ended prepared started");
    EXPECT_NEAR(Brightness(), 0, 3);
}

TEST_F(VideoPlayerTest, AddressesOfServersPlayToo) {
    WriteVideo(path);
    std::ifstream file(path, std::ios::binary);
    const std::string bytes{std::istreambuf_iterator<char>(file), {}};
    // Port 0 lets the system choose a free one, which the address below then asks the server for.
    HttpServer server(0, [&](const HttpCall&) { return HttpAnswer{.body = bytes, .type = "video/x-msvideo"}; });
    player.SetSource("http://127.0.0.1:" + std::to_string(server.Port()) + "/intro.avi");
    player.Play();
    Await("started");
    Play(0.55);
    EXPECT_NEAR(Brightness(), 50, 3);
}

TEST_F(VideoPlayerTest, WhatCantBePlayedIsTold) {
    for (const char* source : {"/nowhere/at.all", "http://127.0.0.1:1/closed.mp4"}) {
        // Otherwise the failure of the first source would be taken for that of the second.
        log.clear();
        player.SetSource(source);
        player.Play();
        Await("failed");
        EXPECT_FALSE(player.IsPlaying());
        EXPECT_NE(failure.find(source), String::npos);
    }
}

TEST_F(VideoPlayerTest, AScreenOfTheInterfaceShowsIt) {
    WriteVideo(path);
    Renderer& draw = Window::Open({.visible = false}).Draw();
    Application app(draw);
    app.GetWorld().Create("Camera").Add<UICamera>();
    GameObject& root = app.GetWorld().Create("Root");
    root.SetLayer(8);
    root.Add<UIRoot>();
    GameObject& screen = app.GetWorld().Create("Screen", &root);
    screen.SetLayer(8);
    screen.Add<UITexture>().SetSize(600, 400);
    screen.Add<VideoTexture>();
    VideoPlayer& shown = screen.Add<VideoPlayer>();
    shown.SetSource(path);
    shown.Play();
    // Pictures are decoded in real time, so the loop watches the film's clock and sleeps between
    // frames.
    for (int i = 0; i < 2000 && shown.Time() < 1.04; ++i) {
        app.Frame(0.05f);
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
    const Pixels picture = draw.Capture({});
    // Compared with what the player holds and not with a fixed number, since the film may have run
    // a little past 1.04.
    EXPECT_NEAR(picture.At(picture.width / 2, picture.height / 2)[1], Brightness(shown), 3);
    // At 1.04 the brightness is about 100; this rules out two black pictures that merely agree.
    EXPECT_GT(Brightness(shown), 80);
}
