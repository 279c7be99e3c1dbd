/*
 * Checks how rows of a recipe list become pictures and how pictures survive in a pack. Read writes
 * rows to a list in the test's own folder and parses them, leaving complaints in m_faults. The
 * recipes go on to a PictureMaker, whose pictures are probed at pixels worked out by hand, less
 * what trimming cut off. The last two tests need no list: one looks at the bytes of a tiny raster,
 * the other writes a pack, reads it back and writes it again out of itself.
 */
#include <fstream>
#include <map>

#include <gtest/gtest.h>

#include "PackFile.h"
#include "PictureMaker.h"
#include "tests/TempFolder.h"

namespace {
class PackTest : public testing::Test {
protected:
    Recipes Read(std::string_view rows) {
        std::ofstream(m_folder + "/a.csv") << "name,recipe,size,group\n" << rows;
        m_faults.clear();
        return ReadRecipes(m_folder, m_faults);
    }

    // Has to stand before m_folder, which is initialised from its path: members are built in the
    // order of their declaration.
    TempFolder m_own;
    std::string m_folder = m_own.path;
    std::vector<std::string> m_faults;
};
}

TEST_F(PackTest, ReadsRecipesAndTellsFaultsWithTheirLine) {
    const Recipes recipes = Read(
        "itemIcon/1,1f337(s=0.6 x=-0.2 flip) + svg:badge\n"
        "figure/cat,\"1f431\",,first\n"
        "\n"
        "a,1f431(z=1)\n"
        "b,1f431(s=1\n"
        "itemIcon/1,1f431\n"
        "c,1f431,0\n"
        "d,web:1f431\n"
        "e,\n");
    const Recipe& tulip = recipes.at("itemIcon/1");
    EXPECT_EQ(tulip.size, 128);
    EXPECT_EQ(tulip.group, "itemIcon");
    ASSERT_EQ(tulip.layers.size(), 2u);
    EXPECT_FLOAT_EQ(tulip.layers[0].options.Number("x", 0), -0.2f);
    EXPECT_TRUE(tulip.layers[0].options.Has("flip"));
    EXPECT_EQ(tulip.layers[1].kind, "svg");
    // With an empty size column, figure/ gives 256 where itemIcon/ gave 128. A written group wins
    // over the part before the slash.
    EXPECT_EQ(recipes.at("figure/cat").size, 256);
    EXPECT_EQ(recipes.at("figure/cat").group, "first");
    EXPECT_EQ(recipes.size(), 2u);

    ASSERT_EQ(m_faults.size(), 6u);
    for (int i = 0; i < 6; i++)
        EXPECT_TRUE(m_faults[size_t(i)].starts_with(m_folder + "/a.csv:" + std::to_string(i + 5) + ": "))
            << m_faults[size_t(i)];
}

