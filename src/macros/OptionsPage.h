// The pages of the options on which the user says which macros may run, and which plug-ins.
#pragma once

constexpr int macroOptionsPage = 8;

void registerMacroOptions();
void registerPluginPage();
