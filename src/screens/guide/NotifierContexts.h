/*
 * Pairs each kind of badge with the data it needs to decide what to count. A context struct
 * carries the filter, and a notifier component built on UINotifierEx is typed by that struct. The
 * null notifier makes its own context when it is initialised, while the macro-made ones add
 * nothing to UINotifierEx here, so their context has to be given to them. The structs hold plain
 * values and no logic.
 */
#pragma once

#include "screens/guide/UINotifier.h"

namespace game {

// Declaring these is enough, because the contexts hold the schemas only through Ptr. Code that
// reads a schema's fields must include its full definition itself.
struct ActorSchema;
struct ItemSchema;
enum class ItemKindType : int32_t;

// What badges ask about. What is left out means all of it.

struct NullContext : NotifierContextBase {};
struct ReferenceContext : NotifierContextBase {
    String targetNotifierName;
};
struct ActorContext : NotifierContextBase {
    Ptr<ActorSchema> actor;
};
struct ItemContext : NotifierContextBase {
    Ptr<ItemSchema> item;
};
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
struct GuildChatContext : NotifierContextBase {};
struct FlagPvpContext : NotifierContextBase {
    List<int32_t> flagPvpTypes;
};
struct MissionSetContext : NotifierContextBase {
    List<int32_t> missionSetTypes;
};
struct InnFreeInteractionContext : NotifierContextBase {
    List<int32_t> raceTypes, interTypes;
};
struct InnRelationContext : NotifierContextBase {
    List<int32_t> raceTypes;
};
struct SpecialQuestPackContext : NotifierContextBase {
    List<int32_t> questPackTypes, questPackCategories, storyQuestRaces;
};
struct SeasonPassContext : NotifierContextBase {
    List<int32_t> seasonPassTypes;
};
struct UnifiedEventContext : NotifierContextBase {
    List<int64_t> unifiedEvents;
};

/// Repeats the count of another badge, which `targetNotifierName` names.
class UIReferenceContextNotifier : public UINotifierEx<ReferenceContext> {
    COMPONENT(UIReferenceContextNotifier, UINotifierEx<ReferenceContext>)
protected:
    void OnInited() override;
    // A field of the component itself, apart from the one of the same name in ReferenceContext.
    String targetNotifierName;
};

/// For kinds that need to know nothing.
class UINullContextNotifier : public UINotifierEx<NullContext> {
    COMPONENT(UINullContextNotifier, UINotifierEx<NullContext>)
protected:
    // The context carries no data, so an empty one can be set right at initialisation, with nobody
    // else supplying it.
    void OnInited() override { SetContext(std::make_shared<NullContext>()); }
};

// The struct's whole name is pasted in, so CONTEXT_BADGE(MailContext) declares
// UIMailContextNotifier on top of UINotifierEx<MailContext>. Renaming a struct therefore renames
// its component too.
#define CONTEXT_BADGE(Context)                                   \
    class UI##Context##Notifier : public UINotifierEx<Context> { \
        COMPONENT(UI##Context##Notifier, UINotifierEx<Context>)  \
    };
CONTEXT_BADGE(ActorContext)
CONTEXT_BADGE(ItemContext)
CONTEXT_BADGE(ItemCraftContext)
CONTEXT_BADGE(AlchemyContext)
CONTEXT_BADGE(ShopContext)
CONTEXT_BADGE(GotchaContext)
CONTEXT_BADGE(MailContext)
CONTEXT_BADGE(GameNoticeContext)
CONTEXT_BADGE(FriendContext)
CONTEXT_BADGE(ChatRoomContext)
CONTEXT_BADGE(GuildChatContext)
CONTEXT_BADGE(FlagPvpContext)
CONTEXT_BADGE(MissionSetContext)
CONTEXT_BADGE(InnFreeInteractionContext)
CONTEXT_BADGE(InnRelationContext)
CONTEXT_BADGE(SpecialQuestPackContext)
CONTEXT_BADGE(SeasonPassContext)
CONTEXT_BADGE(UnifiedEventContext)
#undef CONTEXT_BADGE

}  // namespace game
