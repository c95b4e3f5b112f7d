#pragma once

#include "account/adventure/Quest.h"
#include "core/Singleton.h"
#include "engine/base/Ptr.h"

namespace game {

/// What the quest tracker can follow.
class UIQuestChaseSource {
public:
    enum class Type : int32_t { MainQuest, SubQuest, ArealQuest, SpecialQuest, Raid };

    // Null for null.
    static Ptr<UIQuestChaseSource> FromQuest(Quest* quest);
    static Ptr<UIQuestChaseSource> FromSpecialQuest(QuestGroup* group);

    Type type = Type::MainQuest;
    Quest* quest = nullptr;                  // of all kinds but special ones
    QuestGroup* specialQuestGroup = nullptr;  // whose present quest it is

    /// The quest that it is about now. Null for a group without quests.
    Quest* TargetQuest() const;
    int32_t GetAreaId() const;
    bool IsAvailableInAutoPathFind() const;
    /// The party walks there by itself.
    bool IsChaseRunning() const;
    bool operator==(const UIQuestChaseSource& other) const = default;
};

/// The one quest that the player follows, kept on his device. When it is over, the next one is chosen by itself.
class QuestChaseManager : public Component, public Singleton<QuestChaseManager> {
    COMPONENT(QuestChaseManager, Component)
public:
    static constexpr const char* ObjectName = "~QuestChaseManager";

    const Ptr<UIQuestChaseSource>& Source() const { return _source; }
    // True: another one is followed now.
    bool TryToChaseQuest(Quest* quest);
    bool TryToChaseQuest(const Ptr<UIQuestChaseSource>& source);
    bool TryAutoChaseQuest();

private:
    Ptr<UIQuestChaseSource> _source;
};

}  // namespace game
