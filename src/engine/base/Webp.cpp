/*
 * Encodes RGBA pixels as lossy WebP into libwebp's growing memory buffer, then copies that into a
 * vector.
 */
#include "engine/base/Webp.h"

#include <webp/encode.h>

namespace engine {

std::vector<uint8_t> EncodeWebp(const Pixels& picture, float quality) {
    WebPConfig config;
    WebPPicture source;
    if (!WebPConfigPreset(&config, WEBP_PRESET_DRAWING, quality) || !WebPPictureInit(&source)) return {};
    config.exact = 1;  // what is clear keeps its colour: edges are drawn between both
    source.width = picture.width;
    source.height = picture.height;
    WebPMemoryWriter written;
    WebPMemoryWriterInit(&written);
    source.writer = WebPMemoryWrite;
    source.custom_ptr = &written;
    std::vector<uint8_t> bytes;
    // Either step may fail, for instance on a side above 16383; `bytes` then stays empty, and both
    // structures are still freed below.
    if (WebPPictureImportRGBA(&source, picture.data.data(), picture.width * 4) && WebPEncode(&config, &source))
        bytes.assign(written.mem, written.mem + written.size);
    WebPPictureFree(&source);
    WebPMemoryWriterClear(&written);
    return bytes;
}

}  // namespace engine
