// Copies of changed drawings, made while the user goes on drawing, and offered after a crash.
#pragma once

#include <string>
#include <vector>

#include "module/app/WVGApp.h"

class WVGDoc;

/// Copies are made of drawings that have been changed for so many minutes. 0 for never.
void SetAutoBackupTimer(int minutes, bool enabled);
/// Looks whether copies are due, once a minute.
void AutoBackupTimerProc();

bool CanRunAutoBackup();
/// Begins a copy of every drawing for which it is time, and answers how many that are.
int RunAutoBackup();
/// False while a copy is still being written.
bool SaveAutoBackup(WVGDoc& document);
/// Copies every changed drawing, and waits until the copies are on the disk.
void SaveAllBackupsNow();
/// The same for a program that has crashed. Answers which changes were lost, and why.
std::vector<std::string> SaveModifiedDocumentsForRecovery();

/// Asks for each copy that a crash has left whether to open it. Answers how many were opened. One
/// that is neither wanted now nor declined, or can't be read, is offered again at the next start.
int OfferCrashRecovery(
    const std::vector<filters::BackupCopy>& copies = g_pVGApp->backups().takeOver());
/// At the normal end of the program: deletes its copies, but not those of others that still run.
int CleanUpAutoBackups();
