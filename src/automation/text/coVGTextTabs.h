// The tab stops that the paragraphs of a stretch of text have in common, and one of them.
#pragma once

#include "module/automation/text/TextBound.h"
#include "text/Format.h"

enum class kvtTabAlignment : std::int32_t { left, right, centre, decimal };
constexpr com::Enumeration::Constant tabAlignmentNames[] = {
    {"kvtLeftTab", 0}, {"kvtRightTab", 1}, {"kvtCenterTab", 2}, {"kvtDecimalTab", 3}};
constexpr com::Enumeration tabAlignmentEnumeration{"kvtTabAlignment", tabAlignmentNames};
constexpr const com::Enumeration* enumerationOf(kvtTabAlignment) {
  return &tabAlignmentEnumeration;
}

class coVGTextTabPosition;

class coVGTextTabPositions : public TextStretch {
 public:
  explicit coVGTextTabPositions(const TextStretch& of) : TextStretch(type(), of, of.range()) {}
  static const com::Class& type();

  ComPtr<coVGTextTabPosition> item(int index) const;
  int count() const;
  ComPtr<com::Items> each() const;
  int leaderSpacing() const;
  void setLeaderSpacing(int spaces) const;
  std::string leaderCharacter() const;
  void setLeaderCharacter(const std::string& character) const;
  void clear() const;
  /// Changes the one that is there already.
  ComPtr<coVGTextTabPosition> add(com::Width position, kvtTabAlignment alignment,
                                  bool hasLeader) const;
  void addEvery(com::Width distance, kvtTabAlignment alignment, bool hasLeader) const;

  /// Nothing where the paragraphs have different ones, or no frame.
  std::optional<TXT_Tabs> tabs() const;
  void keep(TXT_Tabs tabs) const;

 private:
  std::optional<TXT_Tabs> tabsOfFrame() const;
  ComPtr<coVGTextTabPositions> copy() const;
};

/// It is known by its place: others may come and go.
class coVGTextTabPosition : public TextStretch {
 public:
  coVGTextTabPosition(ComPtr<coVGTextTabPositions> stops, std::int32_t position);
  static const com::Class& type();

  com::Width position() const { return find().stop().position; }
  void setPosition(com::Width position);
  int index() const { return int(find().place) + 1; }
  kvtTabAlignment alignment() const { return kvtTabAlignment(find().stop().alignment); }
  void setAlignment(kvtTabAlignment alignment) const;
  bool hasLeader() const { return find().stop().hasLeader; }
  void setLeader(bool hasLeader) const;
  void remove();

 private:
  struct Found {
    TXT_Tabs all;
    std::size_t place = 0;

    text::TabStop& stop() { return all.stops[place]; }
  };
  Found find() const;

  const ComPtr<coVGTextTabPositions> stops_;
  std::optional<std::int32_t> position_;
};
