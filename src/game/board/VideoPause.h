#pragma once

// After a video that has shortened some work the next one has to wait. A map without such a pause has this one.
class VideoPause {
public:
    virtual ~VideoPause() = default;
    virtual bool IsOver() const { return true; }
    virtual void Begin() {}
};
