#include "engine/anim/Tween.h"
#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/SeasonLook.h"
#include "engine/sound/Sounds.h"

namespace {
// What stands on the main map in a week of the year that looks like no other: its ground, its sea, its trees and its houses
// are seen as others, lamps and windows throw their light on the ground, and it has a tune of its own.
class FeastLook : public Component {
public:
    void OnCreate() override;
    void OnFirstFrame() override;
    void OnDestroy() override;

    std::string grounds;  // "grass snow moss drift": each is seen as the next one
    std::string season;   // of the pictures: HOUSE_snow for HOUSE
    std::string tune;
    std::string lights;  // "land/lamp 190": how wide a light falls from each, as a copy of the child "light"

private:
    void Light();
};
}
COMPONENT(FeastLook, Component);
SETTINGS(FeastLook, grounds, season, tune, lights);

void FeastLook::OnCreate() {
    SeasonLook::now = season;
    const auto pairs = Split(grounds, ' ');
    for (size_t i = 0; i + 1 < pairs.size(); i += 2)
        SeasonLook::grounds[pairs[i]] = pairs[i + 1];
    Sounds::PlayMusic(tune);
}

// When all stand in their places
void FeastLook::OnFirstFrame() { After(&Owner(), 0, [this] { Light(); }); }

void FeastLook::OnDestroy() {
    SeasonLook::now.clear();
    SeasonLook::grounds.clear();
}

void FeastLook::Light() {
    const auto wide = Split(lights, ' ');
    auto light = Owner().Find("light");
    for (const Sprite* thing : Owner().AllDown<Sprite>())
        for (size_t i = 0; i + 1 < wide.size(); i += 2)
            if (wide[i] == thing->PictureName()) {
                Object* copy = light->Copy(&thing->Owner());  // it goes with the thing
                copy->SetLocalPosition({});
                copy->SetActive(true);
                copy->GetDown<Sprite>()->SetHeight(float(ToInt(wide[i + 1])));
            }
}
