#include "module/frame/WStyleCategory.h"

#include "base/Strings.h"
#include "base/Text.h"
#include "document/DocumentData.h"
#include "document/operations/Styles.h"
#include "module/docview/SelectionTests.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/FrameCommands.h"
#include "module/frame/WTBItemsMgr.h"
#include "names/texts/frame.h"
#include "tools/base/Creation.h"

namespace {

std::span<const WStylePtr> allStyles() {
  const WVGDoc* document = GetActiveVGDoc();
  if (!document) return {};
  return document->version().data().styles->GetArrayOfNamedStyles();
}

/// Those that come with the program go by fixed identifiers in files.
std::string captionOf(const WStylePtr& style) {
  const std::string& name = style->GetName();
  const std::string translated = name.starts_with("NubixDefaultID_") ? loadString(name) : "";
  return translated.empty() ? name : translated;
}

/// Whether one of the selected objects is of the kind that the style is for.
bool suitsSelection(UINT command) {
  const WVGDoc& document = *GetActiveVGDoc();
  const styles::Kind kind = allStyles()[command - WStyleCategory::firstCommand]->kind();
  return selection::any(document, [kind](const document::Version&, const document::Node& node) {
    switch (node.pathType) {
      case document::PathType::artisticText:
        return kind == styles::Kind::artisticText;
      case document::PathType::paragraphText:
        return kind == styles::Kind::paragraphText;
      default:
        return kind == styles::Kind::graphic || node.treeNodeType == document::TreeNodeType::group;
    }
  });
}

}  // namespace

std::string WStyleCategory::itemOf(UINT command) {
  const std::size_t place = command - firstCommand;
  return command <= lastCommand && place < allStyles().size() ? captionOf(allStyles()[place]) : "";
}

std::string WStyleCategory::GetDescription(const std::string& item) {
  return filled(loadString(texts::giveStyleToSelection), {item});
}

void WStyleCategory::ExecuteItem(const std::string& item) {
  WVGDoc* document = GetActiveVGDoc();
  if (!document) return;
  const auto styles = allStyles();
  const auto found = std::ranges::find(styles, item, &captionOf);
  tools::report(found == styles.end() ? Result::failure(texts::drawingLacksStyle)
                                      : LogStyleApply(*document, (*found)->GetName()));
}

void addStyleListCommands(FrameCommands& map) {
  using Styles = WStyleCategory;
  map.commands(Styles::firstCommand, Styles::lastCommand,
               [](CMainFrame&, UINT command) { Styles::ExecuteItem(Styles::itemOf(command)); })
      .updates(Styles::firstCommand, Styles::lastCommand, [](CMainFrame&, CCmdUI& ui) {
        ui.SetText(Styles::itemOf(ui.m_nID));
        ui.Enable(!ui.text().empty() && WTBItemsMgr().target() == ItemGroupTarget_Selection &&
                  suitsSelection(ui.m_nID));
      });
}
