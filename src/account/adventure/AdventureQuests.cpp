#include "account/adventure/AdventureQuests.h"

namespace game {

static const AdventureQuests notBegun;
const AdventureQuests* AdventureQuests::current = &notBegun;

}  // namespace game
