/*
 * Steps through a list of picture names by the time since it was shown or given new frames, and
 * hands the current one to the image or sprite on the same object.
 */
#include "engine/anim/FrameAnimation.h"

#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/draw/Image.h"
#include "engine/draw/Pictures.h"

COMPONENT(FrameAnimation, Component, SetPictures);
SETTINGS(FrameAnimation, perSecond, loop);

void FrameAnimation::SetPictures(const std::string& name) {
    std::vector<std::string> pictures;
    // The number of names found is the next index, so the search ends at the first gap.
    for (std::string frame = name + "#0"; Pictures::Find(frame); frame = name + "#" + std::to_string(pictures.size()))
        pictures.push_back(frame);
    SetFrames(std::move(pictures));
}

void FrameAnimation::SetFrames(std::vector<std::string> pictures) {
    m_pictures = std::move(pictures);
    m_time = 0;
    Put(0);
}

void FrameAnimation::OnShow() {
    m_time = 0;
    Put(0);
}

void FrameAnimation::Put(size_t frame) {
    m_frame = frame;
    if (frame >= m_pictures.size())
        return;
    if (auto image = Owner().Get<Image>())
        image->SetPicture(m_pictures[frame]);
    else if (auto sprite = Owner().Get<Sprite>())
        sprite->SetPicture(m_pictures[frame]);
}

void FrameAnimation::OnUpdate() {
    if (m_pictures.size() < 2)
        return;
    m_time += Clock::Delta();
    size_t frame = size_t(m_time * perSecond);
    // After 0.5 seconds at 12 per second the frame is 6: of four pictures a loop shows 6 % 4 = 2,
    // otherwise the last one, 3, stays.
    frame = loop ? frame % m_pictures.size() : std::min(frame, m_pictures.size() - 1);
    if (frame != m_frame)
        Put(frame);
}
