unit U;
interface
type {$REGION 'x'}
  TA<T> = class(TB, IC) // x
    [A] procedure P(const a: string = 'it''s'#13; b: array of T);
    property Q: Integer read F write F; (* y *)
  end;
implementation
procedure TA<T>.P(const a: string; b: array of T);
begin case 1..2 of $FF: end end;
end.
