// Makes a choice anew only when what it shows is another one: pictures take time.
#pragma once

#include <memory>

#include "framework/Fields.h"
#include "surface/Palette.h"

template <class Shown>
class Remembered {
 public:
  template <class Make>
  const framework::Choice& get(const std::shared_ptr<const Shown>& shown, Make&& make) {
    const bool isSame = shown_ && (shown == shown_ || *shown == *shown_);
    if (!isSame || colours_ != surface::Palette::current()) choice_ = make(*shown);
    shown_ = shown;
    colours_ = surface::Palette::current();
    return choice_;
  }

 private:
  std::shared_ptr<const Shown> shown_;
  surface::Palette colours_{};
  framework::Choice choice_;
};
