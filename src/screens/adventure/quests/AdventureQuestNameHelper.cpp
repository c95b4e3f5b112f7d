#include "screens/adventure/quests/AdventureQuestNameHelper.h"

#include "account/adventure/AdventureQuestDescTool.h"
#include "engine/object/Members.h"

namespace game {

MEMBERS(AdventureQuestNameHelper)

String AdventureQuestNameHelper::GetCommonQuestHead(const Quest& quest) const { return GetCommonQuestDesc(quest); }
String AdventureQuestNameHelper::GetCommonQuestDesc(const Quest& quest) const {
    return AdventureQuestDescTool::BuildNormalQuestTitleName(quest.Data().name);
}
String AdventureQuestNameHelper::GetSpecialQuestLocalKeyCode(const Quest& quest, const String& code) {
    return Format("{0}_{1}", quest.Data().name, code);
}

}  // namespace game
