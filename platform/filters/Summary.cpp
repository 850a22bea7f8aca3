#include "filters/Summary.h"

#include <variant>
#include <vector>

#include "base/LittleEndian.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "names/texts/start.h"

namespace filters {
namespace {

constexpr GUID summaryFormat = "{F29F85E0-4FF9-1068-AB91-08002B27B3D9}"_guid;
constexpr std::uint16_t utf8 = 65001;
constexpr std::size_t sectionStart = 48;

// How a value is stored.
enum Type : std::uint32_t { shortNumber = 2, number = 3, text = 30, time = 64 };

/// Numbers that everybody knows; those of this program begin at 256.
struct Field {
  std::uint32_t id;
  std::variant<std::string Summary::*, com::FileTime Summary::*, std::int32_t Summary::*> member;
};

constexpr std::uint32_t codePage = 1;
const Field fields[] = {
    {2, &Summary::title},
    {3, &Summary::subject},
    {4, &Summary::author},
    {5, &Summary::keywords},
    {6, &Summary::notes},
    {12, &Summary::created},
    {13, &Summary::saved},
    {18, &Summary::program},
    {256, &Summary::createdVersion},
    {257, &Summary::inPlaceObjects},
};

std::string valueOf(const Summary& summary, const Field& field) {
  std::string bytes;
  if (const auto* member = std::get_if<std::string Summary::*>(&field.member)) {
    const std::string& value = summary.**member;
    appendNumber<std::uint32_t>(bytes, text);
    appendNumber(bytes, static_cast<std::uint32_t>(value.size() + 1));
    bytes += value;
    bytes.resize((bytes.size() / 4 + 1) * 4, '\0');
  } else if (const auto* member = std::get_if<com::FileTime Summary::*>(&field.member)) {
    appendNumber<std::uint32_t>(bytes, time);
    appendNumber(bytes, com::toNumber(summary.**member));
  } else {
    appendNumber<std::uint32_t>(bytes, number);
    appendNumber(bytes, summary.*std::get<std::int32_t Summary::*>(field.member));
  }
  return bytes;
}

void readValue(std::string_view bytes, const Field& field, Summary& summary) {
  if (bytes.size() < 8) return;
  const auto type = numberAt<std::uint32_t>(bytes, 0);
  if (const auto* member = std::get_if<std::string Summary::*>(&field.member)) {
    const auto size = numberAt<std::uint32_t>(bytes, 4);
    if (type != text || size > bytes.size() - 8) return;
    const std::string_view value = bytes.substr(8, size);
    if (isUtf8(value)) summary.** member = value.substr(0, value.find('\0'));
  } else if (const auto* member = std::get_if<com::FileTime Summary::*>(&field.member)) {
    if (type != time || bytes.size() < 12) return;
    summary.** member = com::fileTimeFrom(numberAt<std::uint64_t>(bytes, 4));
  } else if (type == number) {
    summary.*std::get<std::int32_t Summary::*>(field.member) = numberAt<std::int32_t>(bytes, 4);
  }
}

}  // namespace

void sign(Summary& summary) {
  constexpr std::int32_t thisVersion = 1250;
  summary.saved =
      std::chrono::time_point_cast<com::FileTime::duration>(std::chrono::system_clock::now());
  if (summary.created == com::FileTime()) summary.created = summary.saved;
  summary.program = loadString(texts::programWithVersion);
  summary.createdVersion = thisVersion;
}

std::string toBytes(const Summary& summary) {
  std::string bytes;
  appendNumber<std::uint16_t>(bytes, 0xFFFE);
  appendNumber<std::uint16_t>(bytes, 0);
  appendNumber<std::uint32_t>(bytes, 0);
  bytes.append(16, '\0');
  appendNumber<std::uint32_t>(bytes, 1);
  appendNumber(bytes, summaryFormat.data1);
  appendNumber(bytes, summaryFormat.data2);
  appendNumber(bytes, summaryFormat.data3);
  for (const std::uint8_t byte : summaryFormat.data4) bytes += static_cast<char>(byte);
  appendNumber<std::uint32_t>(bytes, sectionStart);

  std::string places, values;
  const auto count = static_cast<std::uint32_t>(std::size(fields)) + 1;
  const std::uint32_t valuesStart = 8 + 8 * count;
  const auto add = [&](std::uint32_t id, const std::string& value) {
    appendNumber(places, id);
    appendNumber(places, static_cast<std::uint32_t>(valuesStart + values.size()));
    values += value;
  };
  std::string page;
  appendNumber<std::uint32_t>(page, shortNumber);
  appendNumber<std::uint32_t>(page, utf8);
  add(codePage, page);
  for (const Field& field : fields) add(field.id, valueOf(summary, field));
  appendNumber(bytes, static_cast<std::uint32_t>(valuesStart + values.size()));
  appendNumber(bytes, count);
  return bytes + places + values;
}

Summary summaryFrom(std::string_view bytes) {
  Summary summary;
  if (bytes.size() < sectionStart + 8) return summary;
  const auto start = numberAt<std::uint32_t>(bytes, sectionStart - 4);
  if (start > bytes.size() - 8) return summary;
  const std::string_view section = bytes.substr(start);
  const auto count =
      std::min<std::size_t>(numberAt<std::uint32_t>(section, 4), (section.size() - 8) / 8);
  for (std::size_t i = 0; i < count; ++i) {
    const auto id = numberAt<std::uint32_t>(section, 8 + 8 * i);
    const auto place = numberAt<std::uint32_t>(section, 12 + 8 * i);
    if (place > section.size()) continue;
    for (const Field& field : fields) {
      if (field.id == id) readValue(section.substr(place), field, summary);
    }
  }
  return summary;
}

}  // namespace filters
