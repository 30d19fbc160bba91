// A unit whose output tells when a command has changed what it does: run_pascal tries the commands on it.
unit Depot;

interface

uses
  SysUtils;

type
  TSize = (szSmall, szLarge, szHuge);
  TArticle = class;
  TNotice = procedure(Sender: TArticle) of object;

  IPriced = interface
    ['{5C1E7A60-1111-4222-8333-444455556667}']
    function GetPrice: Integer;
    procedure SetPrice(Value: Integer);
    property Price: Integer read GetPrice write SetPrice;
  end;

  TPlace = record
    Shelf, Row: Integer;
    function Sum: Integer;
    procedure Move(Rows: Integer);
  end;

  TArticle = class(TInterfacedObject, IPriced)
  private
    FName: string;
    FPrice, FChanges: Integer;
    FOnChange: TNotice;
    function GetPrice: Integer;
    procedure SetPrice(Value: Integer);
    function GetPart(Index: Integer): Integer;
  protected
    procedure Changed; virtual;
  public
    constructor Create(const AName: string; APrice: Integer);
    function Discount(Percent: Integer): Integer; virtual;
    property Name: string read FName;
    property Price: Integer read GetPrice write SetPrice;
    property Changes: Integer read FChanges;
    property Edits: Integer read FChanges write FChanges;
    property Parts[Index: Integer]: Integer read GetPart; default;
    property OnChange: TNotice read FOnChange write FOnChange;
  end;

  TBook = class(TArticle)
  private
    FPages: Integer;
  protected
    procedure Changed; override;
  public
    function Discount(Percent: Integer): Integer; override;
    procedure Tell(Sender: TArticle);
    property Pages: Integer read FPages write FPages;
  end;

function IndexOf(const Values: array of Integer; Wanted: Integer): Integer;

implementation

var
  Last: Integer;

function Next: Integer;
begin
  Inc(Last);
  Result := Last;
end;

{ TPlace }

function TPlace.Sum: Integer;
begin
  Result := Shelf * 10 + Row;
end;

procedure TPlace.Move(Rows: Integer);
begin
  Row := Row + Rows;
end;

{ TArticle }

constructor TArticle.Create(const AName: string; APrice: Integer);
begin
  inherited Create;
  FName := AName;
  FPrice := APrice;
end;

function TArticle.GetPrice: Integer;
begin
  Result := FPrice;
end;

procedure TArticle.SetPrice(Value: Integer);
begin
  FPrice := Value;
  Changed;
end;

function TArticle.GetPart(Index: Integer): Integer;
begin
  Result := FPrice div Index;
end;

procedure TArticle.Changed;
begin
  Inc(FChanges);
  if Assigned(FOnChange) then
    FOnChange(Self);
end;

function TArticle.Discount(Percent: Integer): Integer;
begin
  {$IFDEF TRACE_PRICES}
  Result := 0;
  {$ELSE}
  Result := FPrice * Percent div 100;
  {$ENDIF}
end;

{ TBook }

procedure TBook.Changed;
begin
  Inc(FPages);
  inherited Changed;
end;

function TBook.Discount(Percent: Integer): Integer;
begin
  Result := inherited Discount(Percent) + FPages mod 7;
end;

procedure TBook.Tell(Sender: TArticle);
begin
  WriteLn(Sender.Name, ' costs ', Sender[2]);
end;

// The index at which the loop was left
function IndexOf(const Values: array of Integer; Wanted: Integer): Integer;
var
  I: Integer;
begin
  for I := Low(Values) to High(Values) do
    if Values[I] = Wanted then
      Break;
  Result := I;
end;

function InOrder: Integer;
var
  First, Second: Integer;
begin
  First := Next * 10 + Next;
  Second := First - Next;
  repeat
    if Odd(Second) then
      Dec(Second)
    else
      Second := Second div 2;
  until Second < 3;
  Result := First * 100 + Second;
end;

function SizeName(Size: TSize; const Text: string): string;
begin
  Result := Text;
  case Size of
    szSmall: Result := Result + '-s';
    szLarge:
      if Length(Text) > 3 then
        Result := Result + '-big'
      else
        Result := Result + '-l';
  else
    Result := Result + IntToStr(Ord(Size));
  end;
end;

procedure Run;
var
  Book: TBook;
  Priced: IPriced;
  Place, Other: TPlace;
begin
  Book := TBook.Create('Sea', 23);
  Book.OnChange := Book.Tell;
  Book.Pages := 230;
  Priced := Book;
  Priced.Price := 40;
  Book.Edits := Book.Edits + 1;
  Place.Shelf := 1;
  Place.Row := 2;
  Other := Place;
  Place.Move(2);
  WriteLn(Priced.Price, ' ', Book.Changes, ' ', Book.Discount(10), ' ', Book.Pages);
  WriteLn(Place.Sum, ' ', Other.Sum, ' ', IndexOf([4, 8, 5, 3], 5), ' ', InOrder);
  WriteLn(SizeName(szLarge, 'long'), SizeName(szLarge, 'l'), SizeName(szHuge, 'h'), SizeName(szSmall, 's'));
end;

initialization
  Run;
end.
