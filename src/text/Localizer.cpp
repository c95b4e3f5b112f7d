/*
 * Keeps the texts in one dictionary under simplified keys and turns a key into the text to show.
 * AddTable fills the dictionary and Clear empties it, and both raise the version. LT looks a key
 * up, puts in the support address, resolves colour names and, in Korean, picks the particles last.
 * RefreshAllLabels makes the labels of all scenes look up their texts again, then raises an event.
 */
#include "text/Localizer.h"

#include "core/GlobalSaveData.h"
#include "core/SystemLanguageUtil.h"
#include "data/tables/ColorTable.h"
#include "engine/app/Application.h"
#include "engine/base/LetterCase.h"
#include "engine/base/Log.h"
#include "engine/json/Json.h"
#include "engine/object/Event.h"
#include "engine/record/Type.h"
#include "text/KoreanUtil.h"
#include "text/UILabelLocalString.h"

namespace game {
namespace {

Dict<String, String> texts;
uint32_t version = 0;

constexpr std::string_view SupportAddress = "[HelpMail_ServerRegion]";

void ReplaceAll(std::string& text, std::string_view what, std::string_view with) {
    // Goes on behind the inserted text, so a replacement that contains `what` doesn't loop
    // forever.
    for (size_t at = 0; (at = text.find(what, at)) != text.npos; at += with.size()) text.replace(at, what.size(), with);
}

/// Keys are written with and without the ".cs" of older tables, and in any case.
String Plain(std::string_view key) {
    std::string plain = Lower(key);
    // Erases three of the four characters and leaves one point: "code.Popup.cs.3" becomes
    // "code.popup.3".
    if (const size_t at = plain.find(".cs."); at != plain.npos) plain.erase(at, 3);
    return plain;
}

/// A name in any case, or a number.
ColorType ColorNamed(std::string_view name) {
    const EnumType& colors = *EnumNames(static_cast<const ColorType*>(nullptr));
    int32_t color = -1;
    // The exact name or number is tried first, and only then each name regardless of case. An
    // unknown name gives -1.
    if (colors.Parse(name, color)) return ColorType(color);
    for (const EnumType::Name& known : colors.names)
        if (Lower(known.name) == Lower(name)) return ColorType(known.value);
    return ColorType(-1);
}

}  // namespace

String Localizer::LT(std::string_view key, bool replaceJosa) {
    String text = Localize(key);
    if (text.find('[') != text.npos) {
        if (text.find(SupportAddress) != text.npos) {
            const String region = GlobalSaveData::Instance().RegionId();
            const String own = "CsMailAddress." + (region.empty() ? String("kr") : region), everybodys = "CsMailAddress.default";
            // The region's own address is preferred, then the default one. With neither, Localize
            // returns the region's key, and that is shown.
            ReplaceAll(text, SupportAddress, Localize(Contains(own) || !Contains(everybodys) ? own : everybodys).View());
        }
        text = ResolveColors(text.View());
    }
    return LocalString(text, replaceJosa);
}

String Localizer::LTTransformKey(std::string_view key, const Func<String(const String&)>& transform) {
    // The particles wait until after the transform, because what it puts in, such as a name,
    // decides their form.
    return LocalString(transform(LT(key, false)));
}

String Localizer::LocalString(const String& text, bool replaceJosa) {
    return replaceJosa && CurLanguage() == SystemLanguageId::Korean ? ReplaceKoreanJosa(text) : text;
}

String Localizer::ReplaceKoreanJosa(const String& text) { return KoreanUtil::ReplaceJosa(text.View()); }

String Localizer::Localize(std::string_view key) {
    const String* found = texts.Find(Plain(key));
    // A missing or empty text gives the key back as it was passed, not in its simplified form.
    return found && !found->empty() ? *found : String(key);
}

// Builds a label's key from the names of the objects above it, up to and including `root`, or to
// the top if `root` is null. "Title" under the root "Popup(Clone)" gives "ui.popup.title".
String Localizer::GetLocalKey(const GameObject* root, const GameObject& object) {
    std::string path = object.Name();
    for (const GameObject* above = object.Parent(); above; above = above->Parent()) {
        const std::string name = Lower(above->Name());
        // What only holds a screen's place doesn't name it.
        if (name.starts_with("anchor") || name.starts_with("camera") || name.starts_with("ui root")) continue;
        path = name + "." + path;
        if (above == root) break;
    }
    path = Lower(path);
    ReplaceAll(path, "/", ".");
    if (path.starts_with('.')) path.erase(0, 1);
    constexpr std::string_view Copy = "(clone)";
    for (size_t at; (at = path.find(Copy)) != path.npos;) path.erase(at, Copy.size());
    return "ui." + path;
}

bool Localizer::Contains(std::string_view key) { return texts.Contains(Plain(key)); }

String Localizer::ColorHex(std::string_view name) { return ColorTable::GetColorHexRGB(ColorNamed(name)); }

String Localizer::ResolveColors(std::string_view text) {
    std::string out;
    size_t copied = 0;
    for (size_t at = text.find("[$"); at != text.npos; at = text.find("[$", copied)) {
        const size_t end = text.find(']', at);
        // A colour mark without its "]" ends the search, and the rest is kept as it stands.
        if (end == text.npos) break;
        out.append(text.substr(copied, at - copied)).append("[").append(ColorHex(text.substr(at + 2, end - at - 2))).append("]");
        // The search goes on behind the mark, so the colour just written isn't scanned again.
        copied = end + 1;
    }
    return copied ? String(out.append(text.substr(copied))) : String(text);
}

bool Localizer::AddTable(std::string_view text) {
    String error;
    const Ptr<const Json> json = Json::Parse(text, &error);
    if (!json) {
        LogError("a text table can't be read: " + error);
        return false;
    }
    // Raised only after the table has been parsed; a broken one changes neither the texts nor the
    // version.
    ++version;
    for (const Json& entry : *json) {
        // A table is either an object of keys and texts or a list of entries with "key" and
        // "value". A key that is there already gets the later text.
        if (json->IsObject()) texts[Plain(entry.Name())] = entry.Text();
        else texts[Plain(entry["key"].Text())] = entry["value"].Text();
    }
    return true;
}

void Localizer::Clear() {
    ++version;
    texts.clear();
}

uint32_t Localizer::Version() { return version; }

void Localizer::RefreshAllLabels() {
    // All labels are gathered before the first one changes, so the walk over the objects is over
    // by then.
    std::vector<UILabelLocalString*> labels;
    for (const auto& scene : Application::Instance()->GetWorld().Scenes())
        for (const auto& root : scene->Roots()) root->GetAllInChildren(labels, true);
    for (UILabelLocalString* label : labels) label->Localize();
    // Raised after the last label, so listeners find them all in their new texts.
    LabelsRefreshed()();
}

Event<>& Localizer::LabelsRefreshed() {
    // Made on the first call, so a listener can be added even while other statics are still being
    // set up.
    static Event<> event;
    return event;
}

}  // namespace game
