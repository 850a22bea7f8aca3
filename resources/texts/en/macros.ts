<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- What is wrong in the text of a macro. %1 is the word that it is about. -->
  <message id="basic.syntax.argument-missing"><translation>An argument is missing: %1</translation></message>
  <message id="basic.syntax.bounds"><translation>These bounds cannot be those of an array.</translation></message>
  <message id="basic.syntax.by-reference"><translation>The variable is of another type than the parameter, which is ByRef. Put it in parentheses to pass its value.</translation></message>
  <message id="basic.syntax.circle"><translation>This stands on itself: %1</translation></message>
  <message id="basic.syntax.class"><translation>%1 is a class: make an object of it first, by New.</translation></message>
  <message id="basic.syntax.constant"><translation>This must be a constant: %1</translation></message>
  <message id="basic.syntax.exit"><translation>There is nothing around this that could be left.</translation></message>
  <message id="basic.syntax.expected"><translation>%1 is expected here.</translation></message>
  <message id="basic.syntax.fixed"><translation>The size of this array is fixed.</translation></message>
  <message id="basic.syntax.label"><translation>There is no such line or label here: %1</translation></message>
  <message id="basic.syntax.length"><translation>A text can be 1 to 65535 letters long.</translation></message>
  <message id="basic.syntax.me"><translation>Me stands for an object only in its class module.</translation></message>
  <message id="basic.syntax.member"><translation>There is no such member: %1</translation></message>
  <message id="basic.syntax.mismatch"><translation>The value cannot have this type.</translation></message>
  <message id="basic.syntax.name"><translation>A name is expected here, not this: %1</translation></message>
  <message id="basic.syntax.no-parameter"><translation>There is no parameter of this name: %1</translation></message>
  <message id="basic.syntax.not-array"><translation>This is no array.</translation></message>
  <message id="basic.syntax.not-variable"><translation>Nothing can be assigned to this: %1</translation></message>
  <message id="basic.syntax.object"><translation>An object is no value by itself: Set assigns objects, Is compares them.</translation></message>
  <message id="basic.syntax.outside"><translation>This must stand in a procedure.</translation></message>
  <message id="basic.syntax.outside-library"><translation>%1 lies in a library of another system and cannot be called.</translation></message>
  <message id="basic.syntax.too-deep"><translation>This is nested too deeply.</translation></message>
  <message id="basic.syntax.too-large"><translation>This is too large. Use ReDim for large arrays.</translation></message>
  <message id="basic.syntax.too-many"><translation>There are too many or too few arguments: %1</translation></message>
  <message id="basic.syntax.twice"><translation>This name stands for something else already: %1</translation></message>
  <message id="basic.syntax.type"><translation>This type is not known: %1</translation></message>
  <message id="basic.syntax.undeclared"><translation>This variable is not declared: %1</translation></message>
  <message id="basic.syntax.unexpected"><translation>This cannot stand here: %1</translation></message>
  <message id="basic.syntax.unknown-event"><translation>The module declares no such event: %1</translation></message>
  <message id="basic.syntax.unknown-procedure"><translation>There is no such procedure: %1</translation></message>
  <message id="basic.syntax.with"><translation>There is no With around this.</translation></message>
