/*
 * Registers the "look" maker with the sources it reads and passes their folder on to MakeAtlases.
 */
#include "tools/content/Command.h"
#include "tools/content/draw/MakeAtlases.h"

namespace content {

static const Maker look("look", {"look/frames.json", "look/signs.json", "look/logo.svg", "look/theme.json", "look/drawings"},
                        [](const std::string& source, const std::string& output) { MakeAtlases(source + "/look", output); });

}  // namespace content
