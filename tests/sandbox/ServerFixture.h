#pragma once

#include "account/progress/SeasonPassUtil.h"
#include "core/TimeUtil.h"
#include "data/AdventureRecords.h"
#include "data/BalanceManager.h"
#include "data/EventRecords.h"
#include "data/GotchaRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/RewardRecords.h"
#include "data/TeamRecords.h"
#include "engine/record/RecordJson.h"
#include "sandbox/Sandbox.h"
#include "tests/content/BuiltContent.h"
#include "tests/content/ContentFixture.h"
#include "tests/data/PointsIn.h"

namespace game {

/// The stand-in servers with the game's own data, and one new team that asks them without a connection.
///
/// Every question finds the account as it was stored by the one before: as if the player had signed in again in between.
class ServerFixture : public ContentFixture {
public:
    /// Null between festivals.
    static const GotchaData* OpenDraw(int64_t now) {
        for (const auto& draw : BalanceManager::Get<GotchaBalanceData>()->gotchas)
            if (draw->startPickableTime > 0 && draw->startPickableTime <= now && now < draw->endPickableTime) return draw.get();
        return nullptr;
    }

protected:
    static void SetUpTestSuite() {  // the rules are made and read once for all tests of a class
        BuiltContent::LayInto(made, {"data"});
    }
    static void TearDownTestSuite() {
        std::filesystem::remove_all(made);
        BalanceManager::Reset();
    }

    ServerFixture() {
        sandbox = std::make_unique<Sandbox>(Sandbox::Options{.state = (home / "state").string(), .content = made.string()});
        teamId = Ask<GameRequest::LoginTeam>({1, "fern", "secret", "", "Fern"})->team->_id;
    }

    ~ServerFixture() override {
        sandbox = nullptr;
        TimeUtil::Reset();
    }

    template <class R>
    Ptr<typename R::ResponseData> Ask(const typename R::RequestData& data) {
        return FromJson<typename R::ResponseData>(sandbox->Ask(R::Path, teamId, ToJson(data)));
    }
    /// The key of the refusal; "" when there was none.
    template <class R>
    std::string Refused(const typename R::RequestData& data) {
        try {
            Ask<R>(data);
            return "";
        } catch (const Refusal& refusal) {
            return refusal.what();
        }
    }

    Ptr<TeamState> Account() const { return sandbox->GetAccounts().Load(teamId); }
    /// What the team has is not what a test needs: `change` puts it there, once the servers have done what they do beside their answers.
    template <class Change>
    void Prepare(Change change) {
        sandbox->Rest();
        const Ptr<TeamState> state = Account();
        change(*state);
        sandbox->GetAccounts().Save(*state);
    }

    /// As if the team had won so many battles on the road.
    void WinBattles(int count) {
        Prepare([count](TeamState& state) {
            for (int i = 0; i < count; ++i) state.adventure->points[size_t(i)]->SetRank(1, 0);
        });
    }

    void FoundedBefore(int days) {
        Prepare([days](TeamState& state) { state.team->createdTime = Now() - days * 24 * PlanSchemaUtil::OneHour; });
    }

    static inline const std::filesystem::path made =
        std::filesystem::temp_directory_path() / ("lantern-served-" + std::to_string(getpid()));
    std::unique_ptr<Sandbox> sandbox;
    String teamId;
};

}  // namespace game
