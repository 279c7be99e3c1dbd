#include "engine/anim/Figure.h"
#include "engine/core/Strings.h"
#include "engine/sound/Sounds.h"
#include "game/calendar/TrackDlg.h"
#include "game/core/rows/DressListInfo.h"
#include "game/events/costumes/DressEvent.h"
#include "game/land/ItemCreateManager.h"

static DressEvent& Party() { return DressEvent::Instance(); }

static const bool s_opener = DialogManager::Add("OpenDressDlg", {
    .layout = "DressDialog", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});

namespace {
// The gifts, the tailor's errands, and the costume that it is all about
class DressDialog : public TrackDlg {
public:
    void ClickGetBtn(int errand);
    void ClickFindBtn();
    void ClickHelpBtn() { DialogManager::Open("DressDescDlg"); }
    void ClickFaDaJing() { DialogManager::Call("OpenYiGuiDlog", Party().Costume().dressInfoId); }

protected:
    void Refresh() override;

private:
    void ShowErrand(const DressTaskInfo& errand, Object& card);
};
}
COMPONENT(DressDialog, TrackDlg, ClickGetBtn, ClickFindBtn, ClickHelpBtn, ClickFaDaJing);

void DressDialog::Refresh() {
    constexpr float kMiddle = -120;
    TrackDlg::Refresh();
    if (!Party().HasRun())
        return;
    Object& cards = At<Object>("view/errands");
    cards.SetLocalPosition({cards.LocalPosition().x, Party().Errands().size() > 1 ? kMiddle : kMiddle - 70});  // one alone stands in the middle
    for (int i = 0; i < cards.ChildCount(); ++i) {
        cards.ChildAt(i)->SetActive(i < int(Party().Errands().size()));
        if (cards.ChildAt(i)->Active())
            ShowErrand(*Party().Errands()[size_t(i)], *cards.ChildAt(i));
    }
    auto& role = At<Figure>("view/preview/role");
    role.SetData("costume_" + ToText(Party().Costume().dressInfoId));
    role.Play(0, "stand2", true);
}

void DressDialog::ShowErrand(const DressTaskInfo& errand, Object& card) {
    auto needs = Party().Needs(errand);
    Object* row = card.Find("needs");
    for (int i = 0; i < row->ChildCount(); ++i) {
        Object* cell = row->ChildAt(i);
        cell->SetActive(i < int(needs.size()));
        if (!cell->Active())
            continue;
        const auto& need = needs[size_t(i)];
        int held = int(ItemCreateManager::Instance()->GetItemListByItemId(ToText(need.itemId)).size());
        cell->Get<RewardCell>()->Show(need);
        cell->Find("num")->Get<Text>()->SetText(ToText(held) + "/" + ToText(need.itemNum));
        cell->Find("check")->SetActive(held >= need.itemNum);
    }
    card.Find("rewards/cell")->Get<RewardCell>()->Show(GiftTrack::ParseRewards(errand.reward).at(0));
    card.Find("rewards/points/num")->Get<Text>()->SetText("x" + ToText(errand.rewardScore));
    bool ready = Party().CanDo(errand);
    card.Find("getBtn")->SetActive(ready);
    card.Find("findBtn")->SetActive(!ready);
}

void DressDialog::ClickGetBtn(int errand) {
    if (Closing() || errand >= int(Party().Errands().size()))
        return;
    Rec<DressTaskInfo> done = Party().Errands()[size_t(errand)];
    Vec3 from = At<Object>("view/errands").ChildAt(errand)->Find("rewards/cell")->Position();
    if (!Party().Do(done))
        return;
    Sounds::Play("gnome_build");
    Give(GiftTrack::ParseRewards(done->reward).at(0), from);
}

void DressDialog::ClickFindBtn() {
    if (Party().IsOpen())
        Party().FindWardrobe();
    CloseAction();
}
