#include "module/web/AttributeGrid.h"

#include "base/Strings.h"
#include "names/texts/web.h"
#include "windows/controls/WCtrlContainerList.h"

namespace web {

void addAttributeColumns(WCtrlContainerList& grid) {
  using Kind = GridColumn::Kind;
  grid.AddColumns({{loadString(texts::htmlAttributeName), Kind::editedText, 90},
                   {loadString(texts::htmlAttributeValue), Kind::editedText}});
}

void showAttributes(WCtrlContainerList& grid, const Attributes& attributes) {
  grid.ResetContents();
  grid.AppendRows(int(attributes.size()) + 1);
  for (int row = 0; row < int(attributes.size()); ++row) {
    grid.SetCell(0, row, {attributes[std::size_t(row)].first});
    grid.SetCell(1, row, {attributes[std::size_t(row)].second});
  }
}

Attributes attributesIn(const WCtrlContainerList& grid) {
  Attributes attributes;
  for (int row = 0; row < grid.GetRowCount(); ++row) {
    std::string name = grid.GetCell(0, row).text;
    if (!name.empty()) attributes.emplace_back(std::move(name), grid.GetCell(1, row).text);
  }
  return attributes;
}

}  // namespace web
