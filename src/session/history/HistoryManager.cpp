/*
 * Keeps the visited places, oldest first, and takes the user back to them. Places enter through
 * Add, which holds an entity once and drops the oldest beyond the limit. Show follows an entity to
 * its present line before it scrolls. NavigateTo joins the two: it notes the place being left,
 * opens the file, shows the target and puts it last if it was listed. Validate checks the entries
 * against the cached modules.
 */
#include "session/history/HistoryManager.h"
#include "rtl/text/Format.h"
#include "session/EntityTracker.h"
#include "session/history/HistoryOptions.h"
#include "shared/files/FileUtil.h"

bool TLWQHistoryItem::Resolve(TCodeItem& root) {
    const int before = Line;
    auto* entity = Locate(root);
    if (!entity) return false;
    // The view moves along with the entity: when Line goes from 50 to 60, a TopLine of 45 becomes
    // 55. Locate has already changed Line, hence the copy taken before it.
    if (TopLine >= 0) TopLine += Line - before;
    if (TopLine > Line) TopLine = -1;
    if (Line + LineOffset > entity->GetEndLine()) {   // it has become shorter
        LineOffset = entity->GetEndLine() - Line;
        Column = 0;
    }
    return true;
}

// Line and caret are left out, so a second visit elsewhere in the same method replaces the first.
bool TLWQHistoryItem::SameEntry(const TLWQHistoryItem& other) const {
    return Kind == other.Kind && SameText(Name, other.Name) && SameText(Container, other.Container) &&
           SameText(Signature, other.Signature) && SameText(FileName, other.FileName);
}

// Adding

void TLWQHistoryManager::Add(TLWQHistoryItem entry) {
    std::erase_if(Entries, [&](auto& older) { return older.SameEntry(entry); });
    Entries.push_back(std::move(entry));
    const auto limit = size_t(HistoryOptions().HistoryLimit);
    if (Entries.size() > limit) Entries.erase(Entries.begin(), Entries.end() - std::ptrdiff_t(limit));
}

std::optional<TLWQHistoryItem> CreateHistoryBookmark(TCodeItem* item, std::optional<TTextPos> caret) {
    TLWQHistoryItem entry;
    auto* entity = entry.Capture(item);
    if (!entity) return {};
    entry.FileName = entity->GetModuleFileName();
    entry.TopLine = entity->GetFirstLine();
    entry.Column = std::max(0, entity->ItemStartPos - 1);
    if (caret && caret->Line >= entry.TopLine && caret->Line <= entity->GetEndLine()) {
        entry.LineOffset = caret->Line - entry.Line;
        entry.Column = caret->Column;
    }
    return entry;
}

bool TLWQHistoryManager::AddCaptured(TCodeItem* item, std::optional<TTextPos> caret) {
    auto entry = CreateHistoryBookmark(item, caret);
    if (entry) Add(std::move(*entry));
    // Moving the value out does not empty the optional, so this still tells whether there was an
    // entity.
    return entry.has_value();
}

void TLWQHistoryManager::AddCodeItem(TCodeItem* item) {
    auto* entity = FindEntityItem(item);
    if (entity && HistoryOptions().Filter->Has(entity->Kind)) AddCaptured(entity);
}

static std::optional<TTextPos> CaretInCurrentModule() {
    // The caret is looked up in the model, so the model has to match the text first.
    if (!FrontModule().EnsureModuleCurrent()) return {};
    return FrontModule().EditorInterface().GetCursorPos();
}

static TCodeItem* ItemAt(TTextPos caret) {
    return FindChildItemAt(FrontModule().GetModuleItem(), caret.Line, caret.Column);
}

bool TLWQHistoryManager::CaptureCurrent() {
    auto caret = CaretInCurrentModule();
    return caret && AddCaptured(ItemAt(*caret), caret);
}

static std::optional<TLWQHistoryItem> MethodAtCaret() {
    auto caret = CaretInCurrentModule();
    auto* routine = caret ? dynamic_cast<TProcItem*>(FindEntityItem(ItemAt(*caret))) : nullptr;
    if (!routine) return {};
    return CreateHistoryBookmark(&routine->ImplOrSelf(), caret);
}

// Going there

// In the module that is in front.
static void Show(TLWQHistoryItem& place) {
    constexpr int mostLinesAbove = 40;
    auto& link = FrontModule();
    // If the entity is not found, the place keeps its old line and is shown there. A mere line
    // (ckNone) has nothing to follow.
    if (place.Kind != ckNone && link.EnsureModuleCurrent()) place.Resolve(link.GetModuleItem());
    const int top = place.TopLine < 0 ? place.Line : std::max(place.TopLine, place.Line - mostLinesAbove);
    link.EditorInterface().SetScrollPos(top, {place.Line + place.LineOffset, place.Column});
}

void TLWQHistoryManager::NavigateTo(TLWQHistoryItem place) {
    // Taken before the file is opened, as the caret is then in another module, but added only
    // after that has succeeded: a failure leaves the history as it was.
    auto left = HistoryOptions().AddSampledMethods ? MethodAtCaret() : std::nullopt;
    // Also when it seems to be in front: the host may not have told us yet of another one.
    if (!FrontModule().EditorInterface().OpenModule(place.FileName))
        throw EZERavuvException(Format(L"%s could not be opened", place.FileName));
    Show(place);
    if (left) Add(std::move(*left));
    const bool isListed = std::ranges::any_of(Entries, [&](auto& entry) { return entry.SameEntry(place); });
    if (isListed) Add(std::move(place));
    CurrentEntityTracker().ForceUpdate();
}

void TLWQHistoryManager::GoBack() {
    // The capture puts the current entity last, so the place before it is the second from the end.
    // From A, B, C with the caret in C this goes to B and leaves A, C, B; the next call returns to
    // C.
    const size_t back = CaptureCurrent() ? 2 : 1;
    if (Entries.size() >= back) NavigateTo(Entries[Entries.size() - back]);
}

void TLWQHistoryManager::SetLastEditPosition(const std::wstring& fileName, int topLine, int line) {
    // Kind stays ckNone, so Show goes to this line as it was recorded.
    LastEditPosition.FileName = fileName;
    LastEditPosition.TopLine = topLine;
    LastEditPosition.Line = line;
}

void TLWQHistoryManager::GoToLastEditPosition() {
    if (!HasLastEditPosition()) return;
    NavigateTo(LastEditPosition);
    FrontModule().EditorInterface().FocusEditor();
}

std::unique_ptr<TRestorePoint> TLWQHistoryManager::TEntityRestorePoints::Create(TCodeItem& item) {
    struct TPlace : TRestorePoint {
        TLWQHistoryItem Place;
        void Return() override { Show(Place); }
    };
    auto entry = CreateHistoryBookmark(&item, FrontModule().EditorInterface().GetCursorPos());
    if (!entry) return nullptr;
    auto place = std::make_unique<TPlace>();
    place->Place = std::move(*entry);
    return place;
}

// What is gone

static bool IsGone(TLWQHistoryItem& entry) {
    auto module = ModuleCache().FindByFileName(entry.FileName);
    // An entry stays when its module is not cached or its model is not whole: not being found
    // proves nothing then.
    return module && !entry.Resolve(module->ModuleItem()) && IsWhole(*module);
}

void TLWQHistoryManager::Validate() {
    std::erase_if(Entries, IsGone);
    // Add changes Entries, so the loop runs over a copy. Adding each one again in order keeps the
    // sequence, and of two equal entries the later one remains.
    for (auto& entry : std::vector(Entries))   // two that were different may have the same name now
        Add(entry);
}
