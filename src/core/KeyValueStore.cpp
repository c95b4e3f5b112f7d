/*
 * Holds settings in memory and writes them all to one file from a background thread. The
 * constructor reads the file; after that, setters change the values under the writer's lock, and
 * Flush merely raises a flag. The thread turns the current values into text under the lock and
 * writes with the lock released, so several flushes during one write become a single further
 * write. Lookups take no lock: they belong on the same thread as the setters, as the writer thread
 * only reads the values.
 */
#include "core/KeyValueStore.h"

#include <condition_variable>
#include <mutex>
#include <system_error>
#include <thread>

#include "core/AppPath.h"
#include "core/MainThreadWorker.h"
#include "core/SaveSettings.h"
#include "core/TwinFile.h"
#include "engine/base/Log.h"
#include "engine/base/PerWorld.h"

namespace game {

namespace {

// One line an entry: name, tab, value. Both write a backslash, tab, or line's end as \\, \t, \n.

void Append(std::string& text, std::string_view value) {
    // After this, a raw tab or line's end in the file can only be a separator. A value of a, tab,
    // b is written as the four characters a\tb.
    for (const char c : value) {
        switch (c) {
            case '\\':
                text += "\\\\";
                break;
            case '\t':
                text += "\\t";
                break;
            case '\n':
                text += "\\n";
                break;
            default:
                text += c;
        }
    }
}

// Undoes Append, adding to value, which the caller passes in empty. On false, value may hold the
// part read so far and must be dropped.
bool Read(std::string_view written, std::string& value) {
    for (size_t i = 0; i < written.size(); ++i) {
        if (written[i] != '\\') {
            value += written[i];
            continue;
        }
        // A backslash at the very end gets a blank as its partner, which the next test refuses.
        const char c = ++i < written.size() ? written[i] : ' ';
        if (c != '\\' && c != 't' && c != 'n') return false;
        value += c == 't' ? '\t' : c == 'n' ? '\n' : '\\';
    }
    return true;
}

/// Why a store can't keep anything, the last time that happened.
std::exception_ptr lastFailure;
// Guards lastFailure, which writer threads set while SaveSettings may be reading it.
std::mutex failing;

void NoteFailure(const std::system_error& error) {
    const std::lock_guard hold(failing);
    lastFailure = std::make_exception_ptr(error);
}

}  // namespace

Func<void(std::exception_ptr)>& WhenSettingsAreNotSaved() {
    static Func<void(std::exception_ptr)> tell;
    return tell;
}

void SaveSettings() {
    KeyValueStore::Instance().Flush();
    if (KeyValueStore::Instance().Finish()) return;
    // Finish gives false only after a failed write or an unreadable file, and both have called
    // NoteFailure, so there is an exception to throw here.
    const std::lock_guard hold(failing);
    std::rethrow_exception(lastFailure);
}

// What the store shares with its thread. The lock covers the flags and also the store's values;
// news is signalled when a flag changes that someone may be waiting for.
struct KeyValueStore::Writer {
    explicit Writer(const std::string& path) : file(path) {}

    TwinFile file;
    MainThreadWorker& mainThread = MainThreadWorker::Instance();  // of the client whose store it is
    std::mutex lock;
    std::condition_variable news;
    bool wanted = false, writing = false, ending = false;
    // True from the start, so that Finish succeeds when nothing was ever flushed.
    bool saved = true;
    bool unreadable = false;  // a file is there that couldn't be read: it must not be replaced by less
    std::thread thread;       // started by the first Flush

    void Run(const Dict<String, String>& values) {
        std::unique_lock hold(lock);
        while (true) {
            news.wait(hold, [this] { return wanted || ending; });
            // Tests wanted, not ending: a flush still open when the store is destroyed gets
            // written first, and the next round leaves.
            if (!wanted) return;
            // Cleared before the values are read, so a Flush during the write sets it again and
            // brings another round. Both flags change under one hold of the lock; otherwise Finish
            // could find neither set and return too early.
            wanted = false;
            writing = true;
            std::string content;
            for (const auto& [name, value] : values) {
                Append(content, name);
                content += '\t';
                Append(content, value);
                content += '\n';
            }
            // The disk may be slow, and setters must not wait for it. The thread works on its own
            // copy of the text from here.
            hold.unlock();
            const bool done = Write(content);
            hold.lock();
            saved = done;
            writing = false;
            news.notify_all();
        }
    }

