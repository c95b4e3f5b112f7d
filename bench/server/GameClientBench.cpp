/*
 * Times the game's HTTP client with no network behind it: its share of a frame, the writing of a
 * large request and the reading of a large answer. ConnectedClient puts a function in place of the
 * real transport, and this returns transfers whose answers are set in memory. The key exchange has
 * to be carried through by frames of the application before the client counts as connected.
 * Reading needs no such client, as it works on a body made in advance.
 */
#include "server/GameClient.h"

#include <benchmark/benchmark.h>

#include "bench/Allocations.h"
#include "data/BattleStatRecords.h"
#include "data/MissionRecords.h"
#include "data/RewardRecords.h"
#include "data/TeamRecords.h"
#include "engine/app/Application.h"
#include "engine/record/RecordJson.h"
#include "engine/render/Renderer.h"
#include "server/Envelope.h"
#include "server/requests/MissionRequests.h"
#include "server/requests/TeamRequests.h"

namespace game {
namespace {

// A transfer that has its status and body from the start. If done is false it stays unfinished, as
// nothing in here changes that later.
struct ScriptedTransfer : IGameClientHttpResult {
    std::string body;
    bool done = true;
    void Dispose() override {}
    int64_t Downloaded() const override { return 0; }
    int64_t DownloadLength() const override { return 0; }
    bool IsDone() const override { return done; }
    int32_t StatusCode() const override { return 200; }
    String Error() const override { return Empty; }
    const std::string& Body() const override { return body; }
};

/// Agreed on a key with a server that answers with nothing, or not at all.
struct ConnectedClient {
    explicit ConnectedClient(bool answers = true) {
        // Set before Connect, because the key exchange already goes through it.
        client.createHttp = [answers](const String& url, const std::string& body, float, float, int64_t) {
            const auto transfer = std::make_shared<ScriptedTransfer>();
            if (url.find("ExchangeKey") == url.npos) {
                // Only these transfers can stay open. The key exchange below is answered in both
                // cases, so even the client that waits has a key.
                transfer->done = answers;
                return transfer;
            }
            // The data set is JSON text inside a JSON body and can be parsed as it is here, since
            // no key has been agreed on yet.
            const Ptr<const Json> sent = Json::Parse(FromJson<HttpRequestBody>(body)->encodedDataSet);
            ExchangeKeyResponseData answer;
            answer.serverPublicKey = (*sent)["data"]["clientPublicKey"].Text();  // any will do
            HttpResponseData envelope;
            // The answer goes in as text too, so it is written twice: once by itself and once
            // within the envelope.
            envelope.data = ToJson(answer);
            transfer->body = ToJson(envelope);
            return transfer;
        };
        client.Init("here", 1).Connect();
        for (int i = 0; i < 15; ++i) app.Frame(1);
    }
    std::unique_ptr<Renderer> renderer = MakeNullRenderer();
    // Stands after the renderer that it refers to, so it is built later and destroyed earlier.
    Application app{*renderer};
    GameClient& client = GameClient::Instance();
};

/// A frame with nothing to send, and one that waits for an answer; beside one without any client. None takes memory.
void FrameOfTheClient(benchmark::State& state) {
    // 0 makes no client, 1 one whose requests are answered, 2 one whose requests stay open.
    std::unique_ptr<ConnectedClient> connected;
    if (state.range(0) > 0) connected = std::make_unique<ConnectedClient>(state.range(0) == 1);
    const std::unique_ptr<Renderer> renderer = MakeNullRenderer();
    std::unique_ptr<Application> alone;
    if (!connected) alone = std::make_unique<Application>(*renderer);
    Application& app = connected ? connected->app : *alone;
    // One frame ahead takes what only the first one pays. The step is so small that a million
    // frames add up to 0.1, so hardly anything that waits for time to pass comes due.
    app.Frame(0.0000001f);
    const uint64_t before = allocations;
    for (auto _ : state) app.Frame(0.0000001f);
    // kAvgIterations divides by the iterations, so the figure is for one frame.
    state.counters["allocations"] = benchmark::Counter(double(allocations - before), benchmark::Counter::kAvgIterations);
}
BENCHMARK(FrameOfTheClient)->ArgName("0 without, 1 idle, 2 waiting")->Arg(0)->Arg(1)->Arg(2);

/// The end of a mission with the whole statistics of ten fighters.
void WriteTheLargestRequest(benchmark::State& state) {
    ConnectedClient connected;
    GameRequest::EndMissionBattle::RequestData data;
    data.logData = std::make_shared<GameRequest::EndMissionBattle::LogData>();
    for (int i = 0; i < 10; ++i) {
        const auto stat = std::make_shared<BattleStat>();
        stat->actorId = stat->masterId = stat->teamId = "65538a1f0000000000000001";
        stat->damageDealt = 1234567 * i;
        data.logData->battleStats.push_back(stat);
    }
    const auto request =
        GameRequestMaker::Make<GameRequest::EndMissionBattle::ResponseData>("EndMissionBattle", data, GameRequestOption::NoOption, nullptr);
    size_t size = 0;
    // The request is made once, outside the loop; only its body is built here, and nothing is
    // sent.
    for (auto _ : state) size = connected.client.BuildBody(*request).size();
    state.SetBytesProcessed(int64_t(size) * state.iterations());
}
BENCHMARK(WriteTheLargestRequest)->Unit(benchmark::kMicrosecond);

/// A team with so many items that its sign-in answers with 5 MB; beside the deciphering alone.
void ReadALargeSignIn(benchmark::State& state) {
    GameRequest::LoginTeam::ResponseData team;
    team.team = std::make_shared<TeamSchema>();
    for (int i = 0; i < 12000; ++i) {
        const auto item = std::make_shared<ItemSchema>();
        // Six digits after the fixed part give every id 24 characters: the last item has 111999.
        item->_id = "65538a1f0000000000" + std::to_string(100000 + i);
        item->type = item->exp = i;
        team.items.push_back(item);
    }
    const Crypto crypto("s8nzTHZRgmlQSL3qIJhq2A==");
    HttpResponseData envelope;
    envelope.data = crypto.AESEncrypt(ToJson(team));
    const std::string body = ToJson(envelope);
    const auto request = GameRequestMaker::Make<GameRequest::LoginTeam::ResponseData>("LoginTeam", GameRequest::LoginTeam::RequestData(),
                                                                                      GameRequestOption::NoOption, nullptr);
    // With 1 the whole answer is read, with 0 it is only deciphered, so the difference is the
    // parsing. The same Crypto wrote the text, so the keys match.
    const auto work = [&] {
        if (state.range(0)) benchmark::DoNotOptimize(GameClient::Read(*request, body, &crypto));
        else benchmark::DoNotOptimize(crypto.AESDecrypt(envelope.data));
    };
    for (auto _ : state) work();
    // Both cases count the whole body, so their speeds can be compared directly.
    state.SetBytesProcessed(int64_t(body.size()) * state.iterations());
    state.counters["MB"] = double(body.size()) / 1e6;
    // Runs the work once more after the loop, so that watching the memory doesn't touch the times.
    state.counters["MB of memory"] = double(MostMemoryDuring(work)) / 1e6;
}
BENCHMARK(ReadALargeSignIn)->ArgName("0 deciphered, 1 read")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace game
