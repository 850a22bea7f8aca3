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

' Files that can't be converted stop no others: an error tells them at the end.
Function FolderToPdf(ByVal folder As String) As Long
  Dim file As String, missing As String
  If Right(folder, 1) <> "/" Then folder = folder & "/"
  file = Dir(folder & "*.svg")
  Do While file <> ""
    If IsConverted(folder & file) Then
      FolderToPdf = FolderToPdf + 1
    Else
      missing = missing & " " & file
    End If
    file = Dir
  Loop
  If missing <> "" Then Err.Raise 513, , "Not converted:" & missing
End Function

Private Function IsConverted(ByVal path As String) As Boolean
  Dim drawing As Document
  On Error GoTo Finish
  Set drawing = OpenDocument(path)
  drawing.Export Left(path, Len(path) - 4) & ".pdf", kvtPDF
  IsConverted = True
Finish:
  If drawing Is Nothing Then Exit Function
  drawing.Modified = False  ' there is nothing to save
  drawing.Close
End Function

' SVG to PDF: asks for a folder of drawings
Sub ConvertFolder()
  Dim folder As String
  folder = ScriptTools.GetFolder("", "Convert SVG drawings to PDF")
  If folder <> "" Then MsgBox FolderToPdf(folder) & " drawings converted."
End Sub
