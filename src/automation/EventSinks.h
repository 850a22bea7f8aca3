// Objects of macros that hear events without a variable declared WithEvents: their methods are
// called after the events.
//
//   ActiveDocument.AdviseEvents listener     ' has "Sub SaveEnd(SaveAs, FileName)"
#pragma once

#include "com/Dispatch.h"
#include "com/Events.h"

class EventSinks {
 public:
  /// The number by which unadvise() knows it, from 1 on.
  int advise(IDispatch& source, const ComPtr<IDispatch>& listener);
  void unadvise(IDispatch& source, int cookie);

 private:
  class Listener;
  std::vector<std::shared_ptr<Listener>> sinks_;
};
