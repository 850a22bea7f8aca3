#include "macros/MacroFile.h"

#include "base/Files.h"
#include "base/LittleEndian.h"
#include "base/Strings.h"
#include "names/texts/macros.h"

namespace macros {
namespace {

constexpr std::string_view signature = "GMP";
constexpr std::int32_t plainVersion = 10;
enum Tag : char { endOfHeader = 0, versionTag = 1, flagsTag = 2, protectionTag = 3 };
enum Flag : std::uint32_t { readOnly = 1, locked = 2, protects = 0x8000 };

void invert(std::string& bytes) {
  for (char& byte : bytes) byte = char(~byte);
}

}  // namespace

Outcome<MacroFile> readMacroFile(std::string bytes) {
  MacroFile file;
  if (bytes.empty()) return file;
  std::size_t at = 0;
  if (bytes.starts_with(signature)) {
    at = signature.size();
    for (bool isHeader = true; isHeader;) {
      if (at >= bytes.size()) return Result::failure(texts::basicProjectDamaged);
      const char tag = bytes[at++];
      if (tag < endOfHeader || tag > protectionTag) continue;
      if (bytes.size() - at < 4) return Result::failure(texts::basicProjectDamaged);
      const auto value = numberAt<std::uint32_t>(bytes, at);
      at += 4;
      if (tag == versionTag) file.version = std::int32_t(value);
      if (tag == protectionTag) file.protectionWord = value;
      if (tag == flagsTag) {
        file.isLocked |= (value & locked) != 0;
        file.isReadOnly |= file.isLocked || (value & readOnly);
        file.isInverted = file.version >= MacroFile::newestVersion && (value & protects);
      }
      if (tag == endOfHeader) {
        file.hostItem = std::int32_t(value);
        isHeader = false;
      }
    }
  }
  bytes.erase(0, at);
  if (file.isInverted && file.protectionWord == 0) invert(bytes);
  const auto storage = com::Storage::open(std::move(bytes));
  if (!storage) return storage.result();
  auto project = fromStorage(*storage);
  if (!project) return project.result();
  file.project = std::move(*project);
  return file;
}

std::string toBytes(const MacroFile& file) {
  std::string bytes(signature);
  const auto add = [&](Tag tag, std::uint32_t value) {
    bytes += char(tag);
    appendNumber(bytes, value);
  };
  add(versionTag, std::uint32_t(file.isInverted ? MacroFile::newestVersion : plainVersion));
  add(flagsTag, (file.isReadOnly ? readOnly : 0u) | (file.isLocked ? locked : 0u) |
                    (file.isInverted ? protects : 0u));
  if (file.isInverted) add(protectionTag, file.protectionWord);
  add(endOfHeader, std::uint32_t(file.hostItem));
  std::string image;
  // Into memory nothing can fail.
  (void)toStorage(file.project).write([&](std::string_view part) {
    image += part;
    return Result::success();
  });
  if (file.isInverted && file.protectionWord == 0) invert(image);
  return bytes + image;
}

Result writeMacroFile(const std::filesystem::path& path, const MacroFile& file) {
  return replaceFile(path, toBytes(file));
}

}  // namespace macros
