/*
 * Compares what the screens bind with how the program's code uses the members of their classes.
 * Sources first reads the code and notes which file declares which class; then the checker climbs
 * from the class of each compiled screen through its bases and asks Needs about members that are
 * not bound. It works on plain text, so a name in a comment or in another class of the same file
 * counts like any other use.
 */
#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iterator>

#include "engine/object/Component.h"
#include "tools/content/Command.h"
#include "tools/content/layout/Builder.h"

using namespace engine;

namespace content {
namespace {

namespace fs = std::filesystem;

bool IsNameSign(char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; }

/// The program's sources, where they lie beside the content: which file declares the members of a class.
class Sources {
public:
    explicit Sources(const fs::path& program) {
        // Without sources byClass stays empty, Needs answers false and the checker reports
        // nothing.
        if (!fs::exists(program)) return;
        for (const auto& file : fs::recursive_directory_iterator(program)) {
            if (file.path().extension() != ".cpp") continue;
            std::ifstream in(file.path(), std::ios::binary);
            std::string code{std::istreambuf_iterator<char>(in), {}};
            for (size_t at = code.find("\nMEMBERS("); at != code.npos; at = code.find("\nMEMBERS(", at)) {
                const size_t begin = at + 9, end = code.find(')', begin);
                // The class is the first word in the brackets: "MEMBERS(A, b)" gives "A".
                byClass[code.substr(begin, code.find_first_of(",)", begin) - begin)] = file.path().string();
                // The list has to go, because a name in it has no "->" behind it and Needs would
                // take that for a question whether the member is there. The next search starts at
                // the same place, where the text has closed up.
                code.erase(at, end - at);
            }
            for (size_t at = code.find("\nMAY_LACK("); at != code.npos; at = code.find("\nMAY_LACK(", at))
                code.erase(at, code.find(')', at) - at);
            codes[file.path().string()] = std::move(code);
        }
    }

    /// Whether the class uses a member without ever asking if it is there.
    bool Needs(const char* type, std::string_view member) const {
        const auto file = byClass.find(type);
        if (file == byClass.end()) return false;
        const std::string& code = codes.at(file->second);
        bool isUsed = false;
        for (size_t at = code.find(member); at != code.npos; at = code.find(member, at + 1)) {
            const size_t end = at + member.size();
            // Only whole names count: "title" is not found in "subtitle" or "title2".
            if ((at && IsNameSign(code[at - 1])) || IsNameSign(code[end])) continue;
            // One use without "->", such as "if (title)", or one with "!" before it, settles that
            // the class can do without the member.
            if (code.compare(end, 2, "->") != 0 || code[at - 1] == '!') return false;
            isUsed = true;
        }
        return isUsed;
    }

private:
    // From class to path, and from path to code without its lists. The transparent order lets
    // Needs search by a plain C string.
    std::map<std::string, std::string, std::less<>> byClass, codes;
};

/// Members that a class relies on and its layout lacks: the screen would end with an error.
const Checker layouts("layouts", [](const std::string& source) {
    std::vector<std::string> faults;
    const Sources sources(fs::path(source).parent_path() / "src");
    for (const CompiledLayouts::Screen& screen : CompileLayouts(source).screens)
        for (const ComponentType* type = screen.type; type; type = type->base)
            for (const engine::Member& member : type->members) {
                const bool isSet = std::find(screen.bound.begin(), screen.bound.end(), member.name) != screen.bound.end();
                if (!isSet && sources.Needs(type->name, member.name))
                    faults.push_back(screen.place + ": " + type->name + " needs \"" + member.name + "\", and nothing here is called so");
            }
    return faults;
});

}  // namespace
}  // namespace content
