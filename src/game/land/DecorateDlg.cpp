/*
 * Lists the owned looks of one sight, marks the one in use and puts on another as soon as its row
 * is tapped. The opener has to set type before InitUI runs, since rows and title depend on it. A
 * choice is saved before UPDATEAOXIANIMG goes out, because the sight then reads the look from the
 * profile.
 */
#include "game/land/DecorateDlg.h"

#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/Tables.h"
#include "game/core/Texts.h"
#include "game/land/AoxianDecorate.h"

COMPONENT(DecorateDlg, BaseDialog);

void DecorateDlg::InitUI() {
    for (const auto& look : GameData::Instance().playInfo->aoxianList)
        if (look->type == ToText(type) && look->isGet == 1)
            AddRow(look);
    SetTitle(GameData::Instance().playInfoCtl.GetAoxianImg(ToText(type)));
}

// Whatever ends it, the map looks as before.
void DecorateDlg::OnDestroy() {
    if (closed)
        closed();
}

void DecorateDlg::AddRow(const Rec<AoxianDecorateInfo>& look) {
    auto rows = Owner().Find("view/list/content");
    // The list's first child is the pattern for the others.
    Object* row = rows->ChildAt(0)->Copy(rows);
    row->SetActive(true);
    // The row's name carries the path, by which Choose finds the one to mark.
    row->SetName(look->path);
    Image& icon = row->At<Image>("icon");
    icon.SetPicture("UIIcon/" + look->path);
    icon.Fit();
    row->Find("choose")->SetActive(look->isUsing == 1);
    row->Get<Button>()->clicked.Listen(this, [this, look] { Choose(look); });
}

void DecorateDlg::Choose(const Rec<AoxianDecorateInfo>& look) {
    GameData::Instance().playInfoCtl.SaveAoxianUse(look->path, type);
    EventManager::dispatchEvent(EventType::UPDATEAOXIANIMG, type);
    for (Object* row : Owner().Find("view/list/content")->Children())
        row->Find("choose")->SetActive(row->Name() == look->path);
    SetTitle(look->path);
}

void DecorateDlg::SetTitle(const std::string& path) {
    if (Rec<AoxianInfo> look = AoxianDecorate::GetAoxianInfoByImg(path))
        At<Label>("view/name").SetText(Texts::Of(ToInt(look->name)));
}
