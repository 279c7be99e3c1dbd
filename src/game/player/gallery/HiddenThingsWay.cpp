/*
 * Decides on each entry to the gallery whether the player is led, and darkens a hall around the
 * target while they are. The saved flag says whether it leads; a stored count of the times it was
 * in vain ends it for good.
 */
#include "game/player/gallery/HiddenThingsWay.h"

#include "engine/data/Store.h"
#include "engine/draw/Label.h"
#include "game/core/Texts.h"
#include "game/player/gallery/FindFaultDataCtl.h"
#include "game/player/gallery/PictureChapters.h"
#include "game/ui/GuideBase.h"

static FindFaultDataCtl& Model() { return FindFaultDataCtl::Instance(); }

constexpr const char* kTurnedAway = "leftHiddenThings";  // how often
constexpr int kEnough = 2;

static void Set(bool leads) {
    if (std::exchange(Model().findFaultData->isIngoodsguide, leads) != leads)
        Model().SaveFindFaultData();
}

bool HiddenThingsWay::Leads() { return Model().findFaultData->isIngoodsguide; }

// A flag still set on entry means that the last visit began no picture. The first visit sets it at
// count 0, the second raises the count to 1 and still leads, the third reaches 2 and clears it.
void HiddenThingsWay::Enter() {
    if (Leads())
        Store::SetInt(kTurnedAway, Store::Int(kTurnedAway) + 1);
    const bool knowsDifferences = Model().GetStarNumByChapter(Differences, 1) > 0;
    const bool areNew = knowsDifferences && Model().findFaultData->findgoodsInfos.empty() && PictureChapters::StateOf(HiddenThings, 1) == Open;
    Set((Leads() || areNew) && Store::Int(kTurnedAway) < kEnough);
}

void HiddenThingsWay::End() { Set(false); }

void HiddenThingsWay::Point(const Object& hall, const Sought<Object>& target, int side, int text) {
    auto guide = hall.Find("guidebase");
    if (!guide)  // it has been given up here
        return;
    guide->SetActive(Leads());
    if (!Leads())
        return;
    auto& mask = *guide->Get<GuideBase>();
    mask.Guid(target, GuideBase::Rounded);
    mask.ShowArrowUI(target, side);
    // The count is filled up as well, or the next Enter would find the pictures new and lead
    // again.
    mask.givenUp = [] {
        Store::SetInt(kTurnedAway, kEnough);
        End();
    };
    guide->At<Label>("panel/text").SetText(Texts::Of(text));
}
