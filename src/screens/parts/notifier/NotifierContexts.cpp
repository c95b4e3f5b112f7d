/*
 * Lists the members of the badge classes, and gives the reference badge its context and its way of
 * counting. The badge puts the name from its layout into a ReferenceContext; the check registered
 * for NotifierType::Reference takes it from there and answers with that badge's count. `types`
 * must hold Reference for the check to run.
 */
#include "screens/parts/notifier/NotifierContexts.h"

#include "data/ItemRecords.h"
#include "engine/base/Log.h"

namespace game {

MEMBERS(UIReferenceContextNotifier, targetNotifierName)
MEMBERS(UINullContextNotifier)
MEMBERS(UIActorContextNotifier)
MEMBERS(UIActorSkillContextNotifier)
MEMBERS(UIActorAttributeContextNotifier)
MEMBERS(UIItemContextNotifier)
MEMBERS(UIStackableItemContextNotifier, itemKindTypes)
MEMBERS(UIBagContextNotifier, itemKindTypes)
MEMBERS(UIItemLocationContextNotifier)
MEMBERS(UIItemCraftContextNotifier, craftType)
MEMBERS(UIAlchemyContextNotifier)
MEMBERS(UIShopContextNotifier, shopTypes)
MEMBERS(UIGotchaContextNotifier)
MEMBERS(UIEventGotchaContextNotifier)
MEMBERS(UIMonthlyShopSlotContextNotifier)
MEMBERS(UIMailContextNotifier)
MEMBERS(UIGameNoticeContextNotifier)
MEMBERS(UIFriendContextNotifier)
MEMBERS(UIChatRoomContextNotifier)
MEMBERS(UIGuildChatContextNotifier)
MEMBERS(UIFlagPvpContextNotifier, flagPvpTypes)
MEMBERS(UIMissionContextNotifier)
MEMBERS(UIMissionSetContextNotifier, missionSetTypes)
MEMBERS(UIRaidContextNotifier)
MEMBERS(UIRaidOfficeSlotContextNotifier)
MEMBERS(UIManorDefenseContextNotifier)
MEMBERS(UIMiniGameContextNotifier)
MEMBERS(UIInnFreeInteractionContextNotifier)
MEMBERS(UIInnRelationContextNotifier)
MEMBERS(UISpecialQuestPackContextNotifier, questPackCategories)
MEMBERS(UISpecialDailyRewardContextNotifier)
MEMBERS(UISpecialGrowRewardContextNotifier)
MEMBERS(UISpecialAchievementRewardContextNotifier)
MEMBERS(UIDailyAchievementEventContextNotifier)
MEMBERS(UIJumpingEventContextNotifier)
MEMBERS(UISeasonPassContextNotifier)
MEMBERS(UIUnifiedEventContextNotifier)

void UIReferenceContextNotifier::OnInited() {
    // Without the default context its own types count 0 until somebody sets a context, since Check
    // answers 0 for null.
    if (!useDefaultContext) return;
    const auto context = std::make_shared<ReferenceContext>();
    context->targetNotifierName = targetNotifierName;
    // Leads back into Init through Invalidate; that returns at once, as its flag is already up.
    SetContext(context);
}

/// The count of that badge's last drawing: it isn't counted again here.
static const Notifies<ReferenceContext> reference(NotifierType::Reference, [](const ReferenceContext& context) {
    // A badge can be found only after its Init has registered it.
    const UINotifier* target = NotifierManager::Instance().Find(context.targetNotifierName);
    if (!target) LogWarning("ReferenceNotifier - no target notifier:" + std::string(context.targetNotifierName.View()));
    // The target counts on while it is held back, so this badge may show when the target doesn't.
    return target ? target->NotifyCount() : 0;
});

}  // namespace game
