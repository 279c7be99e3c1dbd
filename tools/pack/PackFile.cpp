/*
 * Writes the pack as two files: the packed pixels of the pictures one after another, and an index
 * of header, entries, hash table and names. An item is first filled by Take, with new pixels, or
 * by Keep, with a pointer to an old pack. WritePack then sorts the items and writes the pixels
 * before the index, because each item's offset and length are known only after that.
 */
#include "PackFile.h"

#include <algorithm>
#include <bit>
#include <filesystem>
#include <fstream>
#include <functional>
#include <stdexcept>
#include <tuple>

// Copies no pixels: old has to stay alive until WritePack has read from it.
void Keep(const PicturePack& old, const PackedPicture& picture, PackItem& item) {
    item.place = picture;
    item.kept = &old;
}

void Take(const Picture& picture, PackItem& item) {
    const Borders& slices = picture.slices;
    item.fresh = PackPixels(ToBytes(picture.raster).data(), picture.raster.w, picture.raster.h);
    item.place = {.w = uint16_t(picture.raster.w),
                  .h = uint16_t(picture.raster.h),
                  .scale = picture.scale,
                  .width = picture.width,
                  .height = picture.height,
                  .trimX = picture.trimX,
                  .trimY = picture.trimY,
                  .left = slices.left,
                  .top = slices.top,
                  .right = slices.right,
                  .bottom = slices.bottom};
}

// Writes beside the file and renames at the end, so a failed write leaves the old file untouched.
// Closing comes before the check, since the last bytes may fail only then.
static void WriteWhole(const std::string& file, const std::function<void(std::ofstream&)>& write) {
    std::ofstream stream(file + ".new", std::ios::binary);
    write(stream);
    stream.close();
    if (!stream) throw std::runtime_error("can't write " + file);
    std::filesystem::rename(file + ".new", file);
}

// Writes the values as they lie in memory, so T has to be a plain type without pointers.
template <class T>
static void Write(std::ofstream& stream, const std::vector<T>& values) {
    stream.write(reinterpret_cast<const char*>(values.data()), long(values.size() * sizeof(T)));
}

static void WriteIndex(const std::string& file, std::vector<PackItem>& items) {
    std::string names;
    std::vector<PackedPicture> pictures;
    // A power of two lets & stand for the remainder. More than half of the slots stay free, so the
    // search for one ends: 3 items get bit_ceil(7) = 8 slots.
    std::vector<uint32_t> slots(std::bit_ceil(items.size() * 2 + 1));
    for (PackItem& item : items) {
        item.place.nameAt = uint32_t(names.size());
        item.place.nameLength = uint32_t(item.name.size());
        names += item.name;
        pictures.push_back(item.place);
        size_t slot = PictureHash(item.name) & (slots.size() - 1);
        while (slots[slot]) slot = (slot + 1) & (slots.size() - 1);
        // The position plus one, as 0 marks a free slot.
        slots[slot] = uint32_t(pictures.size());
    }
    const std::vector<PackHeader> header = {{PackHeader::currentForm, uint32_t(items.size()), uint32_t(slots.size()),
                                             uint32_t(names.size())}};
    WriteWhole(file, [&](std::ofstream& stream) {
        Write(stream, header);
        Write(stream, pictures);
        Write(stream, slots);
        stream << names;
    });
}

static void WritePictures(std::ofstream& stream, std::vector<PackItem>& items) {
    uint64_t at = 0;
    for (PackItem& item : items) {
        // Moving lets go of each fresh picture once it is written, so an item can be written only
        // once.
        const std::vector<uint8_t> packed = item.kept ? item.kept->Packed(item.place) : std::move(item.fresh);
        if (packed.empty()) throw std::runtime_error("can't read " + item.name + " from the last pack");
        Write(stream, packed);
        item.place.at = at;
        item.place.length = uint32_t(packed.size());
        at += packed.size();
    }
}

void WritePack(const std::string& folder, std::vector<PackItem>& items) {
    std::ranges::sort(items, {}, [](const PackItem& item) { return std::tie(item.group, item.name); });
    std::filesystem::create_directories(folder);
    // Without its list the old pack is gone: a run that ends halfway leaves none rather than a mixed one.
    std::filesystem::remove(folder + "/pictures.idx");
    WriteWhole(folder + "/pictures.zst", [&](std::ofstream& stream) { WritePictures(stream, items); });
    WriteIndex(folder + "/pictures.idx", items);
}
