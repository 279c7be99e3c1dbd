#pragma once

#include "engine/core/Component.h"
#include "engine/core/Object.h"

class BaseItem;

// A small disc at the edge of the view: a thing lands out of sight, and has flown that way. A tap on it leads there.
class ItemWent : public Component {
public:
    // Nothing happens where one sees it land, or where a neighbour has told already.
    static void Tell(const BaseItem& item, Vec3 end);
    void OnUpdate() override;
    void ClickDisc();

private:
    Ref<Object> m_thing;
    Vec3 m_end;
    Vec2 m_edge;  // where it would hang if nothing else were there
    bool m_goes = false;
};
