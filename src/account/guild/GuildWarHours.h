#pragma once

#include "data/GuildRecords.h"

namespace game {

/// What the war's clock says. Whatever opens, closes or counts down by it asks here.
struct GuildWarHours {
    enum class State { Closed, Preparing, Open };

    State state = State::Closed;
    const GuildWarSeasonData* season = nullptr;  // null: there is no war now
    int32_t day = 0;                             // of the season, from 1
    int64_t reset = 0;                           // when this day began
    int64_t until = 0;                           // when the state is another; 0: nobody knows

    static GuildWarHours At(int64_t now);

    /// Tomorrow's forts and their guards may be changed until then.
    int64_t FortsClose() const;
    int64_t NextReset() const;

    bool IsOpen() const { return state == State::Open; }
    /// Tomorrow belongs to another season, or to none: nobody prepares for it.
    bool IsLastDay() const { return season && At(NextReset()).season != season; }
};

}  // namespace game
