#include "sourcemodel/model/Members.h"
#include "rtl/text/Format.h"
#include "shared/text/Dictionary.h"
#include "sourcemodel/languages/Languages.h"
#include "sourcemodel/model/Module.h"
#include "sourcemodel/model/PropertyItems.h"
#include "sourcemodel/model/SharedDeclarations.h"
#include "sourcemodel/model/Types.h"
#include "sourcemodel/services/DataTypes.h"
#include "sourcemodel/services/ParamLists.h"

// Members

std::wstring TMemberItem::GetDataName() const { return DataName.empty() && IsCSharp() ? L"void" : DataName; }
int TMemberItem::GetDataType() const { return DataTypeOfName(GetLanguageKind(), GetDataName()); }
void TMemberItem::SetDataType(int index) { DataName = DataTypeName(GetLanguageKind(), index); }

void TMemberItem::AssignData(const TCodeItem& source) {
    TCodeItem::AssignData(source);
    if (auto* member = dynamic_cast<const TMemberItem*>(&source)) {
        DataName = member->GetDataName();
        DispID = member->DispID;
    }
}

std::vector<TPublished> TMemberItem::Published() {
    auto list = Publish<&TMemberItem::DispID>(this, TCodeItem::Published());
    list.push_back(Property(
        L"DataName", [this] { return GetDataName(); }, [this](const std::wstring& name) { SetDataName(name); }));
    return list;
}

void TMemberItem::WriteProperties(TDictionary& properties) const {
    TCodeItem::WriteProperties(properties);
    if (PropRef) properties.Add(L"PropRef", PropRef->GetScopedName());
}

TMethodKind NormalizeMethodKind(TMethodKind kind) {
    return kind == mkProcedure || kind == mkFunction ? mkMethod : kind;
}
TMethodKind ProcedureMethodKind(TMethodKind kind) {
    return kind == mkFunction || kind == mkMethod ? mkProcedure : kind;
}

bool TextToMethodKind(std::wstring_view text, TMethodKind& kind) {
    for (int i = mkConstructor; i <= mkMethod; i++) {
        if (!SameText(text, MethodKindToText(TMethodKind(i)))) continue;
        kind = TMethodKind(i);
        return true;
    }
    return false;
}

// Routines

bool TProcItem::HasPositions() const {
    return TCodeItem::HasPositions() && ((BeginPos > 0 && BodyEndPos > 0) || Kind == ckMethod || Kind == ckMethodImpl ||
                                         ImplRef || Directives * TMethodDirectives{pdForward, pdExternal, pdAbstract});
}

void TProcItem::ShiftOwnLines(int fromLine, int delta) {
    TMemberItem::ShiftOwnLines(fromLine, delta);
    ShiftLine(BeginLineValue, fromLine, delta);
    ShiftLine(BodyEndLineValue, fromLine, delta);
}

std::vector<TProcItem*> TProcItem::Bodies() const {
    std::vector<TProcItem*> bodies;
    for (TProcItem* body = ImplRef; body; body = body->OtherImpl)
        bodies.push_back(body);
    return bodies;
}

TParamList TProcItem::NewParamList() const { return {Parameters, GetLanguageKind()}; }
std::wstring TProcItem::GetParamsText() const { return ArgumentListOf(Parameters, GetLanguageKind()); }
std::wstring TProcItem::GetParamSignature() const { return ParamSignature(Parameters, GetLanguageKind()); }

std::wstring TProcItem::GetParenthesizedParams() const {
    auto text = GetParamsText();
    return text.empty() && !IsCSharp() ? text : L"(" + text + L")";
}

std::wstring TProcItem::GetOverloadKey() const {
    return GetParamSignature() + (MethodKind == mkOperator ? L"+" + GetDataName() : L"");
}

int TProcItem::NestingLevel() const {
    int level = 0;
    for (auto* item = Parent; dynamic_cast<TProcItem*>(item); item = item->Parent)
        level++;
    return level;
}

