#pragma once

#include <vector>

#include "engine/core/Object.h"

// Progress that shows in the thing itself. Its children named by a number are that part, from 1 on, and by their `tag`
//     colour   grey until it is done; also without a tag
//     light    comes to light when it is done
//     before   is gone then
//     level    fills from below
//     rise     goes up by this picture's height
// Whatever has another name is always there. What has just been done leaps.
class ProgressPicture : public Component {
public:
    // How much of each part is done, from 0 to 1
    void Show(const std::vector<float>& parts);
    // Parts that are done one after another, and how much of the next: 2.5
    void Show(float done);

private:
    void ShowPart(Object& part, float done, bool leaps) const;

    std::vector<float> m_shown;
};
