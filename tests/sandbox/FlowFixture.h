#pragma once

#include "account/adventure/AdventureMainSystem.h"
#include "account/team/Session.h"
#include "data/AdventureRecords.h"
#include "data/RecordLists.h"
#include "screens/adventure/SpecialQuestManager.h"
#include "screens/gallery/AccountTrial.h"
#include "screens/parts/flow/RequestSequence.h"
#include "screens/startup/LoginViewParam.h"
#include "screens/startup/LoginViewUtil.h"
#include "server/GameClient.h"
#include "server/ServerSettings.h"
#include "tests/sandbox/ServerFixture.h"

namespace game {

/// One flow as a player's screen would run it.
struct FlowCase {
    const char* request;                // what it sends
    void (*prepare)(TeamState& state);  // the account lets it happen
    void (*run)(RequestSequence::ResultCallback report);
    bool asks = false;                           // with a popup that Yes answers
    void (*forbid)(TeamState& state) = nullptr;  // afterwards the flow itself refuses; null: it never does

    friend std::ostream& operator<<(std::ostream& out, const FlowCase& c) { return out << c.request; }
};

/// A player who is signed in at the stand-in servers: the client's own code, over a real connection, with popups but without a screen.
class FlowFixture : public ServerFixture {
public:
    /// For flows that need the account's story to run, and its quests.
    static void BeginStory() {
        const Ptr<AdventureSchema>& own = Team().adventure;
        AdventureMainSystem::DestroySystem();
        AdventureMainSystem::Instance().Init(
            story, own, [own](int32_t uid) { return own->GetWorldData() ? own->GetWorldData()->GetWorldPointData(uid) : nullptr; });
        SpecialQuestManager::CreateManager(Session::Instance().TeamPtr());
    }
    static inline Ptr<AdventureCoreData> story;

protected:
    static void SetUpTestSuite() {
        ServerFixture::SetUpTestSuite();
        BuiltContent::LayInto(made, {"template"});
    }

    FlowFixture() {
        AssetLoader<const Template>::load = [this](const String& path) { return Find(path); };
        story = std::const_pointer_cast<AdventureCoreData>(sandbox->Story());
        templates.Add("scene/Flows", SceneText("NoView"));
        Open("Flows");
    }
    ~FlowFixture() override {
        ServerSettings::Instance() = before;
        SpecialQuestManager::DestroyManager();
        AdventureMainSystem::DestroySystem();
        Session::End();
    }

    /// With the account as it is stored now.
    void SignIn() {
        GameClient& client = GameClient::Instance();
        if (!client.IsConnected()) {
            ASSERT_TRUE(ServerSettings::Instance().UseLocalPorts(sandbox->Ports()));
            const Ptr<const Json> ports = Json::Parse(sandbox->Ports());
            const auto isIn = std::make_shared<bool>(false);
            client.Init("127.0.0.1", (*ports)["entry"].Int()).SetOnConnectionSuccess([isIn] { *isIn = true; });
            client.SetGameServerHost("127.0.0.1", (*ports)["game"].Int());
            client.SetOnDisconnected([this] { ++timesLedBack; }).Connect();
            ASSERT_TRUE(FramesUntil([isIn] { return *isIn; }));
        }
        Session::Instance().Init(LogIn());
        Session::Instance().IsOnlineMode = true;
    }

    /// What the flow reported.
    bool Run(const FlowCase& flow, UIPopupResult answer = UIPopupResult::Yes) {
        const auto reports = std::make_shared<std::vector<bool>>();
        flow.run([reports](bool result) { reports->push_back(result); });
        EXPECT_TRUE(FramesUntil([&] {
            if (UIPopupBase* popup = reports->empty() ? UIPopupBase::GetLastPopup() : nullptr) popup->CloseWithResult(answer);
            return !reports->empty();
        }));
        Frames(3);
        EXPECT_EQ(reports->size(), 1u);
        return !reports->empty() && reports->front();
    }

    /// Whether the flow has come to any end: it reports, or the player is led back to the login.
    bool Ends(const FlowCase& flow) {
        const auto hasReported = std::make_shared<bool>(false);
        const int before = timesLedBack;
        flow.run([hasReported](bool) { *hasReported = true; });
        return FramesUntil([&] {
            UIPopupBase* popup = UIPopupBase::GetLastPopup();
            if (popup) popup->CloseWithResult(UIPopupResult::Yes);
            return !popup && (*hasReported || timesLedBack > before);
        });
    }

    /// Signs in again and compares, record by record. Where the account in memory is another; "" when both are one.
    std::string Difference() { return AccountTrial::Difference(Team(), *LogIn()); }

    int timesLedBack = 0;

private:
    Ptr<const Template> Find(const String& path) {
        if (const String* own = templates.Find(path)) return Template::Read(Json::Parse(own->View()), path);
        const std::optional<std::string> text = ReadFile((made / "template" / (std::string(path.View()) + ".json")).string());
        return text ? Template::Read(Json::Parse(*text), path, [this](const String& p) { return Find(p); }) : nullptr;
    }

    Ptr<TeamSchema> LogIn() {
        const auto context = std::make_shared<LoginContext>();
        context->adventureCoreData = story;
        Ptr<TeamSchema> team;
        LoginViewUtil::RequestLoginTeam(context, LoginViewUtil::AuthType(1), "fern", "secret", "", "Fern",
                                        [&team](const Ptr<TeamSchema>& signedIn, bool) { team = signedIn; });
        EXPECT_TRUE(FramesUntil([&team] { return team != nullptr; }));
        return team;
    }

    const ServerSettings before = ServerSettings::Instance();
};

/// What every flow has to keep. Each subject has its own table:
///
///     INSTANTIATE_TEST_SUITE_P(Missions, FlowsTest, testing::ValuesIn(missionFlows), FlowsTest::Name);
class FlowsTest : public FlowFixture, public testing::WithParamInterface<FlowCase> {
public:
    static std::string Name(const testing::TestParamInfo<FlowCase>& row) { return row.param.request; }
};

}  // namespace game
