// Texts of a drawing that come back from an editor.
#include "Fuzz.h"
#include "text/MergeFile.h"

namespace fuzz {

std::vector<std::string> examples() {
  return {
      text::writeMergeFile(
          {"Plan", {{false, {U"Turn\u2028the nut"}}, {true, {U"First", U"", U"Third\u2028line"}}}}),
      "n#a#l#P#\n@ATXT\nwords\n<KVT>\n\n@PTXT\n<P:0001>one\ntwo\n<P:---->\n<KVT>\n"};
}

void read(std::string_view input) {
  const auto file = text::readMergeFile(input);
  if (!file) return;
  // What was read is written so that it comes back.
  const auto again = text::readMergeFile(text::writeMergeFile(*file));
  if (!again || again->texts.size() != file->texts.size()) __builtin_trap();
}

}  // namespace fuzz
