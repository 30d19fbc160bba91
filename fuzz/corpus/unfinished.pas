type TOuter = class a: T; type TInner = class
 b: T; {$REGION 'r'}
procedure Unsure;
type TProc = procedure(a: T);
begin end;
procedure TOuter.Extra; begin
