// The arrowheads, line styles and pens that the program offers. Users add to them; numbers are what
// macros name. For the thread of the user interface.
#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "base/Result.h"
#include "fills/Arrowhead.h"
#include "fills/Fill.h"
#include "fills/WideLine.h"

namespace fills {

/// A dash pattern, or an enhanced outline.
class LineStyle {
 public:
  LineStyle() = default;
  LineStyle(const DashPattern& dashes) : style_(dashes) {}
  LineStyle(std::shared_ptr<const WideLine> wideLine) : style_(std::move(wideLine)) {}

  bool isEnhanced() const { return style_.index() == 1; }
  /// Empty for enhanced styles.
  DashPattern dashes() const;

  /// Gives an outline this style; its other parts stay.
  void applyTo(Outline& outline) const;
  bool isStyleOf(const Outline& outline) const;

 private:
  std::variant<DashPattern, std::shared_ptr<const WideLine>> style_;
};

/// Hatches by name.
struct HatchLibrary {
  std::string name;
  /// What it is for, in the user's words.
  std::string description;
  /// Their names are those of the hatches.
  std::vector<Fill> hatches;

  /// Null when there is none.
  const Fill* find(std::string_view hatch) const;

  friend bool operator==(const HatchLibrary&, const HatchLibrary&) = default;
};

class Library {
 public:
  static constexpr int mostArrowheads = 200;

  /// What comes with the program.
  Library();
  /// The one that dialogs, macros and outlines share.
  static Library& ofProgram();

  /// From 1; 0 stands for no arrowhead.
  int arrowheadCount() const { return static_cast<int>(arrowheads_.size()); }
  std::shared_ptr<const Arrowhead> arrowhead(int number) const;
  /// 0 for one that is not in the list.
  int numberOf(const std::shared_ptr<const Arrowhead>& arrowhead) const;
  /// The new one's number, or 0 when the list is full.
  int addArrowhead(std::shared_ptr<const Arrowhead> arrowhead);
  /// Later ones move down. Outlines keep theirs.
  bool removeArrowhead(int number);

  /// The first is the unbroken line.
  std::vector<LineStyle>& standardStyles() { return standardStyles_; }
  /// At least one.
  std::vector<LineStyle>& enhancedStyles() { return enhancedStyles_; }
  /// The place of the outline's style among the standard or the enhanced ones; -1 for none.
  int styleOf(const Outline& outline) const;

  /// The patterns of dots that dialogs and macros offer.
  std::vector<DotPattern::Dots>& dotPatterns() { return dotPatterns_; }

  /// The first comes with the program, the last is for the user's own hatches.
  std::vector<HatchLibrary>& hatchLibraries() { return hatchLibraries_; }

  /// Keeps all that between runs. A file that is damaged changes nothing.
  Result load(const std::filesystem::path& file);
  Result save(const std::filesystem::path& file) const;
  /// What was added to `theirs` since both were as `before`.
  void addNewOf(Library theirs, const Library& before);

 private:
  std::vector<std::shared_ptr<const Arrowhead>> arrowheads_;
  std::vector<LineStyle> standardStyles_;
  std::vector<LineStyle> enhancedStyles_;
  std::vector<DotPattern::Dots> dotPatterns_;
  std::vector<HatchLibrary> hatchLibraries_;
};

/// The preset pens, from 0; the first draws nothing.
constexpr int presetPens = 11;
Outline presetPen(int number);

}  // namespace fills
