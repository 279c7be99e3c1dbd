#pragma once

#include "engine/widgets/RecyclingList.h"
#include "game/calendar/Trail.h"

// A trail in a dialog, in the template "trail". The player's own face stands on the step that comes next.
class TrailView : public Component {
public:
    void Show(Trail& trail);
    void Refresh();

private:
    void Fill(int index, Object& cell) const;

    Trail* m_trail = nullptr;
    size_t m_next = 0;
    Ref<RecyclingList> m_list = Child("list");
};
