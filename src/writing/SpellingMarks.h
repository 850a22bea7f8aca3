// Waves below the misspelt words of the active view: of the text that is edited or, if the user
// wants it, of all that are in sight. They are found in idle turns, a few at a time.
#pragma once

#include <memory>
#include <unordered_map>

#include "application/transient/TransientObject.h"
#include "document/Version.h"
#include "geometry/Path.h"
#include "module/docview/WVGDoc.h"
#include "spelling/Checking.h"
#include "windows/CWnd.h"

class WVGView;

class SpellingMarks : public Tarmis::CBaseTransientObject {
 public:
  /// Answers whether more is left to do.
  bool workOn();
  /// Words have become right or wrong.
  void lookAgain();

  void Draw(Tarmis::IDrawingSurface& surface) override;

 private:
  struct Checked {
    std::shared_ptr<const text::Paragraph> paragraph;
    std::vector<spelling::Word> errors;
  };
  /// All that the marks depend on.
  struct Seen {
    HWND view = {};
    document::Version version;
    document::NodeId page = document::noNode;
    const void* edited = nullptr;
    bool inAllTexts = false;
    Rect area;
    int caret = -1;

    bool isSameAs(const Seen& other) const {
      return view == other.view && version.isSameAs(other.version) && page == other.page &&
             edited == other.edited && inAllTexts == other.inAllTexts && area == other.area &&
             caret == other.caret;
    }
  };

  std::optional<Seen> look();
  void showIn(HWND view);
  /// Null when there is no time for it now.
  const std::vector<spelling::Word>* check(const std::shared_ptr<const text::Paragraph>& paragraph);
  bool addMarks(const document::Node& text, const WVGView& view, geometry::Path& path);
  bool isBeingTyped(const document::Node& text, text::Range word) const;

  HWND view_ = {};
  std::optional<Seen> shown_;
  std::unordered_map<const text::Paragraph*, Checked> checked_;
  geometry::Path path_;
  /// Where the caret stands behind a word that has just been typed; -1 once it was elsewhere.
  int typedAt_ = -1;
  const text::Story* typedIn_ = nullptr;
  std::chrono::steady_clock::time_point until_;
};
