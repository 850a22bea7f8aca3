Attribute VB_Name = "RenameLayers"
' puts a number in front of every layer name, so they sort properly
' run it again and the numbers are made new
Sub RenameLayers()
    Dim lay, nr, oldname, changed
    On Error Resume Next
    ActiveDocument.StartTransactionGroup "Rename layers"
    For Each pg In ActiveDocument.Pages
        nr = 0
        For Each lay In pg.Layers
            If lay.IsSpecialLayer = False Then
                nr = nr + 1
                oldname = lay.Name
                If oldname Like "## *" Then oldname = Mid(oldname, 4)
                If LCase$(Left(oldname, 5)) = "layer" Then oldname = "Sheet " & pg.Index
                lay.Name = Format(nr, "00") & " " & StrConv(Trim(oldname), vbProperCase)
                If Err <> 0 Then
                    Debug.Print "could not rename " & lay.Name & ": " & Err.Description
                    Err.Clear
                Else
                    changed = changed + 1
                End If
            End If
        Next lay
    Next pg
    ActiveDocument.EndTransactionGroup
    MsgBox changed & " layers renamed", vbInformation, "Rename layers"
End Sub
