Attribute VB_Name = "ReplaceWords"
' words.txt has lines  old=new .  All texts on all pages are changed,
' also those in groups, and what was changed turns red
Public Total As Long

Sub ReplaceWords()
    Dim dict(), p As Page, i
    Total = 0
    n = 0
    Open ActiveDocument.FilePath + "words.txt" For Input As #1
    Do Until EOF(1)
        Line Input #1, a$
        If InStr(a$, "=") Then
            ReDim Preserve dict(1, n)
            dict(0, n) = Left$(a$, InStr(a$, "=") - 1)
            dict(1, n) = Mid$(a$, InStr(a$, "=") + 1)
            n = n + 1
        End If
    Loop
    Close #1
    For Each p In ActiveDocument.Pages
        For i = 0 To UBound(dict, 2)
            Call Walk(p.Shapes, dict(0, i), dict(1, i))
        Next
    Next p
    ActiveDocument.Pages(1).Activate
    MsgBox Total & IIf(Total = 1, " word", " words") & " replaced."
End Sub

Private Sub Walk(where As Shapes, what, by)
    Dim s As Shape, w As TextRange
    For Each s In where
        If s.Type = kvtGroupShape Then
            Walk s.Shapes, what, by
        ElseIf s.Type = kvtTextShape Then
            For i = 1 To s.Text.Story.Words.Count
                Set w = s.Text.Story.Words(i)
                If StrComp(Trim(w.Text), what, vbTextCompare) = 0 Then
                    w.Text = Replace(w.Text, Trim(w.Text), by)
                    w.Fill.UniformColor = CreateRGBColor(200, 0, 0)
                    Total = Total + 1
                End If
            Next i
        End If
    Next
End Sub
