/*
 * Pushes made-up SDL events into the queue of a hidden window and compares what Poll reports with
 * a short transcript. SDL can tell of a key before the text which that key finished; Poll must
 * report the text first. The other tests follow syllables from one text field to the next and
 * mouse buttons from frame to frame. Tests drain the queue with an empty Poll first, so that
 * nothing left over is heard.
 */
#include <cstring>
#include <string>
#include <vector>

#include <SDL2/SDL.h>
#include <gtest/gtest.h>

#include "engine/device/Window.h"

using namespace engine;

namespace {

SDL_Event Pressed(SDL_Keycode code) {
    SDL_Event event{};
    event.type = SDL_KEYDOWN;
    event.key.keysym.sym = code;
    return event;
}
SDL_Event Held(SDL_Keycode code) {
    SDL_Event event = Pressed(code);
    event.key.repeat = 1;
    return event;
}
// The text is copied into a small fixed array inside the event, so it must stay short.
SDL_Event Written(const char* text) {
    SDL_Event event{};
    event.type = SDL_TEXTINPUT;
    std::strcpy(event.text.text, text);
    return event;
}
// An empty text says that nothing is being composed any more.
SDL_Event Open(const char* text) {
    SDL_Event event{};
    event.type = SDL_TEXTEDITING;
    std::strcpy(event.edit.text, text);
    return event;
}

}  // namespace

TEST(Window, WhatAnInputMethodHasFinishedComesBeforeTheKeyThatEndedIt) {
    const struct {
        const char* what;
        std::vector<SDL_Event> told;  // as the system's library does
        // In this transcript "key" is a key going down, "open(...)" a syllable still being
        // composed, and the rest is finished text, with "_" for a blank. In the first case both
        // the key and its blank move behind the syllable.
        std::string heard;
    } cases[] = {
        {"a blank behind a syllable", {Pressed(SDLK_SPACE), Written(" "), Open(""), Written("용")}, "open() 용 key _ "},
        {"Enter behind a syllable", {Pressed(SDLK_RETURN), Open(""), Written("추")}, "open() 추 key "},
        {"the next syllable begins", {Written("조"), Open("요")}, "조 open(요) "},
        {"Enter that is held", {Pressed(SDLK_RETURN), Held(SDLK_RETURN), Held(SDLK_RETURN)}, "key "},
        {"letters without a method", {Pressed(SDLK_a), Written("a"), Pressed(SDLK_b), Written("b")}, "key a key b "},
    };
    Window& window = Window::Open({.visible = false});
    window.Poll([](const InputEvent&) {});
    window.SetTextInput(true, 0, 0, 0);
    for (const auto& one : cases) {
        for (SDL_Event event : one.told) SDL_PushEvent(&event);
        std::string heard;
        window.Poll([&heard](const InputEvent& event) {
            const std::string text(event.text.View());
            if (event.kind == InputEvent::Kind::KeyDown) heard += "key ";
            if (event.kind == InputEvent::Kind::Composing) heard += "open(" + text + ") ";
            if (event.kind == InputEvent::Kind::Text) heard += (text == " " ? "_" : text) + " ";
        });
        EXPECT_EQ(heard, one.heard) << one.what;
    }
    window.SetTextInput(false, 0, 0, 0);
}

TEST(Window, ASyllableThatAFieldHasKeptIsNotGivenToTheNext) {
    Window& window = Window::Open({.visible = false});
    window.Poll([](const InputEvent&) {});
    std::string heard;
    // One call is one visit to a text field: input is switched on, the events are polled, and
    // input is switched off again, perhaps with a syllable still open.
    const auto write = [&](std::vector<SDL_Event> told) {
        window.SetTextInput(true, 0, 0, 0);
        for (SDL_Event event : told) SDL_PushEvent(&event);
        window.Poll([&heard](const InputEvent& event) {
            if (event.kind == InputEvent::Kind::Text) heard += event.text.View();
        });
        window.SetTextInput(false, 0, 0, 0);
    };
    write({Open("안"), Open(""), Written("안"), Open("녕")});
    // The first field was left with this syllable open, so the finished text that arrives now
    // belongs to that field and is dropped.
    write({Open(""), Written("녕"), Open("한")});  // a method that hands it out once more
    // The second field was left with the same syllable, but here it is composed again before it is
    // finished, so it counts.
    write({Open("한"), Open(""), Written("한")});  // one that doesn't: this is written anew
    SDL_Event away{};
    away.type = SDL_WINDOWEVENT;
    away.window.event = SDL_WINDOWEVENT_FOCUS_LOST;
    // When the window loses the focus, the open syllable is given out as text, though the method
    // never finishes it.
    write({Open("글"), away, Open("")});
    EXPECT_EQ(heard, "안한글");
}

TEST(Window, AClickThatIsShorterThanAFrameIsSeenInOne) {
    Window& window = Window::Open({.visible = false});
    window.Poll([](const InputEvent&) {});
    for (const Uint32 type : {SDL_MOUSEBUTTONDOWN, SDL_MOUSEBUTTONUP, SDL_MOUSEBUTTONDOWN, SDL_MOUSEBUTTONUP}) {
        SDL_Event event{};
        event.type = type;
        event.button.button = SDL_BUTTON_LEFT;
        SDL_PushEvent(&event);
    }
    std::string heard;
    for (int frame = 0; frame < 3; ++frame) {
        // A release never comes in the same poll as its own press: it waits for the next one, and
        // what follows it waits too. So the second poll gives the first release and the second
        // press.
        window.Poll([&heard](const InputEvent& event) { heard += event.kind == InputEvent::Kind::PointerDown ? "down " : "up "; });
        heard += "| ";
    }
    EXPECT_EQ(heard, "down | up down | up | ");
}

TEST(Window, OnlyTwoButtonsOfAMouseClickAndItsThumbLeadsBack) {
    Window& window = Window::Open({.visible = false});
    window.Poll([](const InputEvent&) {});
    std::string heard;
    for (const int button : {SDL_BUTTON_LEFT, SDL_BUTTON_MIDDLE, SDL_BUTTON_RIGHT, SDL_BUTTON_X1, SDL_BUTTON_X2}) {
        for (const Uint32 type : {SDL_MOUSEBUTTONDOWN, SDL_MOUSEBUTTONUP}) {
            SDL_Event event{};
            event.type = type;
            event.button.button = Uint8(button);
            SDL_PushEvent(&event);
        }
        // Two polls for each button, since the release is held back to the second.
        for (int frame = 0; frame < 2; ++frame)
            window.Poll([&heard](const InputEvent& event) {
                heard += event.kind == InputEvent::Kind::KeyDown ? (event.key == Key::Back ? "back" : "key") : std::to_string(event.finger);
                heard += " ";
            });
    }
    // The left button is finger 0 and the right one -2. The middle button and the second thumb
    // button give nothing, and the first thumb button gives one key press without a pointer event.
    EXPECT_EQ(heard, "0 0 -2 -2 back ");
}
