#pragma once

#include <utility>

#include "engine/base/PerWorld.h"
#include "engine/object/Component.h"
#include "engine/object/Tween.h"
#include "engine/object/World.h"
#include "server/GameClient.h"

namespace game {

/// For AskServer, where a page stays empty without the answer: the client tells once why there is none, and `ask` runs some seconds later,
/// again and again while the page is open. It looks first whether something has come meanwhile.
inline Func<bool()> AsksAgain(Component& page, Func<void()> ask) {
    static PerWorld<bool> isAgain;
    return [page = Ref<Component>(&page), ask = std::move(ask), isTold = *isAgain] {
        constexpr float Seconds = 5;
        const auto look = [page, ask] {
            const GameClient::Glance glance;
            *isAgain = true;
            if (page->IsActive()) ask();
            *isAgain = false;
        };
        if (page) page->GetWorld().GetTweens().After(page.Get(), Seconds, look, TweenClock::Unscaled);
        return isTold;
    };
}

}  // namespace game
