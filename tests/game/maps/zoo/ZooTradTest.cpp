/*
 * Plays the zoo's trading panel as a player would: an animal is picked in the give list, another
 * in the receive list, and the button makes the trade. The fixture finds widgets by their path and
 * reads a list anew on each use, while the outcome is checked in the shared role data and on the
 * board. Other tests cover the hint in the item bar, the tabs, and the texts in ten languages.
 */
#include "ZooVisit.h"

#include "engine/widgets/Button.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Toggle.h"
#include "game/core/Texts.h"
#include "game/land/ItemInfoBar.h"
#include "tests/game/play/Readable.h"

namespace {
class ZooTradTest : public ZooVisit {
protected:
    static Object& Panel() { return *Scene::Find("ZooTradPanel"); }
    static auto Animals(const char* list) { return Panel().At<ScrollView>(list).Content()->Children(); }
    // Others are only shown as what could be.
    static auto Ready(const char* list) {
        auto animals = Animals(list);
        std::erase_if(animals, [](Object* animal) { return !animal->Get<Button>()->Interactive(); });
        return animals;
    }
    // Hides ZooVisit::Tap, which clicks an item on the board; this one clicks a widget's Button.
    // The two frames let the panel react before the next line reads its lists.
    static void Tap(Object* button) {
        button->Get<Button>()->Click();
        Frames(2);
    }
    // What tells its colour to those who see green and red alike
    static int Dots(Object* animal) {
        auto dots = animal->Find("rarity")->Children();
        return int(std::ranges::count_if(dots, [](Object* dot) { return dot->Shown(); }));
    }
    // Adds up the sizes and not the entries of _airList, so two animals under one key count as
    // two.
    static size_t OnTheWay() {
        size_t count = 0;
        for (const auto& [key, cargo] : Zoo()._airList)
            count += cargo.size();
        return count;
    }
};
}

TEST_F(ZooTradTest, OneGrownAnimalGoesAndAYoungOneComes) {
    Settle();
    Put("4025", {-3, -5});  // moves into its house; the next one stays
    Settle();
    Zoo()._level = 9;
    Zoo()._bagList = {4025, 4024};
    Put("4025", {-3, -5});
    DialogManager::Call("ZooTradPanel");
    Frames(40);
    TakePicture("zootrad0");
    // Two 4025 are there, one in the bag and one on the board, yet the give list has a single
    // entry in both rounds. Round 1 takes the one from the bag and leaves {4024}; round 2 takes
    // the one from the board, which empties the cell.
    for (int trade = 1; trade <= 2; ++trade) {
        ASSERT_EQ(Animals("view/give/list").size(), 1u);
        EXPECT_TRUE(Ready("view/receive/list").empty());
        // The second tap must keep the choice, or the trade below would not go through.
        for (int taps = 0; taps < 2; ++taps)
            Tap(Animals("view/give/list")[0]);
        ASSERT_FALSE(Animals("view/receive/list").empty());
        EXPECT_EQ(Dots(Animals("view/give/list")[0]), 1) << "green";
        EXPECT_EQ(Dots(Animals("view/receive/list")[0]), 2) << "blue";
        for (int taps = 0; taps < 2; ++taps)
            Tap(Animals("view/receive/list")[0]);
        TakePicture("zootrad" + ToText(trade));
        Tap(Panel().Find("view/tradbtn"));
        // A second press must not trade again: after round 1 just one animal is on its way.
        Tap(Panel().Find("view/tradbtn"));
        EXPECT_EQ(Zoo()._bagList, std::vector{4024}) << "that from the bag goes first";
        EXPECT_EQ(At({-3, -5}), trade == 1 ? "4025" : "");
        EXPECT_EQ(OnTheWay(), size_t(trade));
    }
    EXPECT_TRUE(Ready("view/give/list").empty());
    EXPECT_FALSE(Animals("view/receive/list").empty()) << "one sees what could be";
    // Enter reads back what was saved, so both trades and the emptied cell must have been saved by
    // now.
    Enter();
    EXPECT_EQ(OnTheWay(), 2u);
    EXPECT_EQ(At({-3, -5}), "");
}

// Before its house stands it moves there by itself, and the finest colour has none above it.
TEST_F(ZooTradTest, TheLineAtTheBottomSaysThatGrownAnimalsCanBeTraded) {
    constexpr int kTrade = 95598, kTradingPost = 8;
    constexpr const char* kGrown = "4025";
    // Removes the animal after reading the hint, so that the next call finds the cell free.
    auto says = [](const char* animal) {
        ItemInfoBar::Tell(Put(animal, {-3, -5})->Get<BaseItem>());
        const std::string hint = Scene::Find("ui/itemInfo/hint")->Get<Label>()->GetText();
        Board().RemoveAllItemById(animal);
        return hint == Texts::Of(kTrade);
    };
    Settle();
    // The stored level is one below the number of the post: 7 is enough for 8, and 6 is not.
    Zoo()._level = kTradingPost - 1;
    EXPECT_FALSE(says(kGrown));
    Zoo().AddZooRoomInfo(*GameModelManager::Instance().GetZooRoomConfig(kGrown));
    EXPECT_TRUE(says(kGrown));
    EXPECT_FALSE(says("4024"));
    Zoo()._level = kTradingPost - 2;
    EXPECT_FALSE(says(kGrown)) << "there is no trading post yet";
    Zoo()._level = kTradingPost - 1;
    Put(kGrown, {-3, -5});
    for (const char* language : {"en", "cn", "dy", "ry", "ft", "fy", "hy", "yy", "pty", "xby"}) {
        Speak(language);
        ItemInfoBar::Tell(Board().GetItemByItemId(kGrown)->Get<BaseItem>());
        Frames(2);
        EXPECT_TRUE(IsReadable(*Scene::Find("ui/itemInfo/hint")->Get<Label>())) << language;
        TakePicture(std::string("zoohint_") + language);
    }
    Speak("en");
}

TEST_F(ZooTradTest, OnlyTheChosenTabIsLit) {
    DialogManager::Call("ZooTradPanel");
    Frames(40);
    // Goes back from the last tab and then forward, so the lit tab changes in both directions.
    for (int order : {2, 0, 1}) {
        Panel().At<Toggle>("view/tabs/row/tab" + ToText(order)).SetOn(true);
        EXPECT_EQ(std::ranges::count_if(Panel().AllDown<Toggle>(true), &Toggle::IsOn), 1) << order;
    }
}

TEST_F(ZooTradTest, TellsInEveryLanguageWhatToDo) {
    Settle();
    Zoo()._level = 9;
    Zoo()._bagList = {3440};
    for (const char* language : {"en", "cn", "dy", "ry", "ft", "fy", "hy", "yy", "pty", "xby"}) {
        SCOPED_TRACE(language);
        Speak(language);
        DialogManager::Call("ZooTradPanel");
        Frames(40);
        LooksRight(Panel());
        Tap(Animals("view/give/list")[0]);
        Tap(Animals("view/receive/list")[0]);
        LooksRight(Panel());
        TakePicture(std::string("zootrad") + language);
        Panel().Get<BaseDialog>()->CloseAction();
        // Lets the panel finish closing before the next language opens it again.
        Frames(60);
    }
    Speak("en");
}
