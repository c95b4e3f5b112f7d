#pragma once

#include "account/adventure/Quest.h"
#include "engine/base/Ptr.h"

namespace game {

struct SpecialQuestPackData;

/// What the quest tracker can follow.
class UIQuestChaseSource {
public:
    enum class Type : int32_t { MainQuest, SubQuest, ArealQuest, SpecialQuest, Raid };

    // Null for null.
    static Ptr<UIQuestChaseSource> FromQuest(Quest* quest);
    static Ptr<UIQuestChaseSource> FromSpecialQuest(QuestGroup* group);

    Type type = Type::MainQuest;
    Quest* quest = nullptr;                   // of all kinds but special ones
    QuestGroup* specialQuestGroup = nullptr;  // whose present quest it is

    /// The quest that it is about now. Null for a group without quests.
    Quest* TargetQuest() const { return specialQuestGroup ? specialQuestGroup->GetPlayingQuest() : quest; }
    /// The one that is named for it: some only lead on to the next.
    Quest* RepQuest() const;
    /// -1: nobody knows.
    int32_t GetAreaId() const;
    /// There is something to do for it, and the player may know of it.
    static bool CheckQuestAccessibility(const Quest& quest, bool checkQuestBookVisibility);
    bool CheckAccessibility(bool checkQuestBookVisibility) const;
    bool IsAvailableInAutoPathFind() const { return CheckAccessibility(true); }
    /// The player has said yes to it, or to the inn's list on which it stands. The road is nobody's wish.
    static bool IsTakenOn(const Quest& quest);
    bool IsTakenOn() const { return TargetQuest() && IsTakenOn(*TargetQuest()); }
    /// The party walks there by itself.
    bool IsChaseRunning() const;
    bool operator==(const UIQuestChaseSource& other) const = default;
};

/// The one quest that the player follows, kept on his device. When it is over, the next one is chosen by itself.
class QuestChaseManager {
public:
    /// Needs a running story.
    static QuestChaseManager& Instance();
    QuestChaseManager();

    /// Null: none.
    const Ptr<UIQuestChaseSource>& Source() const { return _source; }
    // True: another one is followed now.
    bool TryToChaseQuest(Quest* quest);
    bool TryToChaseQuest(const Ptr<UIQuestChaseSource>& source);
    /// Only when there is nothing left to do for the present one.
    bool TryAutoChaseQuest();

private:
    bool TryAutoChaseSubQuest(int32_t areaId);
    bool TryAutoChaseSubQuests(int32_t firstTryAreaId);
    bool TryAutoChaseSpecialQuest(const SpecialQuestPackData* first);

    Ptr<UIQuestChaseSource> _source;
};

}  // namespace game
