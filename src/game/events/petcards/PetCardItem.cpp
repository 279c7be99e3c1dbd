/*
 * Fills the card template: Show cuts the card's piece out of its page's shared picture and sets
 * its name, stars and frame. It also turns off all marks, so the methods that set them must be
 * called after it. The exchange button acts on the card that the last Show kept.
 */
#include "game/events/petcards/PetCardItem.h"

#include <map>

#include "engine/core/Strings.h"
#include "game/core/Texts.h"
#include "game/ui/DialogManager.h"

COMPONENT(PetCardItem, Component, ClickExchangItem);

// The cards of a page are pieces of one picture, which is there as long as one of them is.
static std::shared_ptr<Plate> PictureOf(const std::string& page) {
    static std::map<std::string, std::weak_ptr<Plate>> s_pages;
    // The map holds weak pointers only, so an entry can outlive its picture; lock then gives null
    // and a new Plate is made.
    std::shared_ptr<Plate> picture = s_pages[page].lock();
    if (!picture)
        s_pages[page] = picture = std::make_shared<Plate>([=] { return Plate::Read(page); });
    return picture;
}

void PetCardItem::Show(const PetCard& card, bool held) {
    constexpr int kColumns = 4, kRows = 2;
    const PetAlbum& album = PetAlbum::Instance();
    Rec<PetCardDecksConfig> page = album.GetCardDeck(card.page);
    if (!page)
        return;
    m_card = card;
    m_held = held;
    int place = album.run->GetPetCardLevelData(card.page)->PlaceOf(card);
    m_picture->SetPlate(PictureOf("albums/" + ToText(page->iconid)));
    // Places run along the rows, four to each: place 4 is column 0 of row 1, so its part starts at
    // (0, 0.5) and measures 0.25 by 0.5.
    m_picture->SetPart({float(place % kColumns) / kColumns, float(place / kColumns) / kRows, 1.f / kColumns, 1.f / kRows});
    m_picture->SetTint(Color().WithAlpha(held ? 1 : 0.25f));
    m_frame->SetPicture(held ? "petcards/frame" : "petcards/hole");
    m_name->SetText(Texts::Of(album.CodeOf(card)));
    for (int i = 0; i < m_stars->ChildCount(); ++i)
        m_stars->ChildAt(i)->SetActive(i < card.star);
    for (Object* mark : {&*m_tape, &*m_new, &*m_score, &*m_exchange})
        mark->SetActive(false);
}

void PetCardItem::ShowScoreItem(int score) {
    constexpr int kPoints = 8234;
    m_score->SetActive(true);
    m_score->At<Label>("num").SetText(Texts::Of(kPoints) + " +" + ToText(score));
}

void PetCardItem::ClickExchangItem() {
    if (!PetAlbum::Instance().Exchange(m_card))
        return;
    if (Object* detail = DialogManager::Call("OpenPetCardDetail", m_card))
        detail->Send("ShowTitle");
}
