#include "session/EntityTracker.h"
#include "sourcemodel/languages/KindCaptions.h"

static std::wstring PathText(const TCodeItem& item) {
    switch (item.Kind) {
    case ckUses: return std::wstring(KindCaption(ckUses, item.GetLanguageKind()));
    case ckVisibility: return item.GetDeclaration();
    case ckVariantSection: return L"variant section";
    default: return item.Name;
    }
}

static std::wstring Signature(const TCodeItem& item) {
    if (auto* routine = dynamic_cast<const TProcItem*>(&item)) return routine->GetParamSignature();
    if (auto* property = dynamic_cast<const TPropertyItem*>(&item)) return property->GetArraySignature();
    return {};
}

void DescribeEntity(TCodeItem& entity, TCurrentEntityInfo& info) {
    constexpr TCodeItems topLevel = ClassKinds + TCodeItems{ckNameSpace, ckEnum};
    for (TCodeItem* item = &entity; item && item->Kind != ckModule;) {
        if (auto text = PathText(*item); !text.empty()) {
            info.DisplayPath += (info.DisplayPath.empty() ? L"" : L">>") + text;
            info.LocationPath = text + (info.LocationPath.empty() ? L"" : L"." + info.LocationPath);
        }
        info.LocationPath += Signature(*item);
        auto* routine = dynamic_cast<TProcItem*>(item);
        if (routine && routine->DeclRef) {   // from the implementation on through its class
            info.LocationPath += L'|';
            item = routine->DeclRef->GetOwnerItem();
            continue;
        }
        auto* owner = item->GetOwnerItem();
        if (topLevel.Has(item->Kind) && owner && owner->Kind == ckModule) return;
        item = owner;
    }
}

TCurrentEntityTracker::TCurrentEntityTracker() {
    Timer.SetInterval(MainOptions().EntityTrackInterval);
    ForceUpdate();
}

// It is asked all the time: a host that fails must not show an error each time.
static std::optional<TTextPos> CaretIn(TEditorInterface& editor) {
    try {
        return editor.GetCursorPos();
    } catch (const EError&) {
        return {};
    }
}

TCurrentEntityInfo TCurrentEntityTracker::Evaluate() const {
    TCurrentEntityInfo info{.FileName = Link.GetFileName()};
    if (info.FileName.empty()) return info;
    info.State = esUnknown;
    if (!Link.HasCurrentModule() || Link.Synchronizer().IsUpdating()) return info;
    auto cursor = CaretIn(Link.EditorInterface());
    if (!cursor) return info;
    info.Cursor = *cursor;
    info.Item = FindChildItemAt(Link.GetModuleItem(), cursor->Line, cursor->Column);
    info.State = info.Item ? esFound : esNone;
    if (info.Item) DescribeEntity(*info.Item, info);
    return info;
}

void TCurrentEntityTracker::Update() {
    auto before = Info.State;
    Info = Evaluate();
    bool changed = std::exchange(Forced, false) || Info.State != before;
    if (Info.State == esNone) ReportedPath.clear();
    if (Info.State == esFound && Info.LocationPath != ReportedPath) {
        ReportedPath = Info.LocationPath;
        changed = true;
    }
    Timer.SetEnabled(!Info.FileName.empty());
    if (changed) OnEntityChanged.Notify(Info);
    OnEntityEvaluated.Notify(Info);
}

void TCurrentEntityTracker::ForceUpdate() {
    Forced = true;
    Update();
}

void TCurrentEntityTracker::ModuleEvent(TModuleEvent event) {
    if (event == meAttached) ReportedPath.clear();
    if (event == meAttached || (event == meRefreshed && !Link.IsAttaching())) ForceUpdate();
}
