#pragma once

#include <vector>

#include "engine/base/Pixels.h"
#include "engine/ui/Atlas.h"

namespace content {
using namespace engine;

/// Collects pictures and lays them out on as few pages as they need.
class AtlasPages {
public:
    explicit AtlasPages(int pageSize = 2048) : pageSize(pageSize) {}

    /// Of `sprite`, name, size, border, bleed and whole count; its place is found later. `size` 0: one unit a pixel.
    /// Rare ones are laid after all others, so that what is often seen together shares the first page.
    void Add(AtlasSprite sprite, Pixels picture, bool rare = false);
    /// `<folder>/<name>.json` and its pages beside it. Throws when something can't be written or doesn't fit on a page.
    void Write(const String& folder, const String& name);

private:
    struct Entry {
        AtlasSprite sprite;
        Pixels picture;
        bool rare;
    };
    int pageSize;
    std::vector<Entry> entries;
};

}  // namespace content
