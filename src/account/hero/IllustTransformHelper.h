#pragma once

#include "core/Game.h"
#include "engine/base/String.h"
#include "engine/object/Component.h"

namespace game {

struct IllustTransformConfig;

/// Beside a hero's full picture: its size and place, which differ from race to race and from screen to screen.
class IllustTransformHelper : public Component {
    COMPONENT(IllustTransformHelper, Component)
public:
    /// Without a row, in the table neither, the picture has its own size.
    void Refresh(int32_t raceType, const IllustTransformConfig* config = nullptr);

private:
    String category;  // of the table's rows
};

}  // namespace game
