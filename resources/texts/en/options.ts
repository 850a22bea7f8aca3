<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- The options. The groups of their tree come first, then the pages. -->
  <message id="options.title"><translation>Options</translation></message>
  <message id="29493"><extra-name>optionsOfProgram</extra-name><translation>Program</translation></message>
  <message id="29494"><extra-name>optionsOfDrawing</extra-name><translation>Drawing</translation></message>
  <message id="29495"><extra-name>optionsOfAllPrograms</extra-name><translation>All programs</translation></message>
  <message id="29504"><extra-name>menusAndBarsPage</extra-name><translation>Menus and bars</translation></message>
  <message id="29503"><extra-name>toolboxPage</extra-name><translation>Toolbox</translation></message>
  <message id="toolbox.flyouts"><translation>&amp;Tools that are alike share a button</translation></message>
  <message id="31327"><extra-name>keysPage</extra-name><translation>Keys</translation></message>
  <message id="29496"><extra-name>generalPage</extra-name><translation>General</translation></message>
  <message id="29497"><extra-name>displayPage</extra-name><translation>Display</translation></message>
  <message id="29498"><extra-name>editingPage</extra-name><translation>Editing</translation></message>
  <message id="29499"><extra-name>warningsPage</extra-name><translation>Warnings</translation></message>
  <message id="29500"><extra-name>backupPage</extra-name><translation>Backup copies</translation></message>
  <message id="options.text"><extra-name>textOptionsPage</extra-name><translation>Text</translation></message>
  <message id="29505"><extra-name>paragraphOptionsPage</extra-name><translation>Paragraphs</translation></message>
  <message id="29506"><extra-name>fontsOptionsPage</extra-name><translation>Fonts</translation></message>
  <message id="options.saving"><extra-name>savingPage</extra-name><translation>Saving</translation></message>
</context>
<context>
  <name/><!-- How the program starts and behaves -->
  <message id="general.start"><translation>At the &amp;start:</translation></message>
  <message id="29077"><extra-name>startWithWelcome</extra-name><translation>Show the welcome window</translation></message>
  <message id="29078"><extra-name>startWithNewDrawing</extra-name><translation>Begin a new drawing</translation></message>
  <message id="29079"><extra-name>startWithOpening</extra-name><translation>Choose a drawing to open</translation></message>
  <message id="29080"><extra-name>startWithLastDrawing</extra-name><translation>Open the last drawing</translation></message>
  <message id="29081"><extra-name>startWithTemplate</extra-name><translation>Begin with a template</translation></message>
  <message id="29083"><extra-name>startWithNothing</extra-name><translation>Open nothing</translation></message>
  <message id="general.undo-levels"><translation>Steps that can be &amp;undone:</translation></message>
  <message id="general.resolution"><translation>&amp;Resolution for rendered parts (dpi):</translation></message>
  <message id="general.overprints"><translation>Show over&amp;prints</translation></message>
  <message id="general.positions"><translation>&amp;Windows open where they were last</translation></message>
  <message id="general.sounds"><translation>Play soun&amp;ds</translation></message>
</context>
<context>
  <name/><!-- How drawings appear -->
  <message id="display.auto-pan"><translation>&amp;Move the view along when the pointer reaches its edge</translation></message>
  <message id="display.manual"><translation>Show changes only when asked to &amp;refresh</translation></message>
  <message id="display.selection"><translation>Show selection &amp;handles while a drawing tool is active</translation></message>
  <message id="display.nodes"><translation>Drawing tools also move &amp;nodes</translation></message>
  <message id="display.outlines"><translation>Draw the &amp;outlines of selected objects</translation></message>
  <message id="display.tool-tips"><translation>Show &amp;tips at the pointer</translation></message>
  <message id="display.steps"><translation>&amp;Steps of gradients on the screen:</translation></message>
  <message id="display.page-border"><translation>Show the page &amp;border in the full-screen preview</translation></message>
  <message id="display.preview"><translation>Full-screen preview:</translation></message>
  <message id="display.preview-normal"><translation>No&amp;rmal quality</translation></message>
  <message id="display.preview-enhanced"><translation>&amp;Enhanced quality</translation></message>
