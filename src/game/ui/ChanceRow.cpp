/*
 * Fills one cell for each chance with its picture, name and share, the share written as a
 * percentage through a language text.
 */
#include "game/ui/ChanceRow.h"

#include <cmath>

#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/widgets/FillRow.h"
#include "game/core/Texts.h"

COMPONENT(ChanceRow, Component);

// As each language writes it
static std::string PercentOf(float part) {
    constexpr int kWhole = 92920, kWithTenths = 92921;
    // Counted in tenths of a percent: 0.455 gives 455, so 45 and 5; 0.45 gives 450, whose last
    // digit 0 picks kWhole.
    const int tenths = int(std::lround(part * 1000));
    const std::string text = Replace(Texts::Of(tenths % 10 ? kWithTenths : kWhole), "|param1|", ToText(tenths / 10));
    return Replace(text, "|param2|", ToText(tenths % 10));
}

void ChanceRow::Show(const std::vector<Chance>& chances) {
    FillRow(Owner(), chances, [](Object& cell, const Chance& chance) {
        cell.At<Image>("icon").SetPicture(chance.picture);
        cell.At<Label>("icon/name").SetText(chance.name);
        cell.At<Label>("part").SetText(PercentOf(chance.part));
    });
}
