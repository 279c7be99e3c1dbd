#include "game/ui/LastWord.h"

#include <utility>

COMPONENT(LastWord, Component, ClickStay);

void LastWord::Leave(BaseDialog& offer) {
    if (!std::exchange(m_hasAsked, true))
        Owner().SetActive(true);
    else if (!Owner().Active())
        offer.CloseAction();
}
