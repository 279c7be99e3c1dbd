/*
 * Writes a small picture pack to a folder of its own and checks what the reader makes of it. SetUp
 * fills m_files with a whole pack, a test may spoil it, and Open then writes it to disk and loads
 * it. So whatever is to be spoilt must be spoilt before Open.
 */
#include "engine/draw/PicturePack.h"

#include <array>
#include <fstream>
#include <functional>

#include <gtest/gtest.h>

#include "tests/TempFolder.h"

namespace {
// A pack of two pictures, written by hand; a test may spoil it before it is opened.
class PicturePackTest : public testing::Test {
protected:
    void SetUp() override {
        // The names lie end to end in one string: the first takes bytes 0 to 6, the second 7 to
        // 15, together the 16 in the header.
        m_files.pictures[0] = {.nameAt = 0, .nameLength = 7, .w = 4, .h = 5, .scale = 2, .trimX = -6};
        m_files.pictures[1] = {.nameAt = 7, .nameLength = 9, .w = 8, .h = 8, .width = 128};
        for (PackedPicture& picture : m_files.pictures) {
            std::vector<uint8_t> packed = PackPixels(m_pixels.data(), picture.w, picture.h);
            picture.at = m_files.packed.size();
            picture.length = uint32_t(packed.size());
            m_files.packed.append(packed.begin(), packed.end());
        }
        for (uint32_t i = 0; i < 2; i++) {
            // A taken slot sends the search on to the next, from 3 round to 0.
            size_t slot = PictureHash(Name(i)) & 3;
            while (m_files.slots[slot]) slot = (slot + 1) & 3;
            // One more than the index, since 0 marks a free slot.
            m_files.slots[slot] = i + 1;
        }
    }

    std::string_view Name(uint32_t i) const {
        return std::string_view(m_files.names).substr(m_files.pictures[i].nameAt, m_files.pictures[i].nameLength);
    }

    bool Open() {
        std::ofstream index(m_folder + "/pictures.idx", std::ios::binary);
        index.write(reinterpret_cast<const char*>(&m_files.header), sizeof m_files.header);
        index.write(reinterpret_cast<const char*>(&m_files.pictures), sizeof m_files.pictures);
        index.write(reinterpret_cast<const char*>(&m_files.slots), sizeof m_files.slots);
        index << m_files.names;
        // What is still buffered would be missing when the pack is opened below.
        index.close();
        std::ofstream(m_folder + "/pictures.zst", std::ios::binary) << m_files.packed;
        return m_pack.Open(m_folder);
    }

    TempFolder m_own;
    std::string m_folder = m_own.path;
    struct Files {
        PackHeader header = {PackHeader::currentForm, 2, 4, 16};
        std::array<PackedPicture, 2> pictures = {};
        std::array<uint32_t, 4> slots = {};
        std::string names = "skin/aaicon/0007";
        std::string packed;
    } m_files;
    std::vector<uint8_t> m_pixels = [] {
        std::vector<uint8_t> pixels(8 * 8 * 4);
        for (size_t i = 0; i < pixels.size(); ++i)
            pixels[i] = uint8_t(i * i / 7);
        return pixels;
    }();
    PicturePack m_pack;
};
}

TEST_F(PicturePackTest, FindsPicturesAndTheirPixels) {
    ASSERT_TRUE(Open());
    const PackedPicture* picture = m_pack.Find("skin/aa");
    ASSERT_TRUE(picture);
    EXPECT_EQ(picture->trimX, -6);
    EXPECT_FALSE(m_pack.Find("skin/a"));
    EXPECT_FALSE(m_pack.Find(""));

    EXPECT_EQ(m_pack.Pixels(*m_pack.Find("icon/0007")), m_pixels);
}

TEST_F(PicturePackTest, ADamagedPictureIsClearAndTheOthersAreWhole) {
    // Byte 2 is the first picture's, packed at 0. The damage shows only once the pixels are asked
    // for, as 4 * 5 * 4 = 80 zeros.
    m_files.packed[2] ^= 0x55;
    ASSERT_TRUE(Open());
    EXPECT_EQ(m_pack.Pixels(*m_pack.Find("skin/aa")), std::vector<uint8_t>(4 * 5 * 4));
    EXPECT_EQ(m_pack.Pixels(*m_pack.Find("icon/0007")), m_pixels);
}

TEST_F(PicturePackTest, RefusesWhatIsNotWhole) {
    // A slot's 3 means index 2, which is not there. A length above 4 added to uint64_t(-4) wraps
    // to a small sum. A nameAt of 8 ends at 17, past the 16 bytes of names.
    const std::pair<const char*, std::function<void()>> faults[] = {
        {"another form", [&] { m_files.header.form++; }},
        {"a torn list", [&] { m_files.names.pop_back(); }},
        {"more pictures than the list holds", [&] { m_files.header.pictures = 0xffffffff; }},
        {"a slot without a picture", [&] { m_files.slots[0] = m_files.slots[1] = 3; }},
        {"a picture past the end", [&] { m_files.pictures[1].length++; }},
        {"one that begins there", [&] { m_files.pictures[1].at = uint64_t(-4); }},
        {"a name past the end", [&] { m_files.pictures[1].nameAt = 8; }},
        {"torn pixels", [&] { m_files.packed.pop_back(); }},
    };
    const Files whole = m_files;
    for (const auto& [what, spoil] : faults) {
        spoil();
        EXPECT_FALSE(Open()) << what;
        EXPECT_FALSE(m_pack.Find("skin/aa")) << what;
        m_files = whole;
    }
    // The pack can still be opened after all these refusals.
    EXPECT_TRUE(Open());
}
