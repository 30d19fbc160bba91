#include "session/CommEndPoint.h"
#include "rtl/settings/Values.h"
#include "session/TopModuleTracker.h"
#include "sourcemodel/model/CodeItemModel.h"

namespace {

constexpr size_t NumberLength = 5;
enum TRequestNumber { rnGoToPosition = 1026, rnLocateEntity = 1027 };

// Also when it seems to be in front: the host may not have told us yet of another one, and the caret must not move there.
bool EnsureFileOpen(const std::wstring& fileName) {
    return FileExists(fileName) && FrontModule().EditorInterface().OpenModule(fileName);
}

std::wstring FileOf(const std::wstring& fileOrLanguage, const std::wstring& className) {
    const std::pair<const wchar_t*, TSourceLanguageKind> languages[] = {{L".pas", lanPascal}, {L".cs", lanCSharp}};
    for (auto [extension, language] : languages)
        if (SameText(fileOrLanguage, extension))
            return CodeItemModel().FindDeclaringModule(language, className, ClassKinds, false);
    return fileOrLanguage;
}

TCodeItem* FindEntity(TModuleItem& module, const std::wstring& className, const std::wstring& memberName) {
    auto* type = module.FindItemByArityName(className, ClassKinds);
    if (!type || memberName.empty()) return type;
    auto* member = type->FindChildByScopedName(memberName);
    if (!member) return type;
    auto* routine = dynamic_cast<TProcItem*>(member);
    return routine && routine->ImplRef ? routine->ImplRef : member;
}

}

bool TLWQCommEndPoint::Receive(const std::wstring& text) {
    if (text.size() <= NumberLength || text[0] != L'@') return false;
    auto number = TryIntegerOf(std::wstring_view(text).substr(1, NumberLength));
    constexpr size_t start = 1 + NumberLength + 1;   // behind the separator
    if (number && *number >= 0) Requests.push_back({int(*number), text.substr(std::min(start, text.size()))});
    return true;
}

void TLWQCommEndPoint::HandleNext() {
    if (Requests.empty()) return;
    const auto request = std::move(Requests.front());
    Requests.pop_front();
    auto arguments = SplitDelimited(request.Arguments);
    arguments.resize(std::max<size_t>(arguments.size(), 3));
    if (request.Number == rnGoToPosition)
        GoToPosition(arguments[0], IntegerOf<int>(arguments[1]), IntegerOf<int>(arguments[2]));
    if (request.Number == rnLocateEntity) LocateEntity(arguments[0], arguments[1], arguments[2]);
}

void TLWQCommEndPoint::GoToPosition(const std::wstring& fileName, int line, int column) {
    constexpr int linesAbove = 3;
    const TTextPos pos{std::max(line, 0), std::max(column, 0)};
    if (EnsureFileOpen(fileName)) FrontModule().EditorInterface().SetScrollPos(std::max(pos.Line - linesAbove, 0), pos);
}

void TLWQCommEndPoint::LocateEntity(const std::wstring& fileOrLanguage, const std::wstring& className,
                                    const std::wstring& memberName) {
    auto& link = FrontModule();
    if (!EnsureFileOpen(FileOf(fileOrLanguage, className)) || !link.EnsureModuleCurrent()) return;
    if (auto* entity = FindEntity(link.GetModuleItem(), className, memberName))
        link.EditorInterface().SetScrollPos(entity->GetFirstLine(),
                                            {entity->LineNr, std::max(entity->ItemStartPos - 1, 0)});
}
