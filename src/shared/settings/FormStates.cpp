#include "shared/settings/FormStates.h"
#include <algorithm>

static const struct {
    const wchar_t* Name;
    int TRect::*Value;
} Places[] = {{L"Left", &TRect::Left}, {L"Top", &TRect::Top}, {L"Width", &TRect::Width}, {L"Height", &TRect::Height}};
static constexpr wchar_t DpiOfSize[] = L"PixelsPerInch";

TFormStateStore& FormStateStore() {
    static TFormStateStore store;
    return store;
}

static TRect Span(int left, int top, int right, int bottom) { return {left, top, right - left, bottom - top}; }
static int Right(const TRect& r) { return r.Left + r.Width; }
static int Bottom(const TRect& r) { return r.Top + r.Height; }

static TRect Common(const TRect& a, const TRect& b) {   // with a negative size when they have nothing in common
    return Span(std::max(a.Left, b.Left), std::max(a.Top, b.Top), std::min(Right(a), Right(b)),
                std::min(Bottom(a), Bottom(b)));
}

static TRect Around(const std::vector<TRect>& areas) {
    TRect all = areas.at(0);
    for (auto& a : areas)
        all = Span(std::min(all.Left, a.Left), std::min(all.Top, a.Top), std::max(Right(all), Right(a)),
                   std::max(Bottom(all), Bottom(a)));
    return all;
}

static int64_t VisibleArea(const TRect& form, const TRect& screen) {
    auto common = Common(form, screen);
    return int64_t(std::max(0, common.Width)) * std::max(0, common.Height);
}

static TRect MovedInto(TRect form, const TRect& screen) {
    form.Left = std::max(screen.Left, std::min(form.Left, Right(screen) - form.Width));
    form.Top = std::max(screen.Top, std::min(form.Top, Bottom(screen) - form.Height));
    return form;
}

std::optional<TRect> TFormStateStore::RestoreForm(const std::wstring& name, const TRect& form, bool sizeable,
                                                  const std::vector<TRect>& workAreas, int dpi) const {
    auto state = States.find(name);
    if (state == States.end() || !state->second.Bounds || workAreas.empty()) return {};

    TRect place = *state->second.Bounds;
    if (const int former = state->second.Dpi; former > 0) {
        place.Width = place.Width * dpi / former;
        place.Height = place.Height * dpi / former;
    }
    if (!sizeable || place.Width < 1 || place.Height < 1) {
        place.Width = form.Width;
        place.Height = form.Height;
    }
    TRect visible = Common(place, Around(workAreas));
    if (visible.Width <= 32 || visible.Height <= 32) return {};
    if (sizeable) place = visible;   // a fixed form keeps its size, or its controls would be cut off

    auto less = [&](auto& a, auto& b) { return VisibleArea(place, a) < VisibleArea(place, b); };
    return MovedInto(place, *std::max_element(workAreas.begin(), workAreas.end(), less));
}

void TFormStateStore::SaveForm(const std::wstring& name, const TRect& form, bool sizeable, int dpi) {
    auto& state = States[name];
    state.Bounds = sizeable ? form : TRect{form.Left, form.Top};
    state.Dpi = dpi;
}

// Version 2 kept all forms under the names of their classes, where some have names without the T by now.
TDictionary& TFormStateStore::CustomState(const std::wstring& name) {
    const auto former = States.find(L"T" + name);
    if (former != States.end()) States.try_emplace(name, former->second);
    return States[name].Custom;
}

void TFormStateStore::RestoreProperties(const std::wstring& name, TPersistent& form, const TLines& properties) const {
    auto state = States.find(name);
    if (state == States.end()) return;
    for (auto& property : properties)
        if (auto& custom = state->second.Custom; custom.Contains(property))
            SetPropertyText(form, property, custom.Value(property));
}

void TFormStateStore::SaveProperties(const std::wstring& name, TPersistent& form, const TLines& properties) {
    std::wstring value;
    for (auto& property : properties)
        if (GetPropertyText(form, property, value)) States[name].Custom.SetValue(property, value);
}

static bool IsPlace(const std::wstring& name) {
    return SameText(name, DpiOfSize) ||
           std::any_of(std::begin(Places), std::end(Places), [&](auto& place) { return SameText(place.Name, name); });
}

static TRect ReadPlace(const TStore& store, const std::wstring& name) {
    TRect bounds;
    for (auto& place : Places)
        bounds.*place.Value = store.ReadInteger(name, place.Name, 0);
    return bounds;
}

void TFormStateStore::LoadFromStore(const TStore& store) {
    States.clear();
    for (auto& name : store.ReadSections()) {
        auto& state = States[name];
        state.Dpi = store.ReadInteger(name, DpiOfSize, 0);
        for (auto& ident : store.ReadSection(name)) {
            if (!IsPlace(ident))
                state.Custom.Add(ident, store.ReadString(name, ident));
            else if (!state.Bounds)
                state.Bounds = ReadPlace(store, name);
        }
    }
}

static void WritePlace(TStore& store, const std::wstring& name, const TRect& bounds, int dpi) {
    const bool sizeable = bounds.Width > 0 && bounds.Height > 0;
    if (sizeable && dpi > 0) store.WriteNumber(name, DpiOfSize, dpi);
    for (auto& place : Places)
        if (sizeable || place.Value == &TRect::Left || place.Value == &TRect::Top)
            store.WriteNumber(name, place.Name, bounds.*place.Value);
}

void TFormStateStore::SaveToStore(TStore& store) const {
    for (auto& [name, state] : States) {
        store.EraseSection(name);   // a setting that the form no longer has would come back
        if (state.Bounds) WritePlace(store, name, *state.Bounds, state.Dpi);
        for (auto& setting : state.Custom)
            if (!IsPlace(setting.Name)) store.WriteString(name, setting.Name, setting.Value);
    }
}
