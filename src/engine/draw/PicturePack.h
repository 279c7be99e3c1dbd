#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// One picture of the pack. Its size is in pixels, everything else in units.
struct PackedPicture {
    uint64_t mark;    // what it was made from: the packer keeps pictures whose mark hasn't changed
    uint64_t at;      // of its first byte among all
    uint32_t length;  // packed
    uint32_t nameAt, nameLength;
    uint16_t w, h;
    float scale;                     // pixels for each unit
    float width, height;             // native size, as if nothing had been trimmed
    float trimX, trimY;              // from the native top left to that of the pixels; negative where a shadow hangs out
    float left, top, right, bottom;  // nine-slice borders, from the pixels' edges; all 0 where it isn't sliced

    size_t Bytes() const { return size_t(w) * h * 4; }
};

// The file pictures.idx: this header, the pictures, the slots of a hash table over their names, the names.
// A slot holds a picture's number + 1, or 0; the name's hash tells where to begin looking, and the next slot follows.
struct PackHeader {
    static constexpr uint32_t currentForm = 0x33504246;

    uint32_t form;
    uint32_t pictures, slots, nameBytes;
};

uint64_t PictureHash(std::string_view text, uint64_t start = 0xcbf29ce484222325);

// Pixels are four bytes each: red, green, blue, alpha, not premultiplied.
std::vector<uint8_t> PackPixels(const uint8_t* pixels, int width, int height);

// The prepared pictures of the game: packed one by one, one after another, and a list that tells where each begins. Opening
// reads the list only. Several threads may read pictures at once.
class PicturePack {
public:
    PicturePack() = default;
    PicturePack(const PicturePack&) = delete;
    PicturePack& operator=(const PicturePack&) = delete;
    ~PicturePack() { Close(); }

    // False where the folder holds no whole pack: there are no pictures then.
    bool Open(const std::string& folder);
    void Close();

    const PackedPicture* Find(std::string_view name) const;
    std::span<const PackedPicture> Pictures() const { return m_pictures; }
    std::string_view Name(const PackedPicture& picture) const { return {m_names + picture.nameAt, picture.nameLength}; }

    // As they were before they were packed. Those of a damaged picture are clear.
    std::vector<uint8_t> Pixels(const PackedPicture& picture) const;
    // None where they can't be read.
    std::vector<uint8_t> Packed(const PackedPicture& picture) const;
    // Asks for a picture before it is read. Nobody waits for the disk.
    void ReadAhead(const PackedPicture& picture) const;

private:
    bool ReadIndex();

    void* m_index = nullptr;
    size_t m_indexSize = 0, m_packedSize = 0;
    int m_packed = -1;
    std::span<const PackedPicture> m_pictures;
    std::span<const uint32_t> m_slots;
    const char* m_names = nullptr;
};
