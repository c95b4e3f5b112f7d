/*
 * Does the part of making and parsing requests that needs no template: the typed Make in the
 * header fills in parser and callback around the plain descriptor built here.
 */
#include "server/GameRequestDesc.h"

#include "engine/record/LongJson.h"
#include "engine/record/Record.h"
#include "server/GameRequest.h"

namespace game {

RECORD_ENUM(GameResponseType, OK, BadRequest, NotAuthorized, NotFound, RequestTimeout, Conflict, ServerError, UnknownError, SpecifiedError,
            RequestLock, InvalidBody)

RECORD(NoData, )

Ptr<GameRequestDesc> GameRequestMaker::Make(const String& path, const RecordType* type, Ptr<void> data, GameRequestOption option) {
    const auto desc = std::make_shared<GameRequestDesc>();
    // Counted up before use, so the first request after ResetReqId has number 1.
    desc->reqId = ++*_reqId;
    desc->path = path;
    desc->dataType = type;
    desc->data = std::move(data);
    desc->option = option;
    return desc;
}

Ptr<void> GameRequestMaker::Parse(std::string_view json, const RecordType& type) {
    // Empty text gives null and no ResponseError, so whoever takes the record must be ready for
    // null.
    if (json.empty()) return nullptr;
    String error;
    Ptr<void> record = type.create();
    if (!ReadLongJson(json, type, record.get(), &error)) throw ResponseError("the answer is no " + std::string(type.name) + ": " + error);
    return record;
}

}  // namespace game
