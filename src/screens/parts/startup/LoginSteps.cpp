#include "screens/parts/startup/LoginSteps.h"

#include <vector>

#include "engine/base/Guard.h"

namespace game {
namespace {

/// Slots may have several features; one that fails doesn't keep the others from their turn.
template <class... Args>
class Steps {
public:
    void Add(int slot, void (*run)(Args...)) {
        if (size_t(slot) >= slots.size()) slots.resize(size_t(slot) + 1);
        slots[size_t(slot)].push_back(run);
    }
    void Run(const char* what, Args... args) const {
        for (const auto& slot : slots)
            for (const auto run : slot) Guarded(what, [&] { run(args...); });
    }

private:
    std::vector<std::vector<void (*)(Args...)>> slots;
};

// Static objects of other files fill them: made at first use.
Steps<>& Resets() {
    static Steps<> steps;
    return steps;
}
Steps<const Ptr<TeamSchema>&, const LoginContext&>& Services() {
    static Steps<const Ptr<TeamSchema>&, const LoginContext&> steps;
    return steps;
}
Steps<>& Ends() {
    static Steps<> steps;
    return steps;
}

}  // namespace

LoginReset::LoginReset(Slot slot, void (*run)()) { Resets().Add(slot, run); }
void LoginReset::RunAll() { Resets().Run("reset before the login"); }

PlayService::PlayService(Slot slot, void (*run)(const Ptr<TeamSchema>&, const LoginContext&)) { Services().Add(slot, run); }
void PlayService::RunAll(const Ptr<TeamSchema>& team, const LoginContext& context) {
    Services().Run("service of the signed-in team", team, context);
}

ConnectionLost::ConnectionLost(void (*run)()) { Ends().Add(0, run); }
void ConnectionLost::RunAll() { Ends().Run("end of the connection"); }

}  // namespace game
