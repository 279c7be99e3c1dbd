#include "game/games/jigsaw/LivingPicture.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Plate.h"
#include "game/core/Tables.h"
#include "game/player/gallery/FindFaultRows.h"
#include "game/player/gallery/Painting.h"

COMPONENT(LivingPicture, Component);

namespace {
// What can move in a picture, from back to front: the middle and the size of each part, and 1 for those that come later.
struct PuzzlePartInfo {
    int chapter = 0, level = 0;
    std::vector<PicturePoint> postList, sizeList;
    std::vector<int> laterList;
    RECORD(PuzzlePartInfo, chapter, level, postList, sizeList, laterList);
};

// After so many seconds a part goes somewhere, measured from its home: how far, turned by how much, how wide, how tall and
// how solid. With "times" it comes back, so many times.
struct PuzzleMoveInfo {
    int chapter = 0, level = 0, part = 0;
    float at = 0, seconds = 0, x = 0, y = 0, turn = 0, wide = 1, tall = 1, seen = 1;
    int times = 0;
    RECORD(PuzzleMoveInfo, chapter, level, part, at, seconds, x, y, turn, wide, tall, seen, times);
};
}

static Table<PuzzlePartInfo> s_parts("puzzlePartList", "findfaultdata");
static Table<PuzzleMoveInfo> s_moves("puzzleMoveList", "findfaultdata");

void LivingPicture::SetPicture(int chapter, int level) {
    if (m_level == level)
        return;
    m_chapter = chapter;
    m_level = level;
    std::string address = Painting::OfLevel(Jigsaws, chapter, level);
    Owner().Get<PlateImage>()->SetPicture(address + "_rest", address);
    auto info = s_parts.First([=](const PuzzlePartInfo& row) { return row.chapter == chapter && row.level == level; });
    for (size_t i = 0; info && i < info->postList.size(); ++i) {
        Object* part = Object::Create(ToText(int(i)), &Owner());
        auto& image = part->Add<Image>();
        image.touch = false;
        image.SetPicture(Painting::OfThing(Jigsaws, "part", chapter, level, int(i)));
        image.SetNativeSize();
        part->SetLocalPosition(info->postList[i].At());
        // It stands on its foot when it stretches or leans.
        part->SetPivot({0.5f, 0.5f - info->sizeList[i].y / 2 / part->Size().y});
        m_parts.push_back({part, part->LocalPosition().XY(), info->laterList[i] != 0});
        SendHome(m_parts.back());
    }
}

void LivingPicture::SendHome(const Part& part) {
    Tweens::Kill(part.object);
    part.object->SetLocalPosition(part.home);
    part.object->SetLocalScale(1);
    part.object->SetLocalRotation(0);
    part.object->SetAlpha(part.comesLater ? 0 : 1);
}

float LivingPicture::Play() {
    std::ranges::for_each(m_parts, SendHome);
    float end = 0;
    for (const auto& move : s_moves.Rows()) {
        if (move->chapter != m_chapter || move->level != m_level)
            continue;
        const Part& part = m_parts.at(size_t(move->part));
        Object* object = part.object;
        for (Tween tween : {MoveLocal(object, part.home + Vec2(move->x, move->y), move->seconds),
                            RotateTo(object, move->turn, move->seconds), FadeTo(object, move->seen, move->seconds),
                            ScaleTo(object, Vec3(move->wide, move->tall, 1), move->seconds)}) {
            tween.SetDelay(move->at);
            if (move->times > 0)
                tween.SetLoops(2 * move->times, Loop::BackAndForth);
            else
                tween.SetEase(Ease::InOutSine);
        }
        end = std::max(end, move->at + move->seconds * float(std::max(1, 2 * move->times)));
    }
    return end;
}
