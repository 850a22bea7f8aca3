// Makes a choice anew only when what it shows is another one: pictures take time.
#pragma once

#include <memory>

#include "framework/Fields.h"
#include "panels/Swatch.h"

template <class Shown>
class Remembered {
 public:
  template <class Make>
  const framework::Choice& get(const std::shared_ptr<const Shown>& shown, Make&& make) {
    const bool isSame = shown_ && (shown == shown_ || *shown == *shown_);
    if (!isSame || look_ != swatches::Look::current()) choice_ = make(*shown);
    shown_ = shown;
    look_ = swatches::Look::current();
    return choice_;
  }

 private:
  std::shared_ptr<const Shown> shown_;
  swatches::Look look_{};
  framework::Choice choice_;
};
