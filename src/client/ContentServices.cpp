/*
 * Ties content to the services around it: the folder it is read from, the downloaded textures that
 * are dropped after a scene has loaded, the thread for balance data, and the word lists fetched
 * for chat.
 */
#include "client/Client.h"
#include "content/CdnCacheFileDownloader.h"
#include "content/ContentFiles.h"
#include "content/FileExceptionHandler.h"
#include "content/WordLists.h"
#include "data/BalanceDataUpdateHelper.h"
#include "screens/parts/startup/LoginSteps.h"
#include "ui/SceneLoader.h"

namespace game {

// Must stay below the hooks that read content as they run, such as pictures at -800 and texts at
// -500.
static const StartupHook files(-900, "content files", [](Client& client) { ContentFiles::folder = client.Options().content; });

static const StartupHook network(120, "content network", [](Client&) {
    // Pictures of events and shops are many and large; the next scene hardly needs the same.
    SceneLoader::Instance().onSceneLoadComplete.Add([] { CdnTextureMemoryCacher::Instance().ClearAllTexture(); });
    BalanceDataUpdateHelper::fileWork = [](const Func<void()>& work) {
        // Nothing sets this flag, so the work isn't cancelled from here; being static, it outlives
        // the call that passes it on.
        static const std::atomic<bool> aborted = false;
        FileExceptionHandler::InThread(work, aborted);
    };
});

static const PlayService wordLists(PlayService::Chat, [](const Ptr<TeamSchema>&, const LoginContext&) { WordLists::Fetch(); });

}  // namespace game
