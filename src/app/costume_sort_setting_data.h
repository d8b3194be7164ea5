#pragma once

#include "app/local_data.h"

/// A local record with one text for each costume list. The lists keep their settings in `GameData` only, so it is not
/// among the standard records.
class CostumeSortSettingData : public LocalData {
public:
    static constexpr const char* DATA_NAME = "costume_sort_settings";
    ENGINE_MEMBER_ENUM(DataType, CostumeList = 0, Sell, DeckMake, Powerup, Limitbreak, Warehouse)

    CostumeSortSettingData() { dataName = DATA_NAME; }

    std::string& Text(DataType list) { return texts_.at(static_cast<std::size_t>(list)); }

protected:
    std::optional<Kp::Json::Object> Serialize() override {
        Kp::Json::Object members;
        for (std::size_t i = 0; i < kKeys.size(); ++i) members.emplace_back(kKeys[i], texts_[i]);
        return members;
    }
    void Deserialize(const Kp::Json& dic) override {
        auto read = texts_;
        for (std::size_t i = 0; i < kKeys.size(); ++i) read[i] = GetString(dic, kKeys[i]);
        texts_ = read;
    }

private:
    static constexpr std::array kKeys{"list", "sell", "deck", "powerup", "limitbreak", "warehouse"};
    std::array<std::string, kKeys.size()> texts_;
};
