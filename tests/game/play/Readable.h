#pragma once

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <initializer_list>
#include <iterator>
#include <string>
#include <string_view>

#include "engine/anim/Clips.h"
#include "engine/anim/Figure.h"
#include "engine/anim/Tween.h"
#include "engine/core/Object.h"
#include "engine/draw/Glyphs.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/View.h"
#include "engine/widgets/Button.h"
#include "game/core/GameData.h"
#include "game/ui/DialogManager.h"
#include "tests/game/GameTest.h"

inline void Speak(const std::string& language) {
    GameData::Instance().currentLanguage = language;
    Glyphs::SetLanguage(language);
}

// By how much it is larger than it was drawn. That a whole dialog is smaller on some screens doesn't count, and what still
// grows counts as grown.
inline float GrownBy(const Object& part) {
    float scale = 1;
    for (const Object* at = &part; at && !at->Get<Canvas>(); at = at->Parent())
        if (at->Name() != "view" && !Tweens::Running(at))
            scale *= std::abs(at->LocalScale().y);
    return scale;
}

// A picture is no more than twice as large as it was made; light, shadow, water, clouds and soft land far off may be.
inline bool IsSharp(const Image& image) {
    constexpr float kMost = 2;
    const std::string& name = image.PictureName();
    const bool soft = name.starts_with("skin/") || name.starts_with("world/") || name.ends_with("/cloud");
    const Picture* picture = Pictures::Find(name);
    return soft || !picture || picture->IsSliced() ||
           image.Owner().Size().y * GrownBy(image.Owner()) <= kMost * picture->size.y;
}

// Whole within its widget, in letters that one can read, with something in each place that is to be filled
inline bool IsReadable(const Label& label) {
    constexpr float kLeast = 15.9f;
    Vec2 text = label.TextSize(), room = label.Owner().Size();
    return label.ShownSize() * GrownBy(label.Owner()) >= kLeast && text.x <= room.x + 1 && text.y <= room.y + 1 &&
           label.GetText().find('|') == std::string::npos;
}

// Where a box of a part lies on another one, in that one's units
inline Rect PlaceOn(const Object& plate, const Object& part, Rect box) {
    const Vec2 one = plate.ToLocal(part.ToWorld({box.x, box.y})), other = plate.ToLocal(part.ToWorld({box.x + box.w, box.y + box.h}));
    return {std::min(one.x, other.x), std::min(one.y, other.y), std::abs(one.x - other.x), std::abs(one.y - other.y)};
}

// Nothing lies on the frame of a dialog's plate, nor on the rim of a bubble, and no text comes close to their sides. What hangs
// over the lower edge does so on purpose, and what scrolls may be anywhere.
inline void KeepsOffTheRim(const Object& part, Rect box, bool isText) {
    struct Rim { std::string_view picture; float side, below; };
    static constexpr Rim kRims[] = {{"skin/panel", 25, 22.5f}, {"skin/bubble", 12.5f, 11}};
    for (const Object* plate = part.Parent(); plate && !plate->Get<Mask>(); plate = plate->Parent()) {
        auto image = plate->Get<Image>();
        if (!image || image->PictureName().empty())
            continue;
        const auto rim = std::ranges::find(kRims, image->PictureName(), &Rim::picture);
        if (rim == std::end(kRims)) {
            isText = false;  // it has a plate of its own
            continue;
        }
        const Rect whole = plate->Box(), place = PlaceOn(*plate, part, box);
        const float below = place.y - whole.y, beside = std::min(place.x - whole.x, whole.x + whole.w - place.x - place.w);
        EXPECT_FALSE(below >= 0 && below < rim->below) << part.Path() << " lies on the lower rim: " << below;
        EXPECT_FALSE(isText && beside < rim->side) << part.Path() << " comes close to a side: " << beside;
        return;
    }
}

// Between a text and the plate or button beside it there is air.
inline void KeepsOffItsNeighbours(const Object& part, Rect text) {
    constexpr float kAir = 5, kOnIt = 10;  // what reaches further stands on it
    for (const Object* other : part.Parent()->Children()) {
        auto image = other->Shown() ? other->Get<Image>() : nullptr;
        const Picture* picture = image ? Pictures::Find(image->PictureName()) : nullptr;
        if (!picture || !picture->IsSliced())
            continue;
        const Rect there = PlaceOn(*part.Parent(), *other, other->Box()), here = PlaceOn(*part.Parent(), part, text);
        const float apart = std::max(there.x - here.x - here.w, here.x - there.x - there.w);
        const bool isBeside = here.y + here.h / 4 < there.y + there.h && there.y < here.y + here.h * 3 / 4;
        EXPECT_FALSE(isBeside && apart > -kOnIt && apart < kAir) << part.Path() << " touches " << other->Path() << ": " << apart;
    }
}

inline void LooksRight(const Object& part, Rect screen) {
    if (!part.Shown())
        return;
    auto label = part.Get<Label>();
    bool covers = part.Name() == "bg" || part.Name() == "anywhere";  // the whole screen, and more
    if ((label || part.Get<Button>()) && !covers) {
        Vec3 corners[4];
        part.Corners(corners);
        EXPECT_TRUE(screen.Holds(corners[0].XY()) && screen.Holds(corners[2].XY())) << part.Path() << " leaves the screen";
    }
    if (label && !label->GetText().empty()) {
        if (!IsReadable(*label))
            ADD_FAILURE() << part.Path() << ": " << label->GetText();
        KeepsOffTheRim(part, label->TextBox(), true);
        KeepsOffItsNeighbours(part, label->TextBox());
        if (part.Parent()->Get<Image>() && !part.Parent()->Get<Button>())
            KeepsOffTheRim(*part.Parent(), part.Parent()->Box(), false);  // the plate on which it stands
    }
    if (part.Get<Button>() && !covers)
        KeepsOffTheRim(part, part.Box(), false);
    if (auto image = part.Get<Image>(); image && !IsSharp(*image))
        ADD_FAILURE() << part.Path() << " blows up " << image->PictureName();
    if (auto figure = part.Get<Figure>()) {
        EXPECT_TRUE(Clips::Knows(figure->DataName())) << part.Path() << " is nobody";
    }
    // What scrolls may be anywhere.
    constexpr Rect kEverywhere{-1e6f, -1e6f, 2e6f, 2e6f};
    for (const Object* child : part.Children())
        LooksRight(*child, part.Get<Mask>() ? kEverywhere : screen);
}

// What a dialog says can be read, who stands there is known, and nothing of it lies beyond the screen.
inline void LooksRight(const Object& dialog) {
    Rect shown = View::ShownNow();
    LooksRight(dialog, {shown.x - 0.01f, shown.y - 0.01f, shown.w + 0.02f, shown.h + 0.02f});
}

// Opens them in languages with long words and with other letters.
inline void ReadInManyLanguages(std::initializer_list<const char*> layouts) {
    for (const char* language : {"yy", "dy", "ry", "fy"})
        for (const char* layout : layouts) {
            SCOPED_TRACE(language);
            Speak(language);
            Object* dialog = DialogManager::Open(layout);
            Frames(90);
            LooksRight(*dialog);
            TakePicture(std::string(layout) + "_" + language);
            dialog->Destroy();
            Frames(2);
        }
    Speak("yy");
}
