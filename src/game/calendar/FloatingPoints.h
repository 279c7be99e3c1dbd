#pragma once

#include <string>

#include "game/board/Floating.h"

// Points that float over the map until a tap takes them, also after the next start. A finger can push them aside. Whoever
// brings such a kind keeps its records.
class FloatingPoints : public Floating {
public:
    // Where it is, as it is saved
    static std::string Written(Vec3 place);

protected:
    // Makes one from its layout, at a saved place; none while the map isn't there.
    static Object* Float(const std::string& layout, const std::string& name, const std::string& place);
    // Its record goes, and the points count.
    virtual void Take() = 0;
    virtual void Moved(const std::string& place) = 0;

    void Clicked() override;
    void PutDown() override;
};
