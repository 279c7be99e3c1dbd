/*
 * Hands a raster's bytes to SDL_image, which writes them as a JPEG of quality 92.
 */
#include "Jpeg.h"

#include <SDL_image.h>

#include <filesystem>
#include <memory>
#include <stdexcept>

void SaveJpeg(const Raster& picture, const std::string& file) {
    static constexpr int quality = 92;
    std::vector<uint8_t> bytes = ToBytes(picture);
    // The surface only borrows the pixels, so bytes is declared before it and outlives it.
    const std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)> surface(
        SDL_CreateRGBSurfaceWithFormatFrom(bytes.data(), picture.w, picture.h, 32, picture.w * 4, SDL_PIXELFORMAT_RGBA32), SDL_FreeSurface);
    std::filesystem::create_directories(std::filesystem::path(file).parent_path());
    if (!surface || IMG_SaveJPG(surface.get(), file.c_str(), quality) != 0)
        throw std::runtime_error("can't write " + file + ": " + SDL_GetError());
}
