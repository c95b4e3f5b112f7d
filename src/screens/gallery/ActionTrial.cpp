/*
 * Sets up a battle stage on which nobody comes as a stand for looking at animations. The step
 * `actions` is called again until it answers true: it pushes the stage, waits until its view has
 * started, then clears it and places a figure and a post. From there a routine on the figure plays
 * the states by itself, long after the step has ended. `orbit` shares only the camera with it, and
 * reaches that through input events spread over three frames.
 */
#include <algorithm>
#include <cstdlib>
#include <stdexcept>

#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/ModelData.h"
#include "battle/rules/actor/ModelLoader.h"
#include "battle/rules/skill/ActionEditorActionSystem.h"
#include "battle/rules/stage/GameCharacterMaker.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/camera/CameraController.h"
#include "battle/show/screen/BattleView.h"
#include "data/BalanceManager.h"
#include "data/Global.h"
#include "data/HeroRecords.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "engine/app/Application.h"
#include "engine/app/Driver.h"
#include "engine/input/Buttons.h"
#include "engine/object/World.h"
#include "screens/gallery/BattleTrial.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

using State = AnimationStateType;
using Utility = AnimationStateUtility;

constexpr int32_t PracticePost = 13;

int32_t FindRace(const std::string& name) {
    const ActorBalanceData& rows = ActorRows();
    // atoi gives 0 for a word without leading digits; unless a row has that number, the search by
    // model name follows.
    if (const int32_t number = std::atoi(name.c_str()); rows.FindRaceData(number)) return number;
    for (const auto& [race, row] : rows.raceDataMap)
        if (row->modelName == name) return race;
    throw std::runtime_error("there is no model " + name);
}

/// Those that were named; otherwise every blow and skill of the figure in which something happens.
std::vector<State> FindStates(const Character& figure, const std::vector<std::string>& words) {
    std::vector<State> states;
    // The first word is the step's own name and the second the model, so states begin with the
    // third.
    for (size_t i = 2; i < words.size(); ++i) {
        states.push_back(Utility::Parse(words[i]));
        if (!figure.HasState(states.back())) throw std::runtime_error("it has no animation " + words[i]);
    }
    if (!states.empty()) return states;
    for (const RuntimeActionData::Step& step : figure.ActionSystem().ActionData()->Steps())
        if ((Utility::IsAttackState(step.state) || Utility::IsSkillState(step.state)) && figure.HasState(step.state))
            states.push_back(step.state);
    // unique drops only equal neighbours, so the list is sorted first: 5, 3, 5 becomes 3, 5, 5 and
    // then 3, 5.
    std::ranges::sort(states);
    states.erase(std::ranges::unique(states).begin(), states.end());
    // PlayAll counts modulo the size of this list, which therefore must not be empty.
    if (states.empty()) states.push_back(State::Stay1);
    return states;
}

Character& Place(int32_t race, TeamFlagType side, Vec3 place, Vec3 ahead) {
    ModelLoader::Instance().PreloadForBattle(race, 0, 1);
    GameCharacterCreateParam param;
    param.type = side == TeamFlagType::Red ? ActorType::Hero : ActorType::Npc;
    param.schema = std::make_shared<ActorSchema>();
    param.schema->_id = Global::CreateObjectId();
    param.schema->race = race;
    param.schema->grade = param.schema->level = 1;
    param.teamFlag = side;
    param.pos = place;
    param.lookPos = ahead;
    // Both figures have to last, since PlayAll holds references to them and never ends by itself;
    // without AI it alone leads them.
    param.isImmortal = true;
    param.useAI = param.firstCreated = false;
    Character* made = GameCharacterMaker::Create(param);
    if (!made) throw std::runtime_error("there is no figure for race " + std::to_string(race));
    return *made;
}

/// One after the other, and again from the first. Each begins where the first did.
Routine PlayAll(Character& figure, Character& post, std::vector<State> states) {
    // The states come by value because the routine outlives the call that made the list.
    constexpr float Breath = 0.5f, Longest = 8;
    // Copies, taken before anything plays: animations may move either figure, and each round puts
    // both back here.
    const Vec3 place = figure.Position(), target = post.Position();
    const IAnimationSystem& animation = figure.AnimationSystem();
    for (size_t i = 0;; i = (i + 1) % states.size()) {
        figure.AnimationSystem().ForceChangeState(State::Stay1);
        figure.SetPosition(place);
        figure.LookAt(target, true);
        post.SetPosition(target);
        co_await Seconds(Breath);
        // The target is set before the state changes, so that the action has it from its
        // beginning.
        figure.FindSystem<ActionEditorActionSystem>()->SetActionTarget({.type = ActionTargetType::Actor, .target = &post, .vec = {}});
        figure.AnimationSystem().ForceChangeState(states[i]);
        // The length of the animation, but at least half a second: one of 0.2 waits 0.5, one of
        // 1.4 waits 1.4.
        co_await Seconds(std::max(Breath, figure.ModelData().GetAnimationLength(states[i])));
        // What it leads to belongs to it.
        const double end = figure.GetWorld().Clock().time + Longest;
        // A state that never returns to standing, such as one that loops, is cut off eight seconds
        // after its own length has passed.
        co_await Until([&] { return Utility::IsStayState(animation.CurState()) || figure.GetWorld().Clock().time > end; });
    }
}

