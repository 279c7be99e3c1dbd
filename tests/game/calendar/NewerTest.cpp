// Of two phones one is updated first. What the other one doesn't know of the progress goes through it whole.
#include "RichPlayer.h"
#include "engine/data/Json.h"
#include "game/core/GameServerData.h"

namespace {
class NewerTest : public RichPlayer {
protected:
    static constexpr std::string_view kField = R"("lamps":[3,{"lit":0.5}],)";

    // Each of its records has a field that this game lacks.
    static std::string MakeNewer(std::string_view document) {
        std::string newer;
        bool isText = false;
        for (size_t i = 0; i < document.size(); ++i) {
            newer += document[i];
            if (document[i] == '\\')
                newer += document[++i];
            else if (document[i] == '"')
                isText = !isText;
            else if (i > 0 && !isText && document[i] == '{' && document[i + 1] != '}')
                newer += kField;
        }
        return newer;
    }
    // By member of the document
    static std::map<std::string, int> FieldsIn(const std::string& document) {
        std::map<std::string, int> fields;
        for (const auto& [name, text] : JsonMembers(document))
            for (size_t at = 0; (at = text.find(R"("lamps":[3,{"lit":0.5}])", at)) != text.npos; ++at)
                ++fields[std::string(name)];
        return fields;
    }
};
}

TEST_F(NewerTest, WhatARecordDoesntKnowIsHandedOn) {
    const auto newer = GameServerData::FromText(MakeNewer(GameData::Instance().SetGameServerData()));
    ASSERT_TRUE(newer);
    const auto before = FieldsIn(newer->Text());
    GameData::Instance().ParseServerData(*newer);
    Enter();
    Play(2);
    auto after = FieldsIn(GameData::Instance().SetGameServerData());
    after["playerPrefsInfo"] += 1;  // holds numbers and texts alone
    after["stateInfoList"] += 3;    // three factories have a row of a table, which is taken from there
    EXPECT_EQ(after, before);
}
