#pragma once

#include "core/Game.h"
#include "engine/base/Func.h"
#include "engine/base/Log.h"
#include "engine/base/Ptr.h"
#include "engine/record/RecordJson.h"

namespace game {

/// Where the tables come from that designers fill: which picture, sound or colour goes with a number. Each is one JSON file, named as
/// its class.
struct TableFiles {
    /// Null when there is no such table, the same object while its file hasn't changed. Set by whoever brings in the content.
    static inline Func<Ptr<const Json>(const String& name)> load;
    /// Content has arrived or gone: tables are looked for again when they are next asked.
    static void Changed() { ++version; }
    static inline uint32_t version = 1;
};

/// Base of a table: `ColorTable::Instance()` is there from first use on, for the whole run; its rows may be others after new content. A
/// table without a file is empty: a missing picture or sound must not stop a screen.
template <class T>
class AssetTable {
public:
    static T& Instance() {
        Store& store = Get();
        if (store.tried != TableFiles::version) {
            store.tried = TableFiles::version;
            const Ptr<const Json> json = TableFiles::load ? TableFiles::load(T::AssetName) : nullptr;
            if (json && json == store.read) return store.table;
            if (json) {
                store.read = json;
                store.table = T();  // with it goes what was worked out from an empty one
                std::vector<JsonProblem> problems;
                ReadJson(*json, T::Type, &store.table, &problems);
                for (const JsonProblem& problem : problems)
                    LogError(std::string(T::AssetName) + ": " + problem.where + ": " + problem.what);
                store.isLoaded = true;
            } else if (TableFiles::load && !store.isLoaded) {
                LogError(std::string("no table ") + T::AssetName);
            }
        }
        return store.table;
    }
    /// Whether its file has been read; never reads it. Who cleans up asks this first.
    static bool HasInstance() { return Get().isLoaded; }
    static void Forget() { Get() = Store(); }

private:
    struct Store {
        T table;
        Ptr<const Json> read;
        uint32_t tried = 0;
        bool isLoaded = false;
    };
    static Store& Get() {
        static Store store;
        return store;
    }
};

}  // namespace game
