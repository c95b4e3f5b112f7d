/*
 * Writes JPEG stills and MP4 films from look/films.json. Both start from Take, which renders a
 * place by its name into one shared target. TakeFilm renders the place once per shot, cuts a
 * moving window out of that still with Look for every picture, and dims the ends of the shot with
 * Darken. The sound, made by Music to the summed length of the shots, is written before the
 * pictures.
 */
#include <algorithm>
#include <cmath>
#include <filesystem>
#include <stdexcept>

#include "engine/json/Json.h"
#include "engine/scenery/SceneryParts.h"
#include "tools/content/Command.h"
#include "tools/content/LoadJson.h"
#include "tools/content/media/MediaFile.h"
#include "tools/content/scenery/PlaceShot.h"
#include "tools/content/scenery/Studio.h"
#include "tools/content/sound/Band.h"

using namespace engine;

namespace content {
namespace {

/// Takes the films and stills of look/films.json. A film looks around in one still of each place: drawing every picture of it would take
/// minutes where there is no graphics card.
class FilmMaker {
public:
    FilmMaker(const std::string& source, Renderer& draw)
        : places(LoadJson(source + "/look/places.json")),
          things(LoadJson(source + "/look/figures.json")),
          films(LoadJson(source + "/look/films.json")),
          sounds(SoundTables::Load(source + "/sound")),
          models(source),
          draw(draw) {}

    void Write(const std::string& output) {
        std::filesystem::create_directories(output + "/stills");
        const Target target = draw.CreateTarget(StillWidth, StillHeight);
        for (const Json& still : (*films)["stills"])
            TakeStill(target, still[1].Text(), Vec3Of(still[2]), output + "/stills/" + std::string(still[0].Text()) + ".jpg");
        for (const Json& film : (*films)["films"]) TakeFilm(target, film, output + "/" + std::string(film.Name()) + ".mp4");
        draw.Release(target);
    }

private:
    // Stills and films are both 16 to 9, so one target and one aspect serve them. A window of 0.6
    // of a still, 960 of 1600 pixels, is seen at its own size; a narrower one is enlarged.
    static constexpr int Width = 960, Height = 540, PerSecond = 20, StillWidth = 1600, StillHeight = 900;

    Pixels Take(Target target, std::string_view name, Vec3 aside = {}) const {
        const Json& place = (*places)[name];
        if (!place.IsObject()) throw std::runtime_error("look/films.json: there is no place " + std::string(name));
        return Photographed(
            draw, [&](Renderer& on) { return PlaceShot(on, models, place, *things).Take(target, float(StillWidth) / StillHeight, aside); });
    }

    void TakeStill(Target target, std::string_view place, Vec3 aside, const std::string& path) {
        constexpr int Quality = 3;  // 1 is the best
        MediaFile file(path, "mjpeg");
        const int picture = file.AddPictures("mjpeg", Quality, StillWidth, StillHeight, 1);
        file.Begin();
        file.Write(picture, Take(target, place, aside));
        file.End();
    }

    /// What is seen of a picture: its middle and width, in shares of the whole.
    struct Sight {
        float x, y, width;
        explicit Sight(const Json& list) : x(list[0].Float()), y(list[1].Float()), width(list[2].Float()) {}
        Sight(const Sight& from, const Sight& to, float share)
            : x(Lerp(from.x, to.x, share)), y(Lerp(from.y, to.y, share)), width(Lerp(from.width, to.width, share)) {}
    };

    void TakeFilm(Target target, const Json& film, const std::string& path) {
        constexpr int Quality = 4;  // 1 is the best
        double seconds = 0;
        for (const Json& shot : film["shots"]) seconds += shot[1].Double();
        MediaFile file(path, "mp4");
        const int pictures = file.AddPictures("mpeg4", Quality, Width, Height, PerSecond), sound = file.AddSound("aac", 1);
        file.Begin();
        file.Write(sound, Music(film["tune"], seconds));
        for (const Json& shot : film["shots"]) {
            const Pixels place = Take(target, shot[0].Text());
            // Rounded to the nearest picture: 2.53 seconds are 50.6 pictures, so 51.
            const int count = int(shot[1].Double() * PerSecond + 0.5);
            for (int i = 0; i < count; ++i) {
                // Divided by count - 1, so that the last picture of a shot stands at the second
                // sight and not just before it.
                const float share = float(i) / float(count - 1);
                // The curve starts and stops gently: a share of 0.25 becomes 0.0625 * 2.5 = 0.156,
                // while 0.5 stays 0.5.
                Pixels picture = Look(place, Sight(Sight(shot[2]), Sight(shot[3]), share * share * (3 - 2 * share)));
                Darken(picture, std::min(i, count - 1 - i));
                file.Write(pictures, picture);
            }
        }
        file.End();
    }

