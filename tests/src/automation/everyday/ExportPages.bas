Attribute VB_Name = "ExportPages"
' every page as a picture of its own, next to the drawing
Sub ExportPages()
    Dim opt As New StructExportOptions
    Dim fn As String, i As Integer, base As String
    Dim doc As Document
    Set doc = ActiveDocument
    If doc.FileName = "" Then
        MsgBox "Please save the drawing first", vbExclamation
        Exit Sub
    End If
    base = doc.FileName
    If InStrRev(base, ".") > 0 Then base = Left(base, InStrRev(base, ".") - 1)
    opt.ResolutionX = 72
    opt.ResolutionY = 72
    opt.AntiAliasingType = kvtNormalAntiAliasing
    opt.ImageType = kvtRGBColorImage
    For i = 1 To doc.Pages.Count
        doc.Pages(i).Activate
        fn = doc.FilePath & base & "_" & Format(i, "00") & "_" & CleanName(doc.Pages(i).Name) & ".png"
        If Dir(fn) <> "" Then Kill fn
        On Error GoTo failed
        doc.Export fn, kvtPNG, kvtCurrentPage, opt
        On Error GoTo 0
        done = done & vbCrLf & Dir(fn) & "  " & Format(FileLen(fn) / 1024, "0.0") & " kB"
    Next i
    doc.Pages(1).Activate
    MsgBox "Written:" & done
    Exit Sub
failed:
    If MsgBox("Page " & i & ": " & Err.Description & vbCr & "Go on?", vbYesNo + vbQuestion) = vbYes Then Resume Next
End Sub

Function CleanName(ByVal s)
    Dim bad, b
    bad = Array("/", "\", ":", "*", "?", " ")
    For Each b In bad
        s = Replace(s, b, "-")
    Next
    CleanName = s
End Function
