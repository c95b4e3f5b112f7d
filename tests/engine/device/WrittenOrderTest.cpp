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
SDL_Event Written(const char* text) {
    SDL_Event event{};
    event.type = SDL_TEXTINPUT;
    std::strcpy(event.text.text, text);
    return event;
}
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
        window.Poll([&heard](const InputEvent& event) { heard += event.kind == InputEvent::Kind::PointerDown ? "down " : "up "; });
        heard += "| ";
    }
    EXPECT_EQ(heard, "down | up down | up | ");
}
