// Values that a macro fills in and hands to a call which takes many of them.
#pragma once

#include "com/Automation.h"

/// `Values` derives from this, has public fields, and offers them by rows such as
/// `field<&StructSaveAsOptions::overwrites>("Overwrite")`.
template <class Values>
class Record : public com::Object {
 protected:
  Record() : Object(Values::type()) {}

  template <auto place>
  static com::Row field(const char* name) {
    return com::property(name, &Record::template get<place>, &Record::template put<place>);
  }

 private:
  template <auto place>
  auto get() const {
    return static_cast<const Values&>(*this).*place;
  }
  template <auto place>
  void put(std::remove_cvref_t<decltype(std::declval<Values&>().*place)> value) {
    static_cast<Values&>(*this).*place = std::move(value);
  }
};
