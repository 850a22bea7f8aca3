// A drawing as a tree: pages, their layers, and what lies on these, the frontmost first. Below an
// object stands what a live effect has made of it, what it holds, and what covers or bends it. The
// parts of a symbol have no rows until it is edited.
#pragma once

#include <functional>
#include <unordered_map>
#include <unordered_set>

#include "document/Version.h"
#include "document/operations/Rollovers.h"
#include "module/objectmanager/TreeLabels.h"
#include "windows/controls/RowModel.h"

class DrawingTree : public RowModel {
 public:
  enum Column { name, visible, printable, editable, colour };
  /// Beside a timeline, where each stands for two things: layers are shown and editable, objects
  /// have actions and loop.
  enum TimeColumn { shownOrActive = 1, editableOrLooping = 2 };

  struct View {
    bool layersOnly = false;
    bool showsLooks = false;
    /// Only rows with these words, and what holds them.
    std::string filter = {};
    /// While a container is open, only what it holds.
    bool contentsOnly = false;
    /// The layers of the active page and then those on every page, as a timeline has them. An
    /// object with several key frames has one row.
    bool activePageOnly = false;

    friend bool operator==(const View&, const View&) = default;
  };
  struct Changed {
    bool all = false;
    /// Rows in which other ones stand now.
    std::vector<RowId> branches = {};
  };
  /// The drawing as it is now; without any there are no rows.
  Changed show(std::optional<document::Version> version, const View& view);
  bool hasFilter() const { return !view_.filter.empty(); }
  /// The first ones that have the words, each to be brought into sight.
  const std::vector<RowId>& found() const { return found_; }
  /// The node that a row is about: some only say something of the object above them.
  static RowId nodeOf(RowId row) {
    return row < firstRemark || row == topRow ? row : (row - firstRemark) / rowsOfNode;
  }
  /// Of a row that stands for a state in which a rollover has nothing yet.
  static document::MouseState emptyStateOf(RowId row) {
    const int place = nodeOf(row) == row ? 0 : int((row - firstRemark) % rowsOfNode);
    return document::MouseState(std::max(0, place - remarkCount + 1));
  }

  std::vector<RowId> rowsIn(RowId parent) const override;
  RowCell cell(RowId row, int column) const override;
  bool hasRows(RowId row) const override;
  RowId parentOf(RowId row) const override;
  bool canChoose(RowId row) const override;

  void edit(RowId row, int, const std::string& text) override { renamed(row, text); }
  std::function<void(RowId row, const std::string& name)> renamed = [](RowId, const auto&) {};
  /// What an object looks like, for views that show it.
  std::function<std::string(RowId row)> looksOf = [](RowId) { return std::string(); };

 private:
  static constexpr RowId firstRemark = RowId(1) << 62;
  static constexpr int rowsOfNode = remarkCount + int(document::mouseStates.size());

  const document::Node* find(RowId row) const {
    return version_ && row < firstRemark ? version_->find(row) : nullptr;
  }
  /// Whether the parts of an object are nobody's business.
  bool isClosed(const document::Node& node) const;
  /// The object below which the parts of an effect stand, or a text that runs along it or fills it;
  /// noNode for all other nodes.
  document::NodeId hostOf(const document::Node& node) const;
  std::vector<document::NodeId> textsOn(const document::Node& shape) const;
  std::vector<RowId> layersIn(const document::Node& page) const;
  /// Rows of objects without those that stand elsewhere.
  void listObjects(const document::Node& holder, std::vector<RowId>& rows) const;
  void listEmptyStates(const document::Node& rollover, std::vector<RowId>& rows) const;
  /// Key frames but the first, and the blends between them.
  bool isHiddenInTime(const document::Node& node) const;
  RowCell nameCell(const document::Node& node) const;
  RowCell layerCell(const document::Node& layer, int column) const;
  RowCell timeCell(const document::Node& object, int column) const;
  void search();
  /// The filter after a step: only what has changed is looked at. Adds the rows in which others
  /// stand now.
  void searchChanged(const document::Version& before, const std::vector<document::Change>& changes,
                     std::unordered_set<RowId>& branches);
  /// Whether a row has the words of the filter.
  bool isMeant(const document::Node& node) const;
  /// Whether no closed object lies around it.
  bool isInSight(const document::Node& node) const;

  std::optional<document::Version> version_;
  View view_;
  /// Of the branches that were looked at: children that stand elsewhere.
  mutable std::unordered_map<document::NodeId, std::unordered_set<document::NodeId>> elsewhere_;
  /// How many rows with the words of the filter stand at each row and below it.
  std::unordered_map<RowId, int> matching_;
  std::unordered_set<document::NodeId> meant_;
  std::vector<RowId> found_;
};
