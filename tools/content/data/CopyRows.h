#pragma once

#include <string>
#include <vector>

namespace content {

/// A row that was copied: where it stands now, and what it says.
struct CopiedRow {
    std::string place, says;
};

/// Everything that makes a creature, under a free number: its figure, its movements, its skills and words. Nobody meets it yet. Without a
/// Korean name it keeps the old one's.
std::vector<CopiedRow> CopyCreature(const std::string& source, int type, const std::string& name, const std::string& korean = {});

/// Everything that makes a lamp on the road, as the next one after the last of a field: its battle, its words, and a quest of its own that
/// comes after the last one's.
std::vector<CopiedRow> CopyLamp(const std::string& source, const std::string& lamp, const std::string& after);

}  // namespace content
