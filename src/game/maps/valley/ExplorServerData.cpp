// The whole expedition travels as one member of the cloud document, its blanket included.

#include "game/board/GameMapInfoManager.h"
#include "game/core/Models.h"
#include "game/maps/valley/ExplorModel.h"
#include "game/maps/valley/ExplorOpenCtl.h"

namespace {
// The first five members are filled by position in WriteMember, so their order here matters there.
// openmapkeys and openmaptiles run side by side: a tile belongs to the key at the same index, so
// both must grow together.
struct ExplorServerData {
    Rec<ExplorOpenData> explorOpenData;
    Rec<ExplorData> explorData;
    std::vector<Rec<ExplorTaskInfo>> explorTaskInfos;
    std::vector<Rec<OpenTimesInfo>> openTimesInfos;
    Rec<ExplorNpcPos> npcPos;
    std::vector<std::string> openmapkeys;
    std::vector<Rec<MapTileInfo>> openmaptiles;
    RECORD(ExplorServerData, explorOpenData, explorData, explorTaskInfos, openTimesInfos, npcPos, openmapkeys, openmaptiles);
};

// Reading takes two steps: ReadMember only parses into m_read, and OnRestored then hands the
// records on to the controller, the model and the blanket. A member that is absent changes
// nothing, while one that was written as null clears everything.
class ExplorMember : public DocumentMember {
public:
    static ExplorMember& Instance() {
        static ExplorMember member;
        return member;
    }
    ExplorMember() : DocumentMember({106, "explorServerData"}) {}

    void WriteMember(JsonWriter& json, bool) const override;
    bool ReadMember(JsonReader& json, bool) override;
    void OnRestored() override;
    void OnAbsent() override {}
    void OnNeverMet() override;

private:
    static ExplorOpenCtl& Ctl() { return ExplorOpenCtl::Instance(); }
    static ExplorModel& Model() { return ExplorModel::Instance(); }
    static GameMapInfoManager& Blanket() { return GlobalManager::explormapctl(); }

    Rec<ExplorServerData> m_read;
};
}
// The value matters only for its initializer, which registers the member while the statics of the
// program are set up.
static const bool s_member = Models::Add<ExplorMember>();

void ExplorMember::WriteMember(JsonWriter& json, bool) const {
    Rec<ExplorServerData> all;
    // Without openTimesInfos the record stays null, which OnRestored later takes for an expedition
    // that was never met.
    if (!Ctl().openTimesInfos.empty()) {
        all = std::make_shared<ExplorServerData>(ExplorServerData{
            Ctl().openData, Model().explorData, Model().taskInfos, Ctl().openTimesInfos, Model().npcPos});
        for (const auto& [key, tile] : Blanket().m_openDic) {
            all->openmapkeys.push_back(key);
            all->openmaptiles.push_back(tile);
        }
    }
    SaveHelp::Write(json, KindOf<Rec<ExplorServerData>>(), &all);
}

bool ExplorMember::ReadMember(JsonReader& json, bool) {
    // What an earlier read left goes first, so that it can't pass for the result of this one.
    m_read = nullptr;
    return SaveHelp::Read(json, KindOf<Rec<ExplorServerData>>(), &m_read, false);
}

// Records that nobody has begun come as empty ones.
void ExplorMember::OnRestored() {
    if (!m_read)
        return OnNeverMet();
    auto restore = [](auto& slot, const auto& value) {
        slot = value;
        slot.OnRestored();
    };
    // A record whose id is 0 counts as empty and is restored as null. npcPos has no id of its own
    // to ask, so it follows explorData.
    bool runs = m_read->explorOpenData && m_read->explorOpenData->explordId;
    bool isThere = m_read->explorData && m_read->explorData->explorid;
    restore(Ctl().openData, runs ? m_read->explorOpenData : nullptr);
    restore(Ctl().openTimesInfos, m_read->openTimesInfos);
    restore(Model().explorData, isThere ? m_read->explorData : nullptr);
    restore(Model().taskInfos, m_read->explorTaskInfos);
    restore(Model().npcPos, isThere ? m_read->npcPos : nullptr);
    Dict<std::string, Rec<MapTileInfo>> cells;
    // Stops at the shorter list: with 5 keys and 4 tiles the fifth key is dropped rather than read
    // past the end.
    for (size_t i = 0; i < std::min(m_read->openmapkeys.size(), m_read->openmaptiles.size()); ++i)
        cells[m_read->openmapkeys[i]] = m_read->openmaptiles[i];
    restore(Blanket().m_openDic, cells);
    m_read = nullptr;
}

void ExplorMember::OnNeverMet() {
    Ctl().openData.OnNeverMet();
    Ctl().openTimesInfos.OnNeverMet();
    Model().Forget();
    Blanket().m_openDic.OnNeverMet();
}
