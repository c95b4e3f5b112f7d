#pragma once

#include "account/social/IChatNotificationAcceptable.h"
#include "ui/UISwitcher.h"
#include "ui/ViewBase.h"

namespace game {

class IActor;
class NetworkService;
class UIBattleHeroList;
class UIBattleSubUi;
struct Arena_GameEntryInfo;
struct RaidCardSchema;

struct RaidFinaleViewParam : ViewParam {};

/// After a live battle's report: its field, its heroes and the line are still there, and those who have fought side by side walk about and
/// talk, until each goes home.
class RaidFinaleView : public ViewBaseEx<RaidFinaleViewParam>, public IChatNotificationAcceptable {
    COMPONENT(RaidFinaleView, ViewBaseEx<RaidFinaleViewParam>)
public:
    bool CanShowChatNotifictaion() const override { return true; }
    /// Asks, and leaves by itself.
    void CheckWhenBack(Func<void(bool)> answer) override;
    void Exit();
    /// Somebody is still there, or the player can call for another try. Otherwise he has nothing to do there.
    static bool HasReason();
    /// Somebody with whom he has fought is still there.
    static bool HasCompany();
    /// The same raid in a new room, to which all who were there are called.
    void TryAgain();
    static void SetOutAgain();
    /// How many more could have come to a raid or a hunt that was lost and can be tried again.
    static int32_t PlacesLeftEmpty();

protected:
    void OnStartup() override;
    void OnCleanup() override;
    void OnUpdate() override;

private:
    /// What the player has called the others to, when it is still to be won; else null.
    static Ptr<RaidCardSchema> LostCard();
    static bool MayHuntAgain();
    static List<Ptr<Arena_GameEntryInfo>> Others();
    void ShowHeroes();
    std::vector<IActor*> Gather(int32_t side);
    void Lead(const std::vector<IActor*>& heroes);
    void AddTalk();

    Ref<UIBattleHeroList> heroList;
    Ref<UIBattleSubUi> latency;
    Ref<GameObject> controller;  // where he leads by a stick
    Ptr<UISwitcherByBool> switcherCanTryAgain;
    std::shared_ptr<NetworkService> line;  // to this field; the player may have one to another room when he leaves
    std::vector<Ref<GameObject>> talk;
    bool haveChanged = false;  // those who are there
};

}  // namespace game
