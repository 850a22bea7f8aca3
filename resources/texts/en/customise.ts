<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- Changing menus and bars. The captions of the pages come first. -->
  <message id="customise.bars-page"><translation>Menus and bars</translation></message>
  <message id="customise.keys-page"><translation>Keys</translation></message>
  <message id="customise.bars"><translation>&amp;Menus and bars:</translation></message>
  <message id="customise.commands"><translation>&amp;Commands:</translation></message>
  <message id="customise.filter"><translation>Filter commands</translation></message>
  <message id="customise.up"><translation>&amp;Up</translation></message>
  <message id="customise.down"><translation>&amp;Down</translation></message>
  <message id="customise.gap"><translation>&amp;Separator</translation></message>
  <message id="customise.new"><translation>&amp;New</translation></message>
  <message id="customise.new-tip"><translation>A menu or a toolbar of your own. F2 renames it.</translation></message>
  <message id="customise.unnamed"><translation>My commands</translation></message>
  <message id="customise.list"><translation>(A list that the program fills)</translation></message>
  <message id="customise.remove"><translation>&amp;Remove</translation></message>
  <message id="customise.add"><translation>&amp;Add</translation></message>
  <message id="customise.factory"><translation>Restore de&amp;faults</translation></message>
</context>
<context>
  <name/><!-- The parts of the window that can be changed -->
  <message id="customise.menus"><translation>Menus</translation></message>
  <message id="customise.toolbars"><translation>Toolbars</translation></message>
  <message id="customise.toolbox"><translation>Toolbox</translation></message>
  <message id="customise.property-bars"><translation>Property bars</translation></message>
  <message id="customise.status-bar"><translation>Status bar</translation></message>
  <message id="customise.context-menus"><translation>Context menus</translation></message>
</context>
<context>
  <name/><!-- Keys of commands. %1 are the keys, %2 is the command that had them. -->
  <message id="customise.command"><translation>Command</translation></message>
  <message id="customise.keys"><translation>Keys</translation></message>
  <message id="customise.press"><translation>&amp;Press the new keys:</translation></message>
  <message id="customise.no-keys"><translation>&amp;No keys</translation></message>
  <message id="customise.taken"><translation>%1 no longer starts "%2".</translation></message>
</context>
<context>
  <name/><!-- Menu of the tab of a panel -->
  <message id="panel.close"><translation>Close panel</translation></message>
</context>
<context>
  <name/><!-- Workspaces: the one that is delivered, and a name that cannot be used (%1) -->
  <message id="workspace.standard"><translation>Standard</translation></message>
  <message id="workspace.no-menus"><translation>At least one menu has to stay.</translation></message>
  <message id="workspace.wrong-name"><translation>A menu or a toolbar has a name that cannot be kept. Begin names with a letter, and do not write them in capitals alone.</translation></message>
  <message id="workspace.no-name"><translation>"%1" cannot be the name of a workspace.</translation></message>
  <message id="workspace.is-there"><translation>There is a workspace “%1” already.</translation></message>
</context>
<context>
  <name/><!-- Menu of the tab of a panel -->
  <message id="panel.float-or-dock"><translation>Let the panel float, or dock it again</translation></message>
  <message id="panel.float"><translation>Let panel float</translation></message>
</context>
</TS>
