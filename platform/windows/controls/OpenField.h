#pragma once

class CWnd;

/// Whether the keys go to a field that lies open in a list or a tree, as while a name is changed.
/// For all others the focus is that of the list.
bool hasOpenField(const CWnd& list);
