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

    /// Puts other pictures in the place of the old ones, if any has changed.
    void LookAgain() {
        for (const auto& [path, bytes] : seen) {
            if (Sum(ContentFiles::Read(path)) == bytes) continue;
            if (*UISprite::defaultAtlas) former.push_back(*UISprite::defaultAtlas);  // what is still on the screen is drawn from it
            seen.clear();
            BringIn();
            return;
        }
    }

private:
    using Bytes = std::optional<std::string>;
    static size_t Sum(const Bytes& file) { return file ? std::hash<std::string>()(*file) : 0; }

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
    Dict<String, size_t> seen;  // what was read, and what it held
    std::vector<Ptr<Atlas>> former;
};

const StartupHook loose(-800, "pictures", [](Client& client) {
    static std::unique_ptr<LoosePictures> pictures;  // as long as the atlas, which asks it for more
    pictures = std::make_unique<LoosePictures>(client.App().Pages());
    ContentFiles::whenChanged.Add([] { pictures->LookAgain(); });
});

}  // namespace
}  // namespace game
