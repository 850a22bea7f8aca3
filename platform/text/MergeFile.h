// A file with the texts of a drawing, to be changed in an editor.
//
// It is a row of UTF-16 units, the lower byte first, without a mark at its start:
//
//   n#a#l#P#              the name of the drawing backwards, so that it comes back to the right one
//   @ATXT 12              a free text, and its number in the drawing
//   Turn the nut
//   <KVT>
//
//   @PTXT 15              a text in frames, by its paragraphs
//   <P:0001>First
//   <P:0002>Second
//   <P:---->
//   <KVT>
//
// Lines end with a carriage return and a line feed. Editors may have changed that, and the
// encoding.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace text {

struct MergedText {
  bool isFramed = false;
  /// With the characters that break lines in them. Free text has one.
  std::vector<std::u32string> paragraphs;
  /// Tells it from the other texts of the drawing; 0 when the file does not say.
  std::uint64_t number = 0;

  friend bool operator==(const MergedText&, const MergedText&) = default;
};

struct MergeFile {
  /// The name of the drawing.
  std::string title;
  /// In the order of the drawing's tree.
  std::vector<MergedText> texts;

  friend bool operator==(const MergeFile&, const MergeFile&) = default;
};

std::string writeMergeFile(const MergeFile& file);
/// Of whatever an editor has made of it; nothing when it is damaged. It may be anything.
std::optional<MergeFile> readMergeFile(std::string_view bytes);

}  // namespace text
