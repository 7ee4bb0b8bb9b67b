/*
 * Replaces texts of the form "{KEY}" by what GetText gives for the key, singly or in a document's
 * attributes.
 */
#include "dtm/foundation/Translator.h"

#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/LanguageSupport.h"

Text CTranslator::Translate(const Text& text) {
  const bool isKey = text.size() >= 2 && text.starts_with(u"{") && text.ends_with(u"}");
  return isKey ? GetText(text.view().substr(1, text.size() - 2)) : text;
}

void CTranslator::TranslateAttributeValues(const XmlNode& node) {
  if (!node) throw CBaseException(Here(), 551);
  for (const XmlNode& attribute : node.SelectNodes(u"//@*")) {
    const Text value = attribute.Value();
    // A value such as "{x" passes here, but Translate gives it back unchanged.
    if (value.starts_with(u"{")) attribute.SetValue(Translate(value));
  }
}
