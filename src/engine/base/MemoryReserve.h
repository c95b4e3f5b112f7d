#pragma once

namespace engine {

/// Whoever handles an error needs memory himself, if only for the line in the log. As long as one of these lives, some is kept for that
/// alone: a process that has run out of it says so, and goes on.
class MemoryReserve {
public:
    MemoryReserve();
    ~MemoryReserve();
    MemoryReserve(const MemoryReserve&) = delete;

    /// What was needed is kept anew, if there is enough again. To be called now and then.
    void Refill();
};

}  // namespace engine
