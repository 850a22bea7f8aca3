// A node or a segment of a curve, by its number: after a change it is whichever has that number
// then.
#pragma once

#include "module/automation/curves/CurveBound.h"

class CurvePart : public CurveBound {
 public:
  using Kind = const Numbering& (NumberedPath::*)() const;

  ComPtr<coVGSubPath> subPath() const;
  int index() const { return numberNow().index; }
  int subPathIndex() const { return numberNow().subpath; }
  int absoluteIndex() const;

  struct Found {
    std::shared_ptr<const NumberedPath> path;
    /// Of a segment its last point.
    std::size_t point = 0;
  };
  Found find() const;
  /// Within its subpath.
  PartNumber numberNow() const;

 protected:
  CurvePart(const com::Class& type, ComPtr<coVGCurve> curve, PartNumber number, Kind kind)
      : CurveBound(type, std::move(curve)), number_(number), kind_(kind) {}

  /// Those that a node and a segment have in common.
  static std::vector<com::Row> rows();

 private:
  PartNumber number_;
  Kind kind_;
};

/// A method that only answers: there is no step to be made.
inline com::Row question(const char* name, com::AnyMember function, const char* parameters = "") {
  return com::method(name, function, parameters, com::ungrouped);
}
