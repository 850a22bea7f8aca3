/*
 * Reads drawings through readApart, which works with child processes, and checks that the Port
 * receives the same drawing as when reading in this process, that failures come back as a Result
 * with a reason, and that reading goes on after a child has died. The content passes through a
 * temporary file, and the drawings to read come from the writers themselves. The last test does
 * without processes and hands the bytes of a RecordWriter straight to a RecordReader.
 */
#include "filters/foreign/ReadApart.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>
#include <zlib.h>

#include <fstream>
#include <random>

#include "filters/foreign/PdfWriter.h"
#include "filters/foreign/SvgWriter.h"
#include "filters/foreign/apart/Records.h"
#include "platform/filters/foreign/Recorder.h"
#include "platform/filters/foreign/Samples.h"

namespace foreign {

namespace {

Result readApart(Format format, std::string_view content, Port& port) {
  const auto place = TemporaryFile::create();
  EXPECT_TRUE(place && replaceFile(place->path(), content).ok());
  Progress progress;
  return readApart(format, *InputFile::open(place->path()), port, progress);
}

std::string sampleAs(std::unique_ptr<Writer> writer) {
  drawSample(*writer);
  return fileOf(*writer);
}

}  // namespace

TEST(ReadApart, APictureThatIsTooLargeTellsHowLargeItMayBe) {
  std::string png = "\x89PNG\r\n\x1A\n";
  for (std::string chunk :
       {std::string("IHDR\0\0\x61\xA8\0\0\x61\xA8\x08\2\0\0\0", 17), std::string("IDAT")}) {
    const auto put = [&](std::uint32_t number) {
      for (const int shift : {24, 16, 8, 0}) png += char(number >> shift);
    };
    // The length of a PNG chunk leaves out the four letters of its type, so it is 13 for IHDR and
    // 0 for IDAT, while the checksum covers type and data. Width and height are 0x61A8 each, which
    // is 25000.
    put(std::uint32_t(chunk.size() - 4));
    png += chunk;
    put(std::uint32_t(crc32(0, reinterpret_cast<const Bytef*>(chunk.data()), uInt(chunk.size()))));
  }
  Recorder recorder;
  const Result result = readApart(Format::picture, png, recorder);
  EXPECT_NE(result.reason().find("25000 × 25000"), std::string::npos) << result.reason();
}

TEST(ReadApart, DrawsWhatTheReaderDraws) {
  const std::pair<Format, std::string> files[] = {{Format::svg, sampleAs(makeSvgWriter())},
                                                  {Format::pdf, sampleAs(makePdfWriter())}};
  for (const auto& [format, file] : files) {
    const auto here = makeSvgWriter();
    ASSERT_TRUE(read(format, file, *here).ok());
    const auto apart = makeSvgWriter();
    const Result result = readApart(format, file, *apart);
    ASSERT_TRUE(result.ok()) << result.reason();
    EXPECT_EQ(fileOf(*apart), fileOf(*here));
  }
}

TEST(ReadApart, FailuresOfTheReaderAreTold) {
  Recorder recorder;
  EXPECT_EQ(readApart(Format::svg, "<svg>\n<g></svg>", recorder).reason(),
            "The file is damaged in line 2.");
  // So many objects that the reader must be stopped by its limits.
  std::string bomb = "<svg><g id='a0'><path d='M0 0h1'/></g>";
  // Each group shows the one before it twice, so the last alone stands for 2^29, about 537 million
  // paths.
  for (int i = 1; i < 30; ++i) {
    const std::string before = "<use href='#a" + std::to_string(i - 1) + "'/>";
    bomb += "<g id='a" + std::to_string(i) + "'>" + before + before + "</g>";
  }
  class Nothing : public Port {
    void shape(const Shape&) override {}
    void picture(const Picture&) override {}
    void text(const Text&) override {}
  } nothing;
  EXPECT_FALSE(readApart(Format::svg, bomb + "</svg>", nothing).ok());
}

TEST(ReadApart, GoesOnWhenTheReadersWereKilled) {
  const std::string file = sampleAs(makeSvgWriter());
  Recorder before, after;
  ASSERT_TRUE(readApart(Format::svg, file, before).ok());
  // Lists the children of the main thread. The first reading must have left one alive, or there is
  // no number to read.
  std::ifstream children("/proc/self/task/" + std::to_string(::getpid()) + "/children");
  pid_t child = 0;
  ASSERT_TRUE(children >> child);
  ::kill(child, SIGKILL);
  ::waitpid(child, nullptr, 0);
  ASSERT_TRUE(readApart(Format::svg, file, after).ok());
  EXPECT_EQ(after.shapes.size(), before.shapes.size());
}

/// A reader that was taken over may answer anything.
TEST(ReadApart, DamagedAnswersAreRefused) {
  std::string answer;
  apart::RecordWriter writer([&](std::string_view bytes) { answer += bytes; });
  drawSample(writer);
  writer.finish({});
  Recorder whole;
  apart::RecordReader reader(whole);
  // Single bytes show that records are put together wherever the stream is split.
  for (const char byte : answer) ASSERT_TRUE(reader.take({&byte, 1}));
  EXPECT_TRUE(reader.result() && reader.result()->ok());
  EXPECT_EQ(whole.shapes.size(), 7u);

  std::mt19937 random(1);
  for (int i = 0; i < 3000; ++i) {
    std::string bytes = answer;
    // The fixed seed gives the same damage in each run. Results are not compared, as a changed
    // byte may still make a valid answer; what counts is that reading comes to an end.
    for (int k = 0; k < 5; ++k) bytes[random() % bytes.size()] = static_cast<char>(random());
    const auto port = makeSvgWriter();
    apart::RecordReader damaged(*port);
    (void)damaged.take(bytes);
  }
}

}  // namespace foreign
