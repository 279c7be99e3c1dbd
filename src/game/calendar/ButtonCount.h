#pragma once

// An event that shows a number in the corner of its button: what one holds, or one's place.
struct ButtonCount {
    virtual ~ButtonCount() = default;
    virtual int Counted() = 0;
};
