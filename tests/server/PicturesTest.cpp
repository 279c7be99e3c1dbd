/*
 * Gives PictureType a whole PNG, JPEG and WebP and expects each one's media type, then shortened
 * and altered copies, for which it expects an empty string.
 */
#include "server/Pictures.h"

#include <gtest/gtest.h>

#include "ServerTest.h"

static std::string Bytes(std::string_view hex) {
    std::string bytes;
    for (size_t i = 0; i < hex.size(); i += 2)
        bytes += char(std::stoi(std::string(hex.substr(i, 2)), nullptr, 16));
    return bytes;
}

TEST(PicturesTest, AreTakenWholeOrNotAtAll) {
    struct Case { const char* type; std::string bytes; };
    const std::string jpeg = Bytes("ffd8ffe000104a46494600010100000100010000ffc0000b080001000101011100"
                                   "ffda0008010100003f00d2cfffd9");
    const std::string webp = Bytes("524946463c000000574542505650382030000000d001009d012a0100010002003425a00274ba01f80003"
                                   "b000fef0c40bff20b96175c8d7ff203fe407fc80fff8f2000000");
    for (const Case& c : {Case{"image/png", kPicture}, {"image/jpeg", jpeg}, {"image/webp", webp}}) {
        EXPECT_EQ(PictureType(c.bytes), c.type);
        // From the empty string to one byte short of the whole.
        for (size_t length = 0; length < c.bytes.size(); ++length)
            EXPECT_EQ(PictureType(c.bytes.substr(0, length)), "") << c.type << " after " << length;
    }
    std::string broken = kPicture, huge = jpeg;
    // Byte 50 lies in the IDAT data, bytes 41 to 52, so the CRC behind them no longer fits.
    broken[50] ^= 1;
    EXPECT_EQ(PictureType(broken), "") << "its checksum is wrong";
    // In the frame header, height 1 and width 1 become 65535 each. The pattern's length is given
    // because it holds zero bytes.
    huge.replace(huge.find("\x08\0\x01\0\x01", 0, 5), 5, "\x08\xff\xff\xff\xff");
    EXPECT_EQ(PictureType(huge), "") << "no device could show it";
}
