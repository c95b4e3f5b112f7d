/*
 * Pairs a guild with the square that its record names, and takes over a planned square.
 */
#include "screens/guild/GuildSquareViewParam.h"

#include "account/guild/GuildApi.h"
#include "engine/record/Copy.h"

namespace game {

GuildSquareViewParam::GuildSquareViewParam(Ptr<GuildSchema> guild, const List<Ptr<GuildSquareSchema>>& guildSquares)
    : guildSchema(std::move(guild)),
      guildSquareSchema(guildSchema ? GuildApi::FindGuildSquare(guildSquares, guildSchema->square) : nullptr) {}

void GuildSquareViewParam::ApplyGuildSquareSchema(const GuildSquareSchema* src) {
    const Ptr<GuildSquareSchema> copy = src ? Clone(*src) : nullptr;
    // Only places moves over, so the other fields of the record held here stay; otherwise the
    // pointer is replaced, by null when src is null.
    if (copy && guildSquareSchema) guildSquareSchema->places = copy->places;
    else guildSquareSchema = copy;
}

}  // namespace game
