#include "engine/IDEServices.h"
#include "sourcemodel/model/CodeItems.h"
#include "sourcemodel/tokens/CodeText.h"

void TLWQIDEServices::Run(TIDEService service, TCodeItem*, TEditorInterface&) {
    static constexpr std::wstring_view names[] = {L"Find", L"FindInFiles", L"FindReferences", L"FindLocalReferences",
                                                  L"Rename"};
    throw EZERavuvException(L"NotImplemented:TLWQIDEServices." + std::wstring(names[service]));
}

void TLWQIDEServices::SelectEntityName(TCodeItem* entity, TEditorInterface& editor) {
    static constexpr TCodeItems kinds = EntityKinds + TCodeItems{ckNameSpace, ckEnumValue};
    if (!entity || !kinds.Has(entity->Kind)) return;
    if (auto* routine = dynamic_cast<TProcItem*>(entity); routine && routine->ImplRef) {
        auto caret = editor.GetCursorPos();
        if (caret && caret->Line >= routine->ImplRef->GetFirstLine()) entity = routine->ImplRef;
    }
    auto text = editor.GetModuleCode();
    auto tokenizer = CreateCodeTokenizer(text, entity->GetLanguageKind());
    try {
        tokenizer->GotoLine(entity->LineNr + 1, std::max(entity->ItemStartPos, 1));
    } catch (const ETokenError&) {   // the text is shorter by now
        return;
    }
    while (tokenizer->NextToken() != tkEnd) {
        if (tokenizer->TokenKind != tkWord || !entity->SameName(tokenizer->TokenText())) continue;
        return editor.SetCursorPos({tokenizer->GetLineNr() - 1, tokenizer->GetTokenPos() - 1});
    }
}
