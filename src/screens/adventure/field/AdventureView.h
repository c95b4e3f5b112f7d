#pragma once

#include "account/social/IChatNotificationAcceptable.h"
#include "screens/adventure/field/AdventureViewParam.h"
#include "ui/ViewBase.h"

namespace game {

/// The road on foot: a field of the story, and the party in it.
class AdventureView : public ViewBaseEx<AdventureViewParam>, public IChatNotificationAcceptable {
    COMPONENT(AdventureView, ViewBaseEx<AdventureViewParam>)
public:
    void CheckWhenBack(Func<void(bool)> callback) override;
    bool CanShowChatNotifictaion() const override;

protected:
    void OnStartup() override;
    void OnCleanup() override;
    String GetTargetViewContextName() const override { return "New"; }
};

}  // namespace game
