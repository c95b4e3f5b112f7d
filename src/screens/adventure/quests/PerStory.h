#pragma once

#include "account/adventure/AdventureMainSystem.h"
#include "engine/base/PerWorld.h"

namespace game {

/// Something that is made at first use, and anew when another story runs: after each sign-in.
template <class T>
class PerStory {
public:
    T& Get() {
        auto& [story, made] = *own;
        std::weak_ptr<const void> current = AdventureMainSystem::Instance().Life();
        if (!made || story.owner_before(current) || current.owner_before(story)) {
            story = std::move(current);
            made = std::make_unique<T>();
        }
        return *made;
    }

private:
    struct Made {
        std::weak_ptr<const void> story;
        std::unique_ptr<T> made;
    };
    PerWorld<Made> own;
};

}  // namespace game
