#pragma once

#include <string>
#include <vector>

#include "engine/draw/Image.h"
#include "engine/widgets/ScrollView.h"
#include "game/ui/RewardCell.h"

struct TrailStep;

// The rooms of the enchanted castle and the ways between them. A light opens one that can be reached; the player chooses
// which. Behind the last one waits the finest gift.
class CastleMap : public Component {
public:
    void Show();
    void Refresh();
    // The room that can be lit next.
    Object* NextRoom() const;
    // Glides to what waits behind the last room.
    Object* ShowGoal();

private:
    void ShowRoom(const TrailStep& step, RewardCell& cell);
    void ClickRoom(const std::string& id);
    void LeadToNext();

    std::vector<Ref<RewardCell>> m_rooms;  // in the order of the steps
    struct Path {
        std::string from, to;
        Ref<Line> line;
    };
    std::vector<Path> m_paths;
    Ref<ScrollView> m_list = Child("list");
    bool m_showsGoal = false;
};
