/*
 * Builds the templates into a temporary folder, instantiates them and reports what their
 * components hold that doesn't exist: colours, signs, other templates, and chains that run in a
 * circle. The checker at the end runs the template maker, turns its log into faults and gives each
 * file to TemplateChecker::Check. That one reads through Find, which caches, and walks the values
 * with ForEachValue. Faults gather in one list that the checker owns; those of Parts are fetched
 * after the last template.
 */
#include <unistd.h>

#include <algorithm>
#include <filesystem>
#include <map>

#include "data/tables/ColorTable.h"
#include "engine/base/Log.h"
#include "engine/object/Members.h"
#include "engine/object/Template.h"
#include "engine/object/World.h"
#include "tools/content/Command.h"
#include "tools/content/layout/Parts.h"
#include "tools/content/layout/Vocabulary.h"
#include "ui/UISource.h"

using namespace engine;

namespace content {
namespace {

namespace fs = std::filesystem;

/// Hands every single value to `call`, those inside records and lists too.
template <class F>
void ForEachValue(const Type& type, const void* value, const F& call) {
    // Lists and records are only passed through, and `call` gets the leaves. A string inside a
    // list of records is reached by three steps: list, record, member.
    if (type.kind == Kind::List) {
        for (size_t i = 0, count = type.list->size(value); i < count; ++i)
            ForEachValue(*type.element, type.list->at(const_cast<void*>(value), i), call);
    } else if (type.kind == Kind::Record || type.kind == Kind::RecordPtr) {
        // A RecordPtr may be null, and then the loop below ends at once and nothing is handed out.
        // Base types are walked too, since a type lists just its own members.
        const void* record = type.kind == Kind::Record ? value : type.ptr->get(value);
        for (const RecordType* at = type.record; at && record; at = at->base)
            for (const Member& member : at->members) ForEachValue(*member.type, member.In(record), call);
    } else {
        call(type, value);
    }
}

template <class F>
void ForEachValue(const Component& component, const F& call) {
    // Begins with the component's actual type and climbs to its bases, so inherited members are
    // seen as well.
    for (const ComponentType* type = &component.GetType(); type; type = type->base)
        for (const Member& member : type->members) ForEachValue(*member.type, member.In(static_cast<const void*>(&component)), call);
}

// For example "door:Button" for a component of type Button on an object named door.
std::string NameOf(const Component& component) { return std::string(component.Object().Name().View()) + ":" + component.GetType().name; }

// Checks one template after another and remembers those it has read, since many may name the same
// one. `faults` belongs to the caller and must outlive the checker.
class TemplateChecker {
public:
    TemplateChecker(std::string folder, const std::string& source, std::vector<std::string>& faults)
        : folder(std::move(folder)), signs(Json::Load(source + "/look/signs.json")), faults(faults) {}

    // Null means that the file is missing or can't be parsed. A missing one is neither remembered
    // nor reported here; a broken one is reported once, because its null goes into the cache.
    Ptr<const Template> Find(const String& path) {
        if (const auto known = read.find(path); known != read.end()) return known->second;
        const std::string file = folder + "/" + path + ".json";
        Ptr<const Template> made;
        String error;
        if (!fs::exists(file)) return nullptr;  // whoever names it is the one at fault
        if (const Ptr<const Json> json = Json::Load(file, &error)) {
            const LogCapture silence;  // the same as Problems
            // Templates that this one refers to are read through the same cache, so their problems
            // are reported once, under their own path.
            made = Template::Read(json, path, [this](const String& other) { return Find(other); });
            for (const JsonProblem& problem : made->Problems()) faults.push_back(path + ": " + problem.where + ": " + problem.what);
        } else {
            faults.push_back(path + ": " + error);
        }
        return read[path] = made;
    }

    // Instantiates the template in a world of its own, which goes at the end of the call, so
    // nothing is left over for the next one.
    void Check(const String& path) {
        const Ptr<const Template> made = Find(path);
        if (!made) return;
        World world;
        GameObject& shelf = world.Create("shelf");
        shelf.SetActive(false);  // nothing shall run
        std::vector<Component*> components;
        made->Instantiate(world, &shelf).GetAllInChildren(components, true);
        for (const Component* component : components) {
            // Gathers over all templates; the faults are asked for when the last one has been
            // looked at.
            parts.Look(*component, std::string(path.View()));
            const auto fault = [&](const std::string& what) { faults.push_back(path + ": " + NameOf(*component) + ": " + what); };
            ForEachValue(*component, [&](const Type& type, const void* value) {
                if (type.kind == Kind::String) {
                    CheckColors(*static_cast<const String*>(value), fault);
                    CheckSign(*static_cast<const String*>(value), fault);
                }
                if (type.kind != Kind::Asset) return;
                const String& asset = static_cast<const AssetPath*>(value)->Path();
                // For an asset, `reference` points to the name of its kind. Other kinds than
                // templates aren't looked up, and an empty path counts as no reference.
                if (*static_cast<const char* const*>(type.reference) == std::string_view(Template::AssetKind) && !asset.empty() &&
                    !Find(asset))
                    fault("no template \"" + asset + "\"");
            });
            // Begins empty for each component: LeadsBack takes that as the sign of its outermost
            // call.
            std::vector<const Component*> way;
            if (LeadsBack(*component, way)) {
                std::string names;
                // After success `way` holds the whole circle from its start, so A that leads to B
                // and back reads "A -> B -> A".
                for (const Component* at : way) names += NameOf(*at) + " -> ";
                fault("its chain never ends: " + names + NameOf(*component));
            }
        }
    }

