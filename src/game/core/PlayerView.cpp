/*
 * Holds one shared PlayerView, built with its defaults at first use.
 */
#include "game/core/PlayerView.h"

PlayerView& PlayerView::Now() {
    static PlayerView view;
    return view;
}
