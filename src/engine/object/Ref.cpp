#include "engine/object/Ref.h"

#include <vector>

namespace engine {
namespace detail {

uint32_t* lifeGenerations = nullptr;

void ThrowAbsent() { throw AbsentReference(); }

}  // namespace detail

namespace {

// Never freed: references may be asked for after everything else has ended.
struct Slots {
    std::vector<uint32_t> generations{0};  // slot 0 is nobody's
    std::vector<uint32_t> free;
};
Slots& AllSlots() {
    static Slots* slots = new Slots;
    return *slots;
}

}  // namespace

Living::Living() {
    Slots& slots = AllSlots();
    if (slots.free.empty()) {
        slot = uint32_t(slots.generations.size());
        slots.generations.push_back(1);
        detail::lifeGenerations = slots.generations.data();
    } else {
        slot = slots.free.back();
        slots.free.pop_back();
    }
}

Living::~Living() {
    Slots& slots = AllSlots();
    ++slots.generations[slot];
    slots.free.push_back(slot);
}

}  // namespace engine
