/*
 * Keeps 256 KB aside and frees them from the new-handler when an allocation fails while an
 * exception is being handled.
 */
#include "engine/base/MemoryReserve.h"

#include <atomic>
#include <cstdlib>
#include <exception>
#include <new>

namespace engine {
namespace {

constexpr size_t Size = 256 << 10;
std::atomic<void*> kept;

void OnWant() {
    if (!std::current_exception()) throw std::bad_alloc();  // nobody handles anything yet
    void* rest = kept.exchange(nullptr);
    if (!rest) throw std::bad_alloc();
    // Returning makes operator new try again.
    std::free(rest);
}

}  // namespace

MemoryReserve::MemoryReserve() {
    Refill();
    std::set_new_handler(OnWant);
}
MemoryReserve::~MemoryReserve() {
    std::set_new_handler(nullptr);
    std::free(kept.exchange(nullptr));
}
void MemoryReserve::Refill() {
    // If another thread refilled meanwhile, its block comes out of the exchange and is freed.
    if (!kept.load()) std::free(kept.exchange(std::malloc(Size)));
}

}  // namespace engine