    bool Write(const std::string& content) {
        try {
            file.Write(content);
            return true;
        } catch (const std::system_error& error) {
            LogError(std::string("settings are not saved: ") + error.what());
            NoteFailure(error);
            // This runs on the writer thread, so the callback is queued for the main thread, with
            // its own copy of the error.
            if (const Func<void(std::exception_ptr)> tell = WhenSettingsAreNotSaved())
                mainThread.Queue([tell, why = std::make_exception_ptr(error)] { tell(why); });
            return false;
        }
    }
};

KeyValueStore::KeyValueStore(std::string path) : writer(std::make_unique<Writer>(path)) {
    std::string content;
    try {
        content = writer->file.Read().value_or("");
    } catch (const std::system_error& error) {
        LogError(std::string("settings of this run won't be kept: ") + error.what());
        // From now on Flush does nothing and Finish gives false, but settings can still be set and
        // looked up during this run.
        writer->unreadable = true;
        NoteFailure(error);
    }
    int number = 0;
    for (std::string_view rest = content; !rest.empty();) {
        // A last line without a line's end is accepted: find gives npos, and the minimum cuts that
        // to what remains. The same limit keeps remove_prefix within the text.
        const size_t end = std::min(rest.find('\n'), rest.size());
        const std::string_view line = rest.substr(0, end);
        rest.remove_prefix(std::min(end + 1, rest.size()));
        ++number;

        const size_t tab = line.find('\t');
        std::string name, value;
        // The first tab divides name from value. A damaged line costs only its own entry, and the
        // lines after it are still read.
        if (tab == std::string_view::npos || !Read(line.substr(0, tab), name) || !Read(line.substr(tab + 1), value)) {
            LogWarning(path + ":" + std::to_string(number) + ": no entry, left out");
            continue;
        }
        // If a name occurs twice, the later line wins.
        values[name] = std::move(value);
    }
}

KeyValueStore& KeyValueStore::Instance() {
    static PerWorld<KeyValueStore> store;
    return store.Get([] { return std::make_unique<KeyValueStore>(std::string(AppPath::persistentDataPath() + "/settings")); });
}

bool KeyValueStore::IsLost() const { return writer->file.IsLost(); }

String KeyValueStore::GetString(std::string_view name) const {
    const String* found = values.Find(name);
    // An absent name and a stored empty text look the same here; HasKey tells them apart.
    return found ? *found : String(Empty);
}
void KeyValueStore::SetString(const String& name, const String& value) {
    const std::lock_guard hold(writer->lock);
    values[name] = value;
}
void KeyValueStore::DeleteKey(std::string_view name) {
    const std::lock_guard hold(writer->lock);
    values.Remove(name);
}

void KeyValueStore::DeleteAll() {
    const std::lock_guard hold(writer->lock);
    values.clear();
    ++timesEmptied;
}

void KeyValueStore::Flush() {
    if (writer->unreadable) return;
    {
        const std::lock_guard hold(writer->lock);
        writer->wanted = true;
    }
    writer->news.notify_all();
    // The flag is already set, so a thread that starts late still finds its work. It uses the
    // store's values by reference, which is why the destructor has to join it.
    if (!writer->thread.joinable()) writer->thread = std::thread([this] { writer->Run(values); });
}

bool KeyValueStore::Finish() {
    std::unique_lock hold(writer->lock);
    // Both flags are needed: wanted covers a flush not yet picked up, writing the one under way.
    writer->news.wait(hold, [this] { return !writer->wanted && !writer->writing; });
    return writer->saved && !writer->unreadable;
}

KeyValueStore::~KeyValueStore() {
    if (!writer->thread.joinable()) return;
    {
        const std::lock_guard hold(writer->lock);
        writer->ending = true;
    }
    writer->news.notify_all();
    // Returns only after a pending write is done. The members that the thread uses are destroyed
    // after this.
    writer->thread.join();
}

}  // namespace game
