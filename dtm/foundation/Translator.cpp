#include "dtm/foundation/Translator.h"

#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/LanguageSupport.h"

void CTranslator::TranslateAttributeValues(const XmlNode& node) {
  if (!node) throw CBaseException(Here(), 551);
  for (const XmlNode& attribute : node.SelectNodes(u"//@*")) {
    const Text value = attribute.Value();
    if (value.size() >= 2 && value.starts_with(u"{") && value.ends_with(u"}")) {
      attribute.SetValue(GetText(value.view().substr(1, value.size() - 2)));
    }
  }
}
