/*
 * Writes two HTML files for a published page: a frameset, and an information page that stands in
 * it beside the page itself. writeStatistics() adds the frameset first and then what infoPage()
 * makes of the report: a summary, the files, the loading times and the links, one table for each.
 * Plain text has to become markup before it goes into a table, because Table puts its words in as
 * they are.
 */
#include "module/web/Statistics.h"

#include <cstdio>

#include "base/Strings.h"
#include "base/Text.h"
#include "module/web/Markup.h"
#include "names/texts/web.h"

namespace web {

namespace {

// Links name these as their target and the frameset gives them to its frames. The two have to
// agree, or a link would open elsewhere than beside the statistics.
constexpr const char* pageFrame = "HP";
constexpr const char* infoFrame = "PI";
constexpr int framePercent = 30;

// Leaves the HTML element open; whoever adds the body or the frameset closes it.
std::string head(const std::string& title, const std::string& generator) {
  return "<HTML>\r\n<HEAD>\r\n\t<TITLE>" + escaped(title) +
         "</TITLE>\r\n"
         "\t<META http-equiv=\"Content-Type\" Content=\"text/html; charset=utf-8\">\r\n"
         "\t<META NAME=\"Generator\" CONTENT=\"" +
         escaped(generator) + "\">\r\n\t<META NAME=\"Date\" CONTENT=\"" + today() +
         "\">\r\n\r\n</HEAD>\r\n";
}

constexpr int tableWidth = 180;
constexpr int narrow = tableWidth / 3;
// The remainder, not two thirds, so that both columns add up to the table whatever its width: 180
// gives 60 and 120.
constexpr int wide = tableWidth - narrow;

/// Rows in two colours below titles in a third. All words are markup.
class Table {
 public:
  struct Cell {
    int width;
    std::string words;
    bool isRight = false;
  };

  void title(const std::vector<Cell>& cells) { add(cells, "#000080", 3, " COLOR=\"#FFFFFF\""); }
  // The first row has no colour, the second is striped, and so on. Titles don't count.
  void row(const std::vector<Cell>& cells) {
    add(cells, isStriped_ ? "#FFFFCC" : "", 2, "");
    isStriped_ = !isStriped_;
  }
  // Moves the text out, so a table is taken once, after its last row.
  std::string take() {
    return "<TABLE BORDER=\"0\" CELLPADDING=\"0\" CELLSPACING=\"0\">\r\n" + std::move(text_) +
           "</TABLE>\r\n";
  }

 private:
  void add(const std::vector<Cell>& cells, const std::string& colour, int size, const char* look) {
    text_ += "\t<TR>\r\n";
    for (const Cell& cell : cells) {
      text_ += "\t<TD" + attribute("WIDTH", std::to_string(cell.width));
      if (!colour.empty()) text_ += attribute("BGCOLOR", colour);
      if (cell.isRight) text_ += attribute("ALIGN", "RIGHT");
      text_ += "><FONT" + attribute("SIZE", std::to_string(size)) + look + '>' + cell.words +
               "</FONT></TD>\r\n";
    }
    text_ += "\t</TR>\r\n";
  }

