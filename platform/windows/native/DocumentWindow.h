// The window of a document among others. It knows where it lies when it neither fills their room
// nor is minimised.
#pragma once

#include <QMdiSubWindow>
#include <optional>

namespace native {

class DocumentWindow : public QMdiSubWindow {
 public:
  QRect normalPlace() const;
  /// Seen at once, or as soon as it is a normal window again.
  void setNormalPlace(const QRect& place);

 protected:
  void changeEvent(QEvent* event) override;
  void moveEvent(QMoveEvent* event) override;
  void resizeEvent(QResizeEvent* event) override;

 private:
  bool isNormal() const { return !isMaximized() && !isMinimized(); }
  void notePlace();

  QRect place_;
  /// Chosen while it could not be seen.
  std::optional<QRect> wanted_;
  int changes_ = 0;
};

}  // namespace native
