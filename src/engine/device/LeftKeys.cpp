// What ibus-hangul has no use for it hands back in a way that the window's library doesn't hear (before ibus 1.5.28): no blank, no Enter,
// no digit came. With a modifier that no keyboard has it leaves them at once.
#include <cstdint>
#include <cstring>

#include <SDL.h>
#include <SDL_syswm.h>

namespace engine {

static bool isOpen = false, isHangul = false;  // what the input method still works on

static bool IsForUs(unsigned key, bool shift) {
    if (key == 14) return !isOpen;
    const bool isText =
        (key >= 2 && key <= 13) || key == 26 || key == 27 || (key >= 39 && key <= 41) || key == 43 || (key >= 51 && key <= 53);
    const bool isOther =
        key == 28 || key == 15 || (key == 57 && !shift) || (key >= 71 && key <= 83) || key == 96 || (key >= 102 && key <= 111);
    return (isText || isOther) && (!isOpen || isHangul);
}

static int SDLCALL Watch(void*, SDL_Event* e) {
    if (e->type == SDL_TEXTEDITING) {
        const auto* text = reinterpret_cast<const uint8_t*>(e->edit.text);
        isOpen = *text != 0;
        isHangul = (*text >= 0xEA && *text <= 0xED) || (*text == 0xE3 && (text[1] == 0x84 || text[1] == 0x85 || text[1] == 0x86));
    }
    if (e->type != SDL_SYSWMEVENT || !e->syswm.msg || e->syswm.msg->subsystem != SDL_SYSWM_X11) return 0;
    const XEvent& x = e->syswm.msg->msg.x11.event;
    if (x.type != KeyPress) return 0;
    // It also keeps the key Control to itself: Ctrl+A wrote a letter.
    const int mods = (SDL_GetModState() & ~KMOD_CTRL) | (x.xkey.state & ControlMask ? KMOD_LCTRL : 0);
    SDL_SetModState(SDL_Keymod(IsForUs(x.xkey.keycode - 8, mods & KMOD_SHIFT) ? mods | KMOD_MODE : mods & ~KMOD_MODE));
    return 0;
}

void LeaveKeysToUs() {
    SDL_EventState(SDL_SYSWMEVENT, SDL_ENABLE);
    SDL_AddEventWatch(Watch, nullptr);
}

}  // namespace engine
