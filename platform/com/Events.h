// Who hears the events of an automation object.
#pragma once

#include <memory>
#include <span>
#include <vector>

#include "com/Variant.h"

namespace com {

/// A module with handlers, or a variable declared WithEvents. Events are known by their number in
/// the class of the object.
class Sink {
 public:
  virtual ~Sink() = default;
  virtual bool handles(int event) const = 0;
  virtual void hear(int event, std::span<VARIANT> arguments) = 0;
};

class WEventSinkList {
 public:
  void advise(std::shared_ptr<Sink> sink) { sinks_.push_back(std::move(sink)); }
  void unadvise(const Sink& sink);

  /// Ask this before a loop over objects, and before arguments are made.
  bool isHeard(int event) const;
  /// Gives the arguments as the handlers left them.
  std::vector<VARIANT> raise(int event, std::vector<VARIANT> arguments) const;
  /// The last argument is added here. True when a handler has set it; later ones are not asked.
  bool isCancelled(int event, std::vector<VARIANT> arguments) const;

 private:
  std::vector<std::shared_ptr<Sink>> sinks_;
};

}  // namespace com
