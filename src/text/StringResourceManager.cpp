#include "text/StringResourceManager.h"

#include <optional>

#include "core/GameOption.h"
#include "core/GlobalSaveData.h"
#include "engine/base/Log.h"
#include "engine/base/Ptr.h"
#include "text/Localizer.h"

namespace game {
namespace {

std::optional<SystemLanguageId> chosen, loaded;

}  // namespace

SystemLanguageId Localizer::CurLanguage() { return StringResourceManager::Language(); }

SystemLanguageId StringResourceManager::Language() {
    if (!chosen) {
        const Ptr<GameOption> option = GlobalSaveData::Instance().LoadGameOption();
        chosen = option ? option->language : GameOption(GameOptionPreset::OfThisDevice()).language;
    }
    return *chosen;
}
void StringResourceManager::SetLanguage(SystemLanguageId language) {
    GlobalSaveData& save = GlobalSaveData::Instance();
    const Ptr<GameOption> stored = save.LoadGameOption();
    GameOption option = stored ? *stored : GameOption(GameOptionPreset::OfThisDevice());
    option.language = language;
    save.SaveGameOption(option);
    chosen = language;
}

bool StringResourceManager::IsLoaded() { return loaded.has_value(); }
void StringResourceManager::Reload() {
    if (loaded != Language()) ClearAndReload();
}
void StringResourceManager::ClearAndReload() {
    if (!readTables) return;
    const String code = SystemLanguageUtil::GetLanguageCodeBySystemLanguage(Language());
    const List<std::string> tables = readTables(code);
    if (tables.empty()) LogError("there are no texts for the language " + code);
    Localizer::Clear();
    for (const std::string& table : tables) Localizer::AddTable(table);
    loaded = Language();
}

}  // namespace game
