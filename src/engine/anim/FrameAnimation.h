#pragma once

#include <string>
#include <vector>

#include "engine/core/Component.h"

// Shows pictures in turn on the image or sprite beside it.
class FrameAnimation : public Component {
public:
    void OnShow() override;
    void OnUpdate() override;

    // "NAME#0", "NAME#1" … as far as they exist.
    void SetPictures(const std::string& name);
    void SetFrames(std::vector<std::string> pictures);

    float perSecond = 12;
    bool loop = true;

private:
    void Put(size_t frame);

    std::vector<std::string> m_pictures;
    float m_time = 0;
    size_t m_frame = 0;
};
