#pragma once

#include <string>
#include <vector>

#include "engine/app/Application.h"
#include "ui/Screen.h"

namespace game {

class UIPopupBase;

std::string InOneLine(std::string text);
/// Without numbers: a sum or a time that has changed makes nothing else of it.
std::string WithoutNumbers(std::string text);
/// All that stands on it.
std::string WordsOf(const GameObject& object);

/// What has the look of a button, and can be reached by a finger now.
struct TrialButton {
    std::string name, says;
    Vec2 at;       // units of the window
    bool isOfBar;  // that stands over all pages
    bool isPale;

    static std::vector<TrialButton> All(Application& app);
    static std::vector<TrialButton> Shining(Application& app);

    std::string Touch() const { return "tap " + std::to_string(int(at.x)) + " " + std::to_string(int(at.y)) + "\n"; }
    std::string Kind() const { return isPale ? "pale " + name : name; }
    std::string Key() const { return WithoutNumbers(Kind() + "|" + says); }
};

/// What a touch can change.
struct TrialSight {
    TrialSight();
    const UIPopupBase* popup;
    ViewType view;
    std::vector<std::string> texts, pictures;  // of two buttons that say the same, one is chosen
    String house;

    bool IsSamePageAs(const TrialSight& other) const { return popup == other.popup && view == other.view; }
    bool operator==(const TrialSight&) const = default;
    /// What one reads now that wasn't there before.
    std::string Since(const TrialSight& before) const;
};

}  // namespace game
