#include "engine/object/Members.h"
#include "screens/adventure/quests/UIQuestAutoPathFinder.h"
#include "screens/adventure/quests/UIQuestChaseSource.h"

// Nobody follows quests yet.

namespace game {

MEMBERS(QuestChaseManager)
MEMBERS(UIQuestAutoPathFinder, isMainQuest)

Ptr<UIQuestChaseSource> UIQuestChaseSource::FromQuest(Quest*) { return nullptr; }
Ptr<UIQuestChaseSource> UIQuestChaseSource::FromSpecialQuest(QuestGroup*) { return nullptr; }
Quest* UIQuestChaseSource::TargetQuest() const { return quest; }
int32_t UIQuestChaseSource::GetAreaId() const { return -1; }
bool UIQuestChaseSource::IsAvailableInAutoPathFind() const { return false; }
bool UIQuestChaseSource::IsChaseRunning() const { return false; }

bool QuestChaseManager::TryToChaseQuest(Quest*) { return false; }
bool QuestChaseManager::TryToChaseQuest(const Ptr<UIQuestChaseSource>&) { return false; }
bool QuestChaseManager::TryAutoChaseQuest() { return false; }

void UIQuestAutoPathFinder::Init() {}
bool UIQuestAutoPathFinder::IsAvailable() const { return false; }
void UIQuestAutoPathFinder::InvalidateCurrentQuest(bool) {}
void UIQuestAutoPathFinder::RefreshUI() {}

}  // namespace game
