// A stretch of the words of a text. It stays with them while the text changes.
#pragma once

#include "module/automation/text/TextAttributes.h"
#include "module/automation/text/TextBound.h"

class coVGFill;
class coVGOutline;
class coVGTextFrames;
class coVGTextTabPositions;
enum class TextUnit : std::uint8_t;
template <TextUnit unit>
class coVGTextParts;

class coVGTextRange : public TextStretch {
 public:
  coVGTextRange(const TextBound& text, text::Range range) : TextStretch(type(), text, range) {}
  coVGTextRange(const TextStretch& other, text::Range range) : TextStretch(type(), other, range) {}
  static const com::Class& type();

  // Which stretch it is. Positions count characters from 0, the end of a paragraph as one.

  int start() const { return range().begin; }
  void setStart(int start);
  int end() const { return range().end; }
  /// -1 is the end of the text.
  void setEnd(int end);
  int length() const { return range().length(); }
  void setLength(int length);
  void setRange(int start, int end);
  bool isEmpty() const { return range().isEmpty(); }
  ComPtr<coVGTextRange> duplicate() const { return part(range()); }
  /// Counted from its start; -1 is its end.
  ComPtr<coVGTextRange> partOf(int start, int end) const;
  void collapse(bool toEnd);
  /// Up to the other and with it.
  void combine(ComPtr<coVGTextRange> other);
  bool isIn(ComPtr<coVGTextRange> other) const;
  bool isSame(ComPtr<coVGTextRange> other) const;

  // What it says: TextRangeWords.cpp. Paragraphs end with vbCr, lines within them with
  // vbVerticalTab.

  std::string text() const;
  void setText(const std::string& words);
  using Inserted = ComPtr<coVGTextRange>;
  /// Both give the new words. This range has them as well then.
  Inserted insertBefore(const std::string& words, int language, int characterSet,
                        const std::string& font);
  Inserted insertAfter(const std::string& words, int language, int characterSet,
                       const std::string& font);
  Inserted replace(const std::string& words, int language, int characterSet,
                   const std::string& font);
  void remove();
  /// In the text that the user is editing.
  void select() const;
  void copy() const;
  /// Nothing when there is no text on the clipboard.
  Inserted paste();
  void changeCase(int mode);

  // How it looks: TextRangeLook.cpp.

  /// What its letters and paragraphs have in common; at the user's caret, what he would type.
  TXT_Attributes attributes() const;
  void apply(const TXT_SetAttributes& change) const;
  /// What each stretch of letters, and each paragraph, makes of its own.
  using Next = std::function<TXT_SetAttributes(const TXT_Attributes& own)>;
  void applyEach(const Next& next) const;
  template <const auto& attribute>
  auto get() const {
    if (attribute.isFramed) needFramed();
    return attribute.of(attributes(), units());
  }
  template <const auto& attribute, class Value>
  void set(Value value) const {
    if (attribute.isFramed) needFramed();
    applyEach([&](TXT_Attributes own) {
      attribute.put(own, value, units());
      return own;
    });
  }
  /// -1 for different ones.
  int characterSet() const;
  void setCharacterSet(int number) const;
  /// Negative distances stay.
  void setLineSpacing(int type, float line, float before, float after) const;
  ComPtr<coVGFill> fill();
  ComPtr<coVGOutline> outline();

  /// 1 a bullet, 2 a drop cap, 0 neither; -1 for different ones.
  int paragraphEffect() const;
  void removeParagraphEffect() const;
  void applyBullet(const std::string& symbol, const std::string& font, float size, float offset,
                   com::Width indent, bool hangs) const;
  void applyDropCap(int lines, com::Width distance, bool hangs) const;

  // What it consists of: TextParts.cpp.

  template <TextUnit unit>
  ComPtr<coVGTextParts<unit>> parts() const;
  ComPtr<coVGTextFrames> frames() const;
  ComPtr<coVGTextTabPositions> tabStops() const;

 private:
  /// The letters whose look is changed now; else all.
  text::Range letters() const { return piece_ ? *piece_ : range(); }
  TXT_Attributes attributesOf(text::Range letters) const;
  /// Letters that look alike, one after the other.
  void forEachLook(const std::function<void()>& call);

  static std::vector<com::Row> placeRows();
  static std::vector<com::Row> wordRows();
  static std::vector<com::Row> letterRows();
  static std::vector<com::Row> paragraphRows();
  static std::vector<com::Row> partRows();

  ComPtr<coVGTextRange> part(text::Range range) const {
    return makeCom<coVGTextRange>(*this, range);
  }
  Inserted insert(text::Range place, const std::string& words, int language, int characterSet,
                  const std::string& font) const;

  std::optional<text::Range> piece_;
};
