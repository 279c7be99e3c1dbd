/*
 * Showing or hiding this component reports to SceneLists that its owner's order changed.
 */
#include "engine/draw/OnePicture.h"

#include "engine/core/Object.h"
#include "engine/core/SceneLists.h"

COMPONENT(OnePicture, Component);

void OnePicture::OnShow() { SceneLists::OrderChanged(Owner()); }
void OnePicture::OnHide() { SceneLists::OrderChanged(Owner()); }
