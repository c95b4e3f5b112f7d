#pragma once

#include <string>
#include <vector>

#include "tools/content/layout/LayoutFiles.h"

namespace content {

/// The lessons of `content/lesson`, one file each: when it begins, and its steps.
///
///     {"startOn": [...], "cond": {...}, "steps": [
///       {"says": ["There you are.", "왔네요."], "gives": 7001},
///       {"says": ["Out we go.", "가요."], "pointsAt": {"guideType": "Click", "targetType": "GameObject", "targetVar": "CampView.SetOut"}}
///     ]}
///
/// A step does things (`does`, nodes as the game knows them), says something, points at something until it is touched, gives the reward of
/// an achievement and lets a tab count it (`refreshes`), in this order. Gifts are handed over in passing; one that deserves a scene of its
/// own is called `celebrates`. Who speaks stands at the left, or at `"side": "right"`, "top" or "top right": where what is pointed at
/// leaves room, for else he would change his corner while one reads.
///
/// `"aside"` has words that Kew says in passing, together with what the step gives: nobody has to touch them away.
///
/// `"doneBy"` is the deed of whoever has done by himself what the lesson teaches: he isn't led there any more, and gets `"then"`, one step.
///
/// What can't be done is passed over. Where nothing is left to point at, `"otherwise"` has the words that are said in its place. A step
/// with `"if"` or `"unless"`, a condition, is taken only then: whoever has been at Orrela's table needn't be led there.
class Lessons {
public:
    /// What can't be read is named in `faults`, with its place.
    Lessons(const std::string& source, std::vector<std::string>& faults);

    std::vector<WrittenWords> Words() const { return words; }
    /// As the game reads them.
    std::string Json() const;

private:
    std::vector<WrittenWords> words;
    std::vector<std::string> records;
};

}  // namespace content