TMethodDuplicate TProcItem::DuplicateCode(const TCodeItem* owner, const std::wstring& newName) const {
    if (!owner) return mdupNone;
    auto& language = GetLanguage();
    auto signature = GetParamSignature();
    auto result = mdupNone;
    for (auto& child : owner->Children) {
        const bool isOfClass = child->Kind == ckMethodImpl && Kind == ckProcedure;
        if (isOfClass || !DeclaresName(*child, newName)) continue;
        auto* other = dynamic_cast<TProcItem*>(child.get());
        if (!other) return mdupOtherItem;
        if (NormalizeMethodKind(other->MethodKind) != NormalizeMethodKind(MethodKind)) continue;
        if (MethodKind == mkDestructor) return mdupDestructor;
        if (MethodKind == mkConstructor) {
            bool isStatic = HasDirective(pdStatic);
            if (isStatic != other->HasDirective(pdStatic)) continue;
            if (isStatic) return mdupStaticConstructor;
        }
        bool identical = language.SameIdentifier(other->GetParamSignature(), signature);
        result = std::max(result, identical ? mdupIdentical : mdupOverload);
    }
    return result;
}

void TMethodDuplicateHandler::HandleDuplicate(const TProcItem& item, TMethodDuplicate code, const std::wstring& name) {
    auto ask = [&](const wchar_t* question) {
        auto kind = std::wstring(MethodKindToText(NormalizeMethodKind(item.MethodKind)));
        AskWarning(Format(question, kind, name));
    };
    switch (code) {
    case mdupNone: return;
    case mdupOverload: return ask(L"A %s named %s with a different signature already exists. Continue?");
    case mdupIdentical: return ask(L"A %s named %s with identical parameter signature already exists. Continue?");
    case mdupOtherItem: throw EZERavuvException(Format(L"\"%s\" already exists", name));
    case mdupStaticConstructor: throw EZERavuvException(L"A static constructor already exists");
    case mdupDestructor: throw EZERavuvException(L"A destructor already exists");
    }
}

void TProcItem::CheckNameClashWith(const std::wstring& oldName, const std::wstring& newName,
                                   TMethodDuplicateHandler& handler) const {
    if (GetLanguage().SameIdentifier(oldName, newName)) return;
    if (auto code = DuplicateCode(GetOwnerItem(), newName)) handler.HandleDuplicate(*this, code, newName);
}

void TProcItem::ValidateRenameWith(const std::wstring& oldName, const std::wstring& newName,
                                   TMethodDuplicateHandler& handler) const {
    auto& validator = GetLanguage().Validator();
    if (!IsCSharp() || MethodKind != mkOperator)
        validator.ValidateName(Kind, newName);
    else if (oldName != newName)
        validator.ValidateOperator(newName);
    CheckNameClashWith(oldName, newName, handler);
}

void TProcItem::CheckNameClash(const std::wstring& oldName, const std::wstring& newName) const {
    TMethodDuplicateHandler handler;
    CheckNameClashWith(oldName, newName, handler);
}

void TProcItem::ValidateRename(const std::wstring& oldName, const std::wstring& newName) const {
    TMethodDuplicateHandler handler;
    ValidateRenameWith(oldName, newName, handler);
}

bool TProcItem::CanMoveTo(const TCodeItem* newOwner) const {
    return MethodKind == mkOperator || DuplicateCode(newOwner, Name) <= mdupOverload;
}

std::wstring TProcItem::GetSignature() const {
    std::wstring text = Name;
    if (Parameters.empty())
        text += L"( )";
    else
        text += ShowFullParameters ? L"(" + Parameters + L")" : L"(...)";
    if (auto result = GetDataName(); HasResult() && !result.empty()) text += L": " + result;
    return text + L";";
}

TLines TProcItem::GetDocLines() const { return DocLines.empty() && ImplRef ? ImplRef->DocLines : DocLines; }
std::wstring TProcItem::GetAuxText() const { return AuxText.empty() && ImplRef ? ImplRef->AuxText : AuxText; }
THintDirectives TProcItem::GetHintDirectives() const {
    return ImplRef ? HintDirectives + ImplRef->HintDirectives : HintDirectives;
}

