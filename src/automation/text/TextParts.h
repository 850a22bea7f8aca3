// The characters, words, lines, paragraphs or columns of a stretch of text, each as a range of its
// own. A stretch that cuts some of them is widened to the whole ones.
#pragma once

#include "module/automation/text/coVGTextRange.h"

enum class TextUnit : std::uint8_t { character, word, line, paragraph, column };

class TextParts : public TextStretch {
 public:
  int count() const { return int(starts().size()) - 1; }
  /// Several from one on; all others for a negative count.
  ComPtr<coVGTextRange> item(int index, int count) const;
  ComPtr<com::Items> each() const;
  ComPtr<coVGTextRange> all() const { return part(0, count()); }
  ComPtr<coVGTextRange> first() const { return part(0, std::min(count(), 1)); }
  ComPtr<coVGTextRange> last() const { return part(std::max(count() - 1, 0), count()); }

  /// Where each begins, and the end of the last one.
  const std::vector<int>& starts() const;

 protected:
  TextParts(const com::Class& type, const TextStretch& of, TextUnit unit);

  static std::vector<com::Row> rows();

 private:
  ComPtr<coVGTextRange> part(int first, int behind) const;

  TextUnit unit_;
  mutable std::vector<int> starts_;
  /// What these were found in.
  mutable std::shared_ptr<const text::Layout> layout_;
  mutable std::size_t wording_ = 0;
};

template <TextUnit unit>
class coVGTextParts : public TextParts {
 public:
  explicit coVGTextParts(const TextStretch& of) : TextParts(type(), of, unit) {}
  static const com::Class& type();
};
