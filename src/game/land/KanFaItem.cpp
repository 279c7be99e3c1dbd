#include "game/land/KanFaItem.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/app/App.h"
#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/Slider.h"
#include "game/board/GameMapInfoManager.h"
#include "game/board/ItemPanel.h"
#include "game/core/CommonUtils.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/GameModelManager.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/Stories.h"
#include "game/core/Texts.h"
#include "game/land/ItemCreateManager.h"

COMPONENT(KanFaItem, BaseItem, GoBackWork, DestroyPanel, ClickCaiJi);

static const bool s_classes = ItemCreateManager::items.OfKind(ItemInfo::RichTree, Use<KanFaItem>) &&
                              ItemCreateManager::items.OfKind(ItemInfo::Felling, Use<KanFaItem>);

constexpr int kShortStep = 3600;
constexpr int kStepTimeBuff = 12030;

static PlayInfoCtl& Player() { return GameData::Instance().playInfoCtl; }

// Rows and record

void KanFaItem::OnCreate() {
    App::resumed.Listen(this, [this] { RefreshLeftTime(); });
}

void KanFaItem::updateItemSprite(const Rec<MapTileInfo>& tileInfo) {
    BaseItem::updateItemSprite(tileInfo);
    auto& model = KanFaModel::Instance();
    if (m_kanFaSateInfo && m_kanFaSateInfo->localplace != tileInfo->localPos) {
        if (auto worker = Player().GetWorkerInfoByLocal(m_kanFaSateInfo->localplace)) {
            worker->position = tileInfo->localPos;
            GameData::Instance().playInfo.Save();
        }
        m_kanFaSateInfo->localplace = tileInfo->localPos;
        Save();
    }
    if (!m_kanFaSateInfo)
        m_kanFaSateInfo = model.GetKanFaStateInfo(tileInfo->localPos);
    if (!m_kanFaSateInfo) {
        m_kanFaSateInfo = std::make_shared<KanFaStateInfo>();
        m_kanFaSateInfo->localplace = tileInfo->localPos;
        model.AddKanFaState(m_kanFaSateInfo);
    }
    m_kanfaList = GameModelManager::Instance().GetKanFaInfoByItemId(tileInfo->itemId);
    std::stable_sort(m_kanfaList.begin(), m_kanfaList.end(), [](const auto& a, const auto& b) { return a->step < b->step; });
    GetNexInfo();
    RefreshLeftTime();
    UpdateKanfaInfo();
}

void KanFaItem::GetNexInfo() {
    for (const auto& row : m_kanfaList)
        if (row->step - 1 == m_kanFaSateInfo->step)
            m_nextInfo = row;
    if (!m_nextInfo && !m_kanfaList.empty())
        m_nextInfo = m_kanfaList.back();
}

// What stands over it: the worker with the time left, or what waits to be taken.
void KanFaItem::UpdateKanfaInfo() {
    const KanFaStateInfo& info = *m_kanFaSateInfo;
    if (info.state == KanFaStateInfo::Working && !workSpineAni) {
        ShowWorker("work2");
        ShowTimeCount();
    }
    if (!info.dropList.empty())
        ShowItemTips(info.dropList.front());
    else if (info.state == KanFaStateInfo::Done && m_nextInfo && !m_nextInfo->lastDropId.empty())
        ShowItemTips(m_nextInfo->lastDropId);
    else
        HideItemTips();
}

int KanFaItem::StepTime() const {
    float buff = Hooks::petBuff(kStepTimeBuff);
    return buff == 0 ? m_nextInfo->needTime : int((1 - buff) * float(m_nextInfo->needTime));
}

// Work

void KanFaItem::ClickPrefaItem() {
    ClickAni();
    if (m_tileInfo->limit)
        return ShowLimitOpenTips();
    if (!m_nextInfo)
        return;
    Sounds::Play("object_tap");
    if (m_kanFaSateInfo->state == KanFaStateInfo::Done)
        createItems();
    else if (m_kanFaSateInfo->state == KanFaStateInfo::Idle)
        ShowCaiJITips();
    else if (m_countTime)
        m_countTime->ClickForFree();
}

int KanFaItem::TapHint() const {
    if (m_tileInfo->limit)
        return BaseItem::TapHint();
    if (m_kanFaSateInfo->state == KanFaStateInfo::Done)
        return Texts::tapToCollect;
    return m_kanFaSateInfo->state == KanFaStateInfo::Working ? Texts::workerIsBusy : Texts::sendWorker;
}