void TProcItem::AssignData(const TCodeItem& source) {
    TMemberItem::AssignData(source);
    CopyFields<&TProcItem::CallConvention, &TProcItem::Directives, &TProcItem::MethodKind, &TProcItem::Parameters,
               &TProcItem::ExternalSpec, &TProcItem::IsPureAsmProc>(*this, source);
}

void TProcItem::Assign(const TCodeItem& source) {
    TMemberItem::Assign(source);
    if (auto* routine = dynamic_cast<const TProcItem*>(&source)) {
        BeginLineValue = routine->GetBeginLine();
        DeclRef = routine->DeclRef;
        ImplRef = routine->ImplRef;
    }
}

std::vector<TPublished> TProcItem::Published() {
    return Publish<&TProcItem::BeginLineValue, &TProcItem::BeginPos, &TProcItem::BodyEndLineValue,
                   &TProcItem::BodyEndPos, &TProcItem::CallConvention, &TProcItem::Directives, &TProcItem::ExternalSpec,
                   &TProcItem::IsPureAsmProc, &TProcItem::MethodKind, &TProcItem::Parameters>(this,
                                                                                              TMemberItem::Published());
}

void TProcItem::WriteProperties(TDictionary& properties) const {
    TMemberItem::WriteProperties(properties);
    properties.AddInt(L"BeginLine", BeginLineValue);
    if (DeclRef) properties.Add(L"DeclRef", DeclRef->Name);
    if (ImplRef) properties.Add(L"ImplRef", ImplRef->Name);
}

// Routines of a module

bool TProcData::IsNestedProc() const { return dynamic_cast<TMemberItem*>(Parent); }
std::wstring TProcData::GetDeclaration() const { return Chrome().GetProcDeclaration(*this); }

void TProcData::Assign(const TCodeItem& source) {
    TProcItem::Assign(source);
    CopyFields<&TProcData::ShowPublic>(*this, source);
}

std::vector<TPublished> TProcData::Published() { return Publish<&TProcData::ShowPublic>(this, TProcItem::Published()); }

static const TProcData* AsProcData(const TCodeItem* item) { return dynamic_cast<const TProcData*>(item); }
static bool IsDeclared(const TProcData& routine) { return routine.IsPublic() || routine.HasDirective(pdForward); }
bool IsInterfaceProc(const TCodeItem* item) { return AsProcData(item) && IsDeclared(*AsProcData(item)); }
bool IsImplementationOnlyProc(const TCodeItem* item) { return AsProcData(item) && !IsDeclared(*AsProcData(item)); }

// Methods

void TMethodItem::SetStub(bool value) {
    IsStub = value;
    if (value) LineNr = -1;
}

static constexpr std::pair<TBindingKind, TMethodDirective> Bindings[] = {
    {bkOverride, pdOverride}, {bkVirtual, pdVirtual}, {bkDynamic, pdDynamic}, {bkMessage, pdMessage}};

TBindingKind TMethodItem::GetBindingKind() const {
    for (auto [kind, directive] : Bindings)
        if (HasDirective(directive)) return kind;
    return bkStatic;
}

void TMethodItem::SetBindingKind(TBindingKind kind) {
    for (auto [binding, directive] : Bindings)
        SetDirective(directive, binding == (kind == bkAbstract ? bkVirtual : kind));
    if (kind == bkAbstract) SetDirective(pdAbstract, true);
    if (kind == bkStatic || kind == bkMessage) SetDirective(pdAbstract, false);
}

void TMethodItem::SetAbstract(bool value) {
    SetDirective(pdAbstract, value);
    if (auto kind = GetBindingKind(); value && (kind == bkStatic || kind == bkMessage)) SetBindingKind(bkVirtual);
}

