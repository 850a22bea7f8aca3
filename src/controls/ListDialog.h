// Lets the user choose one entry of a list.
#pragma once

#include <string>
#include <vector>

/// Its place; -1 when he has changed his mind. The list of the template has the same number as that
/// in ChooseStyle.ui.
int chooseFromList(int templateId, const std::vector<std::string>& entries);