// Something for the next friend or a statue comes first.
static std::vector<std::string> MayGive(int dropId) {
    constexpr size_t kMost = 4;
    GameModelManager& tables = GameModelManager::Instance();
    std::vector<std::string> ids;
    if (Rec<DropInfo> drops = tables.GetDropInfo(dropId)) {
        size_t friends = size_t(GameData::Instance().playInfo->roleLevel);
        if (friends < drops->roleCaiLiaos.size())
            ids.push_back(Split(drops->roleCaiLiaos[friends], ',')[0]);
        if (!drops->diaoXiangCaiLiaos.empty())
            ids.push_back(Split(drops->diaoXiangCaiLiaos[0], ',')[0]);
    }
    for (const std::string& id : tables.DropAllItemType(dropId))
        ids.push_back(id);
    ids.resize(std::min(ids.size(), kMost));
    return ids;
}

void KanFaItem::ShowCaiJITips() {
    Object* tips = ItemPanel::Toggle("CaiJiTips", &Owner());
    if (!tips)
        return;
    auto write = [&](const char* path, const std::string& text) { tips->Find(path)->Get<Label>()->SetText(text); };
    write("view/bar/text", ToText(m_kanFaSateInfo->step) + "/" + ToText(int(m_kanfaList.size())));
    tips->Find("view/bar")->Get<Slider>()->SetValue(float(m_kanFaSateInfo->step) / float(m_kanfaList.size()));
    Object* model = tips->Find("view/content/icon");
    for (const std::string& id : MayGive(m_nextInfo->dropId)) {
        Object* icon = model->Copy(model->Parent());
        icon->SetActive(true);
        icon->Get<Image>()->SetPicture(GameModelManager::Instance().IconOf(id));
    }
    write("view/time", CommonUtils::SetLanguageText(980) + "  " + TimeUtil::FormatTime(StepTime()));
    if (m_nextInfo->needTiLi > 0)
        write("view/btn/row/text", ToText(m_nextInfo->needTiLi));
    else {
        write("view/btn/row/text", CommonUtils::SetLanguageText(430));
        tips->Find("view/btn/row/icon")->SetActive(false);
    }
}

void KanFaItem::DestroyPanel() { ItemPanel::Close(&Owner()); }

// The tutorial waits for somebody to be sent to work. Its arrows may have outlived the lesson.
static void GoOnWithTutorial(Object& board) {
    GameData& game = GameData::Instance();
    if (game.guidId == 3 || game.guidId == 9)
        Store::SetInt("GuideId", ++game.guidId);
    board.SendDown("HideJianTou");
}

void KanFaItem::ClickCaiJi() {
    KanFaStateInfo& info = *m_kanFaSateInfo;
    int cost = m_nextInfo->needTiLi;
    if (info.state != KanFaStateInfo::Idle || (cost >= 1 && !Player().GetTiLiIsEnough(cost)))
        return;
    Rec<WorkerInfo> worker = Player().GetFreeWorkNum() > 0 ? Player().GetFreeTimeWorker() : nullptr;
    if (!worker)
        return Hooks::showTip(Texts::workersAreBusy);
    info.leftTime = StepTime();
    info.curTime = info.lastTime = Clock::Now();
    info.watchTvTime = info.leftTime <= kShortStep ? 1 : 3;
    info.workerId = worker->workerId;
    info.state = KanFaStateInfo::Working;
    worker->state = 1;
    worker->position = m_tileInfo->localPos;
    worker->leftTime = info.leftTime;
    Save();
    Player().CostTiLi(cost);
    UserTiLiScore(cost);
    PetBuffBackMainTili(cost);
    GameData::Instance().playInfo.Save();
    DestroyPanel();
    ShowWorker(info.leftTime < 1 ? "work4" : "work1");
    if (info.leftTime > 0) {
        ShowTimeCount();
        m_countTime->OfferFinishNow();
    }
    EventManager::dispatchEvent(EventType::UPDATEPLAYLEVELEXP);
    GoOnWithTutorial(*Owner().Parent());
}

// He takes up his tool, works on until the time is over, and is glad.
void KanFaItem::ShowWorker(const char* clip) {
    static const char* const kWorkers[] = {"gong1", "gong2"};
    int id = m_kanFaSateInfo->workerId;
    if (!workSpineAni) {
        Object* worker = Object::Create("worker", &Owner());
        worker->SetLocalPosition({0.62f, -0.3f});
        workSpineAni = &worker->Add<Figure>();
        workSpineAni->SetHeight(56);
        workSpineAni->SetOrder(1);
    }
    Figure* figure = workSpineAni;
    figure->SetData(id == 0 || id == 1 ? kWorkers[id] : "gong0");
    figure->Play(0, clip, std::string(clip) == "work2");
    figure->OnClipEnd(this, [this, figure](const std::string& ended) {
        if (ended == "work3" || ended == "work4")
            PlayAniOver();
        else if (m_kanFaSateInfo->StepLeft() < 1)
            figure->Play(0, "work3", false);
        else if (ended == "work1")
            figure->Play(0, "work2", true);
    });
    Sounds::Play("sound_collecting");
}

