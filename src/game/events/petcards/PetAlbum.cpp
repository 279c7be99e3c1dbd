/*
 * Runs the timed card album: it picks which album comes, draws the cards of waiting packs into it,
 * and turns full pages, the full album and points into rewards. Progress lives in the saved run,
 * while packs, wild cards and pets live in the data of PetSystemCtl, so drawing and exchanging
 * save both. Mend brings the pages in line with their table when the run is read, begun or
 * forgotten, and the other methods count on that. What the player does is saved before Changed
 * tells the dialog and the side buttons.
 */
#include "game/events/petcards/PetAlbum.h"

#include <algorithm>
#include <utility>

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/data/Json.h"
#include "game/calendar/ChooseRun.h"
#include "game/calendar/Turns.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/Models.h"
#include "game/core/Tables.h"
#include "game/core/Weighted.h"
#include "game/events/CardPacks.h"
#include "game/life/pets/CardPack.h"
#include "game/life/pets/PetSystemCtl.h"
#include "game/ui/DialogManager.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/Rewards.h"
#include "game/ui/SawEnough.h"
#include "game/ui/SideButtons.h"
#include "game/ui/TestCtl.h"

static KeyedTable s_albums("petActivityConfigs", &PetActivityConfig::actid, "petexcelconfig");
static Table<PetCardDecksConfig> s_pages("petCardDecksConfigs", "petexcelconfig");
static const bool s_model = Models::Add<PetAlbum>();

namespace {
// For rankings the cloud document also tells how many cards the player has, and how many points.
class CardCount : public DocumentMember {
public:
    CardCount(Place place, int (*count)(const PetGetActivityData& run)) : DocumentMember(std::move(place)), m_count(count) {}
    void WriteMember(JsonWriter& json, bool) const override {
        const auto& run = PetAlbum::Instance().run;
        if (run)
            json.Put(int64_t(m_count(*run)));
        else
            json.Null();
    }
    // Both numbers are worked out from the run when written, so what the document holds is passed
    // over and counts as read.
    bool ReadMember(JsonReader& json, bool) override {
        json.Skip();
        return true;
    }

private:
    int (*m_count)(const PetGetActivityData& run);
};
}
static const bool s_counts = Models::Register([] {
    static const CardCount held({112, "petcardnum"}, [](const PetGetActivityData& run) { return run.GetCurNum(); });
    static const CardCount score({113, "petcardscore"}, [](const PetGetActivityData& run) { return run.score; });
});

static PetSystemCtl& Pets() { return PetSystemCtl::Instance(); }

PetAlbum& PetAlbum::Instance() {
    static PetAlbum album;
    return album;
}

PetAlbum::PetAlbum()
    : TimedEvent({.order = 94, .ids = {kId}, .length = 30 * Clock::kDay, .window = 10 * Clock::kDay, .level = 9,
                  .mayBegin = [] { return Pets().PetSystemIsOpen(); }, .dialog = "OpenPetCardActvity", .popup = kId,
                  .story = 120203, .button = "petActivityBtn", .place = 12}) {
    run.onRead.Add(this, [this] { Mend(); });
    // m_sawEnd isn't saved and belongs to one player. Left standing, it would keep PayRest from
    // paying the next player's points.
    Hooks::playerChanged.Add(this, [this] { m_sawEnd = false; });
    Pets().petOfAlbum.Add(this, [this] { return IsOpen() ? GetActivityConfig()->petid : 0; });
    // For a player to whom the album is news, its dialog opens the packs itself at the end of its
    // InitUI.
    Pets().packsCame.Add(this, [this] { IsNews() ? TellFirst() : OpenPacks(); });
}

// Callers that use the result straight away need a run whose album is in the table.
Rec<PetActivityConfig> PetAlbum::GetActivityConfig() const { return s_albums.Find(run ? run->actid : 0); }

std::vector<Rec<PetCardDecksConfig>> PetAlbum::GetCurPetCardDecks() const {
    return s_pages.All([album = run ? run->actid : 0](const auto& row) { return row.activityid == album; });
}

Rec<PetCardDecksConfig> PetAlbum::GetCardDeck(int page) const {
    return First(GetCurPetCardDecks(), [=](const auto& row) { return row->carddecksid == page; });
}

