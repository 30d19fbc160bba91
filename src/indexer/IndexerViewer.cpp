#include "indexer/IndexerViewer.h"
#include "indexer/IndexerServices.h"
#include "rtl/text/Chars.h"
#include "rtl/text/Format.h"
#include "session/TopModuleTracker.h"
#include "shared/files/FileUtil.h"
#include "sourcemodel/cache/ModuleTexts.h"
#include "ui/report/Report.h"

using namespace std::chrono_literals;

TSourceIndexerViewer::TSourceIndexerViewer(TControl& owner, const TIndexerSettings& settings)
    : TTreeView(owner), Settings(settings) {
    OpenTimer.SetInterval(100);
    OnExpand = [this](TTreeNode& node) { FillOrWait(node); };
    OnPaintText = [this](TCanvas& canvas, int row, TRect place) { PaintNode(canvas, NodeAt(row), place); };
    OnHint = [this](int row, THint& hint) {
        auto& node = NodeAt(row);
        if (!LineOf(node)) hint.Text = ExtractFileName(node.Key) + L" in\r\n" + node.Key;
    };
    OnChange = [this] {
        if (Settings.AutoExpand && *Selected) Expand(**Selected, true);
    };
    OnClick = [this] {
        if (*Selected && LineOf(**Selected)) ShowCurrent();
    };
    OnActivate = [this] { GoToCurrent(); };
    OnDoubleClick = [this] {
        if (!LineOf(**Selected)) return;   // it has opened or closed
        if (Desktop->Held() & kCtrl)
            GoToCurrent();
        else
            ShowCurrent();
    };
}

// What it shows

void TSourceIndexerViewer::ShowFiles(const TLines& names, const TWordSearch& search) {
    const bool isNew = search.Text != Search.Text;
    Seen = SeenFiles();
    FilesToOpen.clear();
    Search = search;
    Files.clear();
    for (auto& name : names)
        Files.push_back({name, {}});
    FillUntil = Clock().Ticks() + 5ms;
    Refill([this] { Fill(); }, isNew ? TTreePast() : Past());
    FillUntil = std::chrono::milliseconds::max();
    for (auto* file : FilesToOpen)
        file->MayHaveNodes = true;
    OpenTimer.SetEnabled(!FilesToOpen.empty());
    if (*Selected || Files.empty()) return;
    Selected = &Root.Nodes.front();
    if (Files.size() <= 2) ExpandAll(Root, true);
}

void TSourceIndexerViewer::SearchAgain(const TWordSearch& search) {
    TLines names;
    for (auto& file : Files)
        names.push_back(file.Name);
    ShowFiles(names, search);
}

void TSourceIndexerViewer::Fill() {
    LineSpace = Settings.LineSpace;
    for (size_t i = 0; i < Files.size(); i++) {
        auto& name = Files[i].Name;
        auto& node = Root.Add(ExtractFileName(name) + L" in " + name,
                              {.Item = int(i), .Back = ColorOf(Settings.FileColor)});
        node.Key = name;
        node.MayHaveNodes = true;
    }
}

std::wstring LineNumberOf(const TMatchingLine& line) {
    const auto number = Format(L"%-5d", line.First.Line + 1);
    return line.Columns.size() > 1 ? number + Format(L" [%d]", line.Columns.size()) : number;
}

std::set<std::wstring> TSourceIndexerViewer::SeenFiles() const {
    std::set<std::wstring> names;
    auto add = [&](const TTreeNode& node) { names.insert(node.Parent == &Root ? node.Key : node.Parent->Key); };
    for (int row = Top; row < std::min(RowCount(), Top + PageRows() + 1); row++)
        add(NodeAt(row));
    if (*Selected) add(**Selected);
    return names;
}

// Thousands of files may have been open before. Those that the user doesn't see are closed for now.
void TSourceIndexerViewer::FillOrWait(TTreeNode& file) {
    if (Clock().Ticks() < FillUntil || Seen.contains(file.Key)) return FillLines(file);
    FilesToOpen.push_back(&file);
    file.MayHaveNodes = false;
}

void TSourceIndexerViewer::FillLines(TTreeNode& file) {
    if (file.Parent != &Root || !file.Nodes.empty()) return;
    const TColor back = Settings.MatchLineColor == WindowColor ? -1 : ColorOf(Settings.MatchLineColor);
    auto& lines = LinesOf(FileOf(file));
    for (size_t i = 0; i < lines.size(); i++)
        file.Add(LineNumberOf(lines[i]) + L" " + lines[i].Text, {.Item = int(i), .Back = back});
}

const std::vector<TMatchingLine>& TSourceIndexerViewer::LinesOf(TFile& file) {
    if (!file.Lines) {
        file.Lines.emplace();
        try {
            file.Lines = MatchingLines(ModuleTexts().LoadFileText(file.Name), Search);
        } catch (const EError&) {
            // It may have gone since then.
        } catch (...) {
            file.Lines.reset();
            throw;
        }
    }
    return *file.Lines;
}

TSourceIndexerViewer::TFile& TSourceIndexerViewer::FileOf(const TTreeNode& node) {
    return Files[size_t(node.Parent == &Root ? node.Item : node.Parent->Item)];
}

