#include <algorithm>
#include <climits>
#include <cstdlib>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string_view>
#include <utility>
#ifdef __GLIBC__
#include <malloc.h>
#include <sys/mman.h>
#endif

#include <SDL.h>

#include "engine/base/Log.h"
#include "engine/device/Window.h"
#include "engine/gl/GlRenderer.h"
#include "engine/input/Buttons.h"

namespace engine {
void LeaveKeysToUs();
namespace {

Key KeyOf(const SDL_Keysym& pressed) {
    SDL_Keycode code = pressed.sym;
    // Where a keyboard writes Greek or Russian, or signs in the row of digits, the key's place counts.
    const SDL_Scancode place = pressed.scancode;
    const bool isLatin = code >= SDLK_a && code <= SDLK_z;
    if (!isLatin && code < SDLK_SCANCODE_MASK && place >= SDL_SCANCODE_A && place <= SDL_SCANCODE_Z)
        code = SDLK_a + (place - SDL_SCANCODE_A);
    if ((code < SDLK_0 || code > SDLK_9) && place >= SDL_SCANCODE_1 && place <= SDL_SCANCODE_0)
        code = SDLK_0 + (place - SDL_SCANCODE_1 + 1) % 10;
    if (code >= SDLK_a && code <= SDLK_z) return Key(int(Key::A) + (code - SDLK_a));
    if (code >= SDLK_0 && code <= SDLK_9) return Key(int(Key::Num0) + (code - SDLK_0));
    if (code >= SDLK_F1 && code <= SDLK_F12) return Key(int(Key::F1) + (code - SDLK_F1));
    switch (code) {
        case SDLK_ESCAPE:
            return Key::Escape;
        case SDLK_AC_BACK:
            return Key::Back;
        case SDLK_RETURN:
        case SDLK_KP_ENTER:
            return Key::Enter;
        case SDLK_TAB:
            return Key::Tab;
        case SDLK_BACKSPACE:
            return Key::Backspace;
        case SDLK_DELETE:
            return Key::Delete;
        case SDLK_LEFT:
            return Key::Left;
        case SDLK_RIGHT:
            return Key::Right;
        case SDLK_UP:
            return Key::Up;
        case SDLK_DOWN:
            return Key::Down;
        case SDLK_HOME:
            return Key::Home;
        case SDLK_END:
            return Key::End;
        case SDLK_PAGEUP:
            return Key::PageUp;
        case SDLK_PAGEDOWN:
            return Key::PageDown;
        case SDLK_SPACE:
            return Key::Space;
        default:
            return Key::Other;
    }
}

bool IsClick(int button) { return button == SDL_BUTTON_LEFT || button == SDL_BUTTON_RIGHT; }

/// Those that write, and move the caret. What else a key does is meant once, however long it is held.
bool MayRepeat(Key key) { return key != Key::Escape && key != Key::Back && key != Key::Enter && key != Key::Tab && key != Key::Space; }

bool HasLetter(SDL_Keycode code) {
    return (code >= SDLK_SPACE && code < SDLK_DELETE) || (code > SDLK_DELETE && code < SDLK_SCANCODE_MASK) ||
           (code >= SDLK_KP_DIVIDE && code <= SDLK_KP_PERIOD && code != SDLK_KP_ENTER);
}

/// Drawing in software takes and frees tens of megabytes in every frame. Giving them back to the system each time, and taking them
/// again page by page, was a quarter of a frame's time. What comes for the first time comes in large pages. All threads share one heap:
/// what those that plan places have freed would be kept in heaps of their own, soon half a gigabyte.
void KeepMemory() {
#ifdef __GLIBC__
    constexpr size_t LargePage = 2 << 20, Room = 1 << 30;                        // of addresses: it takes memory when it is used
    if (!mallopt(M_MMAP_MAX, 0) || !mallopt(M_TRIM_THRESHOLD, INT_MAX)) return;  // another allocator does as it likes
    mallopt(M_TOP_PAD, 16 << 20);
    mallopt(M_ARENA_MAX, 1);
    void *const room = std::malloc(Room), *first = room;
    size_t length = Room;
    if (std::align(LargePage, Room - LargePage, first, length)) madvise(first, length, MADV_HUGEPAGE);
    std::free(room);
#endif
}

/// In the same shape.
std::pair<int, int> AsLargeAsThereIsRoom(const WindowOptions& wanted) {
    constexpr int TitleBar = 40;
    SDL_Rect room{};
    if (SDL_GetDisplayUsableBounds(0, &room) != 0 || room.w < 1 || room.h <= TitleBar) return {wanted.width, wanted.height};
    const float share = std::min({1.0f, float(room.w) / float(wanted.width), float(room.h - TitleBar) / float(wanted.height)});
    return {int(float(wanted.width) * share), int(float(wanted.height) * share)};
}

class SdlWindow final : public Window {
public:
    explicit SdlWindow(const WindowOptions& options) : visible(options.visible), hidden(options) {
        KeepMemory();
        if (!visible) setenv("SDL_VIDEODRIVER", "offscreen", 0);
        if (SDL_Init(SDL_INIT_VIDEO) != 0) throw std::runtime_error(std::string("no window system: ") + SDL_GetError());
        // Where no system of windows answers, the library would go on by itself with one that nobody sees.
        const bool isChosen = SDL_getenv("SDL_VIDEODRIVER") != nullptr;
        if (visible && !isChosen && SDL_GetCurrentVideoDriver() == std::string_view("offscreen")) throw NoScreen("there is no screen");
        SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
        SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
        SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");  // whoever comes from another window presses the button he means
        SDL_SetHint(SDL_HINT_ORIENTATIONS, "LandscapeLeft LandscapeRight");
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
        SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
        const auto [width, height] = visible ? AsLargeAsThereIsRoom(options) : std::pair(options.width, options.height);
        const Uint32 flags = SDL_WINDOW_OPENGL | (visible ? SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI : SDL_WINDOW_HIDDEN);
        window = SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height, flags);
        if (!window || !SDL_GL_CreateContext(window))
            throw std::runtime_error(std::string("no window with OpenGL ES 3: ") + SDL_GetError());
        if (visible) SDL_GL_SetSwapInterval(1);
        if (visible) LeaveKeysToUs();
        const auto [seenWidth, seenHeight] = PictureSize();
        renderer = MakeGlRenderer(seenWidth, seenHeight, visible);
    }

