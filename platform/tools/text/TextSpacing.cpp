#include "tools/text/TextSpacing.h"

#include "base/Strings.h"
#include "names/texts/tools.h"
#include "tools/base/BoxCompanion.h"
#include "tools/base/Creation.h"
#include "tools/base/StateRegistry.h"
#include "tools/text/TextDrag.h"
#include "tools/text/TextHandles.h"

namespace tools {

namespace {

constexpr GUID state = stateClass(0xF1);

class SpacingHandles : public BoxCompanion {
 public:
  explicit SpacingHandles(CZozivorView& view) : handles_(view) {
    handles_.setPresence(TextHandles::Presence::spacing);
  }
  std::optional<GUID> stateAt(PixelPoint place) const override {
    return handles_.at(place) ? std::optional(state) : std::nullopt;
  }

 private:
  TextHandles handles_;
};

class TextSpacing : public DragTool {
 public:
  int GetStateNumber() const override { return 20; }
  GUID GetStateID() const override { return state; }
  Cursor GetCursor(CZozivorView&) override { return cursor_; }

 protected:
  /// The edge that follows the pointer snaps to all but the text itself.
  std::optional<CSnappingManager::How> snapping(CZozivorView&, const Pointer&) override {
    if (!isDragging() || !handle_) return std::nullopt;
    return CSnappingManager::How{
        .counts = [id = handle_->frame.GetStaticID()](const document::Node& node) {
          return node.id != id;
        }};
  }

  void press(CZozivorView& view, const Pointer& at) override {
    TextHandles handles(view);
    // Those of the pick tool, or else of the node tool.
    for (const auto presence : {TextHandles::Presence::spacing, TextHandles::Presence::letters}) {
      handles.setPresence(presence);
      handle_ = handles.at(at.pixel);
      if (handle_) break;
    }
    if (handle_) view.SetCursor(cursor_ = handle_->cursor());
  }
  void drag(CZozivorView& view, const Pointer& from, const Pointer& to) override {
    if (!handle_) return;
    if (!drag_) drag_ = dragOfHandle(view, *handle_, from.place);
    drag_->move(to);
    const RealPoint way = to.exact - from.exact;
    tell(view, to,
         Readout{
             distanceText(view, length(way)), spacingText(view, loadString(spread(to)), way), {}});
  }
  void release(CZozivorView&, const Pointer&, const Pointer& to) override {
    if (const auto drag = std::move(drag_)) report(drag->drop(to));
  }
  void cancel(CZozivorView&) override { drag_.reset(); }

 private:
  /// Control takes paragraphs in place of lines, and words in place of letters.
  TextId spread(const Pointer& to) const {
    if (handle_->kind == TextHandle::Kind::lineSpacing) {
      return to.control ? texts::readoutParagraphSpacing : texts::readoutLineSpacing;
    }
    return to.control ? texts::readoutWordSpacing : texts::readoutCharacterSpacing;
  }

  std::optional<TextHandle> handle_;
  std::unique_ptr<TextDrag> drag_;
  Cursor cursor_ = Cursor::move;
};

}  // namespace

void registerTextSpacing() {
  RegisterStateFactory(state, [] { return std::make_unique<TextSpacing>(); });
  addBoxCompanion([](CZozivorView& view) { return std::make_unique<SpacingHandles>(view); });
}

}  // namespace tools
