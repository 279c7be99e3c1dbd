// Whatever stands in the records of a player who has everything: the game begins, and all that is on the screen opens.
#include <cstdlib>

#include "RichPlayer.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/widgets/Button.h"
#include "tests/game/Spoiler.h"

namespace {
// The intact records are kept in sound, and each Begin spoils copies of them, so the damage of one
// round doesn't pile up in the next.
class DamageTest : public RichPlayer, protected Spoiler {
protected:
    void SetUp() override {
        RichPlayer::SetUp();
        for (SaveSlot* slot : SaveSlot::All())
            sound[slot->Key()] = Store::Text(slot->Key());
    }
    static void LookAtEverything() {
        for (TimedEvent* event : TimedEvent::All()) {
            event->Open();
            Frames(3);
            CloseAll();
        }
        ClickAll(*Scene::Find("Canvas/PrefabmainPanel"));
    }
    static void ClickAll(Object& display) {
        std::vector<Button*> buttons;
        Gather(display, buttons);
        // A click may destroy buttons that are still to come. The refs turn false then, where the
        // plain pointers from Gather would lead nowhere.
        for (const Ref<Button>& button : std::vector<Ref<Button>>(buttons.begin(), buttons.end()))
            if (button) {
                button->Click();
                Frames(3);
                CloseAll();
            }
    }
    static void Gather(Object& part, std::vector<Button*>& buttons) {
        if (auto button = part.Get<Button>())
            buttons.push_back(button);
        for (Object* child : part.Children())
            if (child->Active())
                Gather(*child, buttons);
    }
    static void CloseAll() {
        for (Object* part : Scene::Find("Canvas")->Children())
            if (part->Name() != "PrefabmainPanel" && part->Name() != "ui")
                part->Destroy();
    }
    static void TapAround() {
        auto items = Scene::Find("itemParent")->Children();
        for (const Ref<Object>& item : std::vector<Ref<Object>>(items.begin(), items.end()))
            if (item && Random::Range(0, 12) == 0) {
                item->Send("ClickPrefaItem");
                Frames(2);
                CloseAll();
            }
    }
    // Choices that stand in the store by themselves, and lead into tables
    static void SpoilChoices(int oneIn) {
        // Numbers go to the keys of this list and texts to those of the next, so each keeps its
        // kind of value and only the content is odd. With oneIn at 1 every key is hit.
        for (const char* key : {"reduceBuildBuyType", "fastFarmingBuyType", "enchantedPixiesBuyType", "threeChoseOneType", "growthFundGetNum",
                                "arenaLevel", "orderSpeedState", "storyId", "taskId", "buyDiamondActId", "lotteryDrawline", "bxjt", "mbjt"})
            if (Random::Range(0, oneIn) == 0)
                Store::SetInt(key, int(Number()));
        for (const char* key : {"HelpDropSaveInfo", "lockyunpay", "finishNowPaid", "landTiliBagType", "storiesDue", "owedPasses"})
            if (Random::Range(0, oneIn) == 0)
                Store::SetText(key, Words());
    }
    // Spoils one record in so many, and plays on.
    void Begin(int records, int values) {
        SpoilChoices(records);
        // A zero from Range spoils the record, anything else puts the sound text back. All this
        // comes before Enter, so that the game starts from the spoiled store.
        for (const auto& [key, text] : sound)
            Store::SetText(key, Random::Range(0, records) ? text : Spoil(text, values));
        Enter();
        LookAtEverything();
        TapAround();
        // A day passes, and a little more than a second is played so that the checks of each
        // second meet the new day.
        Clock::Shift(86400);
        Play(1.1f);
        CloseAll();
        VisitIsland();
        ClickAll(*Scene::Find("Canvas/ui"));
        TapAround();
    }
    std::map<std::string, std::string> sound;
};
}

// With SEED=NUMBER one beginning alone, with ROUNDS=NUMBER so many.
TEST_F(DamageTest, WhateverARecordHoldsTheGameGoesOn) {
    const char *seed = std::getenv("SEED"), *rounds = std::getenv("ROUNDS");
    // SEED wins over ROUNDS: SEED=7 plays round 7 alone, ROUNDS=30 plays 1 to 30, and with neither
    // it is 1 to 12.
    int first = seed ? std::atoi(seed) : 1, last = seed ? first : rounds ? std::atoi(rounds) : 12;
    for (int round = first; round <= last; ++round) {
        SCOPED_TRACE(round);
        // The round is the seed, so the number in a failure's trace can be given as SEED to play
        // that round alone.
        Random::Seed(unsigned(round));
        int warnings = WarningCount();
        // The mixture changes with the round: round 7 spoils about one record in 8, while round 12
        // spoils every one, both with 3 for the values.
        Begin(1 + round % 12, 1 + round % 5);
        EXPECT_EQ(WarningCount(), warnings);
    }
}