// When the time is over the worker finishes his stroke.
void KanFaItem::ShowTimeCount() {
    if (m_countTime)
        return;
    Rec<KanFaStateInfo> info = m_kanFaSateInfo;
    m_countTime = CountTimeScript::Create(&Owner(), {
        .itemId = m_itemInfo->itemId,
        .left = [info] { return int(std::max<int64_t>(0, info->StepLeft())); },
        .hurry = [info](int seconds) {
            info->leftTime = std::max(0, info->leftTime - seconds);
            KanFaModel::Instance().kanFaList.SaveSoon();
        },
        .videos = {info, &info->watchTvTime},
        .stop = [this] { ClickStop(); },
        .over = [] {},
    });
}

// The stamina is gone; the step starts over.
void KanFaItem::ClickStop() {
    if (m_kanFaSateInfo->state != KanFaStateInfo::Working)
        return;
    m_kanFaSateInfo->state = KanFaStateInfo::Idle;
    m_kanFaSateInfo->leftTime = 0;
    FreeWorker();
    Save();
    if (m_countTime)
        m_countTime->End();
    UpdateKanfaInfo();
}

void KanFaItem::FreeWorker() {
    if (workSpineAni)
        workSpineAni->Owner().Destroy();
    if (auto worker = Player().GetWorkerInfoByLocal(m_kanFaSateInfo->localplace)) {
        Player().ResetWorkerState(worker->workerId);
        EventManager::dispatchEvent(EventType::UPDATEPLAYLEVELEXP);
    }
}

// Work that came to its end while nobody looked is done at once.
void KanFaItem::RefreshLeftTime() {
    if (m_kanFaSateInfo && m_kanFaSateInfo->state == KanFaStateInfo::Working && m_kanFaSateInfo->StepLeft() < 1)
        PlayAniOver();
}

void KanFaItem::PlayAniOver() {
    KanFaStateInfo& info = *m_kanFaSateInfo;
    if (info.state != KanFaStateInfo::Working)
        return;
    ++info.step;
    info.leftTime = 0;
    info.state = KanFaStateInfo::Done;
    FreeWorker();
    info.workerId = -1;
    info.dropList = CommonUtils::AddCreateItemToList(GameModelManager::Instance().GetDropItemList(m_nextInfo->dropId));
    Hooks::dailyTask(9, 1);
    if (m_countTime)
        m_countTime->End();
    bool nothingToTake = info.dropList.empty() && m_nextInfo->lastDropId.empty() && IsLastStep();
    GetNexInfo();
    Save();
    UpdateKanfaInfo();
    if (nothingToTake)
        After(&Owner(), 1, [this] { HarvestComplete(); });
}

// Harvest

void KanFaItem::createItems() {
    KanFaStateInfo& info = *m_kanFaSateInfo;
    if (!info.dropList.empty()) {
        if (!Board().CreateItemByList(info.dropList, info.localplace, Owner().Position()))
            return;
        Sounds::Play("drop_object");
        Save();
    }
    HarvestComplete();
}

void KanFaItem::HarvestComplete() {
    KanFaStateInfo& info = *m_kanFaSateInfo;
    UpdateKanfaInfo();
    if (info.state != KanFaStateInfo::Done || !info.dropList.empty())
        return;
    auto& profile = GameData::Instance().playInfo;
    int exp = m_nextInfo->addExp;
    profile->curExp += exp;
    profile.Save();
    Hooks::rewardFlies(ItemIds::experience, Owner().Position(), exp);
    ShowAddItem(ItemIds::experience, exp);
    info.state = KanFaStateInfo::Idle;
    Save();
    if (!IsLastStep())
        return UpdateKanfaInfo();
    Hooks::mainTask(6, m_itemInfo->itemId);
    Stories::Felled(m_itemInfo->itemId);
    GlobalManager::mainMapCtl().OpenAllNear(info.localplace);
    YuanDifun();
}

void KanFaItem::YuanDifun() {
    std::string cell = m_kanFaSateInfo->localplace, last = m_nextInfo->lastDropId;
    ItemCreateFactory& board = Board();
    Object* ghost = Owner().CopyLook(Owner().Parent());
    ScaleTo(ghost, 0.1f, 0.2f).OnEnd([ghost = Ref<Object>(ghost)] { ghost->Destroy(); });
    Owner().Send("DestroyItem");
    if (!last.empty())
        board.CreateItemByIdLocal(last, cell);
}

void KanFaItem::GoBackWork() {
    if (!m_kanFaSateInfo)
        return;
    if (m_countTime)
        m_countTime->End();
    FreeWorker();
    KanFaModel::Instance().RemoveKanFa(std::exchange(m_kanFaSateInfo, nullptr));
}
