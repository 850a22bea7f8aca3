#include "windows/controls/CHypertext.h"

#include <QPdfWriter>
#include <QTextDocument>

#include "windows/native/Control.h"
#include "windows/native/HypertextControl.h"

namespace {

native::HypertextControl* browserOf(const CWnd* window) {
  return dynamic_cast<native::HypertextControl*>(native::widgetOf(window));
}

}  // namespace

std::unique_ptr<native::Window> CHypertext::makeNative(const CREATESTRUCT& create) {
  return native::makeControl("Hypertext", this, native::widgetOf(create.parent));
}

void CHypertext::SetMarkdown(const std::string& text) {
  if (auto* browser = browserOf(this)) browser->setMarkdown(native::toQt(text));
}

void CHypertext::SetForeignHtml(const std::string& html, const std::string& charset,
                                const std::string& address) {
  auto* const browser = browserOf(this);
  if (!browser) return;
  browser->showForeign(native::Hypertext::decoded(QByteArray::fromStdString(html),
                                                  QByteArray::fromStdString(charset)),
                       QUrl(native::toQt(address)));
}

std::vector<std::string> CHypertext::GetMissingPictures() const {
  std::vector<std::string> addresses;
  const auto* const browser = browserOf(this);
  if (!browser) return addresses;
  for (const QUrl& each : browser->missingPictures())
    addresses.push_back(each.toString().toStdString());
  return addresses;
}

void CHypertext::AddPicture(const std::string& address, const std::string& content) {
  auto* const browser = browserOf(this);
  if (browser) browser->addPicture(QUrl(native::toQt(address)), QByteArray::fromStdString(content));
}

void CHypertext::ScrollToPlace(const std::string& name) {
  if (auto* browser = browserOf(this))
    browser->scrollToAnchor(QUrl::fromPercentEncoding(QByteArray::fromStdString(name)));
}

std::string CHypertext::GetTitle() const {
  const auto* const browser = browserOf(this);
  return browser ? browser->documentTitle().toStdString() : std::string();
}

std::string CHypertext::GetText() const {
  const auto* const browser = browserOf(this);
  return browser ? browser->toPlainText().toStdString() : std::string();
}

CHypertext::Writer CHypertext::GetWriter() const {
  const auto* const browser = browserOf(this);
  if (!browser) return {};
  return [text = std::shared_ptr<QTextDocument>(browser->document()->clone())](
             const std::filesystem::path& file, double width, double height) {
    {
      QPdfWriter writer(native::toQt(file.string()));
      writer.setPageSize(QPageSize(QSizeF(width, height), QPageSize::Millimeter));
      text->print(&writer);
    }
    std::error_code none;
    return std::filesystem::file_size(file, none) > 0 && !none;
  };
}

const std::string& CHypertext::GetClickedLink() const {
  static const std::string none;
  const auto* const browser = browserOf(this);
  return browser ? browser->clicked : none;
}
