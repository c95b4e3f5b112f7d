#include "screens/adventure/map/UIAdventureMapContextSwitcher.h"

#include "engine/object/Members.h"

namespace game {

MEMBERS(UIAdventureMapContextSwitcher)

bool UIAdventureMapContextSwitcher::Visible() const { return false; }
void UIAdventureMapContextSwitcher::Show() {}
void UIAdventureMapContextSwitcher::Hide() {}

}  // namespace game
