<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- Rulers and grid -->
  <message id="8902"><extra-name>rulersPage</extra-name><translation>Rulers</translation></message>
  <message id="8903"><extra-name>gridPage</extra-name><translation>Grid</translation></message>
  <message id="ruler.across"><translation>&amp;Horizontal unit:</translation></message>
  <message id="ruler.down"><translation>&amp;Vertical unit:</translation></message>
  <message id="ruler.same"><translation>The &amp;same unit for both</translation></message>
  <message id="ruler.new-unit"><translation>New unit…</translation></message>
  <message id="ruler.new-unit-title"><translation>New unit</translation></message>
  <message id="ruler.new-unit-name"><translation>&amp;Name:</translation></message>
  <message id="ruler.new-unit-abbreviation"><translation>&amp;Abbreviation:</translation></message>
  <message id="ruler.new-unit-length"><translation>&amp;Length:</translation></message>
  <message id="ruler.origin"><translation>&amp;Zero point X, Y:</translation></message>
  <message id="ruler.typical-scale"><translation>S&amp;cale:</translation></message>
  <message id="8911"><extra-name>scaleOfYourOwn</extra-name><translation>Custom</translation></message>
  <message id="ruler.scale"><translation>%1 : %2</translation></message>
  <message id="ruler.scale-step"><translation>Drawing scale</translation></message>
  <message id="ruler.two-units"><translation>Two units are only possible at the scale 1 : 1. Set the drawing to 1 : 1?</translation></message>
  <message id="ruler.resolution"><translation>Resolut&amp;ion X, Y (dpi):</translation></message>
  <message id="ruler.same-dots"><translation>Sa&amp;me</translation></message>
  <message id="ruler.ticks"><translation>&amp;Tick marks per step:</translation></message>
  <message id="ruler.fractions"><translation>Show &amp;fractions</translation></message>
  <message id="ruler.on-paper"><translation>Dra&amp;wing scale:</translation></message>
  <message id="ruler.scale-hint"><translation>Paper : reality. What is drawn keeps its size on paper, and all measures change.</translation></message>
  <message id="ruler.nudge"><translation>&amp;Nudge distance:</translation></message>
  <message id="ruler.super-nudge"><translation>Shift mu&amp;ltiplies by:</translation></message>
  <message id="ruler.micro-nudge"><translation>Alt &amp;divides by:</translation></message>
  <message id="ruler.nudge-result"><translation>= %1</translation></message>
  <message id="ruler.show"><translation>Show the &amp;rulers</translation></message>
  <message id="grid.by-distance"><translation>Spacin&amp;g</translation></message>
  <message id="grid.by-frequency"><translation>Lines per &amp;unit</translation></message>
  <message id="grid.across"><translation>&amp;Horizontal:</translation></message>
  <message id="grid.down"><translation>&amp;Vertical:</translation></message>
  <message id="grid.lines"><translation>&amp;Lines</translation></message>
  <message id="grid.dots"><translation>D&amp;ots</translation></message>
  <message id="grid.show"><translation>&amp;Show the grid</translation></message>
  <message id="grid.snap"><translation>S&amp;nap to the grid</translation></message>
  <message id="guides.one-point"><translation>A guide needs two different points.</translation></message>
  <message id="guides.not-found"><translation>There is no such guide on this page.</translation></message>
  <message id="guides.too-many"><translation>These settings would give more guides than a page can use.</translation></message>
  <message id="guides.preset-step"><translation>Preset guides</translation></message>
  <message id="guides.colour-step"><translation>Colours of guides</translation></message>
  <message id="guides.no-direction"><translation>No such line leads from this place to the selected curve.</translation></message>
