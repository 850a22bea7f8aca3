// The handles around the one selected text while the text tool is in use. They follow the text's
// own directions, however it is turned or projected.
#pragma once

#include <optional>
#include <vector>

#include "application/transient/TransientObject.h"
#include "base/Event.h"
#include "document/WNodeHandle.h"
#include "windows/CWnd.h"

class CZozivorView;

namespace tools {

struct TextHandle {
  enum class Kind {
    stretch,
    move,
    lineSpacing,
    letterSpacing,
    inlet,  ///< A click links the frame to one before it; a drag stretches it
    outlet  ///< The same for the one behind it
  };

  Kind kind = Kind::stretch;
  WNodeHandle frame;
  /// Which edges of the box follow it: -1, 0 or 1 across and up.
  RealPoint side{};
  /// On the page.
  RealPoint place{};

  bool links() const { return kind == Kind::inlet || kind == Kind::outlet; }
  Cursor cursor() const;
};

class TextHandles : public Tarmis::CBaseTransientObject {
 public:
  explicit TextHandles(CZozivorView& view);
  ~TextHandles() override;

  /// Those that link frames are always there, but for `spacing`: then a frame has only those that
  /// spread its lines and letters. For `letters` any text has them.
  enum class Presence { shown, resting, off, spacing, letters };
  /// Resting ones are not seen, as while the user types, but they answer.
  void setPresence(Presence presence);
  Presence presence() const { return presence_; }

  std::vector<TextHandle> all() const;
  std::optional<TextHandle> at(PixelPoint place) const;

  void Draw(Tarmis::IDrawingSurface& surface) override;

 private:
  void addLinking(WNodeHandle text, std::vector<TextHandle>& handles) const;
  void addShaping(WNodeHandle text, std::vector<TextHandle>& handles) const;
  void draw(Tarmis::IDrawingSurface& surface, const TextHandle& handle) const;

  CZozivorView& view_;
  Presence presence_ = Presence::shown;
  /// The view has been asked to bring them up to date.
  bool isAsked_ = false;
  Subscription changed_;
  Subscription selectionChanged_;
  Subscription modeChanged_;
};

/// For what is dragged along a direction of the page.
Cursor cursorAlong(RealPoint way);

}  // namespace tools
