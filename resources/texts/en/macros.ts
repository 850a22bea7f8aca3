<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- What is wrong in the text of a macro. %1 is the word that it is about. -->
  <message id="basic.syntax.argument-missing"><translation>An argument is missing: %1</translation></message>
  <message id="basic.syntax.bounds"><translation>These bounds can't be those of an array.</translation></message>
  <message id="basic.syntax.by-reference"><translation>The variable is of another type than the parameter, which is ByRef. Put it in parentheses to pass its value.</translation></message>
  <message id="basic.syntax.circle"><translation>This stands on itself: %1</translation></message>
  <message id="basic.syntax.constant"><translation>This must be a constant: %1</translation></message>
  <message id="basic.syntax.exit"><translation>There is nothing around this that could be left.</translation></message>
  <message id="basic.syntax.expected"><translation>%1 is expected here.</translation></message>
  <message id="basic.syntax.fixed"><translation>The size of this array is fixed.</translation></message>
  <message id="basic.syntax.label"><translation>There is no such line or label here: %1</translation></message>
  <message id="basic.syntax.length"><translation>A text can be 1 to 65535 letters long.</translation></message>
  <message id="basic.syntax.me"><translation>Me stands for an object only in its class module.</translation></message>
  <message id="basic.syntax.member"><translation>There is no such member: %1</translation></message>
  <message id="basic.syntax.mismatch"><translation>The value can't have this type.</translation></message>
  <message id="basic.syntax.name"><translation>A name is expected here, not this: %1</translation></message>
  <message id="basic.syntax.no-parameter"><translation>There is no parameter of this name: %1</translation></message>
  <message id="basic.syntax.not-array"><translation>This is no array.</translation></message>
  <message id="basic.syntax.not-variable"><translation>Nothing can be assigned to this: %1</translation></message>
  <message id="basic.syntax.outside"><translation>This must stand in a procedure.</translation></message>
  <message id="basic.syntax.outside-library"><translation>%1 lies in a library of another system and can't be called.</translation></message>
  <message id="basic.syntax.too-deep"><translation>This is nested too deeply.</translation></message>
  <message id="basic.syntax.too-large"><translation>This is too large. Use ReDim for large arrays.</translation></message>
  <message id="basic.syntax.too-many"><translation>There are too many or too few arguments: %1</translation></message>
  <message id="basic.syntax.twice"><translation>This name stands for something else already: %1</translation></message>
  <message id="basic.syntax.type"><translation>This type is not known: %1</translation></message>
  <message id="basic.syntax.undeclared"><translation>This variable is not declared: %1</translation></message>
  <message id="basic.syntax.unexpected"><translation>This can't stand here: %1</translation></message>
  <message id="basic.syntax.unknown-event"><translation>The module declares no such event: %1</translation></message>
  <message id="basic.syntax.unknown-procedure"><translation>There is no such procedure: %1</translation></message>
  <message id="basic.syntax.with"><translation>There is no With around this.</translation></message>
</context>
<context>
  <name/><!-- Errors while a macro runs, by their numbers. Macros can read these texts. -->
  <message id="basic.error"><translation>Application-defined or object-defined error</translation></message>
  <message id="basic.running"><translation>Macros can't be changed while one runs.</translation></message>
  <message id="basic.project-damaged"><translation>The macros in this file are damaged.</translation></message>
  <message id="basic.assertion"><translation>What Debug.Assert asks for does not hold.</translation></message>
  <message id="basic.error.3"><translation>Return without GoSub</translation></message>
  <message id="basic.error.5"><translation>Invalid procedure call or argument</translation></message>
  <message id="basic.error.6"><translation>Overflow</translation></message>
  <message id="basic.error.7"><translation>Out of memory</translation></message>
  <message id="basic.error.9"><translation>Subscript out of range</translation></message>
  <message id="basic.error.11"><translation>Division by zero</translation></message>
  <message id="basic.error.13"><translation>Type mismatch</translation></message>
  <message id="basic.error.14"><translation>Out of string space</translation></message>
  <message id="basic.error.20"><translation>Resume without error</translation></message>
  <message id="basic.error.28"><translation>Out of stack space</translation></message>
  <message id="basic.error.35"><translation>Sub or Function not defined</translation></message>
  <message id="basic.error.52"><translation>Bad file name or number</translation></message>
  <message id="basic.error.53"><translation>File not found</translation></message>
  <message id="basic.error.54"><translation>Bad file mode</translation></message>
  <message id="basic.error.55"><translation>File already open</translation></message>
  <message id="basic.error.58"><translation>File already exists</translation></message>
  <message id="basic.error.59"><translation>Bad record length</translation></message>
  <message id="basic.error.61"><translation>Disk full</translation></message>
  <message id="basic.error.62"><translation>Input past end of file</translation></message>
  <message id="basic.error.63"><translation>Bad record number</translation></message>
  <message id="basic.error.70"><translation>Permission denied</translation></message>
  <message id="basic.error.75"><translation>Path/File access error</translation></message>
  <message id="basic.error.76"><translation>Path not found</translation></message>
  <message id="basic.error.91"><translation>Object variable or With block variable not set</translation></message>
  <message id="basic.error.92"><translation>For loop not initialized</translation></message>
  <message id="basic.error.93"><translation>Invalid pattern string</translation></message>
  <message id="basic.error.94"><translation>Invalid use of Null</translation></message>
  <message id="basic.error.424"><translation>Object required</translation></message>
  <message id="basic.error.429"><translation>There is no class of this name, or it makes no objects</translation></message>
  <message id="basic.error.438"><translation>Object doesn't support this property or method</translation></message>
  <message id="basic.error.445"><translation>Object doesn't support this action</translation></message>
  <message id="basic.error.449"><translation>Argument not optional</translation></message>
  <message id="basic.error.450"><translation>Wrong number of arguments or invalid property assignment</translation></message>
  <message id="basic.error.457"><translation>This key is already associated with an element of this collection</translation></message>
</context>
<context>
  <name/><!-- The editor. %1 is a module, %2 a line, %3 what is wrong there. -->
  <message id="macros.editor"><translation>Macros</translation></message>
  <message id="macros.run"><translation>Run</translation></message>
  <message id="macros.stop"><translation>Stop</translation></message>
  <message id="macros.new-module"><translation>New module</translation></message>
  <message id="macros.new-class"><translation>New class</translation></message>
  <message id="macros.find"><translation>Find</translation></message>
  <message id="macros.find-next"><translation>Find next</translation></message>
  <message id="macros.not-found"><translation>This text does not occur.</translation></message>
  <message id="macros.no-procedure"><translation>Put the caret into the procedure that you want to run.</translation></message>
  <message id="macros.fault"><translation>%1, line %2: %3</translation></message>
</context>
</TS>
