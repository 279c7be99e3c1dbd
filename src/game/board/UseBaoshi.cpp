#include "game/board/UseBaoshi.h"

#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "game/core/CommonUtils.h"
#include "game/core/GameModelManager.h"
#include "game/core/Hooks.h"

COMPONENT(UseBaoshi, BaseDialog, ClickYesBtn, ClickNoBtn);

void UseBaoshi::InitUI() {
    constexpr int kQuestion = 264;
    TextAt("view/desc")->SetText(Replace(CommonUtils::SetLanguageText(kQuestion), "|item|", CommonUtils::Sprite(itemId)));
    Image* made = Owner().Find("view/made")->Get<Image>();
    made->SetPicture(GameModelManager::Instance().IconOf(itemId));
    made->Fit();
}

void UseBaoshi::ClickYesBtn() {
    if (Closing())
        return;
    CloseAction();
    Hooks::newbieTask(25, 1);
    closeCallBack();
}

void UseBaoshi::ClickNoBtn() {
    if (Closing())
        return;
    CloseAction();
    closeCallBack1();
}
