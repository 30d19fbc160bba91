#include "engine/editor/TextCommands.h"
#include "engine/text/CodeIndent.h"
#include "engine/text/CodeReader.h"
#include "refactoring/csharp/CSharpModuleEditor.h"
#include "rtl/text/Format.h"
#include "rtl/text/Indents.h"
#include "rtl/text/Words.h"
#include "shared/MessageServer.h"
#include "sourcemodel/parsers/ModuleExplorer.h"

// Bodies that come and go when a declaration changes. One that holds code is never deleted, but becomes a comment.

TCSharpModuleEditor::THeadingEnd TCSharpModuleEditor::HeadingEnd(const TCodeItem& item) const {
    const auto declaration = GetEditInfo(item).Declaration;
    if (!declaration) RaiseBadFormat(&item);
    if (TextIn(*declaration).ends_with(L';'))
        return {{declaration->End.Line, declaration->End.Column - 1},
                {{declaration->End.Line, declaration->End.Column - 1}, declaration->End}};
    TTextPos behind = declaration->End;
    TCodeReader reader(Lines(), lanCSharp, behind, {tkComment, tkDirective});
    while (reader.Next() != tkEnd && !reader.Is(L";") && !reader.Is(L"{"))
        behind = reader.End();
    return {behind, reader.Range()};
}

bool TCSharpModuleEditor::HoldsSomething(const TCodeItem& item) const {
    auto block = BlockRange(item);
    block.Start.Column++;
    block.End.Column--;
    return !IsBlank(TextIn(block));
}

static bool HaveSameChildren(const TCodeItem& a, const TCodeItem& b) {
    return std::equal(a.Children.begin(), a.Children.end(), b.Children.begin(), b.Children.end(),
                      [](auto& x, auto& y) { return x->Kind == y->Kind && x->Name == y->Name; });
}

static void TakePlaces(TCodeItem& item, TCodeItem& fresh) {
    item.LineNr = fresh.LineNr;
    item.PrologLine = fresh.PrologLine;
    item.ItemStartPos = fresh.ItemStartPos;
    item.HeaderEndLineValue = fresh.HeaderEndLineValue;
    item.HeaderEndPos = fresh.HeaderEndPos;
    item.EndLineValue = fresh.EndLineValue;
    item.EndPos = fresh.EndPos;
    item.BlockPos = fresh.BlockPos;
    if (HaveSameChildren(item, fresh)) {
        for (size_t i = 0; i < item.Children.size(); i++)
            TakePlaces(*item.Children[i], *fresh.Children[i]);
    } else if (!ContainerKinds.Has(item.Kind)) {   // accessors have come or gone
        while (auto* child = item.GetFirstChild())
            item.GetModule()->Retire(*child);
        while (auto* child = fresh.GetFirstChild())
            item.AddChild(fresh.RemoveChild(*child));
    }
}

void TCSharpModuleEditor::Reread(TCodeItem& item) {
    auto explorer = NewExplorer(lanCSharp);
    explorer->ReadsPart = HoldsPart;
    explorer->Explore(JoinLines(Lines()));
    auto* fresh = FindChildItemAt(*explorer->ModuleItem, item.LineNr, std::max(item.ItemStartPos - 1, 0));
    if (!fresh || fresh->Kind != item.Kind) RaiseBadFormat(&item);
    TakePlaces(item, *fresh);
    if (auto* property = dynamic_cast<TPropertyItem*>(&item)) property->GetLinks().Update();
    GetModule().LinkItemsAndRegions();
}

void TCSharpModuleEditor::UpdateBlock(TCodeItem& item) {
    if (item.BlockPos && item.BlockPos->OpenLine == item.GetHeaderEndLine()) Reread(item);
}

void TCSharpModuleEditor::RewriteLines(TCodeItem& item, int line, int count, const TLines& lines) {
    for (auto& child : item.Children)
        LeaveSource(*child);
    ReplaceLines(line, count, lines, rtKeep, &item);
    Reread(item);
}

// A block takes the place of a ";" or of another block. What stood behind that on its line goes on behind the heading
// when it is a comment, else behind the block.
void TCSharpModuleEditor::ReplaceWithBlock(TCodeItem& item, const TTextRange& range, const TLines& body) {
    TLines block{L""};
    AddBlock(block, body);
    std::wstring opening = block[0];
    block.erase(block.begin());
    IndentCode(block, lanCSharp, EntityIndent(item));
    ConvertCodeIndent(block, lanCSharp, Options.IndentWidth(), Options.UseTabs);

    const auto behind = GetSourceLine(range.End.Line).substr(size_t(range.End.Column));
    auto heading = TrimRight(GetSourceLine(range.Start.Line).substr(0, size_t(range.Start.Column)));
    if (HasCode(behind, lanCSharp))
        block.back() += behind;
    else
        opening += TrimRight(behind);
    block.insert(block.begin(), heading + opening);
    const int next = range.End.Line + 1;
    if (next < LineCount() && !IsBlankLine(next)) block.emplace_back();
    RewriteLines(item, range.Start.Line, next - range.Start.Line, block);
}

