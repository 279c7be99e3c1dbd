/*
 * Loads images into rasters of premultiplied floats, samples and blends them, trims them and turns
 * them back into bytes. ReadPicture and DrawSvg both load through SDL_image and end in
 * FromSurface, where bytes become premultiplied colour. Smooth, Blend and the sums in ToBytes
 * count on that form, since plain weighted sums are right only there. ToBytes divides by alpha
 * again at the very end, so anything that changes pixels has to come before it.
 */
#include "Picture.h"

#include <algorithm>
#include <cmath>
#include <fstream>
#include <iterator>
#include <memory>
#include <stdexcept>

#include <SDL_image.h>

// Pixel centres lie at halves: x = 2.5 gives column 2 alone, x = 3 an even mix of columns 2 and 3.
// Neighbours outside count as transparent, so a picture's edge fades out instead of repeating.
Color Raster::Smooth(float x, float y) const {
    const float left = std::floor(x - 0.5f), top = std::floor(y - 0.5f);
    const float partX = x - 0.5f - left, partY = y - 0.5f - top;
    auto at = [&](int column, int row) {
        return column < 0 || row < 0 || column >= w || row >= h ? Color{} : At(column, row);
    };
    const int column = int(left), row = int(top);
    return Mix(Mix(at(column, row), at(column + 1, row), partX),
               Mix(at(column, row + 1), at(column + 1, row + 1), partX), partY);
}

// Only the colour below is scaled, because `over` already carries its alpha. The position must lie
// within the raster.
void Raster::Blend(int x, int y, Color over) {
    Color& under = At(x, y);
    const float rest = 1 - over.a;
    under = {over.r + under.r * rest, over.g + under.g * rest, over.b + under.b * rest, over.a + under.a * rest};
}

static Raster FromSurface(const SDL_Surface& surface) {
    Raster raster(surface.w, surface.h);
    for (int y = 0; y < surface.h; y++) {
        // Rows lie `pitch` bytes apart, which can be more than four bytes for each pixel.
        const uint8_t* bytes = static_cast<const uint8_t*>(surface.pixels) + size_t(y) * surface.pitch;
        for (int x = 0; x < surface.w; x++, bytes += 4) {
            // `part` brings a byte to 0 to 1 and multiplies by alpha in one step: byte 255 at
            // alpha 0.2 becomes 0.2.
            const float alpha = bytes[3] / 255.f, part = alpha / 255;
            raster.At(x, y) = {bytes[0] * part, bytes[1] * part, bytes[2] * part, alpha};
        }
    }
    return raster;
}

using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

static Raster FromSurface(const Surface& read, const std::string& name) {
    // RGBA32 means the byte order red, green, blue, alpha on any machine, as the loop above reads
    // it. A failed load stays null here, so one check covers both loading and converting.
    Surface pixels(read ? SDL_ConvertSurfaceFormat(read.get(), SDL_PIXELFORMAT_RGBA32, 0) : nullptr, SDL_FreeSurface);
    if (!pixels) throw std::runtime_error("can't read " + name + ": " + SDL_GetError());
    return FromSurface(*pixels);
}

void CheckSvg(const std::string& text, const std::string& file) {
    for (const std::string_view word : {"<text", "<use", "<image", "<mask", "<filter", "clip-path", "hsl("})
        if (const size_t at = text.find(word); at != text.npos) {
            const auto line = 1 + std::count(text.begin(), text.begin() + ptrdiff_t(at), '\n');
            throw std::runtime_error(file + ":" + std::to_string(line) + ": of an SVG only shapes are drawn, in colours such as #FFE08A; it has \"" +
                                     std::string(word) + "\"");
        }
}

