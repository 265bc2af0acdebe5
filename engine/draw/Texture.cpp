/*
 * Keeps a picture as plain bytes in memory, reads and writes it as PNG, and brings it to the
 * graphics card when drawing asks for it. Changes to pixels or filter only set a mark; the next
 * Upload sends the whole picture, with alpha worked into a copy of the colours, so the bytes kept
 * here stay as they were set. Rows are stored from the top, while SetPixel and GetPixel count them
 * from the bottom.
 */
#include "engine/draw/Texture.h"

#include "engine/assets/Bundle.h"
#include "engine/draw/Gpu.h"

#include <png.h>

#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace engine {

namespace {

[[maybe_unused]] const bool isTextureKnown = [] {
    Bundle::AddKind<Texture>(".png", [](const std::string& bytes, const std::string&) {
        return Texture::FromPng({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()});
    });
    return true;
}();

constexpr int MostPixels = 8192;

uint8_t ToByte(float value)
{
    // Values outside 0 to 1 are cut off before the cast, which would wrap them. 0.5 comes to 127.5
    // and is rounded to 128.
    return static_cast<uint8_t>(std::lround(std::clamp(value, 0.f, 1.f) * 255));
}

// Edges between colours and nothing stay clean when neighbours are mixed.
std::vector<uint8_t> WorkInAlpha(std::span<const uint8_t> bytes)
{
    std::vector<uint8_t> result(bytes.begin(), bytes.end());
    // Adding 127 rounds to the nearest: a red of 100 at alpha 130 gives 13127 / 255 = 51, where
    // 13000 / 255 would be cut to 50. Alpha itself stays.
    for (size_t i = 0; i < result.size(); i += 4)
        for (size_t c = 0; c < 3; c++)
            result[i + c] = static_cast<uint8_t>((result[i + c] * result[i + 3] + 127) / 255);
    return result;
}

}

// A size outside 1 to 8192 is silently pulled into that range. The bytes are counted from the
// members, hence this->, so width and height must stay declared before bytes.
Texture::Texture(int width, int height)
    : width(std::clamp(width, 1, MostPixels)), height(std::clamp(height, 1, MostPixels)),
      bytes(size_t{4} * this->width * this->height)
{
}

Texture::~Texture()
{
    gpu::DeleteTexture(handle);
}

std::shared_ptr<Texture> Texture::FromPng(std::span<const uint8_t> file)
{
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&image, file.data(), file.size())) return nullptr;
    std::shared_ptr<Texture> texture;
    // The size is known before the pixels are unpacked, so a picture that is too large is turned
    // down before memory is taken for it.
    if (image.width <= MostPixels && image.height <= MostPixels) {
        image.format = PNG_FORMAT_RGBA;
        texture = std::make_shared<Texture>(image.width, image.height);
        if (!png_image_finish_read(&image, nullptr, texture->bytes.data(), 0, nullptr)) texture = nullptr;
    }
    // Needed when the picture was too large: then png_image_finish_read, which clears up by
    // itself, never ran.
    png_image_free(&image);
    return texture;
}

std::vector<uint8_t> Texture::ToPng() const
{
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = width;
    image.height = height;
    image.format = PNG_FORMAT_RGBA;
    image.flags = PNG_IMAGE_FLAG_FAST;
    // This is only an upper bound. Writing sets size to what was really used, and the file is cut
    // to that.
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
    std::vector<uint8_t> file(size);
    if (!png_image_write_to_memory(&image, file.data(), &size, 0, bytes.data(), 0, nullptr))
        throw std::runtime_error(std::string("a picture can't be written as PNG: ") + image.message);
    file.resize(size);
    return file;
}

void Texture::SetPixel(int x, int y, Colour colour)
{
    if (x < 0 || y < 0 || x >= width || y >= height) return;
    // With a height of 10, y = 0 leads to stored row 9, the last one.
    uint8_t* pixel = &bytes[size_t{4} * ((height - 1 - y) * width + x)];
    pixel[0] = ToByte(colour.r);
    pixel[1] = ToByte(colour.g);
    pixel[2] = ToByte(colour.b);
    pixel[3] = ToByte(colour.a);
    changed = true;
}

Colour Texture::GetPixel(int x, int y) const
{
    if (x < 0 || y < 0 || x >= width || y >= height) return {0, 0, 0, 0};
    const uint8_t* pixel = &bytes[size_t{4} * ((height - 1 - y) * width + x)];
    return Colour::FromBytes(pixel[0], pixel[1], pixel[2], pixel[3]);
}

void Texture::Fill(Colour colour)
{
    const uint8_t pixel[] = {ToByte(colour.r), ToByte(colour.g), ToByte(colour.b), ToByte(colour.a)};
    for (size_t i = 0; i < bytes.size(); i++)
        bytes[i] = pixel[i % 4];
    changed = true;
}

void Texture::SetFilter(Filter value)
{
    filter = value;
    changed = true;
}

uint32_t Texture::Upload()
{
    if (!changed && handle) return handle;
    changed = false;
    // Sharp sets neither flag, Quick only smooth, and Smooth both.
    const gpu::TextureLook look{.smooth = filter != Filter::Sharp, .smaller = filter == Filter::Smooth};
    const std::vector<uint8_t> colours = WorkInAlpha(bytes);
    if (handle)
        gpu::ChangeTexture(handle, width, 0, height, 4, colours.data(), look);
    else
        handle = gpu::MakeTexture(width, height, 4, colours.data(), look);
    return handle;
}

}
