// The families of the main map as the picture book has them, each in a row. With LOOK=FOLDER there is a picture of them.
#include <set>

#include "MapTest.h"
#include "engine/core/Object.h"
#include "game/board/ItemFamily.h"
#include "game/board/ItemSprite.h"
#include "game/core/rows/ItemRows.h"

namespace {
class FamiliesTest : public MapTest {
protected:
    // Those that merge step by step; chests all look alike but for their colour.
    static std::vector<std::vector<std::string>> Rows() {
        std::vector<std::vector<std::string>> rows;
        // Holds the first id of each chain already met, because several entries of the book can
        // lead to the same family. A chain refused below is remembered as well, and isn't looked
        // at twice.
        std::set<std::string> known;
        auto& tables = GameModelManager::Instance();
        for (const auto& entry : tables.listTuJian()) {
            ItemFamily family = ItemFamily::Of(entry->itemId);
            for (const auto& chain : {family.first, family.second})
                if (chain.size() > 2 && known.insert(chain[0]).second) {
                    // The size check above makes chain[0] and chain[1] exist. The chain counts
                    // only if its first thing really merges into its second.
                    Rec<ItemInfo> first = tables.GetItemInfoById(chain[0]);
                    if (first && first->isZoo != 1 && first->kindType != ItemInfo::Chest && first->composeId == chain[1])
                        rows.push_back(chain);
                }
        }
        return rows;
    }
    static void Show(const std::string& id, Vec3 place) {
        Object* item = Object::Create(id);
        item->SetPosition(place);
        auto& picture = item->Add<ItemSprite>();
        picture.Show(*ItemRows::GetItemInfoById(id), false);
        picture.PlaceAt(Layer::feiji, 0);
    }
    static void TakePictureOf(const std::vector<std::vector<std::string>>& rows) {
        constexpr size_t kColumns = 3;
        constexpr float kStep = 1.05f, kLine = 1.2f, kColumn = 10.5f;
        const Vec3 kSea{300, 300};
        // Rounds up, so that no row is left over: 31 rows make 11 lines. Columns fill downwards,
        // which puts row 12 in the second column, on its second line.
        size_t lines = (rows.size() + kColumns - 1) / kColumns;
        for (size_t row = 0; row < rows.size(); ++row)
            for (size_t step = 0; step < rows[row].size(); ++step)
                Show(rows[row][step], kSea + Vec3(float(row / lines) * kColumn + float(step) * kStep, -float(row % lines) * kLine));
        Scene::Find("Canvas")->SetAlpha(0);
        auto meadow = Scene::Root().Find("mapveil");
        meadow->SetActive(true);
        meadow->ChildAt(0)->Get<Image>()->SetTint({150, 205, 95, 255});
        meadow->ChildAt(0)->SetAlpha(1);
        // Takes whichever needs more room, height or width. 11 lines need 6.6 against 9.135 for
        // the three columns, so the width decides; from 16 lines on, with 9.6, the height does.
        View::Main()->SetSize(std::max(float(lines) * kLine / 2, kColumns * kColumn * 0.29f) + 0.3f);
        View::Main()->Owner().SetPosition(kSea + Vec3(kColumns * kColumn / 2 - 1, -float(lines) * kLine / 2 + 0.8f));
        Frames(30);
        TakePicture("families");
    }
};
}

TEST_F(FamiliesTest, EveryStepLooksDifferent) {
    auto rows = Rows();
    // Without this an empty list would pass, as the loop below would have nothing to compare.
    EXPECT_GT(rows.size(), 30u);
    std::map<std::string, std::string> shown;
    for (const auto& row : rows)
        for (const std::string& id : row) {
            // emplace keeps the earlier owner of a picture, which the message then names. The same
            // id may turn up in two chains; only a different id with that picture fails.
            auto [first, isNew] = shown.emplace(ItemRows::GetItemInfoById(id)->pic, id);
            EXPECT_TRUE(isNew || first->second == id) << id << " looks like " << first->second;
        }
    if (LookFolder())
        TakePictureOf(rows);
}
