implementation
{$IFDEF X}
procedure A(b: T);
  procedure B; begin end;
{$ELSE}
procedure A(b: U);
{$ENDIF}
begin end;
end.
