#pragma once

#include <map>
#include <vector>

#include "dtm/DeviceModel/parameters/ParameterBase.h"

/// One step from a collection to a member.
struct CPathElement {
  std::int32_t value = -1;
  bool isReference = false;  ///< the value is the id of a parameter that holds the key
};
using ParameterPath = std::vector<CPathElement>;

/// A parameter without a value that leads to others of its store: a record (EReferenceStruct) or an index array
/// (EUnspecifiedParameterType).
class CCollectionParameter final : public CParameterBase {
 public:
  struct Member {
    ParameterId id;
    ParameterPath path = {};  ///< the way on when that parameter is a collection too
  };

  CCollectionParameter(ParameterId id, Text name, CVirtualMemory& store, EParameterType type,
                       std::map<std::int32_t, Member> members)
      : CParameterBase(id, std::move(name), store), type_(type), members_(std::move(members)) {}

  EParameterType GetParameterType() const override { return type_; }
  /// Throws code 512 for a key that leads nowhere.
  CParameterBase& GetMember(std::int32_t key) const;

 private:
  EParameterType type_;
  std::map<std::int32_t, Member> members_;
};

/// Walks from a parameter through collections. Ends early at the first parameter with a value; null for an unknown id.
CParameterBase* ResolveNestedParameter(const CVirtualMemory& store, ParameterId id, const ParameterPath& path);
