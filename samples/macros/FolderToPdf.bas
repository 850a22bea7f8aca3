' Makes a PDF document of each SVG drawing in a folder, and tells how many there were.
'
' Without a user: put this module into the macros for all drawings, and into their module
' ThisMacroProject
'
'   Private Sub Application_Start()
'     If Environ("PDF_FOLDER") = "" Then Exit Sub
'     FolderToPdf Environ("PDF_FOLDER")
'     Quit
'   End Sub
'
' Then "PDF_FOLDER=/drawings QT_QPA_PLATFORM=offscreen pelitrex" does the work and ends.
Option Explicit

Function FolderToPdf(ByVal folder As String) As Long
  Dim file As String
  If Right(folder, 1) <> "/" Then folder = folder & "/"
  file = Dir(folder & "*.svg")
  Do While file <> ""
    With OpenDocument(folder & file)
      .Export folder & Left(file, Len(file) - 4) & ".pdf", kvtPDF
      .Modified = False  ' there is nothing to save
      .Close
    End With
    FolderToPdf = FolderToPdf + 1
    file = Dir
  Loop
End Function

' SVG to PDF: asks for a folder of drawings
Sub ConvertFolder()
  Dim folder As String
  folder = ScriptTools.GetFolder("", "Convert SVG drawings to PDF")
  If folder <> "" Then MsgBox FolderToPdf(folder) & " drawings converted."
End Sub
