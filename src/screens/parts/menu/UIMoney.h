#pragma once

#include "core/Game.h"
#include "engine/object/Component.h"
#include "engine/object/Event.h"
#include "engine/object/Routine.h"
#include "engine/record/Type.h"

namespace engine {
class UILabel;
class UISprite;
}  // namespace engine

namespace game {

enum class GameResourceType : int32_t;

/// A purse of festival money: {"record": "eventShopPurses"} in a layout.
struct EventShopPurse {
    Ref<GameObject> root;
    Ref<UISprite> sprEventShopCostItem;
    Ref<UILabel> labelEventShopCostItemName, labelEventShopCostItemCount;
    static const RecordType Type;
};

/// What the player's company has in its purses: whichever of them the template has a label for. It follows the account by itself.
class UIMoney : public Component {
    COMPONENT(UIMoney, Component)
public:
    /// Screens that must know when something was bought through the bar above them.
    static void AddOnBuyPointSuccessCallback(const Living* owner, Func<void()> callback);
    static void RemoveOnBuyPointSuccessCallback(const Living* owner);
    static void NotifyOnBuyPointSuccessCallback();

    void Refresh();
    void OnBuyEnergy();
    void OnBuyGold();
    void OnBuyCrystal();
    void OnBuyCostumeCoin();

protected:
    void OnStart() override;
    void OnEnable() override;
    void OnDestroy() override;

private:
    Routine RenewEachSecond();
    Routine CountUp();
    void Buy(const char* product, GameResourceType type);
    void RefreshEventShopPurses(int64_t now);

    Ref<UILabel> labelEnergy, labelGold, labelCrystal;
    Ref<UILabel> labelHonor, labelMileage, labelGuildCoin, labelBossCoin, labelRaidCoin, labelCostumeCoin, labelGloryCoin, labelGotchaCoin,
        labelPetCoin;
    Ref<UILabel> labelGCoin;
    Ref<UILabel> labelChessFreeCoin, labelChessPaidCoin, labelChessToken;
    List<Ptr<EventShopPurse>> eventShopPurses;  // one for each festival whose money is taken today; the first is the first to end
    float timerSwitchDelay = 3;                 // seconds for which the energy's amount and its countdown take turns; 0: always the amount

    // What has come in is counted into the purses before the player's eyes, once nothing lies over them.
    struct PurseLabel;
    static const PurseLabel Labels[];
    List<int32_t> _counted = Empty;  // what each of these labels says; -1: nothing yet
    bool _hasStarted = false, _counts = false, _hasMore = false;
    RoutineHandle _counting;

    bool _showTimer = false;
    Event<> onBuyPointSuccessCallback;
};

}  // namespace game