void TCSharpModuleEditor::ReplaceBlock(TCodeItem& item, const std::wstring& text, bool force) {
    const auto heading = HeadingEnd(item);
    const auto block = BlockRange(item);
    if (force || !HoldsSomething(item)) {
        for (auto& child : item.Children)
            LeaveSource(*child);
        const bool follows = IsBlank(TextIn({heading.Behind, block.Start}));   // else a comment stands between them
        if (!follows) DeleteTextRange(block, rtKeep, &item);
        ReplaceTextRange({heading.Behind, follows ? block.End : heading.Behind}, text, tlJoin, &item);
        return Reread(item);
    }

    CheckOwnLines({&item});
    LWQMsgSrv().AddMessageFmt(L"Commented non-empty %s block in %s %s.%s",
                              item.Kind == ckMethod ? L"method" : L"accessor",
                              item.Kind == ckMethod ? L"method" : L"property", item.GetOwnerItemName(), item.Name);
    const int opening = block.Start.Line - heading.Behind.Line;
    const int firstComment = heading.Behind.Line + std::max(opening, 1);
    auto lines = CopyLines(heading.Behind.Line, firstComment);
    std::ranges::move(CommentedLines(*this, firstComment, block.End.Line + 1), std::back_inserter(lines));
    auto& first = lines[0];
    const auto rest = first.substr(size_t(heading.Behind.Column));
    first = first.substr(0, size_t(heading.Behind.Column)) + text;
    if (opening == 0)
        first += L" //" + rest;
    else
        first += TrimRight(rest);
    RewriteLines(item, heading.Behind.Line, int(lines.size()), lines);
}

void TCSharpModuleEditor::RemoveConstraints(TMethodItem& method) {
    if (method.TypeConstraints.empty()) return;
    const auto declaration = GetEditInfo(method).Declaration;
    if (!declaration) RaiseBadFormat(&method);
    ReplaceTextRange({declaration->End, HeadingEnd(method).Behind}, {}, tlJoin, &method);
    Reread(method);
    method.TypeConstraints = std::wstring();
}

void TCSharpModuleEditor::RegenerateMethodBody(TMethodItem& method, const TMethodItem& wanted, bool force) {
    const bool bothPartial = method.HasDirective(pdPartial) && wanted.HasDirective(pdPartial);
    if (bothPartial && TCSharpLanguage::LanguageMode() >= clmCSharp3) return;
    if (wanted.RequiresBody() == method.BlockPos.has_value()) return;
    if (method.BlockPos) return ReplaceBlock(method, L";", force);
    auto body = MethodBody(wanted);
    if (body.empty()) body.emplace_back();
    ReplaceWithBlock(method, HeadingEnd(method).Next, body);
}

void TCSharpModuleEditor::RegenerateEventAccessors(TEventItem& event, const TEventItem& wanted, bool force) {
    if (wanted.RequiresAccessorBodies() == event.BlockPos.has_value()) return;
    if (event.BlockPos) return ReplaceBlock(event, L";", force);
    ReplaceWithBlock(event, HeadingEnd(event).Next, EventAccessorLines());
}

// Properties

// "private " of "private set"
std::wstring TCSharpModuleEditor::AccessorPrefix(const TMethodItem* accessor) const {
    if (!accessor || accessor->LineNr < 0) return {};
    const auto line = GetSourceLine(accessor->LineNr);
    const size_t start = size_t(std::max(accessor->ItemStartPos - 1, 0)), name = line.find(accessor->Name, start);
    return name == line.npos ? std::wstring() : line.substr(start, name - start);
}

static TVisibility VisibilityIn(const std::wstring& words) {
    TModifiers modifiers;
    for (auto word : SplitWords(words, L" "))
        for (int i = 0; i < ModifierCount; i++)
            if (ModifierToText(TModifier(i)) == word) modifiers = modifiers + TModifiers(TModifier(i));
    return ModifiersToVisibility(modifiers);
}

void TCSharpModuleEditor::FitAccessorVisibilities(TPropertyItem& property) {
    const bool isWide = property.Visibility >= scProtected;   // and hides what "protected" or "internal" sees
    const bool isSeen = property.Visibility > scStrictPrivate;
    const bool isPair = std::ranges::count_if(property.Children, [](auto& child) { return child->LineNr >= 0; }) > 1;
    for (auto& child : property.Children) {
        auto& accessor = static_cast<TMethodItem&>(*child);
        const auto prefix = AccessorPrefix(&accessor);
        if (IsBlank(prefix)) continue;
        const auto visibility = VisibilityIn(prefix);
        const bool isNarrower = visibility == scStrictPrivate ? isSeen : isWide && visibility < property.Visibility;
        if (isNarrower && isPair) continue;
        const TTextPos start{accessor.LineNr, std::max(accessor.ItemStartPos - 1, 0)};
        ReplaceTextRange({start, {start.Line, start.Column + int(prefix.size())}}, {}, tlJoin, &property);
        return Reread(property);   // only one can have it
    }
}

