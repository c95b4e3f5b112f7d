#pragma once

#include <string>

#include "core/Game.h"

namespace game {

struct TeamSchema;

/// Whether servers have kept what a player sees: whatever a screen changes by itself, and they don't, is gone after the next sign-in.
struct AccountTrial {
    /// Where two states of one company differ, a record a line; "" when they are one.
    static std::string Difference(const TeamSchema& here, const TeamSchema& there);
    /// As another sign-in would bring it. Called in every frame until it is there.
    static Ptr<TeamSchema> AskForCompany();
    /// What differs from that. Called in every frame until it answers true.
    static bool Compare(std::string& difference);
};

}  // namespace game
