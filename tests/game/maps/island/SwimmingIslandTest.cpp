/*
 * Builds the state of an island by hand and checks the dialog that leads there: its pictures,
 * mist, animals, gifts, prices and buttons. Look does the groundwork: it replaces the shared
 * island state, opens the dialog and waits until it has settled. The tests then read the dialog's
 * parts by path or tap on them. As the state belongs to a singleton, it is cleared after each
 * test. Environment variables choose window size, language, islands and levels for taking
 * pictures.
 */
#include <cstdio>
#include <set>

#include "engine/anim/Figure.h"
#include "engine/anim/Tween.h"
#include "engine/draw/Image.h"
#include "engine/draw/Pictures.h"
#include "engine/core/Strings.h"
#include "engine/draw/Window.h"
#include "engine/widgets/Button.h"
#include "game/core/EventManager.h"
#include "game/maps/island/IslandFinds.h"
#include "game/maps/island/IslandRows.h"
#include "game/maps/island/IslandView.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/maps/island/IsolaExcelData.h"
#include "game/maps/island/IsolaMapData.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/DialogManager.h"
#include "tests/game/calendar/EventTest.h"
#include "tests/game/play/Readable.h"

namespace {
// The door to the islands. With LOOK=FOLDER it leaves a picture of those that ONLY="608 703" names, at the levels of LEVELS="0 6.5 12".
class SwimmingIslandTest : public EventTest {
protected:
    void SetUp() override {
        // Read before the base class sets up, so that width and height are already in place there.
        // SIZE=1624x750 gives 1624 and 750.
        if (const char* size = std::getenv("SIZE"))
            std::sscanf(size, "%dx%d", &width, &height);
        EventTest::SetUp();
        if (const char* language = std::getenv("LANGUAGE"))
            Speak(language);
    }
    void TearDown() override {
        // The state outlives the test, so the next one would otherwise begin with this island.
        data.isolaStateInfo.Clear();
        EventTest::TearDown();
    }
    // Somebody looks at an island with so many star levels reached.
    Object& Look(int island, float reached, int kind = LandActivityInfo::Stars) {
        // The dialog of an earlier call has to go first, or the search at the end could return
        // that one instead of the new one.
        Close("LandActivityDlg");
        auto& info = data.isolaStateInfo = std::make_shared<IsolaStateInfo>();
        auto run = info->landActivityInfo = std::make_shared<LandActivityInfo>();
        run->activityId = island;
        run->typindex = kind;
        // Opened an hour ago and open for 40 hours, so 39 hours are left.
        run->openTime = Clock::Now() - 3600;
        run->gameTime = 40 * 3600;
        run->isOpen = true;
        info->starLevel = int(reached);
        // The part after the point becomes stars towards the next level: 4.5 is level 4 with half
        // the stars that level 5 needs. Where no next level exists, starNum stays as it was
        // created.
        if (auto next = IslandRows::GetLandStarLevelInfo(info->starLevel + 1, island))
            info->starNum = int(float(next->needStar) * (reached - float(int(reached))));
        DialogManager::Call("OpenLandStarDlg");
        Play(3);
        return *Scene::Find("LandActivityDlg");
    }

    IsolaDataCtl& data = IsolaDataCtl::Instance();
};
}

TEST_F(SwimmingIslandTest, EveryThemeHasAllThatItShows) {
    std::vector<std::string> asked;
    std::set<std::string> themes;
    // insert tells whether the theme is new, so only the first island of each theme is asked for.
    for (const auto& island : IsolaExcelData::landConfigList.Rows())
        if (themes.insert(IsolaMapData::ThemeOf(island->activityId)).second)
            asked.push_back(ToText(island->activityId));
    EXPECT_GE(asked.size(), 12u);
    if (const char* only = std::getenv("ONLY"))
        asked = Split(only, ' ');
    std::vector<std::string> levels{"12"};
    if (const char* given = std::getenv("LEVELS"))
        levels = Split(given, ' ');
    for (const std::string& island : asked)
        for (const std::string& level : levels) {
            SCOPED_TRACE(island);
            // Islands whose number begins with 5 are of the costume kind, such as 503; the others
            // are looked at as star islands.
            Object& dialog = Look(ToInt(island), float(ToDouble(level)), island[0] == '5' ? LandActivityInfo::Costumes : LandActivityInfo::Stars);
            // An image may have no picture at all, but a name that is given has to lead to one.
            for (const auto* image : dialog.AllDown<Image>())
                EXPECT_TRUE(image->PictureName().empty() || Pictures::Find(image->PictureName())) << image->PictureName();
            TakePicture(island + "_" + level);
        }
}