// Album 2, page 3, star 4 and index 5 give 2346. The index counts from 0 and has one digit, so it
// may go up to 8. Needs a run.
int PetAlbum::CodeOf(const PetCard& card) const { return run->actid * 1000 + card.page * 100 + card.star * 10 + card.index + 1; }

// A run

// Albums whose pet has moved in already come only when all have.
int PetAlbum::GetOpenId() const {
    std::vector<int> albums;
    for (const auto& row : s_albums.Rows())
        albums.push_back(row->actid);
    auto next = [&](auto isDone) {
        return NextTurn(Pets().Record().openTimes, albums, &OpenTimesInfo::id, &OpenTimesInfo::opentimes, isDone);
    };
    // The test also writes: it marks albums whose pet the player owns as complete in the saved
    // record, which is why the data is saved below.
    Rec<OpenTimesInfo> album = next([](OpenTimesInfo& known) {
        known.complete |= Pets().data->Owns(s_albums.Find(known.id)->petid);
        return known.complete;
    });
    // When all are complete, nothing counts as done in this second round, so the albums take turns
    // again.
    if (!album)
        album = next([](const OpenTimesInfo&) { return false; });
    Pets().data.Save();
    return album->id;
}

void PetAlbum::Begin(int64_t start, const ActivityServerInfo&) {
    run = std::make_shared<PetGetActivityData>(
        PetGetActivityData{.pactid = kId, .actid = GetOpenId(), .opentime = start, .lasttime = int(Length())});
    // Noted at the start, because TakeAlbum adds the pet itself; asked later, ownership could no
    // longer tell which reward AlbumGift has to choose.
    run->pethasget = Pets().data->Owns(GetActivityConfig()->petid);
    Mend();
    run.Save();
    m_sawEnd = false;
}

void PetAlbum::MoveStart(int64_t now) {
    run->opentime = now;
    run.Save();
}

// Without an album that is known here, an empty record stands for the one that waits.
static void GoOn(PetAlbum& album) {
    // An album number of 0 marks the empty record, which ChooseRun has to see as no run at all.
    Rec<PetGetActivityData> now = album.run;
    if (!now->actid)
        now = nullptr;
    const bool changes = ChooseRun(album.run, now, &PetGetActivityData::opentime, [&](const auto&) { return album.GetPlan().length; },
                                   [](const auto& run) { return bool(s_albums.Find(run.actid)); });
    // The run is never left null here, so Mend and Forget can go on using it after this call.
    album.run = now ? now : std::make_shared<PetGetActivityData>();
    if (changes)
        album.run.Save();
}

// The key holds the album's number, such as pages7 for album 7, so pages of different albums don't
// mix.
static Unseen UnseenPages(Saved<Rec<PetGetActivityData>>& run) { return Unseen(run, "pages" + ToText(run->actid)); }

// The pages as their table has them, with all that the player has of them.
void PetAlbum::Mend() {
    if (!run)
        return;
    GoOn(*this);
    // Has to come before the rebuild below, which carries over just the pages that the table
    // lists.
    UnseenPages(run).Sort(run->leveldatas, [this](const auto& page) { return bool(GetCardDeck(page->levelid)); });
    std::vector<Rec<PetCardLevelData>> pages;
    // The pages end up in the table's order; one that the run lacks starts empty, and the others
    // keep their cards.
    for (const auto& row : GetCurPetCardDecks()) {
        Rec<PetCardLevelData> page = run->GetPetCardLevelData(row->carddecksid);
        if (!page)
            page = std::make_shared<PetCardLevelData>();
        page->Mend(*row);
        pages.push_back(page);
    }
    run->leveldatas = std::move(pages);
}

bool PetAlbum::HasReward() const {
    // The last case is for an album whose time is up while the points still buy the cheapest ware.
    return HasRun() && (run->HasGetLevelRewards() || run->HasGetTotalReward() || (LeftTime() == 0 && run->score >= kLeastPrice));
}

void PetAlbum::Forget() {
    // Has to come before actid is cleared, as the key of these pages is made from it.
    UnseenPages(run).Keep<Rec<PetCardLevelData>>({});
    run->actid = 0;
    Mend();
    // Mend has just let GoOn look for a run to go on with. If there is still no album, and no runs
    // are kept aside either, the record has nothing left to hold.
    if (!run->actid && Unseen(run, "runs").Kept<Rec<PetGetActivityData>>().empty())
        run.OnNeverMet();
    else
        run.Save();
}

