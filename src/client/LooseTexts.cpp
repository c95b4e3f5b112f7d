#include <algorithm>

#include "account/team/Session.h"
#include "client/Client.h"
#include "content/ContentFiles.h"
#include "core/FileUtil.h"
#include "data/TeamRecords.h"
#include "data/tables/LookTables.h"
#include "engine/text/FontSet.h"
#include "text/StringResourceManager.h"
#include "text/StringUtil.h"
#include "text/TextValidator.h"

namespace game {

/// Everything that starts later may ask for words.
static const StartupHook texts(-500, "texts", [](Client&) {
    StringResourceManager::hasTables = [](const String& code) {
        const List<String> paths = ContentFiles::Files("text");
        return std::any_of(paths.begin(), paths.end(),
                           [&](const String& path) { return path.ends_with("localization_" + code + ".json"); });
    };
    StringResourceManager::readTables = [](const String& code) {
        FontSet::Instance().SetLanguage(code);
        FontConfigTable::Instance().ApplyFontConfig(code);
        List<std::string> tables;
        const auto add = [&tables](const std::string& language) {
            for (const String& path : ContentFiles::Files("text"))
                if (path.find("localization") != path.npos && path.ends_with("_" + language + ".json"))
                    for (std::string& table : ContentFiles::ReadBoth(path)) tables.push_back(std::move(table));
        };
        add("en");
        if (code != "en") add(code);  // over the English words: what isn't translated yet is read in those
        return tables;
    };
    StringResourceManager::Reload();
    // As they are built in: the fonts don't come from the network either.
    TextValidator::readTable = [](const String& path) { return ReadFile(ContentFiles::folder + "/" + path + ".txt"); };
    StringUtil::userName = [] { return Team().name; };
});

}  // namespace game
