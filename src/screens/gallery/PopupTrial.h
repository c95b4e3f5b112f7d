#pragma once

#include <string>
#include <tuple>
#include <type_traits>
#include <vector>

#include "account/economy/GameResourceDataUtil.h"

namespace game {

struct ActorSchema;
struct ItemSchema;

/// What a script gives to a popup: the words behind its name, and from the account what no word can say.
class TrialWords {
public:
    explicit TrialWords(std::vector<std::string> words) : words(std::move(words)) {}
    int heroCount = 1;  // that the popup shows; of two the first is who the other was

    template <class T>
    T Next() {
        if constexpr (std::is_same_v<T, bool>) return Number() != 0;
        else if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T>) return T(Number());
        else if constexpr (std::is_same_v<T, String>) return Text();
        else if constexpr (std::is_same_v<T, List<int32_t>>) return {Number(), Number(), Number()};
        else if constexpr (std::is_same_v<T, Ptr<ActorSchema>>) return Hero();
        else if constexpr (std::is_same_v<T, Ptr<ItemSchema>>) return Thing();
        else if constexpr (std::is_same_v<T, GameResources>) return Rewards();
        else if constexpr (std::is_same_v<T, Ptr<GameResourceData>>) return Rewards().front();
        else if constexpr (std::is_constructible_v<T, Ignored>) return T(Ignored());
        else return T();
    }

private:
    struct Ignored {  // what a popup tells its caller
        template <class... Args>
        void operator()(Args&&...) const {}
    };
    int32_t Number();  // 1 when the script has no more
    String Text();     // "" when the script has no more
    Ptr<ActorSchema> Hero();
    static Ptr<ItemSchema> Thing();
    static GameResources Rewards();

    std::vector<std::string> words;
    size_t next = 0;
};

/// A popup that scripts can open by its name: `open UIItemSellPopup 1200`. One line, best beside the popup:
///
///     const PopupTrial trial("UIItemSellPopup", &UIItemSellPopup::Show);
struct PopupTrial {
    using Show = void (*)(TrialWords& words, void (*function)());
    static bool Open(const std::string& name, TrialWords words);  // false: nobody knows it
    static std::vector<std::string> Names();
    static std::vector<std::string> Everything();  // the screens that open by themselves, too

    template <class Result, class... Args>
    PopupTrial(const char* name, Result (*show)(Args...))
        : PopupTrial(name, reinterpret_cast<void (*)()>(show), [](TrialWords& words, void (*function)()) {
              words.heroCount = (0 + ... + int(std::is_same_v<std::decay_t<Args>, Ptr<ActorSchema>>));
              std::tuple<std::decay_t<Args>...> given{words.Next<std::decay_t<Args>>()...};
              std::apply(reinterpret_cast<Result (*)(Args...)>(function), given);
          }) {}

private:
    PopupTrial(const char* name, void (*function)(), Show show);
};

}  // namespace game
