/*
 * Writes and reads pictures that are compressed one by one. Open maps the index into memory and
 * checks it once, so that Find can follow slots and names without checks of its own; pixels are
 * read from the second file only when asked for. What Find, Name and Pictures return points into
 * the mapping and ends with Close. Reading gives its own position to each call, so threads don't
 * disturb each other there, but none may be reading during Open or Close.
 */
#include "engine/draw/PicturePack.h"

#include <algorithm>
#include <bit>
#include <memory>

#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>
#include <zstd.h>

// FNV-1a. A result passed as start goes on with further text, as if both had been one. The slots
// in the index were laid out by this hash, so changing it makes the names of written packs
// unfindable.
uint64_t PictureHash(std::string_view text, uint64_t start) {
    for (unsigned char c : text) start = (start ^ c) * 0x100000001b3;
    return start;
}

// Each pixel as its difference from the one above it: what changes little packs well.
std::vector<uint8_t> PackPixels(const uint8_t* pixels, int width, int height) {
    constexpr int thorough = 12;
    const size_t row = size_t(width) * 4, size = row * size_t(height);
    std::vector<uint8_t> changes(pixels, pixels + size);
    // Reads from the untouched pixels, not from the changes made so far. Bytes wrap around: 3
    // below 250 is stored as 9, and 250 + 9 is 3 again.
    for (size_t i = row; i < size; ++i) changes[i] = uint8_t(pixels[i] - pixels[i - row]);
    std::vector<uint8_t> packed(ZSTD_compressBound(size));
    packed.resize(ZSTD_compress(packed.data(), packed.size(), changes.data(), size, thorough));
    return packed;
}

static bool Unpack(const std::vector<uint8_t>& packed, std::vector<uint8_t>& pixels, size_t row) {
    // Making a context is costly, so each thread keeps one until it ends.
    static thread_local const std::unique_ptr<ZSTD_DCtx, size_t (*)(ZSTD_DCtx*)> unpacker(ZSTD_createDCtx(), ZSTD_freeDCtx);
    // Errors come back as huge sizes, so this one comparison catches them along with pictures of
    // the wrong length.
    if (ZSTD_decompressDCtx(unpacker.get(), pixels.data(), pixels.size(), packed.data(), packed.size()) != pixels.size())
        return false;
    // From the top down, since a row can only be restored from one that already is.
    for (size_t i = row; i < pixels.size(); i += row) {
        const uint8_t* above = &pixels[i - row];
        uint8_t* below = &pixels[i];
        for (size_t at = 0; at < row; ++at) below[at] = uint8_t(below[at] + above[at]);
    }
    return true;
}

static size_t SizeOf(int file) {
    struct stat info {};
    return file >= 0 && fstat(file, &info) == 0 ? size_t(info.st_size) : 0;
}

bool PicturePack::Open(const std::string& folder) {
    Close();
    const int index = open((folder + "/pictures.idx").c_str(), O_RDONLY | O_CLOEXEC);
    m_indexSize = SizeOf(index);
    // A length of 0 can't be mapped, so a missing or empty index counts as failed.
    void* data = m_indexSize ? mmap(nullptr, m_indexSize, PROT_READ, MAP_PRIVATE, index, 0) : MAP_FAILED;
    // The mapping outlives its descriptor.
    if (index >= 0) close(index);
    m_index = data == MAP_FAILED ? nullptr : data;
    m_packed = open((folder + "/pictures.zst").c_str(), O_RDONLY | O_CLOEXEC);
    // Has to be known before ReadIndex, which compares each picture's place with it.
    m_packedSize = SizeOf(m_packed);
    const bool whole = m_index && ReadIndex();
    if (!whole) Close();
    return whole;
}

void PicturePack::Close() {
    if (m_index) munmap(m_index, m_indexSize);
    if (m_packed >= 0) close(m_packed);
    m_index = nullptr;
    m_packed = -1;
    m_pictures = {};
    m_slots = {};
    m_names = nullptr;
}

const PackedPicture* PicturePack::Find(std::string_view name) const {
    if (m_slots.empty()) return nullptr;
    // The number of slots is a power of two, so this mask replaces a division: with 8 slots, hash
    // 21 begins at 5, and after 7 comes 0. The search ends at a free slot, which ReadIndex has
    // made sure of.
    const size_t last = m_slots.size() - 1;
    for (size_t slot = PictureHash(name) & last; m_slots[slot]; slot = (slot + 1) & last) {
        const PackedPicture& picture = m_pictures[m_slots[slot] - 1];
        if (Name(picture) == name) return &picture;
    }
    return nullptr;
}

std::vector<uint8_t> PicturePack::Packed(const PackedPicture& picture) const {
    std::vector<uint8_t> packed(picture.length);
    const ssize_t read = pread(m_packed, packed.data(), packed.size(), off_t(picture.at));
    if (read != ssize_t(packed.size())) packed.clear();
    return packed;
}

std::vector<uint8_t> PicturePack::Pixels(const PackedPicture& picture) const {
    std::vector<uint8_t> pixels(picture.Bytes());
    // A picture that couldn't be read arrives empty and fails here as well. Unpacking may have
    // written a part before it failed, so all is cleared.
    if (!Unpack(Packed(picture), pixels, size_t(picture.w) * 4)) std::ranges::fill(pixels, uint8_t(0));
    return pixels;
}

void PicturePack::ReadAhead(const PackedPicture& picture) const {
    posix_fadvise(m_packed, off_t(picture.at), picture.length, POSIX_FADV_WILLNEED);
}

// Checks everything that a lookup relies on, so that a torn file is refused here and never read past its end.
bool PicturePack::ReadIndex() {
    // The header may only be looked at once it is known to fit.
    if (m_indexSize < sizeof(PackHeader)) return false;
    const auto& header = *static_cast<const PackHeader*>(m_index);
    // Counted in 64 bits, as the products of 32-bit counts could wrap around and match by chance.
    const uint64_t size = sizeof(PackHeader) + header.pictures * uint64_t(sizeof(PackedPicture)) +
                          header.slots * uint64_t(sizeof(uint32_t)) + header.nameBytes;
    if (header.form != PackHeader::currentForm || size != m_indexSize) return false;
    if (!std::has_single_bit(header.slots) || header.slots <= header.pictures) return false;

    m_pictures = {reinterpret_cast<const PackedPicture*>(&header + 1), header.pictures};
    m_slots = {reinterpret_cast<const uint32_t*>(m_pictures.data() + header.pictures), header.slots};
    m_names = reinterpret_cast<const char*>(m_slots.data() + header.slots);

    const bool slotsFit = std::ranges::all_of(m_slots, [&](uint32_t slot) { return slot <= header.pictures; });
    const bool hasFreeSlot = std::ranges::find(m_slots, 0u) != m_slots.end();
    return slotsFit && hasFreeSlot && std::ranges::all_of(m_pictures, [&](const PackedPicture& picture) {
               // Subtracted rather than added, because at + length could overflow; the first
               // comparison keeps the difference from going below 0.
               return picture.at <= m_packedSize && picture.length <= m_packedSize - picture.at &&
                      uint64_t(picture.nameAt) + picture.nameLength <= header.nameBytes;
           });
}
