#include <cctype>

#include "engine/json/Json.h"
#include "tools/content/Command.h"
#include "tools/content/layout/Builder.h"

using namespace engine;

namespace content {
namespace {

constexpr int SmallestLetters = 18;  // on a phone nobody reads less
constexpr int HighestSheet = 640;    // so that its strings and corners are seen

/// "code.campview.3": what players would see if nobody had looked it up.
bool IsKey(std::string_view text) {
    size_t points = 0;
    for (size_t i = 0; i < text.size(); ++i) {
        const auto c = static_cast<unsigned char>(text[i]);
        if (c == '.' && i && i + 1 < text.size() && text[i - 1] != '.') ++points;
        else if (!std::isalnum(c) && c != '_') return false;
    }
    return points >= 1 && std::isalpha(static_cast<unsigned char>(text[0]));
}

/// Signs, pictures and words that were left no room: most lie on a plate that keeps too much for its edges.
const char* MissingSide(const std::string& path, std::string_view name, const Json& component) {
    if (path == "ui/prefab/YardName" && name == "Plate") return nullptr;                    // grows with the name on it
    if (path.starts_with("ui/prefab/UITutorialDialog_") && name == "tail") return nullptr;  // seen in a mirror
    const std::string_view type = component["type"].Text();
    if (type != "UISprite" && type != "UITexture" && type != "UILabel") return nullptr;
    for (const char* side : {"width", "height"})
        if (component[side].Int(1) <= 0) return side;
    return nullptr;
}

struct Reader {
    const std::string& path;
    std::vector<std::string>& faults;

    void Look(const Json& object) {
        const std::string name(object["name"].Text());
        const auto fault = [&](const std::string& what) { faults.push_back(path + ": " + name + ": " + what); };
        for (const Json& component : object["components"]) {
            if (const int height = component["height"].Int(); name == "Sheet" && height > HighestSheet)
                fault("the sheet is " + std::to_string(height) + " high, and " + std::to_string(HighestSheet) +
                      " fit: let its list scroll");
            if (const char* side = MissingSide(path, name, component)) fault(std::string("has no ") + side + ", so nobody sees it");
            if (component["type"].Text() != "UILabel") continue;
            if (const int size = component["fontSize"].Int(SmallestLetters); size < SmallestLetters)
                fault("letters of " + std::to_string(size) + ": below " + std::to_string(SmallestLetters) + " nobody reads them");
            if (const std::string_view text = component["text"].Text(); IsKey(text))
                fault("players would read the key " + std::string(text));
        }
        for (const Json& child : object["children"]) Look(child);
    }
};

const Checker legible("legible", [](const std::string& source) {
    std::vector<std::string> faults;
    for (const auto& [path, text] : CompileLayouts(source).templates)
        if (const Ptr<const Json> made = Json::Parse(text)) Reader{path, faults}.Look(*made);
    return faults;
});

}  // namespace
}  // namespace content