bool TMethodItem::RequiresBody() const {
    if (Directives * TMethodDirectives{pdExternal, pdAbstract, pdEmpty}) return false;
    auto* owner = GetOwnerItem();
    if (auto* type = dynamic_cast<TClassItem*>(owner)) return type->Classifier().MembersRequireBodies;
    if (auto* property = dynamic_cast<TPropertyItem*>(owner)) return property->RequiresAccessorBodies();
    return true;
}

bool TMethodItem::CanRename() const {
    return !IsCSharp() || (MethodKind != mkConstructor && MethodKind != mkDestructor && MethodKind != mkOperator);
}

std::wstring TMethodItem::GetDeclaration() const { return GetLanguage().GetMethodDeclaration(*this); }

std::vector<TPublished> TMethodItem::Published() {
    auto list = TProcItem::Published();
    list.push_back(Property(
        L"Stub", [this] { return Stub(); }, [this](bool value) { SetStub(value); }));
    return list;
}

void TMethodImplItem::Assign(const TCodeItem& source) {
    TMethodItem::Assign(source);
    if (auto* other = dynamic_cast<const TMethodImplItem*>(&source)) {
        BaseClass = other->BaseClass;
        RefBaseClass = other->RefBaseClass;
    } else if (auto* owner = source.GetOwnerItem(); owner && dynamic_cast<const TMethodItem*>(&source)) {
        BaseClass = owner->GetFullName();
        RefBaseClass = owner->GetFullArityName();
    }
}

std::vector<TPublished> TMethodImplItem::Published() {
    return Publish<&TMethodImplItem::BaseClass, &TMethodImplItem::RefBaseClass>(this, TMethodItem::Published());
}

// Method resolution clauses

// A name without a dot is the interface's.
static std::pair<std::wstring, std::wstring> ClauseParts(const TResClauseItem& clause) {
    auto parts = clause.GetLanguage().Validator().SplitQualifiedName(clause.Name);
    if (parts) return {parts.Qualifier, parts.Name};
    return {Trim(clause.Name), {}};
}

std::wstring TResClauseItem::GetInterfaceName() const { return ClauseParts(*this).first; }
std::wstring TResClauseItem::GetMethodName() const { return ClauseParts(*this).second; }

TCodeItem* TResClauseItem::FindInterface(std::wstring_view name) const {
    auto* module = GetModule();
    return module ? module->FindChild(name, {ckInterface, ckDispInterface}) : nullptr;
}

TCodeItem* TResClauseItem::FindInterfaceMethod(std::wstring_view interfaceName, std::wstring_view methodName) const {
    auto* interface = FindInterface(interfaceName);
    return interface ? interface->FindChild(methodName, ckMethod) : nullptr;
}

std::wstring TResClauseItem::GetDeclaration() const {
    return std::wstring(MethodKindToText(MethodKind)) + L" " + Name + L" = " + ImplMethod + L";";
}

void TResClauseItem::ValidateRename(const std::wstring& oldName, const std::wstring& newName) const {
    auto& names = GetLanguage().Validator();
    auto parts = names.SplitQualifiedName(newName);
    names.ValidateDottedName(names.RemoveGenericSuffix(parts.Qualifier));
    names.ValidateIdentifier(parts.Name);
    CheckNameClash(oldName, newName);
}

void TResClauseItem::AssignData(const TCodeItem& source) {
    TMemberItem::AssignData(source);
    CopyFields<&TResClauseItem::ImplMethod, &TResClauseItem::MethodKind>(*this, source);
}

std::vector<TPublished> TResClauseItem::Published() {
    return Publish<&TResClauseItem::ImplMethod, &TResClauseItem::MethodKind>(this, TMemberItem::Published());
}

std::wstring TVisibilityItem::GetDeclaration() const { return Visibility == scDefault ? L"" : GetSignature(); }
std::wstring TVisibilityItem::GetSignature() const {
    return Name.empty() ? std::wstring(GetLanguage().VisibilityToText(Visibility)) : Name;
}
