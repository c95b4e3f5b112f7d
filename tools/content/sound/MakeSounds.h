#pragma once

#include <string>
#include <vector>

namespace content {

/// Makes every sound and tune of sounds.json and music.json in `sourceFolder`: one .ogg each in `outputFolder`. Tunes are called
/// bgm_NAME, short ones ui_tune_NAME, further takes of a sound NAME_2, NAME_3. With `only`, just those.
void MakeSounds(const std::string& sourceFolder, const std::string& outputFolder, const std::vector<std::string>& only = {});

}  // namespace content
