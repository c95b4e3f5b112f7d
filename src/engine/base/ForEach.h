#pragma once

#include <cstddef>

// Applies a macro to each of up to some 300 arguments.
#define ENGINE_PARENS ()
#define ENGINE_EXPAND(...) ENGINE_EXPAND4(ENGINE_EXPAND4(ENGINE_EXPAND4(ENGINE_EXPAND4(__VA_ARGS__))))
#define ENGINE_EXPAND4(...) ENGINE_EXPAND3(ENGINE_EXPAND3(ENGINE_EXPAND3(ENGINE_EXPAND3(__VA_ARGS__))))
#define ENGINE_EXPAND3(...) ENGINE_EXPAND2(ENGINE_EXPAND2(ENGINE_EXPAND2(ENGINE_EXPAND2(__VA_ARGS__))))
#define ENGINE_EXPAND2(...) ENGINE_EXPAND1(ENGINE_EXPAND1(ENGINE_EXPAND1(ENGINE_EXPAND1(__VA_ARGS__))))
#define ENGINE_EXPAND1(...) __VA_ARGS__

#define ENGINE_FOR_EACH(macro, ...) __VA_OPT__(ENGINE_EXPAND(ENGINE_FOR_EACH_STEP(macro, __VA_ARGS__)))
#define ENGINE_FOR_EACH_STEP(macro, first, ...) macro(first) __VA_OPT__(ENGINE_FOR_EACH_AGAIN ENGINE_PARENS(macro, __VA_ARGS__))
#define ENGINE_FOR_EACH_AGAIN() ENGINE_FOR_EACH_STEP

// Chooses by whether an argument is written in brackets.
#define ENGINE_IF_BRACKETED(x, yes, no) ENGINE_THIRD(ENGINE_PROBE x, yes, no, )
#define ENGINE_PROBE(...) ,
#define ENGINE_THIRD(...) ENGINE_THIRD_(__VA_ARGS__)
#define ENGINE_THIRD_(a, b, c, ...) c

// Takes the brackets off.
#define ENGINE_STRIP(...) __VA_ARGS__

// Offsets in classes with bases are well defined on the compilers we build with.
#define ENGINE_OFFSET(C, m) uint32_t(__builtin_offsetof(C, m))
