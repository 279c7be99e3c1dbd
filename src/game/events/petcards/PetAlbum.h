#pragma once

#include "game/calendar/TimedEvent.h"
#include "game/events/petcards/PetGetActivityData.h"

// One card out of a pack. One that the player had already brought points.
struct DrawnCard {
    PetCard card;
    bool again = false;
};
struct DrawnPack {
    int pack = 0;
    std::vector<DrawnCard> cards;
};

// For thirty days the packs of cards that players win fill an album, and a full one brings its pet. Whatever is drawn, bought
// or taken here is the player's, and saved, before anything of it is shown.
class PetAlbum : public TimedEvent {
public:
    static PetAlbum& Instance();
    static constexpr int kId = 1200;
    static constexpr int kScoreOf[] = {1, 2, 3, 5, 8};  // for a double card, by its stars
    static constexpr int kLeastPrice = 50;              // in the score shop

    Saved<Rec<PetGetActivityData>> run{"petGetActivityData", WhenMissing::Skip, {94, "petGetActivityData"}};
    Rec<PetActivityConfig> GetActivityConfig() const;
    std::vector<Rec<PetCardDecksConfig>> GetCurPetCardDecks() const;
    Rec<PetCardDecksConfig> GetCardDeck(int page) const;
    // Under this number stands the card's name.
    int CodeOf(const PetCard& card) const;

    bool HasReward() const override;

    // Draws the cards of all packs that wait, and shows them.
    void OpenPacks();
    std::vector<DrawnCard> OpenCardPackage(int pack);
    // A wild card becomes one that is missing. False when there is none, or nothing missing there.
    bool Exchange(const PetCard& card);
    void LookedAt(const std::vector<int>& pages);
    // What a full page gives, and the full album, whose pet moves in with that; nothing where nothing waits. The caller hands
    // it over at once.
    std::vector<ItemReawrdInfo> TakePage(int page);
    std::vector<ItemReawrdInfo> TakeAlbum();
    // What a full album gives beside the pet
    std::vector<ItemReawrdInfo> AlbumGift() const;

    // What points buy; other goods when the album is over.
    struct Ware {
        int cost;
        std::vector<ItemReawrdInfo> goods, later;
    };
    static const std::vector<Ware>& Wares();
    const std::vector<ItemReawrdInfo>& GoodsOf(const Ware& ware) const { return IsOpen() ? ware.goods : ware.later; }
    // False when there are too few points.
    bool Pay(const Ware& ware);
    // The player has seen how it ended, and could still buy.
    void SawEnd() { m_sawEnd = true; }

protected:
    int64_t OpenTime() const override { return run && run->actid ? run->opentime : 0; }
    void MoveStart(int64_t now) override;
    void Begin(int64_t start, const ActivityServerInfo& entry) override;
    void BoardStands() override;
    // Packs that still wait belong to this album.
    void Ending() override;
    void PayRest() override;
    void Forget() override;

private:
    PetAlbum();
    int GetOpenId() const;
    bool AnyPack() const;
    static void AskForPacks();
    void TellFirst();
    std::vector<DrawnPack> DrawPacks();
    DrawnCard RandomStar(int star);
    void Mend();
    static void Changed();

    bool m_sawEnd = false;
};
