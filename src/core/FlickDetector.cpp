/*
 * Turns a stream of touch samples into flick events. Each finger has a short history, and a new
 * sample is measured against the oldest one in it; the speed and acceleration found that way
 * decide whether a flick starts, goes on or has ended. This state lasts until the finger's up
 * sample, so the samples of a finger must come in order of time.
 */
#include "core/FlickDetector.h"

#include <algorithm>
#include <cmath>

namespace game {

// Less than a tenth of a millisecond counts as no time at all, which keeps the division from
// blowing up.
float FlickEventArgs::Speed() const { return ElapsedTime() < 0.0001f ? 0 : Length(MovedDistance()) / ElapsedTime(); }
float FlickEventArgs::Acceleration() const {
    return ElapsedTime() < 0.0001f ? 0 : Length(endInput.AccelerationVector() - startInput.AccelerationVector()) / ElapsedTime();
}
FlickEventArgs::Direction4 FlickEventArgs::VectorDirection4(float x, float y) {
    if (x == 0 && y == 0) return Direction4::None;
    // On the diagonals (3, 3) is up and (-3, -3) is down, while (-3, 2) is left.
    if (y >= std::abs(x)) return Direction4::Up;
    if (y <= -std::abs(x)) return Direction4::Down;
    return x < 0 ? Direction4::Left : Direction4::Right;
}

void FlickDetector::Enqueue(CustomInput current) {
    if (!current.isDown && !current.isDrag && !current.isUp) return;
    auto finger = std::ranges::find(fingers, current.touchId, &Finger::id);
    if (finger == fingers.end()) finger = fingers.insert(finger, {.id = current.touchId, .pastInputs = {}, .flickStartInput = {}});
    // Runs before the sample is stored, so that front and back are still earlier samples. A
    // finger's first sample has nothing to be compared with.
    if (!finger->pastInputs.empty()) Follow(*finger, current);

    if (current.isUp) {
        // Drops the history and isDetected together, so the next touch with this id starts afresh.
        // The reference to the finger is no longer valid after this.
        std::erase_if(fingers, [&](const Finger& other) { return other.id == current.touchId; });
        return;
    }
    finger->pastInputs.push_back(current);
    // With 5, the sixth sample pushes out the first, so a new one is compared with the sample at
    // most five before it.
    if (int(finger->pastInputs.size()) > levelingFrameCount) finger->pastInputs.erase(finger->pastInputs.begin());
}

void FlickDetector::Follow(Finger& finger, CustomInput& current) {
    const CustomInput oldest = finger.pastInputs.front(), previous = finger.pastInputs.back();
    current.movedDistance = current.screenPosition - oldest.screenPosition;
    current.levelingTime = float(current.time - oldest.time);
    // The speed that the oldest sample had when it came in; zero for a finger's first. Moving 50
    // units in 0.1 s from such a sample gives a speed of 500 and an acceleration of 5000, which is
    // above 1000 and starts a flick.
    current.levelingOriginSpeedVector = oldest.SpeedVector();

    const float speed = Length(current.SpeedVector());
    if (previous.isFlicking) {
        // Once this turns false it is stored with the sample, so the next one has to pass the
        // acceleration test again.
        current.isFlicking = speed > defeatSpeed;
    } else if (Length(current.AccelerationVector()) > detectAcceleration && speed > 0.0001f && (continuousDetect || !finger.isDetected)) {
        current.isFlicking = finger.isDetected = true;
        finger.flickStartInput = current;
        FlickStart({oldest, current});
    }
    // The comparison is strict: a flick that starts with the up sample itself has covered 0 units
    // and isn't completed, even with a minimum of 0.
    if (current.isFlicking && current.isUp && Length(current.screenPosition - finger.flickStartInput.screenPosition) > minFlickDistance)
        FlickComplete({previous, current});
}

}  // namespace game
