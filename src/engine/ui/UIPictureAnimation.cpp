/*
 * Plays those pictures whose file names begin with a prefix on the UITexture of the same object.
 * Play collects their indices in chosen, OnUpdate adds up the time, and Show turns the time into a
 * picture.
 */
#include "engine/ui/UIPictureAnimation.h"

#include "engine/object/GameObject.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"

namespace engine {

MEMBERS(UIPictureAnimation, pictures, framesPerSecond)

void UIPictureAnimation::Play(const String& namePrefix, bool again) {
    playing = true;
    // The same prefix only ends a pause; time and choice stay.
    if (!again && namePrefix == prefix) return;
    prefix = namePrefix;
    chosen.clear();
    for (size_t i = 0; i < pictures.size(); ++i) {
        const std::string_view path = pictures[i].Path().View();
        // Without a slash rfind gives npos, and npos + 1 is 0: the whole path is the name.
        if (path.substr(path.rfind('/') + 1).starts_with(prefix.View())) chosen.push_back(int(i));
    }
    time = 0;
    Show();
}

void UIPictureAnimation::OnUpdate() {
    if (!playing || chosen.empty()) return;
    time += GetWorld().Clock().delta;
    Show();
}

void UIPictureAnimation::Show() {
    if (chosen.empty()) return;
    // Starts over after the last: 0.3 seconds at 12 a second give 3, which among 3 pictures is the
    // first again.
    const int next = chosen[size_t(time * double(framesPerSecond)) % chosen.size()];
    if (UITexture* texture = next == shown ? nullptr : Object().Get<UITexture>()) texture->SetPicture(pictures[size_t(next)].Get());
    shown = next;
}

}  // namespace engine