const TMatchingLine* TSourceIndexerViewer::LineOf(const TTreeNode& node) {
    return node.Parent == &Root ? nullptr : &LinesOf(FileOf(node))[size_t(node.Item)];
}

void TSourceIndexerViewer::OpenAllFiles() {
    FilesToOpen.clear();
    for (auto& file : Root.Nodes)
        FilesToOpen.push_back(&file);
    OpenSomeFiles();
}

void TSourceIndexerViewer::OpenSomeFiles() {
    try {
        OpenNextFiles();
    } catch (const std::bad_alloc&) {
        const bool isHalfFilled = !FilesToOpen.empty() && !FilesToOpen.front()->Expanded;
        if (isHalfFilled) FilesToOpen.front()->Nodes.clear();
        FilesToOpen.clear();
        OpenTimer.SetEnabled(false);
        throw EZERavuvException(L"There is no memory to open more files");
    }
}

void TSourceIndexerViewer::OpenNextFiles() {
    const auto end = Clock().Ticks() + 40ms;
    TTreeNode* const first = RowCount() ? &NodeAt(Top) : nullptr;
    size_t lines = size_t(RowCount()) - Files.size();
    for (; !FilesToOpen.empty() && lines < MostLines && Clock().Ticks() < end; FilesToOpen.pop_front()) {
        auto& file = *FilesToOpen.front();
        if (file.Expanded) continue;
        FillLines(file);
        file.Expanded = true;
        lines += file.Nodes.size();
    }
    const bool isEnough = lines >= MostLines && !FilesToOpen.empty();
    if (isEnough) FilesToOpen.clear();
    OpenTimer.SetEnabled(!FilesToOpen.empty());
    Changed(TAspect::Expanded);
    if (first) ScrollTo(first->Row);   // what the user sees stays there
    if (isEnough) throw EZERavuvException(Format(L"%d lines are open now. The other files stay closed", lines));
}

void TSourceIndexerViewer::CloseAllFiles() {
    FilesToOpen.clear();
    ExpandAll(Root, false);
}

// Ways into the editor

bool TSourceIndexerViewer::OpenCurrent() {
    if (!*Selected || !SourceIndexerServices().CanOpenFiles()) return false;
    auto& editor = FrontModule().EditorInterface();
    const auto name = FileOf(**Selected).Name;
    const auto* line = LineOf(**Selected);
    const TTextPos place = line ? line->First : TTextPos();
    if (!editor.OpenModule(name)) throw EZERavuvException(Format(L"%s could not be opened", name));
    if (!line) return true;
    constexpr int linesAbove = 3;
    editor.SetScrollPos(std::max(0, place.Line - linesAbove), place);
    return true;
}

void TSourceIndexerViewer::GoToCurrent() {
    if (OpenCurrent()) FrontModule().EditorInterface().FocusEditor();
}

// Going to the editor may have made the host close this window.
void TSourceIndexerViewer::ShowCurrent() {
    if (!OpenCurrent()) return;
    SourceIndexerServices().ShowIndexerWindow();
    const auto& window = Form().Window;
    if (!window || window->See().Visible) SetFocus();
}

void TSourceIndexerViewer::StepMatch(TSearchDirection direction) {
    if (Files.empty()) return;
    const int step = direction == sdNext ? 1 : -1;
    const TTreeNode& from = *Selected ? **Selected : Root.Nodes.front();
    int file = from.Parent == &Root ? from.Item : from.Parent->Item;
    int line = from.Item + step;
    if (from.Parent == &Root) line = direction == sdNext ? 0 : -1;
    while (line < 0 || line >= int(LinesOf(Files[size_t(file)]).size())) {
        file += step;
        if (file < 0 || file >= int(Files.size())) return;
        line = direction == sdNext ? 0 : int(LinesOf(Files[size_t(file)]).size()) - 1;
    }
    auto& node = *std::next(Root.Nodes.begin(), file);
    Expand(node, true);
    const int top = Top;
    Selected = &*std::next(node.Nodes.begin(), line);
    if (Top != top) ScrollTo(Current() - PageRows() / 2);   // the matches around it are seen, too
    OpenCurrent();
}

bool TSourceIndexerViewer::Key(TKey key) {
    if (key == kSpace) {
        ShowCurrent();
        return true;
    }
    if (key == (kShift | kRight) && *Selected && !LineOf(**Selected)) {
        OpenAllFiles();
        return true;
    }
    const bool isCommand = key == (kCtrl | kLeft) || key == (kCtrl | kRight);   // for all files
    return !isCommand && TTreeView::Key(key);
}

bool TSourceIndexerViewer::Char(wchar_t c) {
    if (!IsIdentChar(c)) return false;
    OnType(c);
    return true;
}

void TSourceIndexerViewer::Report() {
    const auto report = ExecuteTextOutDialog(L"Search matches: " + Search.Text, L"Source Indexer");
    if (!report) return;
    const TBusy busy;
    for (auto& file : Files) {
        const bool isOpen = file.Lines.has_value();
        if (!LinesOf(file).empty()) report->WriteLine(file.Name);
        for (auto& line : *file.Lines)
            report->WriteLine(Format(L"\t%-5d  %s", line.First.Line + 1, line.Text));
        if (!isOpen) file.Lines.reset();   // those of all files may need much memory
    }
}
