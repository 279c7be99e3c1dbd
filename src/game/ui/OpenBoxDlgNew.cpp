#include "game/ui/OpenBoxDlgNew.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "game/core/CommonUtils.h"
#include "game/core/GameModelManager.h"
#include "game/core/Texts.h"
#include "game/ui/BoxContents.h"

COMPONENT(OpenBoxDlgNew, BaseDialog, ClickOpenEvent, ClickChangeBtn, ClickSelectEvent);
COMPONENT(SelectBoxConfig, BaseDialog, ClickOkBtn);
// With a chest's id it only shows what may be in it.
static const bool s_opener = DialogManager::Add("OpenBoxDlg", {
    .layout = "OpenBoxDlgNew", .sound = "popup_open", .pass = [](Object& dialog, const Value& itemId) {
        auto chest = dialog.Get<OpenBoxDlgNew>();
        chest->isShow = true;
        chest->UpdateBoxInfo(itemId.To<std::string>(), "");
    }});

constexpr int kChooseATreasure = 289;

static GameModelManager& Tables() { return GameModelManager::Instance(); }

static void ShowItem(Object* image, const std::string& itemId) {
    image->Get<Image>()->SetPicture(Tables().IconOf(itemId));
}

void OpenBoxDlgNew::UpdateBoxInfo(const std::string& itemId, const std::string& localPos) {
    boxitemId = itemId;
    m_localPos = localPos;
    m_boxInfo = Tables().boxDic().Get(itemId);
    type = m_boxInfo ? m_boxInfo->boxType : 0;
}

void OpenBoxDlgNew::Offer(const std::string& itemId, const std::vector<DropTypeInfo>& offers, const std::string& range) {
    boxitemId = itemId;
    type = AloneToChoose;
    m_given = offers;
    m_range = range;
}

void OpenBoxDlgNew::InitUI() {
    if (isShow)
        if (Rec<ItemInfo> item = Tables().GetItemInfoById(boxitemId))
            Owner().Find("view/caitiao/title")->Get<Label>()->SetText(Texts::Of(ToInt(item->itemName)));
    bool choose = type == ChainToChoose || type == AloneToChoose;
    Owner().Find("view/typelist0")->SetActive(!choose && !Waits());
    Owner().Find("view/openBtn")->SetActive(!choose && !isShow);
    Owner().Find("view/typelist1")->SetActive(choose);
    InitHeader();
    if (choose)
        InitOffers();
    else if (m_boxInfo)
        InitContents();
}

// The chest with its smaller and its greater brothers
void OpenBoxDlgNew::InitHeader() {
    std::vector<std::string> chain{boxitemId};
    Rec<TuJianInfo> page = Tables().GetTuJIanInfoByItemId(boxitemId);
    if (page && (type == ChainToOpen || type == ChainToChoose)) {
        chain.clear();
        for (const auto& run : Tables().GetTuJianTypeList(Tables().GetTuJianBuyBigType(page->bigType)))
            if (run.front()->type == page->type)
                for (const auto& entry : run)
                    chain.push_back(entry->itemId);
    }
    Object* row = Owner().Find("view/boxCont");
    Object* model = row->ChildAt(0);
    for (const std::string& id : chain) {
        Object* cell = model->Copy(row);
        ShowItem(cell->Find("icon"), id);
        cell->Find("jt")->SetActive(id != chain.back());
        cell->Find("chose")->SetActive(id == boxitemId);
        if (id == boxitemId)
            ScaleTo(cell->Find("icon"), 1.1f, 0.6f).Sway();
    }
    model->SetActive(false);
}

// What the player can't use yet, or needs no more, is left out.
static bool Useful(const std::string& itemId) {
    Rec<ItemInfo> item = Tables().GetItemInfoById(itemId);
    return item && CommonUtils::IsOfUse(*item);
}

std::vector<std::string> OpenBoxDlgNew::Contents() const {
    auto entries = ForThisPlayer(*m_boxInfo);
    for (const auto& group : {Tables().ChangeItemList(boxitemId, m_boxInfo->list1), m_boxInfo->list2, m_boxInfo->list3,
                              m_boxInfo->list4})
        entries.insert(entries.end(), group.begin(), group.end());
    std::vector<std::string> ids;
    for (const std::string& entry : entries)
        if (std::string id = entry.substr(0, entry.find(',')); Useful(id))
            ids.push_back(id);
    return ids;
}

