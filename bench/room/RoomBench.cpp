/*
 * Measures the screens of shared play under load: a full raid room, a raid at rest, the yard's
 * list of open rooms and a crowded yard. Each benchmark has a single iteration that also holds
 * loading and preparation, so the useful figures are the ones reported under their own names
 * through the Visits player. Apart from the raid, each sets a loaded case beside a barer one in
 * the same session, and their difference is what news, rows or walkers cost.
 */
#include "account/hero/ActorSchemaUtil.h"
#include "account/item/ItemSchemaUtil.h"
#include "account/team/Session.h"
#include "arena.pb.h"
#include "arena/battle/PuppetSystem.h"
#include "arena/net/NetworkService.h"
#include "arena/room/LobbyCommands.h"
#include "arena/room/RoomNotices.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/stage/GameCharacterMaker.h"
#include "bench/startup/Visits.h"
#include "data/GameType.h"
#include "data/TeamRecords.h"
#include "engine/app/Application.h"
#include "engine/record/Copy.h"
#include "engine/text/Format.h"
#include "screens/room/ArenaManager.h"
#include "screens/room/ArenaRoom.h"
#include "screens/room/UIArenaInvitePopup.h"
#include "screens/yard/UIArenaGameList.h"
#include "screens/yard/UIArenaGameListPopup.h"

using namespace game;

