#pragma once

#include <vector>

namespace game {

/// Whoever shows something of a kind of thing that lies or stands on stages hears here of each:
///
///     const StagePart<Prop> look([](Prop& prop) { ... });
template <class Thing>
struct StagePart {
    explicit StagePart(void (*add)(Thing& thing)) { All().push_back(add); }
    static void AddAll(Thing& thing) {
        for (const auto add : All()) add(thing);
    }

private:
    static std::vector<void (*)(Thing&)>& All() {
        static std::vector<void (*)(Thing&)> all;
        return all;
    }
};

}  // namespace game
