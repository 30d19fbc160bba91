#include "sourcemodel/languages/KindCaptions.h"
#include "sourcemodel/languages/Classifiers.h"

namespace {
struct TCaptions {
    TCodeItemKind Kind;
    std::wstring_view One, Several;
};
}

static constexpr TCaptions Captions[] = {
    {ckNone, L"none", L"none"},
    {ckError, L"Error", L"Errors"},
    {ckModule, L"Module", L"Modules"},
    {ckUses, L"Uses clause", L"Uses clauses"},
    {ckDelegate, L"Delegate", L"Delegates"},
    {ckFunctionPointer, L"Function pointer", L"Function pointers"},
    {ckMethodReference, L"Method reference", L"Method references"},
    {ckNameSpace, L"Namespace", L"Namespaces"},
    {ckEnum, L"Enumerate", L"Enumerates"},
    {ckEnumValue, L"Enumerate value", L"Enumerate values"},
    {ckUnhandledType, L"Other Type", L"Other Types"},
    {ckProcedure, L"Procedure", L"Procedures"},
    {ckClass, {}, L"Classes"},
    {ckInterface, {}, L"Interfaces"},
    {ckRecord, {}, L"Records"},
    {ckObject, {}, L"Objects"},
    {ckDispInterface, {}, L"dispinterfaces"},
    {ckHelper, {}, L"Class Helpers"},
    {ckRecordHelper, {}, L"Record Helpers"},
    {ckField, L"Field", L"Fields"},
    {ckMethod, L"Method", L"Methods"},
    {ckMethodImpl, L"Method", L"Methods"},
    {ckProperty, L"Property", L"Properties"},
    {ckEvent, L"Event", L"Events"},
    {ckResClause, L"Method Resolution Clause", L"Method Resolution Clauses"},
    {ckVariantSection, L"Record Variant Section", L"Record Variant Sections"},
};
static constexpr TCaptions CSharpCaptions[] = {
    {ckUses, L"Using directive", L"Using directives"},
    {ckRecord, {}, L"Structs"},
};

static TCaptions Find(TCodeItemKind kind, TSourceLanguageKind language) {
    if (language == lanCSharp)
        for (auto& captions : CSharpCaptions)
            if (captions.Kind == kind) return captions;
    for (auto& captions : Captions)
        if (captions.Kind == kind) return captions;
    return {kind, L"Item", L"Items"};
}

std::wstring_view KindCaption(TCodeItemKind kind, TSourceLanguageKind language) {
    return ClassKinds.Has(kind) ? ClassKindToText(ItemKindToClassKind(kind), language) : Find(kind, language).One;
}

std::wstring_view KindsCaption(TCodeItemKind kind, TSourceLanguageKind language) {
    return Find(kind, language).Several;
}
