#pragma once

#include <array>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Math.h"

// How a figure, or a part of it, is bent at one moment. It bends around its feet, or around the part's pivot; lengths
// are parts of its height.
struct Pose {
    Vec2 shift;
    Vec2 scale{1, 1};
    float turn = 0;  // degrees
    float lean = 0;  // how far its top is shifted
    float alpha = 1;

    // Maps the unbent figure, so many units high, to the bent one.
    Affine Bend(float height) const;
};

Pose Mix(const Pose& from, const Pose& to, float part);

// A value over a clip's time, through a few marks. It slows down at its turning points, but not where it hits hard.
class Curve {
public:
    void Add(float at, float value, bool hard = false);
    bool Empty() const { return m_marks.empty(); }
    float At(float part) const;

private:
    struct Mark {
        float at, value;
        bool hard;
        float arrives = 0, leaves = 0;  // slopes
    };
    float Rise(size_t from) const;
    void Soften(size_t mark);
    void Harden(size_t mark);

    std::vector<Mark> m_marks;
};

// The curves of one thing that moves. Squash presses it down and makes it wider; below 0 it stretches. Roll turns it around its
// middle, where turn has its feet.
struct Motion {
    enum Channel { X, Y, ScaleX, ScaleY, Squash, Turn, Roll, Lean, Alpha, Channels };
    std::array<Curve, Channels> curves;

    Pose At(float part) const;
};

// A picture that belongs to a figure, or that a clip brings along, such as a hammer.
struct FigurePart {
    std::string name;
    std::string picture;
    Vec2 place;           // of its pivot, from the figure's feet
    Vec2 pivot{0.5f, 0};
    float height = 0;     // 0 is the picture's own
    std::string skin;     // shown only in this skin, when it names one
    bool behind = false;
    float turn = 0;       // how it rests, in degrees
    bool flip = false;
    std::string mood;     // shown only in this mood
    bool hangs = false;   // from the hand of the part whose name it shares, upright however that turns
};

// A short motion with a name and a length. Parts may have motions of their own.
struct Clip {
    std::string name;
    float seconds = 1;
    Motion whole;
    std::map<std::string, Motion> parts;
    std::vector<FigurePart> brings;  // measured in the figure's height
    std::string mood;
};

// What a figure is made of: pictures on top of one another, in units, and clips that only it has.
struct FigureData {
    std::vector<FigurePart> parts;
    std::map<std::string, std::shared_ptr<const Clip>> clips;
};

// All motions and figures, as designers write them in content/figures/*.txt; README.md there tells how. Any name gives
// a figure: one that nobody has described is the picture of its name. Any clip has a length and comes to its end.
class Clips {
public:
    static std::shared_ptr<const Clip> Find(const FigureData& figure, const std::string& clip);
    static bool Has(const FigureData& figure, const std::string& clip);
    static std::shared_ptr<const FigureData> Figure(const std::string& name);
    // Whether the name has a figure or a picture of its own.
    static bool Knows(const std::string& name);
    // Reads one file's text; the name is for complaints.
    static void Read(const std::string& file, const std::string& text);
    static void Forget();
};
