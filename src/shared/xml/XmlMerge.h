#pragma once
#include "shared/xml/XmlFiles.h"

// Several hosts of one user save the same file.

// Brings into `mine` what others have changed: `file` is what the file says now, `before` what `mine` came from. What both
// have changed stays as it is in `mine`. Elements are the same if their names are, and their attributes "name".
void MergeXml(TXMLElement& mine, const TXMLElement& before, const TXMLElement& file);

// Saves a document that came from the text `before`, with what others have changed in the file since.
void SaveMerged(const TPath&, TXMLDocument& mine, std::wstring_view before);
