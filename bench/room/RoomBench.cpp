#include "account/item/ItemSchemaUtil.h"
#include "account/team/Session.h"
#include "arena.pb.h"
#include "arena/net/NetworkService.h"
#include "arena/room/RoomNotices.h"
#include "battle/rules/actor/ActorManager.h"
#include "bench/startup/Visits.h"
#include "data/TeamRecords.h"
#include "engine/record/Copy.h"
#include "engine/text/Format.h"
#include "screens/room/ArenaRoom.h"

using namespace game;

namespace {

/// A company of 300 heroes and 2,000 things.
void Grow() {
    TeamSchema& team = Session::Instance().Team();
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
/// Four companies with four heroes each.
void Fill(Arena_GameInfo& game) {
    const List<Ptr<ActorSchema>>& heroes = Session::Instance().Team().actors;
    for (const auto& own : game.entries) {
        own->actorInfo = heroes[0];
        own->subActorInfos = {heroes[1], heroes[2], heroes[3]};
    }
    while (game.entries.size() < 4) {
        const auto guest = Clone(game.entries[0]);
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
        NS_Arena& line = *NetworkServiceManager::Find<NS_Arena>();
        Fill(*line.GameInfoPtr());
        const auto tell = [&](int frame) {
            ArenaNet::OnChangeGameRequiredBattlePower::MessageType news;
            news.set_val(frame);
            line.GetResponse<ArenaNet::OnChangeGameRequiredBattlePower>().Take(news);
        };
        tell(0);
        player.Rest("full room");
        player.DrawOneOf(1'000'000);
        const auto time = [&](const char* what, bool news) {
            constexpr int Frames = 200;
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
    }
}
BENCHMARK(WaitInARoom)->Unit(benchmark::kMillisecond)->Iterations(1);

/// A raid's panels while nobody moves.
void WatchARaid(benchmark::State& state) {
    for (auto _ : state) {
        Visits player(state);
        player.Play("live 1 4\nsleep 8");
        ActorManager::Instance().Playable = false;
        player.Rest("raid");
    }
}
BENCHMARK(WatchARaid)->Unit(benchmark::kMillisecond)->Iterations(1);

}  // namespace
