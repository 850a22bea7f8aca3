// Pages that are printed as labels, many on a sheet.

#include "base/Strings.h"
#include "base/Text.h"
#include "module/frame/OptionPages.h"
#include "module/options/Pages.h"
#include "module/options/PaperPreview.h"
#include "module/options/WLabelSetup.h"
#include "module/options/WLabelTree.h"
#include "module/options/WPageInfo.h"
#include "names/dialogs/LabelsPage.h"
#include "names/texts/labels.h"

namespace {

using enum dialogs::LabelsPage::Control;

// Lets the user switch to labels, pick a sheet from a tree or edit one in a dialog. Each handler
// changes the page info that the option pages share and then calls show, which sets all controls
// from it. The tree reports selections made by code as well, so isShowing_ is set around those to
// keep OnChoice from taking them for a choice.
class WSLabelSetupPage : public WSPageInfoPageBase {
 public:
  WSLabelSetupPage() : WSPageInfoPageBase(dialogs::labelsPage) {}

 protected:
  const MessageMap& GetMessageMap() const override {
    static const auto map = MessageMapOf<WSLabelSetupPage>(WSPageInfoPageBase::GetMessageMap())
                                .command(on, &WSLabelSetupPage::OnSwitch)
                                .command(customise, &WSLabelSetupPage::OnCustomise)
                                .notify(TVN_SELCHANGED, sheets, &WSLabelSetupPage::OnChoice);
    return map;
  }

  bool OnInitDialog() override {
    const bool focusToFirst = WSPageInfoPageBase::OnInitDialog();
    // Made only now, as the tree control does not exist before the dialog does.
    tree_.emplace(*GetDlgItem<CTreeCtrl>(sheets), all_);
    tree_->Rebuild();
    tellOfDamaged(all_.damaged());
    preview_.SubclassDlgItem(preview, *this);
    return focusToFirst;
  }

  bool OnSetActive() override {
    // Other pages may have changed the paper or the labels since this one was last seen.
    show();
    return WSPageInfoPageBase::OnSetActive();
  }

 private:
  void show() {
    const WPageInfo& info = GetPageInfo();
    const LabelTemplate label = info.label();
    CheckDlgButton(on, info.isForLabels());
    enableItem(on, canBeLabels());
    for (const int control : {sheets, about, preview}) {
      enableItem(control, info.isForLabels());
    }
    // Without a sheet there is nothing to set labels on.
    enableItem(customise, info.isForLabels() && label.sheet.width > 0);
    isShowing_ = true;
    // One of another machine may be unknown here. It belongs to the drawing and stays.
    const bool isListed = tree_->SelectLabel(label);
    isShowing_ = false;
    // Needs the answer of SelectLabel, so the text follows the selection in the tree.
    SetDlgItemText(about, info.isForLabels() ? descriptionOf(label, isListed) : "");
    preview_.show(label.sheet.width, label.sheet.height, drawingOf(label));
  }

  std::string descriptionOf(const LabelTemplate& label, bool isListed) const {
    const LabelSheet& sheet = label.sheet;
    // A listed sheet is told by maker, name and number of labels: 3 columns and 8 rows give 24.
    // For one that is not listed only the size of a label is told, with the unit named once, after
    // the height.
    if (isListed) {
      return filled(loadString(texts::labelOfSheet),
                    {sheet.maker, sheet.name, std::to_string(sheet.columns * sheet.rows)});
    }
    const auto written = [this](std::int32_t side, bool withName) {
      const WPageInfo& info = GetPageInfo();
      return units::format(side, info.setup.horizontalUnits, {.withName = withName},
                           info.resolution);
    };
    return filled(loadString(texts::labelOfDrawing),
                  {written(label.width, false), written(label.height, true)});
  }

  void OnSwitch() {
    WPageInfo& info = GetPageInfo();
    if (!IsDlgButtonChecked(on)) {
      info.useNormalPaper();
      show();
      // Where the paper is chosen.
      ShowOptionPage(*this, options::paperPage);
      return;
    }
    const LabelTemplate last = info.label();
    // Labels used before are taken up again. A width of zero means that there are none yet.
    if (last.width > 0) {
      info.useLabel(last);
    } else {
      isShowing_ = true;
      tree_->SelectFirstLabel();
      isShowing_ = false;
      // If the tree has nothing to select, the page info stays as it was, and show sets the check
      // box back to match it.
      if (const LabelTemplate* first = tree_->GetSelectedLabel()) info.useLabel(*first);
    }
    show();
  }

  void OnChoice() {
    // Null also when the selected entry is no label, in which case nothing changes.
    const LabelTemplate* const chosen = isShowing_ ? nullptr : tree_->GetSelectedLabel();
    if (!chosen) return;
    GetPageInfo().useLabel(*chosen);
    show();
  }

  void OnCustomise() {
    WPageInfo& info = GetPageInfo();
    WLabelSetup dialog(all_, info.label(), info);
    if (dialog.DoModal() == IDOK) info.useLabel(dialog.label);
    // Some may have been saved or deleted all the same.
    isShowing_ = true;
    // The list may differ even after the dialog was cancelled. The flag stays set through the
    // rebuilding, and show clears it after selecting the current label again.
    tree_->Rebuild();
    show();
  }

  // Declared before the tree that is built on it, so it is destroyed after the tree.
  WLabelTemplates all_;
  std::optional<WLabelTree> tree_;
  PaperPreview preview_;
  /// What the tree tells is not the user's choice.
  bool isShowing_ = false;
};

}  // namespace

options::Page options::makeLabelsPage() {
  return std::make_unique<WSLabelSetupPage>();
}
