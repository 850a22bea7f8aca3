// Saved searches, of this version and of the oldest ones.
#include "fuzz/Fuzz.h"
#include "module/finding/CriteriaFile.h"

std::vector<std::string> fuzz::examples() {
  CFindInfo info;
  info.kinds.set();
  info.artisticText.words = {"M8", true};
  info.fills.set();
  info.uniform.colour.isOn = true;
  info.samples[std::size_t(finding::FillType::fountain)] = {
      std::make_shared<const fills::Fill>(fills::defaultFill(fills::FillKind::fountain)), true};
  const std::string now = finding::toBytes(info);
  std::string old = now;
  old[20] = 9;
  // The oldest have no header, and always all blocks.
  const std::string oldest = std::string("SRCHTOOL_RLS").append(20'000, '\0');
  return {now, old, oldest};
}

void fuzz::read(std::string_view input) {
  const auto search = finding::searchFrom(input, "search.fin");
  // What was read can be kept again.
  if (search && !finding::searchFrom(finding::toBytes(search->info), "again.fin")) __builtin_trap();
}
