#include "engine/audio/Limiter.h"

#include <algorithm>
#include <cmath>

namespace engine {

Limiter::Limiter(int rate)
    : ahead(std::max(1u, uint32_t(rate / 500))),
      recovery(1 - std::exp(-1 / (0.08f * float(rate)))),
      waiting(2 * ahead),
      allowed(ahead, 1) {}

void Limiter::Process(float* samples, uint32_t frames) {
    for (uint32_t i = 0; i < frames; ++i) {
        float *frame = samples + 2 * i, *oldest = waiting.data() + 2 * position;
        const float peak = std::max(std::abs(frame[0]), std::abs(frame[1]));
        float most = peak > Ceiling ? Ceiling / peak : 1;
        if (most < target) {  // down evenly, to be there when this frame goes out
            target = most;
            step = std::max(step, (gain - target) / float(ahead));
            hold = ahead + 1;
        }
        std::swap(frame[0], oldest[0]);
        std::swap(frame[1], oldest[1]);
        std::swap(most, allowed[position]);
        position = (position + 1) % ahead;

        const float now = std::min(gain, most);  // a lower peak behind a high one may need a hair less than the recovery has reached
        frame[0] *= now;
        frame[1] *= now;
        if (hold > 0) {
            --hold;
            gain = std::max(target, gain - step);
        } else {
            gain += (1 - gain) * recovery;
            target = gain;
            step = 0;
        }
    }
}

}  // namespace engine
