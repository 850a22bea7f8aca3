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
  const std::pair<Format, std::unique_ptr<Writer>> formats[] = {{Format::svg, makeSvgWriter()},
                                                                {Format::dxf, makeDxfWriter()},
                                                                {Format::emf, makeEmfWriter()},
                                                                {Format::rtf, nullptr}};
  const std::string rtf =
      "{\\rtf1\\ansi{\\fonttbl{\\f0 "
      "Arial;}}{\\colortbl;\\red1\\green2\\blue3;}\\pard\\qc\\fs24\\cf1 "
      "{\\b a\\u228?}\\'e4\\par{\\*\\x {\\bin3 abc}}\\tab b}";
  std::mt19937 random(1);
  for (const auto& [format, writer] : formats) {
    if (writer) drawSample(*writer);
    const std::string whole = writer ? fileOf(*writer) : rtf;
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
