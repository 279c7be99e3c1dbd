#pragma once

#include "engine/data/Record.h"

// A product of the store: its price key for a platform, and the name and price under which the store sells it.
struct ProductInfo {
    std::string id;
    std::string drivers;
    std::string product_id;
    std::string name;
    std::string money;
    std::string description;
    std::string status;
    std::string sort;
    std::string create_time;
    std::string update_time;

    RECORD(ProductInfo, id, drivers, product_id, name, money, description, status, sort, create_time, update_time);
};

struct RechargeProductArray {
    std::vector<Rec<ProductInfo>> products;

    // The first row for the platform and the price key, or none.
    Rec<ProductInfo> GetProductInfo(const std::string& d, const std::string& p) const;

    RECORD(RechargeProductArray, products);
};
