/*
 * Encodes a finished stereo sound as a Vorbis track in an Ogg file, tagged for looping if asked.
 */
#include "tools/content/sound/SoundFile.h"

#include "tools/content/media/MediaFile.h"

namespace content {

void WriteSound(const Stereo& sound, bool loops, const std::string& path) {
    constexpr int Quality = 4;  // of 10: about 100 kbit a second for a band
    MediaFile file(path, "ogg");
    const int track = file.AddSound("libvorbis", Quality);
    if (loops) {
        // The loop is the whole sound, from its first frame on.
        file.Tag(track, "LOOPSTART", 0);
        file.Tag(track, "LOOPLENGTH", int64_t(sound.Frames()));
    }
    file.Begin();
    file.Write(track, sound);
    file.End();
}

}  // namespace content
