unit A;
interface
implementation
procedure One;
  procedure Two;
  begin
  end;
begin
  Run;
interface
Go;
type
  T = class
  end;
implementation
end.
