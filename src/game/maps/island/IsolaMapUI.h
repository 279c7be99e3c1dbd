#pragma once

#include "engine/draw/Label.h"
#include "engine/widgets/Slider.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/player/display/BaseMainUI.h"
#include "game/ui/RewardCell.h"

// An island's display: its stamina, which comes back by the clock as long as there is room for more, the player's coins and
// gems, and the stars of its track.
class IsolaMapUI : public BaseMainUI {
public:
    void OnFirstFrame() override;
    void OnShow() override;
    void OnHide() override;
    void ClickAddTiLi();
    void ClickJumpBtn();
    void OpenLandStarDlg();
    void OpenSettingDlg();

protected:
    void UpdateCounters() override;
    void EachSecond() override;

private:
    void Hear(bool on);
    void OnTooLittleTiLi(const EventData&);
    Task LeadToStamina(Ref<Object> offer);
    void OnLevelUpEvent(const EventData& event);
    void OnAddRewardEvent(const EventData&);

    Rec<LandActivityInfo> m_landInfo = IsolaDataCtl::Instance().Island();  // the visit
    Ref<Label> tiliTf = Child("tilibox/num");
    Ref<Label> countTiLiTf = Child("tilibox/fresh/time");
    Ref<Label> goldTf = Child("goldBox/num");
    Ref<Label> zuanShiTf = Child("zuanshi/num");
    Ref<Slider> stars = Child("star/bar");
    Ref<RewardCell> nextGift = Child("star/next");
};
