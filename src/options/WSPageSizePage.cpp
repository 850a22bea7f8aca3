// The paper: one that everybody has, one of the user's own, or any size.

#include "base/Strings.h"
#include "base/Text.h"
#include "document/WPaperTypeMgr.h"
#include "module/docview/PaperBoxes.h"
#include "module/docview/WVGDoc.h"
#include "module/options/Pages.h"
#include "module/options/WPageInfo.h"
#include "names/dialogs/PaperName.h"
#include "names/dialogs/PaperPage.h"
#include "names/texts/options.h"
#include "print/Printers.h"
#include "tools/base/Creation.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/CEdit.h"
#include "windows/controls/WNumbox.h"

namespace {

using enum dialogs::PaperPage::Control;

constexpr double largestBleed = 1000 * unitsPerMillimetre;

/// Asks until the name does.
class WSaveCustPageDialog : public CDialog {
 public:
  explicit WSaveCustPageDialog(std::string name)
      : CDialog(dialogs::paperName), name(std::move(name)) {}
  std::string name;

 protected:
  bool OnInitDialog() override {
    SetDlgItemText(dialogs::PaperName::name, name);
    return CDialog::OnInitDialog();
  }
  void OnOK() override {
    name = GetDlgItemText(dialogs::PaperName::name);
    const Result checked = WPaperTypeMgr::checkName(name);
    checked ? CDialog::OnOK() : tools::report(checked);
  }
  void OnCancel() override {
    name.clear();
    CDialog::OnCancel();
  }
};

std::string askForName(const std::string& name) {
  WSaveCustPageDialog dialog(name);
  dialog.DoModal();
  return dialog.name;
}

class WSPageSizePage : public WSPageInfoPageBase {
 public:
  WSPageSizePage()
      : WSPageInfoPageBase(dialogs::paperPage),
        boxes_(*this, {papers, width, height, portrait, landscape}) {}

 protected:
  const MessageMap& GetMessageMap() const override {
    static const auto map = MessageMapOf<WSPageSizePage>(WSPageInfoPageBase::GetMessageMap())
                                .control(NBN_CHANGE, width, &WSPageSizePage::OnSize)
                                .control(NBN_CHANGE, height, &WSPageSizePage::OnSize)
                                .control(CBN_SELENDOK, papers, &WSPageSizePage::OnPaper)
                                .command(portrait, &WSPageSizePage::OnTurn)
                                .command(landscape, &WSPageSizePage::OnTurn)
                                .command(fromPrinter, &WSPageSizePage::OnFromPrinter)
                                .command(savePaper, &WSPageSizePage::OnSave)
                                .command(renamePaper, &WSPageSizePage::OnRename)
                                .command(removePaper, &WSPageSizePage::OnRemove);
    return map;
  }

  bool OnInitDialog() override {
    const bool focusToFirst = WSPageInfoPageBase::OnInitDialog();
    const IDrawPageSetupData& setup = GetPageInfo().setup;
    GetDlgItem<WNumbox>(bleed)->Initialize(
        {.range = {0, largestBleed}, .unit = setup.horizontalUnits, .units = units::lengths()},
        std::max(setup.bleed, 0));
    CheckDlgButton(onlyThis, setup.forCurrentPage);
    return focusToFirst;
  }

  bool OnSetActive() override {
    const IDrawPageSetupData& setup = GetPageInfo().setup;
    boxes_.show(setup.width, setup.height, setup.horizontalUnits);
    showButtons();
    return WSPageInfoPageBase::OnSetActive();
  }

  bool OnKillActive() override {
    if (!WSPageInfoPageBase::OnKillActive()) return false;
    OnSize();
    WPageInfo& info = GetPageInfo();
    if (info.setup.width != boxes_.width() || info.setup.height != boxes_.height()) {
      info.setup.width = boxes_.width();
      info.setup.height = boxes_.height();
      info.setForLabels(info.isForLabels());
    }
    const std::int32_t wanted = toUnit(GetDlgItem<WNumbox>(bleed)->GetValue());
    // Drawings that never had any may say so by less than nothing.
    if (wanted != std::max(info.setup.bleed, 0)) info.setup.bleed = wanted;
    info.setup.forCurrentPage = IsDlgButtonChecked(onlyThis);
    info.addsFrame = IsDlgButtonChecked(frame);
    return true;
  }

 private:
  /// Null for a size that has no name.
  const document::PaperType* paper() const {
    return document::paperOfSize(boxes_.width(), boxes_.height());
  }

  void showButtons() {
    const bool isOwn = paper() && WPaperTypeMgr::instance().isOwn(*paper());
    enableItem(savePaper, !paper());
    enableItem(renamePaper, isOwn);
    enableItem(removePaper, isOwn);
  }

  void OnSize() {
    boxes_.takeSize();
    showButtons();
  }
  void OnPaper() {
    boxes_.takePaper();
    showButtons();
  }
  void OnTurn(UINT way) { boxes_.turn(way == landscape); }

  void OnFromPrinter() {
    const auto printer = print::abilitiesOf("");
    if (!printer || printer->stock.usual.width == 0) {
      return tools::report(printer ? Result::failure(loadString(texts::printerHasNoUsualPaper))
                                   : printer.result());
    }
    const print::Paper& usual = printer->stock.usual;
    boxes_.show(usual.width, usual.height, GetPageInfo().setup.horizontalUnits);
    showButtons();
  }

  /// Papers have changed, or a reason why not.
  void show(const Result& changed) {
    tools::report(changed);
    boxes_.showPapers();
    showButtons();
  }

  void OnSave() {
    OnSize();
    const std::string name = askForName("");
    if (name.empty()) return;
    WPaperTypeMgr& all = WPaperTypeMgr::instance();
    const bool replaces = all.find(name).has_value();
    if (replaces && AfxMessageBox(filled(loadString(texts::replacePaper), {name}),
                                  MB_YESNO | MB_ICONQUESTION) != IDYES) {
      return;
    }
    show(all.AddUserType({0, name, std::min(boxes_.width(), boxes_.height()),
                          std::max(boxes_.width(), boxes_.height())}));
  }
  void OnRename() {
    const std::string before = paper()->name;
    const std::string name = askForName(before);
    if (!name.empty()) show(WPaperTypeMgr::instance().RenameUserType(before, name));
  }
  void OnRemove() { show(WPaperTypeMgr::instance().RemoveUserType(paper()->name)); }

  PaperBoxes boxes_;
};

}  // namespace

options::Page options::makePaperPage() {
  return std::make_unique<WSPageSizePage>();
}
