#pragma once

#include "core/Game.h"
#include "data/SoundCategory.h"
#include "engine/audio/AudioClip.h"
#include "engine/base/List.h"

namespace engine {
class GameObject;
}

namespace game {

struct BackgroundSoundTableBase {
    using CategoryType = SoundCategory;
};

/// Which music belongs to a category. Sub type -1 is any.
class IMusicTable {
public:
    using CategoryType = BackgroundSoundTableBase::CategoryType;
    virtual ~IMusicTable() = default;
    /// The clip to play next in the category, after `current` (which may be null). Null: none.
    virtual Ptr<AudioClip> GetSound(CategoryType type, int32_t subType, const Ptr<AudioClip>& current) = 0;
    virtual float GetVolume(CategoryType type, int32_t subType, const Ptr<AudioClip>& clip) = 0;
    virtual bool IsLoopSound(CategoryType type, int32_t subType) = 0;  // another clip follows when one ends
    virtual bool IsNonMusic(CategoryType type, int32_t subType) = 0;
    virtual bool LoopsCurOne(CategoryType, int32_t) { return false; }  // the clip that follows is the same again
};

/// Which ambience belongs to a category: one without a place, and objects with sounds at places.
class IAmbienceTable {
public:
    using CategoryType = BackgroundSoundTableBase::CategoryType;
    virtual ~IAmbienceTable() = default;
    virtual Ptr<AudioClip> GetSound(CategoryType type, int32_t subType, const Ptr<AudioClip>& current) = 0;
    virtual float GetVolume(CategoryType type, int32_t subType, const Ptr<AudioClip>& clip) = 0;
    virtual bool IsLoopSound(CategoryType type, int32_t subType) = 0;
    virtual List<GameObject*> Get3DAmbience(CategoryType type) = 0;  // new ones, which are the caller's
};

/// The tables that the background sound is chosen from. Until somebody brings them in they are empty, and what plays goes on.
struct BackgroundSoundTables {
    static IMusicTable& Music();
    static IAmbienceTable& Ambience();
    static inline Ptr<IMusicTable> music;
    static inline Ptr<IAmbienceTable> ambience;
};

}  // namespace game
