#pragma once

#include "engine/object/GameObject.h"
#include "engine/object/World.h"
#include "ui/PopupLayer.h"
#include "ui/UILoader.h"

namespace game {

/// Something that pops in over a screen, stays a moment and fades. One of each kind at a time.
struct Toast {
    template <class T>
    static T* Show(const char* path, float seconds) {
        Destroy<T>();
        const PopupLayer* layer = PopupLayer::Instance();
        GameObject* object = layer ? Make(path, seconds) : nullptr;
        T* toast = object ? object->Get<T>() : nullptr;
        Shown<T>() = toast;
        return toast;
    }
    template <class T>
    static void Destroy() {
        if (const Ref<T> old = std::exchange(Shown<T>(), nullptr)) old->Object().Destroy();
    }

private:
    template <class T>
    static Ref<T>& Shown() {
        struct Toast {
            Ref<T> shown;
        };
        static PerWorld<Toast> toast;
        return toast->shown;
    }
    static GameObject* Make(const char* path, float seconds);
};

}  // namespace game
