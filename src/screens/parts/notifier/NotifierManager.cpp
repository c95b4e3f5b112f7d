/*
 * Keeps the list of everything that can be counted, and answers a badge by summing the kinds that
 * fit its types and context. Account changes and the starts of a kind's plans, both hooked up in
 * OnCreate, call Invalidate on the outer badges, which puts them into a queue. OnUpdate takes one
 * of them a frame and lets it count itself together with its nested badges.
 */
#include "screens/parts/notifier/NotifierManager.h"

#include "account/economy/AccountChanges.h"
#include "data/TimeEventSystem.h"
#include "engine/base/Guard.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"
#include "engine/text/Format.h"
#include "screens/parts/notifier/UINotifier.h"

namespace game {

MEMBERS(NotifierManager)
RECORD_ENUM(NotifierType, None, Reference, ActorEnchantable, ActorEvolvable, ActorSkillLevelUp, ActorAttributeLevelUp, ActorAwakening,
            ActorAwkSkill, BagFull, ItemCraft, Alchemy, EquipNew, StackableItemNew, RuneNew, ElStoneNew, PetNew, EquipUpgradable,
            RuneUpgradable, Shop, ShopDiscount, DailyReward, MailOpened, GuildMailOpened, SpecialDailyReward, SpecialGrowReward,
            SpecialAchievementReward, AchievementDaily, AchievementWeekly, AchievementAdventure, AchievementActor, AchievementGrowing,
            AchievementGuild, AchievementActorChallenge, AchievementGuildMember, AchievementGuildMemberWeeklyAchievementScore, Mission,
            FlagPvp, SurvivalPvp, Raid, RaidOfficeSlot, NormalRaid, CorruptedRaid, EtcRaid, RaidOfficeReward, GotchaFreePick, EventGotcha,
            GotchaItemPick, InnFreeInteraction, InnRelation, AcceptableSpecialQuestPack, CompletableSpecialQuestPack, Friendship,
            FriendIvite, FriendCommonReward, ChatRoom, GuildChat, MiniGame, CashShopAccumEventReward, CashShopProduct,
            CashShopBuyableProduct, CashShopAdmobProduct, AssignableMercenarySlot, ManorDefense, WorldBoss, GameNoticeOpened,
            ExpeditionNormalMission, ExpeditionAdventMission, ExpeditionManorDefense, RozoSupportEvent, NewCostume, GuildWarOffense,
            GuildWarFortress, GuildApplicant, ItemLocation, MonthlyShopSlot, UnifiedEvent, ChessFullFreeCoin, JumpingEvent, SeasonPass,
            DailyAchievementEvent)

namespace {

/// One type may have several kinds: one for each context that it can answer.
std::vector<NotifierManager::Kind>& Kinds() {
    // Inside the function, so that it exists at the first Register, whichever file's static
    // objects are built first.
    static std::vector<NotifierManager::Kind> kinds;
    return kinds;
}

bool IsGone(const Ref<UINotifier>& badge) { return !badge || badge->IsDying(); }

// One type in common is enough; an empty list shares with none.
bool Shares(const List<NotifierType>& some, const List<NotifierType>& others) {
    for (const NotifierType type : some)
        if (others.Contains(type)) return true;
    return false;
}

}  // namespace

// A kind with plans must be here before OnCreate, which reads the list once to set the timers.
// Check reads it at each call.
void NotifierManager::Register(Kind kind) { Kinds().push_back(std::move(kind)); }

int32_t NotifierManager::Check(const List<NotifierType>& types, const NotifierContextBase* context) {
    int32_t count = 0;
    // A badge that has been given no context counts nothing, whereas one with an empty context
    // counts everything.
    if (!context) return 0;
    // All kinds of a type are asked, and those made through Notifies answer 0 if the context isn't
    // theirs. A type that stands twice in the list is counted twice.
    for (const NotifierType type : types)
        for (const Kind& kind : Kinds())
            if (kind.type == type) Guarded("badge", [&] { count += kind.check(*context); });
    return count;
}

void NotifierManager::OnCreate() {
    // What has changed isn't looked at: all active outer badges are counted anew.
    AccountChanges::Instance().Told.Add(this, [this](uint32_t) { InvalidateAll(); });
    for (const Kind& kind : Kinds()) {
        if (!kind.plans) continue;
        // Names the child object and begins the keys of its timers: DailyReward gives
        // DailyReward_Plan_0, DailyReward_Plan_1 and so on.
        const char* name = EnumNames(&kind.type)->NameOf(int32_t(kind.type));
        TimeEventSystem& times = TimeEventSystem::Attach(GetWorld().Create(name, &Object()));
        int index = 0;
        // The plans are asked for once, here; one that is added later gets no timer.
        for (const Ptr<PlanSchema>& plan : kind.plans())
            times.SetPlanStartTime(Format("{0}_Plan_{1}", name, index++), TimeEventPriority::Medium, plan)
                .SetOnTime([this, type = kind.type](int64_t) {
                // `type` is a copy, because `kind` refers into a vector that a later Register may
                // move.
                Invalidate({type});
                return TimeEventOnTimeResult::StopRunning;
            });
    }
}

void NotifierManager::RegisterWidget(UINotifier& badge) {
    // Badges don't take themselves off the list when they die, so it is swept whenever one is
    // added.
    std::erase_if(_allWidgets, IsGone);
    if (!_allWidgets.Contains(Ref<UINotifier>(&badge))) _allWidgets.push_back(&badge);
}
void NotifierManager::RegisterParentWidget(UINotifier& badge) { _parentWidgets.push_back(&badge); }
void NotifierManager::ScheduleInvalidate(UINotifier& badge) {
    // A badge that is asked for several times before its turn is counted once, at its first place.
    if (!_invalidateQueue.Contains(Ref<UINotifier>(&badge))) _invalidateQueue.push_back(&badge);
}

// Of several living badges with one name the first registered answers, even if it is switched off.
UINotifier* NotifierManager::Find(const String& name) {
    for (const Ref<UINotifier>& badge : _allWidgets)
        if (!IsGone(badge) && badge->notifierName == name) return badge.Get();
    return nullptr;
}

void NotifierManager::Invalidate(const List<NotifierType>& types) {
    std::erase_if(_parentWidgets, IsGone);
    // Backwards, so that the badges registered last are queued first.
    for (size_t i = _parentWidgets.size(); i-- > 0;) {
        UINotifier& badge = *_parentWidgets[i];
        if (!badge.Object().IsActive()) continue;
        bool concerned = Shares(badge.types, types);
        // Nested badges aren't in this list. A match in a direct child therefore queues the
        // parent, which counts its children along.
        for (const Ref<UINotifier>& child : badge.Children()) concerned = concerned || (!IsGone(child) && Shares(child->types, types));
        if (concerned) badge.Invalidate();
    }
}

void NotifierManager::InvalidateAll() {
    _invalidateQueue.clear();
    std::erase_if(_parentWidgets, IsGone);
    for (size_t i = _parentWidgets.size(); i-- > 0;)
        if (_parentWidgets[i]->Object().IsActive()) _parentWidgets[i]->Invalidate();
}

void NotifierManager::OnUpdate() {
    while (!_invalidateQueue.empty()) {
        const Ref<UINotifier> badge = _invalidateQueue.front();
        // Taken out before it counts: if it asks again meanwhile, it gets a new place instead of
        // being found in the queue and passed over.
        _invalidateQueue.erase(_invalidateQueue.begin());
        // Passing over these doesn't use up the frame's one count. A badge that is switched on
        // again queues itself in OnEnable unless it is nested.
        if (IsGone(badge) || !badge->Object().IsActive()) continue;
        badge->InvalidateIndirect();
        return;
    }
}

}  // namespace game
