/*
 * Holds the registers of commands, makers and checkers, and runs the makers. Static objects enter
 * themselves before main. MakeAll locks the output, forks a second process for the slow
 * photographs, then lets threads take makers in two rounds, the second for those that build on a
 * part of the first. Make decides by a hash of inputs and code whether a part stands, can be
 * copied from the cache or must be made. The commands "make" and "check" at the end are the ways
 * in.
 */
#include "tools/content/Command.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <map>
#include <mutex>
#include <stdexcept>
#include <thread>

#include <fcntl.h>
#include <sys/file.h>
#include <sys/wait.h>
#include <unistd.h>

#include "core/FileUtil.h"
#include "tools/content/Digest.h"
#include "tools/content/data/SourceRows.h"
#include "tools/content/photo/TakenPictures.h"

namespace content {
namespace fs = std::filesystem;
namespace {

// A static inside a function exists from its first use, so objects of other files can register
// whatever order the files are initialised in. Pointers are kept, so what registers must live as
// long as the program.
template <class T>
std::vector<const T*>& Registered() {
    static std::vector<const T*> all;
    return all;
}

/// Two of one name would overwrite each other's work, so the program doesn't even start.
template <class T>
void Register(const T* added, const char* what) {
    for (const T* other : Registered<T>()) {
        if (std::string_view(other->name) != added->name) continue;
        std::fprintf(stderr, "content: there are two %s called \"%s\"\n", what, added->name);
        std::exit(2);
    }
    Registered<T>().push_back(added);
}

template <class T>
std::vector<const T*> ByName() {
    // Sorts a copy: the order of registration depends on the order in which files are initialised,
    // which C++ leaves open.
    auto all = Registered<T>();
    std::sort(all.begin(), all.end(), [](const T* a, const T* b) { return std::string_view(a->name) < b->name; });
    return all;
}

/// Many makers read the same files.
class SourceFiles {
public:
    // The lock is held while reading, so two threads that want the same file read it once. Entries
    // are never changed or removed, which keeps the reference good after the lock is gone. An
    // unreadable file counts as empty.
    const std::string& Read(const fs::path& path) {
        const std::lock_guard lock(mutex);
        const auto [at, isNew] = files.try_emplace(path.native());
        if (isNew) at->second = game::ReadFile(path.string()).value_or(std::string());
        return at->second;
    }

private:
    std::mutex mutex;
    std::map<std::string, std::string> files;  // what is in them doesn't move
};

void AddFiles(SourceFiles& sources, Digest& hash, const fs::path& root, const std::string& input) {
    const fs::path path = root / input;
    std::vector<fs::path> files;
    if (fs::is_directory(path)) {
        for (const auto& entry : fs::recursive_directory_iterator(path))
            if (entry.is_regular_file()) files.push_back(entry.path());
        // A directory is listed in no fixed order, and another order would give another hash for
        // the same files.
        std::sort(files.begin(), files.end());
    } else if (fs::exists(path)) {
        files.push_back(path);
    } else {
        throw std::runtime_error("no " + input + " below " + root.string());
    }
    for (const fs::path& file : files) {
        // The name is hashed too, so a renamed file counts as a change. It is taken relative to
        // the root, so checkouts in different places get the same key and can share the cache.
        hash.Add(file.lexically_relative(root).generic_string());
        hash.Add(sources.Read(file));
    }
}

/// Runs a maker, or takes what it made before from the same inputs. The output is swapped in whole. False: it stood there already.
bool Make(SourceFiles& files, const Maker& maker, const fs::path& source, const fs::path& output, const fs::path& cache,
          const std::string& earlier, std::string& key) {
    // Whatever can alter the result must go in here, or an outdated part is taken for current.
    // `earlier` is the key of the maker that this one builds on, so a change there carries over.
    Digest hash;
    hash.Add(maker.name);
    hash.Add(maker.code);
    hash.Add(earlier);
    for (const std::string& input : maker.inputs) AddFiles(files, hash, source, input);
    if (maker.program) hash.Add(maker.program());
    // Set before any return: the caller needs the key also for a part that stands already.
    key = hash.Finish();
    const fs::path target = output / maker.name, stamp = output / (std::string(maker.name) + ".made"),
                   kept = cache / (std::string(maker.name) + "-" + key);
    std::string standing;
    std::getline(std::ifstream(stamp), standing);
    // Without a stamp `standing` is empty and matches no key. The folder is asked for as well,
    // since it may have been deleted beside its stamp.
    if (standing == key && fs::exists(target)) return false;

    const fs::path fresh = target.string() + ".new", old = target.string() + ".old";
    // A run that was broken off may have left a half-made folder here.
    fs::remove_all(fresh);
    if (fs::exists(kept)) {
        fs::copy(kept, fresh, fs::copy_options::recursive);
    } else {
        constexpr std::chrono::seconds WorthKeeping(2);
        const auto begin = std::chrono::steady_clock::now();
        fs::create_directories(fresh);
        maker.run(source.string(), fresh.string());
        // Quick parts aren't kept: after 1.5 s nothing is copied, after 3 s the result goes to the
        // cache.
        if (std::chrono::steady_clock::now() - begin > WorthKeeping) {
            fs::create_directories(cache);
            // Copied under another name first and then renamed, so that a folder with the final
            // name is complete. The thread's number keeps the names of threads apart.
            const fs::path half = kept.string() + "." + std::to_string(std::hash<std::thread::id>()(std::this_thread::get_id())) + ".half";
            fs::copy(fresh, half, fs::copy_options::recursive);
            std::error_code taken;  // by another checkout, with the same result
            fs::rename(half, kept, taken);
            if (taken) fs::remove_all(half);
        }
    }
    fs::remove_all(old);
    // The part is missing only between the two renames, not during the long work before them.
    if (fs::exists(target)) fs::rename(target, old);
    fs::rename(fresh, target);
    fs::remove_all(old);
    // Comes after the swap. If it came first, a run broken off in between would leave the earlier
    // content under the new key, and the next run would take it as done.
    std::ofstream(stamp) << key << '\n';
    return true;
}

/// Whoever makes a folder that is being made waits: both would take each other's files away.
class Turn {
public:
    // Waits until no other process has the lock. The folder must exist by now. O_CLOEXEC keeps
    // programs that a maker starts from inheriting the handle, and the lock with it.
    explicit Turn(const std::string& folder) : handle(open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)) { flock(handle, LOCK_EX); }
    ~Turn() { close(handle); }
    Turn(const Turn&) = delete;

private:
    const int handle;
};

/// Photographs take longest of all, and one thread of a process has the graphics context (Studio.h): a second process takes those of some
/// makers. What it doesn't get done is made here.
class SecondStudio {
public:
    // These makers get an empty `earlier` in the second process. One with an `after` would get
    // another key there than in MakeAll, and its work would be done twice.
    static bool Has(const Maker& maker) { return std::string_view(maker.name) == "behind" || std::string_view(maker.name) == "film"; }

