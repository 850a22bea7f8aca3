// What is set for files and applets of web pages.

#include "base/Strings.h"
#include "document/DocumentData.h"
#include "framework/WSectionPanel.h"
#include "module/app/WVGApp.h"
#include "module/controls/GridRows.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/PropertyPages.h"
#include "module/web/ActiveObject.h"
#include "module/web/Web.h"
#include "names/dialogs/ActiveObject.h"
#include "names/texts/web.h"
#include "tools/base/Creation.h"
#include "tools/base/Pointing.h"
#include "windows/controls/CEdit.h"
#include "windows/controls/WCtrlContainerList.h"
#include "windows/dialogs/CFileDialog.h"

namespace web {

namespace {

/// The only object that is selected, if it is one.
std::optional<ActiveObject> selectedObject() {
  const WVGDoc* const document = GetActiveVGDoc();
  const document::Node* const node = document ? tools::onlySelected(*document) : nullptr;
  return node ? activeObjectOf(*node) : std::nullopt;
}

class ActivePage : public WDrawDockPPage {
 public:
  ActivePage() : WDrawDockPPage(dialogs::activeObject) {}

 protected:
  using enum dialogs::ActiveObject::Control;

  const MessageMap& GetMessageMap() const override {
    static const auto map = [this] {
      MessageMapOf<ActivePage> all(WDrawDockPPage::GetMessageMap());
      for (const int control : {int(file), int(code), int(codeFolder), int(alternative)})
        all.control(EN_KILLFOCUS, UINT(control), &ActivePage::change);
      all.command(UINT(browse), &ActivePage::chooseFile);
      all.notify(GRN_CELLCHANGED, UINT(parameters), &ActivePage::change);
      all.notify(GRN_KEYDOWN, UINT(parameters), [](ActivePage& page, NMGRID& pressed) -> LRESULT {
        const bool isOfRows = changeRows(*page.GetDlgItem<WCtrlContainerList>(parameters), pressed);
        if (isOfRows) page.change();
        return isOfRows;
      });
      return all;
    }();
    return map;
  }

  bool OnInitDialog() override {
    addAttributeColumns(*GetDlgItem<WCtrlContainerList>(parameters));
    waiting_ = WSectionPanel::letWait(*this, [this] { apply(); });
    return WDrawDockPPage::OnInitDialog();
  }

  void OnOK() override { change(); }

  void Refresh() override {
    const auto now = selectedObject();
    const WNodeHandle object = now ? GetActiveVGDoc()->TreeMgr()->FirstSelected() : WNodeHandle();
    // What is being typed stays.
    if (!now || (now == shown_ && object == object_)) return;
    shown_ = now;
    object_ = object;
    SetDlgItemText(file, now->file);
    SetDlgItemText(code, now->code);
    SetDlgItemText(codeFolder, now->codeFolder);
    SetDlgItemText(alternative, now->alternative);
    showAttributes(*GetDlgItem<WCtrlContainerList>(parameters), now->parameters);
    const bool isApplet = now->kind == ActiveKind::applet;
    for (const int control : {int(file), int(fileLabel), int(browse)}) showItem(control, !isApplet);
    for (const int control :
         {int(code), int(codeLabel), int(codeFolder), int(codeFolderLabel), int(alternative),
          int(alternativeLabel), int(parameters), int(parametersLabel)})
      showItem(control, isApplet);
  }

 private:
  void change() { waiting_(); }

  void apply() {
    WVGDoc* const document = GetActiveVGDocIfIdle();
    auto object = selectedObject();
    if (!document || !object) return;
    object->file = GetDlgItemText(file);
    object->code = GetDlgItemText(code);
    object->codeFolder = GetDlgItemText(codeFolder);
    object->alternative = GetDlgItemText(alternative);
    object->parameters = attributesIn(*GetDlgItem<WCtrlContainerList>(parameters));
    tools::report(changeActiveObject(*document, document->TreeMgr()->FirstSelected(), *object));
    Refresh();
  }

  void chooseFile() {
    CFileDialog dialog(CFileDialog::For::opening);
    dialog.title = loadString(texts::htmlChooseFile);
    WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
    dialog.folder = preferences.GetEmbedObjDir();
    if (dialog.DoModal() != IDOK) return;
    preferences.SetEmbedObjDir(std::filesystem::path(dialog.GetPathName()).parent_path().string());
    SetDlgItemText(file, dialog.GetPathName());
    change();
  }

  std::optional<ActiveObject> shown_;
  WNodeHandle object_;
  std::function<void()> waiting_;
};

}  // namespace

void registerActiveSection() {
  constexpr int afterShapes = propertiesOf::shape + 16;
  registerPropertyPage({.number = afterShapes,
                        .caption = texts::htmlActiveSection,
                        .suits = [](const WSelectionInfo&) { return selectedObject().has_value(); },
                        .make = [] { return std::make_unique<ActivePage>(); }});
}

}  // namespace web