</context>
<context>
  <name/><!-- Guides in the options -->
  <message id="30052"><extra-name>guidesPage</extra-name><translation>Guides</translation></message>
  <message id="29655"><extra-name>guideListPage</extra-name><translation>On this page</translation></message>
  <message id="guides.preset-page"><extra-name>presetGuidesPage</extra-name><translation>Preset guides</translation></message>
  <message id="guides.show"><translation>&amp;Show the guides</translation></message>
  <message id="guides.snap"><translation>S&amp;nap to the guides</translation></message>
  <message id="guides.colour"><translation>&amp;Colour of guides:</translation></message>
  <message id="guides.preset-colour"><translation>Colour of &amp;preset guides:</translation></message>
  <message id="8912"><extra-name>guidesByTwoPoints</extra-name><translation>Two points</translation></message>
  <message id="8913"><extra-name>guidesByAngle</extra-name><translation>A point and an angle</translation></message>
  <message id="8914"><extra-name>guidesHorizontal</extra-name><translation>%1, horizontal</translation></message>
  <message id="8915"><extra-name>guidesVertical</extra-name><translation>%1, vertical</translation></message>
  <message id="8916"><extra-name>guidesSlanted</extra-name><translation>Through %1 at %2</translation></message>
  <message id="guides.given-by"><translation>De&amp;fined by:</translation></message>
  <message id="guides.point"><translation>&amp;Point X, Y:</translation></message>
  <message id="guides.angle"><translation>Angl&amp;e:</translation></message>
  <message id="guides.second-point"><translation>Se&amp;cond point X, Y:</translation></message>
  <message id="guides.add"><translation>&amp;Add</translation></message>
  <message id="guides.modify"><translation>C&amp;hange</translation></message>
  <message id="guides.remove"><translation>&amp;Delete</translation></message>
  <message id="guides.remove-kind"><translation>Delete this &amp;kind</translation></message>
  <message id="guides.remove-all"><translation>Delete a&amp;ll</translation></message>
  <message id="guides.layouts"><translation>P&amp;resets</translation></message>
  <message id="guides.inch-margin"><translation>Margins of an &amp;inch or 25 mm</translation></message>
  <message id="guides.bleed-area"><translation>&amp;Bleed</translation></message>
  <message id="guides.page-border"><translation>Page &amp;edges</translation></message>
  <message id="guides.printable-area"><translation>&amp;Printable area</translation></message>
  <message id="guides.three-columns"><translation>&amp;Three columns</translation></message>
  <message id="guides.basic-grid"><translation>Basic gri&amp;d</translation></message>
  <message id="guides.upper-left-grid"><translation>Basic grid, upper left &amp;quarter</translation></message>
  <message id="guides.own"><translation>Cust&amp;om</translation></message>
  <message id="guides.margins"><translation>&amp;Margins</translation></message>
  <message id="guides.top-bottom"><translation>Above, belo&amp;w:</translation></message>
  <message id="guides.left-right"><translation>&amp;Left, right:</translation></message>
  <message id="guides.mirrored"><translation>The &amp;same on both sides</translation></message>
  <message id="guides.columns"><translation>&amp;Columns</translation></message>
  <message id="guides.count-gap"><translation>&amp;Number, gap:</translation></message>
  <message id="guides.grid"><translation>Grid o&amp;f lines</translation></message>
  <message id="guides.grid-steps"><translation>Horizont&amp;al, vertical:</translation></message>
</context>
<context>
  <name/><!-- Snapping in the options -->
  <message id="31683"><extra-name>snappingPage</extra-name><translation>Snapping</translation></message>
  <message id="snapping.objects"><translation>Snap to &amp;objects</translation></message>
  <message id="snapping.radius"><translation>&amp;Distance:</translation></message>
  <message id="31441"><extra-name>snapsFromNear</extra-name><translation>Short (5 pixels)</translation></message>
  <message id="31442"><extra-name>snapsFromMiddle</extra-name><translation>Medium (10 pixels)</translation></message>
  <message id="31443"><extra-name>snapsFromFar</extra-name><translation>Long (15 pixels)</translation></message>
  <message id="snapping.mark"><translation>&amp;Mark snap points</translation></message>
  <message id="snapping.name"><translation>Show their &amp;names</translation></message>
  <message id="snapping.kinds"><translation>Snap points</translation></message>
  <message id="snapping.key"><extra-name>snapKeyColumn</extra-name><translation>Key</translation></message>
  <message id="snapping.all"><translation>&amp;Select all</translation></message>
  <message id="snapping.none"><translation>Select n&amp;one</translation></message>
  <message id="31701"><extra-name>snapBaseline</extra-name><translation>Text baseline</translation></message>
  <message id="31699"><extra-name>snapNothing</extra-name><translation>No snapping</translation></message>
</context>
<context>
  <name/><!-- Dynamic guides in the options -->
  <message id="31905"><extra-name>dynamicGuidesPage</extra-name><translation>Dynamic guides</translation></message>
  <message id="dynamic.on"><translation>S&amp;how dynamic guides</translation></message>
  <message id="dynamic.extend"><translation>E&amp;xtend lines of objects</translation></message>
  <message id="dynamic.parallel"><translation>&amp;Parallel to lines of objects</translation></message>
  <message id="dynamic.angle-tip"><translation>Show an&amp;gle</translation></message>
  <message id="dynamic.distance-tip"><translation>Show &amp;distance</translation></message>
  <message id="dynamic.ticks"><translation>&amp;Tick marks every:</translation></message>
  <message id="dynamic.spacing"><translation>Spacing of tick marks</translation></message>
  <message id="dynamic.angle"><translation>A&amp;ngle:</translation></message>
  <message id="dynamic.angles"><translation>Angles</translation></message>
</context>
<context>
  <name/><!-- Zooming in the options -->
  <message id="zoom.page"><extra-name>zoomPage</extra-name><translation>Zoom and hand</translation></message>
  <message id="zoom.right-button"><translation>The right button zooms &amp;out with the zoom tool</translation></message>
  <message id="zoom.pan-right-button"><translation>The right button zooms out with the &amp;hand</translation></message>
  <message id="zoom.true-size"><translation>Show things in &amp;true size at 100 %</translation></message>
  <message id="zoom.calibrate"><translation>&amp;Calibrate screen…</translation></message>
  <message id="calibrate.title"><translation>Calibrate screen</translation></message>
  <message id="calibrate.explanation"><translation>Hold a ruler against the screen and change the resolution until both agree.</translation></message>
  <message id="calibrate.across"><translation>&amp;Horizontal resolution (dpi):</translation></message>
  <message id="calibrate.down"><translation>&amp;Vertical resolution (dpi):</translation></message>
</context>
</TS>
