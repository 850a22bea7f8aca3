// The object that the data panel is about, and its fields as rows.
#pragma once

#include <functional>

#include "document/DataFields.h"
#include "module/docview/WVGDoc.h"
#include "windows/controls/RowModel.h"

namespace objectmanager {

/// What data is given to by who chooses a node: the effect of one object says nothing of itself, a
/// blend of several does.
const document::Node& dataTargetOf(const document::Version& version, const document::Node& node);
/// The same for all that is selected.
std::vector<document::NodeId> dataTargets(const WVGDoc& document);
/// The only one of them, or null.
const document::Node* dataTarget(const WVGDoc& document);
/// Whether the user may say something else there.
bool canEditData(const document::Version& version, const document::Node& object,
                 const document::DataField& field);

/// Those in which the object says something, and those that all objects have.
class ObjectDataRows : public RowModel {
 public:
  /// The last two are for advanced users, who also see in the first whether there is a value.
  enum Column { field, value, type, constraint };

  /// For advanced users.
  struct Filter {
    /// Empty for all.
    std::string target = {};
    bool withTypes01 = true;
    bool withTypes23 = true;
    bool onlyWithValue = false;
  };
  void show(const WVGDoc* document, const std::optional<Filter>& filter);
  /// Null for a row that has gone.
  const document::DataField* fieldAt(RowId row) const;

  std::vector<RowId> rowsIn(RowId) const override;
  std::optional<int> typedColumn() const override { return value; }
  RowCell cell(RowId row, int column) const override;
  void edit(RowId row, int, const std::string& text) override { edited(*fieldAt(row), text); }
  std::function<void(const document::DataField& field, const std::string& text)> edited;
  void tick(RowId row, int, bool on) override { ticked(*fieldAt(row), on); }
  /// The object is to have the default value, or none.
  std::function<void(const document::DataField& field, bool on)> ticked;

 private:
  bool isAdvanced_ = false;
  std::optional<document::Version> version_;
  document::NodeId object_ = document::noNode;
  std::vector<document::DataField> fields_;
};

}  // namespace objectmanager
