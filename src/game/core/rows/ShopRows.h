#pragma once

#include <string>
#include <vector>

#include "game/core/Tables.h"

struct FreeExchangeInfo;
struct GuaGuaCaiInfo;
struct HeroSaleInfo;
struct ProductInfo;
struct ShopInfo;

// What the shops sell, and what it costs in money.
class ShopRows : public Lookups {
public:
    // Reads the store's products again; every other table is read when it is first asked for.
    static void InitExcleRead() { LoadProductFromJson(); }
    static void LoadProductFromJson();
    static Rec<ProductInfo> GetProduct(const std::string& drives, const std::string& productid);
    static List<ShopInfo>& shopInfoList();
    static List<GuaGuaCaiInfo>& listGuaGuaCai();
    static List<FreeExchangeInfo>& freeExchangeList();
    static List<HeroSaleInfo>& heroSaleList();
};
