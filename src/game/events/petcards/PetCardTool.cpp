// For whoever balances the album: packs are opened into decks that nobody owns, until all are full. No screen of the game leads
// here; a script does with "open PetCardTool".

#include "engine/core/Object.h"
#include "engine/core/Random.h"
#include "engine/core/Strings.h"
#include "engine/draw/Label.h"
#include "game/events/petcards/PetGetActivityData.h"

namespace {
// Simulates opening packs on nine made-up decks and counts what falls. ClickResetBnt builds the
// decks and runs at creation, so they are there before the first draw. ClickChouJiang opens a pack
// of one grade: one sure card, then more whose stars GetRandomStar draws from that grade's
// chances. RandomStar puts each card into a deck allowed by GetRandomList, or notes a duplicate.
class PetCardTool : public Component {
public:
    void OnCreate() override { ClickResetBnt(); }
    void ClickChouJiang(int index);
    void ClickResetBnt();

    std::string prostar1, prostar2, prostar3, prostar4, prostar5;  // chances of each star, for each grade of packs

private:
    int GetRandomStar(int index) const;
    void RandomStar(int star);
    void Show(const std::string& path, const std::string& text) const { At<Label>(path).SetText(text); }

    PetGetActivityData m_decks;
    int m_opened[5] = {};
};
}
COMPONENT(PetCardTool, Component, ClickChouJiang, ClickResetBnt);
SETTINGS(PetCardTool, prostar1, prostar2, prostar3, prostar4, prostar5);

// One row for each deck, with its number of cards from one to five stars. Each row must add up to
// the total of 8 set below, or the deck would count as full too early or never.
static constexpr int kStarNums[][5] = {{5, 3, 0, 0, 0}, {4, 3, 1, 0, 0}, {3, 3, 1, 1, 0}, {3, 2, 2, 1, 0}, {2, 2, 2, 1, 1},
                                       {1, 2, 2, 2, 1}, {0, 1, 2, 3, 2}, {0, 0, 2, 3, 3}, {0, 0, 2, 2, 4}};

void PetCardTool::ClickResetBnt() {
    m_decks.leveldatas.clear();
    for (const auto& nums : kStarNums) {
        auto deck = std::make_shared<PetCardLevelData>();
        // Taken before the deck is added, so the ids run from 1 to 9.
        deck->levelid = int(m_decks.leveldatas.size()) + 1;
        deck->starnums.assign(std::begin(nums), std::end(nums));
        deck->total = 8;
        m_decks.leveldatas.push_back(deck);
        for (Object* star : Owner().Find("kazu/zu_" + ToText(deck->levelid))->Children())
            star->Get<Label>()->SetText("0");
    }
    for (int i = 0; i < 5; ++i) {
        m_opened[i] = 0;
        Show("btn/btn" + ToText(i + 1) + "/numtf", "0");
    }
    Show("detailtf", "");
}

int PetCardTool::GetRandomStar(int index) const {
    const std::string* lists[] = {&prostar1, &prostar2, &prostar3, &prostar4, &prostar5};
    float drawn = Random::Range(0.f, 1.f), sum = 0;
    int star = 1;
    // Adds up the chances until they exceed the draw: with 0.5,0.3,0.2 and a draw of 0.6, the sums
    // 0.5 and 0.8 give two stars. If they never exceed it, the result is five.
    for (const std::string& chance : Split(*lists[index], ',')) {
        if ((sum += float(ToDouble(chance))) > drawn)
            return star;
        ++star;
    }
    return 5;
}

void PetCardTool::ClickChouJiang(int index) {
    static constexpr int kMore[] = {1, 1, 2, 3, 4};
    if (m_decks.AllComplete())
        return Show("detailtf", "所有卡组都已经满");
    // RandomStar appends to this text, so it is emptied for each pack.
    Show("detailtf", "");
    Show("btn/btn" + ToText(index + 1) + "/numtf", ToText(++m_opened[index]));
    // The sure card has index + 1 stars: grade 0 gives one star and one more card, grade 4 five
    // stars and four more.
    RandomStar(index + 1);
    for (int i = 0; i < kMore[index]; ++i)
        RandomStar(GetRandomStar(index));
}

void PetCardTool::RandomStar(int star) {
    auto decks = m_decks.GetRandomList(star);
    PetCardLevelData& deck = *decks.at(size_t(Random::Range(0, int(decks.size()))));
    // Never drawn from an empty range, since GetRandomList leaves out decks without cards of this
    // star.
    int index = Random::Range(0, deck.starnums[size_t(star - 1)]);
    std::string told = At<Label>("detailtf").GetText();
    if (deck.GetCardIsComplete(index, star)) {
        Show("detailtf", told + "/随机到重复");
    } else {
        deck.AddCardToSaveList(index, star);
        Show("detailtf", told + "/活动卡牌" + ToText(index));
    }
    Owner().Find("kazu/zu_" + ToText(deck.levelid))->ChildAt(star - 1)->Get<Label>()->SetText(
        "卡组" + ToText(deck.levelid) + "_" + ToText(star) + "星：" + ToText(int(deck.GetSaveStarList(star).size())));
}
