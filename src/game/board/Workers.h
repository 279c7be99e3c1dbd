#pragma once

#include <string>

#include "game/core/PlayInfo.h"

class Object;

// Who does the work that takes time on a board. Where players have no workers it is as it is here: somebody always finds
// the time, and nobody is missed.
class Workers {
public:
    virtual ~Workers() = default;
    virtual bool Exist() const { return false; }
    virtual bool AnyFree() const { return true; }
    // Who works on a cell; after a start the item there asks for him.
    virtual Rec<WorkerInfo> At(const std::string& /*cell*/) const { return nullptr; }
    virtual Rec<WorkerInfo> Send(const std::string& /*cell*/, int /*seconds*/) { return nullptr; }
    // His work is carried to another cell.
    virtual void Move(const Rec<WorkerInfo>& /*worker*/, const std::string& /*cell*/) {}
    virtual void Release(const Rec<WorkerInfo>& /*worker*/) {}

    // Whoever would be led to a thing that lacks one is told so at once, and shown who is done first. True when that is so.
    static bool AreMissedAt(Object* thing);
    // Who is seen at work on an item goes softly, also when that is gone in this very frame.
    static void Leave(Object* worker);
};
