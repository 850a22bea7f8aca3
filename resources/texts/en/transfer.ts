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
  <!-- %1 is a file, %2 the system's reason -->
  <message id="transfer.no-file"><translation>"%1" can't be read: %2.</translation></message>
</context>
</TS>
