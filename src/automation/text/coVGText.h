// The text of a shape as a whole: its kind, its frames, and what it says and how it looks from one
// place to another.
//
// Three scopes tell which part of it is meant: what the shape's frame shows, that and all behind
// it, and the whole text. Places within it count characters, words or paragraphs from 1.
#pragma once

#include <array>
#include <map>

#include "module/automation/text/TextRecords.h"
#include "text/Survey.h"

class coVGEffect;
class coVGShape;
class coVGTextFrame;
class coVGTextFrames;

enum class kvtTextScope : std::int32_t { frame, onwards, story };
constexpr com::Enumeration::Constant textScopeNames[] = {
    {"kvtFrameText", 0}, {"kvtFromFrameText", 1}, {"kvtAllText", 2}};
constexpr com::Enumeration textScopeEnumeration{"kvtTextScope", textScopeNames};
constexpr const com::Enumeration* enumerationOf(kvtTextScope) {
  return &textScopeEnumeration;
}

enum class kvtTextUnit : std::int32_t { characters, words, paragraphs };
constexpr com::Enumeration::Constant textUnitNames[] = {
    {"kvtCharacters", 0}, {"kvtWords", 1}, {"kvtParagraphs", 2}};
constexpr com::Enumeration textUnitEnumeration{"kvtTextUnit", textUnitNames};
constexpr const com::Enumeration* enumerationOf(kvtTextUnit) {
  return &textUnitEnumeration;
}

class coVGText : public TextBound {
 public:
  coVGText(std::shared_ptr<BoundDrawing> drawing, WNodeHandle node)
      : TextBound(type(), std::move(drawing), node) {}
  static const com::Class& type();

  /// 0 without a frame, 1 in frames; 2 more when it runs along a path.
  int kind() const;
  template <auto count>
  auto counted() const {
    needFramed();
    return text::statisticsOf(*stream().layout()).*count;
  }
  ComPtr<coVGTextRange> wholeStory() const;
  /// What the user has selected in it, while he edits it.
  ComPtr<coVGTextRange> selection() const;
  ComPtr<coVGTextRange> range(int start, int end) const;
  ComPtr<coVGTextFrame> frame() const;
  ComPtr<coVGTextFrames> frames() const;
  bool lineBreaksAreCharacters() const { return stream().LineBreaksAreCharacters(); }
  bool isEditing() const;
  void beginEdit() const;

  ComPtr<coVGEffect> fitToPath(ComPtr<coVGShape> path) const;
  void convertToArtistic() const;
  void convertToParagraph() const;
  void fitToFrame() const;
  bool isWebCompatible() const;
  /// False for text that no web page can have.
  bool makeWebCompatible(bool isCompatible) const;

  // What it says: TextContents.cpp.

  std::string contents(kvtTextScope scope) const { return stretch(scope)->text(); }
  void setContents(kvtTextScope scope, const std::string& words) const;
  /// -1 when it is not there.
  int find(const std::string& wanted, bool matchesCase, int start, bool wraps,
           kvtTextUnit unit) const;
  void replace(const std::string& wanted, const std::string& words, bool matchesCase, int start,
               bool replacesAll, bool wraps, kvtTextUnit unit) const;
  void importFile(const std::string& file, int start, kvtTextUnit unit) const;
  void exportTo(const std::string& file, int start, int count, kvtTextUnit unit) const;

  // How it looks, in records that stay bound to their part of it.

  template <class Record>
  ComPtr<Record> record(kvtTextScope scope);
  template <class Record>
  void setRecord(kvtTextScope scope, ComPtr<Record> record) const;
  template <class Record>
  ComPtr<Record> recordInRange(int start, int count, kvtTextUnit unit);
  template <class Record>
  void setRecordInRange(int start, int count, kvtTextUnit unit, ComPtr<Record> record) const;

 private:
  static std::vector<com::Row> objectRows();
  static std::vector<com::Row> wordRows();
  static std::vector<com::Row> recordRows();

  ComPtr<coVGTextRange> part(text::Range range) const {
    return makeCom<coVGTextRange>(*this, range);
  }
  ComPtr<coVGTextRange> stretch(kvtTextScope scope) const;
  ComPtr<coVGTextRange> stretch(int start, int count, kvtTextUnit unit) const;
  /// Where each character, word or paragraph begins, and the end of the text.
  std::vector<int> startsOf(kvtTextUnit unit) const;

  /// What a record was asked for with: a scope, or a place, a length and their unit.
  using Stretch = std::array<int, 3>;
  /// The same one each time.
  template <class Record>
  ComPtr<Record> knownRecord(const Stretch& stretch,
                             ComPtr<coVGTextRange> (*find)(const coVGText& text, Stretch of));
  std::map<std::pair<const com::Class*, Stretch>, ComPtr<IDispatch>> records_;
};
