/*
 * Makes effect templates from the recipes in effects.json. MakeEffectTemplates first makes the
 * effects that the book names, then reads the action data and asks for each effect path found
 * there. EffectMaker picks a recipe, writes its parts as components on a root or on children, and
 * fills in the colours of the element that the path contains. An effect may name others of its
 * element; these are noted while it is written and made after it.
 */
#include "tools/content/made/EffectTemplates.h"

#include <filesystem>
#include <stdexcept>
#include <utility>
#include <vector>

#include "engine/json/Json.h"
#include "tools/content/LoadJson.h"

namespace content {
namespace {

using engine::Json;
using engine::JsonWriter;

/// The element in "Effect/Fire/fire_burst", in lower case.
std::string ElementOf(std::string_view path) {
    // The element lies between the first and the second slash: here from is 7 and the next slash
    // is at 11, which gives "Fire". Without a slash npos + 1 wraps to 0 and the whole path is
    // taken.
    const size_t from = path.find('/') + 1;
    std::string element(path.substr(from, path.find('/', from) - from));
    for (char& c : element) c = char(std::tolower(static_cast<unsigned char>(c)));
    return element;
}

/// What an effect is for decides its recipe where its name doesn't.
class EffectMaker {
public:
    EffectMaker(const Json& book, MadeTemplates& made) : _book(book), _made(made) {}

    void MakeNamed() {
        // Runs before MakeFor, which leaves what is already made alone, so a named recipe wins
        // over a guess from the name. It also replaces an effect that an earlier one has brought
        // in by reference.
        for (const Json& recipe : _book["named"]) Make(recipe.Name(), recipe.Text());
    }
    void MakeFor(std::string_view path, const char* use) {
        // The first use met for a path decides; later ones end here, as do empty paths.
        if (path.empty() || _made.contains(std::string(path))) return;
        // last is what follows the first underscore: "burst" for "fire_burst", "big_burst" for
        // "fire_big_burst". A name without an underscore is taken whole.
        const std::string_view name = path.substr(path.rfind('/') + 1), last = name.substr(name.find('_') + 1);
        const Json& alike = _book["alike"][last];
        const std::string_view recipe = alike.IsText() ? alike.Text() : last;
        // The name is tried first, or what "alike" puts in its place; the use decides when there
        // is no such recipe.
        Make(path, _book["recipes"].Has(recipe) ? recipe : _book["uses"][use].Text());
    }

private:
    void Make(std::string_view path, std::string_view recipe) {
        const Json& parts = _book["recipes"][recipe];
        if (parts.size() == 0) throw std::runtime_error("effects.json has no recipe \"" + std::string(recipe) + "\"");
        _path = path;
        const std::string element = ElementOf(path);
        _colors = &_book["elements"][element.c_str()];
        // The common colours replace a missing element as a whole. They don't fill in single
        // colours that an element lacks.
        if (_colors->IsNull()) _colors = &_book["elements"]["common"];
        _out = JsonWriter();
        _out.BeginObject().Name("name").Text(path.substr(path.rfind('/') + 1));
        // What has a place of its own stands on a child.
        _out.Name("components").BeginList();
        for (const Json& part : parts)
            if (StandsOnRoot(parts, part)) AddComponent(part);
        _out.EndList().Name("children").BeginList();
        int number = -1;
        for (const Json& part : parts) {
            // Counts the parts on the root too, so a nameless child is called after its place in
            // the recipe: if the first part stands on the root, the second becomes "Part1".
            ++number;
            if (StandsOnRoot(parts, part)) continue;
            const std::string name(part["name"].Text());  // by which the game finds it
            _out.BeginObject().Name("name").Text(name.empty() ? "Part" + std::to_string(number) : name);
            if (part.Has("at")) Copy(part["at"], "position");
            _out.Name("components").BeginList();
            AddComponent(part);
            _out.EndList().EndObject();
        }
        _out.EndList().EndObject();
        // Stored before the effects it names are made, so two effects that name each other don't
        // call Make for ever.
        _made[std::string(path)] = _out.Take();
        // The nested Make overwrites _path, _colors and _out, so it may run only now that this
        // effect is finished. The exchange empties _wanted, so that the nested call collects its
        // own names while this loop goes through the old ones.
        for (const std::string& name : std::exchange(_wanted, {}))
            if (const std::string other = ElementPath(path, name); !_made.contains(other)) Make(other, name);
    }
    /// One of each class.
    static bool StandsOnRoot(const Json& parts, const Json& part) {
        // A part with a place goes on a child and doesn't take up its class on the root. Of the
        // others the first of each type stays on the root, and a second one gets a child.
        if (part.Has("at")) return false;
        for (const Json& earlier : parts) {
            if (&earlier == &part) break;
            if (earlier["type"].Text() == part["type"].Text() && !earlier.Has("at")) return false;
        }
        return true;
    }
    void AddComponent(const Json& part) {
        _out.BeginObject();
        // "at" and "name" belong to the child node and not to the component.
        for (const Json& member : part)
            if (member.Name() != "at" && member.Name() != "name") Copy(member, member.Name());
        _out.EndObject();
    }
    void Copy(const Json& value, std::string_view name) {
        if (!name.empty()) _out.Name(name);
        switch (value.GetKind()) {
            case Json::Kind::Null:
                _out.Null();
                break;
            case Json::Kind::Bool:
                _out.Bool(value.Bool());
                break;
            case Json::Kind::Int:
                _out.Int(value.Int64());
                break;
            case Json::Kind::Double:
                _out.Double(value.Double());
                break;
            case Json::Kind::Text:
                // Copy goes through lists and objects, so a reference or a colour is resolved at
                // whatever depth it stands.
                _out.Text(Resolved(value.Text()));
                break;
            case Json::Kind::List:
                _out.BeginList();
                for (const Json& item : value) Copy(item, {});
                _out.EndList();
                break;
            case Json::Kind::Object:
                _out.BeginObject();
                for (const Json& item : value) Copy(item, item.Name());
                _out.EndObject();
                break;
        }
    }
    /// "Effect/Fire/fire_burst" beside any effect of fire.
    static std::string ElementPath(std::string_view path, std::string_view name) {
        return std::string(path.substr(0, path.rfind('/') + 1)) + ElementOf(path) + "_" + std::string(name);
    }
    /// "@burst" is another effect of the same element, "$main80" is the element's main colour, half clear.
    std::string Resolved(std::string_view text) {
        if (text.starts_with('@')) {
            _wanted.emplace_back(text.substr(1));
            return ElementPath(_path, text.substr(1));
        }
        if (!text.starts_with('$')) return std::string(text);
        // The first colour whose name begins the text wins, and the rest is appended: with main as
        // "ff8800", "$main80" becomes "ff880080". A colour whose name begins another's must
        // therefore stand after it, or "$mainDark" would be read as main followed by "Dark".
        for (const Json& color : *_colors)
            if (text.substr(1).starts_with(color.Name()))
                return std::string(color.Text()) + std::string(text.substr(1 + color.Name().size()));
        throw std::runtime_error("effects.json has no colour \"" + std::string(text) + "\"");
    }

