// The list of all macros, from which the user runs one or opens it in the editor.
#pragma once

class WVBAApp;

void ShowMacrosDialog(WVBAApp& host);
