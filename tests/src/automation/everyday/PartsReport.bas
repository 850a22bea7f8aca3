Attribute VB_Name = "PartsReport"
' Parts list into a text file, equal parts counted together
Sub PartsReport()
    Dim seen As New Collection, names As New Collection
    Dim s As Shape, key As String, total As Currency, price, n
    Dim out As String
    out = ActiveDocument.FilePath & "parts.txt"
    For Each s In ActivePage.FindShapes(, , True)
        If s.Name <> "" Then
            key = Split(s.Name, "-")(0)
            On Error Resume Next
            n = 0
            n = seen(key)
            If Err.Number <> 0 Then
                Err.Clear
                names.Add key, key
            Else
                seen.Remove key
            End If
            seen.Add n + 1, key
            price = s.ObjectData("Cost")
            If IsNumeric(price) Then total = total + price
            On Error GoTo 0
        End If
    Next
    Open out For Output As #1
    Print #1, "Parts of " & ActiveDocument.Title; Tab(40); Format(Now, "dd.mm.yyyy")
    Print #1, String(50, "-")
    For i = 1 To names.Count
        Print #1, Format(i, "@@@"); ". "; names(i); Tab(25); Format(seen(names(i)), "@@@@"); " pcs"
    Next i
    Print #1, String(50, "=")
    Print #1, "Total", , Format(total, "#,##0.00")
    Close #1
    If FileLen(out) = 0 Then MsgBox "Something went wrong!", vbCritical
    If MsgBox("Show the list?", vbYesNo) = vbYes Then MsgBox ReadAll(out), , "Parts"
End Sub

Function ReadAll(fn)
    Open fn For Input As #7
    ReadAll = Input(LOF(7), #7)
    Close #7
End Function
