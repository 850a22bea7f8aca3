#include "module/printing/PrintSettings.h"

#include <algorithm>
#include <charconv>
#include <map>

#include "base/Text.h"
#include "fills/Halftone.h"

namespace {

/// Tells each value that is kept by its name, numbers and choices with their limits. Names stand in
/// files and never change.
template <class Settings, class Tell>
void forEachKept(Settings& s, Tell&& tell) {
  using S = PrintSettings;
  constexpr int all = 100 * unitsPerMillimetre;
  constexpr int largestSheet = 500'000'000;
  tell("files", s.files, 0, int(print::Files::ofInks));
  tell("report", s.report.isOn, 0, 1);
  tell("reportProgram", s.report.hasProgram, 0, 1);
  tell("reportPrinter", s.report.hasPrinter, 0, 1);
  tell("reportFonts", s.report.hasFonts, 0, 1);
  tell("reportFiles", s.report.hasFiles, 0, 1);
  tell("reportJob", s.report.hasJob, 0, 1);
  tell("reportInks", s.report.hasInks, 0, 1);
  auto& layout = s.layout;
  tell("colours", s.colours, 0, int(S::Colours::press));
  tell("profiles", s.hasProfiles, 0, 1);
  tell("arrangement", layout.arrangement, 0, int(print::Arrangement::nine));
  tell("paperWidth", layout.paperWidth, 0, largestSheet);
  tell("paperHeight", layout.paperHeight, 0, largestSheet);
  tell("fit", layout.fit, 0, int(print::SheetLayout::Fit::cut));
  tell("overlap", layout.overlap, 0, all);
  tell("bleed", layout.bleed, 0, all);
  tell("mirrored", layout.isMirrored, 0, 1);
  tell("negative", layout.isNegative, 0, 1);
  auto& marks = layout.marks;
  tell("cropMarks", marks.hasCropMarks, 0, 1);
  tell("onlyOutside", marks.areOnlyOutside, 0, 1);
  tell("registration", marks.hasRegistration, 0, 1);
  tell("registrationStyle", marks.registration, 0, int(print::Marks::Registration::cross));
  tell("colourBar", marks.hasColourBar, 0, 1);
  tell("scale", marks.hasScale, 0, 1);
  tell("tints", marks.tints, 0, 100);
  tell("fileInfo", marks.hasFileInfo, 0, 1);
  tell("jobName", marks.jobName, 0, 0);
  tell("pageNumbers", marks.hasPageNumbers, 0, 1);
  tell("wordsWithin", marks.areWordsWithin, 0, 1);
  tell("aroundObjects", marks.areAroundObjects, 0, 1);
  auto& content = s.content;
  tell("texts", content.kinds.texts, 0, 1);
  tell("lines", content.kinds.lines, 0, 1);
  tell("pictures", content.kinds.pictures, 0, 1);
  tell("blackTexts", content.kinds.blackTexts, 0, 1);
  const auto tellLimit = [&](const char* name, const char* nameOfNumber, auto& limit) {
    tell(name, limit.isOn, 0, 1);
    tell(nameOfNumber, limit.perInch, S::coarsest, S::finest);
  };
  tellLimit("fewerColour", "colourResolution", content.pictures.colour);
  tellLimit("fewerGrey", "greyResolution", content.pictures.grey);
  tellLimit("fewerBlackWhite", "blackWhiteResolution", content.pictures.blackWhite);
  tell("pictureColours", content.pictures.colours, 0, int(foreign::PictureRules::Colours::grey));
  tell("steps", content.fountainSteps, 0, S::mostSteps);
  tell("asPicture", content.isPicture, 0, 1);
  tell("pageResolution", content.pageResolution, S::coarsest, S::finest);
  auto& separation = s.separation;
  tell("separations", separation.isOn, 0, 1);
  tell("spotInks", separation.rules.keepsInks, 0, 1);
  tell("overprint", separation.rules.keepsOverprint, 0, 1);
  tell("overprintBlack", separation.rules.overprintsBlack, 0, 1);
  tell("inColour", separation.rules.isInColour, 0, 1);
  tell("spreads", separation.rules.spreading.isOn, 0, 1);
  tell("spread", separation.rules.spreading.distance, 0, all);
  tell("spreadFixed", separation.rules.spreading.isFixed, 0, 1);
  tell("spreadText", separation.rules.spreading.leastText, 0, S::finest);
  tell("emptyPlates", separation.hasEmptyPlates, 0, 1);
  tell("frequency", separation.frequency, S::leastFrequency, S::mostFrequency);
  tell("dotShape", separation.dotShape, 0, int(fills::dotShapes().size()) - 1);
  tell("jpeg", s.hasJpeg, 0, 1);
  tell("jpegQuality", s.jpegQuality, 1, 100);
  tell("links", s.hasLinks, 0, 1);
  tell("bookmarks", s.hasBookmarks, 0, 1);
  tell("beside", s.beside, 0, int(foreign::PdfOptions::Beside::nothingElse));
}

std::optional<int> numberIn(std::string_view text, int least, int most) {
  int number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  const bool isNumber = error == std::errc() && end == text.data() + text.size();
  return isNumber && number >= least && number <= most ? std::optional(number) : std::nullopt;
}

}  // namespace

std::string textOf(const PrintSettings& settings) {
  std::string text;
  forEachKept(settings, [&text](const char* name, const auto& value, int, int) {
    using Value = std::remove_cvref_t<decltype(value)>;
    text += std::string(name) + '=';
    if constexpr (std::is_same_v<Value, std::string>) {
      // Each value is a line.
      std::ranges::replace_copy_if(
          value, std::back_inserter(text), [](unsigned char c) { return c < ' '; }, ' ');
    } else if constexpr (std::is_same_v<Value, std::vector<int>>) {
      for (const int each : value) text += std::to_string(each) + ' ';
    } else {
      text += std::to_string(int(value));
    }
    text += '\n';
  });
  return text;
}

void takeKept(PrintSettings& settings, const std::string& text) {
  std::map<std::string, std::string, std::less<>> values;
  for (const std::string& line : split(text, '\n')) {
    const std::size_t sign = line.find('=');
    if (sign != line.npos) values.emplace(line.substr(0, sign), line.substr(sign + 1));
  }
  const auto take = [&values](const char* name, auto& value, int least, int most) {
    using Value = std::remove_cvref_t<decltype(value)>;
    const auto found = values.find(name);
    if (found == values.end()) return;
    if constexpr (std::is_same_v<Value, std::string>) {
      value = found->second;
    } else if constexpr (std::is_same_v<Value, std::vector<int>>) {
      value.clear();
      for (const std::string& each : split(found->second, ' '))
        if (const auto number = numberIn(each, least, most)) value.push_back(*number);
    } else if (const auto number = numberIn(found->second, least, most)) {
      value = Value(*number);
    }
  };
  forEachKept(settings, take);
}