    // Must be made before the threads start: fork takes along just the calling thread, and a mutex
    // that another one holds would stay locked in the child.
    SecondStudio(const std::string& source, const std::string& output, const std::string& cache) : hand(fork()) {
        // The parent goes on here, and so does a process whose fork failed with -1. Then Wait has
        // nothing to wait for, and the makers run in this process.
        if (hand != 0) return;
        try {
            SourceFiles files;
            std::string key;
            for (const Maker* maker : Maker::All())
                if (Has(*maker)) Make(files, *maker, source, output, cache, "", key);
        } catch (const std::exception&) {  // told by whoever tries again
        }
        // Ends without destructors or exit handlers: the child must not return into MakeAll, nor
        // write out buffered text that it inherited.
        std::_Exit(0);
    }
    ~SecondStudio() { Wait(); }
    void Wait() {
        // Several threads may come here. One waits for the child and the others wait for that one,
        // as a child can be collected only once.
        std::call_once(ended, [this] {
            if (hand > 0) waitpid(hand, nullptr, 0);
        });
    }

private:
    const pid_t hand;
    std::once_flag ended;
};

}  // namespace

const char* CodeAt(const char* file) {  // by the end of its path: the compiler's cache shortens the beginning
    for (const MakerCode* code = makerCodes; code->file; ++code)
        if (std::string_view(file).ends_with(code->file)) return code->hash;
    // Without a hash a change in the maker's code would go unnoticed, so the program ends instead.
    std::fprintf(stderr, "content: cmake/maker_hashes.py knows no code of %s\n", file);
    std::exit(2);
}

