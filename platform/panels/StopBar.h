// The colours of a gradient from end to end, with a mark for each that can be chosen and dragged.
#pragma once

#include <functional>

#include "fills/Fountain.h"
#include "windows/CWnd.h"

namespace panels {

class StopBar : public CWnd {
 public:
  /// It changes the gradient, which outlives it.
  explicit StopBar(fills::Fountain& fountain) : fountain_(fountain) {}

  /// Another stop was chosen, or the stops have changed.
  std::function<void()> onChange;

  fills::Stop& chosen() { return fountain_.stops[chosen_]; }
  /// The first and the last stop stay where they are.
  bool isChosenInside() const { return chosen_ > 0 && chosen_ + 1 < fountain_.stops.size(); }
  /// As far as its neighbours let it.
  void moveChosen(int position);
  /// With the colour that is there; nothing happens where there is a stop.
  void add(int position);
  /// Halfway to the next one.
  void addBesideChosen();
  void removeChosen();
  void reverse();

 protected:
  const MessageMap& GetMessageMap() const override;

 private:
  int xOf(int position) const;
  int positionAt(int x) const;
  void tell();
  void OnPaint();
  LRESULT OnLButtonDown(WPARAM keys, LPARAM point);
  LRESULT OnDoubleClick(WPARAM keys, LPARAM point);
  LRESULT OnMouseMove(WPARAM keys, LPARAM point);
  LRESULT OnKeyDown(WPARAM key);

  fills::Fountain& fountain_;
  std::size_t chosen_ = 0;
  bool isDragging_ = false;
};

}  // namespace panels
