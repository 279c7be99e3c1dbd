// For whoever balances the riddle: rows of any length, with as many decoys as one likes. Nothing is paid, saved or won here.

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/ScrollView.h"
#include "game/events/riddle/Pot.h"
#include "game/events/riddle/PotRow.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/TestCtl.h"

namespace {
// The buttons choose how many colours are hidden and how many decoys join them, ClickStartBtn()
// has the pot fill the lists, and ShowGame() draws whatever these hold.
class GuessColor : public BaseDialog {
public:
    void InitUI() override { UpdateUseNum(0); }
    void ChoseTrueNum(int num);
    void ChoseErrorNum(int num);
    void ClickStartBtn();
    void ClickResetBtn();
    void ClickColour(int colour);
    void ClickSlot(int slot);
    void ClickClose() { CloseAction(); }
    void UpdateUseNum(int num);

private:
    static constexpr int kColours = 8;  // the riddle itself has one less

    void Mark(const Ref<Object>& buttons, int chosen);
    void ShowGame();
    Task Come(int colour, int slot, bool stays);
    Task Return(Object* guest, int colour);
    // Needs at least one row on show; the click methods make sure of it by checking chosedList
    // first.
    PotRow& LastRow() const { return *m_rows->Content()->Children().back()->Get<PotRow>(); }

    int trueNum = 0, errorNum = 0, useNum = 0, m_others = 0;
    std::vector<int> trueList, allList;
    std::vector<Rec<ListInfo>> chosedList;
    // The pot works on these very fields: Hide() and Judge() change them, and ShowGame() reads the
    // outcome here.
    Pot m_pot{{m_others, trueList, allList, chosedList}};
    // False while a colour flies, since Come() and Return() hold on to objects that ShowGame()
    // would destroy.
    bool isCanClick = true;

    Ref<Label> useNumTf = Child("view/useNum");
    Ref<Object> trueItems = Child("view/trueItems"), errorItems = Child("view/errorItems"), clickCont = Child("view/clickCont");
    Ref<ScrollView> m_rows = Child("view/rows");
};
}
COMPONENT(GuessColor, BaseDialog, ChoseTrueNum, ChoseErrorNum, ClickStartBtn, ClickResetBtn, ClickColour, ClickSlot, ClickClose,
          UpdateUseNum);
static const bool s_opener = DialogManager::Add("OpenGuessColorTest", {.layout = "GuessColor", .again = DialogManager::Again::Nothing});
static const bool s_row = TestCtl::Add(7, {"riddle/button", "8245", [](const std::string&) {
    return DialogManager::Call("OpenGuessColorTest") != nullptr;
}});

// An index that no button has, such as -1, leaves them all white; the reset relies on that.
void GuessColor::Mark(const Ref<Object>& buttons, int chosen) {
    for (int i = 0; i < buttons->ChildCount(); ++i)
        buttons->ChildAt(i)->At<Image>("Image").SetTint(i == chosen ? Color{64, 172, 255} : Color{255, 255, 255});
}

void GuessColor::ChoseTrueNum(int num) {
    trueNum = num;
    // The first button stands for 2, so 4 marks the child at index 2. Decoys start at 0 and need
    // no such shift.
    Mark(trueItems, num - 2);
}

void GuessColor::ChoseErrorNum(int num) {
    errorNum = num;
    Mark(errorItems, num);
}

// Takes a change, not a total: 0 only redraws, and -useNum brings the count back to zero.
void GuessColor::UpdateUseNum(int num) {
    useNum += num;
    useNumTf->SetText(ToText(useNum));
}

// A game begins anew, whatever has been played.
void GuessColor::ClickStartBtn() {
    if (!isCanClick)
        return;
    m_pot.Hide(trueNum, errorNum, kColours);
    ShowGame();
}

