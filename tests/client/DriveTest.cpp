#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/file.h>
#include <unistd.h>

#include <array>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <memory>

#include "core/TimeUtil.h"
#include "sandbox/Sandbox.h"
#include "tests/Pictures.h"

namespace game {
namespace {

namespace fs = std::filesystem;

/// The programs as players and servers run them: only the hands and the window are missing.
class DriveTest : public testing::Test {
protected:
    static void SetUpTestSuite() { EXPECT_EQ(Run("content make content " + Content()), ""); }
    void SetUp() override {
        fs::remove_all(home);
        fs::remove_all(fs::path(Content()) / "cdn");  // of a run that was broken off
        fs::create_directories(home);
        StartServers();
    }
    void TearDown() override {
        TimeUtil::Reset();
        fs::remove_all(home);
    }

    /// Stays from run to run: only what has changed is made again.
    static std::string Content() { return (Programs() / "made-content").string(); }
    /// From here, so that commands don't have to care how the folder above is called.
    static fs::path Programs() { return fs::relative(fs::read_symlink("/proc/self/exe").parent_path()); }

    /// What the program had to complain of; "" when it ended well.
    static std::string Run(const std::string& command) {
        FILE* program = popen((Programs() / command).string().append(" 2>&1").c_str(), "r");
        std::string said;
        std::array<char, 4096> part;
        while (const size_t size = std::fread(part.data(), 1, part.size(), program)) said.append(part.data(), size);
        return pclose(program) == 0 ? "" : "failed: " + said;
    }

    void StartServers() {
        servers = std::make_unique<Sandbox>(Sandbox::Options{.state = (home / "servers").string(), .content = Content()});
        TimeUtil::SyncTick(1797768000000);  // 20 December 2026, between seasons: what the camp shows depends on the day
    }
    /// One start of the game, on the same device each time.
    std::string Play(const std::string& script, const std::string& more = "") {
        std::ofstream(home / "script") << script;
        return Run("client --drive " + (home / "script").string() + " --home " + (home / "device").string() + " --content " + builtIn +
                   " --servers '" + servers->Ports() + "'" + more);
    }
    static std::string ReadText(const fs::path& path) {
        std::ifstream file(path);
        return {std::istreambuf_iterator<char>(file), {}};
    }
    std::string Photo(const char* name) { return "photo " + (home / name).string() + "\n"; }
    void ExpectPhoto(const char* name, const std::vector<Rect>& except = {}) {
        tests::ExpectLooksLike(tests::ReadPicture(home / name), fs::path("tests/client") / name, except, 24);
    }

    const fs::path home = fs::temp_directory_path() / ("lantern-drive-" + std::to_string(getpid()));
    std::string builtIn = Content();
    std::unique_ptr<Sandbox> servers;
};

/// A new device: the company begins on the road, and goes to its camp.
std::string FirstStart(const std::string& inLogin = "", const std::string& onTheWay = "") {
    return R"(
        wait "This one" 60
        tap "This one"
        wait "I agree to the terms"
        tap "I agree to the terms"
        tap "I agree to the privacy rules"
        wait "Step onto the road" 60
        sleep 5  # until no notice is in the way
)" + inLogin +
           R"(
        tap "Step onto the road"
        wait "Play as a guest?" 120
        tap "Yes"
)" + onTheWay +
           R"(
        wait AdventureView 120
        wait "Skip" 60
        tap "Skip"
        wait Back 60
        tap Back
        wait SetOut 120
        sleep 5
)";
}

}  // namespace

TEST_F(DriveTest, NoServersUseAFolderThatOthersUse) {
    const fs::path state = home / "taken";
    fs::create_directories(state);
    const int others = ::open((state / "lock").c_str(), O_RDWR | O_CREAT, 0600);
    ASSERT_EQ(::flock(others, LOCK_EX), 0);
    const std::string start = "sandbox --ports 0 --content nowhere --state " + state.string();
    EXPECT_NE(Run(start).find("is in use by other servers"), std::string::npos);
    ::close(others);
    EXPECT_NE(Run(start).find("no data in nowhere"), std::string::npos) << "whoever has ended holds nothing";
}

