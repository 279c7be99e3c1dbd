#pragma once

#include <string>

#include "engine/core/Object.h"
#include "game/core/Tables.h"

// How the islands of a theme look from the ship. Lists are parted by blanks.
struct IslandLook {
    std::string theme;
    std::string beast;       // who carries them
    std::string sky, sea;    // colours, from above: three and four
    std::string shoal, sun, mist;
    std::string haze;         // how the pictures of its mist and clouds end: "_warm", "_rose"
    std::string tone, jetty, pal;  // pictures: the title's plate, where the host stands, who keeps them company
    std::string weather;     // a layout
    std::string flies;       // a picture
    std::string folk;        // two figures
    std::string next;        // two more that carry islands
    int says = 0;            // what the host greets with
    std::string evening;     // whose light it has when it goes home; none for its own
    RECORD(IslandLook, theme, beast, sky, sea, shoal, sun, mist, haze, tone, jetty, pal, weather, flies, folk, next, says, evening);
};

// An island on the back of an animal, which swims here for a while. Each of its places belongs to a star level, and lies in
// the mist until that is reached; each level that is still to come has a bank of it, and the next one grows thin.
class IslandView : public Component {
public:
    static Rec<IslandLook> LookOf(int island);
    // The picture of what only this island has; a few are known by their landmark.
    static std::string EmblemOf(int island);
    void Show(int island);
    // The same by evening light, when it is about to go home.
    void ShowLeaving(int island);
    // It takes a breath, and the water closes over it.
    void Dive();
    // The levels that are reached, and the part of the next: 2.5. What has come out of the mist since it was last shown does so now.
    void ShowLevel(float reached);
    void ClickBeast();
    const IslandLook& Look() const { return *m_look; }

private:
    void Dress(int island);
    void Paint(const char* part, const std::string& colours);
    void AddPlaces(int island);
    void AddMist();
    void ShowPlace(Object& place, bool reached) const;

    Rec<IslandLook> m_look;
    float m_reached = -1;
    Ref<Object> m_isle = Child("near/isle");
};
