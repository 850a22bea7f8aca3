// The encodings of files that don't say which characters their bytes are.
#pragma once

class CComboBox;

/// With "Automatic" chosen, whose number is 0.
void fillCodePages(CComboBox& list);
int codePageIn(const CComboBox& list);
