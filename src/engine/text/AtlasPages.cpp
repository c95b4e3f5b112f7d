/*
 * Packs pictures into a few large textures and tells where each one landed. A page is cut from top
 * to bottom into strips, and a strip is filled from left to right with pictures of similar height.
 * Insert gets its room from FindStrip, which joins a fitting strip or has MakeStrip clear old
 * ones, and then uploads the picture. A cleared strip gets a new filling number, so that older
 * places no longer match it.
 */
#include "engine/text/AtlasPages.h"

#include "engine/render/Renderer.h"

#include <algorithm>

namespace engine {

constexpr int64_t IdleFrames = 600;  // after which room is taken back rather than a new page opened

AtlasPages::~AtlasPages() {
    for (const Page& page : pages) renderer.Release(page.texture);
}

AtlasPages::Place AtlasPages::Insert(const Pixels& picture, Keep keep) {
    // A border, so that neighbours don't shine in: empty around glyphs; pictures may be stretched, so their edges go on.
    const int w = picture.width + 2, h = picture.height + 2;
    if (picture.width <= 0 || picture.height <= 0 || w > width || h > height) return {};
    Strip* strip = FindStrip(w, h, keep);
    if (!strip) return {};

    bordered.width = w;
    bordered.height = h;
    bordered.data.assign(size_t(w) * size_t(h) * 4, 0);
    for (int y = 0; y < picture.height; ++y) std::copy_n(picture.At(0, y), size_t(picture.width) * 4, bordered.At(1, y + 1));
    if (keep != Keep::WhileUsed) {
        for (int y = 1; y <= picture.height; ++y) {
            std::copy_n(bordered.At(1, y), 4, bordered.At(0, y));
            std::copy_n(bordered.At(w - 2, y), 4, bordered.At(w - 1, y));
        }
        // Rows come after columns and at full width, so that the corners are filled too.
        std::copy_n(bordered.At(0, 1), size_t(w) * 4, bordered.At(0, 0));
        std::copy_n(bordered.At(0, h - 2), size_t(w) * 4, bordered.At(0, h - 1));
    }
    const Texture texture = pages[strip->page].texture;
    renderer.UpdateTexture(texture, strip->filled, strip->y, bordered);

    const Rect place{float(strip->filled + 1), float(strip->y + 1), float(picture.width), float(picture.height)};
    strip->filled += w;
    // A later Insert in this frame can't clear the strip now.
    strip->used = frame;
    strip->kept += keep == Keep::UntilRemoved;
    strip->goesLast = keep == Keep::WhileThereIsRoom;
    return {texture, place, {uint32_t(strip - strips.data()), strip->filling}};
}

void AtlasPages::Remove(const Place& place) {
    if (!place.texture) return;
    Strip& strip = strips[place.strip.number];
    // A single picture's room isn't filled again: the strip becomes empty as a whole when its last
    // kept picture leaves.
    if (strip.filling != place.strip.filling || --strip.kept > 0) return;
    strip.filling = ++fillings;
    strip.filled = 0;
    strip.used = -1;
}

bool AtlasPages::Use(AtlasStrip used) {
    if (!Has(used)) return false;
    strips[used.number].used = frame;
    return true;
}

AtlasPages::Strip* AtlasPages::FindStrip(int w, int h, Keep keep) {
    // The lowest strip of the same kind wins, if it isn't much too high: for h = 32, heights from
    // 32 to 40 do; for h = 12, from 12 to 16.
    Strip* best = nullptr;
    for (Strip& strip : strips)
        if (strip.used >= 0 && (strip.kept > 0) == (keep == Keep::UntilRemoved) && strip.goesLast == (keep == Keep::WhileThereIsRoom) &&
            strip.height >= h && strip.height <= h + std::max(h / 4, 4) && strip.filled + w <= width &&
            (!best || strip.height < best->height))
            best = &strip;
    if (best) return best;
    // 13 becomes 16, but never more than a page, or even an empty page would have no room.
    const int rounded = std::min((h + 3) / 4 * 4, height);
    if (Strip* made = MakeStrip(rounded, frame - IdleFrames)) return made;
    if (int(pages.size()) < mostPages) {
        const auto page = uint16_t(pages.size());
        Pixels room;  // without data
        room.width = width;
        room.height = height;
        pages.push_back({renderer.CreateTexture(room), {}});
        pages.back().strips.push_back(NewStrip(page, 0, height));
        return MakeStrip(rounded, 0);
    }
    // All pages are open: whatever this frame hasn't used may go, and strips that go last only if
    // that isn't enough.
    Strip* made = MakeStrip(rounded, frame);
    return made ? made : MakeStrip(rounded, frame, true);
}

uint32_t AtlasPages::NewStrip(uint16_t page, int y, int stripHeight) {
    const Strip strip{++fillings, page, y, stripHeight};
    if (spare.empty()) {
        strips.push_back(strip);
        return uint32_t(strips.size()) - 1;
    }
    const uint32_t number = spare.back();
    spare.pop_back();
    strips[number] = strip;
    return number;
}

/// Out of neighbouring strips that are empty or were last used before a frame: those that were used longest ago.
AtlasPages::Strip* AtlasPages::MakeStrip(int wanted, int64_t usedBefore, bool takesAll) {
    // Tries a run of strips from each start, just long enough for the wanted height. A run is as
    // old as its latest use; the oldest wins, then the lowest. For 32 out of two empty strips of
    // 20, both go, and the 8 left over become an empty strip.
    Page* bestPage = nullptr;
    size_t bestFirst = 0, bestEnd = 0;
    int64_t bestUsed = 0;
    int bestHeight = 0;
    for (Page& page : pages) {
        for (size_t first = 0; first < page.strips.size(); ++first) {
            int64_t used = -1;
            int sum = 0;
            size_t end = first;
            for (; end < page.strips.size() && sum < wanted; ++end) {
                const Strip& strip = strips[page.strips[end]];
                // In the first frames the limit would be negative; at 0 it still lets empty strips
                // through, whose frame is -1.
                if (strip.kept > 0 || (strip.goesLast && !takesAll) || strip.used >= std::max<int64_t>(usedBefore, 0)) break;
                used = std::max(used, strip.used);
                sum += strip.height;
            }
            if (sum < wanted || (bestPage && (used > bestUsed || (used == bestUsed && sum >= bestHeight)))) continue;
            bestPage = &page;
            bestFirst = first;
            bestEnd = end;
            bestUsed = used;
            bestHeight = sum;
        }
    }
    if (!bestPage) return nullptr;
    auto& list = bestPage->strips;
    const auto pageNumber = uint16_t(bestPage - pages.data());
    const int y = strips[list[bestFirst]].y;
    for (size_t i = bestFirst; i < bestEnd; ++i) {
        // With height 0 and a new filling, the number matches no old place while it is spare.
        strips[list[i]] = {++fillings, pageNumber, 0, 0};
        spare.push_back(list[i]);
    }
    list.erase(list.begin() + ptrdiff_t(bestFirst), list.begin() + ptrdiff_t(bestEnd));
    const uint32_t made = NewStrip(pageNumber, y, wanted);
    list.insert(list.begin() + ptrdiff_t(bestFirst), made);
    if (bestHeight > wanted) {
        const uint32_t rest = NewStrip(pageNumber, y + wanted, bestHeight - wanted);
        list.insert(list.begin() + ptrdiff_t(bestFirst) + 1, rest);
    }
    // Taken only now, as NewStrip may move the whole vector.
    return &strips[made];
}

}  // namespace engine
