/*
 * Lays pictures out on square pages and writes each page as raw pixels, with an index beside them.
 * Arrange has to run first: it sorts the items, lets one Skyline for each page find their places
 * and returns the number of pages. WritePack takes that number and the places, pastes the pixels
 * page by page in parallel and writes the index last.
 */
#include "Pages.h"

#include <algorithm>
#include <bit>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <stdexcept>
#include <tuple>

#include "Parallel.h"

static constexpr int padding = 2, pageSize = PicturePack::pageSize;

// The upper edge of what a page already holds, as steps from left to right. A picture goes where it ends lowest.
class Skyline {
public:
    // width and height include the padding, while place gets the corner of the picture itself. The
    // left edge of each step is tried, and of equally good ones the leftmost wins. Without room it
    // returns false and changes nothing.
    bool Place(int width, int height, PackedPicture& place) {
        int bestTop = pageSize, best = -1;
        for (size_t i = 0; i < m_steps.size(); i++) {
            const int top = TopFor(i, width);
            if (top + height <= pageSize && top < bestTop) bestTop = top, best = int(i);
        }
        if (best < 0) return false;
        place.x = uint16_t(m_steps[best].x + padding);
        place.y = uint16_t(bestTop + padding);
        Raise(size_t(best), width, bestTop + height);
        return true;
    }

private:
    // The steps cover the page's whole width without gaps. y grows downwards, so a larger top
    // means a fuller strip.
    struct Step {
        int x, width, top;
    };

    int TopFor(size_t first, int width) const {
        // Too wide for what is left on the right: pageSize makes Place refuse it. This also keeps
        // the loop below from running past the last step.
        if (m_steps[first].x + width > pageSize) return pageSize;
        int top = 0;
        for (size_t i = first; width > 0; width -= m_steps[i++].width) top = std::max(top, m_steps[i].top);
        return top;
    }

    void Raise(size_t at, int width, int top) {
        // Copied before the loop shifts x. The steps underneath are used up from the left: whole
        // ones go, and the last keeps its rest. On an empty page, 100 wide and 50 high turns the
        // one step into {0, 100, 50} and {100, pageSize - 100, 0}.
        const Step raised{m_steps[at].x, width, top};
        while (width > 0) {
            Step& covered = m_steps[at];
            const int part = std::min(width, covered.width);
            covered.x += part, covered.width -= part, width -= part;
            if (covered.width == 0) m_steps.erase(m_steps.begin() + long(at));
        }
        m_steps.insert(m_steps.begin() + long(at), raised);
    }

    std::vector<Step> m_steps = {{0, pageSize, 0}};
};

int Arrange(std::vector<PageItem>& items) {
    // Within a group tall pictures come first, so that lower ones can fill the room beside them.
    // The name orders those of equal size.
    std::ranges::sort(items, {}, [](const PageItem& item) {
        return std::tuple(std::string_view(item.group), -item.place.h, -item.place.w, std::string_view(item.name));
    });
    std::vector<Skyline> pages(1);
    size_t first = 0;
    std::string_view group;
    for (PageItem& item : items) {
        // A new group may begin on the last page but not on earlier ones, so its pictures stay on
        // neighbouring pages.
        if (item.group != group) first = pages.size() - 1;
        group = item.group;
        const int width = item.place.w + 2 * padding, height = item.place.h + 2 * padding;
        // What passes here fits an empty page, so the search below ends at a new page at the
        // latest.
        if (width > pageSize || height > pageSize) throw std::runtime_error(item.name + " is larger than a page");
        size_t page = first;
        while (!pages[page].Place(width, height, item.place))
            if (++page == pages.size()) pages.emplace_back();
        item.place.page = uint32_t(page);
    }
    return int(pages.size());
}

// The padding repeats the picture's outermost pixels, so that a filtered edge never mixes with a neighbour.
static void Paste(const PageItem& item, std::vector<uint32_t>& page) {
    const PackedPicture& place = item.place;
    // Kept pixels come with a row length of their own, while fresh rows follow each other
    // directly.
    const uint8_t* source = item.kept ? item.kept : item.fresh.data();
    const size_t row = size_t(item.kept ? item.keptPixelsPerRow : place.w) * 4;
    for (int y = -padding; y < place.h + padding; y++) {
        const uint8_t* from = source + size_t(std::clamp(y, 0, place.h - 1)) * row;
        uint32_t* to = &page[size_t(place.y + y) * pageSize + place.x];
        std::memcpy(to, from, size_t(place.w) * 4);
        std::fill_n(to - padding, padding, to[0]);
        std::fill_n(to + place.w, padding, to[place.w - 1]);
    }
}

static void WriteWhole(const std::string& file, const std::vector<std::string_view>& parts) {
    std::ofstream stream(file + ".new", std::ios::binary);
    for (std::string_view part : parts) stream.write(part.data(), long(part.size()));
    stream.close();
    if (!stream) throw std::runtime_error("can't write " + file);
    std::filesystem::rename(file + ".new", file);
}

template <class T>
static std::string_view Bytes(const std::vector<T>& values) {
    return {reinterpret_cast<const char*>(values.data()), values.size() * sizeof(T)};
}

static void WriteIndex(const std::string& file, std::vector<PageItem>& items, int pages) {
    std::string names;
    std::vector<PackedPicture> pictures;
    // 100 items get bit_ceil(201) = 256 slots. A taken slot sends the picture on to the next one,
    // and a lookup has to walk the same way.
    std::vector<uint32_t> slots(std::bit_ceil(items.size() * 2 + 1));
    for (PageItem& item : items) {
        item.place.nameAt = uint32_t(names.size());
        item.place.nameLength = uint32_t(item.name.size());
        names += item.name;
        pictures.push_back(item.place);
        size_t slot = PictureHash(item.name) & (slots.size() - 1);
        while (slots[slot]) slot = (slot + 1) & (slots.size() - 1);
        slots[slot] = uint32_t(pictures.size());
    }
    const std::vector<PackHeader> header = {{PackHeader::currentForm, pageSize, uint32_t(pages), uint32_t(items.size()),
                                             uint32_t(slots.size()), uint32_t(names.size())}};
    WriteWhole(file, {Bytes(header), Bytes(pictures), Bytes(slots), names});
}

void WritePack(const std::string& folder, std::vector<PageItem>& items, int pages) {
    std::filesystem::create_directories(folder);
    // Without its list the old pack is gone: a run that ends halfway leaves none rather than a mixed one.
    std::filesystem::remove(folder + "/pages.idx");
    std::vector<std::vector<const PageItem*>> onPage{size_t(pages)};
    for (const PageItem& item : items) onPage[item.place.page].push_back(&item);
    // Each page has its own pixels and its own file, and the items are only read, so no lock is
    // needed.
    InParallel(onPage.size(), [&](size_t page) {
        std::vector<uint32_t> pixels(size_t(pageSize) * pageSize);
        for (const PageItem* item : onPage[page]) Paste(*item, pixels);
        WriteWhole(folder + "/page" + std::to_string(page) + ".rgba", {Bytes(pixels)});
    });
    // Clears what a larger pack left: with 3 pages now and 5 before, it removes page3 and page4
    // and stops at page5, the first that is missing.
    for (int page = pages; std::filesystem::remove(folder + "/page" + std::to_string(page) + ".rgba");) page++;
    WriteIndex(folder + "/pages.idx", items, pages);
}
