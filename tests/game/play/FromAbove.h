#pragma once

#include <SDL.h>

#include <algorithm>
#include <cmath>

#include "MapTest.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Sdl.h"
#include "engine/world/TileMap.h"
#include "game/board/GameCameraCtl.h"
#include "game/board/ItemCreateFactory.h"

// Looks down on a whole map, and tells which cells of the board are hidden: by clouds, or by whatever stands before them.
class FromAbove {
public:
    static constexpr int width = 2000, height = 1400;  // of the window that it needs
    FromAbove() {
        const Rect land = Scene::Find("Grid/ground")->Get<TileMap>()->Bounds();
        auto camera = Scene::Find("MainCamera");
        camera->Get<GameCameraCtl>()->SetEnabled(false);
        camera->SetPosition(land.Centre());
        View::Main()->SetSize(std::max(land.h, land.w * Window::Size().y / Window::Size().x) / 2);
        for (const char* other : {"Canvas", "itemParent", "UpperSky", "ParachuteParent"})
            if (auto shown = Scene::Find(other))
                shown->SetAlpha(0);
    }
    // A gift lies everywhere: one sees it through trees and landmarks. What only passes by hides nothing.
    std::string Hidden() const {
        constexpr const char* kGift = "1720";
        constexpr float kMost = 0.62f;  // there may be a tree before a tree
        for (const auto& [key, tile] : Board())
            if (!tile->limit)
                tile->itemId = kGift;
        for (Object* part : Scene::Find("Grid")->Children())
            if (part->Name().starts_with("level") || part->Name().starts_with("yun"))
                part->SetAlpha(0);  // signs give way to what matters
        Frames(100);
        auto covered = Covered();
        std::erase_if(covered, [](const auto& cell) { return cell.second <= kMost; });
        if (covered.empty())
            return "";
        Frames(400);
        const auto later = Covered();
        std::string cells;
        for (const auto& [cell, part] : covered)
            if (const float least = std::min(part, later.at(cell)); least > kMost)
                cells += cell + " (" + ToText(int(least * 100)) + "%) ";
        return cells;
    }

private:
    static constexpr float kSide = 30;  // of a mark, in canvas units

    static const Dict<std::string, Rec<MapTileInfo>>& Board() { return ItemCreateFactory::Shown()->Map().m_openDic; }
    static std::vector<uint8_t> Picture(const Object& marks, Color color) {
        for (Sprite* mark : marks.AllDown<Sprite>())
            mark->SetTint(color);
        App::SetBlind(false);
        App::Frame(0);
        App::SetBlind(true);
        const Vec2 size = Window::Size();
        std::vector<uint8_t> pixels(size_t(size.x * size.y) * 4);
        SDL_RenderReadPixels(WindowRenderer(), nullptr, SDL_PIXELFORMAT_RGBA32, pixels.data(), int(size.x) * 4);
        return pixels;
    }
    // The part of each cell's thing. A mark stands in its place, black in one picture and white in another: they differ as far as it
    // is seen.
    static std::map<std::string, float> Covered() {
        Object* marks = Object::Create("marks");
        for (const auto& [key, tile] : Board()) {
            if (tile->limit)
                continue;
            const Cell cell = Cell::Of(key);
            auto& mark = Object::Create(key, marks)->Add<Sprite>();
            mark.Owner().SetPosition(Grid::Stand(cell));
            mark.SetPicture("skin/white");
            mark.SetHeight(kSide);
            mark.SetOrder(-(cell.x + cell.y));
        }
        const auto white = Picture(*marks, {255, 255, 255}), black = Picture(*marks, {0, 0, 0});
        const Vec2 size = Window::Size();
        const int half = int(kSide * View::unit / 2 * size.y / (2 * View::Main()->Size())) - 1;
        std::map<std::string, float> covered;
        for (const Object* mark : marks->Children()) {
            const Vec2 middle = View::ToScreen(mark->Position());
            int seen = 0, all = 0;
            for (int x = int(middle.x) - half; x <= int(middle.x) + half; ++x)
                for (int y = int(size.y - middle.y) - half; y <= int(size.y - middle.y) + half; ++y, all += 255) {
                    const size_t at = (size_t(y) * size_t(size.x) + size_t(x)) * 4;
                    seen += std::abs(int(white[at]) - int(black[at]));
                }
            covered[mark->Name()] = 1 - float(seen) / float(all);
        }
        TakePicture("above" + ToText(++s_pictures));
        marks->Destroy();
        App::Frame(0);
        return covered;
    }
    static inline int s_pictures = 0;
};
