<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- Steps to undo and redo -->
  <message id="history.start"><translation>Start</translation></message>
  <message id="history.steps"><translation>Steps</translation></message>
  <message id="history.record"><translation>Save steps as a macro</translation></message>
  <message id="history.clear"><translation>Clear history</translation></message>
  <message id="history.clear-question"><translation>Clear the undo history? What has been done until now can then no longer be undone.</translation></message>
  <message id="history.none"><translation>Cancel</translation></message>
  <message id="history.undo-one"><translation>Undo 1 step</translation></message>
  <message id="history.redo-one"><translation>Redo 1 step</translation></message>
  <message id="history.undo-several"><translation>Undo %1 steps</translation></message>
  <message id="history.redo-several"><translation>Redo %1 steps</translation></message>
</context>
</TS>
