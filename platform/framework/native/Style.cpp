#include "framework/native/Style.h"

#include <QAbstractItemView>
#include <QApplication>
#include <QDialog>
#include <QDialogButtonBox>
#include <QMenuBar>
#include <QProxyStyle>
#include <QStyleFactory>

#include "windows/native/ThemeIcon.h"

namespace framework {

namespace {

constexpr int dialogMargin = 16;
/// Between a dialog's buttons and the rest, beside the usual gap.
constexpr int aboveButtons = 8;
constexpr int moreButton = 24;

/// For what Qt makes itself: dialogs, and buttons of bars, panels and windows of drawings.
constexpr std::pair<QStyle::StandardPixmap, const char*> icons[] = {
    {QStyle::SP_ArrowBack, "go-previous"},
    {QStyle::SP_ArrowForward, "go-next"},
    {QStyle::SP_FileDialogToParent, "go-up"},
    {QStyle::SP_FileDialogNewFolder, "folder-new"},
    {QStyle::SP_FileDialogListView, "view-list-icons"},
    {QStyle::SP_FileDialogDetailedView, "view-list-details"},
    {QStyle::SP_DirIcon, "folder"},
    {QStyle::SP_DirLinkIcon, "folder"},
    {QStyle::SP_DirHomeIcon, "user-home"},
    {QStyle::SP_FileIcon, "portrait"},
    {QStyle::SP_FileLinkIcon, "portrait"},
    {QStyle::SP_ComputerIcon, "computer"},
    {QStyle::SP_DriveHDIcon, "drive-harddisk"},
    {QStyle::SP_MessageBoxInformation, "message-information"},
    {QStyle::SP_MessageBoxQuestion, "message-question"},
    {QStyle::SP_MessageBoxWarning, "message-warning"},
    {QStyle::SP_MessageBoxCritical, "message-error"},
    {QStyle::SP_ToolBarHorizontalExtensionButton, "more"},
    {QStyle::SP_ToolBarVerticalExtensionButton, "more"},
    {QStyle::SP_TitleBarMinButton, "window-minimize"},
    {QStyle::SP_TitleBarMaxButton, "window-maximize"},
    {QStyle::SP_TitleBarNormalButton, "window-restore"},
    {QStyle::SP_TitleBarCloseButton, "window-close"},
    {QStyle::SP_LineEditClearButton, "edit-clear"},
};

class Style : public QProxyStyle {
 public:
  Style() : QProxyStyle(QStyleFactory::create("Fusion")) {}

  using QProxyStyle::polish;
  void polish(QWidget* widget) override {
    QProxyStyle::polish(widget);
    // Lists that are filled before they are shown have measured their rows without the sheet.
    if (auto* list = qobject_cast<QAbstractItemView*>(widget)) {
      QMetaObject::invokeMethod(list, &QAbstractItemView::doItemsLayout, Qt::QueuedConnection);
    }
    const auto* buttons = qobject_cast<QDialogButtonBox*>(widget);
    if (buttons && buttons->orientation() == Qt::Horizontal) {
      widget->setContentsMargins(0, aboveButtons, 0, 0);
    }
  }

  QIcon standardIcon(StandardPixmap which, const QStyleOption* option,
                     const QWidget* widget) const override {
    // Each panel asks for those of its frame, and they would be looked for in all folders again.
    const auto known = icons_.find(which);
    if (known != icons_.end()) return known->second;
    const auto ours =
        std::ranges::find(icons, which, &std::pair<StandardPixmap, const char*>::first);
    return icons_[which] = ours != std::end(icons)
                               ? native::themeIcon(ours->second)
                               : QProxyStyle::standardIcon(which, option, widget);
  }

  int pixelMetric(PixelMetric metric, const QStyleOption* option,
                  const QWidget* widget) const override {
    switch (metric) {
      case PM_ToolBarExtensionExtent:
        return moreButton;
      case PM_MessageBoxIconSize:
        return 32;
      case PM_LayoutLeftMargin:
      case PM_LayoutTopMargin:
      case PM_LayoutRightMargin:
      case PM_LayoutBottomMargin:
        if (qobject_cast<const QDialog*>(widget) && widget->isWindow()) return dialogMargin;
        [[fallthrough]];
      default:
        return QProxyStyle::pixelMetric(metric, option, widget);
    }
  }

  int styleHint(StyleHint hint, const QStyleOption* option, const QWidget* widget,
                QStyleHintReturn* data) const override {
    switch (hint) {
      case SH_DialogButtonBox_ButtonsHaveIcons:
        return false;
      // Only for those who use the keyboard: the mouse opens menus without giving them the focus.
      case SH_UnderlineShortcut:
        return qobject_cast<const QMenuBar*>(QApplication::focusWidget()) != nullptr;
      default:
        return QProxyStyle::styleHint(hint, option, widget, data);
    }
  }

 private:
  mutable std::map<StandardPixmap, QIcon> icons_;
};

}  // namespace

QStyle* makeStyle() {
  return new Style;
}

}  // namespace framework