void Show(const std::vector<std::string>& words) {
    constexpr float Nearest = 1.5f, Farthest = 3;
    // Goes through a copy, so that the loop holds even if destroying an actor changes the
    // manager's list.
    for (const auto& last : std::vector(ActorManager::Instance().Actors()))
        if (last) last->DestroyActor(0);
    const StageLayout* layout = Stage::Instance()->Layout();
    const StartPoint* start = layout ? layout->GetFirstStartPoint() : nullptr;
    // Without a layout or a start point the figure stands at the origin.
    const Vec3 place = start ? start->Object().Position() : Vec3{}, ahead = {1, 0, 0};
    Character& figure = Place(FindRace(words.at(1)), TeamFlagType::Red, place, place + ahead);
    // The post stands at the distance from which the figure strikes, within limits: a range of 0.8
    // gives 1.5, one of 6 gives 3.
    const float reach = Clamp(figure.ActionSystem().DefaultAttackRange(), Nearest, Farthest);
    Character& post = Place(PracticePost, TeamFlagType::Blue, place + ahead * reach, place);
    figure.GetWorld().Start(figure, PlayAll(figure, post, FindStates(figure, words)));

    CameraController& camera = *CameraController::Instance();
    // The type changes first, because the target belongs to the strategy that is current
    // afterwards.
    camera.ChangeType(CameraType::ActionEditor);
    camera.CurrentStrategy()->SetTarget(&figure.Object());
    static const CameraConfig none;
    camera.ChangeCameraArea(none, place, false);  // no leader walks into one, for which a battle would wait
    BattleView::Instance()->HideUI(figure);
}

/// actions MODEL|RACE [STATE...]: somebody plays these animations at a practice post, with all that they do, over and over; without
/// states all his blows and skills. The mouse's other button leads the camera around him, the wheel brings it closer; so does `orbit`.
const DriverStep actions("actions", [](const std::vector<std::string>& words) {
    if (!IsReadyForTrial()) return false;
    const BattleView* view = BattleView::Instance();
    if (!view || Stage::CurrentMode().Type != GameModeType::ActionEditor) {
        // Its result isn't needed: an unknown name throws here, before a scene is loaded for it.
        FindRace(words.at(1));
        const auto param = std::make_shared<BattleViewParam>();
        param->contentsType = BattleContentsType::Test;
        param->modeType = GameModeType::ActionEditor;
        param->levelSceneNames = {String("Battle_Yard")};
        param->stageData = std::make_shared<StageData>();  // on which nobody comes
        PushTrial(param);
        // Later calls find the view in this mode and pass over this block. A second `actions` on
        // the same stage does so too, and Show clears the earlier figures.
        return false;
    }
    if (!view->IsStarted()) return false;
    Show(words);
    return true;
});

/// orbit X Y [NOTCHES]: moves the mouse so many units with its other button down, and turns its wheel.
const DriverStep orbit("orbit", [](const std::vector<std::string>& words) {
    using Kind = InputEvent::Kind;
    // Counts the calls of one `orbit`; the last sets it back to 0 for the next.
    static int frame = 0;
    const auto number = [&](size_t i) { return i < words.size() ? float(std::atof(words[i].c_str())) : 0; };
    const auto send = [](Kind kind, int finger, Vec2 position, float wheel = 0) {
        InputEvent event;
        event.kind = kind;
        event.finger = finger;
        event.position = position;
        event.delta = {0, wheel};
        Application::Instance()->Handle(event);
    };
    constexpr Vec2 Middle = {0.5f, 0.5f};
    // Positions are shares of the window, measured on 1280 by 720: from the middle, 128 and 72
    // lead to 0.6, 0.6.
    const Vec2 end = Middle + Vec2{number(1) / 1280, number(2) / 720};
    switch (frame++) {  // the camera looks at the mouse once a frame
        case 0:
            send(Kind::PointerMove, 0, Middle);
            send(Kind::Wheel, 0, Middle, number(3));
            return false;
        case 1:
            // Pressed in the middle and moved in the same call, but released only in the next, so
            // that the camera sees one frame with the button down and the mouse moved.
            send(Kind::PointerDown, SecondButton, Middle);
            send(Kind::PointerMove, 0, end);
            return false;
        default:
            send(Kind::PointerUp, SecondButton, end);
            frame = 0;
            return true;
    }
});

}  // namespace
}  // namespace game