TLines TCSharpModuleEditor::AccessorCode(const TMethodItem* written, bool isKept, TLines fresh) const {
    if (isKept) {
        auto lines = CopyTextBlock(Lines(), size_t(written->GetFirstLine()),
                                   written->HasProlog() ? 0 : size_t(written->ItemStartPos - 1),
                                   size_t(written->GetEndLine()), size_t(written->BlockPos->CloseColumn - 1));
        RemoveCodeIndent(lines, lanCSharp, Options.IndentWidth());
        return lines;
    }
    if (!fresh.empty()) fresh[0] = AccessorPrefix(written) + fresh[0];
    return fresh;
}

void TCSharpModuleEditor::RegenerateAccessors(TPropertyItem& property, TPropertyItem& wanted, bool force) {
    const auto& former = dynamic_cast<TCSharpPropertyLinks&>(property.GetLinks());
    const auto& links = dynamic_cast<TCSharpPropertyLinks&>(wanted.GetLinks());
    const bool reads = links.Read.Kind != rwNone, writes = links.Write.Kind != rwNone;
    const bool hadBodies = property.RequiresAccessorBodies(), needsBodies = wanted.RequiresAccessorBodies();
    if (reads == (former.Read.Kind != rwNone) && writes == (former.Write.Kind != rwNone) && hadBodies == needsBodies)
        return;
    if (!property.BlockPos) RaiseBadFormat(&property);
    if (!needsBodies) {
        auto text = L" {" + (reads ? L" " + AccessorPrefix(former.Read.Method) + L"get;" : std::wstring()) +
                    (writes ? L" " + AccessorPrefix(former.Write.Method) + L"set;" : std::wstring()) + L" }";
        return ReplaceBlock(property, text, force || !hadBodies);
    }

    // One accessor more or less, and all else stays as it is
    auto hasOwnLines = [](const TMethodItem* accessor) { return FindOverlappingEntities(*accessor).empty(); };
    const bool getterGoes = former.Read.Method && !reads, setterGoes = former.Write.Method && !writes;
    if (hadBodies && HasMultiLineBlock(property) && (!getterGoes || hasOwnLines(former.Read.Method)) &&
        (!setterGoes || hasOwnLines(former.Write.Method))) {
        if (writes && !former.Write.Method) InsertIntoBlock(property, SetterLines(wanted), true);
        if (reads && !former.Read.Method) InsertIntoBlock(property, GetterLines(wanted), false);
        if (setterGoes) DeleteEntityLines(*former.Write.Method);
        if (getterGoes) DeleteEntityLines(*former.Read.Method);
        return;
    }

    TLines body;
    if (reads) body = AccessorCode(former.Read.Method, hadBodies && former.Read.Method, GetterLines(wanted));
    if (writes) {
        auto setter = AccessorCode(former.Write.Method, hadBodies && former.Write.Method, SetterLines(wanted));
        if (reads && CSharpOptions().EmptyLineBeforeSetter && !setter[0].empty()) body.emplace_back();
        body.insert(body.end(), setter.begin(), setter.end());
    }
    ReplaceWithBlock(property, {HeadingEnd(property).Behind, BlockRange(property).End}, body);
}

// "private set" is for the class only.
void TCSharpModuleEditor::RemoveAccessorCode(TPropertyItem& property) {
    if (!property.BlockPos) RaiseBadFormat(&property);
    std::wstring accessors;
    for (auto& accessor : property.Children)
        if (IsBlank(AccessorPrefix(static_cast<TMethodItem*>(accessor.get())))) accessors += accessor->Name + L"; ";
    ReplaceBlock(property, L" { " + accessors + L"}", true);
}

void TCSharpModuleEditor::UpdateStateField(TFieldItem& field, const TPropertyItem& property) {
    TFieldItem wanted;
    wanted.AssignData(field);
    wanted.DetachedOwner = field.Parent;
    wanted.SetDataName(property.GetDataName());
    if (field.FieldKind != fkConst) wanted.FieldKind = property.IsStatic() ? fkStatic : fkInstance;
    if (RenameOptions().RenameStateField) wanted.Name = property.GetStateFieldName();
    const auto oldName = field.Name;
    if (wanted.GetDeclaration() == field.GetDeclaration()) return;
    WriteChange(field, wanted);
    if (RenameOptions().RenameField != rrsDisabled)
        RenamePropagate(field, oldName, field.Name);
    else if (oldName != field.Name)
        RenameInItem(*property.GetOwnerItem()->FindChild(property.Name, ckProperty), {{oldName, field.Name}});
}