    const Json& _book;
    MadeTemplates& _made;
    const Json* _colors = nullptr;
    std::string_view _path;
    std::vector<std::string> _wanted;  // effects that this one names
    JsonWriter _out;
};

const char* UseOf(std::string_view kind, const Json& arg) {
    if (kind == "FireProjectile") return "projectile";
    if (kind == "CreateAoE") return "area";
    // A loop comes before a bone: an effect with both is a "loop".
    return arg["loop"].Bool() ? "loop" : arg["boneName"].Text().empty() ? "cast" : "weapon";
}

}  // namespace

void MakeEffectTemplates(const std::string& source, MadeTemplates& made) {
    if (!std::filesystem::exists(source + "/look/effects.json")) return;  // a world without effects
    const engine::Ptr<const Json> book = LoadJson(source + "/look/effects.json");
    // Collected apart, so that _made.contains sees effects alone; merge then keeps what made
    // already has under the same path.
    MadeTemplates effects;
    EffectMaker maker(*book, effects);
    maker.MakeNamed();
    for (const auto& file : std::filesystem::directory_iterator(source + "/actiondata")) {
        const engine::Ptr<const Json> data = LoadJson(file.path().string());
        for (const Json& entry : (*data)["datas"]) {
            const Json& arg = entry["value"];
            // Kinds of action differ in their fields; a path that is absent here arrives empty and
            // MakeFor passes over it.
            maker.MakeFor(arg["effectPath"].Text(), "hit");
            maker.MakeFor(arg["selfEffectPath"].Text(), "hit");
            maker.MakeFor(arg["targetEffectResourcePath"].Text(), "loop");
            maker.MakeFor(arg["explosionResourcePath"].Text(), "hit");
            maker.MakeFor(arg["aoe"]["resourcePath"].Text(), "area");
            maker.MakeFor(arg["summon"]["effectPath"].Text(), "cast");
            maker.MakeFor(arg["resourcePath"].Text(), UseOf(entry["type"].Text(), arg));
        }
    }
    made.merge(effects);
}

}  // namespace content
