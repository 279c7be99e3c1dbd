#pragma once

#include "game/core/EventManager.h"
#include "game/life/pets/PetSystemCtl.h"
#include "game/ui/BaseDialog.h"

// The oak in which the pets live. The chosen one sits in front of it; beside it stands what it helps with. On the branch
// hang the lanterns: while one burns, the pet in it helps.
class PetDlg : public BaseDialog {
public:
    void OnCreate() override;
    void OnResize() override;
    void InitUI() override;

    // Who is chosen at first
    void InitPetId(int value) { m_first = value; }
    void ClickChoujiangBtn();
    void ClickBagBtn();
    void ClickAddStarBtn();
    void ClickActivityBtn();
    void ClickUpLevelBtn();
    void ClickShowBtn();
    void ClickGetBtnEvent();
    void ClickExpEvent(int index);

private:
    struct Hollow {
        Rec<PetData> pet;
        Ref<Object> entry;
    };
    void ShowHollows();
    void ShowHollow(const Hollow& hollow);
    void Choose(const Rec<PetData>& pet);
    void ChooseOwn();
    void ShowChosen();
    void ShowLevels(const PetConfig& row);
    void ShowHelp();
    void ShowFruit();
    void ShowLanterns();
    void ShowLantern(Object& lantern, const Rec<PetBuffGridData>& grid);
    void ClickLantern(const Rec<PetBuffGridData>& grid);
    void OpenBuyGrid(const Rec<PetBuffGridData>& grid);
    void Animate(const std::string& ended);
    void Say(int text);
    void UpdatePanel(const EventData&);
    void UpdateBagRed(const EventData&);
    void LanternOut(const EventData& event);

    int m_first = 0;
    int m_stands = 0;  // how often it stands about until it does something
    Rec<PetData> m_pet;
    std::vector<Hollow> m_hollows;
};
