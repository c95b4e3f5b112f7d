#pragma once

#include <span>

namespace engine {

/// Which parts of a class some of its templates may leave out: see MAY_LACK. `content check` names every other one that a template lacks,
/// so whoever reads the class knows what it must ask for.
struct MayLack {
    const char* owner;
    const char* parts;  // "labelGold, labelCrystal"; empty: whichever of its own

    MayLack(const char* owner, const char* parts);
    static std::span<const MayLack* const> All();
};

}  // namespace engine

/// Below the MEMBERS of a component or the RECORD of what its lists hold:
///
///     MAY_LACK(UIMailInfo, notifier, labelYesBtn)   these
///     MAY_LACK(UIMoney)                             a layout chooses what it shows of all that stands in its MEMBERS
#define MAY_LACK(C, ...) MAY_LACK_NAMED(__COUNTER__, #C, #__VA_ARGS__)
#define MAY_LACK_NAMED(N, C, PARTS) MAY_LACK_AS(N, C, PARTS)
#define MAY_LACK_AS(N, C, PARTS) [[maybe_unused]] static const engine::MayLack mayLack##N(C, PARTS);
