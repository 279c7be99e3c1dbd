/*
 * Builds the four borders around the map and swaps them when a decoration event arrives. Both ways
 * turn a border's type and decoration into a layout name, and ChangeSeaboardItem rebuilds the
 * border only if that name differs. The current borders are kept by type in seaboardic, where
 * RaiseBorder finds them to change their layers.
 */
#include "game/land/MapBgCtl.h"

#include <tuple>

#include "engine/assets/Layouts.h"
#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"

COMPONENT(MapBgCtl, Component);

void MapBgCtl::OnFirstFrame() {
    for (int type = 1; type <= 4; ++type)
        ChangeSeaboardItem(type, NameOf(type, decoration(type)), 0, false);
    EventManager::addEventListener(EventType::DECORATIONBOARDEVENT, {this, &MapBgCtl::OnDecorationEvent});
}

void MapBgCtl::OnDestroy() {
    EventManager::removeEventListener(EventType::DECORATIONBOARDEVENT, {this, &MapBgCtl::OnDecorationEvent});
}

std::string MapBgCtl::GetNormalSeaboardUrl(int type) {
    int season = GameData::Instance().isChristmas;
    const char* look = season == 1 ? "_normal_charistmas" : season == 2 ? "_normal_halloween" : "_normal";
    return "seaboard_" + ToText(type) + look;
}

std::string MapBgCtl::NameOf(int type, int decorationId) {
    // Type 2 with decoration 5 gives "seaboard_2_5".
    return decorationId == 0 ? GetNormalSeaboardUrl(type) : "seaboard_" + ToText(type) + "_" + ToText(decorationId);
}

void MapBgCtl::OnDecorationEvent(const EventData& event) {
    // The tuple must match exactly, or the event is ignored. Three ints stand in a row, so the
    // compiler won't notice a changed order.
    if (auto* choice = event.data.If<std::tuple<int, int, int, bool>>()) {
        auto [decorationId, type, showAll, preview] = *choice;
        ChangeSeaboardItem(type, NameOf(type, decorationId), showAll, preview);
    }
}

void MapBgCtl::ChangeSeaboardItem(int type, const std::string& seaboardname, int showAll, bool preview) {
    // This adds an empty entry for a new type, so RaiseBorder has to test for null as well.
    Ref<Object>& border = seaboardic[type];
    if (border && border->Name() != seaboardname) {
        border->Destroy();
        border = nullptr;
    }
    if (!border && Layouts::Exists(seaboardname))
        border = Layouts::Create(seaboardname, &Owner());
    if (!border)
        return;
    if (showAll < 1)
        border->Send("ShowDecorations");
    else
        border->Send("ShowAllDecoration", showAll);
    if (preview)
        RaiseBorder(type, true);
}

Vec3 MapBgCtl::RaiseBorder(int type, bool raised) const {
    auto border = seaboardic.find(type);
    if (border == seaboardic.end() || !border->second)
        return {};
    constexpr float kBeside = 10;
    const Vec3 place = border->second->Find("things")->Position();
    border->second->Send("SetToTop", std::string(raised ? "feiji" : "bgceng"));
    for (const auto& [other, sea] : seaboardic)
        for (Sprite* swims : sea ? sea->AllDown<Sprite>() : std::vector<Sprite*>()) {
            // Depth doesn't count: 6 across and 7 up is about 9.2, so beside; 8 and 8 is about
            // 11.3, so not.
            const bool isBeside = (swims->Owner().Position() - place).XY().Length() < kBeside;
            // Sprites further off are set back even while raising, so those lifted for another
            // border go down again.
            swims->SetLayer(raised && isBeside ? Layer::feiji : Layer::zuidiceng);
        }
    return place;
}
