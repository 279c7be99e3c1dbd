#pragma once

#include <string>

#include "game/board/BaseItem.h"

// While a story tells of something that stands on the main map, that stands out before the dark land, clear of the words.
class ToldThing : public Component {
public:
    // Where there are several such things, the one nearest to the middle of the screen; nothing happens without any.
    static void Show(Object& dialog, const std::string& itemId);

    void OnDestroy() override;

private:
    void Light(BaseItem& thing);

    Ref<BaseItem> m_thing;
    Ref<Object> m_display;  // of the map, which steps aside
};
