<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- The panels about the selection -->
  <message id="outline.title"><translation>Outline</translation></message>
  <message id="31142"><extra-name>selectionDetails</extra-name><translation>Details</translation></message>
  <message id="properties.width"><translation>Width:</translation></message>
  <message id="properties.geometry"><translation>Position and size</translation></message>
  <message id="properties.object"><translation>Object</translation></message>
  <message id="properties.selected"><translation>Selected:</translation></message>
  <message id="properties.corners"><translation>Corners:</translation></message>
  <message id="properties.ends"><translation>Ends:</translation></message>
  <message id="properties.line-start"><extra-name>beginOfLine</extra-name><translation>Line start:</translation></message>
  <message id="properties.line-end"><extra-name>finishOfLine</extra-name><translation>Line end:</translation></message>
  <message id="properties.reference"><extra-name>referenceOfPlace</extra-name><translation>Measured at:</translation></message>
  <message id="properties.more"><extra-name>moreSettings</extra-name><translation>More:</translation></message>
  <message id="curve.first-node"><extra-name>beginOfCurve</extra-name><translation>First node:</translation></message>
  <message id="curve.last-node"><extra-name>endOfCurve</extra-name><translation>Last node:</translation></message>
  <message id="curve.nodes"><extra-name>nodesOfCurve</extra-name><translation>Nodes:</translation></message>
  <message id="29648"><extra-name>nodesInSubpaths</extra-name><translation>%1 in %2 subpaths</translation></message>
  <message id="connector.form"><extra-name>formOfConnector</extra-name><translation>Form:</translation></message>
  <message id="mesh.grid"><extra-name>gridOfMesh</extra-name><translation>Mesh:</translation></message>
  <message id="guide.place"><extra-name>keepPlace</extra-name><translation>Place:</translation></message>
  <message id="container.title"><translation>Container</translation></message>
  <message id="container.contents"><translation>Contents:</translation></message>
  <message id="31952"><extra-name>locked</extra-name><translation>Locked:</translation></message>
  <message id="29526"><extra-name>webPageTitle</extra-name><translation>Web page</translation></message>
  <message id="web-page.title"><extra-name>webTitle</extra-name><translation>Title:</translation></message>
  <message id="web-page.file"><extra-name>webFile</extra-name><translation>File name:</translation></message>
  <message id="web-page.step"><extra-name>webPageStep</extra-name><translation>Web page information</translation></message>
  <message id="31187"><extra-name>webTitleTip</extra-name><translation>The name of this page, which browsers show on its tab</translation></message>
  <message id="31188"><extra-name>webFileTip</extra-name><translation>The file that this page becomes when the drawing is published on the web</translation></message>
  <message id="31189"><extra-name>webEntriesTip</extra-name><translation>What the page tells search engines about itself</translation></message>
  <message id="29220"><extra-name>webEntryName</extra-name><translation>Name</translation></message>
  <message id="30509"><extra-name>webEntryContent</extra-name><translation>Content</translation></message>
  <message id="30517"><extra-name>usualWebEntries</extra-name><translation>description,keywords,author</translation></message>
  <message id="properties.kind"><extra-name>kindOfValue</extra-name><translation>Type:</translation></message>
  <message id="properties.lines"><extra-name>linesOfEnvelope</extra-name><translation>Lines:</translation></message>
  <message id="properties.bitmap-size"><extra-name>sizeOfBitmap</extra-name><translation>Size:</translation></message>
  <message id="29638"><extra-name>pixelsOfBitmap</extra-name><translation>%1 × %2 pixels</translation></message>
  <message id="properties.bitmap-kind"><extra-name>kindOfBitmap</extra-name><translation>Colours:</translation></message>
  <message id="29641"><extra-name>bitsOfBitmap</extra-name><translation>%1, %2 bits</translation></message>
  <message id="29646"><extra-name>coloursOfBitmap</extra-name><translation>%1, %2 colours</translation></message>
  <message id="properties.bitmap-resolution"><extra-name>resolutionOfBitmap</extra-name><translation>Resolution:</translation></message>
  <message id="properties.bitmap-work"><extra-name>workOnBitmap</extra-name><translation>Edit:</translation></message>
  <message id="properties.text-look"><extra-name>lookOfLetters</extra-name><translation>Emphasis:</translation></message>
  <message id="properties.text-height"><extra-name>heightOfLetters</extra-name><translation>Position:</translation></message>
  <message id="properties.text-alignment"><extra-name>alignmentOfText</extra-name><translation>Alignment:</translation></message>
  <message id="properties.text-frame"><extra-name>frameOfText</extra-name><translation>Text frame</translation></message>
  <message id="properties.text-place"><extra-name>placeInFrame</extra-name><translation>In the frame:</translation></message>
  <message id="properties.text-paragraphs"><extra-name>paragraphsOfText</extra-name><translation>Paragraphs:</translation></message>
  <message id="properties.text-curve"><extra-name>textOnCurve</extra-name><translation>Text on path</translation></message>
  <message id="properties.text-wrap"><extra-name>textWrapTitle</extra-name><translation>Text wrap</translation></message>
  <message id="properties.text-wrap-distance"><extra-name>distanceOfWrap</extra-name><translation>Distance:</translation></message>
</context>
</TS>
