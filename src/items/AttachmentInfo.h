#pragma once
#include "engine/data/Asset.h"

// A part that guns can be fitted with, whichever gun it is on: data/Attachments/RedDot.attachment.json
class AttachmentInfo : public Asset {
    RECORD_ASSET(AttachmentInfo, ".attachment.json")
public:
    const std::string& NameLocalized() const { return _nameLocalized; }
    const std::string& DescriptionLocalized() const { return _descriptionLocalized; }

private:
    std::string _nameLocalized, _descriptionLocalized;
};
