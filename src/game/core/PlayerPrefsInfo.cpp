#include <algorithm>

#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "engine/data/Json.h"
#include "engine/data/Store.h"
#include "game/core/DocumentMember.h"
#include "game/core/Travelling.h"

namespace {
enum class SettingKind { Int, Real, Text };
}
using enum SettingKind;

namespace {
// A value that its owner keeps in the store by itself, under a key that mostly is the field's name.
struct LooseSetting {
    std::string field;
    SettingKind kind;
    std::string key = field;
};
}

static const std::vector<LooseSetting> kSettings = {
    {"sunShineTime", Text, "SunShineTime"}, {"adRate", Int}, {"guideId", Int, "GuideId"},
    {"guideStep", Int, "GuideStep"}, {"guideState", Int, "GuidState"}, {"musicVolume", Real}, {"effectVolume", Real},
    {"loginDay", Int}, {"otherSize", Real}, {"storyId", Int}, {"lastDay", Int}, {"starterBundletime", Int},
    {"buildBuytime", Int}, {"mergeBuytime", Int}, {"boxBuytime", Int}, {"orderBuytime", Int},
    {"useTiliBuytime", Int}, {"reduceBuildTime", Int}, {"reduceBuildBuyType", Int}, {"isBuyReduceBuild", Int},
    {"mbjt", Int}, {"bxjt", Int}, {"qingwaComp", Int}, {"extraTiliTime", Int}, {"isBuyExtraTili", Int},
    {"fastFarmingTime", Int}, {"fastFarmingBuyType", Int}, {"isBuyFastFarming", Int}, {"speedupTiliTime", Int},
    {"isBuySpeedupTili", Int}, {"enchantedPixiesTime", Int}, {"enchantedPixiesBuyType", Int},
    {"isBuyEnchantedPixies", Int}, {"weekendFunTime", Int}, {"extraWorkerStartTime", Int}, {"extraWorkerTime", Int},
    {"language", Text}, {"goldActTime", Int}, {"isBuyGoldAct", Int}, {"isOpenFreeExchange", Int},
    {"arenaLevel", Int}, {"yearActivityClosetime", Int}, {"christmasClosetime", Int}, {"halloweenClosetime", Int},
    {"helpdropstr", Text, "HelpDropSaveInfo"}, {"helpguide", Int, "helpdropguide"}, {"isOpenActivity", Int},
    {"addFaceBook", Int}, {"isGuidFifToTwo", Int}, {"sunJiantou", Int}, {"buryingPoint", Int}, {"openOutfire", Int},
    {"isBuyGrowthFund", Int}, {"growthFundGetNum", Int}, {"isIsolaActGuid", Int}, {"orderSpeedTime", Int},
    {"isBuyOrderSpeed", Int}, {"orderSpeedState", Int}, {"orderIngredientTime", Int}, {"landTiliBagTime", Int},
    {"landTiliBagType", Text}, {"buffdroptime", Int}, {"isIsolaGradeGuid", Int}, {"adddcgroup", Int},
    {"candyguid", Int}, {"candyhelpdlg", Int}, {"addtwgroup", Int}, {"christmasguid", Int}, {"isOpenLiveTips", Int},
    {"streetguid", Int}, {"threeChoseOneClosetime", Int}, {"threeChoseOneType", Int}, {"isolaItemGuid", Int},
    {"isfirstsupervalue", Int}, {"knockicecubesguid", Int}, {"is_vip_user", Int}, {"beergameguid", Int},
    {"magicguid", Int}, {"lotterydrawguid", Int}, {"lotteryDrawline", Int}, {"catracingguid", Int},
    {"mergecakeguid", Int}, {"storiesDue", Text}, {"dicefirstopen", Int},
    // Lessons that give something
    {"zooBagGuide", Int}, {"zooDecorateGuide", Int}, {"zooHouseGuide", Int}, {"zooBushGuide", Int},
    // Paid for, and still owed
    {"owedPasses", Text}, {"finishNowPaid", Text}, {"lockyunpay", Text},
};

// Names that owners have told of. They are saved, since some owners are only there while their event runs.
constexpr const char* kAdded = "travelling";
static std::vector<std::string> Added() {
    const std::string names = Store::Text(kAdded);
    return names.empty() ? std::vector<std::string>() : Split(names, ',');
}

void Travelling::Add(const std::string& key) {
    auto added = Added();
    if (std::ranges::find(kSettings, key, &LooseSetting::key) == kSettings.end() && AddOnce(added, key))
        Store::SetText(kAdded, Join(added, ","));
}

namespace {
// The loose settings inside the cloud document. One that was never set is left out, so that it is still unset where the
// document is taken over: its owner tells "never" from 0.
class PlayerPrefsInfo : public DocumentMember {
public:
    PlayerPrefsInfo() : DocumentMember({24, "playerPrefsInfo"}) {}

    void WriteMember(JsonWriter& json, bool) const override {
        json.BeginObject();
        for (const LooseSetting& setting : kSettings) {
            if (!Store::Has(setting.key))
                continue;
            json.Key(setting.field);
            if (setting.kind == Int)
                json.Put(Store::Int64(setting.key));
            else if (setting.kind == Real)
                json.Put(Store::Float(setting.key));
            else
                json.Put(Store::Text(setting.key));
        }
        for (const std::string& key : Added()) {
            json.Key(key);
            if (std::string text = Store::Text(key); !text.empty())
                json.Put(text);
            else
                json.Put(Store::Int64(key));
        }
        json.EndObject();
    }

    bool ReadMember(JsonReader& json, bool) override {
        if (json.Peek() != JsonReader::BeginObject)
            return false;
        OnNeverMet();
        for (json.Next(); json.Peek() == JsonReader::Key; json.Skip()) {
            std::string field = json.ToString();
            json.Next();
            if (json.Peek() == JsonReader::Null)
                continue;
            auto setting = std::ranges::find(kSettings, field, &LooseSetting::field);
            if (setting != kSettings.end())
                Set(*setting, json);
            else
                SetAdded(field, json);
        }
        return true;
    }

    void OnNeverMet() override {
        for (const LooseSetting& setting : kSettings)
            if (setting.key != "language")  // the device has chosen one by now
                Store::Delete(setting.key);
        for (const std::string& key : Added())
            Store::Delete(key);
        Store::Delete(kAdded);
    }

private:
    static void SetAdded(const std::string& key, const JsonReader& json) {
        const bool number = json.Peek() == JsonReader::Int;
        if (!number && json.Peek() != JsonReader::String)
            return;
        Set({key, number ? Int : Text}, json);
        Travelling::Add(key);
    }

    static void Set(const LooseSetting& setting, const JsonReader& json) {
        if (setting.kind == Int)
            Store::SetInt(setting.key, json.ToInt());
        else if (setting.kind == Real)
            Store::SetFloat(setting.key, float(json.ToReal()));
        else
            Store::SetText(setting.key, json.ToString());
    }
};
}

static PlayerPrefsInfo s_settings;
