/*
 * Plays an arena battle through the client's own network service against the server in the same
 * process, drawing with a null renderer. The constructor sets up session, hero and game and sends
 * the login; replies lead on to the choice of heroes and to Ready. OnGameReady then calls Enter,
 * which prepares the stage and asks to enter, and OnGamePlay starts the fight. Play supplies the
 * frames and the time in which this happens. Session, server and network services are shared by
 * the process, so two of these battles can't live side by side.
 */
#pragma once

#include "account/modes/ArenaRule.h"
#include "account/team/GameOptionManager.h"
#include "account/team/Session.h"
#include "arena/battle/GameMode_Arena.h"
#include "arena/battle/WorldInfo.h"
#include "arena/net/Messages.h"
#include "arena/net/NetworkService.h"
#include "arena/room/RoomCommands.h"
#include "arena/room/RoomNotices.h"
#include "arena/server/Actor.h"
#include "arena/server/World.h"
#include "arena/solo/Server.h"
#include "battle/rules/actor/ActorManager.h"
#include "core/MainThreadWorker.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/LayoutRecords.h"
#include "data/TeamRecords.h"
#include "engine/record/Copy.h"
#include "engine/render/Renderer.h"
#include "tests/battle/BattleRunner.h"

namespace game {

/// A live battle alone, without a screen: what the client does, the server in it hears, and what that says is done here.
class SoloBattle {
public:
    /// `beside`: heroes of one's own who come, too, where a place has room for several.
    SoloBattle(int32_t race, int32_t level, const Func<void(Arena::Virtual::Server&)>& create, List<Ptr<ActorSchema>> beside = Empty) {
        using Arena::ResultCode;
        // Work queued for the main thread is run before each frame, so it moves on while Play is
        // running and stands still between calls.
        app.beforeFrame = [](float) { MainThreadWorker::Instance().RunPending(); };
        const Ptr<TeamSchema> team = Clone(TeamRows().initialTeamData);
        team->_id = "me";
        Session::Instance().Init(team);
        GameOptionManager::Instance().SetAutoBattleMode(AutoBattleModeType::Manual);  // this device may remember another
        const auto hero = std::make_shared<ActorSchema>();
        hero->_id = "hero";
        hero->teamId = team->_id;
        hero->race = race;
        hero->grade = 1;
        hero->level = level;
        Server().luckSeed = 3;
        Server().SetActorInfo(hero);
        // Called when seed and first hero are already in the server, so the callback can create a
        // game that relies on both.
        create(Server());
        NS_Arena& arena = NetworkServiceManager::Create<NS_Arena>();
        // Both handlers are registered before the login goes out, so that no notice can come
        // before there is somebody to hear it.
        arena.GetResponse<ArenaNet::OnGameReady>().Register([this](const auto&) { Enter(); });
        arena.GetResponse<ArenaNet::OnGamePlay>().Register([](const auto&) { Stage::Instance()->OnPlayBattle(); });
        // The list is captured by value, as the reply may come when the constructor and its
        // parameter are gone.
        arena.GetCommand<ArenaNet::LoginByToken>().Request("vr", 9999, [beside](ResultCode) {
            Line()->GetCommand<ArenaNet::SelectHero>().Send("hero", Empty, [beside](ResultCode) { ChooseAlso(beside, 0); });
        });
    }
    ~SoloBattle() {
        // The handlers hold this object, so the services end first, while app and the other
        // members still exist.
        NetworkServiceManager::ShutdownAll();
        Session::End();
    }

    static Arena::Virtual::Server& Server() { return Arena::Virtual::Server::Instance(); }
    static NS_Arena* Line() { return NetworkServiceManager::Find<NS_Arena>(); }
    static IActor* Hero() { return Stage::PlayerActor(); }
    static BattleResult Result() { return Stage::Instance() ? Stage::Instance()->Result() : BattleResult::None; }

    // Runs frames until the condition holds or the time is used up, and tells whether it held. It
    // is tested before each frame and once more after the last, so what the final frame brings
    // about still counts. With zero seconds no frame runs and the condition is merely tested.
    template <class Until>
    bool Play(float seconds, Until until) {
        for (float played = 0; played < seconds; played += Frame) {
            if (until()) return true;
            app.Frame(Frame);
            // Stuns, blessings and the end of the game go by the servers' time.
            TimeUtil::SyncTick(int64_t(now += Frame * 1000));
        }
        return until();
    }

    static constexpr float Frame = 1.0f / 30;

private:
    /// The server hears of one hero at a time.
    static void ChooseAlso(const List<Ptr<ActorSchema>>& heroes, size_t next) {
        // The end of the chain, reached at once with an empty list. With two heroes it goes:
        // choose the first, await the reply, choose the second, await the reply, Ready.
        if (next == heroes.size()) return Line()->GetCommand<ArenaNet::Ready>().Request();
        Server().SetActorInfo(heroes[next]);
        Line()->GetCommand<ArenaNet::SelectHero>().Send(heroes[next]->_id, Empty,
                                                        [heroes, next](Arena::ResultCode) { ChooseAlso(heroes, next + 1); });
    }
    void Enter() {
        const ArenaRule& rule = *Line()->Rule();
        constexpr std::string_view Prefix = "Battle_";  // of a scene's name, which its ground hasn't
        const std::string_view level = rule.levelName.View();
        // "Battle_Den" becomes "Den", and a name without the prefix stays whole. The copy is
        // needed because a string_view has no c_str and needn't end in a zero.
        const std::string place(level.starts_with(Prefix) ? level.substr(Prefix.size()) : level);
        BattleContent::AddGround(app.GetWorld(), place.c_str());
        Stage& stage = *Stage::Instance();
        stage.Init(Line()->GameModeType(), rule.customLayoutId, nullptr);
        stage.OnStartBattle();
        // Entering is requested from within the reply to the world info, which keeps the two in
        // order.
        Line()->GetCommand<ArenaNet::GetWorldInfo>().Request(
            [](Arena::ResultCode) { Line()->GetCommand<ArenaNet::EnterGame>().Request([](Arena::ResultCode) {}); }, false);
    }

    // A double, because a frame lasts 33.33 ms: whole milliseconds would lose a third of one each
    // frame, about 10 ms in a second of play.
    double now = double(Now());
    // Declared before app, which is built on it: members are destroyed in reverse order, so the
    // renderer outlives the application.
    std::unique_ptr<Renderer> renderer = MakeNullRenderer();
    Application app{*renderer};
};

}  // namespace game
