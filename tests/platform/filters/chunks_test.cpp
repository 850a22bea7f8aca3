#include "filters/Chunks.h"

#include <gtest/gtest.h>

#include <random>

using filters::Chunk;
using filters::ChunkReader;

namespace {

std::string pattern(std::size_t size, char seed) {
  std::string text(size, '\0');
  for (std::size_t i = 0; i < size; ++i) text[i] = static_cast<char>((i * i + seed) % 251);
  return text;
}

Outcome<std::string> read(const ChunkReader& reader, std::size_t chunk,
                          std::uint64_t most = 1 << 20) {
  filters::Allowance memory(most);
  return reader.read(reader.entries()[chunk], memory);
}

std::string sample() {
  std::vector<Chunk> chunks;
  chunks.emplace_back("DOCU", "");
  chunks.emplace_back("OBJS", pattern(5000, 1), 7, 200);
  chunks.emplace_back("OBJS", std::string(5000, 'a'), 8, 300);
  return *joined(std::move(chunks)).readAll();
}

}  // namespace

TEST(Chunks, EachIsReadAloneOrHandedOnAsItCame) {
  const std::string bytes = sample();
  const ChunkReader reader = *ChunkReader::open(bytes);
  ASSERT_EQ(reader.entries().size(), 3u);
  EXPECT_EQ(*read(reader, 0), "");
  EXPECT_EQ(*read(reader, 1), pattern(5000, 1));
  EXPECT_EQ(*read(reader, 2), std::string(5000, 'a'));
  EXPECT_FALSE(read(reader, 2, 4999));
  EXPECT_EQ(reader.entries()[2].page, 8u);
  EXPECT_EQ(reader.entries()[2].count, 300u);

  std::vector<Chunk> again;
  for (const auto& entry : reader.entries()) again.push_back(*reader.keep(entry));
  EXPECT_EQ(*joined(std::move(again)).readAll(), bytes);
}

TEST(Chunks, NoDamageIsTakenForSound) {
  const std::string bytes = sample();
  const auto isSound = [&](const std::string& changed) {
    const auto reader = ChunkReader::open(changed);
    if (!reader) return false;
    for (std::size_t i = 0; i < reader->entries().size(); ++i) {
      if (!read(*reader, i)) return false;
    }
    return true;
  };
  ASSERT_TRUE(isSound(bytes));
  std::mt19937 random(1);
  for (int round = 0; round < 20'000; ++round) {
    std::string changed = bytes;
    const std::size_t at = random() % bytes.size();
    const std::size_t length = std::min<std::size_t>(random() % 64, bytes.size() - at);
    switch (round % 4) {
      case 0:
        changed[at] = static_cast<char>(changed[at] ^ (1 << random() % 8));
        break;
      case 1:
        changed.resize(at);
        break;
      case 2:
        changed.erase(at, length);
        break;
      case 3:
        changed.replace(at, length, length, '\0');
        break;
    }
    ASSERT_TRUE(changed == bytes || !isSound(changed)) << "round " << round << " at " << at;
  }
}
