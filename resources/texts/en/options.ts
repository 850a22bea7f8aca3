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
  <message id="start-with.tutorial"><extra-name>startWithTutorial</extra-name><translation>Learn step by step</translation></message>
  <message id="start-with.news"><extra-name>startWithNews</extra-name><translation>Show what is new</translation></message>
  <message id="start-with.web-page"><extra-name>startWithWebPage</extra-name><translation>Open the product website</translation></message>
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
  <message id="display.smooth"><translation>Smooth bitma&amp;ps</translation></message>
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
  <message id="editing.facets"><translation>&amp;Facets of extrusions:</translation></message>
  <message id="editing.keep-facets"><translation>&amp;Keep the size of facets with the drawing</translation></message>
  <message id="editing.centred"><translation>&amp;Centre what is placed in a container</translation></message>
</context>
<context>
  <name/><!-- Warnings -->
  <message id="warnings.list"><translation>Warnings</translation></message>
  <message id="warnings.shown"><extra-name>warningsShown</extra-name><translation>Shown</translation></message>
  <message id="warnings.unknownObjects"><translation>When an object of a newer version is unlocked</translation></message>
  <message id="31124"><extra-name>warnOfCmykBitmaps</extra-name><translation>When a bitmap is converted to CMYK</translation></message>
  <message id="31126"><extra-name>warnOfLensesOnInks</extra-name><translation>When a lens lies on spot colours</translation></message>
  <message id="31534"><extra-name>askForFormatsOfPastedText</extra-name><translation>Which formats pasted and imported text keeps</translation></message>
  <message id="31129"><extra-name>warnOfLostPages</extra-name><translation>When a file can hold only one page</translation></message>