namespace {

/// A company of 300 heroes and 2,000 things.
void Grow() {
    TeamSchema& team = Team();
    // Reads the list that it lengthens, so once the first heroes are used up it copies their
    // twins. The team needs at least one hero to begin with. i never repeats, which keeps the new
    // ids apart.
    for (size_t i = 0; team.actors.size() < 300; ++i) {
        const Ptr<ActorSchema> twin = Clone(team.actors[i]);
        twin->_id = Format("twin {0}", int32_t(i));
        team.AddActor(twin);
    }
    for (int32_t i = 0; team.items.size() < 2000; ++i) {
        const Ptr<ItemSchema> thing = ItemSchemaUtil::CreateMaterial(50003, 1);
        thing->_id = Format("thing {0}", i);
        team.AddItem(thing);
    }
}
/// Of the processor, each time.
double SecondsOf(int times, const std::function<void()>& act) {
    const double begin = ProcessorSeconds();
    for (int i = 0; i < times; ++i) act();
    return (ProcessorSeconds() - begin) / times;
}
/// Four companies with four heroes each.
void Fill(Arena_GameInfo& game) {
    // Needs four heroes and at least one entry, from which the guests are copied. Entries that
    // exist get their heroes first, so the copies have them too.
    const List<Ptr<ActorSchema>>& heroes = Team().actors;
    for (const auto& own : game.entries) {
        own->actorInfo = heroes[0];
        own->subActorInfos = {heroes[1], heroes[2], heroes[3]};
    }
    while (game.entries.size() < 4) {
        const auto guest = Clone(game.entries[0]);
        // The size before the push makes the name: a game with one entry gets guest 1, guest 2 and
        // guest 3.
        guest->id = guest->teamName = Format("guest {0}", int32_t(game.entries.size()));
        game.entries.push_back(guest);
    }
}

/// A room that is full, news that come to it in every frame, and the choice among all one's heroes. What a frame costs without news stands
/// beside it.
void WaitInARoom(benchmark::State& state) {
    for (auto _ : state) {
        Visits player(state);
        Grow();
        player.Play("live open 1");
        player.See("room", ViewType::RaidRoomView);
        // Only after the room has been opened, because the line and its game are dereferenced
        // here.
        NS_Arena& line = *NetworkServiceManager::Find<NS_Arena>();
        Fill(*line.GameInfoPtr());
        // Hands the message straight to the response object, so the news needs no server and comes
        // exactly when the loop wants it. The frame's number as its value makes each one in the
        // loop differ from the one before.
        const auto tell = [&](int frame) {
            ArenaNet::OnChangeGameRequiredBattlePower::MessageType news;
            news.set_val(frame);
            line.GetResponse<ArenaNet::OnChangeGameRequiredBattlePower>().Take(news);
        };
        tell(0);
        player.Rest("full room");
        // Next to none of the following frames is drawn, so the figures show the work of the
        // screen without the painting.
        player.DrawOneOf(1'000'000);
        const auto time = [&](const char* what, bool news) {
            constexpr int Frames = 200;
            // Seconds become milliseconds for each frame: 0.5 s over 200 frames are 2.5 ms.
            const double begin = ProcessorSeconds();
            for (int i = 0; i < Frames; ++i) {
                if (news) tell(i);
                player.Frame();
            }
            player.Tell(what, "ms a frame", (ProcessorSeconds() - begin) * 1000 / Frames);
        };
        time("no news", false);
        time("news", true);
        player.See("choice", [] { Application::Instance()->GetWorld().Find<ArenaRoom>()->ChooseHero(Empty); });

        // More of one's own, to take along. What their powers cost alone stands beside it.
        UIPopupBase::ForceDestroyAllPopup();
        // Opened after all other popups are gone, so the choice of heroes from the step before
        // doesn't add to the time.
        UIArenaInvitePopup& others = *UIArenaInvitePopup::Show(line.GameInfoPtr(), Empty);
        player.Tell("own heroes", "ms", 1000 * SecondsOf(20, [&] { others.ChangeTab("MyHeroBot"); }));
        player.Tell("their powers", "ms", 1000 * SecondsOf(20, [] {
            for (const auto& hero : Team().actors) benchmark::DoNotOptimize(ActorSchemaUtil::CalcBattlePower(*hero, 1, 15));
        }));
    }
}
BENCHMARK(WaitInARoom)->Unit(benchmark::kMillisecond)->Iterations(1);

/// A raid's panels while nobody moves.
void WatchARaid(benchmark::State& state) {
    for (auto _ : state) {
        Visits player(state);
        player.Play("live 1 4\nsleep 8");
        // Set once the raid has had time to begin, and before the rest that is reported.
        ActorManager::Instance().Playable = false;
        player.Rest("raid");
    }
}
BENCHMARK(WatchARaid)->Unit(benchmark::kMillisecond)->Iterations(1);

/// So many open rooms arrive while the yard's list lies open. What the records cost without rows stands beside it.
void SeeOpenRooms(benchmark::State& state) {
    for (auto _ : state) {
        Visits player(state);
        player.Play("open PlazaView\nsleep 3");
        // The list has to be open before the rooms arrive, or no rows would be made for them.
        UIArenaGameListPopup::Show();
        player.Play("sleep 2");
        ArenaManager& yard = ArenaManager::Instance();
        // The made rooms are copies of real ones, and an empty list would mean a division by zero
        // in the remainder below.
        if (yard.GameList().empty()) throw std::runtime_error("nobody has opened a room");
        // Keeps its own copy of the first list, because each update gives the yard another one
        // while this must stay the pattern.
        const auto rooms = [first = yard.GameList()](int count) {
            ArenaManager::Rooms made;
            for (int i = 0; i < count; ++i) {
                // Goes round the real rooms: with three of them, room 19 is a copy of the one at
                // 1. The new id then makes it a room of its own.
                made.push_back(first[size_t(i) % first.size()]);
                made.back().id = Format("room {0}", i);
                made.back().plazaId = -1;  // of no channel: hosts come to the yard one by one, whatever the list does
            }
            return made;
        };
        player.DrawOneOf(1'000'000);
        const auto time = [&](const char* what, int count) {
            constexpr int Times = 50;
            // Made before the clock starts, so building the rooms isn't counted. The same list
            // then arrives every time: this is the cost of an update in which nothing is new.
            const ArenaManager::Rooms made = rooms(count);
            yard.OnUpdateGameList(made);  // what only the first one pays
            const double begin = ProcessorSeconds();
            for (int i = 0; i < Times; ++i) yard.OnUpdateGameList(made);
            player.Tell(what, "ms", (ProcessorSeconds() - begin) * 1000 / Times);
        };
        // Two sizes show how the cost grows: if 200 rooms take ten times as long as 20, every room
        // is paid for, shown or not.
        time("200 rooms", 200);
        time("20 rooms", 20);
        const ArenaManager::Rooms made = rooms(200);
        const double begin = ProcessorSeconds();
        for (const ArenaNet::OpenRoom& room : made) benchmark::DoNotOptimize(UIArenaGameListSource::Create(room));
        player.Tell("200 records", "ms", (ProcessorSeconds() - begin) * 1000);
    }
}
BENCHMARK(SeeOpenRooms)->Unit(benchmark::kMillisecond)->Iterations(1);

/// A channel where everybody walks and where hosts wait for company, beside its ground with nobody but the player.
void WalkInAFullYard(benchmark::State& state) {
    for (auto _ : state) {
        Visits player(state);
        player.Play("open PlazaView\nsleep 3");
        const auto clear = [] {
            // Goes over a copy, since destroying actors can change the manager's own list under
            // the loop. The player's own actor is the controlled one and stays.
            for (const auto& actor : List<Ref<IActor>>(ActorManager::Instance().Actors()))
                if (actor && !actor->IsControlled()) actor->DestroyActor(0);
        };
        // Runs 300 frames that don't count and then 1,000 that do. The walkers must stay alive
        // until it returns, as it holds plain pointers to them.
        const auto measure = [&](const char* what, const std::vector<IActor*>& walkers) {
            constexpr int WarmUp = 300, Frames = 1000;
            player.DrawOneOf(1'000'000);
            uint64_t taken = 0;
            int busy = 0;
            double begin = 0;
            for (int i = 0; i < WarmUp + Frames; ++i) {
                // Forgets the allocations of the warm-up and starts the clock; busy frames are
                // counted only from here on as well.
                if (i == WarmUp) taken = 0, begin = ProcessorSeconds();
                // New orders every 120 frames, 3 forward or back in turn, so that nobody leaves
                // the ground. Walker 0 goes forward at frame 0 and back at 120, and walker 1 the
                // other way round. The time of these orders is counted, their allocations aren't.
                if (i % 120 == 0)
                    for (size_t w = 0; w < walkers.size(); ++w)
                        walkers[w]->ControlSystem().CommandMoveTo(walkers[w]->Position() +
                                                                  Vec3{0, 0, (i / 120 + int(w)) % 2 == 0 ? 3.0f : -3.0f});
                const uint64_t before = allocations;  // orders aren't a frame's
                player.Frame();
                taken += allocations - before;
                if (i >= WarmUp) busy += allocations != before;
            }
            // In another view the figures would belong to another screen, so they are thrown away.
            if (ViewLoader::Instance().CurrentViewType() != ViewType::PlazaView) throw std::runtime_error("this isn't the yard");
            player.Tell(what, "ms a frame", (ProcessorSeconds() - begin) * 1000 / Frames);
            player.Tell(what, "allocations a frame", double(taken) / Frames);
            // Tells a few large bursts from a steady trickle, which the mean alone can't: 25
            // frames of 1,000 give 2.5.
            player.Tell(what, "% of frames that allocate", 100.0 * busy / Frames);
        };
        // The services end before the yard is cleared, so that nobody else comes in through them
        // while "alone" is measured.
        NetworkServiceManager::ShutdownAll();
        clear();
        measure("alone", {});
        std::vector<IActor*> walkers;
        for (int i = 0; i < 40; ++i) {
            GameCharacterCreateParam param;
            param.schema = GameCharacterMaker::MakeStranger(1 + i % 8, 20);
            // Rows of nine: walker 0 stands at x -5.6 and z -4, walker 10 at x -4.2 and z -2.8.
            // The last four of the 40 begin a fifth row at z 0.8.
            param.pos = Vec3{float(i % 9) * 1.4f - 5.6f, 0, float(i / 9) * 1.2f - 4};
            param.teamFlag = TeamFlagType::Red;
            param.hpBarType = HpBarType::None;
            param.useAI = param.firstCreated = false;
            // Whoever couldn't be created is left out, as measure follows every pointer.
            if (Character* actor = GameCharacterMaker::Create(param)) walkers.push_back(actor);
        }
        for (int i = 0; i < 20; ++i) {
            ArenaNet::OpenRoom room{};
            room.id = Format("room {0}", i);
            room.type = GameType::Make(GameCategoryType::Raid, 1, 1);
            room.creatorRaceType = 1 + i % 8;
            room.creatorName = "Somebody";
            PuppetSystem::Build(room);
        }
        measure("40 walk, 20 wait", walkers);
    }
}
BENCHMARK(WalkInAFullYard)->Unit(benchmark::kMillisecond)->Iterations(1);

}  // namespace
