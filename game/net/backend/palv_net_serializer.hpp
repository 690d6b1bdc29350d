// Records to bytes or JSON text and back. Reading never throws: what is no such record reads as nothing.
#pragma once
#include "game/core/palvenor_utils.hpp"
#include "records/record.hpp"

struct PalvNetSerializer {  // for whoever sends or asks
  template <class T>
  static records::Bytes GetProtobufByte(const T& record) {
    return records::write_proto(record);
  }
  template <class T>
  static std::optional<T> GetProtoBufStruct(const records::Bytes& bytes) {
    std::string why_not;
    auto record = records::read_proto<T>(bytes, &why_not);
    if (!record) PalvenorUtils::Log("Exception" + why_not);
    return record;
  }
  template <class T>
  static std::string GetJson(const T& record) {
    return records::write_json(record);
  }
  template <class T>
  static std::optional<T> GetJsonStruct(const std::string& text) {
    try {
      return records::read_json<T>(text);
    } catch (const std::exception& error) {
      PalvenorUtils::Log(std::string("PalvNetSerializer,GetJsonStruct Exception : ") + error.what());
      return {};
    }
  }
};
