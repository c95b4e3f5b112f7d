#include <fstream>
#include <iterator>

#include "client/Client.h"
#include "engine/text/FontSet.h"
#include "text/StringResourceManager.h"

namespace game {

/// The texts that the content tool has built. Everything that starts later may ask for words.
static const StartupHook texts(-500, "texts", [](Client& client) {
    StringResourceManager::readTables = [folder = client.Options().content](const String& code) {
        FontSet::Instance().SetLanguage(code);
        List<std::string> tables;
        const auto add = [&](const String& language) {
            std::ifstream in(folder + "/text/" + language + ".json", std::ios::binary);
            if (in) tables.push_back({std::istreambuf_iterator<char>(in), {}});
        };
        add("en");
        if (code != "en") add(code);  // over the English words: what isn't translated yet is read in those
        return tables;
    };
    StringResourceManager::Reload();
});

}  // namespace game
