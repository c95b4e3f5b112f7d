#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/Pixels.h"
#include "tools/content/sound/Blocks.h"

namespace content {

/// A file of sound, pictures, or both, while it is written: first its tracks, then Begin, their contents, and End. What goes wrong is
/// thrown.
///
/// The same contents give the same file.
class MediaFile {
public:
    /// Formats and encoders by the media library's own names, qualities on the encoder's own scale.
    MediaFile(const std::string& path, const char* format);
    ~MediaFile();

    int AddSound(const char* encoder, int quality);
    int AddPictures(const char* encoder, int quality, int width, int height, int perSecond);
    void Tag(int track, const char* name, int64_t value);

    void Begin();
    void Write(int track, const Stereo& wholeSound);
    void Write(int track, const engine::Pixels& nextPicture);
    void End();

private:
    struct Track;
    int Open(std::unique_ptr<Track> track, const char* encoder, int quality);
    void Drain(Track& track);

    const std::string path;
    struct File;
    std::unique_ptr<File> file;
    std::vector<std::unique_ptr<Track>> tracks;
};

}  // namespace content