    static Pixels Look(const Pixels& place, const Sight& window) {
        Pixels seen(Width, Height);
        // Pixels of the still for one pixel of the film, the same both ways, so the height follows
        // from the width. With x 0.5 and width 0.6 the step is 1, and left is 800 - 480 = 320.
        const float step = window.width * float(place.width) / Width;
        const float left = window.x * float(place.width) - step * Width / 2, top = window.y * float(place.height) - step * Height / 2;
        for (int y = 0; y < Height; ++y) {
            // Half a pixel is added and taken off because samples lie at the centres of pixels.
            // The upper limit leaves a row below to blend with: of 900 rows, py ends at 898.999,
            // and int(py) + 1 is 899, the last.
            const float py = std::clamp(top + (float(y) + 0.5f) * step - 0.5f, 0.0f, float(place.height) - 1.001f);
            const uint8_t *above = place.At(0, int(py)), *below = place.At(0, int(py) + 1);
            const int fy = int((py - std::floor(py)) * 256);
            uint8_t* out = seen.At(0, y);
            for (int x = 0; x < Width; ++x, out += 4) {
                const float px = std::clamp(left + (float(x) + 0.5f) * step - 0.5f, 0.0f, float(place.width) - 1.001f);
                const int at = int(px) * 4, fx = int((px - float(int(px))) * 256);
                for (int c = 0; c < 4; ++c) {
                    // Weights are in 256ths and sum to 256 along each axis, so the result carries
                    // a factor of 65536, which the shift by 16 takes away: four neighbours of 255
                    // give 255 again.
                    const int up = above[at + c] * (256 - fx) + above[at + 4 + c] * fx;
                    const int down = below[at + c] * (256 - fx) + below[at + 4 + c] * fx;
                    out[c] = uint8_t((up * (256 - fy) + down * fy) >> 16);
                }
            }
        }
        return seen;
    }

    /// Shots begin and end in the dark. `fromEdge`: pictures to the nearer end.
    static void Darken(Pixels& picture, int fromEdge) {
        // 20 / 3 is 6 in whole numbers. The first and last pictures of a shot are black; 3
        // pictures from the end a value of 200 becomes 100, and from 6 on nothing changes.
        constexpr int Fade = PerSecond / 3;
        if (fromEdge >= Fade) return;
        for (uint8_t& value : picture.data) value = uint8_t(value * fromEdge / Fade);
    }

    Stereo Music(const Json& tune, double seconds) const {
        Stereo music = PlayTune(sounds, Tune(*sounds.music, tune), TuneEnd::Fades);
        music.Resize(Samples(seconds));
        const size_t fade = Samples(1.5), end = music.Frames();
        // If the music is shorter than the fade, `min` keeps the unsigned start from falling below
        // zero. 0.75 seconds before the end the factor is 0.5. The two sides of a frame lie next
        // to each other, hence 2 * i + side.
        for (size_t i = end - std::min(fade, end); i < end; ++i)
            for (const size_t side : {0, 1}) music.samples[2 * i + side] *= float(end - i) / float(fade);
        return music;
    }

    const Ptr<const Json> places, things, films;
    const SoundTables sounds;
    const ModelMaker models;
    Renderer& draw;
};

const Maker film("film",
                 {"look/films.json", "look/places.json", "look/figures.json", "look/poses.json", "data/models.json", "actiondata", "sound"},
                 [](const std::string& source, const std::string& output) {
                     InStudio([&](Renderer& draw) { FilmMaker(source, draw).Write(output); });
                 });

}  // namespace
}  // namespace content
