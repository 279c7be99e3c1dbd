/*
 * Plays the chest dialog with taps and frames, then walks through the whole chest table to check
 * how each chest looks and how its contents page is laid out. Wake opens the dialog and gives it a
 * callback that counts the openings and hands over the fixture's list, so a test sets that list
 * first and reads the count afterwards. Time passes only through Frames, which is why waits stand
 * between the taps.
 */
#include "PlayerTest.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/draw/Pictures.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameModelManager.h"
#include "game/core/Texts.h"
#include "game/core/rows/BoxInfo.h"
#include "game/ui/BoxDescDialog.h"
#include "game/ui/OpenBoxDlgNew.h"

namespace {
class ChestTest : public PlayerTest {
protected:
    void SetUp() override {
        PlayerTest::SetUp();
        CommondInfo::NameScene = "MainScene";
    }
    OpenBoxDlgNew* Wake(const std::string& itemId) {
        auto dialog = DialogManager::Open<OpenBoxDlgNew>("OpenBoxDlgNew");
        dialog->UpdateBoxInfo(itemId, "0,0,0");
        // The list is read when the chest opens, not when the dialog is made. It has one entry for
        // each piece, so three of a kind are three equal ids.
        dialog->callBackOpen = [this] {
            ++opened;
            return inside;
        };
        Frames(20);  // until it hears taps
        return dialog;
    }
    std::vector<std::string> inside{"60", "70", "60", "60"};
    int opened = 0;
};
}

TEST_F(ChestTest, OpensWithTheTapAndShowsEachKindThatCame) {
    constexpr float kButton = -311, kChest = -60, kLid = 125;
    for (float y : {kButton, kChest, kLid}) {
        SCOPED_TRACE(y);
        opened = 0;
        auto dialog = Wake("1720");
        Frames(30);
        Tap(0, y);
        EXPECT_EQ(opened, 1);
        Frames(4);
        // Four frames after the first tap this one must do nothing: neither open the chest again
        // nor close the dialog before its contents were seen.
        Tap(0, y);
        Frames(40);
        EXPECT_EQ(opened, 1);
        ASSERT_FALSE(dialog->Closing()) << "the second half of a double tap";
        std::vector<std::string> counts;
        for (Object* bubble : dialog->Owner().Find("view/came")->Children())
            if (bubble->Shown())
                counts.push_back(bubble->Find("num")->Active() ? bubble->At<Label>("num").GetText() : "");
        EXPECT_EQ(counts, (std::vector<std::string>{"x3", ""}));
        Tap(0, y);
        EXPECT_TRUE(dialog->Closing()) << "whoever has seen it";
        Frames(40);
    }
    opened = 0;
    Wake("2143")->ClickChest();  // one of its treasures has to be chosen
    Frames(40);
    EXPECT_EQ(opened, 0);
}

TEST_F(ChestTest, BeforeTheTownIsOpenItsChestPromisesNothing) {
    const Object& chest = Wake("20001")->Owner();
    EXPECT_EQ(chest.At<Label>("view/openBtn/row/text").GetText(), Texts::Of(Texts::gotIt));
    EXPECT_FALSE(chest.Find("view/lead")->Active());
    EXPECT_EQ(chest.At<Label>("view/said/text").GetText(), Texts::Of(140000));
    // The same spot that opens other chests just closes this one, without asking for its contents.
    Tap(0, -311);
    EXPECT_EQ(opened, 0);
    Frames(40);
    EXPECT_FALSE(Scene::Find("OpenBoxDlgNew"));
}

