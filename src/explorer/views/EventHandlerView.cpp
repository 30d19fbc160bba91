#include "explorer/views/EventHandlerView.h"
#include "explorer/commands/ExplorerCommands.h"
#include "session/history/HistoryManager.h"
#include "shared/files/FileUtil.h"
#include "ui/report/Report.h"

enum TColumn : uint8_t { coComponent, coEvent, coHandler };

// The list counts them from 1: what is negative sorts backwards.
static int SortKey(int column) { return column + 1; }

TLWEventInfoForm::TLWEventInfoForm() : TForm(L"Event handler Analysis") {
    Name = L"LWEventInfoForm";
    Status.Cut = TLabel::TCut::End;
    List.Name = L"ListView";
    List.MultiSelect = true;
    List.EmptyText = L"no event handlers available";
    List.SortBy = SortKey(coHandler);
    List.OnChange = [this] { Locate(); };
    List.OnActivate = [this] {
        GoToHandler();
        FrontModule().EditorInterface().FocusEditor();
    };
    List.Menu = {ReportAction, LocateAction, RefreshAction, TItem(L"Sort on", {}, SortMenu())};
    Layout = Column(Status, List);
}

TMenu TLWEventInfoForm::SortMenu() {
    TMenu menu;
    for (int column = coComponent; column <= coHandler; column++)
        menu.emplace_back(List.Columns[size_t(column)].Text,
                          [this, key = SortKey(column)] { List.SortBy = List.SortBy == key ? -key : key; });
    return menu;
}

void TLWEventInfoForm::ShowView() {
    Refresh();
    Show();
    List.SetFocus();
}

bool TLWEventInfoForm::Key(TKey key) {
    if (key != kEscape || List.IsEditing()) return TForm::Key(key);
    Close(mrCancel);
    return true;
}

static TClassItem* DesignedClass(const TModuleItem& module) {
    auto* design = FrontModule().DesignInfo();
    return design ? dynamic_cast<TClassItem*>(module.FindItemByName(design->DesignedClassName, ckClass)) : nullptr;
}

void TLWEventInfoForm::Refresh() {
    auto* type = DesignedClass(FrontModule().GetModuleItem());
    auto& designer = FrontModule().Designer();
    std::vector<TListView::TRow> rows;
    Status.Text = L"No designer module or no designer information available";
    if (type) {
        const auto links = designer.GetEventLinks({}, type->Name);
        for (auto& [component, event, handler] : links) {
            rows.push_back({component, event, handler});
            rows.back().Picture = TPicture::EventHandler;
        }
        auto isWired = [&](auto& name) { return std::ranges::count(links, name, &TEventInfo::Handler) > 0; };
        for (auto& name : designer.GetEventHandlerNames(*type))
            if (!isWired(name)) rows.push_back({L"", L"", name});
        Status.Text = L"Designer class: " + type->Name + L" in " + ExtractFileName(FrontModule().GetFileName());
    }
    List.Rows = rows;
    SelectHandlerAtCaret();
}

void TLWEventInfoForm::SelectHandlerAtCaret() {
    const auto caret = FrontModule().EditorInterface().GetCursorPos();
    auto* item = caret ? FindChildItemAt(FrontModule().GetModuleItem(), caret->Line, caret->Column) : nullptr;
    std::vector<int> rows;
    for (int row = 0; item && row < List.RowCount(); row++)
        if (List.Rows->at(size_t(row))[coHandler] == item->Name) rows.push_back(row);
    List.Mark(rows, rows.empty() ? -1 : rows.front());
    if (!rows.empty()) List.Reveal(rows.front());
}

// The body of a handler; null: it is not there.
static TProcItem* FindHandler(const TModuleItem* module, const std::wstring& name) {
    auto* type = module ? DesignedClass(*module) : nullptr;
    auto* method = type ? dynamic_cast<TProcItem*>(type->FindChild(name, ckMethod)) : nullptr;
    return method ? &method->ImplOrSelf() : nullptr;
}

static TTextPos CaretIn(const TProcItem& body) { return {BodyLine(body), std::max(0, body.ItemStartPos - 1)}; }

TProcItem* TLWEventInfoForm::Locate() {
    if (List.ItemIndex < 0) return nullptr;
    const auto chosen = List.Rows->at(size_t(List.ItemIndex));
    if (!FrontModule().EnsureModuleCurrent()) return nullptr;
    if (List.ItemIndex < 0 || List.Rows->at(size_t(List.ItemIndex)) != chosen) {   // the module was read anew
        const int row = int(std::ranges::find(*List.Rows, chosen) - List.Rows->begin());
        if (row == List.RowCount()) return nullptr;
        List.Mark({row}, row);
    }
    if (auto* body = FindHandler(&FrontModule().GetModuleItem(), chosen[coHandler])) {
        const int line = BodyLine(*body);
        FrontModule().EditorInterface().SetScrollPos(body->GetFirstLine(), {line, ColumnIn(*body, line)});
        return nullptr;
    }
    return FindHandler(FrontModule().GetOtherHalf(), chosen[coHandler]);
}

void TLWEventInfoForm::GoToHandler() {
    if (auto* body = Locate()) NavigationHistory().NavigateTo(*CreateHistoryBookmark(body, CaretIn(*body)));
}

void TLWEventInfoForm::Report() {
    TTextOutDialog dialog;
    dialog.Title = dialog.Header = L"Event Handler Analysis";
    dialog.FontName = L"Arial";
    if (!dialog.Execute()) return;
    auto report = dialog.CreateStream();
    for (auto& row : *List.Rows)
        report->WriteLineFmt(L"%s.%s -> %s", row[coComponent], row[coEvent], row[coHandler]);
}