  std::string text_;
  bool isStriped_ = false;
};

/// As markup; a new line stays one.
std::string words(TextId text) {
  std::string all;
  // The break goes before a line, not after it, so none trails at the end: "a\nb" becomes
  // "a<BR>b".
  for (const std::string& line : split(loadString(text), '\n'))
    all += (all.empty() ? "" : "<BR>") + escaped(line);
  return all;
}

// Takes plain words and escapes them, unlike a table cell. The address goes in as given, so
// callers encode file names with encodedPath() first.
std::string link(const std::string& address, const std::string& words, const char* frame) {
  return "<A" + attribute("HREF", address) + attribute("TARGET", frame) + '>' + escaped(words) +
         "</A>";
}

std::string infoPage(const PageReport& page, const std::string& generator,
                     const std::string& previous, const std::string& next) {
  const auto about = [](TextId name, const std::string& value) {
    return words(name) + "&nbsp;&nbsp; <I>" + escaped(value) + "</I>";
  };
  Table summary, files, times, links;
  summary.title({{tableWidth, escaped(page.fileName)}});
  summary.row({{tableWidth, about(texts::htmlTotalSize, sizeText(page.size()))}});
  const std::string count = std::to_string(page.files.size());
  summary.row(
      {{tableWidth, about(texts::htmlTotalFiles, filled(loadString(texts::htmlFiles), {count}))}});
  files.title({{wide, words(texts::htmlFileList)}, {narrow, words(texts::htmlSizeColumn)}});
  for (const PageReport::File& file : page.files) {
    files.row({{wide, link(encodedPath(file.name), file.name, pageFrame)},
               {narrow, sizeText(file.size), true}});
  }
  times.title({{wide, words(texts::htmlConnectionColumn)}, {narrow, words(texts::htmlTimeColumn)}});
  for (const Connection& each : connections)
    times.row({{wide, each.name}, {narrow, durationText(secondsFor(page.size(), each)), true}});
  links.title({{tableWidth, words(texts::htmlLinkColumn)}});
  for (const std::string& each : page.links) links.row({{wide, link(each, each, pageFrame)}});

  std::string text = head(page.fileName, generator) + "<BODY BGCOLOR=\"#FFFFFF\">\r\n" +
                     summary.take() + files.take() + times.take() + links.take();
  std::string ways;
  for (const auto& [file, name] :
       {std::pair(previous, texts::htmlPrevious), std::pair(next, texts::htmlNext)}) {
    // An empty name is the end of the row of pages and gets no link. "_parent" replaces the whole
    // frameset; without it the neighbour's frameset would open inside the narrow frame.
    if (!file.empty())
      ways += "&nbsp;&nbsp; " + link(encodedPath(file), loadString(name), "_parent") + "\r\n";
  }
  if (!ways.empty()) text += "<P>" + ways + "</P>";
  return text + "</BODY>\r\n</HTML>\r\n";
}

}  // namespace

std::string sizeText(std::uint64_t bytes) {
  constexpr double kilo = 1024, mega = kilo * kilo;
  char text[32];
  // Exactly one mega still counts in K: 1,048,576 bytes give "1024.0K", one byte more gives
  // "1.0M". Small files show a fraction, so 512 bytes are "0.5K".
  const bool isLarge = double(bytes) > mega;
  std::snprintf(text, sizeof text, isLarge ? "%.1fM" : "%.1fK",
                double(bytes) / (isLarge ? mega : kilo));
  return text;
}

std::string durationText(std::uint64_t seconds) {
  char text[32];
  // 3725 seconds make 1 hour, 62 % 60 = 2 minutes and 5 seconds: "1:02:05". Without hours the
  // minutes aren't padded, so 90 seconds are "1:30".
  const auto hours = unsigned(seconds / 3600), minutes = unsigned(seconds / 60 % 60);
  const auto rest = unsigned(seconds % 60);
  hours > 0 ? std::snprintf(text, sizeof text, "%u:%02u:%02u", hours, minutes, rest)
            : std::snprintf(text, sizeof text, "%u:%02u", minutes, rest);
  return text;
}

std::uint64_t secondsFor(std::uint64_t bytes, const Connection& connection) {
  // Bytes become bits, and the division rounds down: 2048 bytes at 14,400 are 16384 / 14400, so 1
  // second, and 1000 bytes take 0. The speed must not be zero.
  return bytes * 8 / std::uint64_t(connection.bitsPerSecond);
}

// The file is written under this name, so links to a frameset have to take it from here:
// "index.html" becomes "F_index.html".
std::string framesetNameOf(const std::string& fileName) {
  return "F_" + fileName;
}

Result writeStatistics(const PageReport& page, const std::string& generator,
                       const std::string& previous, const std::string& next, OutputFolder& folder) {
  const std::string info = "I_" + page.fileName;
  const auto frame = [](const std::string& file, const char* name) {
    return "\t<FRAME src=\"" + encodedPath(file) + "\" name=\"" + name +
           "\" scrolling=\"auto\">\r\n";
  };
  const std::string frameset =
      head(page.fileName, generator) + "<FRAMESET COLS=\"" + std::to_string(framePercent) + "%," +
      std::to_string(100 - framePercent) + "%\">\r\n" + frame(info, infoFrame) +
      frame(page.fileName, pageFrame) + "\t<NOFRAMES>\r\n\t<BODY><P>" + words(texts::htmlNoFrames) +
      "</P></BODY>\r\n\t</NOFRAMES>\r\n</FRAMESET>\r\n</HTML>\r\n";
  // A failure here ends the work before the information page is made.
  if (Result written = folder.add(framesetNameOf(page.fileName), frameset); !written)
    return written;
  return folder.add(info, infoPage(page, generator, previous, next));
}

}  // namespace web
