/*
 * Picks the bundles to download. It settles the voice language and saves it if none was saved,
 * drops the bundles that IsOtherVoice recognises by their names, and gathers the others through
 * CdnBundleManager. The filter then compares these with the folder of unpacked files and gets the
 * callback to answer with.
 */
#include "content/ViewPatchSelector.h"

#include <algorithm>

#include "content/CdnBundleManager.h"
#include "content/CdnBundleTools.h"
#include "content/CdnSetting.h"
#include "content/StorageUtil.h"
#include "core/GlobalSaveData.h"
#include "core/SystemLanguageUtil.h"

namespace game {

// There is at least one part, even for an empty name. The parts are views into the name and
// mustn't outlive it.
static std::vector<std::string_view> Parts(std::string_view name) {
    std::vector<std::string_view> parts;
    for (size_t slash; (slash = name.find('/')) != name.npos; name.remove_prefix(slash + 1)) parts.push_back(name.substr(0, slash));
    parts.push_back(name);
    return parts;
}

// Korean speech lies in "snd/hero/h001" and "voice/area", any other in "snd/ja/hero/h001" and "voice/ja/area".
bool ViewPatchSelector::IsOtherVoice(std::string_view name, std::string_view voice) {
    const bool isSound = name.starts_with("snd/"), isVoice = name.starts_with("voice/");
    if (!isSound && !isVoice) return false;
    const std::vector<std::string_view> parts = Parts(name);
    // Korean names carry no code, so any known voice code in second place marks another language:
    // "snd/ja/hero/h001" does, "snd/hero/h001" doesn't.
    if (voice == "kr") {
        const auto codes = SystemLanguageUtil::GetVoiceLanguageCodes();
        return parts.size() >= 3 && std::any_of(codes.begin(), codes.end(), [&](std::string_view code) { return code == parts[1]; });
    }
    // "voice/" has six characters, so "voice/ja/area" gives "ja".
    if (isVoice) return name.substr(6, 2) != voice;
    // Sounds count as speech only in these folders. With "ja" chosen, "snd/en/hero/h001" is left
    // out, while a name of three parts stays.
    return parts.size() >= 4 && parts[1] != voice &&
           (parts[2].starts_with("hero") || parts[2].starts_with("npc") || parts[2].starts_with("csig_sfx"));
}

void ViewPatchSelector::BuildBundleInfosToDownload(Func<void(const Exception&, const Bundles&)> callback) {
    GlobalSaveData& saved = GlobalSaveData::Instance();
    if (saved.VoiceLanguageCode().empty()) {
        const SystemLanguageId language = SystemLanguageUtil::GetSystemLanguageByLanguageCode(CdnSetting::languageCode);
        saved.SetVoiceLanguageCode(SystemLanguageUtil::GetVoiceLanguageCodeBySystemLanguage(language));
    }
    const String voice = saved.VoiceLanguageCode();
    Bundles chosen = Empty;
    for (const CdnBundleInfo& info : CdnBundleManager::BundleInfos())
        if (!IsOtherVoice(info.bundleName, voice)) CdnBundleManager::AddBundleInfosToDownload(info.bundleName, chosen);
    CdnBundleFilter::FilterBundlesAlreadyExists(std::move(chosen), StorageUtil::OriginalDir(), std::move(callback));
}

}  // namespace game
