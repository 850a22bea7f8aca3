// What the controls of a window show, for tests, and another value for one of them.
#pragma once

#include <map>
#include <string>

#include "windows/CWnd.h"
#include "windows/native/TestMeddler.h"

namespace test_input {

/// By the names of the controls. What is grey, lists of rows and pictures have no value.
std::map<std::string, std::string> valuesIn(const CWnd& window);

/// Ticks a box, chooses something or steps a number on, and tells which. Empty where there is none.
std::string changeValue(CWnd& window, Meddler& hand);

}  // namespace test_input