    Parts parts;

private:
    template <class F>
    static void CheckColors(std::string_view text, const F& fault) {
        // In "[$red]hi" the mark is at 0 and the bracket at 5, so 5 - 0 - 2 = 3 letters are taken:
        // "red". Without a closing bracket the length becomes huge, and substr stops at the end of
        // the text.
        for (size_t at = text.find("[$"); at != text.npos; at = text.find("[$", at + 1)) {
            const std::string_view name = text.substr(at + 2, text.find(']', at) - at - 2);
            int32_t color = 0;
            if (!EnumTypeOf<game::ColorType>()->Parse(name, color)) fault("no colour \"" + std::string(name) + "\"");
        }
    }

    template <class F>
    void CheckSign(std::string_view sprite, const F& fault) const {
        constexpr std::string_view Sign = "sign-", Large = "-large";
        // Without a list of signs there is nothing to compare with, so no sign is reported.
        if (!signs || !sprite.starts_with(Sign)) return;
        std::string_view name = sprite.substr(Sign.size());
        // The large picture belongs to the same sign: "sign-inn-large" is looked up as "inn".
        if (name.ends_with(Large)) name.remove_suffix(Large.size());
        if ((*signs)["signs"].Has(name)) return;
        std::vector<std::string> known;
        for (const Json& sign : (*signs)["signs"]) known.emplace_back(sign.Name());
        fault("no sign \"" + std::string(name) + "\"" + NearestOf(std::string(name), known));
    }

    /// Whether what a panel hands on comes back to it.
    static bool LeadsBack(const Component& start, std::vector<const Component*>& way) {
        // Searches in depth: `way` is the path from `start` to the component being looked at, its
        // last entry.
        const Component& at = way.empty() ? start : *way.back();
        if (way.empty()) way.push_back(&start);
        const Member* chains = at.GetType().FindMember("chains");
        // A component without a list of components called "chains" hands nothing on, so the path
        // ends here.
        if (!chains || chains->type->kind != Kind::List || chains->type->element->kind != Kind::Component) return false;
        void* list = const_cast<void*>(chains->In(static_cast<const void*>(&at)));
        for (size_t i = 0, count = chains->type->list->size(list); i < count; ++i) {
            const auto* ops = static_cast<const ReferenceOps*>(chains->type->element->reference);
            const auto* next = dynamic_cast<const Component*>(ops->get(chains->type->list->at(list, i)));
            // Only a way back to `start` counts. A circle that `start` merely leads into is
            // reported for the components that are part of it, when their turn comes.
            if (next == &start) return true;
            if (!next || std::find(way.begin(), way.end(), next) != way.end()) continue;  // another's circle
            way.push_back(next);
            if (LeadsBack(start, way)) return true;
            // A dead end is taken off again, so that the path holds no side branches when the
            // circle is found.
            way.pop_back();
        }
        return false;
    }

    std::string folder;
    Ptr<const Json> signs;
    std::vector<std::string>& faults;
    std::map<std::string, Ptr<const Template>> read;
};

/// Where the templates of these sources stand, those that are made from classes included.
struct MadeFolder {
    // The process number keeps two checks that run at the same time out of each other's folder.
    // The destructor clears it away even if a maker throws.
    fs::path path = fs::temp_directory_path() / ("templates-" + std::to_string(::getpid()));
    ~MadeFolder() { fs::remove_all(path); }
};

const Checker check("templates", [](const std::string& source) {
    std::vector<std::string> faults;
    const MadeFolder folder;
    fs::create_directories(folder.path);
    {
        const LogCapture log;  // a colour that the theme hasn't, say
        // Calls the maker directly, past the stamps and the cache of MakeAll, so the templates are
        // made anew and every warning shows up in the log.
        for (const Maker* maker : Maker::All())
            if (std::string_view(maker->name) == "template") maker->run(source, folder.path.string());
        std::string text = log.Text();
        for (size_t end; (end = text.find('\n')) != text.npos; text.erase(0, end + 1)) {
            // The search runs over the whole rest of the text, so a place beyond `end` belongs to
            // a later line; npos is beyond it too. Within this line, what stands before the path
            // is dropped.
            const size_t layout = text.find(source + "/layout/");  // says itself where it is
            faults.push_back(layout < end ? text.substr(layout, end - layout) : "made templates: " + text.substr(0, end));
        }
    }
    TemplateChecker checker(folder.path.string(), source, faults);
    for (const auto& file : fs::recursive_directory_iterator(folder.path))
        if (file.is_regular_file()) checker.Check(fs::relative(file.path(), folder.path).replace_extension().generic_string());
    for (std::string& fault : checker.parts.Faults()) faults.push_back(std::move(fault));
    return faults;
});

}  // namespace
}  // namespace content
