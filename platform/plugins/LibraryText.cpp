/*
 * Finds a named section in a 64-bit ELF shared library and returns its text, using nothing but
 * reads from the file. The header leads to the table of sections, that to the section with their
 * names, and the first section whose name fits gives the text. Sizes and indices come from the
 * file, so they are checked before they are used.
 */
#include "plugins/LibraryText.h"

#include <elf.h>

#include <cstring>
#include <vector>

#include "base/Files.h"

namespace plugins {

namespace {

/// No description is longer.
constexpr std::uint64_t longestText = 1 << 20;
constexpr std::uint64_t mostSections = 10'000;

template <class Record>
bool readInto(const InputFile& file, std::uint64_t offset, Record& record) {
  const auto bytes = file.read(offset, sizeof(record));
  if (bytes) std::memcpy(&record, bytes->data(), sizeof(record));
  return bytes.ok();
}

bool isOurs(const Elf64_Ehdr& header) {
  // The table is read as Elf64_Shdr records, so their size must agree. The last test keeps the
  // index of the names inside the table and also refuses an empty one.
  return std::memcmp(header.e_ident, ELFMAG, SELFMAG) == 0 &&
         header.e_ident[EI_CLASS] == ELFCLASS64 && header.e_type == ET_DYN &&
         header.e_shentsize == sizeof(Elf64_Shdr) && header.e_shnum <= mostSections &&
         header.e_shstrndx < header.e_shnum;
}

}  // namespace

Outcome<std::string> textIn(const std::filesystem::path& library, std::string_view section) {
  const Result none = Result::failure(library.string() + " is no library of plug-ins.");
  const auto file = InputFile::open(library);
  if (!file) return file.result();
  Elf64_Ehdr header;
  if (!readInto(*file, 0, header) || !isOurs(header)) return none;
  std::vector<Elf64_Shdr> sections(header.e_shnum);
  std::uint64_t offset = header.e_shoff;
  for (Elf64_Shdr& each : sections) {
    if (!readInto(*file, offset, each)) return none;
    offset += sizeof(each);
  }
  const Elf64_Shdr& names = sections[header.e_shstrndx];
  if (names.sh_size > longestText) return none;
  const auto allNames = file->read(names.sh_offset, names.sh_size);
  if (!allNames) return none;
  for (const Elf64_Shdr& each : sections) {
    // A section with a bad name or too much content is passed over, not the whole library.
    if (each.sh_name >= allNames->size() || each.sh_size > longestText) continue;
    // Names end with a zero, also where the file has lost it.
    const std::string name = allNames->c_str() + each.sh_name;
    if (name != section) continue;
    auto text = file->read(each.sh_offset, each.sh_size);
    // The array ends with a zero, which belongs to the section; the text stops before the first
    // one.
    if (text) text->resize(std::strlen(text->c_str()));
    return text;
  }
  return none;
}

}  // namespace plugins