TEST_F(DriveTest, TheRoadLeadsToTheCampOnTheFirstDayAndOnTheNext) {
    ASSERT_EQ(Play(FirstStart(Photo("login.png")) + Photo("camp.png") + "window 1170x540\n sleep 1\n" + Photo("wide.png") + "quit"), "");
    ExpectPhoto("login.png");
    // For a moment what was achieved is told above, the heroes move as they like, and at the lower edge somebody talks.
    ExpectPhoto("camp.png", {{400, 0, 480, 200}, {440, 320, 470, 240}, {990, 550, 270, 50}});
    const Pixels wide = tests::ReadPicture(home / "wide.png");
    EXPECT_EQ(std::pair(wide.width, wide.height), std::pair(1170, 540));

    // The device knows its guest and the rules now. On arrival the server has forgotten the session: the way leads back in.
    servers->Refuse("EnterMainViews", "InvalidatedSession");
    EXPECT_EQ(Play(R"(
        wait "Step onto the road" 60
        tap "Step onto the road"
        wait "OK" 60
        tap "OK"
        wait "Step onto the road" 60
        tap "Step onto the road"
        wait AdventureView 60  # the story hasn't begun
        quit)"),
              "");
    EXPECT_EQ(servers->TimesExecuted("LoginTeam"), 3);
    EXPECT_EQ(servers->TimesExecuted("GetBalanceDataCompiled"), 1) << "the rules are kept";
}

TEST_F(DriveTest, KeysTurnWhatSomebodySays) {
    EXPECT_EQ(Play(R"(
        signin anna
        wait "Dry Post" 60
        sleep 5
        tap "Dry Post"
        wait "This is the last match" 60
        sleep 2
        key escape  # all of it
        sleep 0.5
        key enter
        wait "It only strikes on dry wood"
        quit)"),
              "");
}

TEST_F(DriveTest, WhoeverClosesTheGameAtOnceHasDoneWhatHeDid) {
    EXPECT_EQ(Play("signin workbench\n open SquadView\n sleep 1\n tap Stay\n sleep 1\n tap Fill\n quit"), "");
    EXPECT_EQ(servers->TimesExecuted("AssignActorsToSquads"), 1);

    const std::string phrases = "signin workbench\n open TeamView\n sleep 1\n tap QuickChat\n sleep 1\n ";
    EXPECT_EQ(Play(phrases + "tap \"Over here!\"\n type  Quick now\n sleep 0.3\n quit"), "");
    EXPECT_EQ(Play(phrases + "wait \"Quick now\" 2\n quit"), "") << "the cursor still stood behind it";
}

TEST_F(DriveTest, ThePatchIsDownloadedOnTheWay) {
    // What is built in is older than what the servers publish.
    const fs::path old = home / "built-in";
    fs::create_directories(old);
    for (const auto& entry : fs::recursive_directory_iterator(Content())) {
        const fs::path copy = old / fs::relative(entry.path(), Content());
        if (entry.is_directory()) fs::create_directory(copy);
        else fs::create_symlink(fs::absolute(entry.path()), copy);  // the temporary folder may lie on another disk
    }
    const std::string words = ReadText(old / "text/localization_en.json");
    const size_t at = words.find("\"Set out\"");
    ASSERT_NE(at, std::string::npos);
    fs::remove(old / "text/localization_en.json");
    std::ofstream(old / "text/localization_en.json") << std::string(words).replace(at, 9, "\"Old road\"");
    ASSERT_EQ(Run("content publish content " + Content()), "");
    servers.reset();
    StartServers();

    builtIn = old.string();
    EXPECT_EQ(Play(FirstStart("", "wait \"Ready to download\" 60\n tap \"Download\"\n") + "quit"), "");
    fs::remove_all(fs::path(Content()) / "cdn");
}

TEST_F(DriveTest, ScreensArePutTogetherFromPartsThatWork) {
    ASSERT_EQ(
        Play("tap \"Level\"\n tap Strike\n tap Clip\n tap Story\n drag 400 250 400 150\n sleep 12\n" + Photo("components.png") + "quit",
             " --scene Components"),
        "");
    ExpectPhoto("components.png");
}

TEST_F(DriveTest, AViewWithAStageOfItsOwnIsEnteredAndLeft) {
    ASSERT_EQ(Play("wait \"On its side\" 120\n sleep 3\n tap \"On its side\"\n wait PortraitModelView 60\n sleep 3\n" +
                       Photo("portrait.png") + "tap Back\n wait \"On its side\" 60\n sleep 3\n" + Photo("showcase.png") + "quit",
                   " --scene Showcase"),
              "");
    ExpectPhoto("portrait.png");
    ExpectPhoto("showcase.png");
}

}  // namespace game
