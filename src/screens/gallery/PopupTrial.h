#pragma once

#include <stdexcept>
#include <string>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <vector>

#include "account/economy/GameResourceDataUtil.h"
#include "screens/gallery/Samples.h"

namespace game {

struct ActorSchema;
struct ItemSchema;

/// What a script gives to a popup: the words behind its name, and from the account what no word can say.
class TrialWords {
public:
    explicit TrialWords(std::vector<std::string> words) : words(std::move(words)) {}
    int heroCount = 1, thingCount = 1;  // that the popup shows; of two the first is what the other was
    static Ptr<ActorSchema> Earlier(const ActorSchema& hero);
    static GameResources Pieces();  // that a box of the board game may hold

    template <class T>
    T Next() {
        if constexpr (std::is_same_v<T, bool>) return Number() != 0;
        else if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T>) return T(Number());
        else if constexpr (std::is_same_v<T, String>) return Text();
        else if constexpr (std::is_same_v<T, List<int32_t>>) return Numbers();
        else if constexpr (std::is_same_v<T, Ptr<ActorSchema>>) return Hero();
        else if constexpr (std::is_same_v<T, Ptr<ItemSchema>>) return Thing();
        else if constexpr (std::is_same_v<T, GameResources>) return Rewards();
        else if constexpr (std::is_same_v<T, Ptr<GameResourceData>>) return Rewards().front();
        else if constexpr (std::is_constructible_v<T, Ignored>) return T(Ignored());
        else return Sample<T>::Of();
    }

private:
    template <class T>
    struct Sample {
        static T Of() {
            if constexpr (IsRecord<T>) return *Samples::Of<T>();
            else return T();
        }
    };
    template <class R>
    struct Sample<Ptr<R>> {
        static Ptr<R> Of() {
            if constexpr (IsRecord<R>) return Samples::Of<R>();
            else return std::make_shared<R>();  // what a list is sorted by, as nobody has changed it
        }
    };
    template <class R>
    struct Sample<const R*> {
        static const R* Of() { return Samples::Of<R>().get(); }
    };
    template <class R>
    struct Sample<List<Ptr<R>>> {
        static List<Ptr<R>> Of() { return {Samples::MadeUp<R>(), Samples::MadeUp<R>(), Samples::MadeUp<R>()}; }
    };
    struct Ignored {  // what a popup tells its caller
        template <class... Args>
        void operator()(Args&&...) const {}
    };
    int32_t Number();  // 1 when the script has no more
    List<int32_t> Numbers() { return {Number(), 2, 3, 4, 5, 6}; }
    String Text();  // "" when the script has no more
    Ptr<ActorSchema> Hero();
    Ptr<ItemSchema> Thing();
    static GameResources Rewards();

    std::vector<std::string> words;
    size_t next = 0;
};

/// Thrown by a popup's `Show` that has nothing to be about: this company has no such thing, and one made up would be refused.
struct NotHere : std::runtime_error {
    static constexpr std::string_view Says = "not with this company: ";
    explicit NotHere(const std::string& why) : std::runtime_error(std::string(Says) + why) {}
};

/// A popup that scripts can open by its name: `open UIItemSellPopup 1200`. One line, best beside the popup:
///
///     const PopupTrial trial("UIItemSellPopup", &UIItemSellPopup::Show);
struct PopupTrial {
    using Show = void (*)(TrialWords& words, void (*function)());
    static bool Open(const std::string& name, TrialWords words);  // false: nobody knows it
    static std::vector<std::string> Names();
    static std::vector<std::string> Screens();     // those that open by themselves
    static std::vector<std::string> Everything();  // both

    template <class Result, class... Args>
    PopupTrial(const char* name, Result (*show)(Args...))
        : PopupTrial(name, reinterpret_cast<void (*)()>(show), [](TrialWords& words, void (*function)()) {
              words.heroCount = (0 + ... + int(std::is_same_v<std::decay_t<Args>, Ptr<ActorSchema>>));
              words.thingCount = (0 + ... + int(std::is_same_v<std::decay_t<Args>, Ptr<ItemSchema>>));
              std::tuple<std::decay_t<Args>...> given{words.Next<std::decay_t<Args>>()...};
              std::apply(reinterpret_cast<Result (*)(Args...)>(function), given);
          }) {}

private:
    PopupTrial(const char* name, void (*function)(), Show show);
};

}  // namespace game
