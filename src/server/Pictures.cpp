/*
 * Tells a picture's type from its bytes alone and gives an empty text for anything else. PNG, JPEG
 * and WebP are tried in turn, each by walking through its outline and reading the size it
 * declares, which must be from 1 to 64 Mi pixels. Nothing is unpacked, so the pixels themselves
 * may still be broken.
 */
#include "server/Pictures.h"

#include <zlib.h>

#include <cstdint>
#include <string_view>

static uint32_t Big(std::string_view bytes, size_t at, size_t count = 4) {
    uint32_t number = 0;
    for (size_t i = 0; i < count; ++i)
        number = number << 8 | uint8_t(bytes[at + i]);
    return number;
}

static uint32_t Little(std::string_view bytes, size_t at, size_t count = 4) {
    uint32_t number = 0;
    // Starts with the last byte, which weighs most: 01 02 becomes 0x0201, or 513.
    while (count-- > 0)
        number = number << 8 | uint8_t(bytes[at + count]);
    return number;
}

static bool CanBeShown(uint32_t width, uint32_t height) {
    constexpr uint32_t kMostPixels = 64 << 20;
    // Multiplied in 64 bits: 65536 * 65536 would be 0 in 32.
    return width > 0 && height > 0 && uint64_t(width) * height <= kMostPixels;
}

// Each piece: its length, its name, what it holds, a checksum.
static bool IsPng(std::string_view bytes) {
    constexpr std::string_view kBegin = "\x89PNG\r\n\x1a\n";
    if (!bytes.starts_with(kBegin))
        return false;
    bool hasPixels = false;
    // 12 bytes are the smallest piece: length, name and checksum. Since they fit, the subtraction
    // below can't wrap around.
    for (size_t at = kBegin.size(); at + 12 <= bytes.size();) {
        size_t length = Big(bytes, at);
        if (length > bytes.size() - at - 12)
            return false;
        // Name and content together, because the checksum covers both. Width and height therefore
        // stand at 4 and 8.
        std::string_view piece = bytes.substr(at + 4, length + 4), name = piece.substr(0, 4);
        if (crc32(0, reinterpret_cast<const Bytef*>(piece.data()), uInt(piece.size())) != Big(bytes, at + 8 + length))
            return false;
        if (at == kBegin.size() && (name != "IHDR" || length != 13 || !CanBeShown(Big(piece, 4), Big(piece, 8))))
            return false;
        hasPixels |= name == "IDAT";
        at += length + 12;
        if (name == "IEND")
            return hasPixels && at == bytes.size();
    }
    return false;
}

// Markers with what belongs to them, then the pixels until the last marker. Some phones write more behind it.
static bool IsJpeg(std::string_view bytes) {
    if (!bytes.starts_with("\xff\xd8\xff"))
        return false;
    bool hasSize = false;
    for (size_t at = 2; at + 4 <= bytes.size() && uint8_t(bytes[at]) == 0xff;) {
        uint8_t marker = uint8_t(bytes[at + 1]);
        // Any number of 0xff may fill the space before a marker, so it moves on by a single byte.
        if (marker == 0xff) {
            ++at;
            continue;
        }
        size_t length = Big(bytes, at + 2, 2);
        if (marker == 0xda)
            return hasSize && bytes.find("\xff\xd9", at) != std::string_view::npos;
        // The length counts its own two bytes, so less than 2 is impossible.
        if (length < 2 || length > bytes.size() - at - 2)
            return false;
        // The three exceptions lie in the same range but carry no size.
        bool isFrame = marker >= 0xc0 && marker <= 0xcf && marker != 0xc4 && marker != 0xc8 && marker != 0xcc;
        // Height comes first, at 5, then width at 7. A length of 8 makes sure that both lie within
        // the segment.
        if (isFrame && (length < 8 || !CanBeShown(Big(bytes, at + 7, 2), Big(bytes, at + 5, 2))))
            return false;
        hasSize |= isFrame;
        at += length + 2;
    }
    return false;
}

// It tells its own length first.
static bool IsWebp(std::string_view bytes) {
    // The furthest read below ends at byte 30, so no kind needs a check of its own.
    constexpr size_t kShortest = 30;
    if (bytes.size() < kShortest || !bytes.starts_with("RIFF") || bytes.substr(8, 4) != "WEBP"
        || Little(bytes, 4) + 8 > bytes.size())
        return false;
    std::string_view kind = bytes.substr(12, 4);
    // This kind and the next store each side less one, hence the + 1.
    if (kind == "VP8X")
        return CanBeShown(Little(bytes, 24, 3) + 1, Little(bytes, 27, 3) + 1);
    if (kind == "VP8L")
        return CanBeShown((Little(bytes, 21) & 0x3fff) + 1, (Little(bytes, 21) >> 14 & 0x3fff) + 1);
    return kind == "VP8 " && CanBeShown(Little(bytes, 26, 2) & 0x3fff, Little(bytes, 28, 2) & 0x3fff);
}

std::string PictureType(const std::string& bytes) {
    return IsPng(bytes) ? "image/png" : IsJpeg(bytes) ? "image/jpeg" : IsWebp(bytes) ? "image/webp" : "";
}
