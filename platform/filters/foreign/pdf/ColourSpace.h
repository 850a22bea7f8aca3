// What the numbers of colours and pictures in PDF files mean.
#pragma once

#include <memory>
#include <qpdf/QPDFObjectHandle.hh>
#include <string>
#include <vector>

#include "colour/Profile.h"
#include "filters/foreign/pdf/Function.h"

namespace foreign::pdf {

struct ColourSpace {
  enum class Kind { grey, rgb, cmyk, lab, indexed, inks, pattern };

  Kind kind = Kind::grey;
  /// How many numbers a colour has.
  std::size_t parts = 1;
  /// Of a table or of inks: the space that shows them.
  std::shared_ptr<const ColourSpace> base;
  std::string table;
  /// Of one ink; "All" and "None" have a meaning of their own.
  std::string ink;
  std::shared_ptr<const Function> toBase;
  std::vector<double> labRange{-100, 100, -100, 100};
  /// Of red, green and blue that look unlike the usual ones.
  colour::ProfilePtr profile;

  /// Null for what is no colour space. Names are looked up in the resources.
  static std::shared_ptr<const ColourSpace> read(QPDFObjectHandle object,
                                                 QPDFObjectHandle resources, int depth = 0);

  /// One that needs no description; null for other names.
  static std::shared_ptr<const ColourSpace> named(const std::string& name);

  colour::Colour colour(const std::vector<double>& values) const;
  /// The colour that is there before one is chosen.
  std::vector<double> first() const;
};

using ColourSpacePtr = std::shared_ptr<const ColourSpace>;

}  // namespace foreign::pdf
