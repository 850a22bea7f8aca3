#include "module/web/Statistics.h"

#include <cstdio>

#include "base/Strings.h"
#include "module/web/Markup.h"
#include "names/texts/web.h"

namespace web {

namespace {

constexpr const char* pageFrame = "HP";
constexpr const char* infoFrame = "PI";
constexpr int framePercent = 30;

std::string head(const std::string& title, const std::string& generator) {
  return "<HTML>\r\n<HEAD>\r\n\t<TITLE>" + escaped(title) +
         "</TITLE>\r\n"
         "\t<META http-equiv=\"Content-Type\" Content=\"text/html; charset=utf-8\">\r\n"
         "\t<META NAME=\"Generator\" CONTENT=\"" +
         escaped(generator) + "\">\r\n\t<META NAME=\"Date\" CONTENT=\"" + today() +
         "\">\r\n</HEAD>\r\n";
}

/// Rows in two colours.
class Table {
 public:
  Table(TextId left, TextId right) {
    text_ = "<TABLE BORDER=\"0\" CELLPADDING=\"2\" CELLSPACING=\"0\" WIDTH=\"100%\">\r\n";
    const auto title = [](TextId id) {
      return "<TH ALIGN=\"LEFT\"><FONT SIZE=\"2\" COLOR=\"#FFFFFF\">" + escaped(loadString(id)) +
             "</FONT></TH>";
    };
    text_ += "\t<TR BGCOLOR=\"#000080\">" + title(left) + title(right) + "</TR>\r\n";
  }
  /// Both are markup.
  void add(const std::string& left, const std::string& right) {
    text_ += isStriped_ ? "\t<TR BGCOLOR=\"#FFFFCC\">" : "\t<TR>";
    text_ += "<TD><FONT SIZE=\"2\">" + left + "</FONT></TD><TD ALIGN=\"RIGHT\"><FONT SIZE=\"2\">" +
             right + "</FONT></TD></TR>\r\n";
    isStriped_ = !isStriped_;
  }
  std::string take() { return std::move(text_) + "</TABLE>\r\n"; }

 private:
  std::string text_;
  bool isStriped_ = false;
};

std::string link(const std::string& address, const std::string& words, const char* frame) {
  return "<A HREF=\"" + escaped(address) + "\" TARGET=\"" + frame + "\">" + escaped(words) + "</A>";
}

std::string infoPage(const PageReport& page, const std::string& generator,
                     const std::string& previous, const std::string& next) {
  std::string text = head(page.fileName, generator) + "<BODY BGCOLOR=\"#FFFFFF\">\r\n";
  Table files(texts::htmlFileColumn, texts::htmlSizeColumn);
  files.add("<B>" + escaped(loadString(texts::htmlTotal)) + "</B>", sizeText(page.size()));
  files.add("<B>" + escaped(loadString(texts::htmlFileCount)) + "</B>",
            std::to_string(page.files.size()));
  for (const PageReport::File& file : page.files)
    files.add(link(encodedPath(file.name), file.name, pageFrame), sizeText(file.size));
  Table times(texts::htmlConnectionColumn, texts::htmlTimeColumn);
  for (const Connection& each : connections)
    times.add(escaped(each.name), durationText(secondsFor(page.size(), each)));
  text += files.take() + times.take();
  if (!page.links.empty()) {
    Table links(texts::htmlLinkColumn, {});
    for (const std::string& each : page.links) links.add(link(each, each, pageFrame), "");
    text += links.take();
  }
  if (!previous.empty() || !next.empty()) {
    text += "<P>";
    if (!previous.empty())
      text +=
          link(encodedPath(previous), loadString(texts::htmlPrevious), "_parent") + "&nbsp;&nbsp; ";
    if (!next.empty()) text += link(encodedPath(next), loadString(texts::htmlNext), "_parent");
    text += "</P>";
  }
  return text + "</BODY>\r\n</HTML>\r\n";
}

}  // namespace

std::string sizeText(std::uint64_t bytes) {
  constexpr double kilo = 1024, mega = kilo * kilo;
  char text[32];
  const bool isLarge = double(bytes) > mega;
  std::snprintf(text, sizeof text, isLarge ? "%.1fM" : "%.1fK",
                double(bytes) / (isLarge ? mega : kilo));
  return text;
}

std::string durationText(std::uint64_t seconds) {
  char text[32];
  const auto hours = unsigned(seconds / 3600), minutes = unsigned(seconds / 60 % 60);
  const auto rest = unsigned(seconds % 60);
  hours > 0 ? std::snprintf(text, sizeof text, "%u:%02u:%02u", hours, minutes, rest)
            : std::snprintf(text, sizeof text, "%u:%02u", minutes, rest);
  return text;
}

std::uint64_t secondsFor(std::uint64_t bytes, const Connection& connection) {
  return bytes * 8 / std::uint64_t(connection.bitsPerSecond);
}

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
      head(page.title.empty() ? page.fileName : page.title, generator) + "<FRAMESET COLS=\"" +
      std::to_string(framePercent) + "%," + std::to_string(100 - framePercent) + "%\">\r\n" +
      frame(info, infoFrame) + frame(page.fileName, pageFrame) + "\t<NOFRAMES>\r\n\t<BODY><P>" +
      link(encodedPath(page.fileName), page.fileName, "_self") +
      "</P></BODY>\r\n\t</NOFRAMES>\r\n</FRAMESET>\r\n</HTML>\r\n";
  if (Result written = folder.add(framesetNameOf(page.fileName), frameset); !written)
    return written;
  return folder.add(info, infoPage(page, generator, previous, next));
}

}  // namespace web
