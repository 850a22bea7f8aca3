<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- Why a tool cannot be used -->
  <message id="tools.noDrawing"><translation>No drawing is open.</translation></message>
  <message id="tools.notThere"><translation>This tool is not there.</translation></message>
  <message id="tools.busy"><translation>The drawing is being worked on. Please wait until that has ended.</translation></message>
</context>
</TS>
