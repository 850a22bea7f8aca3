// Formatted text with links, in a dialog: a widget "Hypertext" in Qt Designer.
#pragma once

#include <filesystem>
#include <functional>

#include "windows/CWnd.h"

/// The user has clicked a link: see GetClickedLink().
constexpr int HTN_LINK = 1;

class CHypertext : public CWnd {
 public:
  /// In Markdown, from the program's own files.
  void SetMarkdown(const std::string& text);
  /// From anywhere. No script of it runs, and nothing is fetched for it. Without a `charset` the
  /// page says in which its bytes are.
  void SetForeignHtml(const std::string& html, const std::string& charset,
                      const std::string& address);
  /// The addresses of pictures that the text shows as soon as they are given to it.
  std::vector<std::string> GetMissingPictures() const;
  void AddPicture(const std::string& address, const std::string& content);

  /// By the name that stands behind "#" in an address. Nothing happens when the text has no such.
  void ScrollToPlace(const std::string& name);

  std::string GetTitle() const;
  std::string GetText() const;
  /// Writes a PDF file with all that it shows now, on sheets of so many millimetres. For any
  /// thread; the last copy goes in this one.
  using Writer =
      std::function<bool(const std::filesystem::path& file, double width, double height)>;
  Writer GetWriter() const;
  /// Its whole address.
  const std::string& GetClickedLink() const;

 protected:
  std::unique_ptr<native::Window> makeNative(const CREATESTRUCT& create) override;
};
