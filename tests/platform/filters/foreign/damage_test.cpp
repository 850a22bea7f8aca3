// What readers make of damaged files doesn't matter, as long as they end and do no harm.
#include <gtest/gtest.h>

#include <random>

#include "filters/foreign/DxfWriter.h"
#include "filters/foreign/EmfWriter.h"
#include "filters/foreign/Readers.h"
#include "filters/foreign/SvgWriter.h"
#include "platform/filters/foreign/Recorder.h"
#include "platform/filters/foreign/Samples.h"

namespace foreign {

TEST(Damage, EveryReaderSurvivesIt) {
  const auto written = [](std::unique_ptr<Writer> writer) {
    drawSample(*writer);
    return fileOf(*writer);
  };
  const std::string rtf =
      "{\\rtf1\\ansi{\\fonttbl{\\f0 "
      "Arial;}}{\\colortbl;\\red1\\green2\\blue3;}\\pard\\qc\\fs24\\cf1 "
      "{\\b a\\u228?}\\'e4\\par{\\*\\x {\\bin3 abc}}\\tab b\\trowd\\cellx99\\cellx300 c\\cell "
      "d\\cell\\row}";
  // A window, a font, a brush, a text and polygons.
  const std::uint16_t metafile[] = {
      1,   9, 0x300, 0,     0,   2, 0,     0,  0, 5,  0,  0x20C, 500, 900,   15, 0,     0x2FB,
      100, 0, 0,     0,     700, 0, 0,     0,  0, 0,  0,  7,     0,   0x2FC, 0,  255,   0,
      0,   4, 0,     0x12D, 0,   7, 0x521, 0,  2, 65, 5,  5,     0,   15,    0,  0x538, 2,
      3,   2, 1,     1,     99,  1, 50,    99, 5, 5,  70, 70,    3,   0,     0};
  const std::pair<Format, std::string> files[] = {
      {Format::svg, written(makeSvgWriter())},
      {Format::dxf, written(makeDxfWriter())},
      {Format::emf, written(makeEmfWriter())},
      {Format::emf, std::string(reinterpret_cast<const char*>(metafile), sizeof metafile)},
      {Format::rtf, rtf}};
  std::mt19937 random(1);
  for (const auto& [format, whole] : files) {
    for (int i = 0; i < 300; ++i) {
      std::string file = whole;
      for (unsigned k = 0; k < 1 + random() % 20; ++k) {
        const std::size_t place = random() % file.size();
        switch (random() % 4) {
          case 0:
            file[place] = static_cast<char>(random());
            break;
          case 1:
            file.erase(place, random() % 30);
            break;
          case 2:
            file.insert(place, file.substr(random() % file.size(), random() % 60));
            break;
          default:
            // Numbers become large ones.
            file.replace(place, 1, std::string(random() % 12, '9'));
        }
      }
      Recorder recorder;
      (void)read(format, file, recorder);
    }
  }
}

}  // namespace foreign
