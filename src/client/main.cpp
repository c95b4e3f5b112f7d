#include <algorithm>
#include <chrono>
#include <climits>
#include <cstdio>
#include <cstring>
#include <exception>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <iterator>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <thread>
#include <utility>

#include "client/Client.h"
#include "core/GameOption.h"
#include "core/GlobalSaveData.h"
#include "engine/app/Application.h"
#include "engine/app/Driver.h"
#include "engine/app/Pace.h"
#include "engine/base/Hook.h"
#include "engine/device/AudioOutput.h"
#include "engine/device/Window.h"
#include "engine/render/Renderer.h"
#include "engine/ui/UIInput.h"
#include "platform/DesktopPlugin.h"
#include "screens/adventure/AdventureSyncController.h"
#include "screens/lesson/TutorialManager.h"
#include "screens/minigame/MiniGameView.h"
#include "screens/option/UIOptionInfo.h"
#include "server/GameClient.h"
#include "ui/ViewBase.h"
#include "ui/ViewLoader.h"

using namespace engine;

/// What waits for features that don't exist yet, or that have forgotten to fill it.
static void ListEmptyHooks() {
    std::map<std::string_view, std::set<std::string_view>> empty;
    for (const HookBase* hook = HookBase::First(); hook; hook = hook->Next())
        if (!hook->IsFilled()) empty[hook->waitsFor].insert(hook->name);
    for (const auto& [feature, names] : empty) {
        std::cout << feature << '\n';
        for (const std::string_view name : names) std::cout << "    " << name << '\n';
    }
}

static std::string ReadSteps(const std::string& path) {
    std::ifstream file;
    if (path != "-") file.open(path);
    std::istream& in = path == "-" ? std::cin : file;
    if (!in) throw std::runtime_error(path + ": can't be opened");
    return {std::istreambuf_iterator<char>(in), {}};
}

/// A page tells the servers a moment later what was done there: whoever closes the game before that has done it, too. Game time hurries
/// through that moment, and the servers have a second to hear of it.
static void SendWhatIsLeft(Application& app) {
    using Clock = std::chrono::steady_clock;
    const World::Scope here(app.GetWorld());
    if (!game::GameClient::HasInstance() || !game::GameClient::Instance().IsConnected()) return;
    game::ViewLoader& loader = game::ViewLoader::Instance();
    const Ref<game::ViewBase> page = loader.IsLoading() ? nullptr : loader.CurrentView();
    if (page) Guarded("leaving the last page", [&page] { page->CheckWhenPush([](bool) {}); });
    if (auto* road = game::AdventureSyncController::Instance()) road->ReserveSync();  // how far they have walked
    app.drawnOf = INT_MAX;
    constexpr int LongestPause = 25;  // frames
    const auto end = Clock::now() + std::chrono::seconds(1);
    for (int frame = 0; Clock::now() < end && (frame < LongestPause || game::GameClient::Instance().HasAnyRequest()); ++frame) {
        app.Frame(0.1f);
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
        if (!game::GameClient::HasInstance()) return;
    }
    if (!page || page != loader.CurrentView()) return;
    page->Cleanup();  // what was new has been seen
    page->Object().SetActive(false);
}

/// What is made ready behind a cover is drawn before that lifts. At the stalls one has to hit a moment, and needs to see it.
static bool ShowsEachStep(Application& app) {
    const World::Scope here(app.GetWorld());
    if (!game::ViewLoader::HasInstance()) return false;
    const game::ViewLoader& loader = game::ViewLoader::Instance();
    return loader.IsLoading() || dynamic_cast<const game::MiniGameView*>(loader.CurrentView());
}

static Window* shown = nullptr;

/// window 960x720: another shape from now on.
static const DriverStep shape("window", [](const std::vector<std::string>& words) {
    int width = 0, height = 0;
    if (words.size() < 2 || std::sscanf(words[1].c_str(), "%dx%d", &width, &height) != 2 || width < 1 || height < 1)
        throw std::runtime_error("window needs a size as 960x720");
    shown->SetSize(width, height);
    Application::Instance()->DrawFrame();  // by which everything hears of it
    return true;
});

