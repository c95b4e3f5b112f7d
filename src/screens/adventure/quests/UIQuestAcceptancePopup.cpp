#include "screens/adventure/quests/UIQuestAcceptancePopup.h"

#include "engine/object/Members.h"
#include "screens/adventure/quests/AdventureQuestNameHelper.h"
#include "text/Localizer.h"
#include "ui/UIMessagePopup.h"

namespace game {

MEMBERS(UIQuestAcceptancePopup)

/// A plain question, until the popup has a picture of its own.
void UIQuestAcceptancePopup::Show(Quest& quest, UIPopupCallback callback) {
    const auto& words = AdventureQuestNameHelper::Instance();
    UIMessagePopup::Show(words.GetCommonQuestHead(quest), words.GetCommonQuestDesc(quest), Localizer::LT("PopupBtn_Yes"),
                         Localizer::LT("PopupBtn_Cancel"), std::move(callback));
}

}  // namespace game
