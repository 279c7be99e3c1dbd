/*
 * Lets the figure fall back to a looping "stand" after each single clip, and sets icons on a
 * counter by the lower edge of what is drawn.
 */
#include "game/ui/StallKeeper.h"

#include "engine/draw/Image.h"
#include "engine/draw/Pictures.h"

COMPONENT(StallKeeper, Component, ClickKeeper);

void StallKeeper::OnFirstFrame() {
    constexpr const char* kStands = "stand";
    m_figure->OnClipEnd(this, [this](const std::string& clip) {
        if (clip != kStands)
            m_figure->Play(0, kStands, true);
    });
    Act("hello");
}

void StandOnCounter(Object& icon, float counter) {
    const Picture* picture = Pictures::Find(icon.Get<Image>()->PictureName());
    // trimTop 10, drawn.y 70 and size.y 100 leave 0.2 free: an icon 50 high gets y = counter - 10.
    const float below = picture ? 1 - (picture->trimTop + picture->drawn.y) / picture->size.y : 0;
    icon.SetLocalPosition({icon.LocalPosition().x, counter - below * icon.Size().y});
}
