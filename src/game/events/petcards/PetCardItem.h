#pragma once

#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/draw/Plate.h"
#include "game/events/petcards/PetAlbum.h"

// A card, in the template "petcard": its piece of the page's picture, its name and its stars. One that is still missing is a
// hole through which one can guess it.
class PetCardItem : public Component {
public:
    void Show(const PetCard& card, bool held = true);
    const PetCard& Card() const { return m_card; }
    void ShowNewFlg(bool shown) { m_new->SetActive(shown); }
    void ShowScoreItem(int score);
    // It sticks on its page.
    void ShowJiaoDia() { m_tape->SetActive(m_held && m_card.index % 2 == 0); }
    // A wild card can take its place.
    void ShowExchange(bool shown) { m_exchange->SetActive(shown && !m_held); }
    void ClickExchangItem();

private:
    PetCard m_card;
    bool m_held = false;
    Ref<PlateImage> m_picture = Child("picture");
    Ref<Image> m_frame = Child("frame");
    Ref<Label> m_name = Child("name");
    Ref<Object> m_stars = Child("star"), m_tape = Child("jiaodai"), m_new = Child("newflag"), m_score = Child("scoreitem"),
                m_exchange = Child("exchangbtn");
};
