<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- Captions of commands that name what they do. %1 is the name of an operation. -->
  <message id="history.undo"><translation>Undo %1</translation></message>
  <message id="history.redo"><translation>Redo %1</translation></message>
  <message id="history.repeat"><translation>Repeat %1</translation></message>
</context>
<context>
  <name/><!-- Below the drawing: the number of the page, how many there are -->
  <message id="pages.status"><translation>%1 of %2</translation></message>
</context>
</TS>
