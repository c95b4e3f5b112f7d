/*
 * Pairs the questions that badges can ask with the badge classes that ask them. The structs carry
 * the filters; they share a base with a virtual destructor, which lets the dynamic_cast in
 * Notifies pick the checks that were written for that context. Two macros stamp out most of the
 * badge classes: one leaves the context to the screen or to useDefaultContext, the other also
 * copies one filter from a field of the badge. The reference and the null badge are written out,
 * because they fill their contexts in their own way.
 */
#pragma once

#include "screens/parts/notifier/UINotifier.h"

namespace game {

struct ActorSchema;
struct ItemSchema;
struct UILocationInfoSource;
// An enum declared with its underlying type is complete, so lists of it can be held here without
// knowing its values.
enum class ItemKindType : int32_t;

// What badges ask about. What is left out means all of it.

struct NullContext : NotifierContextBase {};
struct ReferenceContext : NotifierContextBase {
    // A name and not a pointer: it is looked up at each count, so the target may be made later
    // than the badge that repeats it.
    String targetNotifierName;
};
struct ActorContext : NotifierContextBase {
    Ptr<ActorSchema> actor;
};
struct ActorSkillContext : NotifierContextBase {
    Ptr<ActorSchema> actor;
    // Untouched it is 0, where the other single types in these contexts start at -1.
    int32_t skillType = 0;
};
struct ActorAttributeContext : NotifierContextBase {
    Ptr<ActorSchema> actor;
    int32_t attributeType = -1;
};
struct ItemContext : NotifierContextBase {
    Ptr<ItemSchema> item;
};
// The badge class below fills only itemKindTypes from its layout; itemType stays -1 unless whoever
// makes the context sets it.
struct StackableItemContext : NotifierContextBase {
    int32_t itemType = -1;
    List<ItemKindType> itemKindTypes;
};
struct BagContext : NotifierContextBase {
    List<ItemKindType> itemKindTypes;
};
struct ItemLocationContext : NotifierContextBase {
    Ptr<UILocationInfoSource> locationSource;
};
// Only craftType can come from the badge's layout. A context that is to be narrowed by itemTypes
// has to be made in code and given to SetContext.
struct ItemCraftContext : NotifierContextBase {
    int32_t craftType = -1;
    List<int32_t> itemTypes;
};
struct AlchemyContext : NotifierContextBase {
    List<int32_t> slotIdxs;
};
struct ShopContext : NotifierContextBase {
    List<int32_t> shopTypes;
};
struct GotchaContext : NotifierContextBase {
    List<int32_t> gotchaIds;
};
struct EventGotchaContext : NotifierContextBase {
    List<int32_t> costItemTypes;
};
struct MonthlyShopSlotContext : NotifierContextBase {
    List<int32_t> slotIds;
};
struct MailContext : NotifierContextBase {
    List<String> mailKeys;
};
struct GameNoticeContext : NotifierContextBase {
    List<String> gameNoticeIds;
};
struct FriendContext : NotifierContextBase {
    List<String> friendTeamIds;
};
struct ChatRoomContext : NotifierContextBase {
    String roomId;
};
// Empty like NullContext, but a type of its own: a check written for one answers 0 when it is
// asked with the other.
struct GuildChatContext : NotifierContextBase {};
struct FlagPvpContext : NotifierContextBase {
    List<int32_t> flagPvpTypes;
};
struct MissionContext : NotifierContextBase {
    List<int32_t> missionTypes;
};
struct MissionSetContext : NotifierContextBase {
    List<int32_t> missionSetTypes;
};
struct RaidContext : NotifierContextBase {
    List<int32_t> raidTypes;
};
struct RaidOfficeSlotContext : NotifierContextBase {
    List<int32_t> slotIds;
};
struct ManorDefenseContext : NotifierContextBase {
    List<int32_t> manorTypes;
};
struct MiniGameContext : NotifierContextBase {
    List<int32_t> miniGameTypes;
    bool isOnlyCurMiniGame = false;
};
struct InnFreeInteractionContext : NotifierContextBase {
    List<int32_t> raceTypes, interTypes;
};
struct InnRelationContext : NotifierContextBase {
    List<int32_t> raceTypes;
};
// Of the three filters the badge's layout can set questPackCategories alone; the other two stay
// empty in the context that it makes by itself.
struct SpecialQuestPackContext : NotifierContextBase {
    List<int32_t> questPackTypes, questPackCategories, storyQuestRaces;
};
struct SpecialDailyRewardContext : NotifierContextBase {
    List<int32_t> spDailyRewardTypes;
};
struct SpecialGrowRewardContext : NotifierContextBase {
    List<int32_t> spGrowRewardTypes;
};
struct SpecialAchievementRewardContext : NotifierContextBase {
    List<int32_t> setTypes;
};
struct DailyAchievementEventContext : NotifierContextBase {
    List<int32_t> setTypes;
};
struct JumpingEventContext : NotifierContextBase {
    List<int32_t> jumpingEventTypes;
};
struct SeasonPassContext : NotifierContextBase {
    List<int32_t> seasonPassTypes;
};
struct UnifiedEventContext : NotifierContextBase {
    List<int64_t> unifiedEvents;  // Global::MakeLong(event type, which one of it)
};

/// Repeats the count of another badge, which `targetNotifierName` names.
class UIReferenceContextNotifier : public UINotifierEx<ReferenceContext> {
    COMPONENT(UIReferenceContextNotifier, UINotifierEx<ReferenceContext>)
protected:
    // Takes the place of the inherited one, which would set a context without a name.
    void OnInited() override;
    String targetNotifierName;
};

/// For kinds that need to know nothing.
class UINullContextNotifier : public UINotifierEx<NullContext> {
    COMPONENT(UINullContextNotifier, UINotifierEx<NullContext>)
protected:
    // Doesn't look at useDefaultContext: there is no filter that a screen could fill, so the badge
    // can count from the start.
    void OnInited() override { SetContext(std::make_shared<NullContext>()); }
};

// These have no OnInited of their own. The inherited one sets an unfiltered context if
// useDefaultContext is on; otherwise the context stays null, and the badge's own types count 0
// until a screen calls SetContext.
#define CONTEXT_BADGE(Context)                                   \
    class UI##Context##Notifier : public UINotifierEx<Context> { \
        COMPONENT(UI##Context##Notifier, UINotifierEx<Context>)  \
    };
// ActorContext becomes UIActorContextNotifier here. The MEMBERS line in NotifierContexts.cpp has
// to use that same name.
CONTEXT_BADGE(ActorContext)
CONTEXT_BADGE(ActorSkillContext)
CONTEXT_BADGE(ActorAttributeContext)
CONTEXT_BADGE(ItemContext)
CONTEXT_BADGE(ItemLocationContext)
CONTEXT_BADGE(AlchemyContext)
CONTEXT_BADGE(GotchaContext)
CONTEXT_BADGE(EventGotchaContext)
CONTEXT_BADGE(MonthlyShopSlotContext)
CONTEXT_BADGE(MailContext)
CONTEXT_BADGE(GameNoticeContext)
CONTEXT_BADGE(FriendContext)
CONTEXT_BADGE(ChatRoomContext)
CONTEXT_BADGE(GuildChatContext)
CONTEXT_BADGE(MissionContext)
CONTEXT_BADGE(RaidContext)
CONTEXT_BADGE(RaidOfficeSlotContext)
CONTEXT_BADGE(ManorDefenseContext)
CONTEXT_BADGE(MiniGameContext)
CONTEXT_BADGE(InnFreeInteractionContext)
CONTEXT_BADGE(InnRelationContext)
CONTEXT_BADGE(SpecialDailyRewardContext)
CONTEXT_BADGE(SpecialGrowRewardContext)
CONTEXT_BADGE(SpecialAchievementRewardContext)
CONTEXT_BADGE(DailyAchievementEventContext)
CONTEXT_BADGE(JumpingEventContext)
CONTEXT_BADGE(SeasonPassContext)
CONTEXT_BADGE(UnifiedEventContext)
#undef CONTEXT_BADGE

/// Its layout says which it counts; nothing: all.
#define CONTEXT_BADGE_OF(Context, SOME)                          \
    class UI##Context##Notifier : public UINotifierEx<Context> { \
        COMPONENT(UI##Context##Notifier, UINotifierEx<Context>)  \
    protected:                                                   \
        void OnInited() override {                               \
            if (!useDefaultContext) return;                      \
            const auto context = std::make_shared<Context>();    \
            context->SOME = SOME;                                \
            SetContext(context);                                 \
        }                                                        \
                                                                 \
    private:                                                     \
        decltype(Context::SOME) SOME = Context().SOME;           \
    };
CONTEXT_BADGE_OF(StackableItemContext, itemKindTypes)
CONTEXT_BADGE_OF(BagContext, itemKindTypes)
CONTEXT_BADGE_OF(ItemCraftContext, craftType)
CONTEXT_BADGE_OF(ShopContext, shopTypes)
CONTEXT_BADGE_OF(FlagPvpContext, flagPvpTypes)
CONTEXT_BADGE_OF(MissionSetContext, missionSetTypes)
CONTEXT_BADGE_OF(SpecialQuestPackContext, questPackCategories)
#undef CONTEXT_BADGE_OF

}  // namespace game
