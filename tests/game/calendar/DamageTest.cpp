// Whatever stands in the records of a player who has everything: the game begins, and all that is on the screen opens.
#include <climits>
#include <cstdlib>

#include "RichPlayer.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/data/Json.h"
#include "engine/widgets/Button.h"

namespace {
class DamageTest : public RichPlayer {
protected:
    void SetUp() override {
        RichPlayer::SetUp();
        for (SaveSlot* slot : SaveSlot::All())
            sound[slot->Key()] = Store::Text(slot->Key());
    }
    // One value in so many becomes another that could stand there, and some lists lose their end.
    static std::string Spoil(const std::string& record, int oneIn) {
        JsonReader from(record);
        JsonWriter to;
        std::vector<bool> cut;
        for (; from.Peek() != JsonReader::End; from.Next()) {
            bool spoils = Random::Range(0, oneIn) == 0;
            if (!cut.empty() && cut.back() && from.Peek() != JsonReader::EndArray) {
                while (from.Peek() != JsonReader::EndArray)
                    from.Skip();
            }
            switch (from.Peek()) {
                case JsonReader::Null: to.Null(); break;
                case JsonReader::Bool: to.Put(spoils != from.ToBool()); break;
                case JsonReader::Int: to.Put(spoils ? Number() : from.ToInt()); break;
                case JsonReader::Real: to.Put(spoils ? double(Number()) : from.ToReal()); break;
                case JsonReader::Key: to.Key(from.ToString()); break;
                case JsonReader::BeginObject: to.BeginObject(), cut.push_back(false); break;
                case JsonReader::EndObject: to.EndObject(), cut.pop_back(); break;
                case JsonReader::BeginArray: to.BeginArray(), cut.push_back(spoils); break;
                case JsonReader::EndArray: to.EndArray(), cut.pop_back(); break;
                default: to.Put(spoils ? Words() : from.ToString());
            }
        }
        return to.Text();
    }
    static int64_t Number() {
        constexpr int64_t kNumbers[] = {-1, 0, 1, 4, 7, 25, 1720, 99999, INT_MAX, INT_MIN};
        return kNumbers[Random::Range(0, int(std::size(kNumbers)))];
    }
    static std::string Words() {
        const char* kWords[] = {"", "0", "7", "-1", "99999", "1720", "3,4", ",;,", "a,b;c", "9999,-9999,0"};
        return kWords[Random::Range(0, int(std::size(kWords)))];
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
        for (const auto& [key, text] : sound)
            Store::SetText(key, Random::Range(0, records) ? text : Spoil(text, values));
        Enter();
        LookAtEverything();
        TapAround();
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
    int first = seed ? std::atoi(seed) : 1, last = seed ? first : rounds ? std::atoi(rounds) : 12;
    for (int round = first; round <= last; ++round) {
        SCOPED_TRACE(round);
        Random::Seed(unsigned(round));
        int warnings = WarningCount();
        Begin(1 + round % 12, 1 + round % 5);
        EXPECT_EQ(WarningCount(), warnings);
    }
}