Raster ReadPicture(const std::string& file, int size) {
    if (std::ifstream text(file); file.ends_with(".svg")) CheckSvg({std::istreambuf_iterator(text), {}}, file);
    SDL_RWops* stream = SDL_RWFromFile(file.c_str(), "rb");
    if (!stream) throw std::runtime_error("no file " + file);
    Surface read(nullptr, SDL_FreeSurface);
    if (file.ends_with(".svg")) {
        read.reset(IMG_LoadSizedSVG_RW(stream, size, size));
        // The sized SVG loader leaves the stream open, while the 1 given to IMG_Load_RW makes that
        // call close it, even when it fails.
        SDL_RWclose(stream);
    } else {
        read.reset(IMG_Load_RW(stream, 1));
    }
    Raster raster = FromSurface(read, file);
    if (std::ranges::all_of(raster.pixels, [](const Color& pixel) { return pixel.a == 0; }))
        throw std::runtime_error("nothing can be seen in " + file + ": of an SVG only its shapes are drawn");
    return raster;
}

Raster DrawSvg(const std::string& text, int width, int height) {
    // The stream reads the caller's text in place, so the text has to live until the stream is
    // closed.
    SDL_RWops* stream = SDL_RWFromConstMem(text.data(), int(text.size()));
    const Surface read(IMG_LoadSizedSVG_RW(stream, width, height), SDL_FreeSurface);
    SDL_RWclose(stream);
    return FromSurface(read, "a drawing");
}

void Trim(Picture& picture) {
    const Raster& full = picture.raster;
    // The bounds start inside out, so the first visible pixel sets all four. Right and bottom are
    // exclusive.
    int left = full.w, top = full.h, right = 0, bottom = 0;
    for (int y = 0; y < full.h; y++)
        for (int x = 0; x < full.w; x++)
            if (full.At(x, y).a > 0.5f / 255) {
                left = std::min(left, x), right = std::max(right, x + 1);
                top = std::min(top, y), bottom = std::max(bottom, y + 1);
            }
    // With no visible pixel the bounds never met; one corner pixel is kept so that the raster
    // isn't empty.
    if (left >= right) left = top = 0, right = bottom = 1;
    left = std::max(left - 1, 0), top = std::max(top - 1, 0);
    right = std::min(right + 1, full.w), bottom = std::min(bottom + 1, full.h);

    Raster cut(right - left, bottom - top);
    for (int y = 0; y < cut.h; y++) std::copy_n(&full.At(left, top + y), cut.w, &cut.At(0, y));
    // Pixels become units: 6 columns cut off at scale 2 move the start by 3. It is added, as the
    // picture may already have an offset.
    picture.trimX += left / picture.scale;
    picture.trimY += top / picture.scale;
    picture.raster = std::move(cut);
}

// Pixels that can hardly be seen have lost their colour to rounding, and would stain those beside them when the picture is drawn larger.
std::vector<uint8_t> ToBytes(const Raster& raster) {
    constexpr int faint = 8;
    std::vector<uint8_t> bytes(raster.pixels.size() * 4);
    auto byte = [](float part) { return uint8_t(std::lround(std::clamp(part, 0.f, 1.f) * 255)); };
    auto neighbours = [&](int x, int y) {
        Color sum;
        for (int row = std::max(y - 1, 0); row <= std::min(y + 1, raster.h - 1); row++)
            for (int column = std::max(x - 1, 0); column <= std::min(x + 1, raster.w - 1); column++) {
                const Color& near = raster.At(column, row);
                sum = {sum.r + near.r, sum.g + near.g, sum.b + near.b, sum.a + near.a};
            }
        return sum;
    };
    uint8_t* out = bytes.data();
    for (int y = 0; y < raster.h; y++)
        for (int x = 0; x < raster.w; x++, out += 4) {
            const Color& pixel = raster.At(x, y);
            const uint8_t alpha = byte(pixel.a);
            // The sum of premultiplied neighbours divided by their summed alpha is a mean in which
            // solid pixels weigh most. Only the colour is borrowed; the pixel's own alpha is
            // written.
            const Color shade = alpha > faint ? pixel : neighbours(x, y);
            // With nothing visible around it either, the pixel keeps its four zero bytes, and
            // nothing is divided by zero.
            if (shade.a <= 0) continue;
            out[0] = byte(shade.r / shade.a), out[1] = byte(shade.g / shade.a), out[2] = byte(shade.b / shade.a);
            out[3] = alpha;
        }
    return bytes;
}
