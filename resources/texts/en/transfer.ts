<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- Web servers -->
  <message id="transfer.missing"><translation>This computer has no libcurl, by which the program speaks to web servers.</translation></message>
  <message id="transfer.failed"><translation>"%1" did not answer: %2.</translation></message>
  <message id="transfer.too-large"><translation>"%1" is too large to be shown.</translation></message>
  <!-- %2 is a number such as 404 -->
  <message id="transfer.refused"><translation>The server does not give "%1" away: it answers %2.</translation></message>
  <!-- %1 is a server, %2 what it says, which may be in any language -->
  <message id="transfer.refuses"><translation>"%1" refuses this: %2.</translation></message>
  <message id="transfer.replace-unseen"><translation>"%1" does not show what is in this folder. Files that have the same names there will be replaced. Do you want to upload anyway?</translation></message>
  <message id="transfer.closed"><translation>"%1" does not show what is in this folder.</translation></message>
  <!-- %1 is the reason, %2 a file -->
  <message id="transfer.half"><translation>%1 "%2" has not arrived whole: what lies there under this name can't be used. Send it again.</translation></message>
  <message id="transfer.is-folder"><translation>On the server, "%1" is a folder. Please give your file another name.</translation></message>
  <message id="transfer.mixed"><translation>Another program has written there at the same time.</translation></message>
  <message id="transfer.gone"><translation>%1 Missing there now: %2.</translation></message>
  <!-- %1 is the reason, %2 a list of files, %3 the end of a name -->
  <message id="transfer.aside"><translation>%1 What was there before as %2 now has "%3" at the end of its name.</translation></message>
  <!-- %1 is the reason, %2 a list of files -->
  <message id="transfer.unknown"><translation>%1 Please look there whether all is well with %2: the line has broken since.</translation></message>
  <!-- %1 is the reason, %2 a part of names -->
  <message id="transfer.left-there"><translation>%1 Files with "%2" in their names may have been left there.</translation></message>
</context>
</TS>