TEST_F(ChestTest, FromTheThirdInARowOnItIsSeenForAShorterTime) {
    // Copied before the loop puts other lists into the fixture's own.
    const std::vector<std::string> few = inside, many{"60", "70", "80", "100", "110", "120"};
    std::vector<int> frames;
    for (int chest = 0; chest < 5; ++chest) {
        // Chests 0 and 4 come after a long pause, which begins a new row; 1, 2 and 3 follow
        // closely on the one before.
        if (chest % 4 == 0)
            Frames(900);
        inside = chest == 3 ? many : few;
        Ref<OpenBoxDlgNew> dialog = Wake("1720");
        Frames(30);
        dialog->ClickOpenEvent();
        int seen = 0;
        // Counts the frames until the dialog closes by itself, since nobody taps here.
        for (; !dialog->Closing(); ++seen)
            Frames(1);
        frames.push_back(seen);
        Frames(40);
    }
    // In frames, about 84, 84, 48, 73 and 84: the third is 36 shorter, and the fourth gets 25 back
    // for its six kinds.
    EXPECT_NEAR(frames[0], 84, 3);
    EXPECT_EQ(frames[1], frames[0]);
    EXPECT_NEAR(frames[2], frames[0] - 36, 1);
    EXPECT_NEAR(frames[3], frames[2] + 25, 1) << "six kinds take longer to see than two";
    EXPECT_EQ(frames[4], frames[0]) << "after a pause";
}

TEST_F(ChestTest, EveryKindHasAFaceAndOneInTenSneezes) {
    int kinds = 0, itches = 0;
    for (const auto& [id, row] : GameModelManager::Instance().boxDic()) {
        Object& dialog = Wake(id)->Owner();
        for (const char* part : {"body", "lid", "lid/crest", "icon", "eyes"})
            if (auto image = dialog.Find("view/chest/" + std::string(part)); image->Shown()) {
                const std::string& picture = image->Get<Image>()->PictureName();
                EXPECT_TRUE(picture.empty() || Pictures::Find(picture)) << id << ": " << picture;
            }
        // A chest has either a lid or a plain icon, never both and never neither.
        EXPECT_NE(dialog.Find("view/chest/lid")->Active(), dialog.Find("view/chest/icon")->Active()) << id;
        itches += dialog.Find("view/chest/feather")->Active();
        ++kinds;
        // Destroyed at once instead of closed, so the next chest needn't wait for it to slide
        // away.
        dialog.Destroy();
        Frames(1);
    }
    EXPECT_GT(kinds, 60);
    // Whole divisions: 85 kinds would allow from 4 to 9 with a feather.
    EXPECT_GE(itches, kinds / 20);
    EXPECT_LE(itches, kinds / 10 + 1);
}

TEST_F(ChestTest, EachGroupOfItsContentsIsWholeAndAllFindRoom) {
    constexpr float kNarrow = 500;
    int kinds = 0;
    for (const auto& [id, row] : GameModelManager::Instance().boxDic()) {
        SCOPED_TRACE(id);
        auto dialog = DialogManager::Open<BoxDescDialog>("DialogBoxDesc");
        dialog->UpdateDescItem(id);
        Frames(1);
        const auto& things = dialog->Owner().Find("view/things")->Children();
        float sum = 0;
        for (size_t i = 0; i < things.size(); ++i) {
            const float half = things[i]->Size().x * things[i]->LocalScale().x / 2;
            // Reads the number and stops at the percent sign, so "38.5%" adds 38.5.
            sum += std::stof(things[i]->At<Label>("num").GetText());
            EXPECT_LT(std::abs(things[i]->LocalPosition().x) + half, kNarrow);
            // Neighbours in the list must have their centres more than a full width apart: 80 wide
            // at a scale of 0.5 makes half 20 and the least distance 40.
            if (i > 0) {
                EXPECT_GT((things[i]->LocalPosition() - things[i - 1]->LocalPosition()).Length(), 2 * half);
            }
        }
        // Each band is a group whose chances make 100, so three bands need 300; a chest without
        // contents passes with no bands and a sum of 0.
        EXPECT_NEAR(sum, 100 * float(dialog->Owner().Find("view/bands")->ChildCount()), 0.01f);
        kinds += !things.empty();
        dialog->Owner().Destroy();
        Frames(1);
    }
    EXPECT_GT(kinds, 60);
}
