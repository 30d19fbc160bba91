namespace Shop.Stock;

interface

uses
  System,
  System.Collections.Generic;

type
  Shelf = public class
  private
    fArticles: Dictionary<String, Integer>;
    fCapacity: Integer;
  public
    constructor(aCapacity: Integer);
    method Put(aArticle: String; aCount: Integer);
    method Take(aArticle: String): Boolean;
    property Capacity: Integer read fCapacity;
  end;

implementation

constructor Shelf(aCapacity: Integer);
begin
  fArticles := new Dictionary<String, Integer>();
  fCapacity := aCapacity;
end;

method Shelf.Put(aArticle: String; aCount: Integer);
begin
  if fArticles.Count >= fCapacity then
    raise new InvalidOperationException('The shelf is full');
  fArticles[aArticle] := aCount;
end;

method Shelf.Take(aArticle: String): Boolean;
begin
  result := fArticles.ContainsKey(aArticle) and (fArticles[aArticle] > 0);
  if result then
    fArticles[aArticle] := fArticles[aArticle] - 1;
end;

end.