Command::Command(const char* n, const char* a, const char* h, int (*r)(Arguments)) : name(n), arguments(a), help(h), run(r) {
    Register(this, "commands");
}
std::vector<const Command*> Command::All() { return ByName<Command>(); }

// `place` is a default argument and so names the file in which the maker is declared; that file's
// hash becomes `code`. Registering comes last, when the name is set.
Maker::Maker(const char* n, std::vector<std::string> i, void (*r)(const std::string&, const std::string&), const char* a,
             std::string (*p)(), std::source_location place)
    : name(n), inputs(std::move(i)), run(r), after(a), program(p), code(CodeAt(place.file_name())) {
    Register(this, "makers");
}
std::vector<const Maker*> Maker::All() { return ByName<Maker>(); }

Checker::Checker(const char* n, std::vector<std::string> (*r)(const std::string&)) : name(n), run(r) { Register(this, "checkers"); }
std::vector<const Checker*> Checker::All() { return ByName<Checker>(); }

std::vector<std::string> MakeAll(const std::string& source, const std::string& output, const std::string& cache) {
    fs::create_directories(output);
    // Stands before `second`, so it is destroyed after it: the child shares the lock's handle and
    // has ended when the lock is given up.
    const Turn turn(output);
    TakenPictures::folder = cache + "/taken";
    SecondStudio second(source, output, cache);
    std::vector<std::string> changed;
    std::map<std::string_view, std::string> keys;
    std::mutex mutex;
    SourceFiles files;
    std::string failure;
    // First the makers without `after`, then those with one. All threads of a round are joined
    // before the next begins.
    for (const bool isAfter : {false, true}) {
        std::vector<const Maker*> due;
        for (const Maker* maker : Maker::All())
            if ((maker->after != nullptr) == isAfter) due.push_back(maker);
        // Those of the second process go to the end, so that the threads have other work while it
        // is busy.
        std::ranges::stable_partition(due, [](const Maker* maker) { return !SecondStudio::Has(*maker); });
        std::atomic<size_t> next = 0;
        const auto work = [&] {
            // The counter is atomic, so each maker is taken by one thread.
            for (size_t i; (i = next++) < due.size();) {
                const Maker& maker = *due[i];
                // Make must not run for the same part in both processes, as they would use the
                // same ".new" folder. What the child has finished is then recognised by its stamp.
                if (SecondStudio::Has(maker)) second.Wait();
                try {
                    std::string key;
                    // Reading `keys` needs no lock: it is written in the first round and read in
                    // the second. An `after` that names no maker of the first round makes at()
                    // throw, which is reported like any other failure.
                    const bool isNew = Make(files, maker, source, output, cache, maker.after ? keys.at(maker.after) : "", key);
                    const std::lock_guard lock(mutex);
                    if (!isAfter) keys[maker.name] = key;
                    if (isNew) changed.push_back(maker.name);
                } catch (const std::exception& error) {
                    const std::lock_guard lock(mutex);
                    // One failure doesn't stop the others of the round, so they are all told at
                    // once.
                    failure += std::string(maker.name) + ": " + error.what() + "\n";
                }
            }
        };
        std::vector<std::thread> hands;
        // Counts from 1 because this thread works too: with 8 cores and 3 makers due, two threads
        // are started. hardware_concurrency may give 0 when it isn't known.
        for (unsigned i = 1; i < std::min<size_t>(std::max(std::thread::hardware_concurrency(), 1u), due.size()); ++i)
            hands.emplace_back(work);
        work();
        for (std::thread& hand : hands) hand.join();
        // The second round reads what the first has made, so it isn't begun on incomplete parts.
        if (!failure.empty()) break;
    }
    if (!changed.empty()) {  // also beside a part that can't be made
        std::ofstream stamp(output + "/all.made");
        for (const auto& [name, key] : keys) stamp << name << ' ' << key << '\n';
    }
    if (!failure.empty()) throw std::runtime_error(failure);
    return changed;
}

