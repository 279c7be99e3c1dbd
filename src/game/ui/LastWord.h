#pragma once

#include "game/ui/BaseDialog.h"

// Asks whoever leaves an offer once more. Who has been asked is let go.
class LastWord : public Component {
public:
    void Leave(BaseDialog& offer);
    void ClickStay() { Owner().SetActive(false); }

private:
    double m_asked = -1;  // when
};
