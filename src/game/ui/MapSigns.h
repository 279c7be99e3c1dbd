#pragma once

#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Math.h"

struct Touch;

// What hangs on a canvas of its own over a thing of the map. It isn't seen while its thing hides it, nor where the display has no
// room for it, nor while that is away: then the map may lie in the dark. None of them brings back what another has taken away.
class Hanging : public Component {
public:
    // The thing is carried, or something else is about it. Whatever hangs there without being one of these is hidden as well.
    static void Show(Object& canvas, bool shown);
    void SetAway(bool away);

private:
    float Alpha() const { return m_hidden || m_away ? 0 : 1; }

    bool m_hidden = false, m_away = false;
};

// A small sign over a thing of the map, such as a bubble
class MapSign : public Hanging {
public:
    void OnShow() override;
    void OnHide() override;
    void Show(bool shown);
    // What it is from now on, where it has several looks. Otherwise that is its first part.
    void TurnInto(Object* picture);
    Object& Picture() const;
    // It may still be on its way to its place.
    bool IsNew() const;
    // The places of all buttons on the map's signs, each with its ends
    static std::vector<Vec3> Buttons();
    // What signs of other kinds cover of the map
    static std::vector<Rect> Beside(const Object& sign);
    // Whether one of something else, or its clock, hangs before this thing's heart: a tap there wouldn't reach it.
    static bool Covers(const Object& thing);
    // How much further up one that covers this has to hang, so that it hides none of them
    static float RiseOver(const Object& sign, Rect covers);

    bool isMark = false;  // on its own thing: it hides nothing else
    bool isLow = false;   // lies there, and gives way to those that hang above others

private:
    friend class MapSigns;

    Ref<Object> m_picture;
    bool m_hidesOther = false;
    double m_cameAt = 0;
    bool m_isPlaced = false;
    bool m_shown = true;
};

// Tells how long something on the map still takes. Neighbours' clocks lie on each other: each gives way to bubbles and to what is
// over sooner, and from afar all go without their prices. What leaves the map says when: its clock hangs over its head then.
class MapClock : public Hanging {
public:
    void OnShow() override;
    void OnHide() override;
    // What isn't seen takes no touch.
    void Show(bool time, bool price);
    bool IsSeen() const;
    // Where it belongs, below its item
    void Hang(Vec3 place);
    // It hangs above the face of whoever stands before it: half a time is a wrong one. Where it would cover its own thing then, it
    // has no room.
    void KeepClear();
    bool HasRoom() const { return m_hasRoom; }
    // Over its thing, and over all bubbles and faces there, unless that is too far up to be its own.
    void HangOverHead(const std::vector<Rect>& bubbles);

    int left = 0;  // seconds
    bool leaves = false;

private:
    Rect Home() const;
    void Lift(float lift);

    float m_lift = 0;  // above its place
    bool m_hasRoom = true;
};

// What somebody on the map is called, or a plate with a few words. It isn't seen where a sign or a clock hangs, nor before a face,
// and goes with a clock that has no room over the same thing.
class MapName : public Hanging {
public:
    void OnShow() override;
    void OnHide() override;
    Rect Place() const;
};

// Anything else that hangs there, such as a number: it only goes with the display.
class MapTag : public Hanging {
public:
    void OnShow() override;
    void OnHide() override;
};

// A figure of the map behind whose face no clock hangs, nor before it
class BeforeClocks : public Component {
public:
    void OnShow() override;
    void OnHide() override;
};

// A map's display. No half sign looks out from under its cards and buttons or lies among its counters, and while it is away there
// are none.
class MapSigns : public Component {
public:
    static constexpr float counters = 110 / 750.f;  // of the view's height: its upper edge is theirs
    void OnUpdate() override;
    // What its cards and buttons cover of the map when so much of it is seen
    std::vector<Rect> Covered(Rect seen);
    // And the line about what was touched, when it is there: it comes and goes, and signs don't give way to it.
    Rect CoveredByLine(Rect seen) const;
    // Whether what this finger puts down would lie under one of a display's cards and buttons, and not be seen
    static bool Hides(const Touch& finger);

private:
    void FindCards();
    void ThinOutLow() const;
    void ThinOutClocks() const;
    void ThinOutNames() const;

    std::vector<Rect> m_cards;
    Rect m_seen;
    double m_foundAt = -10;
    bool m_isFar = false;
    bool m_isAway = false;
};
