// The functions of PDF files, which turn a few numbers into others.
#pragma once

#include <memory>
#include <qpdf/QPDFObjectHandle.hh>
#include <string>
#include <vector>

namespace foreign::pdf {

class Function {
 public:
  virtual ~Function() = default;

  /// Null for one that is damaged. An array of functions gives the numbers of all.
  static std::shared_ptr<const Function> read(QPDFObjectHandle object, int depth = 0);

  virtual std::vector<double> at(const std::vector<double>& input) const = 0;
  /// Where a function of one number may bend, beside the ends of its domain.
  virtual void addBends(std::vector<double>&) const {}
};

/// The numbers of an array; empty for anything else.
std::vector<double> numbersOf(QPDFObjectHandle array);
/// What a name says. Old files have it in the code page of their author, mostly that of Western
/// Europe.
std::string textOf(QPDFObjectHandle name);

}  // namespace foreign::pdf
