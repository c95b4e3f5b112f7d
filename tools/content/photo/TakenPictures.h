#pragma once

#include <source_location>

#include "engine/base/Func.h"
#include "engine/base/Pixels.h"
#include "tools/content/Digest.h"

namespace content {

/// Pictures that were taken before. A maker begins anew when any of its inputs has changed, and most of what it photographs still looks as
/// it did: a new gesture of one hero is no reason to take all others again.
struct TakenPictures {
    static inline std::string folder;  // empty: none are kept

    /// `subject` is all that the picture shows. It is also taken again when the code of the file that asks has changed.
    static engine::Pixels Take(Digest& subject, const engine::Func<engine::Pixels()>& take,
                               std::source_location place = std::source_location::current());
};

}  // namespace content
