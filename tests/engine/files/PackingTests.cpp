/*
 * Packs a few files with Zip and Gzip and unpacks them again, in memory and into a folder. Besides
 * the round trip it checks what must be refused: names that lead out of the folder, output beyond
 * a limit, and damaged data.
 */
#include "engine/files/Packing.h"
#include "engine/files/SafeFile.h"
#include "engine/files/TestFolder.h"

using namespace Purrfold;

namespace {

// A path with a folder, an empty file and raw bytes. The length 3 is needed because the bytes
// begin with a zero, which would otherwise end the string.
const std::vector<PackedFile> files{
    {"Save/player.json", "{\"a\":1}"}, {"Save/empty", ""}, {"noise", std::string("\0\xff\x01", 3)}};

TEST(PackingTest, ZipGivesBackWhatWentIn) {
    const auto archive = Zip(files);
    ASSERT_TRUE(archive) << archive.Reason();
    EXPECT_EQ(*Unzip(*archive), files);
    EXPECT_EQ(*Gunzip(Gzip("meow")), "meow");
    // Gzip data may consist of several members in a row; they are joined, and an empty one at the
    // front does not end the reading.
    EXPECT_EQ(*Gunzip(Gzip("") + Gzip("me") + Gzip("ow")), "meow");
}

TEST(PackingTest, AnArchiveBecomesAFolder) {
    const TestFolder folder;
    ASSERT_TRUE(SafeFile(folder / "all.zip").Write(*Zip(files)));
    ASSERT_TRUE(UnzipInto(folder / "all.zip", folder / "to"));
    for (const auto& file : files)
        EXPECT_EQ(*SafeFile(folder / ("to/" + file.name)).Read(), file.content);
}

TEST(PackingTest, AnArchiveCannotWriteOutsideItsFolder) {
    const TestFolder folder;
    for (const char* name : {"../escaped", "deep/../../escaped", "..\\escaped", "/tmp/purrfold-escaped"}) {
        // The good file comes first in the archive and still must not appear: the names are
        // checked before anything is written.
        ASSERT_TRUE(SafeFile(folder / "evil.zip").Write(*Zip({{"good", "x"}, {name, "x"}})));
        EXPECT_FALSE(UnzipInto(folder / "evil.zip", folder / "to")) << name;
    }
    EXPECT_FALSE(std::filesystem::exists(folder / "escaped"));
    EXPECT_FALSE(std::filesystem::exists(folder / "to/good"));
}

TEST(PackingTest, WhatIsDamagedOrSwellsIsRefused) {
    const std::string zeros(1'000'000, '\0');
    const auto archive = *Zip({{"a", zeros}, {"b", zeros}});
    const auto packed = Gzip(zeros);
    // The limit is inclusive and holds for all files together: two of 1,000,000 just fit into
    // 2,000,000.
    EXPECT_TRUE(Unzip(archive, {2'000'000}));
    EXPECT_FALSE(Unzip(archive, {1'999'999}));
    EXPECT_TRUE(Gunzip(packed, {1'000'000}));
    EXPECT_FALSE(Gunzip(packed, {999'999}));
    // A zip keeps its directory at the end, so the first half has none.
    for (const std::string& broken :
         {std::string(), std::string("no archive"), archive.substr(0, archive.size() / 2)})
        EXPECT_FALSE(Unzip(broken));
    // The gzip trailer is 8 bytes long, so cutting 9 also takes the last byte of the packed data.
    for (const std::string& broken :
         {std::string(), std::string("plain"), packed.substr(0, packed.size() - 9), packed + "x"})
        EXPECT_FALSE(Gunzip(broken));
}

} // namespace
