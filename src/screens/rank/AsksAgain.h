#pragma once

#include "engine/object/Component.h"
#include "engine/object/Tween.h"
#include "engine/object/World.h"
#include "server/GameClient.h"

namespace game {

/// For AskServer, where a page stays empty without the answer: the client tells why there is none, and `ask` runs some seconds later, if
/// the page is still open. It looks first whether something has come meanwhile.
inline Func<void()> AsksAgain(Component& page, Func<void()> ask) {
    return [page = Ref<Component>(&page), ask = std::move(ask)] {
        constexpr float Seconds = 5;
        const auto look = [page, ask] {
            const GameClient::Glance glance;
            if (page->IsActive()) ask();
        };
        if (page) page->GetWorld().GetTweens().After(page.Get(), Seconds, look, TweenClock::Unscaled);
    };
}

}  // namespace game