void PetAlbum::Changed() {
    EventManager::dispatchEvent(EventType::UPDATEPETACTIVITYPANEL);
    SideButtons::Update();
}

// Packs

constexpr int kPacksWait = 1201;  // popup
static const bool s_later = PopupQueue::AddOpener(kPacksWait, [](const DlgInfo&) {
    PetAlbum::Instance().OpenPacks();
    return Scene::Find("PetCardGetDlg");
});

bool PetAlbum::AnyPack() const { return HasRun() && Pets().data && !Pets().data->packs.empty(); }

// Those that come by themselves when the player has just come wait until they play, and so do those that an event leaves. What
// else they claim or buy in a dialog is their own act.
void PetAlbum::OpenPacks() {
    if (!AnyPack())
        return;
    // A covered map lets the packs open at once, except while an ended event is being settled.
    if (SawEnough() && (SettlesWhatEnded() || !PopupQueue::MapCovered()))
        return AskForPacks();
    DialogManager::Call("OpenGetPetCardDlg", DrawPacks());
}

// Nothing is drawn yet: the packs stay in the saved list until the queue comes back to OpenPacks
// through the opener above.
void PetAlbum::AskForPacks() { PopupQueue::AskFor({kPacksWait, 0}, PopupQueue::kOver); }

// Whoever hasn't heard of the album yet is told of it, and finds them inside.
void PetAlbum::TellFirst() {
    if (AnyPack())
        ShowNow();
}

void PetAlbum::BoardStands() {
    if (AnyPack() && !IsNews())
        AskForPacks();
}

void PetAlbum::Ending() {
    // The drawn cards are dropped here because nothing is to be shown; they are in the run by
    // then, and doubles have brought their points.
    if (AnyPack())
        DrawPacks();
}

std::vector<DrawnPack> PetAlbum::DrawPacks() {
    std::vector<DrawnPack> packs;
    // The list is emptied in one go, so a pack added by whoever hears CardPacks::opened lands in
    // the new list and not in the one being walked.
    for (int saved : std::exchange(Pets().data->packs, {})) {
        // A number outside the known packs is moved to the nearest one, so a saved pack still
        // gives cards.
        int pack = std::clamp<int>(saved, PetSystemCtl::FirstPack, PetSystemCtl::LastPack);
        packs.push_back({pack, OpenCardPackage(pack)});
        CardPacks::opened(pack);
    }
    Pets().data.Save();
    run.Save();
    Changed();
    return packs;
}

// Writes the cards into the run but doesn't save it; DrawPacks does so once, after the last pack.
std::vector<DrawnCard> PetAlbum::OpenCardPackage(int pack) {
    const CardPack& inside = CardPack::Of(pack);
    // The first card has the pack's own grade for sure, the others get their stars by weight.
    // PickPlace counts from 0, so place 0 means one star.
    std::vector<DrawnCard> cards{RandomStar(inside.Grade())};
    for (int i = 0; i < inside.ByChance(); ++i)
        cards.push_back(RandomStar(int(Weighted::PickPlace(inside.Weights())) + 1));
    return cards;
}

DrawnCard PetAlbum::RandomStar(int star) {
    auto pages = run->GetRandomList(star);
    Rec<PetCardLevelData> page = pages.at(size_t(Random::Range(0, int(pages.size()))));
    // The page is chosen before the card, so the odds depend on the page: with 2 cards of this
    // star on it each has one half, with 4 one quarter.
    int index = Random::Range(0, page->starnums[size_t(star - 1)]);
    bool again = page->GetCardIsComplete(index, star);
    // A double with five stars brings 8 points, one with a single star brings 1.
    if (again)
        run->score += kScoreOf[star - 1];
    else
        page->AddCardToSaveList(index, star);
    return {{page->levelid, star, index}, again};
}

