#pragma once

#include "engine/core/Scene.h"
#include "engine/draw/View.h"
#include "engine/input/Input.h"
#include "game/land/RemoveItemDlg.h"
#include "tests/game/GameTest.h"

// Drags the shovel to something on the map, which lies so far from the middle of the screen; it asks before it digs.
inline RemoveItemDlg* Dig(const Object* item, Vec2 away = {}) {
    Vec3 place = item->Position();
    View::Main()->Owner().SetPosition(Vec3(place.XY() - away));
    Frames(1);
    Vec2 button = View::ToScreen(Scene::Find("PrefabmainPanel")->Find("btns/cahzi")->Position());
    Input::Press(0, button);
    Frames(2);
    for (Vec2 point : {button + Vec2(-60, 0), View::ToScreen(place)}) {
        Input::Move(0, point);
        Frames(2);
    }
    Input::Release(0);
    Frames(40);
    return Scene::Find<RemoveItemDlg>().Get();
}
