#include "base/TableText.h"

#include <algorithm>

#include "base/Text.h"

namespace {

std::string inQuotes(std::string_view text) {
  std::string result = "\"";
  for (const char sign : text) result += sign == '"' ? std::string("\"\"") : std::string(1, sign);
  return result + '"';
}

/// Takes a text that begins with a quotation mark, up to the one that ends it.
std::string takeQuoted(std::string_view text, std::size_t& at) {
  std::string cell;
  for (++at; at < text.size(); ++at) {
    if (text[at] == '"') {
      if (at + 1 == text.size() || text[at + 1] != '"') {
        ++at;
        break;
      }
      ++at;
    }
    cell += text[at];
  }
  return cell;
}

/// Steps behind a line end of any system.
bool takeLineEnd(std::string_view text, std::size_t& at) {
  const std::size_t before = at;
  if (at < text.size() && text[at] == '\r') ++at;
  if (at < text.size() && text[at] == '\n') ++at;
  return at > before;
}

std::string_view takeLine(std::string_view text, std::size_t& at) {
  const std::size_t start = at;
  at = std::min(text.find_first_of("\r\n", at), text.size());
  const std::string_view line = text.substr(start, at - start);
  takeLineEnd(text, at);
  return line;
}

}  // namespace

std::string toSeparatedText(const TextTable& table, char separator) {
  const std::string special = std::string("\r\n\"") + separator;
  std::string text;
  for (const auto& row : table) {
    for (std::size_t i = 0; i < row.size(); ++i) {
      if (i > 0) text += separator;
      text += row[i].find_first_of(special) == std::string::npos ? row[i] : inQuotes(row[i]);
    }
    text += "\r\n";
  }
  return text;
}

TextTable fromSeparatedText(std::string_view text, char separator) {
  const std::string ends = std::string("\r\n") + separator;
  TextTable table;
  for (std::size_t at = 0; at < text.size();) {
    auto& row = table.emplace_back();
    for (bool isFirst = true; isFirst || (at < text.size() && text[at] == separator);
         isFirst = false) {
      if (!isFirst) ++at;
      // People write blanks behind a comma.
      const std::size_t start = text.find_first_not_of(' ', at);
      const bool isQuoted = start != std::string_view::npos && text[start] == '"' &&
                            (start == at || separator != '\t');
      std::string cell;
      if (isQuoted) cell = takeQuoted(text, at = start);
      const std::size_t end = std::min(text.find_first_of(ends, at), text.size());
      row.push_back(cell.append(text.substr(at, end - at)));
      at = end;
    }
    takeLineEnd(text, at);
  }
  return table;
}

std::string toDif(const TextTable& table, const std::string& title) {
  const std::string columns = std::to_string(table.empty() ? 0 : table.front().size());
  std::string text = "TABLE\r\n0,1\r\n" + inQuotes(title) + "\r\nVECTORS\r\n0," +
                     std::to_string(table.size()) + "\r\n\"\"\r\nTUPLES\r\n0," + columns +
                     "\r\n\"\"\r\nDATA\r\n0,0\r\n\"\"\r\n";
  for (const auto& row : table) {
    text += "-1,0\r\nBOT\r\n";
    for (const std::string& cell : row) text += "1,0\r\n" + inQuotes(cell) + "\r\n";
  }
  return text + "-1,0\r\nEOD\r\n";
}

TextTable fromDif(std::string_view text) {
  TextTable table;
  std::size_t at = text.find("DATA");
  if (!text.starts_with("TABLE") || at == std::string_view::npos) return table;
  while (at < text.size()) {
    const std::string_view kind = takeLine(text, at);
    if (kind.starts_with("-1,")) {
      if (takeLine(text, at) == "EOD") break;
      table.emplace_back();
    } else if (kind.starts_with("0,") && !table.empty()) {
      // What follows tells whether the number counts: V for a value.
      table.back().emplace_back(takeLine(text, at) == "V" ? kind.substr(2) : std::string_view());
    } else if (kind.starts_with("1,") && !table.empty()) {
      if (at < text.size() && text[at] == '"') {
        table.back().push_back(takeQuoted(text, at));
        takeLine(text, at);
      } else {
        table.back().emplace_back(takeLine(text, at));
      }
    }
  }
  return table;
}
