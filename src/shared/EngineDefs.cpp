#include "shared/EngineDefs.h"
#include "rtl/settings/EnumTables.h"
#include "rtl/text/Format.h"

using TWord = std::wstring_view;

std::wstring_view InterfaceRootToText(TInterfaceRoot root) {
    static constexpr TWord names[] = {L"IInterface", L"IUnknown", L""};
    static_assert(HasEach<TInterfaceRoot>(names));
    return names[root];
}

std::wstring_view VisibilityToText(TVisibility visibility) {
    static constexpr TWord words[] = {L"default",   L"strict private", L"private",   L"strict protected",
                                      L"protected", L"public",         L"published", L"automated"};
    static_assert(HasEach<TVisibility>(words));
    return words[visibility];
}

std::wstring_view CSharpVisibilityToText(TVisibility visibility) {
    static constexpr TWord words[] = {L"default", L"private", L"internal", L"protected", L"protected internal",
                                      L"public",  L"public",  L"public"};
    static_assert(HasEach<TVisibility>(words));
    return words[visibility];
}

std::wstring_view ChromeVisibilityToText(TVisibility visibility) {
    static constexpr TWord words[] = {L"default",
                                      L"private",
                                      L"assembly",
                                      L"protected",
                                      L"assembly or protected",
                                      L"public",
                                      L"assembly and protected",
                                      L"public"};
    static_assert(HasEach<TVisibility>(words));
    return words[visibility];
}

std::wstring_view MethodKindToText(TMethodKind kind) {
    static constexpr TWord words[] = {L"constructor", L"destructor", L"procedure", L"function", L"operator", L"method"};
    static_assert(HasEach<TMethodKind>(words));
    return words[kind];
}

std::wstring_view ChromeMethodKindToText(TMethodKind kind) {
    return kind == mkDestructor ? TWord(L"finalizer") : MethodKindToText(kind);
}

static constexpr TWord BindingWords[] = {L"static", L"virtual", L"virtual", L"override", L"dynamic", L"message"};
static_assert(HasEach<TBindingKind>(BindingWords));

std::wstring_view BindingKindToText(TBindingKind kind) { return BindingWords[kind]; }

bool TextToBindingKind(std::wstring_view text, TBindingKind& kind) {
    for (int i = bkStatic; i <= bkMessage; i++) {
        if (!SameText(text, BindingWords[i])) continue;
        kind = TBindingKind(i);
        return true;
    }
    return false;
}

std::wstring_view CallConventionToText(TCallConvention convention) {
    static constexpr TWord words[] = {L"default", L"register", L"pascal",   L"cdecl",
                                      L"stdcall", L"export",   L"safecall", L"far"};
    static_assert(HasEach<TCallConvention>(words));
    return words[convention];
}

std::wstring_view HintDirectiveToText(THintDirective directive) {
    static constexpr TWord words[] = {L"deprecated", L"platform", L"library", L"experimental"};
    static_assert(HasEach<THintDirective>(words));
    return words[directive];
}

static std::wstring VersionKey(const wchar_t* baseKey, int majorVersion) {
    return Format(L"%s\\%d.0", baseKey, majorVersion);
}

std::wstring ProductRegistryKeyOfVersion(int majorVersion) {
    return VersionKey(L"Software\\Loomwright\\LWQVS", majorVersion);
}
std::wstring OrvelRegistryKeyOfVersion(int majorVersion) {
    return VersionKey(L"Software\\Loomwright\\Orvel", majorVersion);
}
