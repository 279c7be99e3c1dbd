#pragma once

#include "game/board/Floating.h"
#include "game/core/FeiJiInfo.h"
#include "game/core/Hooks.h"
#include "game/core/ItemReawrdInfo.h"

class BaseDialog;

// The plane that brings rewards. In a dialog it takes them aboard; on the map it waits until a tap drops them onto free
// cells, and flies off when its basket is empty. Its delivery is saved, so it comes back with the map.
class FeiJIItem : public Floating {
public:
    void OnShow() override;
    void OnPress(const Touch& touch) override;

    // A dialog has put something aboard. It is shown also when it has gone to another map already, and isn't in the delivery.
    void Carry(const ItemReawrdInfo& reward);
    // Shows what it carries.
    void UpdateFeiJiInfo(const Rec<FeiJiInfo>& info);
    const Rec<FeiJiInfo>& Info() const { return m_feijiInfo; }
    // Something has just come aboard.
    void PlayFeiruEffect();
    // It is out of sight while a new coast is tried on.
    void ShowSeaboardPreviewEvent(int shown);
    // Puts down what belongs to an event, without a tap. The rest stays aboard.
    void DropItemAuto();
    void ShowJianTou();  // an arrow stands over it for a while
    Vec3 Home() const;   // where it stands, or will when it has landed
    // Leaves its dialog for the middle of the map that is seen, or for the plane of a world that hides the map. What has gone to
    // another map flies to the button that leads there.
    void Land(const Rec<FeiJiInfo>& info);

    // From where nobody sees it
    void ComeIntoView();

    // Brings every delivery that has no plane yet: from a place, or to where it stood before.
    static void CreateFeiJi(const Vec3* from = nullptr);

    // Those before a thing fly aside, since an arrow shows it to the player.
    static void Uncover(const Object& thing);

    // What is done with a plane that has landed, by the name that it had in its dialog.
    static inline Hook<void(const std::string& shipName, FeiJIItem& plane)> landed;
    // A finger has taken one elsewhere.
    static inline Hook<void(FeiJIItem& plane)> pushed;

protected:
    void Clicked() override;
    bool Rested() override;
    void Left() override;
    void LetGo() override;
    void PutDown() override;

private:
    static FeiJIItem* CreateFeijiByInfo(const Rec<FeiJiInfo>& info, Vec3 place);
    static std::vector<Rec<FeiJiInfo>> Waiting();
    static void BringNext();
    int HidesNow() const;
    void MakeWay();
    void FlyNear(Vec3 wanted);
    void RiseAbove();
    void Stand();
    void ShowHull();
    void FlyHome();
    void HandOver(BaseDialog& world);
    void DestroyFeiji();

    Rec<FeiJiInfo> m_feijiInfo;
    FeiJiInfo m_away;  // what it only shows
    Ref<Object> m_trans = Child("view");
    Ref<Object> m_tips;
    int m_hides = 0;  // so many things, when it was last looked at
};
