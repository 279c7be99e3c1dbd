#pragma once

#include <string>

#include "engine/draw/Label.h"
#include "engine/widgets/Slider.h"
#include "game/player/display/BaseMainUI.h"

// The zoo's display: its level, the player's coins and gems, and the buttons of what the zoo can do by now. What is new (houses, levels,
// families, stories) is told one after another, when nothing else is on the screen.
class ZooMainUI : public BaseMainUI {
public:
    void OnFirstFrame() override;
    void OnShow() override;
    void OnHide() override;

    // All but the counters makes room for a panel beside the board, and comes back.
    void Fold(bool away);

    // A button opens what its part of the zoo has registered under that name.
    void ClickOpen(const std::string& panel);
    // An airship brings a chest for the gifts that were collected.
    void OnClickedGiftBtn();
    void OnClickedAirBtn();
    void OnClickedSetBtn();

protected:
    void UpdateCounters() override;
    void EachSecond() override;

private:
    void Hear(bool on);
    void OnTextChange(const EventData&) { UpdateCounters(); }
    void OnLevelUpEvent(const EventData&) { TellLevel(); }
    void OnPlayStoryEvent(const EventData& event);
    void OnTaskDone(const EventData& event);
    void OnAirshipsMayLand(const EventData&);
    void LevelOpenSystem();
    static void TellLevel();
    static void TellAnimal();
    static void AnimalIsMet(int type);

    Ref<Label> CoinText = Child("coin/num");
    Ref<Label> DiamondText = Child("diamond/num");
    Ref<Label> LevelText = Child("level/claws/levelTf");
    Ref<Label> ExperienceText = Child("level/bar/expTf");
    Ref<Slider> LevelLength = Child("level/bar");
};