namespace {

struct Folders {
    std::string source = "content", output = "build/content", cache;
};

int MakeOnce(const Folders& folders) {
    const auto begin = std::chrono::steady_clock::now();
    std::string names;
    for (const std::string& name : MakeAll(folders.source, folders.output, folders.cache)) names += " " + name;
    const std::chrono::duration<double> seconds = std::chrono::steady_clock::now() - begin;
    if (!names.empty()) std::printf("made%s in %.2f s\n", names.c_str(), seconds.count());
    // When watching, the process ends by _Exit, which doesn't write out buffered text.
    std::fflush(stdout);
    return 0;
}

/// The newest of all files and folders: a file that goes changes its folder.
fs::file_time_type LastChange(const fs::path& folder) {
    // The iterator below doesn't give the folder itself, so its own time is the starting value.
    fs::file_time_type last = fs::last_write_time(folder);
    // A file may vanish between being listed and being asked for its time; it is then passed over.
    std::error_code gone;
    for (const auto& entry : fs::recursive_directory_iterator(folder, gone))
        if (const auto time = entry.last_write_time(gone); !gone) last = std::max(last, time);
    return last;
}

/// Each change is made by a process of its own: whatever a maker leaves behind, or breaks, ends with it.
int MakeAgainAndAgain(const Folders& folders) {
    // The sleep belongs to the loop's step, so `continue` comes by it too and the folder is looked
    // at about ten times a second.
    for (fs::file_time_type seen{};; std::this_thread::sleep_for(std::chrono::milliseconds(100))) {
        const fs::file_time_type last = LastChange(folders.source);
        if (last == seen) continue;
        // Noted before the work begins, so a change made meanwhile starts another round. A failed
        // round is repeated only after the next change.
        seen = last;
        const pid_t hand = fork();
        if (hand < 0) throw std::runtime_error("no process can be started");
        if (hand > 0) {
            waitpid(hand, nullptr, 0);
            continue;
        }
        // The child must end here in either case, or it would go on watching beside its parent.
        try {
            std::_Exit(MakeOnce(folders));
        } catch (const std::exception& error) {
            std::fprintf(stderr, "%s", error.what());
            std::_Exit(1);
        }
    }
}

const Command make("make", "[--watch] [SOURCE OUTPUT]",
                   "builds what the game reads, from content/ into build/content; --watch: at every change", [](Arguments arguments) {
                       const bool watches = !arguments.empty() && arguments[0] == "--watch";
                       if (watches) arguments = arguments.subspan(1);
                       Folders folders;
                       if (!arguments.empty()) folders.source = arguments[0];
                       if (arguments.size() > 1) folders.output = arguments[1];
                       const char *home = std::getenv("HOME"), *cache = std::getenv("CONTENT_CACHE");
                       // CONTENT_CACHE goes first, then a folder below HOME, and /tmp when there
                       // is no HOME either.
                       folders.cache = cache ? cache : std::string(home ? home : "/tmp") + "/.cache/lantern-road-content";
                       return watches ? MakeAgainAndAgain(folders) : MakeOnce(folders);
                   });

const Command check("check", "[SOURCE]", "names every fault in the sources", [](Arguments arguments) {
    int faults = 0;
    for (const Checker* checker : Checker::All())
        for (const std::string& fault : checker->run(!arguments.empty() ? arguments[0] : "content")) {
            std::printf("%s\n", fault.c_str());
            ++faults;
        }
    std::vector<std::string> ignored;  // told by the checkers
    std::printf("%d faults.\n", faults);
    // These lines come after the count and don't alter the exit code, which is 1 as soon as there
    // is one fault.
    for (const std::string& last : LastDays(SourceRows(!arguments.empty() ? arguments[0] : "content", ignored)))
        std::printf("%s.\n", last.c_str());
    return faults ? 1 : 0;
});

}  // namespace
}  // namespace content
