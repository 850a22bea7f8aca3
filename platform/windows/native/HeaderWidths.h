// Tells of columns that the user has made wider or narrower, once he has let go of their border.
#pragma once

#include <QHeaderView>
#include <functional>
#include <map>

namespace native {

class HeaderWidths : public QObject {
 public:
  HeaderWidths(QHeaderView& header, std::function<void(int column, int width)> changed);

 protected:
  bool eventFilter(QObject* watched, QEvent* event) override;

 private:
  std::function<void(int, int)> changed_;
  bool isPressed_ = false;
  std::map<int, int> widths_;
};

}  // namespace native