</context>
<context>
  <name/><!-- How exactly things are drawn -->
  <message id="editing.precision"><translation>&amp;Decimal places:</translation></message>
  <message id="editing.constrain"><translation>&amp;Steps of constrained angles (°):</translation></message>
  <message id="editing.mitre"><translation>&amp;Mitre limit (°):</translation></message>
  <message id="editing.centred"><translation>&amp;Centre what is placed in a container</translation></message>
</context>
<context>
  <name/><!-- Warnings -->
  <message id="warnings.list"><translation>Warnings</translation></message>
  <message id="warnings.shown"><extra-name>warningsShown</extra-name><translation>Shown</translation></message>
  <message id="31124"><extra-name>warnOfCmykBitmaps</extra-name><translation>When a bitmap is converted to CMYK</translation></message>
  <message id="31534"><extra-name>askForFormatsOfPastedText</extra-name><translation>Which formats pasted text keeps</translation></message>
  <message id="31129"><extra-name>warnOfLostPages</extra-name><translation>When a file can hold only one page</translation></message>
</context>
<context>
  <name/><!-- Copies of changed drawings -->
  <message id="backup.on"><translation>&amp;Copy changed drawings every</translation></message>
  <message id="backup.minutes"><translation>Minutes between copies</translation></message>
  <message id="backup.unit"><translation>minutes</translation></message>
  <message id="backup.own-folder"><translation>Keep copies in the program’s &amp;own folder</translation></message>
  <message id="backup.chosen-folder"><translation>Keep copies in this &amp;folder:</translation></message>
  <message id="backup.folder"><translation>Folder for copies</translation></message>
  <message id="backup.former"><translation>When a drawing is &amp;saved, keep the file as it was before (.bak)</translation></message>
  <message id="backup.browse"><translation>&amp;Browse…</translation></message>
  <message id="31473"><extra-name>chooseBackupFolder</extra-name><translation>Folder for backup copies</translation></message>
  <message id="31476"><extra-name>backupFolderIsNoPath</extra-name><translation>Choose the folder for backup copies, or enter its whole path.</translation></message>
  <message id="31470"><extra-name>makeBackupFolder</extra-name><translation>There is no folder “%1”. Make it?</translation></message>
  <message id="backup.unusable"><extra-name>backupFolderIsUnusable</extra-name><translation>Backup copies can’t be kept in “%1”: %2</translation></message>
</context>
<context>
  <name/><!-- Text -->
  <message id="text-options.on-screen"><translation>&amp;Edit text in the drawing</translation></message>
  <message id="text-options.drag"><translation>&amp;Drag selected text</translation></message>
  <message id="text-options.handles"><translation>Show &amp;handles while text is edited</translation></message>
  <message id="text-options.unit"><translation>&amp;Unit of font sizes:</translation></message>
  <message id="text-options.increment"><translation>Step of font si&amp;zes (pt):</translation></message>
  <message id="text-options.marks"><translation>Marks</translation></message>
  <message id="text-options.marks-shown"><extra-name>marksShown</extra-name><translation>Signs for what can’t be seen</translation></message>
  <message id="text-options.paragraphs"><extra-name>markParagraphEnds</extra-name><translation>Ends of paragraphs</translation></message>
  <message id="text-options.lines"><extra-name>markLineBreaks</extra-name><translation>Line breaks</translation></message>
  <message id="text-options.tabs"><extra-name>markTabs</extra-name><translation>Tabs</translation></message>
  <message id="text-options.spaces"><extra-name>markSpaces</extra-name><translation>Spaces</translation></message>
  <message id="text-options.hyphens"><extra-name>markHyphens</extra-name><translation>Optional hyphens</translation></message>
  <message id="text-options.hard-spaces"><extra-name>markHardSpaces</extra-name><translation>Non-breaking spaces</translation></message>
  <message id="text-options.thin-spaces"><extra-name>markThinSpaces</extra-name><translation>Narrow spaces</translation></message>
  <message id="text-options.columns"><extra-name>markColumnBreaks</extra-name><translation>Column breaks</translation></message>
  <message id="paragraph-options.frames"><translation>Show text &amp;frames</translation></message>
  <message id="paragraph-options.links"><translation>Show how frames are &amp;linked</translation></message>
  <message id="paragraph-options.growing"><translation>Frames &amp;grow and shrink with their text</translation></message>
  <message id="paragraph-options.range"><translation>Formats for a &amp;chosen frame apply to:</translation></message>
  <message id="paragraph-options.this"><extra-name>formatsThisFrame</extra-name><translation>This frame</translation></message>
  <message id="paragraph-options.onwards"><extra-name>formatsFollowingFrames</extra-name><translation>This frame and those after it</translation></message>
  <message id="paragraph-options.all"><extra-name>formatsAllFrames</extra-name><translation>All linked frames</translation></message>
  <message id="fonts-options.samples"><translation>Show &amp;samples in the list of fonts</translation></message>