</context>
<context>
  <name/><!-- Errors while a macro runs, by their numbers. Macros can read these texts. -->
  <message id="basic.argument-missing"><translation>An argument is missing: %1</translation></message>
  <message id="basic.argument-nothing"><translation>%1 is Nothing, where an object is needed.</translation></message>
  <message id="basic.argument-type"><translation>%1 has a value of another type.</translation></message>
  <message id="basic.argument-value"><translation>%1 cannot have this value.</translation></message>
  <message id="basic.no-list"><translation>For Each needs a collection or an array.</translation></message>
  <message id="basic.read-only"><translation>This can only be read: %1</translation></message>
  <message id="basic.error"><translation>Application-defined or object-defined error</translation></message>
  <message id="basic.running"><translation>Macros cannot be changed while one runs.</translation></message>
  <message id="basic.project-damaged"><translation>The macros in this file are damaged.</translation></message>
  <message id="basic.stopped"><translation>The macro has come to Stop in line %1. Go on?</translation></message>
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
  <message id="basic.error.57"><translation>Device I/O error</translation></message>
  <message id="basic.error.58"><translation>File already exists</translation></message>
  <message id="basic.error.59"><translation>Bad record length</translation></message>
  <message id="basic.error.61"><translation>Disk full</translation></message>
  <message id="basic.error.62"><translation>Input past end of file</translation></message>
  <message id="basic.error.63"><translation>Bad record number</translation></message>
  <message id="basic.error.67"><translation>Too many files</translation></message>
  <message id="basic.error.68"><translation>Device unavailable</translation></message>
  <message id="basic.error.70"><translation>Permission denied</translation></message>
  <message id="basic.error.71"><translation>Disk not ready</translation></message>
  <message id="basic.error.75"><translation>Path/File access error</translation></message>
  <message id="basic.error.76"><translation>Path not found</translation></message>
  <message id="basic.error.91"><translation>Object variable or With block variable not set</translation></message>
  <message id="basic.error.92"><translation>For loop not initialized</translation></message>
  <message id="basic.error.93"><translation>Invalid pattern string</translation></message>
  <message id="basic.error.94"><translation>Invalid use of Null</translation></message>
  <message id="basic.error.380"><translation>Invalid property value</translation></message>
  <message id="basic.error.424"><translation>Object required</translation></message>
  <message id="basic.error.432"><translation>There is no file of this name that can be opened</translation></message>
  <message id="basic.error.429"><translation>ActiveX component can't create object</translation></message>
  <message id="basic.error.438"><translation>Object doesn't support this property or method</translation></message>
  <message id="basic.error.440"><translation>Automation error</translation></message>
  <message id="basic.error.445"><translation>Object doesn't support this action</translation></message>
  <message id="basic.error.446"><translation>Object doesn't support named arguments</translation></message>
  <message id="basic.error.448"><translation>Named argument not found</translation></message>
  <message id="basic.error.449"><translation>Argument not optional</translation></message>
  <message id="basic.error.450"><translation>Wrong number of arguments or invalid property assignment</translation></message>
  <message id="basic.error.451"><translation>Property let procedure not defined and property get procedure did not return an object</translation></message>
  <message id="basic.error.457"><translation>This key is already associated with an element of this collection</translation></message>
  <message id="basic.error.458"><translation>Variable uses a type that macros do not support</translation></message>
