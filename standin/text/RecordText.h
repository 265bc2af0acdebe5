#pragma once

#include "protocol/codec/Type.h"
#include "standin/text/Facts.h"
#include "standin/text/Words.h"

namespace standin {

// Fills records with fields as a person writes them. What can't be is a fault that names file and line.
class RecordText {
public:
    // A field can also stand for one of the request that is being answered.
    RecordText(Words& words, const qvio::Type& request, const void* asked, const Facts& facts);

    // Fields up to a bracket, an arrow or a line that starts at its edge. Gives back those that were set.
    std::vector<const qvio::Field*> Read(const qvio::Type& type, void* to);
    // All fields that the request has too and that are not in `set`.
    void Echo(const qvio::Type& type, void* to, const std::vector<const qvio::Field*>& set) const;
    double ReadNumber();

private:
    void ReadField(const qvio::Field& field, void* object);
    void ReadValue(qvio::Kind kind, const qvio::Type* record, void* to);
    void ReadElements(const qvio::Field& field, void* collection);
    void ReadElement(const qvio::Field& field, void* collection);
    // Whoever has none written looks as his profile says.
    void AddHead(const qvio::Type& record, void* to) const;
    bool HasElement(qvio::Kind kind) const;
    template <class Number>
    void SetNumber(void* to);
    template <class Number>
    Number Reckon();
    std::string FillIn(const std::string& text) const;
    std::string Named(std::string_view name) const;

    Words& words;
    const qvio::Type& request;
    const void* asked;
    const Facts& facts;
    int64_t count = 1; // $n
};

}
