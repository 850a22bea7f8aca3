// A file of another program in a drawing, which holds it or follows it. It is worked on in the
// program that the desktop has for it, never inside the drawing.
#pragma once

#include "module/automation/ShapePart.h"

class coVGOLE : public ShapePart {
 public:
  coVGOLE(std::shared_ptr<BoundDrawing> drawing, WNodeHandle node);
  static const com::Class& type();

  /// Programs here have no class identifiers.
  std::string classId() const { return {}; }
  /// The type of the file, such as "text/plain".
  std::string programId() const;
  std::string typeName() const;
  std::string programName() const;
  /// 1 for a file that is followed, 2 for one that the drawing holds.
  int kind() const;

  bool isOpen() const;
  bool isOpenInside() const { return false; }
  int window() const { return 0; }
  /// Something was saved that the drawing does not show yet.
  bool isModified() const;
  bool isUpToDate() const { return !isModified(); }

  template <int number>
  void doVerb() const {
    doVerbOfNumber(number);
  }
  /// The user is asked before anything is opened.
  void doVerbOfNumber(int verb) const;
  void deactivate() const;

  std::string source() const;
  void updateLink() const;
};
