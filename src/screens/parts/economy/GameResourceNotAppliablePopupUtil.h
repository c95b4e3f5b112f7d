#pragma once

#include "account/economy/GameResourceDataUtil.h"
#include "engine/base/Hook.h"
#include "ui/UIPopupBase.h"

namespace game {

/// Tells the player why something can't be paid or won, and its caller how that went.
class GameResourceNotAppliablePopupUtil {
public:
    /// What may be offered when the bag is too full.
    enum class RewardOption : int32_t { Ok, OnlyMoveView, CanBattle };
    enum class Result : int32_t {
        Ok,
        OverCost,
        OverCostAndMoveView,
        OverflowInventoryAndMoveView,
        OverflowInventory,
        OverflowPoint,
        Failed
    };
    using Callback = Func<void(Result)>;

    /// `notAppliable` comes from GameResourceDataUtil::GetNotAppliableGameResources. What is lacking goes before what doesn't fit, and
    /// only the first of either is told. The callback hears exactly once, maybe after the player has answered.
    static void Show(const GameResources& notAppliable, RewardOption option, Callback callback = nullptr);
    static void Show(const GameResources& notAppliable, Callback callback = nullptr) {
        Show(notAppliable, RewardOption::Ok, std::move(callback));
    }
    static void Show(const Ptr<GameResourceData>& notAppliable, RewardOption option, Callback callback = nullptr) {
        Show(GameResources{notAppliable}, option, std::move(callback));
    }
    static void Show(const Ptr<GameResourceData>& notAppliable, Callback callback = nullptr) {
        Show(GameResources{notAppliable}, RewardOption::Ok, std::move(callback));
    }

    /// Whether a purse among what doesn't fit is full: nothing leads on from there, so a button that earns such money is pale.
    static bool IsPurseFull(const GameResources& notAppliable);

    /// "You need more Buttons." Empty for what has no words: experience, scores and the like.
    static String LackingText(const GameResourceData& cost);
    /// Its second sentence, if it has one: "Battles bring them, and so does selling."
    static String WhatBrings(const GameResourceData& money);

    /// Shows where a resource can be got. `moved` hears before the player goes there, `closed` when the popup is gone. Without it the
    /// player is only told what he lacks.
    static inline Hook<void(const String& message, bool canMoveView, GameResourceType type, Func<void()> moved, UIPopupCallback closed)>
        showLocations{"GameResourceNotAppliablePopupUtil::showLocations", "places where things are found"};
};

struct PointUtil {
    /// Whether the account has room for as many points; says so itself when it hasn't.
    static bool CanBuyPoint(GameResourceType type, int32_t amount);
};

}  // namespace game