    Renderer& Draw() override { return *renderer; }

    /// The library tells of keys that an input method leaves to us before what the method has done until then: a blank, a point and
    /// Enter came before the syllable that they end. While somebody writes, the method goes first.
    ///
    /// A click that is shorter than a frame lasts one all the same: what looks at the fingers in each frame would hear of it when its
    /// button had already done its work, and take it for another one.
    void Poll(const Func<void(const InputEvent&)>& handler) override {
        using K = InputEvent::Kind;
        const bool writes = SDL_IsTextInputActive();
        std::vector<InputEvent> others;
        bool isKeysOwn = false;  // a key's own letter follows it at once
        bool isDown = false;
        for (SDL_Event e; Take(e);) {
            if (e.type == SDL_WINDOWEVENT && e.window.event == SDL_WINDOWEVENT_FOCUS_LOST && !open.empty()) {  // some methods forget it
                InputEvent last;
                last.kind = K::Text;
                last.text = left = std::exchange(open, {});
                handler(last);
            }
            if (isDown && (e.type == SDL_MOUSEBUTTONUP || e.type == SDL_FINGERUP)) {
                waiting = e;
                break;
            }
            isDown = isDown || e.type == SDL_MOUSEBUTTONDOWN || e.type == SDL_FINGERDOWN;
            InputEvent out;
            if (!Translate(e, out)) continue;
            const bool isMethods = out.kind == K::Composing || (out.kind == K::Text && !isKeysOwn);
            isKeysOwn = e.type == SDL_KEYDOWN && !out.control && HasLetter(e.key.keysym.sym);
            if (writes && !isMethods) others.push_back(std::move(out));
            else handler(out);
        }
        for (const InputEvent& other : others) handler(other);
    }

    void SetWidest(float shape) override {
        if (std::exchange(widest, shape) == shape) return;
        const auto [width, height] = PictureSize();
        ResizeGlWindow(*renderer, width, height, widest);
    }

    std::pair<int, int> Size() const override {
        int width = hidden.width, height = hidden.height;
        if (visible) SDL_GetWindowSize(window, &width, &height);
        return {width, height};
    }