TEST_F(SwimmingIslandTest, EachLevelLiftsItsMist) {
    // At 4.5 the mist of level 4 is gone, that of level 5 is thinner and that of level 6 still
    // whole.
    Object& dialog = Look(608, 4.5f);
    // A level's mist hangs either before the isle or behind it over the water, so both places are
    // tried.
    auto mist = [&](int level) {
        const std::string name = "/" + ToText(level);
        auto bank = dialog.Find("view/island/near/isle/mist" + name);
        return (bank ? bank : dialog.Find("view/island/water/mistbehind" + name))->Alpha();
    };
    EXPECT_EQ(mist(4), 0);
    EXPECT_LT(mist(5), 0.8f) << "it grows thin";
    EXPECT_EQ(mist(6), 1);
    // The levels passed are cleared by an animation, so right after the call the mist is still
    // there; two seconds later it must be gone.
    dialog.GetDown<IslandView>()->ShowLevel(6);
    EXPECT_GT(mist(5), 0) << "it is blown away before the player's eyes";
    Play(2);
    EXPECT_EQ(mist(5), 0);
    EXPECT_EQ(mist(6), 0);
}

TEST_F(SwimmingIslandTest, ATickledAnimalIsItselfAgain) {
    for (int island : {701, 608, 503, 609}) {
        SCOPED_TRACE(island);
        Object& head = *Look(island, 3).Find("view/island/near/isle/head");
        const Object& trick = *head.Find("trick");
        // Counted before the tap: whatever the trick adds for its show has to be taken away again
        // by its end.
        const int parts = trick.ChildCount();
        TapOn(head.Find("touch")->Path());
        EXPECT_TRUE(Tweens::Running(&trick));
        Play(4);
        EXPECT_EQ(trick.ChildCount(), parts);
        EXPECT_FALSE(trick.Find("yawn")->Active());
        EXPECT_EQ(trick.LocalRotation(), 0);
    }
}

TEST_F(SwimmingIslandTest, GiftsAreTakenWhereTheyFloat) {
    for (const char* cell : {"4", "3"}) {  // far and near
        SCOPED_TRACE(cell);
        // Look begins with a fresh state, so the second pass has all its gifts untaken again.
        Look(608, 5);
        TapOn(std::string("Canvas/LandActivityDlg/view/track/list/content/") + cell + "/stand/free");
        Play(0.5f);
        // One tap takes the gifts of all five levels reached, whichever cell is tapped.
        EXPECT_EQ(data.isolaStateInfo->getStarNoramlReward.size(), 5);
    }
}

TEST_F(SwimmingIslandTest, ShowsWhatCanBeDone) {
    auto shown = [](Object& dialog, const char* part) { return dialog.Find(part)->Shown(); };
    auto text = [](Object& dialog, const char* part) { return dialog.At<Label>(part).GetText(); };
    Object& first = Look(701, 1);
    // Island 701 can't be bought at level 1 and is free at level 2, while 608 has a price.
    EXPECT_EQ(text(first, "view/buyBtn/price"), "Locked");
    EXPECT_FALSE(first.At<Button>("view/buyBtn").Interactive());
    EXPECT_EQ(text(Look(701, 2), "view/buyBtn/price"), "Free");
    Object& other = Look(608, 12);
    EXPECT_EQ(text(other, "view/buyBtn/price"), "500");
    EXPECT_EQ(text(other, "view/state/points/num"), "Complete");
    EXPECT_TRUE(shown(other, "view/goBtn") && !shown(other, "view/showBtn"));
    EXPECT_EQ(text(other, "view/shore/host/said/text"), "Not a wisp of mist left. What a view!");
    TapOn("LandActivityDlg/view/shore/host/touch");
    EXPECT_EQ(other.Find("view/shore/host")->GetDown<Figure>()->Playing(), "cheer");
    // With a minute left only levels already reached count. At level 0 no ticket needs to open,
    // which is taken as 0 gifts; at level 2 it lists 2.
    for (int reached : {0, 2}) {
        Look(608, float(reached));
        Clock::Shift(data.Island()->GetLeftTime() - 60);
        Scene::Find("LandActivityDlg")->Send("OpenBuyVou");
        Play(1);
        auto ticket = Scene::Find("BuyLandTicket");
        EXPECT_EQ(ticket ? ticket->Find("view/list/content")->ChildCount() : 0, reached) << "gifts that nobody can reach any more aren't sold";
        TakePicture("late" + ToText(reached));
        Close("BuyLandTicket");
    }
    Look(608, 12);
    data.isolaStateInfo->isBuy = true;
    Close("LandActivityDlg");
    // Now the player stands on the island itself and has bought the pass, so both pairs of buttons
    // change over.
    CommondInfo::NameScene = "LandActivity608Scene";
    Scene::Load("LandActivity608Scene");
    Play(1);
    Object& there = *DialogManager::Call("OpenLandStarDlg");
    Play(1);
    EXPECT_TRUE(shown(there, "view/showBtn") && !shown(there, "view/goBtn"));
    EXPECT_TRUE(shown(there, "view/pass") && !shown(there, "view/buyBtn"));
    TakePicture("there");
    Close("LandActivityDlg");
    // With no tasks left and everything in the album found, the button that shows the way has no
    // more purpose.
    data.Island()->mainTaskIds.clear();
    for (const auto& thing : IslandFinds::GetTuJianList(608))
        IslandFinds::AddItemActivity(ToInt(thing->itemId), {});
    Object& whole = *DialogManager::Call("OpenLandStarDlg");
    Play(1);
    EXPECT_FALSE(shown(whole, "view/showBtn")) << "nothing more is to be won";
}
