#include "ui/UIInfo.h"

namespace game {

MEMBERS(UISourceBase)
RECORD(UIInfoTagConfig, name, tagObject)

}  // namespace game
