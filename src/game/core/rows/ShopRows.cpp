/*
 * Gives the lists of the shops' offers and finds store products by platform and price key. The
 * offers come from tables, but the products are read from a JSON file of their own, which can be
 * dropped and read again.
 */
#include "game/core/rows/ShopRows.h"

#include "engine/core/Log.h"
#include "engine/data/Files.h"
#include "game/core/rows/FreeExchangeInfo.h"
#include "game/core/rows/GuaGuaCaiInfo.h"
#include "game/core/rows/HeroSaleInfo.h"
#include "game/core/rows/ProductInfo.h"
#include "game/core/rows/ShopInfo.h"

static Table<ShopInfo> s_shop("shopList");
static Table<GuaGuaCaiInfo> s_scratchCards("guaguacaiList");
static Table<FreeExchangeInfo> s_exchange("freeExchangeList");
static Table<HeroSaleInfo> s_heroSales("heroSaleList");

static RechargeProductArray ReadProducts() {
    std::string file = ContentFolder() + "/tables/qx_recharge_product.json", rows;
    // The file's rows have no name around them, while the record needs a products field, so [...]
    // is wrapped into {"products":[...]}. An unreadable file and a failed parse both end in the
    // warning and an empty list.
    auto products = ReadFile(file, rows) ? FromJson<RechargeProductArray>("{\"products\":" + rows + "}") : nullptr;
    if (products)
        return *products;
    LogWarn("%s: can't be read", file.c_str());
    return {};
}
static FromTables<RechargeProductArray> s_products(ReadProducts);

// Only forgets the products; the file is read again when GetProduct next asks for them.
void ShopRows::LoadProductFromJson() { s_products.Forget(); }

Rec<ProductInfo> ShopRows::GetProduct(const std::string& drives, const std::string& productid) {
    return s_products().GetProductInfo(drives, productid);
}

ShopRows::List<ShopInfo>& ShopRows::shopInfoList() { return s_shop.Rows(); }
ShopRows::List<GuaGuaCaiInfo>& ShopRows::listGuaGuaCai() { return s_scratchCards.Rows(); }
ShopRows::List<FreeExchangeInfo>& ShopRows::freeExchangeList() { return s_exchange.Rows(); }
ShopRows::List<HeroSaleInfo>& ShopRows::heroSaleList() { return s_heroSales.Rows(); }
