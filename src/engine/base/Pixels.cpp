/*
 * Turns PNG, JPEG and WebP bytes into RGBA pixels, and such pixels back into PNG. DecodePicture
 * picks a decoder by the leading bytes; each decoder learns the size first, allocates the Pixels,
 * then lets its library write straight into them. Errors of the C libraries become return values,
 * so a failed decode ends as an empty picture.
 */
#include "engine/base/Pixels.h"

#include <csetjmp>
#include <cstdio>
#include <cstring>

#include <jpeglib.h>
#include <png.h>
#include <webp/decode.h>

namespace engine {
namespace {

constexpr int MaxSide = 16384;

Pixels DecodePng(const uint8_t* bytes, size_t size) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&image, bytes, size)) return {};
    image.format = PNG_FORMAT_RGBA;
    // Checked before the pixels are allocated: 16384 by 16384 already takes 1 GiB. Leaving here
    // must free what the begin call holds.
    if (image.width > MaxSide || image.height > MaxSide) {
        png_image_free(&image);
        return {};
    }
    Pixels picture(int(image.width), int(image.height));
    // Frees the image itself, whether it succeeds or not. A stride of 0 means rows without gaps.
    if (!png_image_finish_read(&image, nullptr, picture.data.data(), 0, nullptr)) return {};
    return picture;
}

struct JpegErrors {
    jpeg_error_mgr base;
    jmp_buf back;
};

// No object with a destructor may be made between setjmp and a possible longjmp; `picture` belongs to the caller.
bool DecodeJpeg(const uint8_t* bytes, size_t size, Pixels& picture) {
    jpeg_decompress_struct reader{};
    JpegErrors errors{};
    reader.err = jpeg_std_error(&errors.base);
    // libjpeg's own handler would end the process. The cast relies on `base` being the first
    // member.
    errors.base.error_exit = [](j_common_ptr info) { longjmp(reinterpret_cast<JpegErrors*>(info->err)->back, 1); };
    errors.base.output_message = [](j_common_ptr) {};
    // Set before the reader is created, because that call can already report an error.
    if (setjmp(errors.back)) {
        jpeg_destroy_decompress(&reader);
        return false;
    }
    jpeg_create_decompress(&reader);
    jpeg_mem_src(&reader, bytes, size);
    jpeg_read_header(&reader, TRUE);
    // Reading the header sets a default here, so this stands after it and before decompression
    // starts.
    reader.out_color_space = JCS_EXT_RGBA;
    jpeg_start_decompress(&reader);
    if (reader.output_width > MaxSide || reader.output_height > MaxSide) longjmp(errors.back, 1);
    picture = Pixels(int(reader.output_width), int(reader.output_height));
    while (reader.output_scanline < reader.output_height) {
        JSAMPROW row = picture.At(0, int(reader.output_scanline));
        jpeg_read_scanlines(&reader, &row, 1);
    }
    jpeg_finish_decompress(&reader);
    jpeg_destroy_decompress(&reader);
    return true;
}

Pixels DecodeWebp(const uint8_t* bytes, size_t size) {
    int width = 0, height = 0;
    if (!WebPGetInfo(bytes, size, &width, &height)) return {};
    Pixels picture(width, height);
    return WebPDecodeRGBAInto(bytes, size, picture.data.data(), picture.data.size(), width * 4) ? picture : Pixels();
}

png_image Header(const Pixels& picture) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = png_uint_32(picture.width);
    image.height = png_uint_32(picture.height);
    image.format = PNG_FORMAT_RGBA;
    image.flags = PNG_IMAGE_FLAG_FAST;
    return image;
}

}  // namespace

bool WritePng(const Pixels& picture, const String& path) {
    png_image image = Header(picture);
    return png_image_write_to_file(&image, path.c_str(), 0, picture.data.data(), 0, nullptr) != 0;
}

std::vector<uint8_t> EncodePng(const Pixels& picture) {
    png_image image = Header(picture);
    // An upper bound; the write call replaces it with the length used, to which the vector is then
    // cut.
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
    std::vector<uint8_t> bytes(size);
    if (!png_image_write_to_memory(&image, bytes.data(), &size, 0, picture.data.data(), 0, nullptr)) return {};
    bytes.resize(size);
    return bytes;
}

Pixels DecodePicture(const uint8_t* bytes, size_t size) {
    if (size > 8 && std::memcmp(bytes, "\x89PNG", 4) == 0) return DecodePng(bytes, size);
    if (size > 4 && bytes[0] == 0xFF && bytes[1] == 0xD8) {
        Pixels picture;
        if (DecodeJpeg(bytes, size, picture)) return picture;
    }
    // Other formats use RIFF too; WebPGetInfo turns them down.
    if (size > 12 && std::memcmp(bytes, "RIFF", 4) == 0) return DecodeWebp(bytes, size);
    return {};
}

}  // namespace engine
