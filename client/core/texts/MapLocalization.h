#pragma once

#include "client/core/texts/Localization.h"

#include <memory>
#include <string>

// The texts of one battlefield in one language: from the device when they are current, else from the battlefield's
// archive.
class MapLocalization {
public:
    struct Source {
        int32_t battlefield = 0;
        std::string name; // for the log
        std::string mapFile;
        std::string mapUrl; // the folder of its archive
        int64_t lastestVersion = -1;
    };
    explicit MapLocalization(Source source) : _source(std::move(source)) {}

    static Routine Load(std::shared_ptr<MapLocalization> map, Language language);

    Localization::Texts strDic;
    // Empty after success, else a text.
    std::string error;

private:
    struct Cached {
        int64_t version = -1;
        Language language = Language::none;
    };
    std::string GetCacheFileName() const;
    std::string TextFileName(Language language) const;
    bool NeedsArchive(const Cached& cached, Language language) const;
    Cached LoadFromCache(Language language);
    void LoadTextFile(Language language);
    void Save(Language language) const;

    Source _source;
};
