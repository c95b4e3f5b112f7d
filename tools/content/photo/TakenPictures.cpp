/*
 * Returns a stored picture when the digest of subject and calling code names a readable file, and
 * otherwise takes it anew and stores it.
 */
#include "tools/content/photo/TakenPictures.h"

#include <filesystem>
#include <functional>
#include <thread>

#include "core/FileUtil.h"
#include "tools/content/Command.h"

namespace content {

engine::Pixels TakenPictures::Take(Digest& subject, const engine::Func<engine::Pixels()>& take, std::source_location place) {
    if (folder.empty()) return take();
    subject.Add(CodeAt(place.file_name()));
    const std::string path = folder + "/" + subject.Finish() + ".png";
    if (const auto bytes = game::ReadFile(path))
        if (engine::Pixels taken = engine::DecodePicture(reinterpret_cast<const uint8_t*>(bytes->data()), bytes->size()); taken.width)
            return taken;
    engine::Pixels taken = take();
    std::filesystem::create_directories(folder);
    // Written under a name of this thread's own and then renamed, so that others who want the same
    // picture don't read a half-written file.
    const std::string half = path + "." + std::to_string(std::hash<std::thread::id>()(std::this_thread::get_id())) + ".half";
    std::error_code untaken;  // kept or not, the picture is there
    if (engine::WritePng(taken, half)) std::filesystem::rename(half, path, untaken);
    return taken;
}

}  // namespace content
