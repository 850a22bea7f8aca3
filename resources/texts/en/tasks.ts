<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- The list of background tasks -->
  <message id="tasks.title"><translation>Background tasks</translation></message>
  <message id="tasks.stop"><translation>Stop</translation></message>
  <message id="8935"><extra-name>taskDrawing</extra-name><translation>Drawing</translation></message>
  <message id="8936"><extra-name>taskName</extra-name><translation>Task</translation></message>
  <message id="8938"><extra-name>taskDone</extra-name><translation>Done</translation></message>
</context>
</TS>
