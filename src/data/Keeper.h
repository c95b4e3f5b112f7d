#pragma once

#include <cstdint>

namespace game {

/// Who stands at a counter or table, by race.
struct Keeper {
    enum : int32_t {
        Rivetta = 25025,
        Posset = 25026,
        Ledga = 25028,
        Barro = 25029,
        Ovato = 25030,
        Orrela = 25031,
        Gavla = 25032,
        Skitta = 25035
    };
};

}  // namespace game
