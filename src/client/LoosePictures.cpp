#include <algorithm>
#include <functional>

#include "client/Client.h"
#include "content/ContentFiles.h"
#include "engine/base/Log.h"
#include "engine/ui/UISprite.h"

namespace game {
namespace {

/// The interface's own pictures, and those of things: these are many, and each is read when it is first shown.
class LoosePictures {
public:
    explicit LoosePictures(AtlasPages& p) : pages(p) { BringIn(); }

    /// Puts other pictures in the place of the old ones, if any has changed. Each login shuts what was downloaded and opens it again:
    /// pictures that were here before come back, for the pages have no room for many atlases.
    void LookAgain() {
        if (IsAsSeen(seen)) return;
        if (*UISprite::defaultAtlas)
            former.push_back({*UISprite::defaultAtlas, std::move(seen)});  // what is on the screen is drawn from it
        seen.clear();
        const auto known = std::ranges::find_if(former, [](const Former& one) { return IsAsSeen(one.seen); });
        if (known == former.end()) return BringIn();
        *UISprite::defaultAtlas = known->atlas;
        seen = std::move(known->seen);
        former.erase(known);
    }

private:
    using Bytes = std::optional<std::string>;
    using Sums = Dict<String, size_t>;  // of files, by their paths
    struct Former {
        Ptr<Atlas> atlas;
        Sums seen;
    };
    static size_t Sum(const Bytes& file) { return file ? std::hash<std::string>()(*file) : 0; }
    static bool IsAsSeen(const Sums& files) {
        for (const auto& [path, sum] : files)
            if (Sum(ContentFiles::Read(path)) != sum) return false;
        return true;
    }

    Bytes Read(const String& path) {
        Bytes file = ContentFiles::Read(path);
        seen[path] = Sum(file);
        return file;
    }
    Pixels ReadPicture(const String& path) {
        const Bytes file = Read(path);
        return file ? DecodePicture(reinterpret_cast<const uint8_t*>(file->data()), file->size()) : Pixels();
    }

    void BringIn() {
        const Bytes text = Read("look/look.json");
        String error;
        const Ptr<const Json> description = text ? Json::Parse(*text, &error) : nullptr;
        if (!description) return LogError("look/look.json: " + (text ? error : String("there is none")));
        std::vector<Pixels> sheets;
        for (const Json& sheet : (*description)["pages"]) {
            sheets.push_back(ReadPicture("look/" + std::string(sheet.Text())));
            if (sheets.back().width == 0) return LogError("look/" + std::string(sheet.Text()) + " is missing or damaged");
        }
        const Ptr<Atlas> look = Atlas::Read("look", *description, std::move(sheets));
        if (!look) return;
        look->Upload(pages);
        const Ptr<const Json> names = ContentFiles::ReadJson("picture/names.json");
        look->SetMore([this, names](std::string_view sprite) {
            const std::string_view other = names ? (*names)[sprite].Text(sprite) : sprite;
            return other.find('/') == other.npos ? ReadPicture("picture/item/" + std::string(other) + ".png") : Pixels();
        }, {84, 84});
        *UISprite::defaultAtlas = look;
    }

    AtlasPages& pages;
    Sums seen;  // what was read for the atlas that is shown
    std::vector<Former> former;
};

const StartupHook loose(-800, "pictures", [](Client& client) {
    static std::unique_ptr<LoosePictures> pictures;  // as long as the atlas, which asks it for more
    pictures = std::make_unique<LoosePictures>(client.App().Pages());
    ContentFiles::whenChanged.Add([] { pictures->LookAgain(); });
});

}  // namespace
}  // namespace game
