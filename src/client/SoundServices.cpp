#include "client/Client.h"
#include "content/ContentFiles.h"
#include "engine/base/Log.h"
#include "engine/object/Asset.h"
#include "screens/parts/startup/LoginSteps.h"
#include "sound/BackgroundSoundManager.h"
#include "sound/SoundLoader.h"
#include "sound/SoundManager.h"
#include "ui/SceneLoader.h"
#include "ui/ViewType.h"

namespace game {
namespace {

Ptr<AudioClip> Read(const std::string& name) {
    const std::optional<std::string> file = ContentFiles::Read("sound/" + name + ".ogg");
    if (!file) return nullptr;
    String error;
    Ptr<AudioClip> clip = AudioClip::Read(name, {file->begin(), file->end()}, &error);
    if (!clip) LogError(name + ": " + error);
    return clip;
}
/// Sounds are named by their last part alone, wherever a path says they lie.
Ptr<AudioClip> FindLoose(const String& path) {
    std::string name = path.substr(path.rfind('/') + 1);  // all of it without a slash
    name.resize(std::min(name.size(), name.rfind('.')));
    return Read(name);
}

const StartupHook sounds(110, "sounds", [](Client&) {
    SoundLoader::findBuiltIn = FindLoose;
    SoundLoader::findSound = [](const String& path, const String&) { return FindLoose(path); };
    SoundLoader::findVoice = [](const String& key, const String&) { return Read(key); };  // whoever speaks needs no translation
    AssetLoader<AudioClip>::load = [](const String& path) { return SoundLoader::Load(path); };
    SceneLoader::Instance().onReleaseCaches.Add([] {
        if (SoundManager::HasInstance()) SoundManager::Instance().UnloadUnusedSounds();
    });
});

/// The title has its music from the first frame on, whoever played here before.
const LoginReset fresh(LoginReset::Sound, [] {
    BackgroundSoundManager::DestroyInstance();
    SoundManager::DestroyInstance();
    BackgroundSoundManager::Instance().RefreshSoundContextByView(ViewType::LoginView);
});

}  // namespace
}  // namespace game
