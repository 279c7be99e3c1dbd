#pragma once

#include <functional>
#include <string>
#include <vector>

#include "game/ui/GuideBase.h"

// A lesson as a table. Each step darkens all but one thing, says what to do with it, and leads on when the player has done
// it. A step waits until its thing is there and nobody is busy with anything else; whoever leaves in the middle is picked up
// at the last step that has a mark, also after a restart.
//     enum { Lamp, Button, Counter };
//     static Guide s_guide(Guide::Kept("lampGuide"), [] { return Castle().IsOpen(); }, {
//         {.mark = 1, .find = Lamp, .text = 97900, .ends = Guide::Told},
//         {.mark = 2, .target = "activitynode/castleBtn", .text = 99900},
//         {.target = "CastleDlg/view/lamps", .text = 23551, .ends = Guide::AnyTouch}});
//     s_guide.Begin();          when the first lamp is there
//     s_guide.Done(Lamp);       when it was taken
//     s_guide.GoOn();           when the map stands, after a start or a journey
class Guide : public Living {
public:
    enum Ends {
        Touch,     // of the thing itself
        AnyTouch,  // anywhere: the player has read it
        Told,      // by whoever calls Done()
    };
    struct Step {
        int mark = 0;                               // is remembered as soon as the step begins
        std::string target = {};                    // the thing's path in the scene
        std::function<Sought<Object>()> find = {};  // or who knows where it is; none as long as it can't be shown
        int text = 0;
        Ends ends = Touch;
        int arrow = GuideBase::kBelow;              // or above it; 0 for none
        int away = 20;                              // from the thing to the arrow
        int hole = GuideBase::Rounded;
        Vec2 drag = {};                             // a hand shows the way there, in the thing's units,
        std::string dragTo = {};                    // or to what it is to be dropped on,
        std::function<Vec3()> dragOnto = {};        // or to a place on the map
        std::string spares = {};                    // the path of what the text leaves free, too, where it can
    };
    // A number of the player's own, or one in the record of a run
    struct Memory {
        std::function<int()> read;
        std::function<void(int)> write;
    };
    static Memory Kept(std::string key);

    // As long as `goes` says so.
    Guide(Memory memory, std::function<bool()> goes, std::vector<Step> steps);

    // Once. Whoever has left in the middle, and has started the game again since, goes on from there.
    void Begin();
    // Whom it leads already, it goes on leading from where they are.
    void GoOn();
    bool Leads() const;
    // Also for whoever does it before being told.
    void Done(int step);
    bool IsAt(int step) const { return m_at == step; }
    static void ForgetPlayer();

private:
    friend class GuideLead;
    bool IsUnderWay() const { return m_at >= 0 && m_at < int(m_steps.size()) && m_goes(); }
    void GoTo(int step);
    void Lead();
    int LastMarked() const;
    int Over() const;

    Memory m_memory;
    std::function<bool()> m_goes;
    std::vector<Step> m_steps;
    int m_at = -1;
};
