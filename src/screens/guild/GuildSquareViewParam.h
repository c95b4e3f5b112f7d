#pragma once

#include <optional>

#include "core/ViewParam.h"
#include "data/GuildRecords.h"
#include "engine/base/Math.h"

namespace game {

/// Whose yard it is, and what stands there.
struct GuildSquareViewParam : ViewParam {
    GuildSquareViewParam() = default;
    GuildSquareViewParam(Ptr<GuildSchema> guild, const List<Ptr<GuildSquareSchema>>& guildSquares);

    Ptr<GuildSchema> guildSchema;
    Ptr<GuildSquareSchema> guildSquareSchema;  // null: nothing stands there yet
    std::optional<Vec3> startupPos;            // where the hero stood when the player left

    /// Brings the yard to how it has been planned. A plan that is here keeps its house and its kind of yard.
    void ApplyGuildSquareSchema(const GuildSquareSchema* src);
};

}  // namespace game
