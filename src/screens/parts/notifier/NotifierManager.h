#pragma once

#include "core/Game.h"
#include "core/Singleton.h"
#include "engine/base/Dict.h"
#include "engine/base/List.h"
#include "engine/base/PerWorld.h"
#include "engine/base/Ptr.h"
#include "screens/parts/notifier/NotifierType.h"

namespace game {

class UINotifier;
struct PlanSchema;

/// What a badge asks about: filters that its screen fills. An empty one asks about everything.
struct NotifierContextBase {
    virtual ~NotifierContextBase() = default;
};

/// Counts what waits for the player, kind by kind, and keeps the badges that show it current.
///
/// A feature says in its own file what its kind counts:
///
///     const Notifies<NullContext> daily(NotifierType::DailyReward, [](const NullContext&) { return IsRewardDue() ? 1 : 0; });
///
/// Counting may walk through everything that a company owns. It is therefore done for one badge a frame, and only when something has
/// changed: a kind's schedule has begun anew, or somebody has said so.
class NotifierManager : public Component, public Singleton<NotifierManager> {
    COMPONENT(NotifierManager, Component)
public:
    static constexpr const char* ObjectName = "~NotifierManager";

    /// The sum over the types; kinds that know nothing about such a context count nothing.
    static int32_t Check(const List<NotifierType>& types, const NotifierContextBase* context);

    /// While a picker of things is open, new gear and runes must not light up beside it.
    static inline PerWorld<bool> SuppressEquipNew;

    void Invalidate(const List<NotifierType>& types);
    void InvalidateAll();

    // ---- for badges ----
    void RegisterWidget(UINotifier& badge);
    void RegisterParentWidget(UINotifier& badge);
    void ScheduleInvalidate(UINotifier& badge);
    UINotifier* Find(const String& name);

    struct Kind {
        NotifierType type;
        Func<int32_t(const NotifierContextBase&)> check;
        List<Ptr<PlanSchema>> (*plans)();  // at whose starts it is counted anew; null: none
    };
    static void Register(Kind kind);

protected:
    void OnCreate() override;
    void OnUpdate() override;

private:
    List<Ref<UINotifier>> _allWidgets, _parentWidgets, _invalidateQueue;
};

template <class ContextT>
struct Notifies {
    Notifies(NotifierType type, int32_t (*check)(const ContextT&), List<Ptr<PlanSchema>> (*plans)() = nullptr) {
        NotifierManager::Register({type, [check](const NotifierContextBase& context) {
            const auto* own = dynamic_cast<const ContextT*>(&context);
            return own ? check(*own) : 0;
        }, plans});
    }
};

}  // namespace game
