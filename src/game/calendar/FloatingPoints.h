#pragma once

#include <memory>
#include <string>

#include "game/board/Floating.h"

// Points that float over the map until a tap takes them, also after the next start. A finger can push them aside. Whoever
// brings such a kind keeps its records.
class FloatingPoints : public Floating {
public:
    // Where it is, as it is saved
    static std::string Written(Vec3 place);
    // The map comes to it, and an arrow stands over it for a while.
    void LeadTo();
    void Clicked() override;

protected:
    // Makes one from its layout, at a saved place; none while the map isn't there, or when its record floats already.
    static Object* Float(const std::string& layout, const std::string& name, const std::string& place,
                         const std::shared_ptr<const void>& record);
    // Its record goes; false when it has gone before. Only then the points count.
    virtual bool Remove() = 0;
    virtual void Count() = 0;
    virtual void Moved(const std::string& place) = 0;

    void PutDown() override;

private:
    std::shared_ptr<const void> m_record;
};
