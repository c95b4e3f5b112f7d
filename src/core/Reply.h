#pragma once

#include <optional>

#include "core/Game.h"
#include "engine/object/Routine.h"

namespace game {

/// Hands what a callback brings to the routine that waits for it:
///
///     const Reply<UIPopupResult> closed;
///     UINoticePopup::Show(message, closed);
///     const UIPopupResult result = co_await closed;
///
/// When the routine has ended meanwhile, nobody hears the answer.
template <class T>
class Reply {
    struct Wait : RoutineWait {
        std::shared_ptr<std::optional<T>> value;
        T await_resume() const { return std::move(**value); }
    };

public:
    operator Func<void(T)>() const {
        return [value = value](T given) { *value = std::move(given); };
    }
    Wait operator co_await() const {
        return {Until([value = value] { return value->has_value(); }), value};
    }

private:
    std::shared_ptr<std::optional<T>> value = std::make_shared<std::optional<T>>();
};

/// For callbacks that bring nothing.
class Done {
public:
    operator Func<void()>() const {
        return [done = done] { *done = true; };
    }
    RoutineWait operator co_await() const {
        return Until([done = done] { return *done; });
    }

private:
    std::shared_ptr<bool> done = std::make_shared<bool>(false);
};

}  // namespace game