    void SetSize(int width, int height) override {
        if (visible) {  // which is told as if the player had done it
            const auto [seenWidth, seenHeight] = AsLargeAsThereIsRoom({.width = width, .height = height});
            SDL_SetWindowSize(window, seenWidth, seenHeight);
            return SDL_SetWindowPosition(window, SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED);
        }
        hidden.width = width;
        hidden.height = height;
        const auto [seenWidth, seenHeight] = PictureSize();
        ResizeGlWindow(*renderer, seenWidth, seenHeight, widest);
    }

    bool FillsScreen() const override { return SDL_GetWindowFlags(window) & SDL_WINDOW_FULLSCREEN; }
    void FillScreen(bool on) override {
        if (visible) SDL_SetWindowFullscreen(window, on ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
    }

    bool IsMaximized() const override { return SDL_GetWindowFlags(window) & SDL_WINDOW_MAXIMIZED; }
    void Maximize() override { SDL_MaximizeWindow(window); }

    bool IsSeen() const override { return !visible || !(SDL_GetWindowFlags(window) & (SDL_WINDOW_MINIMIZED | SDL_WINDOW_HIDDEN)); }

    void Swap() override {
        if (visible) SDL_GL_SwapWindow(window);
    }

    void SetTextInput(bool on, float x, float y, float height) override {
        if (!on) {
            if (!open.empty()) left = std::exchange(open, {});
            return SDL_StopTextInput();
        }
        int w = 0, h = 0;
        SDL_GetWindowSize(window, &w, &h);
        const Rect used = UsedPartOf({float(w), float(h)}, widest);
        const SDL_Rect place{int((used.x + x * used.width) * float(w)), int((used.y + y * used.height) * float(h)), 1,
                             int(height * used.height * float(h))};
        SDL_SetTextInputRect(&place);
        SDL_StartTextInput();
    }

    String Clipboard() const override {
        char* text = SDL_GetClipboardText();
        const String result = text ? text : "";
        SDL_free(text);
        return result;
    }
    void SetClipboard(const String& text) override { SDL_SetClipboardText(text.c_str()); }

private:
    bool Take(SDL_Event& event) {
        if (!waiting) return SDL_PollEvent(&event);
        event = *std::exchange(waiting, std::nullopt);
        return true;
    }

    /// Of the window with its bars; of one that nobody sees, without them.
    std::pair<int, int> PictureSize() const {
        int width = 0, height = 0;
        if (visible) {
            SDL_GL_GetDrawableSize(window, &width, &height);
            return {width, height};
        }
        const Rect used = UsedPartOf({float(hidden.width), float(hidden.height)}, widest);
        return {int(used.width * float(hidden.width)), int(used.height * float(hidden.height))};
    }

    bool Translate(const SDL_Event& e, InputEvent& out) {
        using K = InputEvent::Kind;
        int w = 1, h = 1;
        SDL_GetWindowSize(window, &w, &h);
        const Rect used = UsedPartOf({float(w), float(h)}, widest);
        const auto place = [&](float x, float y) { return Vec2{(x - used.x) / used.width, (y - used.y) / used.height}; };
        const auto mouse = [&](K kind, int x, int y) {
            out.kind = kind;
            out.position = place(float(x) / float(w), float(y) / float(h));
            return true;
        };
        const auto touch = [&](K kind) {
            out.kind = kind;
            out.finger = FingerOf(e.tfinger.fingerId, kind == K::PointerUp);
            out.position = place(e.tfinger.x, e.tfinger.y);
            return true;
        };
        switch (e.type) {
            case SDL_MOUSEBUTTONDOWN:
                if (e.button.button == SDL_BUTTON_X1) {  // under the thumb: back, as everywhere
                    out.kind = K::KeyDown;
                    out.key = Key::Back;
                    return true;
                }
                if (e.button.button == SDL_BUTTON_RIGHT) out.finger = SecondButton;
                return IsClick(e.button.button) && mouse(K::PointerDown, e.button.x, e.button.y);
            case SDL_MOUSEBUTTONUP:
                if (e.button.button == SDL_BUTTON_RIGHT) out.finger = SecondButton;
                return IsClick(e.button.button) && mouse(K::PointerUp, e.button.x, e.button.y);
            case SDL_MOUSEMOTION:
                return mouse(K::PointerMove, e.motion.x, e.motion.y);
            case SDL_MOUSEWHEEL: {
                int x = 0, y = 0;
                SDL_GetMouseState(&x, &y);
                out.delta = {e.wheel.preciseX, e.wheel.preciseY};
                return mouse(K::Wheel, x, y);
            }
            case SDL_FINGERDOWN:
                return touch(K::PointerDown);
            case SDL_FINGERMOTION:
                return touch(K::PointerMove);
            case SDL_FINGERUP:
                return touch(K::PointerUp);
            case SDL_KEYDOWN:
                if (e.key.keysym.sym == SDLK_F11 || (e.key.keysym.sym == SDLK_RETURN && e.key.keysym.mod & KMOD_ALT)) {
                    if (e.key.repeat == 0) FillScreen(!FillsScreen());
                    return false;
                }
                if (e.key.repeat != 0 && !MayRepeat(KeyOf(e.key.keysym))) return false;
                [[fallthrough]];
            case SDL_KEYUP:
                out.kind = e.type == SDL_KEYDOWN ? K::KeyDown : K::KeyUp;
                out.key = KeyOf(e.key.keysym);
                out.shift = e.key.keysym.mod & KMOD_SHIFT;
                out.control = e.key.keysym.mod & (KMOD_CTRL | KMOD_GUI);
                return true;
            case SDL_TEXTINPUT:
                open.clear();
                if (std::exchange(left, {}) == e.text.text) return false;
                out.kind = K::Text;
                out.text = e.text.text;
                return true;
            case SDL_TEXTEDITING:
                open = e.edit.text;
                if (!open.empty()) left.clear();
                out.kind = K::Composing;
                out.text = e.edit.text;
                return true;
            case SDL_WINDOWEVENT:
                if (e.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) {
                    const auto [width, height] = PictureSize();
                    ResizeGlWindow(*renderer, width, height, widest);
                    out.kind = K::Resized;
                    return true;
                }
                return TranslateWindow(e.window.event, out.kind);
            case SDL_APP_DIDENTERBACKGROUND:
                out.kind = K::Background;
                return true;
            case SDL_APP_DIDENTERFOREGROUND:
                out.kind = K::Foreground;
                return true;
            case SDL_APP_LOWMEMORY:
                out.kind = K::LowMemory;
                return true;
            case SDL_QUIT:
                out.kind = K::Quit;
                return true;
            default:
                return false;
        }
    }

    /// On a desk, a window that is put away is the background.
    static bool TranslateWindow(uint8_t event, InputEvent::Kind& kind) {
        using K = InputEvent::Kind;
        switch (event) {
            case SDL_WINDOWEVENT_FOCUS_GAINED:
                kind = K::Focus;
                return true;
            case SDL_WINDOWEVENT_FOCUS_LOST:
                kind = K::Unfocus;
                return true;
            case SDL_WINDOWEVENT_MINIMIZED:
                SDL_EnableScreenSaver();
                kind = K::Background;
                return true;
            case SDL_WINDOWEVENT_RESTORED:
                SDL_DisableScreenSaver();
                kind = K::Foreground;
                return true;
            default:
                return false;
        }
    }

    /// Fingers get small numbers from 1, and keep them while they are down.
    int FingerOf(SDL_FingerID id, bool lifted) {
        size_t free = fingers.size();
        for (size_t i = 0; i < fingers.size(); ++i) {
            if (fingers[i] == id) {
                if (lifted) fingers[i] = -1;
                return int(i) + 1;
            }
            if (fingers[i] == -1 && free == fingers.size()) free = i;
        }
        if (free == fingers.size()) fingers.push_back(id);
        else fingers[free] = id;
        return int(free) + 1;
    }

    SDL_Window* window = nullptr;
    std::unique_ptr<Renderer> renderer;
    std::vector<SDL_FingerID> fingers;
    std::optional<SDL_Event> waiting;  // for the next frame
    /// What an input method works on; and what it had open when a field or the window was left, which has been kept: some methods hand it
    /// out once more, to the next field.
    std::string open, left;
    bool visible;
    WindowOptions hidden;
    float widest = WidestPicture;
};

}  // namespace

void Window::Tell(const String& title, const String& message) {
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, std::string(title).c_str(), std::string(message).c_str(), nullptr);
}

Window& Window::Open(const WindowOptions& options) {
    // Never closed: drivers take a second context in one process badly.
    static SdlWindow* const window = new SdlWindow(options);
    return *window;
}

}  // namespace engine
