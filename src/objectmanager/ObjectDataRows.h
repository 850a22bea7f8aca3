// The object that the data panel is about, and its fields as rows.
#pragma once

#include <functional>

#include "document/DataFields.h"
#include "module/docview/WVGDoc.h"
#include "windows/controls/RowModel.h"

namespace objectmanager {

/// The only object that is selected, or the one that controls the selected effect; null for none.
const document::Node* dataTarget(const WVGDoc& document);
/// Whether the user may say something else there.
bool canEditData(const document::Node& object, const document::DataField& field);

/// Those in which the object says something, and those that all objects have.
class ObjectDataRows : public RowModel {
 public:
  enum Column { field, value };

  void show(const WVGDoc* document);
  /// Null for a row that has gone.
  const document::DataField* fieldAt(RowId row) const;

  std::vector<RowId> rowsIn(RowId) const override;
  RowCell cell(RowId row, int column) const override;
  void edit(RowId row, int, const std::string& text) override { edited(*fieldAt(row), text); }
  std::function<void(const document::DataField& field, const std::string& text)> edited;

 private:
  std::optional<document::Version> version_;
  document::NodeId object_ = document::noNode;
  std::vector<document::DataField> fields_;
};

}  // namespace objectmanager
