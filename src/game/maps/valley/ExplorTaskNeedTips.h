#pragma once

#include "engine/core/Object.h"
#include "game/maps/valley/ExplorTables.h"

// The family of the find that a task wants, beside that task: in colour as far as the player has had it. Its button leads to
// where there is more. It goes by itself.
class ExplorTaskNeedTips : public Component {
public:
    // There is one at a time; a second tap on the task puts it away.
    static void Toggle(Object& task, Rec<ExplorTaskConfig> row);
    static void Close();

    void ClickSearchBtn();

private:
    void ShowFamily();

    Rec<ExplorTaskConfig> m_row;
    static inline Ref<Object> s_open;
};
