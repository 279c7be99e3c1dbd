/*
 * Shows the news one page at a time. The popup queue and the button beside the map both go through
 * Open, which needs at least one piece of news. InitUI marks the news as opened, drops the queued
 * popup and starts at page 0. From then on ShowPage makes each change of page: arrows, counter and
 * texts at once, the picture when it has loaded.
 */
#include "game/player/settings/CummunityPanel.h"

#include <algorithm>

#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "game/core/CommondInfo.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/Texts.h"
#include "game/net/AdManager.h"
#include "game/net/NetManager.h"
#include "game/player/letters/Letterbox.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/SideButtons.h"

COMPONENT(CummunityPanel, BaseDialog, ClickLeftOrRight, ClickDiscord, ClickIg);

Object* CummunityPanel::Open() {
    constexpr int kNoNews = 3124;
    if (!CommondInfo::GetCummunityInfos().empty())
        return DialogManager::Open("CummunityPanel");
    Hooks::showTip(kNoNews);
    return nullptr;
}

static const bool s_popup = PopupQueue::AddOpener(Letterbox::kNews, [](const DlgInfo&) {
    // Tested here as well, so that the queue passes over it without the tip that Open would show.
    return CommondInfo::GetCummunityInfos().empty() ? nullptr : CummunityPanel::Open();
});

namespace {
// Stands beside the map as long as there is something to read.
class NewsBtn : public Component {
public:
    void UpdateView() { Owner().Find("redPoint")->SetActive(true); }
    void ClickNews() { CummunityPanel::Open(); }
};
}
COMPONENT(NewsBtn, Component, UpdateView, ClickNews);

void CummunityPanel::InitUI() {
    // A copy of the list, so the number and order of pages hold while the dialog is open.
    cummunityInfos = CommondInfo::GetCummunityInfos();
    Saved<Rec<PlayInfo>>& player = GameData::Instance().playInfo;
    player->alreadyOpenCummunity = true;
    player.Save();
    PopupQueue::DropFromList(Letterbox::kNews);  // they may have opened it by its button
    EventManager::dispatchEvent(EventType::USEHEADIMAGEEVENT);
    SideButtons::Update();
    ShowPage(0);
}

void CummunityPanel::ClickLeftOrRight(int way) { ShowPage(currentpage + way); }

void CummunityPanel::ShowPage(int page) {
    int pages = int(cummunityInfos.size());
    // A step beyond either end does nothing.
    if (page < 0 || page >= pages)
        return;
    currentpage = page;
    // With three pages, page 0 hides the left arrow, shows the right one and reads 1/3; a single
    // page has no counter.
    Owner().Find("view/left")->SetActive(page > 0);
    Owner().Find("view/right")->SetActive(page < pages - 1);
    At<Label>("view/page").SetText(pages > 1 ? ToText(page + 1) + "/" + ToText(pages) : "");
    const CummunityInfo& info = *cummunityInfos[size_t(page)];
    auto text = std::ranges::find(info.msg, Texts::GetSysLanguage(), &CummunityLanInfo::language);
    if (text == info.msg.end())
        return;
    At<Label>("view/titleText").SetText(text->title);
    At<Label>("view/contentText").SetText(text->content);
    // Hidden until the new picture is there, or the last page's would stand beside these texts.
    webimg->Owner().SetActive(false);
    if (info.img.empty())
        return;
    NetManager::LoadPicture(info.img, [self = Ref<CummunityPanel>(this), page](const std::string& picture) {
        // The dialog may be gone or on another page by now; without a picture the frame stays
        // hidden.
        if (!self || self->currentpage != page || picture.empty())
            return;
        self->webimg->SetPicture(picture);
        self->webimg->Owner().SetActive(true);
    });
}

void CummunityPanel::ClickDiscord() { AdManager::OpenDcGroup(); }
void CummunityPanel::ClickIg() { AdManager::OpenIgGroup(); }
