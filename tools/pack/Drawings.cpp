/*
 * Finds a drawing by its exact name, in the controls first and then in the four sets as listed, so
 * an earlier one hides a later one of the same name.
 */
#include "Drawings.h"

#include <stdexcept>

Picture Draw(std::string_view name, const Options& options) {
    Picture picture;
    if (DrawControl(name, picture)) return picture;
    for (auto drawings : {SignDrawings(), EffectDrawings(), WorldDrawings(), CarrierDrawings()})
        for (const Drawing& drawing : drawings)
            if (drawing.name == name) return drawing.draw(options);
    throw std::runtime_error("no drawing " + std::string(name));
}
