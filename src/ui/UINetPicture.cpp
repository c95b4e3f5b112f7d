/*
 * Puts a picture on a UITexture by its path: at once if the file is among the content files,
 * otherwise through a download that answers later. The component sits on the texture's own object
 * and remembers the path asked for last, by which a late answer learns whether it is still wanted.
 */
#include "ui/UINetPicture.h"

#include "content/CdnCacheFileDownloader.h"
#include "content/CdnSetting.h"
#include "content/ContentFiles.h"
#include "engine/app/Application.h"
#include "engine/base/Log.h"
#include "engine/base/Pixels.h"
#include "engine/object/Members.h"
#include "engine/render/Renderer.h"
#include "engine/ui/UISprite.h"
#include "server/ClientInfo.h"

namespace game {

MEMBERS(UINetPicture)

void UINetPicture::Show(const Ref<UITexture>& target, const String& path) {
    if (target) target->Object().GetOrAdd<UINetPicture>().Load(path);
}

void UINetPicture::Load(const String& path) {
    // Asking again for the same path neither blanks the picture nor starts another download.
    if (wanted == path) return;
    wanted = path;
    UITexture& target = *Object().Get<UITexture>();
    target.SetPicture(Ptr<TextureAsset>());
    if (path.empty()) return;
    if (ContentFiles::Exists(path)) return target.SetPicture(path);
    CdnTextureMemoryCacher::Instance().DownloadTexture(
        CdnSetting::BuildCdnImageUrl(0, path),
        [self = Ref<UINetPicture>(this), path](const Exception& exception, const Ptr<const Pixels>& pixels) {
        if (exception || !pixels) LogInfo("no picture " + path);
        // If A was asked for and then B, the answer for A stops here; so does one whose component
        // has gone.
        if (!self || self->wanted != path) return;
        if (exception || !pixels) {
            self->wanted = nullptr;  // whoever shows it again tries again: the line may be back
            return;
        }
        const auto picture = std::make_shared<TextureAsset>();
        picture->renderer = &Application::Instance()->Draw();
        picture->texture = picture->renderer->CreateTexture(*pixels);
        // Half the pixels: 200 by 100 pixels give a size of 100 by 50.
        picture->size = {float(pixels->width) / 2, float(pixels->height) / 2};
        picture->path = path;
        self->Object().Get<UITexture>()->SetPicture(picture);
    });
}

}  // namespace game
