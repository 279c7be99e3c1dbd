#pragma once

// While one of these lives, what is shown or changes takes the place of something that was seen. All of it is drawn in the next
// frame: a gap would be seen, too.
class InPlace {
public:
    InPlace() { ++s_count; }
    InPlace(const InPlace&) = delete;
    ~InPlace() { --s_count; }
    static bool Now() { return s_count > 0; }

private:
    static inline int s_count = 0;
};
