#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// One picture on a page of the pack. The rectangle x, y, w, h is in the page's pixels, everything else in units.
struct PackedPicture {
    uint64_t mark;  // what it was made from: the packer keeps pictures whose mark hasn't changed
    uint32_t nameAt, nameLength;
    uint32_t page;
    uint16_t x, y, w, h;
    float scale;                     // pixels for each unit
    float width, height;             // native size, as if nothing had been trimmed
    float trimX, trimY;              // from the native top left to the rectangle's; negative where a shadow hangs out
    float left, top, right, bottom;  // nine-slice borders, from the rectangle's edges; all 0 where it isn't sliced

    bool IsSliced() const { return left + top + right + bottom > 0; }
    // By how much the borders, and what hangs out, shrink when a sliced picture is drawn at this size. They keep theirs
    // while there is room; below the native height all shrinks evenly, so that corners stay round.
    float BorderScale(float drawnWidth, float drawnHeight) const {
        const float hangsOut = w / scale - width;
        return std::min({1.f, drawnHeight / height, drawnWidth / (left + right - hangsOut)});
    }
};

// The file pages.idx: this header, the pictures, the slots of a hash table over their names, the names.
// A slot holds a picture's number + 1, or 0; the name's hash tells where to begin looking, and the next slot follows.
struct PackHeader {
    static constexpr uint32_t currentForm = 0x31504246;

    uint32_t form;
    uint32_t pageSize;
    uint32_t pages, pictures, slots, nameBytes;
};

uint64_t PictureHash(std::string_view text, uint64_t start = 0xcbf29ce484222325);

// The prepared pictures of the game: pages of raw pixels, mapped from the disk as they are, and a list that tells where
// on them each picture lies. Opening reads the list only; a page is read when its pixels are first looked at.
class PicturePack {
public:
    static constexpr int pageSize = 2048;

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

    int PageCount() const { return int(m_pages.size()); }
    // Rows of pageSize pixels, four bytes each: red, green, blue, alpha, not premultiplied.
    const uint8_t* PagePixels(int page) const { return static_cast<const uint8_t*>(m_pages[page].data); }
    // Asks for a picture's pixels before they are looked at. Nobody waits for the disk.
    void ReadAhead(const PackedPicture& picture) const;
    // Gives the page's memory back, after it was uploaded. Looking at its pixels again reads them from the disk again.
    void DropPage(int page);

private:
    struct Mapping {
        void* data = nullptr;
        size_t size = 0;
    };
    static Mapping Map(const std::string& file);
    bool ReadIndex();

    Mapping m_index;
    std::vector<Mapping> m_pages;
    std::span<const PackedPicture> m_pictures;
    std::span<const uint32_t> m_slots;
    const char* m_names = nullptr;
};
