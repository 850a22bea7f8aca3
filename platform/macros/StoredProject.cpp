/*
 * Turns a project into a storage with one stream of numbered fields, and reads it back. Both
 * directions must agree on the numbers: 1 and 2 for the name and description of the project, 3 for
 * a module, whose own fields are nested inside it. Fields with other numbers are put aside while
 * reading and written again behind the known ones, so that loading and saving keeps them. Reading
 * gives a whole project or a failure, not a part of one.
 */
#include "macros/StoredProject.h"

#include <algorithm>
#include <cctype>

#include "base/Strings.h"
#include "base/Wire.h"
#include "com/Dispatch.h"
#include "names/texts/macros.h"

namespace macros {
namespace {

constexpr std::string_view streamName = "Project";
constexpr std::uint64_t largest = 64 << 20;

void write(wire::Writer& out, const StoredModule& module) {
  out.text(1, module.name);
  out.integer(2, int(module.kind));
  out.text(3, module.text);
  out.kept(module.unknown);
}

StoredModule readModule(wire::Reader in) {
  StoredModule module;
  while (in.next()) {
    switch (in.field()) {
      case 1:
        module.name = in.text();
        break;
      case 2:
        // The upper bound is the last enumerator, so a kind added behind it has to move the bound
        // too.
        module.kind = StoredModule::Kind(in.integerBetween(0, int(StoredModule::Kind::document)));
        break;
      case 3:
        module.text = in.text();
        break;
      default:
        in.keep(module.unknown);
    }
  }
  // The empty name is how a failed read is told to fromStorage, which then refuses the whole
  // project.
  if (!in.ok()) module.name.clear();
  return module;
}

}  // namespace

bool canBeCalled(const std::vector<StoredModule>& modules, std::size_t place,
                 std::string_view name) {
  // Bytes from 0x80 on are refused before isalpha is asked, so the bytes of a letter such as "é"
  // don't depend on the locale.
  const auto isLetter = [](unsigned char sign) { return sign < 0x80 && std::isalpha(sign); };
  const auto isFit = [&](unsigned char sign) {
    return isLetter(sign) || (sign >= '0' && sign <= '9') || sign == '_';
  };
  if (name.empty() || !isLetter(name.front()) || !std::ranges::all_of(name, isFit)) return false;
  // The module at `place` is passed over, so it may keep its own name. With a place behind the
  // last module, all names are compared.
  for (std::size_t i = 0; i < modules.size(); ++i)
    if (i != place && com::sameName(modules[i].name, name)) return false;
  return true;
}

com::Storage toStorage(const StoredProject& project) {
  wire::Writer out;
  out.text(1, project.name);
  out.text(2, project.description);
  for (const StoredModule& module : project.modules) {
    out.message(3, [&] { write(out, module); });
  }
  out.kept(project.unknown);
  com::Storage storage;
  storage.streams.emplace(streamName, com::Stream(out.take()));
  return storage;
}

Outcome<StoredProject> fromStorage(const com::Storage& storage) {
  const auto damaged = [] { return Result::failure(texts::basicProjectDamaged); };
  const com::Stream* const stream = storage.stream(streamName);
  if (!stream) return damaged();
  const auto bytes = stream->readAll(largest);
  if (!bytes) return bytes.result();
  StoredProject project;
  wire::Reader in(*bytes);
  while (in.next()) {
    switch (in.field()) {
      case 1:
        project.name = in.text();
        break;
      case 2:
        project.description = in.text();
        break;
      case 3:
        project.modules.push_back(readModule(in.inside()));
        // A module without a name could not be reached.
        if (project.modules.back().name.empty()) return damaged();
        break;
      default:
        in.keep(project.unknown);
    }
  }
  return in.ok() ? Outcome(std::move(project)) : damaged();
}

}  // namespace macros
