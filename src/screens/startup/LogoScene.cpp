/*
 * Waits preDelay, puts up the logo and plays the clip if they are set, waits postDelay and loads
 * the login scene; the default values make that about six seconds.
 */
#include "screens/startup/LogoScene.h"

#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "sound/SoundManager.h"
#include "ui/SceneLoader.h"

namespace game {

MEMBERS(LogoScene, clip, logoTemplate, preDelay, postDelay)

void LogoScene::OnStart() { GetWorld().Start(*this, Show()); }

Routine LogoScene::Show() {
    co_await Seconds(preDelay);
    if (logoTemplate) logoTemplate->Instantiate(GetWorld(), &Object());
    if (!clip.empty()) SoundManager::Instance().Play2D(clip, false, 1, false, true);
    co_await Seconds(postDelay);
    SceneLoader::Instance().LoadScene("Login_Season3", false);
}

}  // namespace game
