#pragma once

#include "data/RankRecords.h"
#include "engine/base/Func.h"

namespace game {

class Accounts;

/// Scores that the servers keep under a name, one for each team.
class ScoreBoard {
public:
    using Ranks = List<Ptr<RankDataSchema>>;

    ScoreBoard(Accounts& accounts, const String& name) : accounts(accounts), name(name) {}
    int64_t ScoreOf(const String& teamId) const;  // 0: it has none
    void Write(const String& teamId, int64_t score) const;

    /// The best first, with their places. The road's companies are among them: `road` tells the score of each, by its number.
    Ranks Ranking(const Func<int64_t(size_t company)>& road) const;
    // The same for scores that are kept elsewhere.
    static Ptr<RankDataSchema> Row(const String& id, int64_t score);
    static Ranks Place(Ranks rows);

private:
    Accounts& accounts;
    const String name;
};

}  // namespace game
