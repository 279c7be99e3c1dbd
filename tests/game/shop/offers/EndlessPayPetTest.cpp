/*
 * Drives the offers that are sold along with the pet cards: a chain of gifts that move up as they
 * are taken, and single packs with a buy button. The offers are announced first but stay hidden
 * until the cards are opened, and their time is tied to that of the cards. The tests then tap, buy
 * and shift the clock, and compare stamina, gems or the words in a pack with what they expect.
 */
#include "OfferTest.h"
#include "PetCards.h"

using EndlessPayPetTest = OfferTest;

TEST_F(EndlessPayPetTest, WhatIsSoldBesideThePetCardsEndsWithThem) {
    TestStore store;
    Announce(128);
    Announce(126, 0, "1");
    Announce(127);
    EXPECT_FALSE(ButtonOf("endlessPayPet")) << "there are no cards";
    OpenPetCards(10 * 3600);
    TimedEvent::EachSecond();
    for (const char* button : {"endlessPayPet", "petPayOne", "petPayTwo"})
        EXPECT_TRUE(ButtonOf(button)) << button;
    Play(2);
    EXPECT_TRUE(DialogManager::IsOpen("EndlessPayPet") || DialogManager::IsOpen("PetPayTwo"));
    Quiet();
    EXPECT_EQ(TimedEvent::Of(128)->LeftTime(), TimedEvent::Of(1200)->LeftTime());

    ButtonOf("petPayOne")->Get<Button>()->Click();
    Play(1);
    // Read before the purchase, so the later sum covers both steps: 300 from the pack and 40 from
    // the two gifts.
    int stamina = player().tiLi;
    Buy(store, "PetPayOne/view/buyBtn", "pets", "event_surprise_pack_5.99");
    Play(1);
    EXPECT_EQ(player().tiLi, stamina + 300);
    EXPECT_FALSE(ButtonOf("petPayOne"));
    Close("NewGetRewardDlg");

    ButtonOf("endlessPayPet")->Get<Button>()->Click();
    Play(1);
    auto takeTwo = [] {
        for (int i = 0; i < 2; ++i) {
            // Place 0 is tapped both times; the wait after a tap lets the next gift take that
            // place.
            Scene::Find("EndlessPayPet/view/content")->ChildAt(0)->At<Button>("giftBtn").Click();
            Play(2);
        }
    };
    takeTwo();
    EXPECT_EQ(player().tiLi, stamina + 340) << "the second gift has moved up";
    Close("EndlessPayPet");

    Clock::Shift(10 * 3600);
    TimedEvent::EachSecond();
    for (const char* button : {"endlessPayPet", "petPayTwo"})
        EXPECT_FALSE(ButtonOf(button)) << button;

    Quiet();
    OpenPetCards();
    Announce(128);
    Quiet();
    stamina = player().tiLi;
    DialogManager::Call("OpenEndlessPayPetDlg");
    Play(1);
    takeTwo();
    EXPECT_EQ(player().tiLi, stamina + 40) << "the next chain begins anew";
}

TEST_F(EndlessPayPetTest, APackThatAnUpdateHasTakenAwayComesInGems) {
    RecordProperty("throws", "meant");
    TestStore store;
    const int gems = player().zuanShi;
    Purchases::Buy("event_surprise_pack_5.99", "petPack", "PetPayThree/0");
    store.Pay("gone", "p", "event_surprise_pack_5.99");
    Play(1);
    EXPECT_GT(player().zuanShi, gems);
}

TEST_F(EndlessPayPetTest, WhoseAlbumIsFullIsToldThatCardsWillBeDouble) {
    constexpr int kRareCards = 8238, kAllDouble = 8214;
    Announce(126, 0, "1");
    PetAlbum& album = OpenPetCards();
    TimedEvent::EachSecond();
    Quiet();
    for (int words : {kRareCards, kAllDouble}) {
        ButtonOf("petPayOne")->Get<Button>()->Click();
        Play(1);
        EXPECT_EQ(Scene::Find("PetPayOne")->At<Label>("view/words").GetText(), Texts::Of(words));
        Close("PetPayOne");
        // Fills the album after the first round, so that the second one meets a player who has
        // every card and must read the other text.
        for (const auto& page : album.run->leveldatas)
            for (int place = 0; place < page->total; ++place)
                if (PetCard card = page->CardAt(place); !album.run->CardHasGet(card))
                    page->AddCardToSaveList(card.index, card.star);
    }
}
