/*
 * Copies a player's current picture into a texture that this component owns, and gives that
 * texture to the UITexture on the same object. The picture's number decides whether there is
 * anything to do in a frame. The texture is kept from picture to picture and made anew only when
 * the size changes.
 */
#include "engine/video/VideoTexture.h"

#include "engine/app/Application.h"
#include "engine/object/Members.h"
#include "engine/ui/UISprite.h"
#include "engine/video/VideoPlayer.h"

namespace engine {

MEMBERS(VideoTexture)

void VideoTexture::SetPlayer(VideoPlayer* value) {
    _player = value;
    _isGiven = value != nullptr;
}

void VideoTexture::OnLateUpdate() {
    // Once a player was given, no other is searched for, even if the reference is empty.
    const VideoPlayer* player = _isGiven ? _player.Get() : Object().GetInChildren<VideoPlayer>();
    UITexture* screen = Object().Get<UITexture>();
    if (!player || !screen || player->PictureNumber() == _shown) return;
    // Noted before the size check, so an empty picture is skipped until the number changes.
    _shown = player->PictureNumber();
    const Pixels& picture = player->Picture();
    if (picture.width <= 0 || picture.height <= 0) return;
    _renderer = &Application::Instance()->Draw();
    if (_texture && picture.width == _width && picture.height == _height) return _renderer->UpdateTexture(_texture, 0, 0, picture);
    if (_texture) _renderer->Release(_texture);
    _texture = _renderer->CreateTexture(picture);
    _width = picture.width;
    _height = picture.height;
    screen->SetTexture(_texture);
}

void VideoTexture::OnDestroy() {
    // The screen lets go of the texture before it is released.
    if (UITexture* screen = Object().Get<UITexture>()) screen->SetTexture({});
    if (_texture) _renderer->Release(_texture);
}

}  // namespace engine