TEST_F(PackTest, LaysLayersAndKeepsTheNativeSizeWhenTrimming) {
    const Recipes recipes = Read(
        "disc,draw:mask_disc(s=0.25 x=0.25 tint=#ff0000) + draw:mask_disc(s=0.25 x=-0.25 y=-0.25),64\n"
        "snowy,pic:disc(snow=0.08 tint=#ff0000),64\n"
        "shaded,draw:mask_disc(shades=#0000ff/#00ff00/#ff0000),64\n"
        "rounded,svg:card(round=0.5),64\n"
        "panel,draw:panel\n"
        "self,pic:self\n"
        "photo,svg:photo\n"
        "lost,nothing\n");
    std::ofstream(m_folder + "/photo.svg") << "<svg xmlns='http://www.w3.org/2000/svg' width='8' height='8'><image href='a.png'/></svg>";
    std::ofstream(m_folder + "/card.svg") << "<svg xmlns='http://www.w3.org/2000/svg' width='8' height='8'><rect width='8' height='8' fill='red'/></svg>";
    const PictureMaker maker(recipes, m_folder, m_folder, 1);
    const Picture disc = maker.Make(recipes.at("disc"));
    EXPECT_EQ(disc.width, 64);
    // s=0.25 of 64 makes discs 16 wide. Their middles lie at 32 + 16 = 48 and 32 - 16 = 16, so
    // together they reach from 8 to 56: 8 cut off, 48 left.
    EXPECT_NEAR(disc.trimX, 8, 1.01f);
    EXPECT_NEAR(disc.trimY, 8, 1.01f);
    EXPECT_NEAR(disc.raster.w, 48, 2.01f);
    const Color red = disc.raster.At(int(48 - disc.trimX), int(32 - disc.trimY));
    EXPECT_NEAR(red.r, 1, 0.01f);
    EXPECT_NEAR(red.g, 0, 0.01f);

    const Picture snowy = maker.Make(recipes.at("snowy"));
    // The disc spans 24 to 40 from top to bottom here: 26 is just under its upper edge and has to
    // be pale, 37 is far below and stays red.
    EXPECT_GT(snowy.raster.At(int(48 - snowy.trimX), int(26 - snowy.trimY)).g, 0.7f) << "below the sky";
    EXPECT_NEAR(snowy.raster.At(int(48 - snowy.trimX), int(37 - snowy.trimY)).g, 0, 0.01f);

    const Picture rounded = maker.Make(recipes.at("rounded"));
    EXPECT_NEAR(rounded.raster.w, 32, 2.01f);
    EXPECT_LT(rounded.raster.At(1, 1).a, 0.01f) << "a corner of the card";
    EXPECT_GT(rounded.raster.At(rounded.raster.w / 2, 1).a, 0.5f);

    const Picture shaded = maker.Make(recipes.at("shaded"));
    const Color lightest = shaded.raster.At(shaded.raster.w / 2, shaded.raster.h / 2);
    EXPECT_NEAR(lightest.r, 1, 0.01f);
    EXPECT_NEAR(lightest.b, 0, 0.01f);

    const Picture panel = maker.Make(recipes.at("panel"));
    EXPECT_GT(panel.slices.left, -panel.trimX) << "borders count from the edge of the shadow";
    // A picture that contains itself has to end in an exception rather than in endless recursion.
    EXPECT_THROW(maker.Make(recipes.at("self")), std::runtime_error);
    EXPECT_THROW(maker.Make(recipes.at("photo")), std::runtime_error);
    for (const char* slip : {"<text x='1'>A</text>", "<g clip-path='url(#a)'/>", "<rect width='8' height='8' fill='hsl(9,9%,9%)'/>"}) {
        std::ofstream(m_folder + "/photo.svg") << "<svg xmlns='http://www.w3.org/2000/svg' width='8' height='8'><rect width='8' height='8'/>\n" << slip << "</svg>";
        try {
            maker.Make(recipes.at("photo"));
            ADD_FAILURE() << slip;
        } catch (const std::runtime_error& fault) {
            EXPECT_TRUE(std::string(fault.what()).starts_with(m_folder + "/photo.svg:2: ")) << fault.what();
        }
    }
    EXPECT_THROW(maker.Mark(recipes.at("lost")), std::runtime_error);
}

TEST_F(PackTest, EmptyPixelsTakeTheirNeighboursColour) {
    Raster raster(3, 1);
    raster.At(0, 0) = {0.5f, 0, 0, 0.5f};
    const std::vector<uint8_t> bytes = ToBytes(raster);
    // Colours are held multiplied by their alpha, so 0.5 red at alpha 0.5 becomes 255 and 128. The
    // empty pixel beside it turns red but keeps alpha 0; the third has no coloured neighbour and
    // stays zero.
    EXPECT_EQ(bytes, (std::vector<uint8_t>{255, 0, 0, 128, 255, 0, 0, 0, 0, 0, 0, 0}));
    raster.At(1, 0) = {0, 0, 0, 1 / 255.f};
    EXPECT_GT(ToBytes(raster)[4], 250) << "one that can hardly be seen was red, too, before it was rounded";
}

TEST_F(PackTest, PackedPicturesComeBackWhole) {
    std::map<std::string, std::vector<uint8_t>> pictures;
    std::vector<PackItem> items(90);
    for (size_t i = 0; i < items.size(); i++) {
        items[i].name = "p" + std::to_string(i);
        items[i].group = i % 3 ? "b" : "a";
        items[i].place.w = uint16_t(20 + i * 37 % 150);
        items[i].place.h = uint16_t(20 + i * 53 % 130);
        std::vector<uint8_t>& pixels = pictures[items[i].name];
        // The size is set first because Bytes() is asked here. Adding i makes the pattern differ
        // from picture to picture, so mixed-up ones would show.
        for (size_t at = 0; at < items[i].place.Bytes(); at++) pixels.push_back(uint8_t(at * at / 977 + i));
        items[i].fresh = PackPixels(pixels.data(), items[i].place.w, items[i].place.h);
    }
    auto check = [&](const PicturePack& pack) {
        EXPECT_EQ(pack.Pictures().size(), pictures.size());
        for (const auto& [name, pixels] : pictures) {
            const PackedPicture* picture = pack.Find(name);
            ASSERT_TRUE(picture);
            EXPECT_EQ(pack.Pixels(*picture), pixels) << name;
        }
    };
    WritePack(m_folder, items);
    PicturePack old, pack;
    ASSERT_TRUE(old.Open(m_folder));
    check(old);

    // The next run takes over what hasn't changed, from another place.
    pictures.erase(items[0].name);
    // Both collections lose the same picture, since check compares their counts. The old pack
    // stays open while its own folder is written anew.
    items.erase(items.begin());
    for (PackItem& item : items) Keep(old, *old.Find(item.name), item);
    WritePack(m_folder, items);
    ASSERT_TRUE(pack.Open(m_folder));
    check(pack);
}
