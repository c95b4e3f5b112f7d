/*
 * Checks the formats that content comes packed in: the encrypted container, LZMA and LZ4, and then
 * the queue that unpacks LZMA files on disk. The first tests work in memory on data that can be
 * made again at will, and damage single bytes to see that each kind of damage is noticed. The
 * queue tests pack real files, drive the queue until it says that nothing is left, and then look
 * at which files remain. They show that a container goes once it was unpacked or found bad, but
 * stays after an abort.
 */
#include <gtest/gtest.h>

#include "content/CdnDecryptor.h"
#include "content/LzmaFileDecompressor.h"
#include "content/LzmaUtil.h"
#include "core/crypto/BasicCrypto.h"
#include "core/crypto/Cipher.h"
#include "engine/base/Log.h"
#include "tests/content/ContentFixture.h"

namespace game {
namespace {

/// Text that packs to about a third.
Bytes Plain(size_t size) {
    // The start value is fixed, so equal sizes give equal bytes, and tests can make the expected
    // content again instead of keeping it.
    Bytes bytes(size);
    uint32_t state = 1;
    // The top byte is used because the low bits of such a generator repeat after a few steps. Only
    // eight letters occur, three bits in each byte, which is why it packs well.
    for (uint8_t& b : bytes) b = uint8_t('a' + ((state = state * 1664525 + 1013904223) >> 24) % 8);
    return bytes;
}
std::string Text(ByteView bytes) { return {bytes.begin(), bytes.end()}; }

TEST(CdnDecryptorTest, OpensTheKnownFileAndNoChangedOne) {
    // {} under a vector of zeros
    const std::string known = "#xcrypt:99914b932bd37a50b983c5e7c90ae93b" +
                              Text(BasicCrypto::HexStringToBytes("8de6c8a4a3258de2fdb281532b0a281d" + std::string(32, '0') + "10"));
    // 8 bytes of mark, 32 digits of checksum, 16 of encrypted text, 16 of vector and one last byte
    // make 73.
    ASSERT_EQ(known.size(), 73u);
    EXPECT_EQ(Text(CdnDecryptor::Decrypt(BytesOf(known))), "{}");
    EXPECT_EQ(Text(CdnDecryptor::Decrypt(BytesOf("12345678" + known.substr(8)))), "{}") << "the first eight bytes say nothing";
    std::string changed = known;
    // The first digit of the checksum, 9 before. A mismatch gives an empty result, while data that
    // are too short throw, so callers must handle both.
    changed[8] = '8';
    EXPECT_TRUE(CdnDecryptor::Decrypt(BytesOf(changed)).empty());
    EXPECT_THROW(CdnDecryptor::Decrypt(BytesOf("#xcrypt:")), CryptoError);
    EXPECT_EQ(Text(CdnDecryptor::Decrypt(CdnDecryptor::Encrypt(BytesOf("terms")))), "terms");
}

TEST(LzmaUtilTest, PacksWithThePromisedHeaderAndUnpacksNothingDamaged) {
    const Bytes plain = Plain(1000000), packed = LzmaUtil::Encode(plain);
    // 13 bytes: one of properties, four for the dictionary and eight for the length, lowest byte
    // first. 0x40 + 0x42 * 256 + 0x0F * 65536 is 1,000,000.
    EXPECT_EQ(Bytes(packed.begin(), packed.begin() + 13), (Bytes{0x5D, 0, 0, 0x80, 0, 0x40, 0x42, 0x0F, 0, 0, 0, 0, 0}));
    EXPECT_EQ(LzmaUtil::Decode(packed, 1000000), plain);
    EXPECT_TRUE(LzmaUtil::Decode(LzmaUtil::Encode({}), 0).empty());
    Bytes noise(1 << 20);  // what is packed already can't be packed again
    uint64_t state = 1;
    for (uint8_t& b : noise) b = uint8_t((state = state * 6364136223846793005 + 1442695040888963407) >> 56);
    EXPECT_EQ(LzmaUtil::Decode(LzmaUtil::Encode(noise), 1 << 20), noise);

    // The default limit of 1,048,576 lies above the 1,000,000 bytes of `plain`, so only the case
    // that passes its own limit trips over it. Other exception types aren't caught and fail the
    // test.
    const auto error = [](ByteView bytes, int64_t most = 1 << 20) -> std::string {
        try {
            LzmaUtil::Decode(bytes, most);
            return "";
        } catch (const LzmaDataException& e) {
            return e.what();
        }
    };
    EXPECT_EQ(error(ByteView(packed).first(4)), "input .lzma is too short");
    // Nine bytes hold the properties and the dictionary, but only four of the eight length bytes.
    EXPECT_EQ(error(ByteView(packed).first(9)), "Can't Read 1");
    EXPECT_EQ(error(packed, 999999), "the packed data are longer than allowed");
    EXPECT_EQ(error(ByteView(packed).first(packed.size() / 2)), "the packed data are damaged");
    Bytes greedy = packed;
    greedy[4] = 0x40;  // a dictionary of a gigabyte
    EXPECT_EQ(error(greedy), "the packed data want too much memory");
    Bytes lying = packed;
    // 0x41 makes it 1,000,001, still below the limit, so it is the missing byte that must be
    // noticed.
    lying[5] = 0x41;  // one byte more than there is
    EXPECT_NE(error(lying), "");
}

TEST(LZ4UtilTest, GivesBackWhatItPacked) {
    const Bytes plain = Plain(100000);
    Bytes packed = LZ4Util::Encode(plain);
    EXPECT_LT(packed.size(), plain.size());
    EXPECT_EQ(LZ4Util::Decode(packed), plain);
    EXPECT_TRUE(LZ4Util::Decode({}).empty());
    // The third byte of the length in front, worth 65536 each: 127 of them are over eight million,
    // far more than the data give.
    packed[2] = 0x7F;  // eight megabytes
    const LogCapture log;
    // Damage is told by an empty result and a line in the log, not by an exception; the capture
    // has to exist before the call.
    EXPECT_TRUE(LZ4Util::Decode(packed).empty());
    EXPECT_TRUE(log.Has("damaged"));
}

class LzmaFileDecompressorTest : public ContentFixture {
protected:
    // The base class has removed the folder, and the tests write straight into it.
    LzmaFileDecompressorTest() { std::filesystem::create_directories(home); }
    String At(const std::string& name) const { return (home / name).string(); }
    void Pack(const std::string& name, size_t size) {
        const Bytes packed = LzmaUtil::Encode(Plain(size));
        WriteFileAtomically(At(name), Text(packed));
    }
    // The queue moves on only when it is asked, so this asks until nothing is left. The error
    // stays afterwards, so a finished queue can be asked again.
    static std::string Finish(LzmaFileDecompressor& decompressor) {
        while (decompressor.ProcessQueue()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        const Exception e = decompressor.GetException();
        return e ? e.TypeName() + ": " + e.Message() : std::string();
    }
};

TEST_F(LzmaFileDecompressorTest, UnpacksManyFilesAndTakesTheirContainersAway) {
    LzmaFileDecompressor decompressor(2);
    for (int i = 0; i < 5; ++i) {
        const std::string name = std::to_string(i);
        Pack(name, 100000);
        // The folder "ready" doesn't exist yet; the queue has to make it. Only the first file
        // comes with a real SHA-256. "name" isn't one, and those files must pass without a
        // comparison.
        decompressor.QueueDecompress(At(name), At("ready/ui.v" + name), 100000,
                                     i == 0 ? BasicCrypto::BytesToHexString(Sha256(Plain(100000))) : String("name"));
    }
    EXPECT_EQ(Finish(decompressor), "");
    // Counts unpacked bytes: five files of 100,000.
    EXPECT_EQ(decompressor.CurDecompressSize(), 500000);
    for (int i = 0; i < 5; ++i) {
        EXPECT_EQ(ReadFile(At("ready/ui.v" + std::to_string(i))), Text(Plain(100000))) << i;
        EXPECT_FALSE(std::filesystem::exists(At(std::to_string(i)).c_str()));
    }
}

TEST_F(LzmaFileDecompressorTest, AContainerThatGivesTheWrongFileGoesSoThatTheNextDownloadBringsAnother) {
    struct {
        const char* name;
        int64_t required;
        String hash;
        const char* error;
    } cases[] = {
        {"length", 1234, "", "LzmaFileDecompressorDifferentFileLengthException: 1,233 != 1,234"},
        {"hash", 1233, String(std::string(64, 'a')), "LzmaFileDecompressorDifferentHashException: "},
        {"cut", 1233, "", "LzmaDataException: the packed data are damaged"},
    };
    for (const auto& c : cases) {
        Pack(c.name, 1233);
        // The header survives in the first 100 bytes, so the damage shows only while the data are
        // unpacked.
        if (c.name == std::string("cut")) std::filesystem::resize_file(At(c.name).c_str(), 100);
        LzmaFileDecompressor decompressor(1);
        decompressor.QueueDecompress(At(c.name), At("ready"), c.required, c.hash);
        // This file doesn't exist. The first failure must end the queue with its own error, not go
        // on to this one.
        decompressor.QueueDecompress(At("never"), At("ready2"), 1);
        const auto begun = std::chrono::steady_clock::now();
        EXPECT_TRUE(Finish(decompressor).starts_with(c.error)) << Finish(decompressor);
        // A pause before another try would take longer than this.
        EXPECT_LT(std::chrono::steady_clock::now() - begun, std::chrono::milliseconds(900)) << "it can only fail again";
        EXPECT_FALSE(std::filesystem::exists(At(c.name).c_str())) << c.name;
        // No partly written or wrong result may be left where a reader would find it.
        EXPECT_FALSE(std::filesystem::exists(At("ready").c_str())) << c.name;
    }
}

TEST_F(LzmaFileDecompressorTest, AbortEndsWhatRunsAndWhatWaits) {
    // Fifty million zeros pack small but take a while to unpack, so the abort comes while work is
    // going on.
    WriteFileAtomically(At("big"), Text(LzmaUtil::Encode(Bytes(50000000))));
    LzmaFileDecompressor idle(1);
    idle.Abort();
    EXPECT_EQ(Finish(idle), "") << "nothing was to do";

    LzmaFileDecompressor decompressor(1);
    decompressor.QueueDecompress(At("big"), At("ready"), 50000000);
    decompressor.QueueDecompress(At("big"), At("ready2"), 50000000);
    // This call starts the first file; without it the abort would meet only waiting ones.
    EXPECT_TRUE(decompressor.ProcessQueue());
    decompressor.Abort();
    EXPECT_EQ(Finish(decompressor), "LzmaFileDecompressorAbortException: Aborted");
    // Unlike a container that proved bad, this one is kept, so it needn't be downloaded again.
    EXPECT_TRUE(std::filesystem::exists(At("big").c_str())) << "it is sound";
    EXPECT_FALSE(std::filesystem::exists(At("ready").c_str()));
}

}  // namespace
}  // namespace game