void GuessColor::ClickResetBtn() {
    if (!isCanClick)
        return;
    trueNum = errorNum = 0;
    UpdateUseNum(-useNum);
    trueList.clear();
    allList.clear();
    chosedList.clear();
    Mark(trueItems, -1);
    Mark(errorItems, -1);
    ShowGame();
}

void GuessColor::ShowGame() {
    constexpr float kGap = 60;
    clickCont->DestroyChildren();
    for (size_t i = 0; i < allList.size(); ++i) {
        Object* choice = Layouts::Create("potColour", clickCont);
        choice->SetName(ToText(allList[i]));
        // Centred around the middle: five choices stand at -120, -60, 0, 60 and 120.
        choice->SetLocalPosition({kGap * (float(i) - float(allList.size() - 1) / 2), 0});
        choice->SetLocalScale(kGap / choice->Size().x);
        choice->Get<Image>()->SetPicture("riddle/" + ToText(allList[i]));
        choice->Get<Button>()->click = "ClickColour";
        choice->Get<Button>()->argument = ToText(allList[i]);
    }
    m_rows->Content()->DestroyChildren();
    for (const Rec<ListInfo>& row : chosedList) {
        Object* shown = Layouts::Create("potRow", m_rows->Content());
        shown->Get<PotRow>()->Show(row->list, trueList, row == chosedList.back());
    }
    After(m_rows->Content(), 0.03f, [this] { m_rows->GlideTo(m_rows->Range(), 0.1f); });
}

void GuessColor::ClickColour(int colour) {
    // Without a row the pot isn't asked at all; -1 is then refused below just like a row with no
    // free place.
    int slot = chosedList.empty() ? -1 : m_pot.FreeSlot();
    if (!isCanClick || slot < 0 || Closing())
        return;
    UpdateUseNum(1);
    // The free slot was read before Invite() changes the row. Any other answer than that slot
    // means that the colour has to fly back.
    Start(Come(colour, slot, m_pot.Invite(colour) == slot));
}

Task GuessColor::Come(int colour, int slot, bool stays) {
    constexpr float kFlight = 0.5f;
    isCanClick = false;
    auto choice = clickCont->Find(ToText(colour));
    Object* guest = choice->CopyLook(m_baseView);
    guest->SetPosition(choice->Position());
    choice->SetActive(false);
    MoveTo(guest, LastRow().SlotAt(slot)->Position(), kFlight);
    co_await Seconds(kFlight);
    // Return() takes over the guest and keeps clicks locked until it has landed.
    if (!stays) {
        Start(Return(guest, colour));
        co_return;
    }
    guest->Destroy();
    LastRow().Fill(slot, colour, PotRow::Invited);
    isCanClick = true;
    // Judge() changes the lists, so the whole game is drawn anew from them.
    if (m_pot.IsFull()) {
        m_pot.Judge();
        ShowGame();
    }
}

// Back to where it came from: it costs nothing.
Task GuessColor::Return(Object* guest, int colour) {
    constexpr float kFlight = 0.3f;
    isCanClick = false;
    auto choice = clickCont->Find(ToText(colour));
    MoveTo(guest, choice->Position(), kFlight);
    co_await Seconds(kFlight);
    guest->Destroy();
    choice->SetActive(true);
    // Takes back the one that ClickColour() counted, both for a refused colour and for one sent
    // back from its slot.
    UpdateUseNum(-1);
    isCanClick = true;
}

void GuessColor::ClickSlot(int slot) {
    // 0 stands for no colour, be it a locked dialog, no row or nothing to send back.
    int colour = isCanClick && !chosedList.empty() && !Closing() ? m_pot.SendBack(slot) : 0;
    if (!colour)
        return;
    Object* guest = clickCont->Find(ToText(colour))->CopyLook(m_baseView);
    // The choice is hidden as long as its colour sits in the row, so its copy has to be switched
    // on.
    guest->SetActive(true);
    guest->SetPosition(LastRow().SlotAt(slot)->Position());
    LastRow().Fill(slot, 0, PotRow::Empty);
    Start(Return(guest, colour));
}
