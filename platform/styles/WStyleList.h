// The styles of a document: a value, so that changing them is a step of the document's history.
//
// A document holds a std::shared_ptr<const WStyleList>. To change it, copy the list, change the
// copy and put it in the place of the old one.
#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "base/Result.h"
#include "styles/WStyle.h"

/// Default styles that a change goes to.
enum STYCHANGES : std::uint32_t {
  changesGraphic = 1,
  changesArtisticText = 2,
  changesParagraphText = 4,
};

/// Lines that tell about what is drawn. They have a look of their own beside it.
enum class NoteLine { dimension, callout };

class WStyleList {
 public:
  /// The three default styles.
  WStyleList();

  /// In their order, the default styles first.
  std::span<const WStylePtr> GetArrayOfNamedStyles() const { return styles_; }
  /// By its exact name; null when there is none.
  WStylePtr GetStyle(std::string_view name) const;
  const WStylePtr& defaultOf(styles::Kind kind) const;
  WStylePtr ofHotKey(char key) const;
  /// The text itself, or with the first free number: "Text (1)", "Text (2)".
  std::string freeName(std::string_view text) const;

  /// Adds a style, based on the default style of its kind unless `base` names another one.
  Result add(styles::Kind kind, std::string name, const TXT_Attributes& attributes,
             std::string_view base = {});
  /// The same with all parts; a key that another style has is left out.
  Result add(WStyle::Parts parts, std::string_view base);
  /// Puts a style in the place of the default one of its kind, under that one's name. What it does
  /// not set stays as it was.
  void AddAsDefault(WStyle::Parts parts);
  /// Gives a style other attributes of its own. Styles that are based on it follow.
  Result update(std::string_view name, const TXT_Attributes& attributes);
  /// Default styles keep their names; a name that is taken is refused.
  Result rename(std::string_view name, std::string newName);
  /// Styles that are based on it keep their look. Removing a default style changes nothing.
  Result remove(std::string_view name);
  /// Refused when it would lead back to the style itself, or the kinds differ.
  Result setBase(std::string_view name, std::string_view base);
  /// '0' to '9', taken from the style that had it; 0 for none.
  Result setHotKey(std::string_view name, char key);

  /// Merges what the attributes set into the default styles that are named.
  void changeDefaults(std::uint32_t changes, const TXT_Attributes& attributes);
  void changeDefaults(std::uint32_t changes, const WFillHandle& fill);
  void changeDefaults(std::uint32_t changes, const WOutlineHandle& outline);

  /// What new ones are drawn with; null until the user chooses something.
  const fills::OutlinePtr& lineOfNew(NoteLine kind) const { return noteLines_[int(kind)]; }
  void setLineOfNew(NoteLine kind, fills::OutlinePtr line) {
    noteLines_[int(kind)] = std::move(line);
  }
  /// What is written at new ones; null until the user chooses something.
  const std::shared_ptr<const text::CharacterFormat>& lettersOfNew(NoteLine kind) const {
    return noteLetters_[int(kind)];
  }
  void setLettersOfNew(NoteLine kind, std::shared_ptr<const text::CharacterFormat> letters) {
    noteLetters_[int(kind)] = std::move(letters);
  }

  enum class Clash { keepsOwn, takesOther };
  /// Takes over the styles of another list. Styles of the same name but another kind get a new
  /// name: answers the names that have changed, each with the new one.
  std::map<std::string, std::string> merge(const WStyleList& other, Clash clash);

  friend bool operator==(const WStyleList& a, const WStyleList& b);

 private:
  std::size_t placeOf(std::string_view name) const;
  void replace(std::size_t place, WStylePtr style);

  std::vector<WStylePtr> styles_;
  std::array<fills::OutlinePtr, 2> noteLines_;
  std::array<std::shared_ptr<const text::CharacterFormat>, 2> noteLetters_;
};

/// A style sheet: the styles as bytes. Damaged bytes give a failure.
std::string toBytes(const WStyleList& styles);
Outcome<WStyleList> styleListFrom(std::string_view bytes);