</context>
<context>
  <name/><!-- Copies of changed drawings -->
  <message id="backup.on"><translation>&amp;Copy changed drawings every</translation></message>
  <message id="backup.minutes"><translation>Minutes between copies</translation></message>
  <message id="backup.unit"><translation>minutes (60 at most)</translation></message>
  <message id="31469"><extra-name>neverCopied</extra-name><translation>never</translation></message>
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
  <message id="text-options.keyboard"><translation>Switch the &amp;keyboard to the language of the text</translation></message>
  <message id="text-options.unit"><translation>&amp;Unit of font sizes:</translation></message>
  <message id="text-options.increment"><translation>Step of font si&amp;zes (pt):</translation></message>
  <message id="text-options.letters-shown"><translation>Most &amp;letters drawn while they are dragged:</translation></message>
  <message id="text-options.fewest-letters"><translation>&amp;Fewest letters of a line beside an object:</translation></message>
  <message id="text-options.marks"><translation>Marks</translation></message>
  <message id="text-options.marks-shown"><extra-name>marksShown</extra-name><translation>Signs for what can’t be seen</translation></message>
  <message id="text-options.paragraphs"><extra-name>markParagraphEnds</extra-name><translation>Ends of paragraphs</translation></message>
  <message id="text-options.lines"><extra-name>markLineBreaks</extra-name><translation>Line breaks</translation></message>
  <message id="text-options.tabs"><extra-name>markTabs</extra-name><translation>Tabs</translation></message>
  <message id="text-options.spaces"><extra-name>markSpaces</extra-name><translation>Spaces</translation></message>
  <message id="text-options.hyphens"><extra-name>markHyphens</extra-name><translation>Optional hyphens</translation></message>
  <message id="text-options.hard-spaces"><extra-name>markHardSpaces</extra-name><translation>Non-breaking spaces</translation></message>
  <message id="text-options.thin-spaces"><extra-name>markThinSpaces</extra-name><translation>Narrow spaces</translation></message>
  <message id="text-options.en-spaces"><extra-name>markEnSpaces</extra-name><translation>En spaces</translation></message>
  <message id="text-options.em-spaces"><extra-name>markEmSpaces</extra-name><translation>Em spaces</translation></message>
  <message id="text-options.columns"><extra-name>markColumnBreaks</extra-name><translation>Column breaks</translation></message>
  <message id="paragraph-options.frames"><translation>Show text &amp;frames</translation></message>
  <message id="paragraph-options.links"><translation>Show how frames are &amp;linked</translation></message>
  <message id="paragraph-options.growing"><translation>Frames &amp;grow and shrink with their text</translation></message>
  <message id="paragraph-options.for-web"><translation>Make new framed text &amp;web-compatible</translation></message>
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
  <message id="defaults.web"><translation>&amp;Web pages</translation></message>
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
  <message id="paper.fit"><translation>Fit to &amp;contents</translation></message>
  <message id="paper.name"><extra-name>savePaper</extra-name><translation>Paper size</translation></message>
  <message id="9008"><extra-name>deletePaper</extra-name><translation>Delete the paper “%1”?</translation></message>
  <message id="9011"><extra-name>replacePaper</extra-name><translation>There is a paper “%1” already. Replace it?</translation></message>
  <message id="9013"><extra-name>printerHasNoUsualPaper</extra-name><translation>The printer doesn’t tell which paper it has.</translation></message>
  <message id="page-layout.layout"><translation>&amp;Layout of printed sheets:</translation></message>
  <message id="page-layout.size"><translation>Page:</translation></message>
  <message id="page-layout.sides"><extra-name>sidesOfPage</extra-name><translation>%1 × %2</translation></message>
  <message id="page-layout.about-0"><translation>Each page is printed on a sheet of its own.</translation></message>
  <message id="page-layout.about-1"><translation>A left and a right page lie beside each other on a sheet, as in an open book.</translation></message>
  <message id="page-layout.about-2"><translation>Two pages lie on each side of a sheet. Printed on both sides and folded once, the sheets become a booklet.</translation></message>
  <message id="page-layout.about-3"><translation>Two pages lie on a sheet, which is folded at the top.</translation></message>
  <message id="page-layout.about-4"><translation>Four pages lie on a sheet, which is folded twice. The card opens at the side.</translation></message>
  <message id="page-layout.about-5"><translation>Four pages lie on a sheet, which is folded twice. The card opens at the bottom.</translation></message>
  <message id="paper.normal"><translation>&amp;Normal paper</translation></message>
  <message id="paper.labels"><translation>Labe&amp;ls</translation></message>
  <message id="paper.unit"><translation>Unit</translation></message>
  <message id="paper.resolution"><translation>Resol&amp;ution (dpi):</translation></message>
  <message id="paper.preview"><translation>Preview</translation></message>
</context>
<context>
  <name/><!-- Memory for bitmaps -->
  <message id="29501"><extra-name>memoryPage</extra-name><translation>Memory</translation></message>
  <message id="memory.percent"><translation>Bitmaps use &amp;up to (%):</translation></message>
  <message id="memory.used"><extra-name>memoryUsed</extra-name><translation>%1 MB of %2 MB</translation></message>
  <message id="memory.first"><translation>&amp;First disk for the rest:</translation></message>
  <message id="memory.second"><translation>&amp;Second disk:</translation></message>
  <message id="30538"><extra-name>freeOnDisk</extra-name><translation>%1 (%2 MB free)</translation></message>
  <message id="memory.hint"><translation>Holds for bitmaps that are opened from now on.</translation></message>
