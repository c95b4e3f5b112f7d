#include <algorithm>

#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/stage/BattleViewParam.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/speech/CallOut.h"
#include "battle/show/speech/ToldBefore.h"
#include "engine/base/PerWorld.h"
#include "engine/object/Component.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

struct Calls {
    int32_t battleSeed = 0;
    List<String> keys = Empty;
};
PerWorld<Calls> lastCalls;

/// What is said in one battle only, line after line: each as soon as the first of the heroes comes near somebody of its race. How to win
/// comes before all else, while there is still time to do it. Who tries the battle again hears nothing but that.
class StageWords : public Component {
    COMPONENT(StageWords, Component)
public:
    struct Line {
        int32_t near = 0;     // the race; 0: whoever it is
        bool isOurs = false;  // said by the hero; else by the other
        bool isCall = false;  // how to win against the other
        String during;        // only while the other does that, "skill3" for example; "mark": while a blow of his is marked on the ground
        float after = 0;      // seconds, from the line before or from the meeting
        String text;
        bool isSaid = false;
        static const RecordType Type;
    };

protected:
    void OnEnable() override {
        const auto* battle =
            ViewLoader::HasInstance() ? ViewLoader::Instance().GetViewParam<BattleViewParam>(ViewType::BattleView) : nullptr;
        if (!battle) return;
        *lastCalls = {battle->battleSeed, Empty};
        for (const Line& line : lines)
            if (line.isCall) lastCalls->keys.push_back(line.text);
    }
    void OnUpdate() override {
        const ActorGroup* heroes = Stage::PlayerGroup();
        IActor* hero = heroes ? heroes->Anchor() : nullptr;  // also of those whom one only watches
        if (!hero || hero->IsDead()) return;
        const float seconds = GetWorld().Clock().delta;
        callIsRead -= seconds;
        IActor* other = nullptr;
        Line* line = Next(*hero, other);
        if (line != std::exchange(awaited, line)) waited = 0;
        if (!line || (!line->isCall && callIsRead > 0) || (waited += seconds) < line->after) return;
        IActor& speaker = line->isOurs ? *hero : *other;
        if (line->isCall) CallOut(speaker, line->text, *other);
        else speaker.Events().Said(speaker, line->text);
        ToldBefore::Add(line->text);
        constexpr float TimeToRead = 2.4f;
        if (line->isCall) callIsRead = TimeToRead;
        line->isSaid = true;
    }

private:
    /// Null: nobody whom a line is about is near.
    Line* Next(const IActor& hero, IActor*& other) {
        for (Line& line : lines)
            if (line.isCall && !line.isSaid && (other = Met(hero, line))) return &line;
        const auto isOver = [](const Line& line) { return line.isCall || line.isSaid || ToldBefore::Has(line.text); };
        for (size_t next = told; next < lines.size(); ++next) {
            if (isOver(lines[next]) || !(other = Met(hero, lines[next]))) continue;
            told = next;  // who has gone says no more
            return &lines[next];
        }
        return nullptr;
    }
    static bool Does(const IActor& actor, const String& what) {
        if (what == "") return true;
        const List<WarningInfo>* marks = what == "mark" ? actor.ActionSystem().GetWarningInfos() : nullptr;
        return marks ? !marks->empty() : AnimationStateUtility::Str(actor.AnimationSystem().CurState()) == what.View();
    }
    static IActor* Met(const IActor& hero, const Line& line) {
        const float near = line.isCall ? 15 : 8;  // there must be time to do what is called
        for (const auto& actor : ActorManager::Instance().Actors())
            if (actor && !actor->IsDead() && (line.near == 0 || actor->Parameter().RaceType() == line.near) && Does(*actor, line.during) &&
                MathHelper::ActorDistanceWithRadius(hero.Position(), *actor) < near)
                return actor.Get();
        return nullptr;
    }

    List<Line> lines = Empty;
    size_t told = 0;
    Line* awaited = nullptr;
    float waited = 0, callIsRead = 0;
};
RECORD_IN(StageWords, Line, near, isOurs, isCall, during, after, text)
MEMBERS(StageWords, lines)

}  // namespace

List<String> CallsOf(int32_t battleSeed) { return lastCalls->battleSeed == battleSeed ? lastCalls->keys : List<String>(Empty); }

}  // namespace game
