#include "com/Storage.h"

#include <gtest/gtest.h>

#include <random>

#include "base/Files.h"

using com::Storage;
using com::Stream;

namespace {

std::string written(const Storage& storage) {
  std::string bytes;
  const Result result = storage.write([&](std::string_view part) {
    bytes += part;
    return Result();
  });
  EXPECT_TRUE(result) << result.reason();
  EXPECT_EQ(bytes.size(), storage.writtenSize());
  return bytes;
}

std::string pattern(std::size_t size, char seed) {
  std::string bytes(size, '\0');
  for (std::size_t i = 0; i < size; ++i) bytes[i] = static_cast<char>(i * 7 + i / 251 + seed);
  return bytes;
}

/// Streams on both sides of every limit, in storages within storages.
Storage sample() {
  Storage root;
  root.classId = "{64C20001-58F1-48E8-A32D-C0DE54652882}"_guid;
  root.modified = std::chrono::sys_days(std::chrono::year(2026) / 12 / 26);
  root.streams["\5SummaryInformation"] = pattern(300, 1);
  root.streams["Empty"] = Stream();
  root.streams["Contents"] = Stream({pattern(5000, 2), pattern(3, 3), pattern(100'000, 4)});
  for (int i = 0; i < 40; ++i) {
    Storage& object = root.storages["Objects"].storages[std::to_string(i)];
    object.streams["Größe"] = pattern(static_cast<std::size_t>(i) * 211, 5);
  }
  return root;
}

void expectSame(const Storage& a, const Storage& b) {
  EXPECT_EQ(a.classId, b.classId);
  EXPECT_EQ(a.modified, b.modified);
  ASSERT_EQ(a.streams.size(), b.streams.size());
  for (const auto& [name, stream] : a.streams) {
    ASSERT_TRUE(b.streams.contains(name)) << name;
    EXPECT_EQ(*stream.readAll(), *b.streams.at(name).readAll()) << name;
  }
  ASSERT_EQ(a.storages.size(), b.storages.size());
  for (const auto& [name, storage] : a.storages) expectSame(storage, b.storages.at(name));
}

}  // namespace

TEST(Storages, ComeBackFromMemoryAndFromAFile) {
  const Storage storage = sample();
  const std::string bytes = written(storage);
  expectSame(storage, *Storage::open(bytes));

  const TemporaryFile file = *TemporaryFile::create();
  ASSERT_TRUE(replaceFile(file.path(), bytes));
  const Storage read = *Storage::open(*InputFile::open(file.path()));
  expectSame(storage, read);
  EXPECT_EQ(written(read), bytes);
  EXPECT_EQ(*read.stream("Contents")->read(4999, 5),
            pattern(5000, 2).back() + pattern(3, 3) + '\4');
  EXPECT_EQ(read.stream("Objects/3/Größe")->size(), 633u);
  EXPECT_FALSE(read.stream("Objects/99/x"));
}

TEST(Storages, LargeFilesNeedTablesOfTables) {
  Storage storage;
  storage.streams["Contents"] = pattern(20'000'000, 1);
  storage.streams["Thumbnail"] = pattern(9'000, 2);
  expectSame(storage, *Storage::open(written(storage)));
}

TEST(Storages, BadNamesAreRefusedWhenWriting) {
  for (const char* name : {"", "a/b", "12345678901234567890123456789012", "CONTENTS"}) {
    Storage storage;
    storage.streams["Contents"] = std::string("x");
    storage.streams[name] = std::string("x");
    EXPECT_FALSE(storage.write([](std::string_view) { return Result(); })) << name;
  }
}

TEST(Storages, DamagedFilesAreRefusedOrReadInBounds) {
  const std::string bytes = written(sample());
  for (const std::size_t size : {0, 8, 511, 512, 1024, 20'000}) {
    EXPECT_FALSE(Storage::open(bytes.substr(0, size))) << size;
  }

  std::mt19937 random(1);
  int refused = 0;
  for (int round = 0; round < 3000; ++round) {
    std::string damaged = bytes;
    // The tables and the directory stand in front, where damage does the most.
    for (int i = 0; i < 3; ++i) damaged[random() % 16'000] = static_cast<char>(random());
    const auto storage = Storage::open(damaged);
    if (!storage) {
      ++refused;
      continue;
    }
    std::uint64_t size = 0;
    const auto count = [&](const auto& self, const Storage& in) -> void {
      for (const auto& [name, stream] : in.streams) size += stream.readAll()->size();
      for (const auto& [name, inner] : in.storages) self(self, inner);
    };
    count(count, *storage);
    EXPECT_LE(size, damaged.size());
  }
  EXPECT_GT(refused, 300);
}
