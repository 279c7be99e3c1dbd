/*
 * Carries the loose values of the store, those without a SaveSlot, to the cloud document and back.
 * kSettings lists the ones known by name and kind, and OtherKeys() finds the rest by leaving out
 * the listed keys, the slots' keys and the device's. Writing puts both groups into one object;
 * reading first clears the old progress through OnNeverMet(), then sets what the document brings.
 * kSettings stands above s_settings, so the table is built before the object that uses it.
 */
#include <algorithm>
#include <set>

#include "engine/data/Json.h"
#include "engine/data/Store.h"
#include "game/core/DeviceKeys.h"
#include "game/core/SaveSlot.h"

namespace {
enum class SettingKind { Int, Real, Text };
}
using enum SettingKind;

namespace {
// A value that its owner keeps in the store by itself, under a key that mostly is the field's name.
struct LooseSetting {
    // The name in the document, which may differ from the store's: guideState is written as
    // "guideState" but kept in the store as "GuidState".
    std::string field;
    SettingKind kind;
    // Must stay declared after field, since the default copies it: {"adRate", Int} gets the key
    // "adRate".
    std::string key = field;
};
}

// The kind picks the Store call in both directions, so it must match how the owner stores the
// value. A renamed field no longer matches documents already written, whose value may then land
// under the old name through SetOther().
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

// Those that only the progress knows of: their owners make up the keys on the way, or need no field of their own.
static std::vector<std::string> OtherKeys() {
    std::set<std::string_view> known;
    for (const LooseSetting& setting : kSettings)
        known.insert(setting.key);
    // A slot's record has its own place in the document and must not be written here a second
    // time.
    for (const SaveSlot* slot : SaveSlot::All())
        known.insert(slot->Key());
    std::vector<std::string> keys = Store::Keys();
    std::erase_if(keys, [&](const std::string& key) { return known.contains(key) || DeviceKeys::Has(key); });
    return keys;
}

namespace {
// What the progress keeps outside its records, inside the cloud document. A value that was never set is left out, so that it is
// still unset where the document is taken over: its owner tells "never" from 0.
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
        for (const std::string& key : OtherKeys()) {
            json.Key(key);
            // No kind is listed for these keys, so the text is tried first, and where it is empty
            // a number is written.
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
        // Clears only after the shape is checked, so a member that isn't an object leaves the
        // store as it was.
        OnNeverMet();
        // Set() and SetOther() only look at the value, so the loop's Skip() is what moves past it,
        // also after the continue for null.
        for (json.Next(); json.Peek() == JsonReader::Key; json.Skip()) {
            std::string field = json.ToString();
            json.Next();
            if (json.Peek() == JsonReader::Null)
                continue;
            // After the clearing, a listed key that is still in the store is one that stays at
            // log-out, and its value wins over the document's. The language is the exception and
            // is overwritten.
            auto setting = std::ranges::find(kSettings, field, &LooseSetting::field);
            if (setting == kSettings.end())
                SetOther(field, json);
            else if (setting->key == "language" || !Store::Has(setting->key))  // a silent phone stays silent
                Set(*setting, json);
        }
        return true;
    }

    void OnNeverMet() override {
        for (const LooseSetting& setting : kSettings)
            if (!DeviceKeys::StayAtLogOut(setting.key))
                Store::Delete(setting.key);
        // OtherKeys() returns a list of its own, so deleting from the store doesn't disturb the
        // loop.
        for (const std::string& key : OtherKeys())
            Store::Delete(key);
    }

private:
    // A document comes from outside: it changes nothing that is the device's or has a record.
    static void SetOther(const std::string& key, const JsonReader& json) {
        // With no kind listed, the document's value decides it: 5 is stored as Int and "5" as
        // Text, and other values are passed over.
        const bool number = json.Peek() == JsonReader::Int;
        const bool isTheirs = DeviceKeys::Has(key) || std::ranges::count(SaveSlot::All(), key, &SaveSlot::Key);
        if (!isTheirs && (number || json.Peek() == JsonReader::String))
            Set({key, number ? Int : Text}, json);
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
