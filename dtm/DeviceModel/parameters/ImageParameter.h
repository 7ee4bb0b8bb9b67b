#pragma once

#include "dtm/DeviceModel/parameters/ParameterBase.h"

/// A parameter without a value that stands for a picture.
class CImageParameter final : public CParameterBase {
 public:
  CImageParameter(ParameterId id, Text name, CVirtualMemory& store, Text imagePath)
      : CParameterBase(id, std::move(name), store), imagePath_(std::move(imagePath)) {}

  EParameterType GetParameterType() const override { return EImageParameter; }
  /// The text key of the path.
  const Text& GetImagePath() const { return imagePath_; }

 private:
  Text imagePath_;
};
