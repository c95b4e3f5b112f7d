/*
 * Makes one source sound as if it came from several points around what the camera looks at. Init
 * gathers the points and silences the source; each update then sums the loudness of the points for
 * left and right and turns both sums into one volume and one pan.
 */
#include "sound/Ambience3D.h"

#include <algorithm>

#include "engine/object/GameObject.h"
#include "engine/object/Members.h"

namespace game {

MEMBERS(Ambience3DPoint)
MEMBERS(Ambience3D, factor, _points)

AudioSource* Ambience3D::Audio() {
    if (!_AudioSource) _AudioSource = Object().GetInChildren<AudioSource>(true);
    return _AudioSource.Get();
}

void Ambience3D::Init() {
    if (_points.empty()) {
        std::vector<Ambience3DPoint*> found;
        Object().GetAllInChildren(found, true);
        _points = List<Ref<Ambience3DPoint>>(found.begin(), found.end());
    }
    if (AudioSource* audio = Audio()) {
        audio->SetVolume(0);
        audio->SetLoop(true);
        audio->Stop();
    }
    _isStarted = false;
}

void Ambience3D::OnUpdateAmbience() {
    const Hearer* hearer = findHearer ? findHearer() : nullptr;
    if (!hearer) return;
    // At first the camera is on its way to the hero.
    if (!_isStarted && Length(hearer->controlActor - hearer->center) >= 0.1f) return;
    _isStarted = true;

    AudioSource* audio = Audio();
    if (!audio || _points.empty()) return Object().SetActive(false);
    float left = 0, right = 0;
    GetVolume(*hearer, left, right);
    audio->SetMute(left + right <= 0);
    // Also keeps the pan from dividing by zero.
    if (left + right > 0) {
        audio->SetVolume(std::max(left, right));
        // Left 0.3 and right 0.1 give volume 0.3 and pan -0.5, half way to the left.
        audio->SetPanStereo((right - left) / (left + right));
    }
    audio->Object().SetPosition(hearer->controlActor);
}

void Ambience3D::GetVolume(const Hearer& hearer, float& left, float& right) {
    left = right = 0;
    for (const Ref<Ambience3DPoint>& point : _points) {
        if (!point) continue;
        const Vec3 way = point->Object().Position() - hearer.center;
        // `side` runs from -1 to 1: a point straight to the right counts wholly for the right, one
        // straight ahead half for each.
        const float loudness = Audio()->RollOff(Length(way)) * factor, side = Dot(Normalized(way), hearer.right);
        left += (0.5f - side * 0.5f) * loudness;
        right += (0.5f + side * 0.5f) * loudness;
    }
}

}  // namespace game
