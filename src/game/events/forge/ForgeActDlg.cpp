#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "game/board/BaseItem.h"
#include "game/calendar/TrackDlg.h"
#include "game/core/GameModelManager.h"
#include "game/core/Stories.h"
#include "game/events/forge/ForgeEvent.h"
#include "game/land/ItemCreateManager.h"
#include "game/ui/StoryDialogNew.h"

static ForgeEvent& Forge() { return ForgeEvent::Instance(); }

namespace {
// The smith's wish, what he forges for it, and the gifts.
class ForgeActDlg : public TrackDlg {
public:
    void ClickGetBtn();
    void HandIn();
    void ClickFindBtn();
    void ClickHelpBtn() { DialogManager::Open("ForgeShowDlg"); }
    void OnDestroy() override { Forge().DropKuang(); }

protected:
    void Refresh() override;
};

// The smith on the map, with his wish in a bubble
class ForgeNpc : public Component {
public:
    void OnCreate() override {
        GiftTrack::changed.Add(0, this, [this] { UpdateItem(); });
    }
    void OnFirstFrame() override { UpdateItem(); }
    void UpdateItem();
    void ClickTips() { Forge().Open(); }
};
}
COMPONENT(ForgeActDlg, TrackDlg, ClickGetBtn, ClickFindBtn, ClickHelpBtn);
COMPONENT(ForgeNpc, Component, ClickTips);

// Cells of a row, as many as there are wishes
static void ShowNeeds(Object& row) {
    auto needs = Forge().Needs();
    for (int i = 0; i < row.ChildCount(); ++i) {
        Object* cell = row.ChildAt(i);
        cell->SetActive(i < int(needs.size()));
        if (i >= int(needs.size()))
            continue;
        const auto& need = needs[size_t(i)];
        int held = ForgeEvent::OnBoard(need.itemId);
        if (auto* shown = cell->Get<RewardCell>())
            shown->Show(need);
        else
            cell->Find("icon")->Get<Image>()->SetPicture(GameModelManager::Instance().IconOf(ToText(need.itemId)));
        cell->Find("num")->Get<Label>()->SetText(ToText(held) + "/" + ToText(need.itemNum));
        cell->Find("check")->SetActive(held >= need.itemNum);
    }
}

void ForgeActDlg::Refresh() {
    TrackDlg::Refresh();
    if (!Forge().HasRun())
        return;
    ShowNeeds(At<Object>("view/wish/needs"));
    Object& given = At<Object>("view/wish/rewards");
    auto forged = Forge().Forges();
    for (int i = 0; i < given.ChildCount() - 1; ++i) {
        given.ChildAt(i)->SetActive(i < int(forged.size()));
        if (i < int(forged.size()))
            given.ChildAt(i)->Get<RewardCell>()->Show({ToInt(forged[size_t(i)]), 1});
    }
    TextAt("view/wish/rewards/points/num")->SetText("x" + ToText(Forge().run->curTask->rewardJf));
    bool enough = Forge().IsOpen() && Forge().IsEnoughCurTask();
    At<Object>("view/wish/getbtn").SetActive(enough);
    At<Object>("view/wish/findbtn").SetActive(!enough);
}

// Before he lights his fire for the first time, the smith has a word to say.
void ForgeActDlg::ClickGetBtn() {
    constexpr int kFirstWish = 1, kGoodStuff = 3690;
    if (Closing() || !Forge().IsOpen() || !Forge().IsEnoughCurTask() || Scene::Find<StoryDialogNew>())
        return;
    if (Forge().run->curTask->taskId != kFirstWish)
        return HandIn();
    auto* story = DialogManager::Open<StoryDialogNew>("StroyDialogNew", "");
    story->UpdateBySotryId(kGoodStuff);
    Stories::Drop(kGoodStuff);  // it belongs to this moment, which comes again when it is broken off
    story->closeCallBack = [self = Ref<ForgeActDlg>(this)](int) {
        if (self)
            self->HandIn();
    };
}

void ForgeActDlg::HandIn() {
    if (Forge().HandIn())
        Sounds::Play("gnome_build");
}

void ForgeActDlg::ClickFindBtn() {
    if (Forge().IsOpen())
        Forge().FindSmithy();
    CloseAction();
}

void ForgeNpc::UpdateItem() {
    if (Forge().IsOpen())
        ShowNeeds(*Owner().Find("tips/needs"));
}
