#include "engine/draw/PicturePack.h"

#include <algorithm>
#include <bit>

#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

uint64_t PictureHash(std::string_view text, uint64_t start) {
    for (unsigned char c : text) start = (start ^ c) * 0x100000001b3;
    return start;
}

bool PicturePack::Open(const std::string& folder) {
    Close();
    m_index = Map(folder + "/pictures.idx");
    m_pixels = Map(folder + "/pictures.rgba");
    const bool whole = ReadIndex();
    if (!whole) Close();
    return whole;
}

void PicturePack::Close() {
    Unmap(m_index);
    Unmap(m_pixels);
    m_pictures = {};
    m_slots = {};
    m_names = nullptr;
}

const PackedPicture* PicturePack::Find(std::string_view name) const {
    if (m_slots.empty()) return nullptr;
    const size_t last = m_slots.size() - 1;
    for (size_t slot = PictureHash(name) & last; m_slots[slot]; slot = (slot + 1) & last) {
        const PackedPicture& picture = m_pictures[m_slots[slot] - 1];
        if (Name(picture) == name) return &picture;
    }
    return nullptr;
}

void PicturePack::ReadAhead(const PackedPicture& picture) const {
    constexpr size_t memoryPage = 4096;
    const size_t begin = picture.at / memoryPage * memoryPage;
    madvise(static_cast<uint8_t*>(m_pixels.data) + begin, picture.at + picture.Bytes() - begin, MADV_WILLNEED);
}

void PicturePack::Drop() {
    madvise(m_pixels.data, m_pixels.size, MADV_DONTNEED);
}

PicturePack::Mapping PicturePack::Map(const std::string& file) {
    int handle = open(file.c_str(), O_RDONLY | O_CLOEXEC);
    if (handle < 0) return {};
    struct stat info {};
    void* data = MAP_FAILED;
    if (fstat(handle, &info) == 0 && info.st_size > 0)
        data = mmap(nullptr, size_t(info.st_size), PROT_READ, MAP_PRIVATE, handle, 0);
    close(handle);
    return data == MAP_FAILED ? Mapping{} : Mapping{data, size_t(info.st_size)};
}

void PicturePack::Unmap(Mapping& mapping) {
    if (mapping.data) munmap(mapping.data, mapping.size);
    mapping = {};
}

// Checks everything that a lookup relies on, so that a torn file is refused here and never read past its end.
bool PicturePack::ReadIndex() {
    if (m_index.size < sizeof(PackHeader)) return false;
    const auto& header = *static_cast<const PackHeader*>(m_index.data);
    const uint64_t size = sizeof(PackHeader) + header.pictures * uint64_t(sizeof(PackedPicture)) +
                          header.slots * uint64_t(sizeof(uint32_t)) + header.nameBytes;
    if (header.form != PackHeader::currentForm || size != m_index.size) return false;
    if (!std::has_single_bit(header.slots) || header.slots <= header.pictures) return false;

    m_pictures = {reinterpret_cast<const PackedPicture*>(&header + 1), header.pictures};
    m_slots = {reinterpret_cast<const uint32_t*>(m_pictures.data() + header.pictures), header.slots};
    m_names = reinterpret_cast<const char*>(m_slots.data() + header.slots);

    const bool slotsFit = std::ranges::all_of(m_slots, [&](uint32_t slot) { return slot <= header.pictures; });
    const bool hasFreeSlot = std::ranges::find(m_slots, 0u) != m_slots.end();
    return slotsFit && hasFreeSlot && std::ranges::all_of(m_pictures, [&](const PackedPicture& picture) {
               return picture.at <= m_pixels.size && picture.Bytes() <= m_pixels.size - picture.at &&
                      uint64_t(picture.nameAt) + picture.nameLength <= header.nameBytes;
           });
}