</context>
<context>
  <name/><!-- Workspaces, tools and files -->
  <message id="workspaces.list"><translation>&amp;Workspaces:</translation></message>
  <message id="workspaces.add"><translation>&amp;New…</translation></message>
  <message id="workspaces.remove"><translation>&amp;Delete</translation></message>
  <message id="workspaces.hint"><translation>A workspace holds menus, toolbars, shortcuts and the places of panels. The selected one is used.</translation></message>
  <message id="workspaces.new"><extra-name>newWorkspace</extra-name><translation>New workspace</translation></message>
  <message id="workspaces.delete"><extra-name>deleteWorkspace</extra-name><translation>Delete the workspace “%1”?</translation></message>
  <message id="pick-options.page"><extra-name>pickToolPage</extra-name><translation>Pick tool</translation></message>
  <message id="pick-options.unfilled"><translation>A click &amp;inside selects objects without a fill</translation></message>
  <message id="pick-options.moving"><translation>Show objects while they are &amp;moved</translation></message>
  <message id="pick-options.crosshairs"><translation>&amp;Crosshair pointer across the whole view</translation></message>
  <message id="pick-options.keys"><translation>Modifier keys</translation></message>
  <message id="pick-options.control"><translation>C&amp;trl constrains, Shift draws from the centre</translation></message>
  <message id="pick-options.shift"><translation>&amp;Shift constrains, Ctrl draws from the centre</translation></message>
  <message id="29536"><extra-name>formatsPage</extra-name><translation>File formats</translation></message>
  <message id="formats.list"><translation>File formats</translation></message>
  <message id="formats.hint"><translation>Dialogs for files offer the formats that are ticked.</translation></message>
  <message id="29502"><extra-name>pluginPage</extra-name><translation>Plug-ins</translation></message>
  <message id="plug-ins.list"><translation>Plug-ins</translation></message>
  <message id="plug-ins.hint"><translation>Plug-ins that are ticked start with the program. Changes hold from the next start on.</translation></message>
  <message id="29537"><extra-name>associationsPage</extra-name><translation>File associations</translation></message>
  <message id="associations.hint"><extra-name>associationsHint</extra-name><translation>A double click on the desktop opens the files that are ticked with this program.</translation></message>
  <message id="associations.drawings"><extra-name>openOwnDrawings</extra-name><translation>Pelitrex drawings (*.plx)</translation></message>
  <message id="associations.svg"><extra-name>openSvgDrawings</extra-name><translation>SVG drawings (*.svg)</translation></message>
  <message id="associations.dxf"><extra-name>openDxfDrawings</extra-name><translation>DXF drawings (*.dxf)</translation></message>
  <message id="printing-options.page"><extra-name>printingPage</extra-name><translation>Printing</translation></message>
  <message id="printing-options.background"><translation>Open, save and print in the &amp;background</translation></message>
</context>
<context>
  <name/><!-- The drawing as a web page -->
  <message id="28765"><extra-name>webLayoutPage</extra-name><translation>Web pages</translation></message>
  <message id="29533"><extra-name>webImagesPage</extra-name><translation>Images</translation></message>
  <message id="web-options.text"><extra-name>webTextPage</extra-name><translation>Text</translation></message>
  <message id="29534"><extra-name>webColoursPage</extra-name><translation>Links</translation></message>
  <message id="web-options.tolerance"><translation>&amp;Position tolerance (pixels):</translation></message>
  <message id="web-options.image-space"><translation>White space that &amp;splits images (pixels):</translation></message>
  <message id="web-options.space"><translation>White space between &amp;objects (pixels):</translation></message>
  <message id="web-options.jpeg"><translation>&amp;JPEG</translation></message>
  <message id="web-options.gif"><translation>&amp;GIF</translation></message>
  <message id="web-options.png"><translation>&amp;PNG</translation></message>
  <message id="web-options.smooth"><translation>S&amp;mooth edges</translation></message>
  <message id="web-options.distinct"><translation>Keep &amp;bitmaps as files of their own</translation></message>
  <message id="web-options.resampled"><translation>&amp;Resample them to their size on the page</translation></message>
  <message id="web-options.map-in-page"><translation>Image map in the p&amp;age</translation></message>
  <message id="web-options.map-on-server"><translation>Image map on the &amp;server</translation></message>
  <message id="web-options.cern"><translation>&amp;CERN</translation></message>
  <message id="web-options.ncsa"><translation>&amp;NCSA</translation></message>
  <message id="web-options.as-text"><translation>Export text as &amp;text</translation></message>
  <message id="web-options.as-graphics"><translation>Export text as &amp;images</translation></message>
  <message id="web-options.underlined"><translation>&amp;Underline links</translation></message>
  <message id="web-options.normal"><translation>Colour of &amp;links:</translation></message>
  <message id="web-options.active"><translation>Colour of the &amp;active link:</translation></message>
  <message id="web-options.visited"><translation>Colour of &amp;visited links:</translation></message>
</context>
</TS>
