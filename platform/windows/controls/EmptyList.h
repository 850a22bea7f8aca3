#pragma once

#include <string>

class CWnd;

/// Words in the middle of a list or a tree that has nothing to show, such as how something gets
/// there. Empty for none.
void SetTextOfEmptyList(CWnd& list, const std::string& text);