// A touch tells more about the item.
void OpenBoxDlgNew::ShowExplained(Object* cell, const std::string& itemId) {
    ShowItem(cell->Find("icon"), itemId);
    cell->Get<Button>()->clicked.Listen(this, [this, cell, itemId] { ClickDescPage(Tables().GetItemInfoById(itemId), cell); });
}

bool OpenBoxDlgNew::Waits() const {
    return m_boxInfo && !m_boxInfo->list1.empty() && Tables().ChangeItemList(boxitemId, m_boxInfo->list1).empty();
}

void OpenBoxDlgNew::InitContents() {
    constexpr int kOpensWithTheTown = 140000;
    if (Waits())
        TextAt("view/descTf")->SetText(Texts::Of(kOpensWithTheTown));
    Object* list = Owner().Find("view/typelist0/content");
    Object* model = list->ChildAt(0);
    for (const std::string& id : Contents())
        ShowExplained(model->Copy(list), id);
    model->SetActive(false);
}

void OpenBoxDlgNew::InitOffers() {
    Rec<ItemInfo> item = Tables().GetItemInfoById(boxitemId);
    bool statues = item && item->itemType == "102";
    auto offers = !m_given.empty() ? m_given
                : statues          ? Tables().GetStatueBoxDrop(ToInt(boxitemId))
                                   : Tables().GetDropTypeList(ToInt(boxitemId));
    if (statues)
        std::stable_sort(offers.begin(), offers.end(), [](const auto& a, const auto& b) { return a.roleId > b.roleId; });
    Owner().Find("view/descTf")->Get<Label>()->SetText(Texts::Of(kChooseATreasure));
    Object* list = Owner().Find("view/typelist1/content");
    Object* model = list->ChildAt(0);
    for (const DropTypeInfo& offer : offers) {
        Object* row = model->Copy(list);
        ShowExplained(row->Find("item"), ToText(offer.itemdId));
        row->Find("head")->SetActive(statues);
        if (statues)
            ShowItem(row->Find("head/icon"), ToText(offer.roleId));
        row->Find("num")->Get<Label>()->SetText(CountOf(offer.dropNum));
        row->Find("btn")->SetActive(!isShow);
        row->Find("btn")->Get<Button>()->argument = ToText(int(m_offers.size()));
        m_offers.emplace_back(offer.itemdId, offer.dropNum);
    }
    model->SetActive(false);
}

void OpenBoxDlgNew::ClickOpenEvent() {
    CloseAction(Waits() ? std::function<void()>() : std::exchange(callBackOpen, {}));
}

void OpenBoxDlgNew::OfferTrade(const std::string& picture, int num, std::function<void()> trade) {
    constexpr int kTrade = 675;
    constexpr float kBeside = 160;
    callBackOpens = std::move(trade);
    Object& button = At<Object>("view/changeBtn");
    button.SetActive(true);
    button.Find("row/icon")->Get<Image>()->SetPicture(picture);
    button.Find("row/text")->Get<Text>()->SetText(Texts::Of(kTrade) + " x" + ToText(num));
    Object& open = At<Object>("view/openBtn");
    open.SetLocalPosition(open.LocalPosition() + Vec3(kBeside, 0));
}

void OpenBoxDlgNew::ClickChangeBtn() { CloseAction(std::exchange(callBackOpens, {})); }

void OpenBoxDlgNew::ClickSelectEvent(int offer) {
    auto* question = offer < int(m_offers.size()) ? DialogManager::Open<SelectBoxConfig>("SelectBoxConfigPanel", "popup_open") : nullptr;
    if (!question)
        return;
    auto [itemId, num] = m_offers[size_t(offer)];
    question->InitPanel(ToText(itemId), CountOf(num));
    question->okCallBack = [self = Ref<OpenBoxDlgNew>(this), itemId, num] {
        if (!self || self->Closing())
            return;
        if (self->ClickCallBack)
            self->ClickCallBack(itemId, num);
        self->CloseAction();
    };
}

void SelectBoxConfig::InitPanel(const std::string& itemId, const std::string& count) {
    ShowItem(Owner().Find("view/icon"), itemId);
    Owner().Find("view/num")->Get<Label>()->SetText(count);
}

void SelectBoxConfig::ClickOkBtn() {
    if (Closing())
        return;
    if (okCallBack)
        okCallBack();
    CloseAction();
}
