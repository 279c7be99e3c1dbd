/*
 * Lays the matching pictures of a pack out in rows, then draws them onto one surface and saves it.
 * The places come first because the last row decides how high the surface must be.
 */
#include "Sheet.h"

#include <algorithm>
#include <memory>
#include <stdexcept>
#include <vector>

#include <SDL_image.h>

#include "engine/draw/PicturePack.h"

void WriteSheet(const PicturePack& pack, std::string_view start, const std::string& file) {
    constexpr int width = 1600, gap = 12;
    struct Place {
        const PackedPicture* picture;
        int x, y;
    };
    std::vector<Place> places;
    int x = gap, y = gap, rowHeight = 0;
    for (const PackedPicture& picture : pack.Pictures()) {
        if (!pack.Name(picture).starts_with(start)) continue;
        // A new row starts when the picture and its gap would pass the right side: at x = 1000 a
        // width of 600 gives 1612 and wraps. The test for x > gap keeps a picture that is too wide
        // for any row from leaving an empty row above it.
        if (x + picture.w + gap > width && x > gap) x = gap, y += rowHeight + gap, rowHeight = 0;
        places.push_back({&picture, x, y});
        x += picture.w + gap;
        rowHeight = std::max(rowHeight, int(picture.h));
    }

    using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;
    auto make = [](int w, int h) { return SDL_CreateRGBSurfaceWithFormat(0, w, h, 32, SDL_PIXELFORMAT_RGBA32); };
    Surface sheet(make(width, y + rowHeight + gap), SDL_FreeSurface);
    SDL_FillRect(sheet.get(), nullptr, SDL_MapRGBA(sheet->format, 0x7F, 0xB2, 0xC8, 0xFF));
    for (const Place& place : places) {
        const PackedPicture& picture = *place.picture;
        std::vector<uint8_t> pixels = pack.Pixels(picture);
        // The surface borrows `pixels`, so that vector is declared first and destroyed last.
        Surface part(SDL_CreateRGBSurfaceWithFormatFrom(pixels.data(), picture.w, picture.h, 32, picture.w * 4,
                                                        SDL_PIXELFORMAT_RGBA32),
                     SDL_FreeSurface);
        SDL_Rect at{place.x, place.y, picture.w, picture.h};
        SDL_BlitSurface(part.get(), nullptr, sheet.get(), &at);
    }
    if (IMG_SavePNG(sheet.get(), file.c_str()) != 0)
        throw std::runtime_error("can't write " + file + ": " + SDL_GetError());
}
