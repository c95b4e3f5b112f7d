/*
 * Fills textures with pictures that arrive later. The public methods differ only in what they ask
 * of the loader; Load hides the targets, drops the request before and keeps the new task, and Show
 * sets the picture once the answer comes. _task tells whether an answer is still wanted, _changeId
 * whether a fade is.
 */
#include "ui/UIAsyncTexture.h"

#include "account/hero/PortraitBorderHelper.h"
#include "engine/object/Members.h"
#include "engine/ui/UISprite.h"

namespace game {

MEMBERS(UIAsyncTexture, PortraitFadeInTime)

void UIAsyncTexture::LoadPortrait(int32_t order, const Targets& targets, int32_t race, int32_t costume) {
    Load(targets, race, [&](AsyncTextureLoader& loader, auto callback) {
        return loader.AddPortrait(Object(), order, race, costume, std::move(callback));
    });
}
void UIAsyncTexture::LoadChessPortrait(int32_t order, const Targets& targets, int32_t race, int32_t costume) {
    // Race 0 means that Show applies no border.
    Load(targets, 0, [&](AsyncTextureLoader& loader, auto callback) {
        return loader.AddChessPortrait(Object(), order, race, costume, std::move(callback));
    });
}
void UIAsyncTexture::LoadCountryFlag(int32_t order, const Targets& targets, const String& code) {
    Load(targets, 0,
         [&](AsyncTextureLoader& loader, auto callback) { return loader.AddCountryFlag(Object(), order, code, std::move(callback)); });
}

template <class Ask>
void UIAsyncTexture::Load(const Targets& targets, int32_t portraitRace, Ask&& ask) {
    // With no targets an earlier request stays in force.
    if (targets.empty()) return;
    ++_changeId;
    for (const Ref<UITexture>& target : targets)
        if (target) target->SetAlpha(0);
    // Marked for the loader, then forgotten here: should its answer come all the same, it no
    // longer matches _task.
    if (_task) _task->canceled = true;
    _task = nullptr;
    _task =
        ask(AsyncTextureLoader::Instance(), [self = Ref<UIAsyncTexture>(this), targets, portraitRace](
                                                const Ptr<TextureAsset>& texture, const Ptr<AsyncTextureLoader::Task>& task, bool delayed) {
        // The panel may be gone, or may have asked for another picture since.
        if (!self || task != self->_task) return;
        self->_task = nullptr;
        self->Show(targets, texture, portraitRace, delayed && self->Object().IsActive());
    });
}

// Only a picture that came late to an active object fades in; otherwise it stands at once.
void UIAsyncTexture::Show(const Targets& targets, const Ptr<TextureAsset>& texture, int32_t portraitRace, bool fades) {
    for (const Ref<UITexture>& target : targets) {
        if (!target) continue;
        target->SetPicture(texture);
        if (portraitRace) PortraitBorderHelper::Apply(*target, portraitRace);
        if (!fades) {
            target->SetAlpha(1);
            continue;
        }
        GetWorld().GetTweens().Run(target.Get(), 0, 1, {.seconds = PortraitFadeInTime, .clock = TweenClock::Unscaled},
                                   [self = Ref<UIAsyncTexture>(this), target, id = _changeId](float alpha) {
            // If request 2 comes while the picture of request 1 fades in, the ids differ, and the
            // old fade can't undo the alpha of 0 that Load has set.
            if (self && self->_changeId == id) target->SetAlpha(alpha);
        });
    }
}

}  // namespace game