bool PetAlbum::Exchange(const PetCard& card) {
    Rec<PetCardLevelData> page = run ? run->GetPetCardLevelData(card.page) : nullptr;
    // Everything is checked before the wild card is spent, so a refusal changes nothing.
    if (!IsOpen() || !page || page->GetCardIsComplete(card.index, card.star) || Pets().Record().wannnengka < 1)
        return false;
    --Pets().data->wannnengka;
    page->AddCardToSaveList(card.index, card.star);
    Pets().data.Save();
    run.Save();
    Changed();
    return true;
}

void PetAlbum::LookedAt(const std::vector<int>& pages) {
    if (!run)
        return;
    for (int page : pages)
        if (auto known = run->GetPetCardLevelData(page))
            known->RemoveNewStarIndex();
    run.Save();
}

// What it gives

std::vector<ItemReawrdInfo> PetAlbum::TakePage(int page) {
    Rec<PetCardLevelData> full = run ? run->GetPetCardLevelData(page) : nullptr;
    if (!full || full->isreard != PetCardLevelData::unClaimed)
        return {};
    // Marked and saved before the gifts are handed back, so a second call finds the page claimed
    // and gets an empty list.
    full->isreard = PetCardLevelData::Claimed;
    run.Save();
    Changed();
    return Rewards::Read(GetCardDeck(page)->rewardlist);
}

std::vector<ItemReawrdInfo> PetAlbum::AlbumGift() const {
    return Rewards::Read(run->pethasget ? GetActivityConfig()->reward2 : GetActivityConfig()->reward1);
}

std::vector<ItemReawrdInfo> PetAlbum::TakeAlbum() {
    if (!run || !run->HasGetTotalReward())
        return {};
    run->getallrewards = true;
    run.Save();
    Pets().AddPet(GetActivityConfig()->petid);
    Changed();
    return AlbumGift();
}

const std::vector<PetAlbum::Ware>& PetAlbum::Wares() {
    // The costs have to rise from row to row, as PayRest walks them from the back, and the first
    // one has to match kLeastPrice.
    static const std::vector<Ware> wares{
        {50, {{ItemIds::kStamina, 40}}, {{ItemIds::kStamina, 40}}},
        {100, {{ItemIds::kStamina, 10}, {12011, 1}}, {{ItemIds::kStamina, 80}}},
        {200, {{ItemIds::kStamina, 20}, {12012, 1}}, {{ItemIds::kStamina, 100}, {ItemIds::kCoins, 100}}},
        {400, {{ItemIds::kStamina, 50}, {12013, 1}}, {{ItemIds::kStamina, 150}, {ItemIds::kCoins, 300}}},
        {600, {{ItemIds::kStamina, 100}, {12014, 1}}, {{ItemIds::kStamina, 200}, {ItemIds::kCoins, 500}}},
        {1200, {{ItemIds::kStamina, 200}, {12015, 1}}, {{ItemIds::kStamina, 300}, {ItemIds::kGems, 100}}}};
    return wares;
}

bool PetAlbum::Pay(const Ware& ware) {
    if (!run || run->score < ware.cost)
        return false;
    run->score -= ware.cost;
    run.Save();
    Changed();
    return true;
}

// Whoever wasn't there gets the best that their points would have bought.
void PetAlbum::PayRest() {
    // What the player has already taken comes back as an empty list, so it isn't given twice.
    Rewards::Give(TakeAlbum());
    for (const auto& page : run->leveldatas)
        Rewards::Give(TakePage(page->levelid));
    // From the dearest ware down: 750 points buy one for 600, one for 100 and one for 50. Whoever
    // saw the end could choose for themselves, so their points buy nothing here.
    for (auto ware = Wares().rbegin(); ware != Wares().rend() && !m_sawEnd; ++ware) {
        // A score below zero counts as zero, or it would give negative amounts.
        int times = std::max(0, run->score) / ware->cost;
        run->score -= times * ware->cost;
        for (const auto& [id, count] : ware->later)
            Rewards::Give({{id, count * times}});
    }
}

static const bool s_row = TestCtl::Add(9, {"itemIcon/12011", "+1000", [](const std::string& typed) {
    PetAlbum& album = PetAlbum::Instance();
    if (!album.HasRun())
        return false;
    // A typed 500 still adds 1000, while 3000 adds 3000.
    album.run->score += std::max(1000, TestCtl::Amount(typed, 0));
    album.run.Save();
    SideButtons::Update();
    return true;
}});