</context>
<context>
  <name/><!-- The drawing -->
  <message id="drawing-options.quality"><translation>&amp;Quality of the view:</translation></message>
  <message id="drawing-options.fills-open"><translation>&amp;Fill open curves</translation></message>
  <message id="drawing-options.inflates"><translation>&amp;Enlarge bitmaps when effects need room</translation></message>
  <message id="defaults.keep"><translation>&amp;New drawings begin with these settings of this drawing:</translation></message>
  <message id="defaults.window"><translation>&amp;View and effects</translation></message>
  <message id="defaults.pages"><translation>&amp;Page</translation></message>
  <message id="defaults.rulers"><translation>&amp;Grid and rulers</translation></message>
  <message id="defaults.guides"><translation>G&amp;uides</translation></message>
  <message id="defaults.styles"><translation>&amp;Styles</translation></message>
  <message id="defaults.saving"><translation>&amp;Saving</translation></message>
</context>
<context>
  <name/><!-- Paper, layout and labels -->
  <message id="options.page"><extra-name>pageMarksPage</extra-name><translation>Page</translation></message>
  <message id="29451"><extra-name>paperPage</extra-name><translation>Size</translation></message>
  <message id="29530"><extra-name>pageLayoutPage</extra-name><translation>Layout</translation></message>
  <message id="29531"><extra-name>labelsPage</extra-name><translation>Labels</translation></message>
  <message id="29532"><extra-name>backgroundPage</extra-name><translation>Background</translation></message>
  <message id="page-marks.border"><translation>Show the &amp;edge of the page</translation></message>
  <message id="page-marks.printable"><translation>Show the area that can be &amp;printed</translation></message>
  <message id="page-marks.bleed"><translation>Show the &amp;bleed</translation></message>
  <message id="paper.save"><translation>&amp;Save size…</translation></message>
  <message id="paper.rename"><translation>Re&amp;name…</translation></message>
  <message id="paper.remove"><translation>&amp;Delete</translation></message>
  <message id="paper.from-printer"><translation>As in the printe&amp;r</translation></message>
  <message id="paper.name"><translation>Paper size</translation></message>
  <message id="9011"><extra-name>replacePaper</extra-name><translation>There is a paper “%1” already. Replace it?</translation></message>
  <message id="9013"><extra-name>printerHasNoUsualPaper</extra-name><translation>The printer doesn’t tell which paper it has.</translation></message>
  <message id="page-layout.layout"><translation>&amp;Layout of printed sheets:</translation></message>
  <message id="labels.on"><translation>Print the pages as &amp;labels</translation></message>
  <message id="labels.sheet"><translation>&amp;Sheet:</translation></message>
  <message id="labels.columns"><translation>&amp;Columns:</translation></message>
  <message id="labels.rows"><translation>&amp;Rows:</translation></message>
  <message id="labels.gap-across"><translation>Gap &amp;between columns:</translation></message>
  <message id="labels.gap-down"><translation>&amp;Gap between rows:</translation></message>
  <message id="labels.sheet-name"><extra-name>sheetOfLabels</extra-name><translation>%1, %2 labels, %3 × %4</translation></message>
  <message id="labels.own"><extra-name>ownSheetOfLabels</extra-name><translation>Own</translation></message>
</context>
</TS>
