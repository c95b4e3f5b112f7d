#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <map>

#include "content/CdnDecryptor.h"
#include "content/CdnSetting.h"
#include "content/ContentFiles.h"
#include "content/WordLists.h"
#include "core/FileUtil.h"
#include "core/SystemLanguageUtil.h"
#include "engine/json/Json.h"
#include "tools/content/Command.h"
#include "tools/content/LoadJson.h"
#include "tools/content/cdn/PatchFolder.h"

namespace content {
namespace {

using namespace engine;
namespace fs = std::filesystem;

/// Every language that players can choose has its own address. Words that aren't translated stand there in English.
std::vector<std::pair<const char*, std::string>> Languages() {
    std::vector<std::pair<const char*, std::string>> languages;  // in the sources, in addresses
    for (const game::SystemLanguageId language : game::SystemLanguageUtil::SupportedSystemLanguages())
        languages.emplace_back(language == game::SystemLanguageId::Korean ? "ko" : "en",
                               game::SystemLanguageUtil::GetLanguageCodeBySystemLanguage(language).c_str());
    return languages;
}

void WriteClosed(const fs::path& path, std::string_view text) {
    const game::Bytes closed = game::CdnDecryptor::Encrypt(game::BytesOf(text));
    Deliver(path.string(), {reinterpret_cast<const char*>(closed.data()), closed.size()});
}

/// Words that a region doesn't want to read are looked for beside its texts. The servers that come with the game have one region.
void WriteWordLists(const std::string& output) {
    using game::WordLists;
    const Ptr<const Json> lists = LoadJson(output + "/" + WordLists::BuiltIn);
    const fs::path folder = fs::path(output) / "cdn/text-by-region" / std::string(game::CdnSetting::regionId.View());
    WriteClosed(folder / WordLists::BannedFile, WordLists::Joined((*lists)["banned"]).View());
    WriteClosed(folder / WordLists::AllowedFile, WordLists::Joined((*lists)["allowed"]).View());
}

/// Terms that players agree to before they have any content: whole files among the texts, with their languages' places in their names.
void WriteTerms(const std::string& source, const std::string& output) {
    for (const auto& entry : fs::directory_iterator(source + "/text")) {
        const Ptr<const Json> texts = LoadJson(entry.path().string());
        for (const Json& file : (*texts)["files"])
            for (const auto& [member, code] : Languages()) {
                std::string path(file["file"].Text());
                const size_t place = path.find("{language}");
                if (place == path.npos || !file[member].IsText()) continue;
                WriteClosed(output + "/" + path.replace(place, std::string_view("{language}").size(), code), file[member].Text());
            }
    }
}

/// Films are streamed, so they are in no bundle. Those that other screens need offline are built in.
void CopyFilm(const fs::path& film, const std::string& output) {
    for (const auto& [member, code] : Languages()) {
        const fs::path folder = fs::path(output) / "video" / code;
        fs::create_directories(folder);
        fs::remove(folder / film.filename());
        fs::create_hard_link(film, folder / film.filename());
    }
}

const Command publish("publish", "[SOURCE OUTPUT]", "packs what `make` has built into OUTPUT/cdn, as a content server hands it out",
                      [](Arguments arguments) {
                          const std::string source = !arguments.empty() ? arguments[0] : "content",
                                            output = arguments.size() > 1 ? arguments[1] : "build/content";
                          std::map<std::string, PatchBundle> bundles;  // one for each folder of files
                          std::vector<fs::path> files;
                          for (auto i = fs::recursive_directory_iterator(output); i != fs::recursive_directory_iterator(); ++i) {
                              const std::string name = i->path().filename().string();
                              if (i.depth() == 0 && (name == "cdn" || name == "Font_Replacement")) i.disable_recursion_pending();
                              else if (i->path().extension() == ".mp4") CopyFilm(i->path(), output + "/cdn");
                              else if (i->is_regular_file() && i->path().extension() != ".made") files.push_back(i->path());
                          }
                          std::sort(files.begin(), files.end());
                          for (const fs::path& file : files) {
                              const String path = fs::relative(file, output).generic_string();
                              PatchBundle& bundle = bundles[game::ContentFiles::BundleOf(path)];
                              bundle.name = game::ContentFiles::BundleOf(path);
                              bundle.assets.push_back({path, game::ReadFile(file.string()).value()});
                          }
                          std::vector<PatchBundle> all;
                          for (auto& [name, bundle] : bundles) all.push_back(std::move(bundle));
                          WritePatchFolder(output + "/cdn/patch/0001", all);
                          WriteTerms(source, output + "/cdn");
                          WriteWordLists(output);
                          std::printf("%zu files in %zu bundles\n", files.size(), all.size());
                          return 0;
                      });

}  // namespace
}  // namespace content
