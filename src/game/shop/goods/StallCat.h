#pragma once

#include "engine/core/Component.h"
#include "engine/core/Object.h"

// The shop's cat, who sleeps where something is sold out.
class StallCat : public Component {
public:
    void OnFirstFrame() override;
    // Somebody touches her: she looks up, and sleeps on.
    void ClickCat();
    // She comes up to the gap that has just become free.
    void Arrive();
    // There are new goods where she lies: she gets up and is away.
    void Leave();

private:
    void Wake(bool awake);

    Ref<Object> m_body = Child("body"), m_dreams = Child("dreams");
};
