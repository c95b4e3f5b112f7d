/*
 * Collects every MayLack in one list as it is constructed, and hands that list out through All.
 */
#include "engine/object/MayLack.h"

#include <vector>

namespace engine {
namespace {

std::vector<const MayLack*>& Said() {
    static std::vector<const MayLack*> said;
    return said;
}

}  // namespace

MayLack::MayLack(const char* o, const char* p) : owner(o), parts(p) { Said().push_back(this); }
std::span<const MayLack* const> MayLack::All() { return Said(); }

}  // namespace engine
