/*
 * Reads whole files and replaces them so that a crash leaves one full version behind. New content
 * goes to a sibling file first, is forced to the disk there, and only then takes the real name;
 * syncing the folder last makes the new name durable too. Failures become std::system_error built
 * from errno, and a small guard closes the handle on each way out.
 */
#include "core/FileUtil.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <system_error>

namespace game {

namespace {

// Takes the reason from errno, so call it right after the call that failed, before anything can
// overwrite it.
[[noreturn]] void Fail(const char* what, const std::string& path) {
    throw std::system_error(errno, std::generic_category(), what + (" " + path));
}

struct File {
    int handle;
    ~File() {
        if (handle >= 0) ::close(handle);
    }
};

void SyncFolderOf(const std::string& path) {
    const size_t slash = path.rfind('/');
    // The slash stays in the folder's name, so "/key" gives "/" and not an empty name.
    const File folder{::open(slash == std::string::npos ? "." : path.substr(0, slash + 1).c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)};
    if (folder.handle >= 0) ::fsync(folder.handle);  // some file systems can't; the file itself is safe already
}

}  // namespace

std::optional<std::string> ReadFile(const std::string& path) {
    const File file{::open(path.c_str(), O_RDONLY | O_CLOEXEC)};
    if (file.handle < 0) {
        if (errno == ENOENT) return std::nullopt;
        Fail("can't open", path);
    }
    struct stat facts{};
    if (::fstat(file.handle, &facts) != 0) Fail("can't read", path);
    std::string content(size_t(facts.st_size), '\0');
    size_t done = 0;
    // One pread may bring less than was asked: of 10 bytes it may give 6, and the next round asks
    // for 4 at offset 6. Whatever was appended after fstat is left out.
    while (done < content.size()) {
        const ssize_t got = ::pread(file.handle, content.data() + done, content.size() - done, off_t(done));
        if (got < 0 && errno == EINTR) continue;
        if (got < 0) Fail("can't read", path);
        if (got == 0) break;  // it has become shorter
        done += size_t(got);
    }
    content.resize(done);
    return content;
}

void WriteFileAtomically(const std::string& path, std::string_view content) {
    // Being in the same folder keeps it on the same file system, without which rename can't
    // replace in one step.
    const std::string fresh = path + ".new";
    try {
        const File file{::open(fresh.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600)};
        if (file.handle < 0) Fail("can't create", fresh);
        while (!content.empty()) {
            const ssize_t put = ::write(file.handle, content.data(), content.size());
            if (put < 0 && errno == EINTR) continue;
            if (put < 0) Fail("can't write", fresh);
            content.remove_prefix(size_t(put));
        }
        // Must come before the rename: otherwise the new name could reach the disk ahead of the
        // content, and a power cut would leave a truncated file under the real path.
        if (::fsync(file.handle) != 0) Fail("can't save", fresh);
    } catch (...) {
        ::unlink(fresh.c_str());  // where the disk is full others need its room
        // The exception took its copy of errno when it was made, so the unlink can't change the
        // reason reported.
        throw;
    }
    if (::rename(fresh.c_str(), path.c_str()) != 0) Fail("can't replace", path);
    SyncFolderOf(path);
}

}  // namespace game
