/*
 * Finds offers of classes that no template takes, and compares them with a list of known
 * exceptions. ReadTemplate walks objects and passes their values to Take, which notes the classes
 * and records it meets as well as the members and methods that are used. Untaken then goes through
 * those same classes and records, so all templates have to be read before it is asked. The
 * comparison runs both ways, which keeps the list of exceptions from going stale.
 */
#include <algorithm>
#include <filesystem>
#include <fstream>
#include <set>

#include "engine/json/Json.h"
#include "engine/object/Members.h"
#include "tools/content/Command.h"
#include "tools/content/LoadJson.h"
#include "tools/content/layout/Builder.h"
#include "tools/content/layout/Parts.h"

using namespace engine;

namespace content {
namespace {

namespace fs = std::filesystem;

/// "Class.name"
using Offered = std::set<std::string>;

/// What classes offer to layouts, and what these take of it: parts that a class would write on, switch or fill, and methods for buttons.
class Offers {
public:
    void ReadTemplate(const Json& object) {
        for (const Json& root : object["roots"]) ReadTemplate(root);  // of a scene
        for (const Json& child : object["children"]) ReadTemplate(child);
        for (const Json& component : object["components"]) Take(ComponentType::Find(component["type"].Text()), component);
        // An override is keyed by a path and a class: in "Sheet/Title:UILabel" the part after the
        // last colon is the class. A name without a colon is passed over.
        for (const Json& part : object["override"]) {
            const size_t colon = part.Name().rfind(':');
            if (colon != std::string_view::npos) Take(ComponentType::Find(part.Name().substr(colon + 1)), part);
        }
    }

    /// By classes that at least one template has.
    Offered Untaken() const {
        // An ordered set of strings, so the faults come out by name and not in the chance order of
        // the pointers in `components` and `records`.
        Offered untaken;
        const auto look = [&](const char* owner, std::string_view name) {
            if (IsAskedByName(name)) return;
            const std::string offer = owner + ("." + std::string(name));
            if (!taken.contains(offer)) untaken.insert(offer);
        };
        for (const ComponentType* type : components) {
            for (const Member& member : type->members)
                if (IsPart(*member.type)) look(type->name, member.name);
            for (const Method& method : type->methods) look(type->name, method.name);
        }
        // Records are asked about only when a value of their type was met: a list that is empty in
        // all templates demands nothing of its record.
        for (const RecordType* type : records)
            for (const Member& member : type->members)
                if (IsPart(*member.type)) look(type->name, member.name);
        return untaken;
    }

private:
    void Take(const ComponentType* type, const Json& values) {
        // A member is filed under the class that declares it, so a base's member taken through one
        // derived class is taken for all of them. An unknown class is null here and adds nothing.
        for (const ComponentType* at = type; at; at = at->base) {
            components.insert(at);
            // It is enough that the key is there, whatever its value.
            for (const Member& member : at->members)
                if (values.Has(member.name)) Take(at->name, member, values[member.name]);
        }
    }
    void Take(const char* owner, const Member& member, const Json& value) {
        taken.insert(owner + ("." + std::string(member.name)));
        TakeInside(*member.type, value);
    }
    // Lists are opened item by item, records member by member through their bases, and events call
    // by call; other kinds hold nothing further to take.
    void TakeInside(const Type& type, const Json& value) {
        if (type.kind == Kind::List) {
            for (const Json& item : value) TakeInside(*type.element, item);
        } else if (type.kind == Kind::Record || type.kind == Kind::RecordPtr) {
            for (const RecordType* at = type.record; at; at = at->base) {
                records.insert(at);
                for (const Member& member : at->members)
                    if (value.Has(member.name)) Take(at->name, member, value[member.name]);
            }
        } else if (type.kind == Kind::Event) {
            for (const Json& call : value) TakeMethod(call.Text());
        }
    }
    /// "Sheet/Close:UIMailPopup.OnClose"
    void TakeMethod(std::string_view call) {
        // The last dot, then the last colon before it. In the example above the colon is at 11 and
        // the dot at 23, so the class is the 11 characters from 12 on.
        const size_t dot = call.rfind('.'), colon = call.rfind(':', dot);
        if (dot == call.npos || colon == call.npos) return;
        // The call doesn't tell which class declares the method, so it is noted for the class and
        // its bases. Names that a class doesn't declare do no harm, as Untaken asks only about
        // declared ones.
        for (const ComponentType* at = ComponentType::Find(call.substr(colon + 1, dot - colon - 1)); at; at = at->base)
            taken.insert(at->name + std::string(call.substr(dot)));
    }

    std::set<const ComponentType*> components;
    std::set<const RecordType*> records;
    Offered taken{"UIQuickWay.Open"};  // by any button that names a page, though no shipped one does
};

/// layout/unsaid.txt: below each reason, indented, "Class: name, name". What belongs to files ("ViewBase.h: ...") are events, which
/// tools/check-events.py looks after.
Offered ReadKnown(const std::string& path) {
    // A file that can't be opened gives an empty set, and then every untaken offer is a fault.
    Offered known;
    std::ifstream file(path);
    for (std::string line; std::getline(file, line);) {
        const size_t colon = line.find(": ");
        if (!line.starts_with(' ') || colon == line.npos || line.substr(0, colon).ends_with(".h")) continue;
        const std::string owner = line.substr(line.find_first_not_of(' '), colon - line.find_first_not_of(' '));
        // "  A: x, y" has its colon at 3: the first name runs from 5 to 6 and gives "A.x", the
        // next from 8 to the end at 9 and gives "A.y"; then `at` is 11 and the loop ends.
        for (size_t at = colon + 2, end; at < line.size(); at = end + 2) {
            end = std::min(line.find(", ", at), line.size());
            known.insert(owner + "." + line.substr(at, end - at));
        }
    }
    return known;
}

/// What the game knows and no page tells: most of it was forgotten.
const Checker unsaid("unsaid", [](const std::string& source) {
    Offers offers;
    for (const auto& [path, text] : CompileLayouts(source).templates) offers.ReadTemplate(*Json::Parse(text));
    // Templates that lie ready as files take offers just as the compiled ones do; without them
    // their members would look forgotten.
    for (const auto& file : fs::recursive_directory_iterator(source + "/template"))
        if (file.path().extension() == ".json") offers.ReadTemplate(*LoadJson(file.path().string()));
    const Offered untaken = offers.Untaken(), known = ReadKnown(source + "/layout/unsaid.txt");
    std::vector<std::string> faults;
    for (const std::string& offer : untaken)
        if (!known.contains(offer)) faults.push_back("no layout takes " + offer + ": show it, or say in layout/unsaid.txt why not");
    for (const std::string& offer : known)
        if (!untaken.contains(offer)) faults.push_back("layout/unsaid.txt: " + offer + " is taken by now, or gone: take it out there");
    return faults;
});

}  // namespace
}  // namespace content