</context>
<context>
  <name/><!-- The editor. %1 is a module, %2 a line, %3 what is wrong there. -->
  <message id="macros.reference"><translation>Objects of macros</translation></message>
  <message id="macros.reference-intro"><translation>What the program and the language offer to macros. Members of Application and the functions of the language are known everywhere by their names alone. In brackets stands what can be left out. Names to choose by stand at the end: [Effects for bitmaps](&lt;#Effects for bitmaps&gt;), [Textures](&lt;#Textures&gt;), [Hatchings](&lt;#Hatchings&gt;), [PostScript fills](&lt;#PostScript fills&gt;), [Envelopes](&lt;#Envelopes&gt;).</translation></message>
  <message id="macros.reference-read"><translation>(can only be read)</translation></message>
  <message id="macros.reference-constants"><translation>Constants</translation></message>
  <message id="macros.editor"><translation>Macro editor</translation></message>
  <message id="macros.run"><translation>Run</translation></message>
  <message id="macros.stop"><translation>Stop</translation></message>
  <message id="macros.new-module"><translation>New module</translation></message>
  <message id="macros.new-class"><translation>New class</translation></message>
  <message id="macros.remove"><translation>Remove module</translation></message>
  <message id="macros.tree-tip"><translation>Double-click a module to rename it.</translation></message>
  <message id="macros.wants-click"><translation>The macro waits for a click in the drawing. Esc cancels.</translation></message>
  <message id="macros.wants-area"><translation>Drag out an area in the drawing for the macro. Esc cancels.</translation></message>
  <message id="macros.remove-question"><translation>"%1" cannot be brought back. Do you want to remove it?</translation></message>
  <message id="macros.no-name"><translation>A module needs a name of its own, of letters and digits.</translation></message>
  <message id="macros.find"><translation>Find</translation></message>
  <message id="macros.find-next"><translation>Find next</translation></message>
  <message id="macros.not-found"><translation>This text does not occur.</translation></message>
  <message id="macros.no-procedure"><translation>Put the caret into the procedure that you want to run.</translation></message>
  <message id="macros.read-only"><translation>"%1" can only be read: its file is write-protected, or of a newer version.</translation></message>
  <message id="macros.fault"><translation>%1, line %2: %3</translation></message>
</context>
<context>
  <name/><!-- The list of macros -->
  <message id="macros.list"><translation>Macros</translation></message>
  <message id="macros.in"><translation>Macros &amp;in:</translation></message>
  <message id="macros.everywhere"><translation>All open files</translation></message>
  <message id="macros.name"><translation>Macro</translation></message>
  <message id="macros.owner"><translation>In</translation></message>
  <message id="macros.description"><translation>Description</translation></message>
  <message id="macros.run-chosen"><translation>&amp;Run</translation></message>
  <message id="macros.close-list"><translation>&amp;Close</translation></message>
  <message id="macros.edit"><translation>&amp;Edit</translation></message>
  <message id="macros.off"><translation>Switched off: not written here</translation></message>
  <message id="macros.for-all-drawings"><translation>For all drawings</translation></message>
  <message id="macros.files"><translation>Macros</translation></message>
  <message id="macros.run-tip"><translation>Run the macro %1</translation></message>
  <message id="macros.input"><translation>Input</translation></message>
</context>
<context>
  <name/><!-- Which macros may run. %1 is a drawing or a file with macros. -->
  <message id="macros.unavailable"><translation>Macros are switched off for this run of the program.</translation></message>
  <message id="macros.are-off"><translation>The macros of "%1" are switched off, because they were not written here. Under Options, Macros you can choose to be asked about such macros.</translation></message>
  <message id="macros.opened-off"><translation>The macros of "%1" are switched off, because they were not written here.</translation></message>
  <message id="macros.allow"><translation>"%1" contains macros that were not written here. Macros can do all that you can do: change and delete files, and start programs. Run them only if you trust where they come from.&#10;&#10;Do you want to switch these macros on?</translation></message>
</context>
<context>
  <name/><!-- Faults in macros: %1 module, %2 line, %3 what is wrong -->
  <message id="macros.running"><translation>A macro is running. Esc stops it.</translation></message>
  <message id="macros.finished"><translation>The macro has run to its end.</translation></message>
  <message id="macros.stopAnyway"><translation>This macro asks not to be stopped before it is ready. Stop it all the same?</translation></message>
  <message id="macros.stopped"><translation>The macro was stopped. Undo takes back all that it has done.</translation></message>
  <message id="macros.fault-and-place"><translation>%1, %2, line %3: %4&#10;&#10;Do you want to see this line in the editor?</translation></message>
</context>
<context>
  <name/><!-- Files with macros. %1 is the file, %2 the reason. -->
  <message id="macros.no-such"><translation>There is no "%1" among the open macros.</translation></message>
  <message id="macros.no-module"><translation>Name a macro with its module, as in Module1.Main: %1</translation></message>
  <message id="macros.bad-name"><translation>A name cannot hold blanks and signs: %1</translation></message>
  <message id="macros.exists"><translation>"%1" is there already.</translation></message>
  <message id="macros.not-copied"><translation>The macros cannot be copied to "%1". Maybe a file of this name is there already.</translation></message>
  <message id="macros.newer"><translation>"%1" holds macros of a newer version and stays closed.</translation></message>
  <message id="macros.damaged"><translation>Your macros in "%1" cannot be opened, and the file stays as it is. %2&#10;&#10;New macros go into "%3" beside it.</translation></message>
  <message id="macros.not-saved"><translation>The changed macros in "%1" cannot be saved. %2&#10;&#10;Do you want to save them in another place?</translation></message>
  <message id="macros.unreadable"><translation>The macros in "%1" cannot be read. They stay in the file as they are. %2</translation></message>
  <message id="macros.newer-in-drawing"><translation>A newer version of %1 has written the macros in "%2". Here they may not work as they should, and saving may lose a part of them.</translation></message>
  <message id="macros.newer-in-file"><translation>A newer version of %1 has written the macros in the file "%2". Here they may not work as they should, and saving may lose a part of them.</translation></message>
  <message id="macros.newer-title"><translation>Newer macros</translation></message>
  <message id="macros.newer-open"><translation>&amp;Open the macros</translation></message>
  <message id="macros.newer-leave"><translation>&amp;Leave them out</translation></message>
  <message id="macros.newer-keep"><translation>&amp;Keep them closed</translation></message>
  <message id="macros.newer-never"><translation>Always &amp;do this</translation></message>
</context>
<context>
  <name/><!-- The page of the options -->
  <message id="macros.page"><translation>Macros</translation></message>
  <message id="macros.security"><translation>Macros from others</translation></message>
  <message id="macros.level-known"><translation>Disa&amp;ble</translation></message>
  <message id="macros.level-ask"><translation>&amp;Ask before running</translation></message>
  <message id="macros.level-all"><translation>Enable all (not &amp;recommended)</translation></message>
  <message id="macros.trust-installed"><translation>Trust macros that were installed with the &amp;program</translation></message>
  <message id="macros.delay"><translation>Start macros only when they are &amp;needed. Until then, no macro reacts to events.</translation></message>
  <message id="macros.newer-group"><translation>Macros of a newer version</translation></message>
  <message id="macros.drawings-unasked"><translation>In &amp;drawings, do this without asking:</translation></message>
  <message id="macros.files-unasked"><translation>In &amp;files with macros, do this without asking:</translation></message>
  <message id="macros.method-open"><translation>Open the macros</translation></message>
  <message id="macros.method-keep"><translation>Keep them closed</translation></message>
  <message id="macros.method-discard"><translation>Leave them out</translation></message>
</context>
<context>
  <name/><!-- Scripts. %1 is the file. -->
  <message id="script.choose"><translation>Run a script</translation></message>
  <message id="script.files"><translation>Scripts</translation></message>
  <message id="script.compiled"><translation>Compiled by an older program.</translation></message>
  <message id="script.failed"><translation>The script "%1" did not come to its end. %2</translation></message>
  <message id="script.unreadable"><translation>The script "%1" cannot run. %2</translation></message>
  <message id="script.choose-hint"><translation>Here a script tells what it does: the comment in its first lines.</translation></message>
  <message id="script.fault"><translation>Line %1: %2</translation></message>
  <message id="script.in-container"><translation>Finish editing the contents of the frame before you run a script.</translation></message>
  <message id="script.is-running"><translation>Another script is running. Wait for its end.</translation></message>
  <message id="script.run-dropped"><translation>"%1" is a script. Scripts can do all that you can do: change and delete files, and start programs. Run it only if you trust where it comes from.&#10;&#10;Do you want to run it now?</translation></message>
  <message id="script.folder-is-empty"><translation>Put scripts into this folder to run them from here.</translation></message>
  <message id="script.run"><translation>&amp;Run</translation></message>
  <message id="script.run-tip"><translation>Run the chosen script</translation></message>
  <message id="script.open-folder"><translation>&amp;Open folder</translation></message>
</context>
<context>
  <name/><!-- What scripts are told by their tools. %1 is one of the names below, %2 and %3 are numbers. -->
  <message id="script.range"><translation>%1 must be from %2 to %3.</translation></message>
  <message id="script.angle-unit"><translation>The unit of the angle</translation></message>
  <message id="script.unit"><translation>The unit of the length</translation></message>
  <message id="script.sine"><translation>The sine</translation></message>
  <message id="script.filter"><translation>The sum of the attributes</translation></message>
  <message id="script.colour"><translation>A part of a colour</translation></message>
  <message id="script.root"><translation>The number of the root</translation></message>
  <message id="script.logarithm"><translation>Only a number above 0 has a logarithm.</translation></message>
  <message id="script.date"><translation>There is no such date.</translation></message>
  <message id="script.time"><translation>There is no such time.</translation></message>
  <message id="script.hex"><translation>This is no part of a hexadecimal number: %1</translation></message>
  <message id="script.no-search"><translation>Begin a search with FindFirstFile.</translation></message>
  <message id="script.value-type"><translation>A value of this type has no number.</translation></message>
  <message id="script.system-value"><translation>There is no system value %1.</translation></message>
  <message id="script.no-setting"><translation>There is no such setting.</translation></message>
  <message id="script.unsupported"><translation>This cannot be done here.</translation></message>
</context>
<context>
  <name/><!-- What macros are told by the objects of the program -->
  <message id="automation.gone"><translation>What this object stands for is gone.</translation></message>
  <message id="automation.no-drawing"><translation>No drawing is open.</translation></message>
  <message id="automation.drawing-not-open"><translation>No drawing “%1” is open.</translation></message>
  <message id="automation.none"><translation>There is nothing that %1 could mean: the list is empty.</translation></message>
  <message id="automation.only"><translation>%1 can only be %2.</translation></message>
  <message id="automation.no-parameter"><translation>%1 has no setting "%2". It has: %3.</translation></message>
  <message id="automation.no-number"><translation>%1 needs a whole number.</translation></message>
  <message id="automation.values"><translation>%1 needs %2 values.</translation></message>
  <message id="automation.at-least"><translation>%1 must be %2 or more.</translation></message>
  <message id="automation.no-layer"><translation>This page has no layer “%1”.</translation></message>
  <message id="automation.other-model"><translation>The colour has no such part: convert it first.</translation></message>
  <message id="automation.other-fill"><translation>The fill is of another kind.</translation></message>
  <message id="automation.no-arrow"><translation>The colours cannot run like this.</translation></message>
  <message id="automation.no-stop"><translation>The gradient has no colour there any more.</translation></message>
  <message id="automation.end-stop"><translation>The first and the last colour of a gradient stay at its ends.</translation></message>
  <message id="automation.keeps-kind"><translation>A pattern becomes one of another kind by ApplyPatternFill.</translation></message>
  <message id="automation.no-texture"><translation>No texture is called “%1”.</translation></message>
  <message id="automation.no-component"><translation>No component “%1” offers this.</translation></message>
  <message id="automation.no-hatch"><translation>There is no hatching “%1”.</translation></message>
  <message id="automation.only-lines"><translation>These are the only lines of the hatching.</translation></message>
  <message id="automation.scale"><translation>A hatching is scaled by numbers above 0.</translation></message>
  <message id="automation.no-palette"><translation>No palette “%1” is open.</translation></message>
  <message id="automation.palette-kept"><translation>The palette cannot be changed like this.</translation></message>
  <message id="automation.no-vanishing-point"><translation>The sides meet nowhere.</translation></message>
  <message id="automation.opaque"><translation>The object is not transparent.</translation></message>
  <message id="automation.turned-too-far"><translation>These numbers together turn the body too far.</translation></message>
  <message id="automation.no-shade"><translation>Shading with colours needs ShadingColor.</translation></message>
  <message id="automation.not-frozen"><translation>The lens is not frozen.</translation></message>
  <message id="automation.node-apart"><translation>This object lies in no drawing now.</translation></message>
  <message id="automation.unsaved-style"><translation>Settings of your own</translation></message>
  <message id="automation.no-progress"><translation>No progress is shown: call BeginProgress first.</translation></message>
  <message id="automation.no-outline"><translation>There is no outline.</translation></message>
  <message id="automation.enhanced"><translation>Enhanced outlines have no dashes.</translation></message>
  <message id="automation.dashes"><translation>The lengths of dashes and gaps add up to 60 at most.</translation></message>
  <message id="automation.keeps-styles"><translation>Line styles cannot be removed.</translation></message>
  <message id="automation.grid-layer"><translation>Nothing can be drawn on the layer of the grid.</translation></message>
  <message id="automation.unseen-layer"><translation>No page shows what lies on this layer of the master page. MasterPage.CreateLayer makes one that all pages show.</translation></message>
  <message id="automation.too-small"><translation>This is too small to be seen.</translation></message>
  <message id="automation.radius"><translation>A radius can be half of the shorter side at most.</translation></message>
  <message id="automation.not-saved"><translation>"%1" was not saved.</translation></message>
  <message id="automation.not-closed"><translation>"%1" stays open.</translation></message>
  <message id="automation.kept-open"><translation>Another macro keeps the program open.</translation></message>
  <message id="automation.not-quit"><translation>"%1" has changes that are not saved.</translation></message>
  <message id="automation.not-in-event"><translation>A drawing cannot be closed while macros are told of an event.</translation></message>
  <message id="automation.exists"><translation>"%1" is there already.</translation></message>
  <message id="automation.not-readable"><translation>Files of this format cannot be read.</translation></message>
  <message id="automation.no-point"><translation>The points to draw between are missing.</translation></message>
  <message id="macros.step"><translation>Macro</translation></message>
  <message id="automation.no-code-page"><translation>This encoding is unknown.</translation></message>
  <message id="automation.one-version"><translation>The program's own format is written in its present version only.</translation></message>
  <message id="automation.nothing-to-crop"><translation>The part or the size that is wanted of the picture must be told.</translation></message>
  <message id="automation.no-sink"><translation>Nobody listens under this number.</translation></message>
  <message id="automation.no-workspace"><translation>No workspace is called “%1”.</translation></message>
  <message id="automation.no-font"><translation>There is no font “%1”.</translation></message>
  <message id="automation.no-format"><translation>Files of this format cannot be written.</translation></message>
  <message id="automation.not-positive"><translation>%1 must be greater than 0.</translation></message>
  <message id="automation.master-page"><translation>The master page keeps its name.</translation></message>
  <message id="automation.only-page"><translation>This is the only page.</translation></message>
  <message id="automation.layer-exists"><translation>There is a layer “%1” already.</translation></message>
  <message id="automation.no-paper"><translation>No paper is called “%1”.</translation></message>
  <message id="automation.no-colour"><translation>This is no colour.</translation></message>
  <message id="automation.special-layer"><translation>This is a layer that every drawing has.</translation></message>
  <message id="automation.other-drawing"><translation>This belongs to another drawing.</translation></message>
  <message id="automation.sub-paths"><translation>The sides cannot be joined like this.</translation></message>
  <message id="automation.no-text"><translation>There is no text.</translation></message>
  <message id="automation.reserved-field"><translation>The field "%1" belongs to the program.</translation></message>
  <message id="automation.no-field"><translation>There is no data field "%1".</translation></message>
  <message id="automation.field-exists"><translation>There is a data field "%1" already.</translation></message>
  <message id="automation.bad-format"><translation>"%1" is no format for a data field.</translation></message>
  <message id="automation.no-view"><translation>No saved view is called "%1".</translation></message>
  <message id="automation.no-symbol"><translation>No symbol is called "%1".</translation></message>
  <message id="automation.built-in"><translation>"%1" cannot be changed: everybody has it.</translation></message>
  <message id="automation.not-kept"><translation>A value of this type cannot be kept here.</translation></message>
  <message id="automation.no-value"><translation>There is no value "%1".</translation></message>
  <message id="automation.no-shape"><translation>No object is called "%1".</translation></message>
  <message id="automation.nothing-selected"><translation>Nothing is selected.</translation></message>
  <message id="automation.not-selection"><translation>This can be done with a single object alone.</translation></message>
  <message id="automation.only-several"><translation>This needs several objects: a range of them, or the selection.</translation></message>
  <message id="automation.wrong-kind"><translation>This cannot be done with an object of this kind.</translation></message>
  <message id="automation.no-extent"><translation>What has no width or no height cannot be stretched to one.</translation></message>
  <message id="automation.flattens"><translation>This would leave nothing of the object.</translation></message>
  <message id="automation.no-container"><translation>This object cannot hold others.</translation></message>
  <message id="automation.not-inside"><translation>The objects do not lie that deep in one container.</translation></message>
  <message id="automation.not-clones"><translation>Not all of these objects are clones.</translation></message>
  <message id="automation.no-depth"><translation>No bitmap has %1 bits for each pixel.</translation></message>
  <message id="automation.no-style"><translation>There is no style "%1" here. There are: %2.</translation></message>
  <message id="automation.no-plug-in"><translation>No plug-in offers "%1".</translation></message>
  <message id="automation.several-pages"><translation>The objects lie on several pages.</translation></message>
  <message id="automation.no-effect"><translation>The object has no such effect.</translation></message>
  <message id="automation.text-inside"><translation>Text cannot be placed inside this object.</translation></message>
  <message id="automation.read-only"><translation>Patterns of the program cannot be changed.</translation></message>
  <message id="automation.no-pattern"><translation>There is no pattern %1.</translation></message>
  <message id="automation.bad-canvas"><translation>This text describes no pattern.</translation></message>
  <message id="automation.not-opened"><translation>"%1" could not be opened.</translation></message>
</context>
</TS>
