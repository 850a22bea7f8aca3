// Lets a macro that takes long show how far it is, and learn that the user wants it to stop.
#pragma once

#include "com/Automation.h"

class coVGAppStatus : public com::Object {
 public:
  coVGAppStatus() : Object(type()) {}
  static const com::Class& type();
  static ComPtr<coVGAppStatus> instance();

  void begin(const std::string& text, bool canStop);
  void step(int percent);
  void setText(const std::string& text);
  void end();
  /// -1 while there is nothing to show.
  int progress() const { return isRunning_ ? percent_ : -1; }
  void setProgress(int percent);
  bool isStopped() const;

 private:
  void needRunning() const;
  void show() const;

  bool isRunning_ = false;
  bool canStop_ = false;
  int percent_ = 0;
  std::string text_;
};
