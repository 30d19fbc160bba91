#include "engine/pascal/ParamDetection.h"
#include "engine/pascal/PascalEditor.h"

TPascalParamDetector::TPascalParamDetector(const TPascalModuleEditor& editor, const TProcItem&, TCodeItem* context)
    : Editor(editor), Context(context) {}

std::unique_ptr<TPascalParamDetector> TPascalModuleEditor::CreateParamDetector(TCodeItem* container, TProcItem& routine) {
    return std::make_unique<TPascalParamDetector>(*this, routine, container);
}
