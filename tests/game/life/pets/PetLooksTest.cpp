// All pets with each of their stars, and as the shadows that they are before they come. With LOOK=FOLDER there is a picture.
#include <set>

#include "engine/anim/Figure.h"
#include "engine/draw/Image.h"
#include "game/life/pets/PetConfig.h"
#include "game/life/pets/PetSystemCtl.h"
#include "tests/game/play/MapTest.h"

namespace {
class PetLooksTest : public MapTest {};
}

TEST_F(PetLooksTest, EachHasItsOwnLookAndWays) {
    constexpr float kStep = 74;
    std::set<std::string> looks;
    // Compares by address, not content; holding the pointers keeps the clips alive, so no freed
    // address can return as a false duplicate.
    std::set<std::shared_ptr<const Clip>> ways;
    Object* sheet = Object::Create("sheet", Scene::Find("Canvas"));
    sheet->SetSize({1334, 750});
    sheet->Add<Image>().SetPicture("skin/white");
    for (int id = 12021; id <= 12033; ++id) {
        Rec<PetConfig> row = PetConfig::Of(id);
        // Stops the whole test here, because row is dereferenced below.
        ASSERT_TRUE(row) << id;
        for (int star = 0; star <= PetData::kFullStar; ++star) {
            auto data = Clips::Figure(row->Figure(star));
            // Star 0 is drawn but not compared, so it may share its picture with another star.
            if (star > 0) {
                EXPECT_TRUE(looks.insert(data->parts.at(0).picture).second) << row->Figure(star);
            }
            Object* place = Object::Create("pet", sheet);
            // One column for each pet, one row for each star: columns lie 100.64 apart, so 12021
            // stands at x -610 and 12033 at about 598, inside the half width of 667.
            place->SetLocalPosition({-610 + kStep * 1.36f * float(id - 12021), 250 - 122 * float(star)});
            auto& figure = place->Add<Figure>();
            figure.SetData(row->Figure(star));
            figure.SetHeight(90);
            figure.SetFlat(Color::Hex("#1C100A"), star == 0 ? 1 : 0);
            figure.Play(0, "z-stand1", true);
        }
        // Only the figure at star 3 is asked, and no clip may recur, either between pets or within
        // one.
        for (const char* clip : {"walk", "z-skill1", "z-skill2", "z-skill3", "z-kaixin"})
            EXPECT_TRUE(ways.insert(Clips::Find(*Clips::Figure(row->Figure(3)), clip)).second) << id << " " << clip;
    }
    Frames(30);
    TakePicture("pets");
}
