// The encodings of files that don't say which characters their bytes are.
#pragma once

#include <string>

class CComboBox;

/// The first entry, whose number is 0, is chosen: "Automatic", or what it means to the caller.
void fillCodePages(CComboBox& list, const std::string& first = {});
int codePageIn(const CComboBox& list);
