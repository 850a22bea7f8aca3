<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- FTP sites. %1 is a server or a name -->
  <message id="site.place"><translation>FTP sites</translation></message>
  <message id="site.kind"><translation>FTP Link</translation></message>
  <message id="site.none"><translation>No FTP sites yet. Enter the address of a server above, such as ftp.example.org, or choose "Connect to site…" in the menu.</translation></message>
  <message id="site.connect"><translation>Connect to site…</translation></message>
  <message id="site.connect-title"><translation>Connect to FTP site</translation></message>
  <message id="site.address"><translation>&amp;Address:</translation></message>
  <message id="site.anonymous"><translation>Log in a&amp;nonymously</translation></message>
  <message id="site.no-address"><translation>Please enter the address of an FTP server, such as ftp.example.org.</translation></message>
  <message id="site.login-title"><translation>Log in</translation></message>
  <message id="site.login-to"><translation>User name and password for "%1":</translation></message>
  <message id="site.user"><translation>&amp;User name:</translation></message>
  <message id="site.password"><translation>&amp;Password:</translation></message>
  <message id="site.about-password"><translation>The password is forgotten when you close the program.</translation></message>
  <message id="site.no-user"><translation>Please enter your user name, or log in anonymously.</translation></message>
  <message id="site.plain"><translation>"%1" offers no encryption that can be trusted. Your name, your password and all files can be read on the way. Do you want to connect anyway?</translation></message>
  <message id="site.plain-files"><translation>"%1" offers no encryption that can be trusted. All files can be read and changed on the way. Do you want to connect anyway?</translation></message>
  <message id="site.enter"><translation>Go to this site</translation></message>
  <message id="site.keep"><translation>Keep this site</translation></message>
  <message id="site.kept"><translation>"%1" stays among your FTP sites</translation></message>
  <message id="site.upload"><translation>Upload files…</translation></message>
  <message id="site.upload-title"><translation>Upload files</translation></message>
  <message id="site.uploading"><translation>Uploading to %1…</translation></message>
  <message id="site.uploaded"><translation>The files were uploaded to %1</translation></message>
  <message id="site.replace"><translation>The server already has %1. Do you want to replace that?</translation></message>
  <message id="site.save-as"><translation>Save as…</translation></message>
  <message id="site.fetching"><translation>Downloading %1…</translation></message>
  <message id="site.fetched"><translation>"%1" was saved</translation></message>
  <message id="site.stopped"><translation>You are not connected. Press F5 to connect.</translation></message>
  <message id="site.no-folder"><translation>Folders can't be downloaded as a whole.</translation></message>
  <message id="site.link"><translation>"%1" is a link to another folder and can't be uploaded. Nothing was sent.</translation></message>
  <message id="site.gone"><translation>The link to this site is no longer there.</translation></message>
</context>
</TS>
