#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/base/Math.h"
#include "tools/content/layout/LayoutFiles.h"
#include "tools/content/model/MakeModels.h"

namespace content {

/// Somebody, or something, on its mark in a scene.
struct PlayFigure {
    std::string name, model;
    int race = 0;
    engine::Vec3 at;
    float turn = 0;  // degrees; 0 looks at us
    std::string state = "stay1";
    bool isThere = true;
};

/// From where a picture is taken.
struct PlayShot {
    engine::Vec3 eye{0, 1.6f, 8}, target{0, 1, 0};
    static constexpr float FieldOfView = 27;
};

/// What is seen while one thing is said.
struct PlayPicture {
    PlayShot shot;
    std::vector<PlayFigure> cast;
    std::string speaker, english, korean;
};

/// A scene of the story, from its file in `content/play`:
///
///     {"at": "Yard_Stage_12", "when": "Intro", "place": "hall", "title": ["By decree", "포고문"],
///      "cast": {"king": ["lordfoolscap", 1.1, -2], "kew": ["kew", -0.5, 1]},
///      "play": [["see", "king"], ["king", "does", "skill2"], ["with", "shake"], ["king", "The dark is an order.", "어둠은 명령이에요."]]}
///
/// A direction begins when the one before is over, or `with` it. How long it takes follows from what is done: nobody writes seconds. A line
/// stays for as long as one reads it. `see` names who is in the picture, and the camera finds its place; `follow` turns it after somebody.
///
/// `"company": ["cressa"]` says nothing, and is somebody else of those who have just fought if she wasn't there, or if whoever led would be
/// missing. Who says something is himself.
///
/// The tune of the lamp's field is heard softly; `"tune": "camp"` names another of sound/music.json. Plays without a lamp must.
///
/// `"fighters": ["king"]` play as they fight on stages, with everything that belongs to their animations. `"walls": {"door": [0, -3, 6]}`
/// are of light, at x and z and so wide; they close and open.
///
/// Somebody enters, leaves, walks, turns, does, appears, vanishes or breaks. For all: dark and light, shake, wait, and `tint` with one of
/// look/gradings.json, until the next. Whatever else a timeline can do stands there by its name and members,
/// `{"item": "HidePlayerTeamEvent"}`, beside the direction before it if it says `"with": true`.
class Play {
public:
    Play(const std::string& name, const Value& file, const std::string& source, const ModelMaker& models, std::vector<std::string>& faults);

    std::string name, at, when, place;
    int point = 0;                    // the lamp's number; 0: it is asked for by name
    std::vector<WrittenWords> words;  // the title first
    std::vector<PlayPicture> pictures;
    const std::string& Scene() const { return scene; }  // its template

private:
    friend class Stager;
    std::string scene;
};

/// All of them, by name.
std::map<std::string, Play> ReadPlays(const std::string& source, std::vector<std::string>& faults);

}  // namespace content
