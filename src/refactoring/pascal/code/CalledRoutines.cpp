#include "refactoring/pascal/code/CalledRoutines.h"
#include "refactoring/pascal/OrvelEditor.h"
#include "refactoring/UsedIdentifiers.h"
#include "sourcemodel/services/NamedTypes.h"

static void AddCallees(const TCodeItem& owner, const std::wstring& name, TLines& parameters) {
    for (auto& child : owner.Children) {
        auto* routine = dynamic_cast<const TProcItem*>(child.get());
        const bool isFound = routine && routine->Kind != ckMethodImpl && SameText(routine->Name, name);
        if (isFound) parameters.push_back(routine->Parameters);
    }
}

static TLines MethodsOf(const TClassItem* type, const std::wstring& name) {   // also inherited ones
    TLines parameters;
    for (int level = 0; type && level < 100; level++, type = AncestorOf(*type))   // somebody may have written a circle
        AddCallees(*type, name, parameters);
    return parameters;
}

static TLines RoutinesOfLanguage(const std::wstring& name) {   // and of its library
    if (StartsText(L"TryStrTo", name)) return {L"const S: string; out Value; Format: TFormatSettings = Default"};
    static const std::pair<const wchar_t*, const wchar_t*> routines[] = {
        {L"Dec", L"var N; Count: Integer = 1"},
        {L"Delete", L"var S: string; Index, Count: Integer"},
        {L"Exclude", L"var Values; Value: Integer"},
        {L"FillChar", L"var Buffer; Count: Integer; Value: Byte"},
        {L"FreeAndNil", L"var Instance"},
        {L"GetMem", L"var P: Pointer; Size: Integer"},
        {L"Inc", L"var N; Count: Integer = 1"},
        {L"Include", L"var Values; Value: Integer"},
        {L"Insert", L"const Source: string; var S: string; Index: Integer"},
        {L"New", L"var P: Pointer; Init: Pointer = nil"},
        {L"ReallocMem", L"var P: Pointer; Size: Integer"},
        {L"SetLength", L"var Values; Length: Integer"},
        {L"SetString", L"var S: string; Buffer: PChar; Count: Integer"},
        {L"Str", L"Value: Integer; var S: string"},
        {L"Supports", L"const Instance: IInterface; const IID: TGUID; out Found"},
        {L"Val", L"const S: string; var Value; var Code: Integer"},
    };
    for (auto& [known, parameters] : routines)
        if (SameText(known, name)) return {parameters};
    return {};
}

TLines TCalledRoutines::ParametersOf(const std::wstring& callee) const {
    const auto findType = [&](const std::wstring& expression, TCodeItems kinds) {
        return FindNamedType(Module, Detector.GetKnownType(expression), kinds);
    };
    if (auto* event = dynamic_cast<TDelegateItem*>(findType(callee, DelegateKinds))) return {event->Parameters};

    const size_t dot = callee.rfind(L'.');
    const auto name = callee.substr(dot + 1), owner = callee.substr(0, dot);
    const bool isAlone = dot == callee.npos, isOfLanguage = StartsText(L"System.", callee);
    const bool isOfUnit = isAlone || SameText(owner, Module.Name) || IsUsed(ScopesUsedBy(Module), owner);
    const auto* type = isAlone ? Type : dynamic_cast<TClassItem*>(findType(owner, ClassKinds));
    auto parameters = MethodsOf(type, name);
    if (parameters.empty() && isOfUnit) AddCallees(Module, name, parameters);
    if (parameters.empty() && isOfUnit) parameters = CodeItemModel().CollectUsedRoutines(Module, name);
    if (parameters.empty() && (isOfUnit || isOfLanguage)) parameters = RoutinesOfLanguage(name);
    if (!parameters.empty()) return parameters;
    for (auto* each : Module.AllItems())   // it may be the method of any object
        AddCallees(*each, name, parameters);
    return parameters;
}

// The parameter that takes an argument; none in an overload that has more or less of them
static std::optional<TParam> ParamFor(const TVariableUses::TArgument& argument, const std::wstring& parameters) try {
    const auto params = TParamList(parameters, lanPascal).Items;
    const size_t next = argument.Index + 1;
    const bool mayBeLast = next == params.size() || (next < params.size() && !params[next].DefaultValue.empty());
    if (argument.IsLast ? !mayBeLast : next >= params.size()) return {};
    return params[argument.Index];
} catch (const EError&) {   // somebody is still typing them
    return {};
}

static bool TakesVariable(const TParam& param) { return param.Modifier == pmVar || param.Modifier == pmOut; }

static TVariableUse UseBy(const TParam& param, bool getsPart) {
    if (!TakesVariable(param)) return vuRead;
    const bool isOpenArray = StartsText(L"array ", param.TypeName);   // only its elements can change
    return getsPart || isOpenArray ? vuFilled : vuAssigned;
}

TVariableUse TCalledRoutines::UseOf(const TVariableUses::TArgument& argument) const {
    std::vector<TParam> params;
    for (auto& parameters : ParametersOf(argument.Callee))
        if (auto param = ParamFor(argument, parameters)) params.push_back(*param);
    if (argument.IsCast && !std::ranges::all_of(params, TakesVariable)) return vuRead;   // it may be a call
    const auto typeName = argument.IsPart ? std::wstring() : Detector.GetKnownType(argument.Variable);
    const auto hasOtherType = [&](const TParam& param) { return !SameText(param.TypeName, typeName); };
    if (!std::ranges::all_of(params, hasOtherType)) std::erase_if(params, hasOtherType);   // of other overloads
    auto use = vuRead;
    for (auto& param : params)
        use = std::max(use, UseBy(param, argument.IsPart));
    return use;
}

bool TOrvelEditor::IsChangedByCall(const TProcItem& caller, const TTextRange& argument) const {
    const int top = caller.BeginLineValue;
    const TVariableUses uses(TextIn({{top, 0}, {caller.GetEndLine() + 1, 0}}), Language());
    const auto& declaration = caller.DeclRef ? *caller.DeclRef : caller;
    const TCalledRoutines routines(*this, caller, declaration.GetOwnerClass());
    auto toModule = [=](TTextPos pos) { return TTextPos{pos.Line + top, pos.Column}; };
    return std::ranges::any_of(uses.Arguments, [&](auto& each) {
        const TTextRange range{toModule(each.Range.Start), toModule(each.Range.End)};
        return range == argument && routines.UseOf(each) != vuRead;
    });
}
