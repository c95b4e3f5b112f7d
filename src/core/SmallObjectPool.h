#pragma once

#include <memory>
#include <vector>

#include "core/Game.h"

namespace game {

/// Lends small objects again and again instead of making new ones in hot paths. Main thread only.
///
/// A loan goes back by itself when its holder ends. Objects come back as they were left: lists keep their memory, and
/// their content.
class SmallObjectPool {
    template <class T>
    static std::vector<std::unique_ptr<T>>& Idle() {
        static auto* const idle = new std::vector<std::unique_ptr<T>>;  // outlives every loan, also while the program ends
        return *idle;
    }
    struct GoBack {
        template <class T>
        void operator()(T* object) const {
            Idle<T>().emplace_back(object);
        }
    };

public:
    template <class T>
    using Loan = std::unique_ptr<T, GoBack>;

    template <class T>
    static Loan<T> Get() {
        auto& idle = Idle<T>();
        if (idle.empty()) return Loan<T>(new T());
        Loan<T> object(idle.back().release());
        idle.pop_back();
        return object;
    }
};

}  // namespace game
