#include "engine/pascal/Navigator.h"

void TPascalNavigator::Navigate(bool) {}
void TPascalModuleEditor::NavigateEntity(bool down) { TPascalNavigator(*this).Navigate(down); }
