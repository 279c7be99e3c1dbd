#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/Signal.h"
#include "engine/widgets/RecyclingList.h"
#include "engine/widgets/Slider.h"
#include "game/ui/RewardCell.h"

struct TrackStep {
    std::vector<ItemReawrdInfo> free;  // all that it gives
    std::vector<ItemReawrdInfo> paid = {};
    std::string mark = {};  // what stands on the bar; the step's number without it
};

// A track of rewards: steps side by side over one bar, as many as an event may have. The event's record tells what is
// ready and notes what is taken; the track shows it, and hands everything that is ready to the player at one tap:
//     m_track->state = [](int step, bool paid) { return Run().StateOf(step, paid); };
//     m_track->take = [](int step, bool paid) { Run().Take(step, paid); };
//     m_track->SetSteps(Run().Steps());
//     m_track->SetProgress(Run().Progress());
// The template "track" is a long one with a free and a paid row, "gifts" a bar with a few gifts on it, "way" the track of
// a world: its steps stand on something that belongs there, and go up and down with the ground. One that climbs has a list that
// goes `upwards`.
class RewardTrack : public Component {
public:
    void OnCreate() override;

    std::function<RewardCell::State(int step, bool paid)> state;
    std::function<void(int step, bool paid)> take;  // saves that it is taken; what it is worth comes by itself
    std::function<void()> unlock;                   // a tap on a locked reward
    std::function<void(int step)> explain;          // a tap on what stands on the bar
    std::function<void(int step, Object& stand)> dress;  // how a step looks in its world, or where it stands there
    Signal<float> glides;                            // the steps that are shown as done, while the bar moves

    void SetSteps(std::vector<TrackStep> steps);
    // The steps that are done, and the part of the next: 2.5. The bar glides there from where it was last, and the
    // current step comes to the middle.
    void SetProgress(float done, float from = -1);
    // The first one with something ready comes into sight instead, if there is any.
    void ShowReady();
    // So far they are done now, and there the view is: nothing glides.
    void StandAt(float done);
    // The same for points, when each step needs so many in all.
    static float Progress(int points, const std::vector<int>& needed);
    // Small fireworks over the steps that have been reached since `from`, once the bar has glided there
    void Celebrate(float from, float done);
    // And over the golden row's gifts that can be taken now that it is bought
    void CelebratePaid();
    // Where the gift is shown, or none when its step can't be seen
    Object* ShownGift(int step, bool paid) const;
    // What is ready, taken or locked may have changed.
    void Refresh() { m_list->Refresh(); }
    bool AnyReady() const { return CountReady() > 0; }
    int CountReady() const { return int(Ready().size()); }
    void TakeAll();
    void ClickMark(int step);

    // How high one step after another stands, over and over: "0 14 6"
    std::string way;

private:
    void Fill(int step, Object& cell);
    void ShowStand(int step, Object& cell);
    float HeightOf(int step) const;
    void FillReward(int step, bool paid, Object* cell);
    void ShowDone(float done);
    float MiddleOf(float step) const;
    Vec3 PlaceOf(int step, bool paid) const;
    void Sparkle(int step, bool paid);
    std::vector<std::pair<int, bool>> Ready() const;
    const std::vector<ItemReawrdInfo>& GiftOf(int step, bool paid) const;

    std::vector<TrackStep> m_steps;
    float m_done = 0;
    Ref<RecyclingList> m_list = Child("list");
    Ref<Slider> m_bar = Child("list/content/bar");
    std::vector<float> m_heights;
};
