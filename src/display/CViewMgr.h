// The views of a drawing that the user has named: to save the one before him, and to go back to it.
#pragma once

#include <functional>
#include <optional>

#include "document/SavedViews.h"

class WVGDoc;
class WVGView;

class CViewMgr {
 public:
  using Views = std::vector<document::SavedView>;
  static constexpr std::size_t longestName = 22;

  explicit CViewMgr(WVGDoc& document) : document_(document) {}

  /// In the user's order. Those of deleted pages are left out, and come back with the page.
  Views views() const;

  /// Saves what the active view shows, under a name of its own when there is none, and answers its
  /// place. One that is there already gets the new name, unless the user wants it to keep the old
  /// one; macros want the new.
  std::optional<std::size_t> AddView(const std::string& name = {});
  /// The same without telling the zoom in the name.
  std::optional<std::size_t> AddNamedView(const std::string& name);

  void GoToView(const document::SavedView& view);
  /// Without regard to case; false when there is none.
  bool GoToViewByName(std::string_view name);

  /// False when another one has that name.
  bool RenameView(std::size_t index, const std::string& name);
  void MoveView(std::size_t from, std::size_t to);
  void DeleteBookMarkSet(const std::vector<std::size_t>& indices);
  /// Each change is a step of the history.
  void change(const std::function<void(Views&)>& change);

  /// As large as a view shows the drawing when the user goes back to it.
  static int percentOf(const document::SavedView& view);

 private:
  std::optional<std::size_t> addCurrentView(const std::string& name, bool tellsZoom);
  std::string freeName(const Views& views) const;

  WVGDoc& document_;
};