static int Run(const game::ClientOptions& options, const std::string& steps, bool listsHooks, const WindowOptions& view) {
    const bool visible = view.visible;
    Window& window = Window::Open(view);
    shown = &window;
    if (visible) game::PlatformPlugin::Use(std::make_shared<game::DesktopPlugin>());
    // Whoever plays without a graphics card begins with options that keep up; photographs can wait for their shadows.
    if (visible && window.Draw().DrawsInSoftware()) game::GameOptionPreset::graphicsTier = 0;
    game::Client client(window.Draw(), options);
    if (listsHooks) {
        ListEmptyHooks();
        return 0;
    }
    Application& app = client.App();
    if (visible) app.Sound().SetDevice(OpenAudioOutput(app.Sound().Mixer()));

    UIInput::showKeyboard = [&window](const Rect* caret) {
        caret ? window.SetTextInput(true, caret->x, caret->y, caret->height) : window.SetTextInput(false, 0, 0, 0);
    };
    window.SetTextInput(false, 0, 0, 0);  // a window begins with it: the input method would keep the battle's keys
    UIInput::clipboard = [&window] { return window.Clipboard(); };
    UIInput::copy = game::UIOptionInfo::copy = [&window](const String& text) { window.SetClipboard(text); };

    game::TutorialManager::SetSuppressStartTutorial(!steps.empty());  // whoever writes scripts knows the way
    Driver driver(app);
    driver.Load(steps);

    // Whoever fills the screen does so on every evening, and finds his window as large as he left it.
    game::GlobalSaveData& device = game::GlobalSaveData::Instance();
    const bool isPlayed = visible && steps.empty();
    const WindowOptions usual;
    const bool keepsSize = isPlayed && view.width == usual.width && view.height == usual.height;
    if (keepsSize && device.WindowWidth() > 0) window.SetSize(device.WindowWidth(), device.WindowHeight());
    if (keepsSize && device.WindowMaximized()) window.Maximize();
    if (isPlayed && device.FillsScreen()) window.FillScreen(true);

    using Clock = std::chrono::steady_clock;
    auto last = Clock::now();
    Pace pace;
    const Func<void()> listen = [&window, &app] { window.Poll([&app](const InputEvent& event) { app.Handle(event); }); };
    while (!app.WantsToQuit()) {
        listen();
        if (isPlayed && window.FillsScreen() != device.FillsScreen()) device.SetFillsScreen(window.FillsScreen());
        if (!steps.empty() && !driver.Step()) break;
        const bool isIdle = visible ? !window.IsSeen() : driver.IsIdle();
        app.drawnOf = isIdle ? INT_MAX : visible ? 1 : 64;  // nobody looks but photographs, which draw for themselves
        const auto now = Clock::now();
        const float seconds = std::chrono::duration<float>(now - last).count();
        last = now;
        window.SetWidest(client.WidestView());
        if (!driver.StandsStill()) pace.Frame(app, seconds, ShowsEachStep(app), listen);
        if (!isIdle) window.Swap();
        const float least = isIdle ? 0.04f : visible ? std::max(app.frameSeconds, 1.0f / 240) : 0.016f;
        std::this_thread::sleep_until(now + std::chrono::duration_cast<Clock::duration>(std::chrono::duration<float>(least)));
    }
    if (keepsSize && !window.FillsScreen()) {
        device.SetWindowMaximized(window.IsMaximized());
        if (!window.IsMaximized()) {  // else it keeps the size that it goes back to
            const auto [width, height] = window.Size();
            device.SetWindowWidth(width);
            device.SetWindowHeight(height);
        }
    }
    SendWhatIsLeft(app);
    if (!driver.Error().empty()) {
        std::fprintf(stderr, "%s\n", driver.Error().c_str());
        return 1;
    }
    return 0;
}

int main(int argc, char** argv) {
    game::ClientOptions options;
    std::string script;
    bool listsHooks = false;
    WindowOptions window{.visible = true};
    for (int i = 1; i < argc; ++i) {
        const auto value = [&](const char* name) { return std::strcmp(argv[i], name) == 0 && i + 1 < argc ? argv[++i] : nullptr; };
        if (const char* v = value("--drive")) {
            script = v;
            window.visible = false;
        } else if (std::strcmp(argv[i], "--hooks") == 0) {
            listsHooks = true;
            window.visible = false;
        } else if (const char* v = value("--home")) options.home = v;
        else if (const char* v = value("--servers")) options.servers = v;
        else if (const char* v = value("--content")) options.content = v;
        else if (const char* v = value("--scene")) options.scene = v;
        else if (std::strcmp(argv[i], "--window") == 0) window.visible = true;  // after --drive: watch it
        else if (const char* v = value("--size")) std::sscanf(v, "%dx%d", &window.width, &window.height);
        else {
            std::fputs(
                "client [--home DIR] [--servers JSON] [--content DIR] [--scene NAME] [--drive FILE|- [--window] | --hooks] [--size "
                "1280x720]\n",
                stderr);
            return 2;
        }
    }
    if (window.height > window.width) std::swap(window.width, window.height);  // a phone that is held upright: the game lies on its side
    try {
        std::string steps = script.empty() ? script : ReadSteps(script);
        if (!options.scene.empty() && std::filesystem::exists(options.content + "/play/" + options.scene + ".jpg")) {
            // A scene of the story needs a stage and a curtain around it.
            steps = "scene " + options.scene + "\nwait BattleView 60\ngone BattleView 600\n" + steps;
            options.scene = Empty;
        }
        return Run(options, steps, listsHooks, window);
    } catch (const NoScreen&) {
        std::fputs("client: there is no screen here. A script plays without one: ./run --drive docs/pictures/take.txt\n", stderr);
        return 1;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "client: %s\n", error.what());
        if (window.visible && script.empty()) Window::Tell(window.title, error.what());
        return 1;
    }
}
