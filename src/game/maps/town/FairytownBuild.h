#pragma once

#include "engine/core/Component.h"
#include "engine/core/Object.h"

// The mark on a house that isn't built yet: the button that builds it, the thing that it still waits for, or a lock as long as
// the one before it is missing.
class FairytownBuild : public Component {
public:
    enum State { Locked, Buildable, Waiting };

    void UpdateBuild(int areaId, int partId);
    void ClickMark();

    State Now() const { return m_state; }

private:
    void Explain() const;
    Task SayLater();

    int m_areaId = 0, m_partId = 0;
    State m_state = Locked;
    TaskRef m_saying;
    Ref<Object> m_qipao = Child("qipao");
};
