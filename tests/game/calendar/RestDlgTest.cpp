#include "game/calendar/RestDlg.h"

#include "engine/core/Scene.h"
#include "engine/draw/Label.h"
#include "game/core/GameData.h"
#include "game/core/ItemIds.h"
#include "game/ui/Purse.h"
#include "tests/game/ui/PlayerTest.h"

namespace {
class RestDlgTest : public PlayerTest {
protected:
    static std::string Shows(const char* path) { return Scene::Find("MagicEndDlg")->At<Label>(path).GetText(); }
};
}

// Two kinds that aren't equally many, and more than there are hops
TEST_F(RestDlgTest, AllThatIsLeftHopsOutAndIsCountedAsCoins) {
    RestDlg::Open("MagicEndDlg", {{12106, 9}, {12107, 2}}, {2015, 55});
    Frames(10);
    EXPECT_EQ(Shows("view/act/count/num"), "x55");
    EXPECT_EQ(Shows("view/rest/basket/count/num"), "x11");
    Frames(200);
    EXPECT_EQ(Shows("view/rest/basket/count/num"), "x0");
    EXPECT_EQ(Shows("view/rest/heap/count/num"), "x55");
}

// The heap flies to the counter that the farewell has, is counted there, and is paid once. Another touch leaves at once.
TEST_F(RestDlgTest, ClaimSendsTheHeapToItsCounter) {
    for (bool hurries : {false, true}) {
        const int before = GameData::Instance().UIInfo.gold;
        Ref<Object> dialog = RestDlg::Open("MagicEndDlg", {{12106, 9}}, {2015, 45});
        Frames(30);
        EXPECT_EQ(Shows("view/purse/num"), Grouped(before));
        dialog->Send("ClickClaim");
        Frames(hurries ? 2 : 95);
        ASSERT_TRUE(dialog);
        EXPECT_EQ(Shows("view/purse/num"), Grouped(before + (hurries ? 0 : 45)));
        if (hurries)
            dialog->Send("ClickClaim");
        Frames(hurries ? 25 : 60);
        EXPECT_FALSE(dialog);
        Frames(90);
        EXPECT_EQ(GameData::Instance().UIInfo.gold, before + 45);
    }
}

// Who has nothing left sees no basket, and who is in a hurry waits for no coin.
TEST_F(RestDlgTest, NothingLeftShowsNoBasketAndClosingNeverWaits) {
    for (const std::vector<ItemReawrdInfo>& left : {std::vector<ItemReawrdInfo>{}, {{12106, 9}}}) {
        Ref<Object> dialog = RestDlg::Open("MagicEndDlg", left, {2015, left.empty() ? 0 : 45});
        Frames(3);
        EXPECT_EQ(dialog->Find("view/rest")->Shown(), !left.empty());
        dialog->Get<RestDlg>()->CickBtnCloseEvent();
        Frames(30);
        EXPECT_FALSE(dialog);
    }
}
