#pragma once

#include <deque>
#include <functional>

#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "game/ui/DlgInfo.h"

// What wants to show itself over a map comes one after another, when nothing else covers it. The next one's turn comes
// as soon as the object that the last opener made is gone, however it went; an opener that made none holds up nobody.
class PopupQueue : public Component {
public:
    using Opener = std::function<Object*(const DlgInfo&)>;
    // Whoever owns a popup adds its opener, by the popup's number.
    static bool AddOpener(int dlgId, Opener opener);

    // One that waits already doesn't wait twice.
    void AddDlgToList(const DlgInfo& info);

private:
    Task OpenNext();
    bool Covered() const;

    std::deque<DlgInfo> m_dlgList;
    Ref<Object> m_current;
    TaskRef m_opening;
};
