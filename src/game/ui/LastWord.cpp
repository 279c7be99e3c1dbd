#include "game/ui/LastWord.h"

#include "engine/core/Clock.h"

COMPONENT(LastWord, Component, ClickStay);

// The same finger, beside the question that it has called, leads back to the offer, as the question's cross does.
void LastWord::Leave(BaseDialog& offer) {
    constexpr double kSeen = 0.5;
    if (m_asked < 0) {
        m_asked = Clock::Time();
        Owner().SetActive(true);
    } else if (!Owner().Active()) {
        offer.CloseAction();
    } else if (Clock::Time() - m_asked > kSeen) {
        ClickStay();
    }
}
