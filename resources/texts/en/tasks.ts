<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- The list of background tasks -->
  <message id="tasks.title"><translation>Background tasks</translation></message>
  <message id="tasks.no-answer"><translation>The folder does not answer. It may lie on another machine that is switched off or cannot be reached.</translation></message>
  <message id="tasks.stop"><translation>Stop</translation></message>
  <message id="tasks.raise"><translation>Raise priority</translation></message>
  <message id="tasks.lower"><translation>Lower priority</translation></message>
  <message id="8933"><extra-name>taskPause</extra-name><translation>Pause</translation></message>
  <message id="8934"><extra-name>taskResume</extra-name><translation>Resume</translation></message>
  <message id="8935"><extra-name>taskDrawing</extra-name><translation>Drawing</translation></message>
  <message id="8936"><extra-name>taskName</extra-name><translation>Task</translation></message>
  <message id="8937"><extra-name>taskState</extra-name><translation>State</translation></message>
  <message id="8938"><extra-name>taskDone</extra-name><translation>Done</translation></message>
  <message id="8939"><extra-name>taskPaused</extra-name><translation>Paused</translation></message>
  <message id="8940"><extra-name>taskNormal</extra-name><translation>Normal priority</translation></message>
  <message id="8941"><extra-name>taskLow</extra-name><translation>Low priority</translation></message>
  <message id="8942"><extra-name>taskLowest</extra-name><translation>Lowest priority</translation></message>
  <message id="8943"><extra-name>taskIdle</extra-name><translation>Idle priority</translation></message>
</context>
</TS>
