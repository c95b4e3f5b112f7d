/*
 * Hands out the table that has been set for music or ambience, or else one that answers every
 * question with null, 0, false or an empty list, so callers needn't check for a missing table.
 */
#include "data/BackgroundSoundTable.h"

namespace game {
namespace {

struct NullMusicTable final : IMusicTable {
    Ptr<AudioClip> GetSound(CategoryType, int32_t, const Ptr<AudioClip>&) override { return nullptr; }
    float GetVolume(CategoryType, int32_t, const Ptr<AudioClip>&) override { return 0; }
    bool IsLoopSound(CategoryType, int32_t) override { return false; }
    bool IsNonMusic(CategoryType, int32_t) override { return false; }
};
struct NullAmbienceTable final : IAmbienceTable {
    Ptr<AudioClip> GetSound(CategoryType, int32_t, const Ptr<AudioClip>&) override { return nullptr; }
    float GetVolume(CategoryType, int32_t, const Ptr<AudioClip>&) override { return 0; }
    bool IsLoopSound(CategoryType, int32_t) override { return false; }
    List<GameObject*> Get3DAmbience(CategoryType) override { return Empty; }
};

}  // namespace

IMusicTable& BackgroundSoundTables::Music() {
    // The pointer is looked at on each call, so a table set later takes over at once. Ask again
    // rather than keep the reference, which may end with the table it came from.
    static NullMusicTable none;
    return music ? *music : none;
}
IAmbienceTable& BackgroundSoundTables::Ambience() {
    static NullAmbienceTable none;
    return ambience ? *ambience : none;
}

}  // namespace game
